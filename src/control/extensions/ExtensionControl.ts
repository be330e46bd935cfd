/** An extension at work: the menus, the ribbon and the keys reach it by the dispatcher, its pages by their messages. */

import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import type { Extension } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import type { ExtensionManifest } from '../../protocol/extensions';
import { type AddOnPage, ExtensionPages } from './frames/ExtensionPages';
import { commandContext } from './pageLanguage';
import type { ScriptServices } from './ScriptServices';

export class ExtensionControl implements Extension {
	readonly options: { manifest: ExtensionManifest };
	private readonly pages: ExtensionPages;

	constructor(
		readonly map: DocumentView,
		readonly id: string,
		manifest: ExtensionManifest,
		/** Where its files are, below the client's own. */
		readonly folder: string,
		private readonly services: ScriptServices,
	) {
		this.options = { manifest };
		this.pages = new ExtensionPages(this, services);
		map.on('consolemsg', ({ extensionId, text }) => {
			if (extensionId === id) app.console.log(`extension ${id}: ${text}`);
		});
	}

	/** Absolute, as pages take it for where their own files are. */
	get baseUrl(): string {
		return new URL(QFUtil.getURL(this.folder), document.baseURI).href;
	}

	addressOf(path: string): string | undefined {
		const address = URL.parse(path, this.baseUrl)?.href ?? '';
		if (!address.startsWith(this.baseUrl)) return undefined;
		// Some servers take an escaped slash for one: "..%2f" would lead them out of the folder.
		return /^[^?#]*%(?:2f|5c)/i.test(address.slice(this.baseUrl.length)) ? undefined : address;
	}

	toggle(): void {
		this.pages.togglePanel();
	}

	invokeCommand(commandId: string): void {
		const { contributes } = this.options.manifest;
		const command = contributes?.commands?.find(({ id }) => id === commandId);
		if (!command) app.console.warn(`extension ${this.id}: unknown command "${commandId}"`);
		else if (command.panel) this.pages.sendCommand(commandId);
		else this.runCommand(commandId, command.gasFunctionName).catch((error) => this.tellOfFailure(error));
	}

	private async runCommand(commandId: string, addOnFunction?: string): Promise<void> {
		const { id, services } = this;
		if (addOnFunction) await this.runAddOn(addOnFunction, []);
		else {
			const args = [commandContext()];
			await services.calls.run({ extensionId: id, kind: 'command', name: commandId, proxyId: null, args });
		}
	}

	/** `frame` is the page of the add-on that has asked for it. */
	runAddOn(name: string, args: readonly unknown[], frame?: Window): Promise<unknown> {
		const { id, pages, services } = this;
		return services.runAddOn({ extensionId: id, frame }, name, args, {
			showSidebar: (...page: AddOnPage) => pages.showSidebar(page),
			showDialog: (...page: AddOnPage) => pages.showDialog(page),
		});
	}

	private tellOfFailure(error: Error): void {
		app.console.warn(`extension ${this.id}:`, error);
		const { name = this.id } = this.options.manifest;
		this.map.uiManager.showSnackbar(`${name}: ${error.message}`);
	}
}

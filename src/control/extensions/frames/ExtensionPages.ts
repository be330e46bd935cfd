/** The pages that an extension shows: its panel beside the document, and one dialog at a time. */

import { QFUtil } from '../../../app/QFUtil';
import { _ } from '../../../core/translate';
import { createModal, showModal } from '../../../dom/modal';
import type { FromExtension } from '../../../protocol/windowMessages/extensionFrames';
import type { ExtensionControl } from '../ExtensionControl';
import { withUiLanguage } from '../pageLanguage';
import type { ScriptServices } from '../ScriptServices';
import { ExtensionFrame } from './ExtensionFrame';
import { panelColumnOf } from './PanelColumn';
import './extensionFrames.css';

interface Dialog {
	modal: HTMLDialogElement;
	frame: ExtensionFrame;
	/** Tells who has opened it. */
	answer(result: { cancelled: boolean; value?: unknown }): void;
}

/** What an add-on shows: one of its files, with what it has set in the template. */
export type AddOnPage = [
	file: string,
	title?: string,
	template?: object | null,
	width?: number,
	height?: number,
];

/**
 * Holds at most one panel and one dialog. Messages from either kind of frame arrive in `take`,
 * which tells them apart by comparing the frame with these two fields, so both must be set and
 * cleared along with what is on screen.
 */
export class ExtensionPages {
	private panel?: { frame: ExtensionFrame; remove(whenDone: Promise<void>): void };
	/**
	 * Set exactly while a dialog counts as open; a further one is refused until `endDialog` clears
	 * it.
	 */
	private dialog?: Dialog;

	constructor(
		private readonly extension: ExtensionControl,
		private readonly services: ScriptServices,
	) {}

	private get name(): string {
		return this.extension.options.manifest.name || this.extension.id;
	}

	// --- The panel

	togglePanel(): void {
		// An open panel may be out of sight because other docks took the column's room. Then this
		// only shows the column again, and the page keeps its state.
		const column = panelColumnOf(this.extension.map);
		if (!this.panel) this.openPanel();
		else if (column.isVisible) this.closePanel();
		else column.setVisible(true);
	}

	/**
	 * Without arguments it shows the manifest's entry page. An existing panel has to be closed
	 * first, or its `remove` would be lost.
	 */
	private openPanel(address = this.entryAddress, title = this.name, template?: AddOnPage[2]): ExtensionFrame {
		const frame = this.makeFrame(address, title, template);
		const remove = panelColumnOf(this.extension.map).add(title, frame.element, () => this.closePanel());
		this.panel = { frame, remove };
		return frame;
	}

	private makeFrame(address: string, title: string, template?: AddOnPage[2]): ExtensionFrame {
		const { extension, services } = this;
		const take = (message: FromExtension, frame: ExtensionFrame) => this.take(message, frame);
		return new ExtensionFrame(extension, services, address, title, take, template);
	}

	private get entryAddress(): string {
		const { entry = '' } = this.extension.options.manifest;
		return withUiLanguage(new URL(entry, this.extension.baseUrl).href);
	}

	private closePanel(): void {
		// The field is cleared first, so a second call does nothing. The column hides the panel at
		// once but keeps its element until the promise of `frame.close()` settles.
		const { panel } = this;
		this.panel = undefined;
		panel?.remove(panel.frame.close());
	}

	/** Opens the panel if it is closed. */
	sendCommand(commandId: string): void {
		// A panel that exists may still be hidden, so the column is shown in either case.
		const frame = this.panel?.frame ?? this.openPanel();
		panelColumnOf(this.extension.map).setVisible(true);
		frame.post({ msgId: 'Extension_Command', commandId });
	}

	// --- Add-ons

	showSidebar(page: AddOnPage): void {
		this.closePanel();
		// An empty title also falls back to the extension's name, which the parameter's default
		// would do only for undefined.
		this.openPanel(this.addressOf(page), page[1] || this.name, page[2]);
	}

	/** Settles once it is closed. */
	showDialog(page: AddOnPage): Promise<void> {
		const [, title, template, width, height] = page;
		// The result is dropped, so this also settles at once when another dialog is open and the
		// new one is refused.
		return new Promise((resolve) => {
			this.openDialog(this.addressOf(page, true), { title, template, width, height }, () => resolve());
		});
	}

	private addressOf([file]: AddOnPage, isDialog = false): string {
		// The wrapper page learns from the query which file to show and where it lies. The
		// template is left out here and goes to the frame instead, as it may be too long for an
		// address.
		const url = new URL(QFUtil.getURL('extensions/gas-wrapper.html'), document.baseURI);
		url.searchParams.set('base', this.extension.baseUrl);
		url.searchParams.set('sidebar', file);
		if (isDialog) url.searchParams.set('vexaRole', 'dialog');
		return withUiLanguage(url.href);
	}

	// --- Dialogs

	private openDialog(
		address: string,
		options: { title?: string; template?: AddOnPage[2]; width?: number; height?: number },
		answer: Dialog['answer'],
	): void {
		// The open dialog stays as it is, and whoever asked hears of a cancellation right away.
		if (this.dialog) {
			answer({ cancelled: true });
			return;
		}
		const { title = this.name, template, width = 400, height = 300 } = options;
		const frame = this.makeFrame(address, title, template);
		const modal = createModal({ id: `extension-dialog-${this.extension.id}` });
		modal.classList.add('extension-dialog');
		const heading = document.createElement('h2');
		heading.id = `${modal.id}-title`;
		heading.textContent = title;
		modal.setAttribute('aria-labelledby', heading.id);
		// A header would be one of the whole page.
		const header = document.createElement('div');
		header.className = 'extension-dialog-header';
		const close = document.createElement('button');
		close.type = 'button';
		close.className = 'dock-close';
		close.ariaLabel = _('Close');
		close.addEventListener('click', () => modal.close());
		header.append(heading, close);
		// The defaults above cover only undefined. Here null, 0 and what isn't a number fall back
		// too: "250" gives 250px, "wide" gives 400px.
		frame.element.style.width = `${Number(width) || 400}px`;
		frame.element.style.height = `${Number(height) || 300}px`;
		modal.append(header, frame.element);
		this.dialog = { modal, frame, answer };
		// By the cross, or by Escape. Browsers say so late: the next one may be there by then.
		modal.addEventListener(
			'close',
			() => this.dialog?.modal === modal && this.endDialog({ cancelled: true }),
		);
		// Its page has the keyboard once it is there.
		frame.element.addEventListener('load', () => frame.element.focus());
		showModal(modal);
	}

	private endDialog(result: { cancelled: boolean; value?: unknown }): void {
		const { dialog } = this;
		if (!dialog) return;
		// Cleared before anything else, so that the close event caused below finds another dialog
		// or none and can't answer a second time. The answer may also open the next dialog
		// straight away.
		this.dialog = undefined;
		dialog.answer(result);
		// After the cross or Escape the modal is already closed.
		if (dialog.modal.open) dialog.modal.close();
		// The frame stays in the document until its page has finished; only then does the modal
		// go.
		void dialog.frame.close().then(() => dialog.modal.remove());
	}

	// --- What pages say of their place

	private take(message: FromExtension, frame: ExtensionFrame): void {
		const isDialog = frame === this.dialog?.frame;
		switch (message.msgId) {
			// Heights are kept from 0 to 10,000 pixels: -20 and "tall" both give 0, and 25000
			// gives 10,000.
			case 'Extension_Resize':
				// Dialogs have the size that was asked for.
				if (!isDialog)
					frame.element.style.height = `${Math.max(0, Math.min(Number(message.height) || 0, 10_000))}px`;
				break;
			case 'Extension_ShowDialog': {
				const { dialogId, url, title, width, height } = message;
				const address = this.extension.addressOf(url);
				// Goes back to the frame that asked, with its own `dialogId`, so the page can
				// match the result to its request.
				const answer: Dialog['answer'] = (result) =>
					frame.post({ msgId: 'Extension_DialogResult', dialogId, ...result });
				// Without an address for the requested page no dialog is made, but the asking page
				// still gets its answer.
				if (address) {
					const page = new URL(withUiLanguage(address));
					page.searchParams.set('vexaRole', 'dialog');
					this.openDialog(page.href, { title, width, height }, answer);
				} else answer({ cancelled: true });
				break;
			}
			case 'Extension_DialogClose':
				// A missing value becomes null, while 0, false and an empty string pass unchanged.
				if (isDialog) this.endDialog({ cancelled: false, value: message.value ?? null });
				// Pages of add-ons close themselves in the same way, wherever they are.
				else if (frame === this.panel?.frame && this.extension.options.manifest.isGasExtension)
					this.closePanel();
				break;
			case 'Extension_DialogCancel':
				if (isDialog) this.endDialog({ cancelled: true });
		}
	}
}

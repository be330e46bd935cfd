/**
 * Runs what a menu entry, a button or a shortcut names: an action of the client, or else a command of the
 * engine, such as ".vyx:Bold". The document view makes one for each status of the document, so it is looked
 * up as `app.dispatcher` at every call.
 */

import { type Action, actionsFor } from '../../app/actionTable';
import { app } from '../../core/app';
import { blinkOpenDialogs } from '../view/blinkOpenDialogs';

export class Dispatcher {
	readonly actionsMap: ReadonlyMap<string, Action>;

	constructor(docType = app.map.getDocType()) {
		this.actionsMap = actionsFor(docType);
	}

	/** For what may be asked for before there is a document. */
	static current(): Dispatcher {
		return app.dispatcher ?? new Dispatcher();
	}

	/** `data` goes to the action; the engine takes it as the command's arguments. */
	dispatch(action: string, data?: unknown): void {
		app.definitions.objects?.Interaction.leaveMode();
		const { map } = app;
		const isBlocked = map.dialog?.hasOpenedDialog() || map.jsdialog?.hasBlockingDialogOpened();
		// The check of open dialogs is of use only then.
		if (isBlocked && action !== 'validatedialogsa11y') {
			blinkOpenDialogs();
			app.console.debug(`Cannot dispatch: ${action} when dialog is opened.`);
			return;
		}
		const prefix = prefixes.find(([start]) => action.startsWith(start));
		// A text or a sheet has no slides to ask about: there it is a command like others.
		const handler = this.actionsMap.get(action === '.vyx:DeletePage' ? 'deletepage' : action);
		if (prefix) prefix[1](action.slice(prefix[0].length));
		else if (map._clip.filterExecCopyPaste(action)) return;
		else if (handler) handler(data);
		else if (window.ThisIsTheWindowsApp && action.startsWith('new-')) window.postMobileMessage?.(action);
		else if (action.startsWith('.vyx:')) map.sendVyxCommand(action, data as object | undefined);
		else if (!window.mode.isInteractivePreview()) app.console.error(`unknown dispatch: "${action}"`);
	}

	/** Whether the name says what the action is about, as "saveas-odt" does. */
	static isOfFamily(action: string): boolean {
		return prefixes.some(([start]) => action.startsWith(start));
	}

	/** What a key stands for. The key is taken, and does nothing, as long as the client lacks the action. */
	dispatchKey(action: string, data?: unknown): void {
		if (action.includes(':') || this.actionsMap.has(action)) this.dispatch(action, data);
	}
}

/** Actions whose names say what they are about: a format, or an extension. */
const prefixes: [start: string, run: (rest: string) => void][] = [
	['saveas-', (format) => app.map.openSaveAs(format)],
	['downloadas-', (format) => app.map.downloadAs(`${documentName()}.${format}`, format)],
	['exportas-', (format) => app.map.openSaveAs(format)],
	['extension-toggle-', (id) => app.map._extensions.get(id)?.toggle()],
	['ext:', runExtension],
];

/** "<extension>:<command>"; the command may have colons of its own. */
function runExtension(name: string): void {
	const [, id, command = ''] = /^([^:]*):?(.*)$/s.exec(name)!;
	const extension = app.map._extensions.get(id);
	if (extension) extension.invokeCommand(command);
	else app.console.warn(`extension ${id}: not found; cannot dispatch command ${command}`);
}

/** The file's name without its last extension. */
function documentName(): string {
	return /^(.+)\.[^.]*$/s.exec(app.map.wopi.BaseFileName ?? '')?.[1] ?? 'document';
}

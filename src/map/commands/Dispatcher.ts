/**
 * Runs what a menu entry, a button or a shortcut names: an action of the client, or else a command of the
 * engine, such as ".vyx:Bold". The document view makes one for each status of the document, so it is looked
 * up as `app.dispatcher` at every call.
 */

import { type Action, actionsFor } from '../../app/actionTable';
import { app } from '../../core/app';

export class Dispatcher {
	readonly actionsMap: ReadonlyMap<string, Action>;

	constructor(docType = app.map.getDocType()) {
		this.actionsMap = actionsFor(docType);
	}

	/** `data` goes to the action; the engine takes it as the command's arguments. */
	dispatch(action: string, data?: unknown): void {
		const [, verb, format] = /^(saveas|exportas|downloadas)-(.*)$/s.exec(action) ?? [];
		const handler = this.actionsMap.get(action);
		if (verb === 'downloadas') app.map.downloadAs(`${documentName()}.${format}`, format);
		else if (verb) app.map.openSaveAs(format);
		else if (handler) handler(data);
		else if (app.map._clip.filterExecCopyPaste(action)) return;
		else if (action.startsWith('.vyx:')) app.map.sendVyxCommand(action, data as object | undefined);
		else app.console.error(`unknown dispatch: "${action}"`);
	}
}

/** The file's name without its last extension. */
function documentName(): string {
	return /^(.+)\.[^.]*$/s.exec(app.map.wopi.BaseFileName ?? '')?.[1] ?? 'document';
}

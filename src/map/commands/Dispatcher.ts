/**
 * Runs what a menu entry, a button or a shortcut names: an action of the client, or else a command of the
 * engine, such as ".vyx:Bold". The document view makes one for each status of the document, so it is looked
 * up as `app.dispatcher` at every call.
 */

import { app } from '../../core/app';

type Action = (data?: unknown) => void;

export class Dispatcher {
	readonly actionsMap = new Map<string, Action>();

	constructor() {
		this.addGeneralCommands();
	}

	/** `data` goes to the action; the engine takes it as the command's arguments. */
	dispatch(action: string, data?: unknown): void {
		const handler = this.actionsMap.get(action);
		if (handler) handler(data);
		else if (app.map._clip.filterExecCopyPaste(action)) return;
		else if (action.startsWith('.vyx:')) app.map.sendVyxCommand(action, data as object | undefined);
		else app.console.error(`unknown dispatch: "${action}"`);
	}

	/** What every type of document has. */
	private addGeneralCommands(): void {
		const { map } = app;
		const add = (name: string, action: Action) => this.actionsMap.set(name, action);

		const pageHeight = () => app.activeDocument.activeLayout.viewedRectangle.pHeight;
		add('scrollpageup', () => map.fire('scrollby', { x: 0, y: -pageHeight() }));
		add('scrollpagedown', () => map.fire('scrollby', { x: 0, y: pageHeight() }));

		const zoomTo = (level: number) => app.zoomControl.zoomTo(level, null, true);
		add('zoomin', () => zoomTo(map.getZoom() + 1));
		add('zoomout', () => zoomTo(map.getZoom() - 1));
		add('zoomreset', () => zoomTo(map.options.zoom));

		// The main part of a split button
		add('copy', () => map._clip.filterExecCopyPaste('.vyx:Copy'));
	}
}

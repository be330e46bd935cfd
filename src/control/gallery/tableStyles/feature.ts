/** Table styles in the bar. All of it is loaded with the first state of the engine that tells of any. */

import type { ActionRow } from '../../../app/actionTable';
import { app } from '../../../core/app';
import type { CommandState } from '../../../protocol/commands';
import { ownWidgets } from '../ownWidgets';
import { whenPicked } from './bar';
import { TABLE_STYLES } from './description';
import { showTableStyles } from './stylesDialog';
import { DESIGN_STYLES, TableStyleGalleryService } from './TableStyleGalleryService';
import { type MenuPlace, TableStylesService, tableSwitches } from './TableStylesService';

/**
 * Has to run before any state or action arrives here, since both look the services up on `app`.
 */
export function startTableStyles(): void {
	const styles = new TableStylesService();
	const gallery = new TableStyleGalleryService();
	Object.assign(app, { tableStyles: styles, tableStyleGallery: gallery });

	// Keeps the last selected row until an activation, Enter or Space. Before any selection the
	// row is -1, which applies None here, while the other gallery finds no style and sends
	// nothing.
	const pick = whenPicked((row) => styles.applyStyle(row));
	ownWidgets.set(TABLE_STYLES, (event, data) => {
		// The menu event brings its own row and pointer position, so the remembered selection
		// plays no part.
		if (event === 'contextmenu') styles.showSetDefaultMenu(data as MenuPlace);
		else pick(event, data);
	});
	ownWidgets.set(
		DESIGN_STYLES,
		whenPicked((row) => gallery.applyStyle(row)),
	);
}

export function onCommandState(state: CommandState): void {
	app.tableStyles.onCommandState(state);
	app.tableStyleGallery.onCommandState(state);
}

/**
 * The service is looked up when an action runs, so this table can be built before the start.
 */
export const actions: ActionRow[] = [
	...tableSwitches.map(([name, part]): ActionRow => [name, () => app.tableStyles.toggle(part)]),
	['tablestyles', showTableStyles],
];

/** What comes with the first cleanup. */

import { type ActionRow, inDocuments } from '../../app/actionTable';
import { app } from '../../core/app';
import { CleanupSidebar } from './CleanupSidebar';

export const actions: ActionRow[] = inDocuments(
	['presentation', 'drawing'],
	[['cleanupdeck', () => getPanel().toggle()]],
);

let panel: CleanupSidebar | undefined;

function getPanel(): CleanupSidebar {
	// Created at the first press and then kept, so the constructor adds its listeners to the map
	// just once.
	panel ??= new CleanupSidebar(app.map);
	return panel;
}

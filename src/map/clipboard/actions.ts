/*
 * Two names reach the map's clipboard object; a merged paste also sets a flag there first.
 */
import type { ActionRow } from '../../app/actionTable';
import { app } from '../../core/app';

export const clipboardActions: ActionRow[] = [
	// The main part of a split button
	['copy', () => app.map._clip.filterExecCopyPaste('.vyx:Copy')],
	['paste-merged', pasteMerged],
];

function pasteMerged(): void {
	// Set before the call, so the flag already stands when the paste is asked for.
	app.map._clip._pasteMergedRequested = true;
	app.map._clip.filterExecCopyPaste('.vyx:Paste');
}

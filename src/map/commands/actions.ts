/** Actions that only stand for a command of the engine. */

import { type ActionRow, inDocuments } from '../../app/actionTable';
import { app } from '../../core/app';

const send = (command: string) => () => app.map.sendVyxCommand(command);

export const commandActions: ActionRow[] = [
	['hyperlinkdialog', send('.vyx:HyperlinkDialog')],
	['inserthyperlink', send('.vyx:HyperlinkDialog')],
	['inserttextbox', send('.vyx:Text?CreateDirectly:bool=true')],
	...inDocuments(
		['text'],
		[
			['toggletracking', toggleTracking],
			['acceptTrackedChangeToNext', send('.vyx:AcceptTrackedChangeToNext')],
			['rejectTrackedChangeToNext', send('.vyx:RejectTrackedChangeToNext')],
		],
	),
];

/** It begins for everybody in the document, and ends for this view. */
function toggleTracking(): void {
	const isOn = String(app.map.stateChangeHandler.getItemValue('.vyx:TrackChanges')) === 'true';
	app.map.sendVyxCommand(isOn ? '.vyx:TrackChanges?TrackChanges:bool=false' : '.vyx:TrackChangesInAllViews');
}

/** Actions that only stand for a command of the engine. */

import { type ActionRow, inDocuments } from '../../app/actionTable';
import { app } from '../../core/app';
import { commandValuesRequest } from '../../protocol/input';
import { repairCommand } from '../../protocol/repair';

const send = (command: string) => () => app.map.sendVyxCommand(command);

export const commandActions: ActionRow[] = [
	['hyperlinkdialog', send('.vyx:HyperlinkDialog')],
	['inserthyperlink', send('.vyx:HyperlinkDialog')],
	['inserttextbox', insertTextBox],
	['repair', () => app.socket.sendMessage(commandValuesRequest.write({ command: repairCommand }))],
	...inDocuments(
		['text'],
		[
			['toggletracking', toggleTracking],
			['acceptTrackedChangeToNext', send('.vyx:AcceptTrackedChangeToNext')],
			['rejectTrackedChangeToNext', send('.vyx:RejectTrackedChangeToNext')],
			['.vyx:InsertFootnote', insertNote('.vyx:InsertFootnote')],
			['.vyx:InsertEndnote', insertNote('.vyx:InsertEndnote')],
		],
	),
	...inDocuments(
		['presentation', 'drawing'],
		[
			['leftpara', align('.vyx:LeftPara', '.vyx:ObjectAlignLeft')],
			['centerpara', align('.vyx:CenterPara', '.vyx:AlignCenter')],
			['rightpara', align('.vyx:RightPara', '.vyx:ObjectAlignRight')],
		],
	),
];

/** Where the page is drawn from its objects, people say where it goes. */
function insertTextBox(): void {
	const contexts = app.definitions.objects?.ClassicCreateContext;
	if (contexts?.canCreate(contexts.text)) contexts.start(contexts.text);
	else app.map.sendVyxCommand('.vyx:Text?CreateDirectly:bool=true');
}

/** It is written in next, whatever was before. A comment is left first, and so saved at its own words. */
function insertNote(command: string) {
	return () => {
		app.map.focusDocument();
		app.map.sendVyxCommand(command);
	};
}

/** What is selected moves on its page, unless it is text that is being written. */
function align(textCommand: string, objectCommand: string) {
	return () => {
		const isObject = app.definitions.graphicSelection.hasActiveSelection() && !app.file.textCursor.visible;
		app.map.sendVyxCommand(isObject ? objectCommand : textCommand);
	};
}

/** Switches the recording of changes. It begins for everybody in the document, and ends for this view. */
function toggleTracking(): void {
	const isOn = app.map.stateChangeHandler.statusOf('.vyx:TrackChanges').isOn;
	app.map.sendVyxCommand(isOn ? '.vyx:TrackChanges?TrackChanges:bool=false' : '.vyx:TrackChangesInAllViews');
}

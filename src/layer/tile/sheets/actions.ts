import { type ActionRow, inDocuments } from '../../../app/actionTable';
import { app } from '../../../core/app';

const send = (command: string) => () => app.map.sendVyxCommand(command);

export const sheetActions: ActionRow[] = inDocuments(
	['spreadsheet'],
	[
		['acceptformula', acceptFormula],
		['cancelformula', send('.vyx:Cancel')],
		['startformula', send('.vyx:StartFormula')],
		['functiondialog', send('.vyx:FunctionDialog')],
		['togglerelative', send('.vyx:ToggleRelative')],
		['print-active-sheet', printActiveSheet],
		['print-all-sheets', () => app.map.print()],
		['insertsheet', () => app.map.insertPage(app.map.getNumberOfParts())],
	],
);

/** On a phone, which has no keys to go on with, the cell cursor moves to the next cell. */
function acceptFormula(): void {
	if (!window.mode.isSmallScreenDevice()) {
		app.map.sendVyxCommand('.vyx:AcceptFormula');
		return;
	}
	app.map.focus();
	app.map.keyboard.pressEnter(false);
}

function printActiveSheet(): void {
	const sheet = app.map.getCurrentPartNumber() + 1;
	app.map.print({
		ExportFormFields: { type: 'boolean', value: false },
		ExportNotes: { type: 'boolean', value: false },
		SheetRange: { type: 'string', value: `${sheet}-${sheet}` },
	});
}

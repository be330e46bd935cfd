import { type ActionRow, inDocuments } from '../../../app/actionTable';
import { app } from '../../../core/app';

const send = (command: string) => () => app.map.sendVyxCommand(command);

export const sheetActions: ActionRow[] = inDocuments(
	['spreadsheet'],
	[
		['acceptformula', acceptFormula],
		['cancelformula', send('.vyx:Cancel')],
		['startformula', send('.vyx:StartFormula')],
		['functiondialog', openFunctions],
		['focusonaddressinput', () => app.map.addressInputField?.focus()],
		['togglerelative', send('.vyx:ToggleRelative')],
		['print-active-sheet', printActiveSheet],
		['print-all-sheets', () => app.map.print()],
		['insertsheet', insertSheet],
		['sheettabmenu', () => app.map.tabsControl?.openContextMenuForFocusedTab()],
		['firstrecord', () => scrollTabs(() => 0)],
		['prevrecord', () => scrollTabs((left) => left - 30)],
		['nextrecord', () => scrollTabs((left) => left + 60)],
		['lastrecord', () => scrollTabs(() => 100_000)],
	],
);

function insertSheet(): void {
	const { map } = app;
	map.insertPage(map.getNumberOfParts());
	if (map.tabsControl) map.tabsControl.scrollToEnd = true;
}

function scrollTabs(place: (left: number) => number): void {
	const strip = document.getElementById('spreadsheet-tab-scroll');
	if (strip) strip.scrollLeft = place(strip.scrollLeft);
}

/** On a phone, which has no keys to go on with, the cell cursor moves to the next cell. */
function acceptFormula(): void {
	if (!window.mode.isSmallScreenDevice()) {
		app.map.sendVyxCommand('.vyx:AcceptFormula');
		return;
	}
	app.map.focus();
	app.map.keyboard.pressEnter(false);
}

/** Phones have had the whole list from the server, once it was asked for. */
function openFunctions(): void {
	const { map } = app;
	if (window.mode.isSmallScreenDevice() && map._functionWizardData) {
		map.fire('closemobilewizard');
		map.fire('mobilewizard', { data: map._functionWizardData });
	} else map.sendVyxCommand('.vyx:FunctionDialog');
}

function printActiveSheet(): void {
	const sheet = app.map.getCurrentPartNumber() + 1;
	app.map.print({
		ExportFormFields: { type: 'boolean', value: false },
		ExportNotes: { type: 'boolean', value: false },
		SheetRange: { type: 'string', value: `${sheet}-${sheet}` },
	});
}

import { type ActionRow, inDocuments } from '../../../app/actionTable';
import { CSections } from '../../../canvas/CSections';
import type { Header } from '../../../canvas/sections/headers/Header';
import { app } from '../../../core/app';
import { outlineState } from '../../../protocol/cells';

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
		['foldgroup', () => foldGroupAtCursor(true)],
		['opengroup', () => foldGroupAtCursor(false)],
		['print-active-sheet', printActiveSheet],
		['print-all-sheets', () => app.map.print()],
		['insertsheet', insertSheet],
		['rowcolumnheadermenu', openHeaderMenu],
		['sheettabmenu', () => app.map.tabsControl?.openContextMenuForFocusedTab()],
		['firstrecord', () => scrollTabs(() => 0)],
		['prevrecord', () => scrollTabs((left) => left - 30)],
		['nextrecord', () => scrollTabs((left) => left + 60)],
		['lastrecord', () => scrollTabs(() => 100_000)],
	],
);

/** The innermost group that holds the cell cursor. Where one was folded, the cursor stands in it or beside it. */
function foldGroupAtCursor(folds: boolean): void {
	const { sheetGeometry: geometry } = app.map._docLayer;
	const { x, y } = app.tavlo.cellCursor.address;
	if (!geometry) return;
	for (const [type, axis, at] of [
		['row', geometry.getRowsGeometry(), y],
		['column', geometry.getColumnsGeometry(), x],
	] as const) {
		const beside = folds ? 0 : 1;
		const groups = axis
			.getGroupsDataInView()
			.filter(({ start, end, hidden }) => hidden !== folds && start - beside <= at && at <= end + beside);
		// The innermost comes first. What is in a folded one can't be seen to open.
		const group = folds ? groups[0] : groups.at(-1);
		if (!group) continue;
		const { level, index } = group;
		app.socket.sendMessage(outlineState.write({ type, level, index, state: folds ? 'hidden' : 'visible' }));
		return;
	}
}

/** For the selected columns or rows. */
function openHeaderMenu(): void {
	const { wholeColumnSelected, wholeRowSelected } = app.map;
	if (!wholeColumnSelected && !wholeRowSelected) return;
	const { name } = wholeColumnSelected ? CSections.ColumnHeader : CSections.RowHeader;
	app.sectionContainer.getSectionWithName<Header>(name)?.openContextMenuForCurrentSelection();
}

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

/**
 * Which sheets there are, in which order, and what they are called and look like: that follows from the edits that count,
 * whoever has taken back what in between.
 */

import { byPlace } from '../../undo/order';
import type { Sheet } from '../Sheet';
import type { SheetDocument } from '../SheetDocument';

/** `changed` may be new. */
export function arrangeSheets(document: SheetDocument, changed: Sheet): void {
	const all = [...new Set([...document.everySheet, changed])];
	const sheets = all.filter(({ chosen }) => chosen.value.isThere).sort(byPlace);
	// Others may have deleted all but one that is taken back now: it has to stay.
	if (!sheets.length) return;
	const { sheets: before } = document;
	const lastShown = before.findLastIndex(({ isHidden }) => !isHidden);
	nameSheets(document, sheets);
	for (const sheet of sheets) {
		const { isHidden, isProtected, colour } = sheet.chosen.value;
		Object.assign(sheet, { isHidden, isProtected, colour });
	}
	if (sheets.every(({ isHidden }) => isHidden)) {
		const beside = before.slice(0, lastShown + 1).findLast((sheet) => sheets.includes(sheet));
		(beside ?? sheets[0]).isHidden = false;
	}
	document.setSheets(sheets);
	nameDeleted(document, sheets);
}

/** Formulas that have lost them go on with their names, which they may come back with. */
function nameDeleted(document: SheetDocument, sheets: readonly Sheet[]): void {
	for (const sheet of document.everySheet) {
		const { name } = sheet.chosen.value;
		if (sheets.includes(sheet) || sheet.name === name) continue;
		const others = [...document.everySheet].filter((other) => other !== sheet).map(({ name }) => name);
		if (!isTaken(name, others) && !isTaken(sheet.name, others)) document.renameSheet(sheet, name);
	}
}

/** Each gets the name that was chosen for it last, unless another one has that. Formulas follow. */
function nameSheets(document: SheetDocument, sheets: readonly Sheet[]): void {
	const { sheets: before } = document;
	const rank = (sheet: Sheet) => {
		if (!before.includes(sheet)) return 2;
		return sheet.name === sheet.chosen.value.name ? 0 : 1;
	};
	const names = new Map<Sheet, string>();
	for (const sheet of sheets.toSorted((a, b) => rank(a) - rank(b))) {
		const taken = [...names.values()];
		const { name } = sheet.chosen.value;
		const free = [name, sheet.name].find((wanted) => !isTaken(wanted, taken));
		names.set(sheet, free ?? freeName(taken, `${name}_`, 2));
	}
	for (const [sheet, name] of names) {
		if (sheet.name === name) continue;
		const called = (name: string) => (other: Sheet) => other !== sheet && isTaken(name, [other.name]);
		// It gets its own name later.
		const holder = sheets.find(called(name));
		if (holder) document.renameSheet(holder, freeName([...names.values()], `${name}_`, 2));
		// What named a sheet that comes back may mean another one by now.
		if (before.some(called(sheet.name))) sheet.name = name;
		else document.renameSheet(sheet, name);
	}
}

function isTaken(name: string, names: readonly string[]): boolean {
	return names.some((other) => other.toLowerCase() === name.toLowerCase());
}

/** Files may have names that nobody could give a sheet here. Their copies are called like them. */
export function freeName(names: readonly string[], start: string, first: number): string {
	for (let number = first; ; number++) if (!isTaken(start + number, names)) return start + number;
}

/** What the last status says of the sheets of a spreadsheet, by their index; the functions of `app.tavlo`. */

import { app } from '../../core/app';
import type { SheetPart } from '../../protocol/session';
import { writable } from './writable';

/** What a protected sheet may allow all the same. */
export type SheetEdit = 'insertcolumns' | 'insertrows' | 'deletecolumns' | 'deleterows';

export const sheets = {
	/** The sheet runs from right to left; the selected one where none is named. */
	isRTL(part = selected()): boolean {
		return Boolean(partAt(part)?.rtllayout);
	},
	isPartHidden(part: number): boolean {
		return partAt(part)?.visible === 0;
	},
	isPartProtected(part: number): boolean {
		return partAt(part)?.protected === 1;
	},
	isProtectedSheetEditAllowed(part: number, edit: SheetEdit): boolean {
		return !sheets.isPartProtected(part) || partAt(part)?.[`${edit}allowed`] === 1;
	},
	getPartColor(part: number): string | undefined {
		return partAt(part)?.color || undefined;
	},

	isAnyPartHidden(): boolean {
		return sheets.getHiddenPartCount() > 0;
	},
	getHiddenPartCount(): number {
		return sheets.getHiddenPartNameArray().length;
	},
	getVisiblePartCount(): number {
		return parts().filter(({ visible }) => visible === 1).length;
	},
	getHiddenPartNameArray(): string[] {
		return parts()
			.filter(({ visible }) => visible === 0)
			.map(({ name }) => name);
	},

	// --- Sheet views: another look at a sheet, with a filter and an order of its own

	isPartSheetView(part: number): boolean {
		return isView(partAt(part));
	},
	isSelectedPartSheetView(): boolean {
		return isView(partAt(selected()));
	},
	/** The selected sheet is a view of this one. */
	isDefaultPartOfSelectedSheetView(part: number): boolean {
		const view = partAt(selected());
		return isView(view) && Boolean(view?.defaultviewhash) && view?.defaultviewhash === partAt(part)?.hash;
	},
	getSheetViewPartForDefaultPart(part: number): number {
		const hash = partAt(part)?.hash;
		return hash ? parts().findIndex((other) => isView(other) && other.defaultviewhash === hash) : -1;
	},

	/** A sheet remembers its view while others are looked at, until it is chosen itself. */
	updateActiveSheetView(selectedPart: number): void {
		if (!parts().length) return;
		const view = partAt(selectedPart);
		const base = isView(view) ? parts().findIndex(({ hash }) => hash && hash === view?.defaultviewhash) : -1;
		const tavlo = writable(app.tavlo);
		if (base >= 0) tavlo.partWithActiveSheetView = base;
		else if (selectedPart === tavlo.partWithActiveSheetView) tavlo.partWithActiveSheetView = -1;
	},
	hasActiveSheetView(part: number): boolean {
		return part === app.tavlo.partWithActiveSheetView;
	},
};

export type SheetFunctions = typeof sheets;

function parts(): readonly SheetPart[] {
	return (app.map?._docLayer?._lastStatusJSON?.parts as SheetPart[] | undefined) ?? [];
}

function partAt(index: number): SheetPart | undefined {
	return parts()[index];
}

function selected(): number {
	return app.map?._docLayer?._selectedPart ?? -1;
}

function isView(part: SheetPart | undefined): boolean {
	return (part?.sheetviewid ?? -1) >= 0;
}

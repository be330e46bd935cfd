/** One person's view of a spreadsheet: the sheet it shows, and the cell cursor there. */

import {
	type Cell,
	cellAddress,
	cellCursor,
	cellFormula,
	cellViewCursor,
	writeCell,
} from '../../src/protocol/cells';
import { type Person, View } from '../View';
import type { Address, Sheet } from './Sheet';
import type { SheetDocument } from './SheetDocument';

export class SheetView extends View {
	part = 0;
	cursor: Address = { column: 0, row: 0 };

	constructor(
		override readonly document: SheetDocument,
		...person: Person
	) {
		super(document, ...person);
	}

	get sheet(): Sheet {
		return this.document.sheets[this.part];
	}

	get cell(): Cell {
		return { area: this.sheet.areaOf(this.cursor), ...this.cursor };
	}

	moveTo(cell: Address): void {
		this.cursor = this.sheet.nearest(cell);
	}

	override tell(author: View, wasInput: boolean): void {
		const { cell, inputSequence, told, client } = this;
		const moved = writeCell(cell) !== told.caret;
		if (moved || (wasInput && this === author)) {
			told.caret = writeCell(cell);
			client.send(cellCursor.write({ cell, inputSequence: inputSequence || undefined }));
		}
		if (moved) this.sendToOthers(this.viewCursor());
		this.sendNews(cellAddress.write(nameOf(this.cursor)));
		this.sendNews(cellFormula.write(this.sheet.textAt(this.cursor)));
	}

	override introduce(): string[] {
		return [this.viewCursor()];
	}

	private viewCursor(): string {
		return cellViewCursor.write({
			viewId: this.id,
			rectangle: writeCell(this.cell),
			part: String(this.part),
		});
	}
}

/** "B3" */
function nameOf({ column, row }: Address): string {
	let letters = '';
	for (let left = column; left >= 0; left = Math.floor(left / 26) - 1) {
		letters = String.fromCharCode(65 + (left % 26)) + letters;
	}
	return letters + (row + 1);
}

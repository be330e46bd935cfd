/** Shows what this view types in the cells of sheets that are drawn here, and the caret behind it, before the server has answered. */

import { app } from '../../../core/app';
import type { SheetDimension } from '../../../geometry/sheet/SheetDimension';
import type { TavloTileLayer } from '../../../layer/tile/sheets/TavloTileLayer';
import type { CaretPlace } from '../../../protocol/cursors';
import type { IndexShift, SheetTextEdit } from '../../../protocol/vectors/sheets';
import { type SheetVectorData, tavloBlockKey } from '../../../vector/sheets/blocks';
import { emptyCellText } from '../../../vector/sheets/cellEdits';
import { type SheetCell, TavloTyping } from '../../../vector/sheets/TavloTyping';
import { readCaret, type TextCaret } from '../../../vector/typing/inputs';
import type { TextMeasurer } from '../../../vector/typing/TextMeasurer';
import { vectorChanges } from '../VectorChangeListeners';

/** Who keeps the sheets. */
export interface SheetKeeper {
	readonly measurer: TextMeasurer;
	heldSheets(): Iterable<SheetVectorData>;
	sheetById(id: string): SheetVectorData | undefined;
	/** False while changes of it may be missing: an answer brings them. */
	isBlockCurrent(id: string, key: string): boolean;
}

export class CellTyping {
	private readonly typing: TavloTyping;
	/** Where this view writes, as the server has told it last. */
	private toldCaret?: TextCaret;

	constructor(private readonly keeper: SheetKeeper) {
		this.typing = new TavloTyping({
			get measurer() {
				return keeper.measurer;
			},
			get viewId() {
				return app.map._docLayer._viewId;
			},
			ownEdit: () => this.ownEdit(),
			cellToWrite: () => this.cellToWrite(),
			emptyTextIn: (cell) => {
				const sheet = keeper.sheetById(cell.sheet);
				const { row } = areaOf(cell);
				return sheet && row && emptyCellText(sheet, cell, row.size);
			},
			roomIn: (cell) => ({
				width: areaOf(cell).column?.size ?? 0,
				padding: keeper.sheetById(cell.sheet)?.plainText?.left ?? 0,
			}),
			isTurned: (sheet) => app.tavlo.isRTL(app.tavlo.partIds?.indexOf(sheet)),
		});
	}

	get isAhead(): boolean {
		return this.typing.isAhead;
	}

	get canType(): boolean {
		return this.typing.isAllShown;
	}

	editsOf(sheet: string, told: readonly SheetTextEdit[]): readonly SheetTextEdit[] {
		return this.typing.editsOf(sheet, told);
	}

	get isWriting(): boolean {
		return this.typing.isWriting;
	}

	inputSent(message: string | Blob): void {
		const { isWriting } = this;
		if (this.typing.sent(message, app.map.tavloInputBarHasFocus())) this.show();
		// The caret has left the cell.
		else if (isWriting && !this.isWriting) app.map._docLayer._onUpdateCursor(false);
	}

	inputDropped(): void {
		this.typing.forget();
		vectorChanges.fire([]);
	}

	cellsMoved(sheet: string, shifts: readonly IndexShift[]): void {
		this.typing.cellsMoved(sheet, shifts);
	}

	/** The sheet is as it was after this input. */
	sheetAnswered(sheet: string, inputSequence = 0, caret?: CaretPlace): void {
		this.toldCaret = caret && readCaret({ ...caret, object: 1 });
		this.typing.sheetChanged();
		// Others have answers of their own, which may be on their way.
		if (this.typing.typedCells.every((cell) => cell.sheet === sheet)) this.inputAnswered(inputSequence);
	}

	/** All that the server had to say of the sheets has come before. */
	inputAnswered(inputSequence: number): void {
		// What it includes would be gone until the block has come.
		if (!this.typing.typedCells.every((cell) => this.isCurrent(cell))) return;
		if (this.typing.answered(inputSequence, this.toldCaret)) this.show();
	}

	private isCurrent({ sheet: id, column, row }: SheetCell): boolean {
		const sheet = this.keeper.sheetById(id);
		if (!sheet) return true;
		const { blockRows, blockColumns } = sheet;
		const key = tavloBlockKey(Math.floor(row / blockRows), Math.floor(column / blockColumns));
		return this.keeper.isBlockCurrent(id, key);
	}

	private ownEdit(): { sheet: string; edit: SheetTextEdit } | undefined {
		for (const { id, textEdits } of this.keeper.heldSheets()) {
			const edit = textEdits.find(
				({ viewId, parent }) => viewId === app.map._docLayer._viewId && parent === undefined,
			);
			if (edit) return { sheet: id, edit };
		}
		return undefined;
	}

	private cellToWrite(): SheetCell | undefined {
		// The server knows whether letters are for a cell then.
		if (app.definitions.graphicSelection.hasActiveSelection()) return undefined;
		const layer = app.map._docLayer as TavloTileLayer;
		const sheet = app.tavlo.partIds?.[layer._selectedPart];
		const cell = sheet && layer.cellToWrite();
		if (!cell) return undefined;
		const { max } = layer._cellsOfOne(cell);
		return { sheet, column: cell.x, row: cell.y, endColumn: max.x, endRow: max.y };
	}

	private show(): void {
		vectorChanges.fire([]);
		const typed = this.typing.caretAfterTyping();
		if (!typed) return;
		const { column, row } = areaOf(typed.cell);
		if (!column || !row) return;
		const { x, top, height } = typed.geometry;
		const layer = app.map._docLayer;
		const reported = [column.startpos + x, row.startpos + top, 0, height].map(Math.round);
		app.file.textCursor = { ...app.file.textCursor, reported: reported as never };
		layer._placeCaret();
		layer._onUpdateCursor(false);
	}
}

/** Where the cell lies, in twips as printed. */
function areaOf({ column, row, endColumn = column, endRow = row }: SheetCell) {
	const { sheetGeometry } = app.map._docLayer;
	return {
		column: sheetGeometry && stretch(sheetGeometry.getColumnsGeometry(), column, endColumn),
		row: sheetGeometry && stretch(sheetGeometry.getRowsGeometry(), row, endRow),
	};
}

function stretch(axis: SheetDimension, first: number, last: number) {
	const [start, end] = [first, last].map((index) => axis.getElementData(index, 'printtwips'));
	return start && end && { startpos: start.startpos, size: end.startpos + end.size - start.startpos };
}

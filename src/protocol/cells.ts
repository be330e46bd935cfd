/**
 * The cells of spreadsheets: where the cell cursor stands, which cells are selected, what the formula bar shows.
 * While somebody writes in a cell, the text caret shows there, as in a text; so "cursorvisible:" tells the two
 * states apart.
 */

import type { SheetReport } from '../geometry/sheet/SheetGeometry';
import { selectionForm } from './cursors';
import { sentAs } from './delivery';
import {
	excerpt,
	jsonForm,
	MessageError,
	type MessageForm,
	number,
	numbers,
	optional,
	payloadOf,
	textForm,
	tokenForm,
	type Whole,
	word,
} from './forms';
import { EMPTY, type RawRectangle, readRectangle, writeRectangle } from './rectangles';

/** The area of cells, in print twips, as it is told: a twip short, so that the far corner lies in the last one. */
export function withinCells([x, y, width, height]: RawRectangle): RawRectangle {
	return [x, y, Math.max(0, width - 1), Math.max(0, height - 1)];
}

export function wholeCells([x, y, width, height]: RawRectangle): RawRectangle {
	return [x, y, width + 1, height + 1];
}

export interface Cell {
	/** See `withinCells`. */
	area: RawRectangle;
	/** Both count from 0. The cells of a sheet inside a slide or a page name none. */
	column: number;
	row: number;
}

/** "x, y, width, height, column, row"; nothing is "EMPTY". */
export function writeCell(cell: Cell | undefined): string {
	return cell ? `${writeRectangle(cell.area)}, ${cell.column}, ${cell.row}` : EMPTY;
}

export function readCell(text: string): Cell | undefined {
	const area = readRectangle(text);
	const [column = 0, row = 0] = text.match(/-?\d+/g)?.slice(4).map(Number) ?? [];
	return area && { area, column, row };
}

export interface CellCursorReport {
	/** None while no cell cursor shows. */
	cell?: Cell;
	/** The newest input that the report reflects. */
	inputSequence?: number;
}

/** ← The cell cursor has moved. The first cell is not reported: whoever opens a sheet asks for its cell cursor. */
export const cellCursor: MessageForm<CellCursorReport> = {
	prefix: 'cellcursor:',
	write({ cell, inputSequence }) {
		const newest = inputSequence === undefined ? '' : ` inputSequence=${inputSequence}`;
		return `cellcursor: ${writeCell(cell)}${newest}`;
	},
	read(line) {
		const [place, newest] = payloadOf(line, 'cellcursor:').split(/\s*inputSequence=/);
		return { cell: readCell(place), inputSequence: newest ? Number.parseInt(newest, 10) : undefined };
	},
};

/** → `.vyx:CellCursor` asks for it, with the size of a tile in pixels and in twips. ← The values are a cell's. */
export const cellCursorCommand = {
	name: '.vyx:CellCursor',
	write: (pixels: number, [width, height]: [width: number, height: number]) =>
		`.vyx:CellCursor?outputHeight=${pixels}&outputWidth=${pixels}&tileHeight=${height}&tileWidth=${width}`,
};

/**
 * → Selects the cells between two, each given as column and row. The cell cursor goes to the first; the other is the
 * end that moves when the selection grows. What is being written in a cell stays there.
 */
export const selectCellRange = sentAs(
	'view',
	tokenForm('selectcellrange', {
		from: numbers,
		to: numbers,
		sequence: optional(number),
	}),
);

/**
 * → Folds a group of columns or rows, or opens it: "hidden" or "visible". An index of -1 means all groups of the level
 * and below, and opens those above it. ← The geometry.
 */
export const outlineState = sentAs(
	'view',
	tokenForm('outlinestate', {
		type: word,
		level: number,
		index: number,
		state: word,
	}),
);

/**
 * → `.vyx:SheetGeometryData` asks where the columns and rows of the shown sheet lie. ← Who has asked hears it again
 * after each change, and when another sheet is shown.
 */
export interface SheetGeometryReport extends SheetReport {
	commandName: typeof sheetGeometryCommand;
	/** Where there is one, the server wants to hear that the client has the report. */
	number?: number;
}
export const sheetGeometryCommand = '.vyx:SheetGeometryData';
export const sheetGeometry = jsonForm<SheetGeometryReport>('commandvalues:');

/** → The client has taken in the geometry of this number: from now on it names cells by that. */
export const sheetGeometryTaken = sentAs('receipt', tokenForm('sheetgeometrytaken', { number }));

/**
 * ↔ So many of a sheet's first columns and rows stay in place while the others scroll. Their states follow each
 * change, and the geometry of each sheet that is shown.
 */
export const freezeColumnsCommand = '.vyx:FreezePanesColumn';
export const freezeRowsCommand = '.vyx:FreezePanesRow';

/** ← The rectangle around all selected cells, where there are several. They are marked by "textselection:". */
export const cellSelectionArea = selectionForm('cellselectionarea:');

/**
 * ← What a drag of the autofill handle would fill, and nothing when it is over. The handle lies on the lower right
 * corner of the selected cells: a press of exactly that point begins the drag.
 */
export const cellAutoFillArea = selectionForm('cellautofillarea:');

/** First column and row, last column and row. */
export type CellEnds = [number, number, number, number];

/** ← What there is on a sheet besides single cells. */
export interface CellRangesReport {
	part: number;
	tables: { range: CellEnds; editable: boolean }[];
	mergedCells?: CellEnds[];
	sparklineGroups?: CellEnds[][];
}
export const cellRanges = jsonForm<CellRangesReport>('cellranges:');

/** → Gives the table that begins at the same cell another end; `Range` is written as "0,0,3,9". */
export const tableRangeCommand = '.vyx:SetTavloTableRange';

/** ← The address of the cell cursor or the selection: "B3" or "B3:C5". */
export const cellAddress = textForm('celladdress:');

/** ← What the formula bar shows. */
export const cellFormula = textForm('cellformula:');

/** ← Another view's cell cursor; the rectangle is written as a cell. */
export const cellViewCursor = jsonForm<{ viewId: Whole; rectangle: string; part: string }>('cellviewcursor:');

export interface ValidityList {
	column: number;
	row: number;
	shown: boolean;
}

/** ← Whether a cell offers a list of its valid values. Alt and the Down key open it. */
export const validityListButton: MessageForm<ValidityList> = {
	prefix: 'validitylistbutton:',
	write: ({ column, row, shown }) => `validitylistbutton: ${column}, ${row}, ${shown ? 1 : 0}`,
	read(line) {
		const [column, row, shown] = line.match(/\d+/g)?.map(Number) ?? [];
		if (shown === undefined) throw new MessageError(`Incomplete: ${excerpt(line)}`);
		return { column, row, shown: shown === 1 };
	},
};

export interface ValidityInputHelp {
	title: string;
	content: string;
}

/** ← What may be written into the cell of the cursor. */
export const validityInputHelp = jsonForm<ValidityInputHelp>('validityinputhelp:');

/** ← Its state is why the formula in the cell of the cursor has failed: {"error":"#DIV/0!","cell":"B3"}. */
export const formulaErrorCommand = '.vyx:CellFormulaError';

/** ← Its state has the English names of functions that this server can't work out, with blanks between. */
export const missingFunctionsCommand = '.vyx:MissingFunctions';

/** Cells that a formula refers to. */
export interface ReferenceMark {
	/** Four numbers for each range: x, y, width, height. */
	rectangle: string;
	/** "ff0000" */
	color: string;
	part: number;
	/** Where the reference stands in the text of the formula: "start;end;startPara;endPara". */
	selection?: string;
	active?: string;
	picked?: string;
	structured?: string;
}

/** ← The cells that the formula refers to which is being written, on all sheets. */
export const referenceMarks = jsonForm<{ marks: ReferenceMark[] }>('referencemarks:');

/** ← They are marked no more. */
export const referenceClear = textForm('referenceclear:');

/** A function, or a named range, that begins with what is typed into a formula. */
export interface SheetFunction {
	/** "SUM(number 1; number 2; …)", or the name of the range. */
	signature: string;
	description?: string;
	namedRange?: boolean;
	/** On phones: its number, and the place of its category in the list of categories. */
	index?: number;
	category?: number;
}

/** Phones can get them by category. */
export interface FunctionsByCategory {
	categories: { name: string }[];
	functions: SheetFunction[];
	/** It has every function there is. */
	wholeList?: boolean;
}

export type FunctionList = SheetFunction[] | FunctionsByCategory;

const functions = jsonForm<FunctionList>('tavlofunctionlist:');

/** ← What would complete the formula that is being typed; nothing closes the list. */
export const tavloFunctionList: MessageForm<FunctionList | undefined> = {
	prefix: functions.prefix,
	write: (list) => (list ? functions.write(list) : `${functions.prefix} hidetip`),
	read: (line) =>
		payloadOf(line, functions.prefix).startsWith('hidetip') ? undefined : functions.read(line),
};

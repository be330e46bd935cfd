/** The commands for how the selected cells look, and the states that tell of the one at the cursor. */

import { vyxShortcutsDocType, vyxShortcutsMap } from '../../../src/protocol/shortcuts';
import { fontNames } from '../../layout/fonts';
import { argumentIn } from '../../messages/arguments';
import { codeOf } from '../../messages/shortcuts';
import { colourIn } from '../../text/looks/colours';
import { fontLook, largerSize, sizeLook, smallerSize } from '../../text/looks/letterFormats';
import { colourOf, type LetterLook, lookOf, withLook } from '../../text/looks/letterLooks';
import { Mark } from '../../text/TextModel';
import type { CellRange } from '../cells/addresses';
import type { Sheet } from '../Sheet';
import type { SheetView } from '../SheetView';
import { insertions } from '../writing/insertions';
import { type CellFormat, plainFormat } from './Formats';
import { sizeOf } from './letterSizes';
import { currencyIn, MOST_DECIMALS, type NumberFormat } from './numberFormats';

type Apply = (format: CellFormat) => CellFormat;
type Command = readonly [name: string, run: (view: SheetView, args?: unknown) => unknown];

/** What a command switches on, or off where the cell at the cursor has it already. */
interface Switch {
	isOn: (format: CellFormat) => boolean;
	on: (format: CellFormat, language: string) => CellFormat;
	off: Apply;
}

/**
 * Marks are bits of one number, so the other bits have to survive: with marks 5 and bit 4, off
 * leaves 1.
 */
const mark = (bit: number): Switch => ({
	isOn: ({ marks }) => (marks & bit) !== 0,
	on: (format) => ({ ...format, marks: format.marks | bit }),
	off: (format) => ({ ...format, marks: format.marks & ~bit }),
});

/**
 * Off means undefined. A member whose value is itself undefined, such as the bottom alignment,
 * therefore ends up the same whether it is switched on or off.
 */
const member = <Name extends keyof CellFormat>(name: Name, value: CellFormat[Name]): Switch => ({
	isOn: (format) => format[name] === value,
	on: (format) => ({ ...format, [name]: value }),
	off: (format) => ({ ...format, [name]: undefined }),
});

const number = (kind: NumberFormat['kind'], decimals: number, isGrouped = false): Switch => ({
	...member('number', { kind, decimals, isGrouped }),
	// Replaces the comparison from member, which would compare objects by identity and not
	// recognize an equal format. Decimals are left out, so a percent format with two decimals
	// still counts as percent.
	isOn: ({ number }) => number?.kind === kind && Boolean(number.isGrouped) === isGrouped,
});

const switches: Record<string, Switch> = {
	'.vyx:Bold': mark(Mark.bold),
	'.vyx:Italic': mark(Mark.italic),
	'.vyx:Underline': mark(Mark.underline),
	'.vyx:Strikeout': mark(Mark.strikeout),
	'.vyx:CommonAlignLeft': member('across', 'left'),
	'.vyx:CommonAlignHorizontalCenter': member('across', 'center'),
	'.vyx:CommonAlignRight': member('across', 'right'),
	'.vyx:CommonAlignTop': member('down', 'top'),
	'.vyx:CommonAlignVerticalCenter': member('down', 'middle'),
	'.vyx:CommonAlignBottom': member('down', undefined),
	'.vyx:WrapText': member('isWrapped', true),
	'.vyx:NumberFormatStandard': member('number', undefined),
	'.vyx:NumberFormatDecimal': number('number', 2),
	'.vyx:NumberFormatThousands': number('number', 2, true),
	'.vyx:NumberFormatPercent': number('percent', 0),
	'.vyx:NumberFormatCurrency': {
		...number('currency', 2, true),
		// The currency follows the language of the view, which is known only when the command
		// runs.
		on: (format, language) => ({
			...format,
			number: { kind: 'currency', decimals: 2, isGrouped: true, currency: currencyIn(language) },
		}),
	},
	'.vyx:NumberFormatScientific': number('scientific', 2),
	'.vyx:NumberFormatDate': number('date', 0),
	'.vyx:NumberFormatTime': number('time', 0),
};

export const setFontName = (view: SheetView, name: unknown) => setLook(view, fontLook(name));
export const setFontSize = (view: SheetView, size: unknown) => setLook(view, sizeLook(size));

/**
 * An argument that gives no look makes no edit, and the command returns false.
 */
const setLook = (view: SheetView, look: LetterLook | undefined) =>
	look !== undefined && format(view, withLetters(look));

const withLetters =
	(look: LetterLook): Apply =>
	(format) => ({ ...format, marks: withLook(format.marks, look) });

/**
 * sizeOf counts in twentieths, so 240 is passed on as 12. Each cell steps from its own size, not
 * from that of the cell at the cursor.
 */
const resize =
	(next: (size: number) => number): Apply =>
	(format) => ({ ...format, marks: withLook(format.marks, { size: next(sizeOf(format.marks) / 20) }) });

/**
 * The cell at the cursor alone decides whether a switch goes on or off, so a mixed selection
 * becomes uniform.
 */
export const formatCommands: Command[] = [
	...Object.entries(switches).map(
		([name, { isOn, on, off }]): Command => [
			name,
			(view) =>
				format(view, isOn(view.sheet.formats.at(view.cursor)) ? off : (old) => on(old, view.language)),
		],
	),
	['.vyx:CharFontName', (view, args) => setFontName(view, argumentIn(args, 'CharFontName.FamilyName'))],
	['.vyx:FontHeight', (view, args) => setFontSize(view, argumentIn(args, 'FontHeight.Height'))],
	['.vyx:Grow', (view) => format(view, resize(largerSize))],
	['.vyx:Shrink', (view) => format(view, resize(smallerSize))],
	[
		'.vyx:Color',
		(view, args) => {
			const colour = colourIn(args);
			// Letters have no negative colour: anything below zero becomes 0, black.
			return setLook(view, colour === undefined ? undefined : { colour: Math.max(colour, 0) });
		},
	],
	[
		'.vyx:BackgroundColor',
		(view, args) => {
			const colour = colourIn(args);
			if (colour === undefined) return false;
			// Below zero means no fill here, while 0 is a black one.
			return format(view, (old) => ({ ...old, fill: colour < 0 ? undefined : colour }));
		},
	],
	['.vyx:NumberFormatIncDecimals', (view) => changeDecimals(view, 1)],
	['.vyx:NumberFormatDecDecimals', (view) => changeDecimals(view, -1)],
	['.vyx:ResetAttributes', (view) => format(view, () => plainFormat)],
	['.vyx:FormatPaintbrush', takeBrush],
];

/** It has the look of the cell at the cursor. */
function takeBrush(view: SheetView, args: unknown): void {
	const isLasting = argumentIn(args, 'PersistentCopy') === true;
	// A double click comes as a click too.
	const isPutDown = view.brush && !isLasting;
	// A plain click with a brush in hand puts it down. A lasting request takes the look at the
	// cursor anew, even when a brush is already held.
	view.brush = isPutDown ? undefined : { format: view.sheet.formats.at(view.cursor), isLasting };
}

/** The cells that have just been selected with the mouse get the look of the brush. */
export function paintWithBrush(view: SheetView): void {
	const { brush } = view;
	if (!brush) return;
	if (!brush.isLasting) view.brush = undefined;
	// The whole format is replaced, conditions included, and not merged with what the cell had.
	format(view, () => brush.format);
}

/** By the codes of the keys that stand for some of them. */
export const commandKeys = new Map(
	[...formatCommands, ...insertions].map(([name, run]) => [
		codeOf({ ...vyxShortcutsMap, ...vyxShortcutsDocType.spreadsheet }[name]),
		(view: SheetView) => run(view),
	]),
);

/** All cells get as many as the one at the cursor will have. */
function changeDecimals(view: SheetView, step: 1 | -1): boolean {
	const { sheet, cursor } = view;
	const [, fraction = ''] = sheet.shownAt(cursor).split('.');
	// Without a number format, the digits shown after the point are counted: 3.25 has two, so a
	// step up gives three. A cell without a point starts from 0, and the result stays between 0
	// and MOST_DECIMALS.
	const { decimals } = sheet.formats.at(cursor).number ?? { decimals: fraction.length };
	const wanted = Math.min(MOST_DECIMALS, Math.max(0, decimals + step));
	// The order matters: the kind a cell already has overrides the default, so a percentage stays
	// one and only its decimals change.
	return format(view, (old) => ({
		...old,
		number: { kind: 'number', ...old.number, decimals: wanted },
	}));
}

const tallFormat: CellFormat = { marks: withLook(0, { size: 20 }), isWrapped: true };

/** What the height of a cell follows from, besides its text. */
function roomOf({ marks, isWrapped }: CellFormat): string {
	const { font, size } = lookOf(marks);
	return [font, size, isWrapped].join();
}

/** The blocks between rows that are filtered out, which keep their look. */
function unfilteredRanges({ rows }: Sheet, { first, last }: CellRange): CellRange[] {
	// Relies on the filtered rows coming in ascending order. For rows 2 to 8 with 4 and 5
	// filtered, row 4 ends the block 2 to 3, row 5 adds nothing as from is already 5, and the
	// closing call with 9 adds 6 to 8. If every row is filtered, the list is empty.
	const ranges: CellRange[] = [];
	let from = first.row;
	const endBefore = (row: number) => {
		if (row > from) ranges.push({ first: { ...first, row: from }, last: { ...last, row: row - 1 } });
		from = row + 1;
	};
	for (const row of rows.filteredBetween(first.row, last.row)) endBefore(row);
	endBefore(last.row + 1);
	return ranges;
}

/** One edit, for all cells that are selected. */
function format(view: SheetView, apply: Apply): boolean {
	// Writing in a cell is ended before the history is closed, and closing it again after the
	// change keeps later edits out of this undo step.
	const { document, history, part, selections, sheet } = view;
	view.writing.stop();
	history.close();
	const edit = history.edit('format');
	// Finds out whether heights can change by trying apply on two samples. One would not do:
	// setting size 20 leaves tallFormat as it was, yet alters smaller cells. So apply must be free
	// of side effects, since it runs here as well as on the cells.
	const resizes = [plainFormat, tallFormat].some((old) => roomOf(apply(old)) !== roomOf(old));
	const ranges = selections.flatMap((range) => unfilteredRanges(sheet, range));
	document.format(edit, part, ranges, apply, resizes);
	history.close();
	return true;
}

/**
 * Uses the same isOn as the switches, so a button shown as pressed is one whose command would
 * switch off. Values are sent as text, with -1 for a cell that has no fill.
 */
export function formatStates({ sheet, cursor }: SheetView): Record<string, string> {
	const format = sheet.formats.at(cursor);
	const { marks, fill = -1 } = format;
	return {
		...Object.fromEntries(Object.entries(switches).map(([name, { isOn }]) => [name, String(isOn(format))])),
		'.vyx:CharFontName': lookOf(marks).font ?? fontNames[0],
		'.vyx:FontHeight': String(sizeOf(marks) / 20),
		'.vyx:Color': String(colourOf(marks)),
		'.vyx:BackgroundColor': String(fill),
	};
}

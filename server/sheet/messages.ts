/** What people do in a spreadsheet. */

import {
	cellCursorCommand,
	selectCellRange,
	sheetGeometryCommand,
	sheetGeometryTaken,
	writeCell,
} from '../../src/protocol/cells';
import { commentsCommand } from '../../src/protocol/comments';
import { formulaChainCommand } from '../../src/protocol/formulaChain';
import { getTextSelection, mouse, pasteHeader, textSelectionContent } from '../../src/protocol/input';
import { QFButtons, VYXModifier } from '../../src/protocol/modifiers';
import { setClientPart } from '../../src/protocol/parts';
import { PRIMITIVES_COMMAND, TILES_COMMAND } from '../../src/protocol/vectors/pages';
import { reportSheetComments, sheetCommentCommands } from '../comments/sheetComments';
import { listComments } from '../comments/tell';
import { sheetDialogCommands } from '../dialogs/messages';
import { clipboardIn } from '../messages/arguments';
import { type Command, commandsOf } from '../messages/commands';
import { on } from '../messages/handler';
import { commandsForSelected } from '../objects/commands/commands';
import { creatingValues } from '../objects/creating/commands';
import { readHtml, writePlain } from '../text/copying/html';
import { markdownToHtml } from '../text/copying/markdown';
import { forgetBlocks, takeBlocks } from '../vectors/sheets';
import { axisCommands } from './axes/axisCommands';
import { headerCommands } from './axes/headerCommands';
import { outlineCommands, outlineMessage } from './axes/outlines';
import { paneCommands } from './axes/panes';
import { type Address, addressOf, isSame, isWithin } from './cells/addresses';
import { isJustCovered, mergeCommands, mergedIn } from './cells/mergeCommands';
import { openContextMenu } from './contextMenu';
import { ANNOTATED_MARKDOWN, writeAnnotated } from './copying/annotated';
import { readTable, withoutNotes, writeTable } from './copying/cellHtml';
import { withoutQuotes } from './copying/cellRows';
import { copy, cut, paste } from './copying/cutting';
import { formulaChainAt } from './formulas/formulaChain';
import { formulaCommands } from './formulas/formulaCommands';
import { written } from './formulas/languages';
import { borderCommands } from './looks/borderCommands';
import { conditionCommands } from './looks/conditions/commands';
import { formatCommands, paintWithBrush } from './looks/formatCommands';
import {
	copiedObjects,
	pasteAsObjects,
	sheetObjectCommands,
	sheetObjectMessages,
	takeMouseOnObjects,
} from './objects/objectMessages';
import type { CellPlace } from './SheetDocument';
import type { SheetView } from './SheetView';
import { searchCells } from './search';
import { filterCommands } from './tables/filterCommands';
import { isOnArrow, openFilter } from './tables/openFilter';
import { sortCommands } from './tables/sorting';
import { tableCommands } from './tables/tableCommands';
import { pageCommands } from './wholeSheets/pageCommands';
import { sheetCommands } from './wholeSheets/sheetCommands';
import { copyCells, insertFunction, pasteForeign, removeAround } from './writing/editing';
import { cellsToFill, fillCells } from './writing/filling';
import { insertions } from './writing/insertions';
import { pickByMouse } from './writing/picking';
import { cancelWriting, typing } from './writing/typing';

/** While objects are selected, some of these are for them. */
const cellCommands: (readonly [name: string, Command<SheetView>])[] = [
	['.vyx:Undo', (view) => showChange(view, view.history.undo())],
	['.vyx:Redo', (view) => showChange(view, view.history.redo())],
	['.vyx:Copy', copy],
	['.vyx:Cut', cut],
	['.vyx:Paste', pasteCopied],
	['.vyx:Delete', (view) => removeAround(view, 0, 1)],
	['.vyx:InsertFunction', insertFunction],
	['.vyx:ExecuteSearch', searchCells],
	['.vyx:AcceptFormula', (view) => view.writing.finish()],
	['.vyx:Cancel', cancelWriting],
	...borderCommands,
	...formatCommands,
	...mergeCommands,
	...conditionCommands,
	...sortCommands,
	...filterCommands,
	...paneCommands,
	...pageCommands,
	...headerCommands,
	...axisCommands,
	...outlineCommands,
	...formulaCommands,
	...insertions,
	...sheetDialogCommands,
	...tableCommands,
	...sheetCommands,
	...sheetCommentCommands,
	...sheetObjectCommands,
];

/**
 * The commands come last, and those for selected objects are made from the ones for cells.
 */
export const sheetMessages = [
	...typing,
	...sheetObjectMessages,
	outlineMessage,

	on(setClientPart, (view: SheetView, { part }) => {
		view.show(Number(part));
		view.answersPart = true;
	}),

	on(selectCellRange, (view: SheetView, { from, to }) => {
		const { seen, sheet } = view;
		// A number that is left out counts as 0, the first column or row.
		const ends = [from, to].map(([column = 0, row = 0]) => ({ column, row }));
		// The client names cells by where it last saw them. They may have moved since through what
		// others did, so both ends are looked up where they are now.
		const [first, last] = ends.map((cell) => seen.cellNow(sheet, cell));
		view.select({ first, last });
		// The cell that was meant no longer exists or has just been covered by a merge, so the
		// selection is on another one and writing lets go of it. Whether it is gone is asked with
		// the place that the client sent, not with the one found for it.
		if (seen.isGone(sheet, ends[0]) || isJustCovered(view, first)) view.writing.loseCell();
	}),

	on(sheetGeometryTaken, (view: SheetView, { number }) => view.seen.take(number)),

	on(mouse, (view: SheetView, event) => {
		const { type, count, buttons, modifier, ...place } = event;
		// As with selected cells, the place is where the client saw it, and everything below uses
		// where that is now.
		const { x, y, isGone } = view.seen.placeNow(view.sheet, place, view.twipsPerPixel);
		// Objects come before cells: what they take never reaches the selection.
		if (takeMouseOnObjects(view, { ...event, x, y })) return;
		const { merged } = view.sheet;
		const pressed = addressOf(view.places.getCellFromPos({ x, y }, 'tiletwips'));
		// In merged cells the first one stands for all: a press on C3 in B2:C3 counts as one on
		// B2. Arrows are still looked up with the cell that was really pressed.
		const cell = merged.firstAt(pressed);
		if (buttons & QFButtons.right && type === 'buttondown') {
			// A press within the selection keeps it, so that the menu is for all that is selected.
			if (!view.isWriting && !isWithin(view.selection, cell)) view.moveTo(cell);
			openContextMenu(view);
		}
		if (!(buttons & QFButtons.left)) return;
		if (type === 'buttondown' && !view.isWriting && isAtHandle(view, x, y)) {
			// Filling begins without a target. It gets one as the mouse moves, and the press
			// itself must not change the selection.
			view.filling = {};
			return;
		}
		// While a formula is being written, the mouse may pick cells for it. Only what isn't taken
		// for that goes on to the selection.
		if (view.isWriting && pickByMouse(view, type, cell, modifier)) return;
		if (view.filling) {
			const target = cellsToFill(view.selection, cell);
			view.filling.target = target;
			if (type !== 'buttonup') return;
			// Filling ends before the cells are written, and also when there is no target and
			// nothing is written.
			view.filling = undefined;
			if (target) fillCells(view, target);
			return;
		}
		// A press on an arrow goes to its cell. The window must not come between the press and its end.
		const isAtArrow = isOnArrow(view, pressed, x, y);
		if (type === 'buttonup') {
			// The list opens when the button is released, and only if cursor and end are both on
			// this cell: after dragging over several cells they aren't. With a brush the release
			// paints instead.
			if (isAtArrow && !view.brush && isSame(view.cursor, cell) && isSame(view.end, cell))
				openFilter(view, pressed);
			paintWithBrush(view);
			return;
		}
		// The second press of a double click would otherwise start writing in the cell below the
		// arrow.
		if (isAtArrow && count === 2) return;
		const isPress = type === 'buttondown';
		// Dragging extends what is selected, as does a press with Shift.
		const extend = !isPress || (modifier & VYXModifier.SHIFT) !== 0;
		// A press in the text that is being written leaves it open, and so does what is dragged from there.
		if (view.writing.isHere && (!isPress || isSame(cell, view.writing.cell.at))) {
			view.writing.isTypedOver = false;
			const { x: left, y: top } = view.places.getPrintTwipsPointFromTile({ x, y });
			const caret = view.writing.caretAt(left, top);
			// When extending, the anchor stays and the text between it and the caret is selected.
			// Otherwise both are at the same place and nothing is.
			view.writing.setCaret(caret, extend ? view.writing.anchor : caret);
			return;
		}
		// With Ctrl another range begins and the earlier ones stay.
		if (isPress && modifier & VYXModifier.CTRL) view.selectAlso(cell);
		else if (isPress || !isSame(cell, view.end)) view.moveTo(cell, extend);
		// This comes before the double click: nobody should start writing in a cell that merely
		// took the place of the one they pressed.
		if (isPress && isGone) view.writing.loseCell();
		else if (isPress && count === 2) view.writing.start();
	}),

	on(getTextSelection, (view: SheetView, { mimetype }) => {
		// Selected objects are copied instead of cells, if they have something in one of the
		// wanted formats.
		const objects = copiedObjects(view, mimetype.split(','));
		if (objects) {
			view.client.send(textSelectionContent.write(Object.fromEntries(objects)));
			return;
		}
		// Elsewhere a formula says nothing, and people mean what they see: "$2.50", "25%" and "9:30".
		const { sheet, language } = view;
		const text = copyCells(view, (at) => sheet.writtenAt(at, language));
		/** Other sheets go on with the numbers themselves. */
		const valueAt = (at: Address) =>
			sheet.formats.at(at).number ? written(sheet.shownAt(at), language) : sheet.writtenAt(at, language);
		const write = (format: string) => {
			if (format === ANNOTATED_MARKDOWN) return writeAnnotated(view);
			if (!format.startsWith('text/html')) return withoutQuotes(text);
			// Without a selection in the cell nothing is copied, and the clipboard keeps what it has.
			if (view.isWriting) return text && writeTable(text);
			// Merged cells are only told for a single selection, as several are put together into
			// one table. The last argument carries the values beside the texts: a cell that shows
			// $20.50 also gives 20.5.
			return writeTable(text, view.selections.length === 1 ? mergedIn(view) : [], copyCells(view, valueAt));
		};
		// The client asks for several formats at once, with commas between them, and gets an entry
		// for each.
		const content = mimetype.split(',').map((format) => [format, write(format)]);
		view.client.send(textSelectionContent.write(Object.fromEntries(content)));
	}),

	on(pasteHeader, (view: SheetView, { mimetype }, payload) => pasteSent(view, mimetype, payload)),

	...commandsOf<SheetView>(
		[...cellCommands, ...commandsForSelected(cellCommands)],
		[
			...creatingValues,
			[PRIMITIVES_COMMAND, takeBlocks],
			[TILES_COMMAND, forgetBlocks],
			[commentsCommand, (view) => listComments(view, reportSheetComments(view.document))],
			[cellCursorCommand.name, (view) => writeCell(view.cell)],
			[sheetGeometryCommand, (view) => view.askForGeometry()],
			[formulaChainCommand, formulaChainAt],
		],
	),
];

function pasteCopied(view: SheetView, args: unknown): void {
	// What was copied in this view goes first. The clipboard that comes with the command only
	// counts when there are neither cells nor objects from here.
	const held = view.copied || view.copiedObjects.length ? undefined : clipboardIn(args);
	if (held) pasteSent(view, held.mimetype, Buffer.from(held.content));
	else paste(view);
}

/** What comes from the clipboard of the browser. */
function pasteSent(view: SheetView, mimetype: string, payload: Uint8Array): void {
	// Objects are tried with the bytes as they came, before these are read as text, since an image
	// has no text to read.
	if (pasteAsObjects(view, mimetype, payload)) return;
	const sent = new TextDecoder().decode(payload);
	if (!mimetype.startsWith('text/')) return;
	const isMarkdown = mimetype.startsWith('text/markdown');
	const isHtml = isMarkdown || mimetype.startsWith('text/html');
	// Markdown becomes HTML first, so that both take the same way from here. Plain text is left as
	// it is.
	const text = isHtml ? withoutNotes(isMarkdown ? markdownToHtml(sent) : sent) : sent;
	const table = isHtml ? readTable(text) : undefined;
	// A table keeps its cells and merges. HTML without one is pasted as its plain text. An empty
	// table still counts as a table, as only a missing one falls through.
	pasteForeign(view, table?.text ?? (isHtml ? writePlain(readHtml(text)) : text), table?.merged);
}

/**
 * Goes to where something was undone or redone, which has already happened by now. On a hidden
 * sheet, or without a place, the view stays where it is.
 */
function showChange(view: SheetView, place: CellPlace | undefined): void {
	if (!place || !view.document.isVisible(place.sheet)) return;
	view.show(view.document.sheets.indexOf(place.sheet));
	// A selection around it stays.
	if (place.at && !isWithin(view.selection, place.at)) view.moveTo(place.at);
}

/** The client's handle lies on the lower right corner of the selected cells. */
function isAtHandle({ places, selection: { first, last } }: SheetView, x: number, y: number): boolean {
	const [from, to] = [first, last].map(({ column, row }) => ({ x: column, y: row }));
	const [left, top, width, height] = places.getCellsArea(from, to, 'tiletwips');
	// There is no tolerance, as the client sends the corner itself: with the left edge at 100 and
	// a width of 50 only x = 150 is on the handle.
	return x === left + width && y === top + height;
}

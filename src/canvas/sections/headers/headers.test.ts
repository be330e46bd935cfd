import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { createTestCanvas } from '../../../../test/testCanvas';
import { app } from '../../../core/app';
import { Evented } from '../../../core/Evented';
import { Point } from '../../../geometry/Point';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { SheetGeometry } from '../../../geometry/sheet/SheetGeometry';
import type { MapEvents } from '../../../map/events';
import type { CanvasSectionContainer } from '../../CanvasSectionContainer';
import { ColumnHeader } from './ColumnHeader';
import { CornerHeader } from './CornerHeader';
import type { HeaderEntry } from './HeaderInfo';
import { RowHeader } from './RowHeader';
import '../../../dom/theme.css';

/** Columns are 100 pixels wide, rows are 20 high. */
const [WIDTH, HEIGHT] = [1500, 300];
/** The room that the headers take. */
const [LEFT, TOP] = [49, 20];
let container: CanvasSectionContainer;
let columns: ColumnHeader;
let rows: RowHeader;
let sent: string[];
let typed: string[];
let isEditing: boolean;
let split: Point;
let zoomFrameScale: number | undefined;

beforeEach(() => {
	container = createTestCanvas(LEFT + 450, TOP + 100);
	// The stubs below read these variables when they are called, so a test can change editing, the
	// split or the zoom after the headers exist.
	[sent, typed, isEditing, split, zoomFrameScale] = [[], [], true, new Point(0, 0), undefined];
	// Events are real here, so what the headers listen to and fire on the map works as usual.
	const map = Object.assign(new Evented<MapEvents>(), {
		options: { defaultZoom: 10 },
		getZoom: () => 10,
		isEditMode: () => isEditing,
		getTileSectionMgr: () => ({ zoomFrameScale: () => zoomFrameScale }),
		// Joins a command and the values of its arguments, in their order: a width of 3704 for the
		// second column becomes ".vyx:ColumnWidth 3704 2".
		sendVyxCommand: (command: string, args: Record<string, { value: number }> = {}) =>
			sent.push([command, ...Object.values(args).map(({ value }) => value)].join(' ')),
		focus() {},
		_textInput: { _emptyArea() {}, _sendText: (text: string) => typed.push(text) },
		_docLayer: {
			isTavlo: () => true,
			sheetGeometry: new SheetGeometry(),
			_cellSelections: [],
			getSplitPanesContext: () => ({ getSplitPos: () => split }),
			isTavloRTL: () => false,
			_resizeHere() {},
		},
	});
	// Has to come before the headers are made, since they take the map from `app` in a field.
	app.map = map as unknown as typeof app.map;
	app.activeDocument = {
		activeLayout: { frameSize: new SimplePoint(450 * 15, 100 * 15) },
		getZoomScale: () => 1,
	} as unknown as typeof app.activeDocument;
	// With 15 twips to a pixel, a column of 1500 twips is 100 pixels wide and a row of 300 is 20
	// high.
	app.twipsToPixels = 1 / 15;
	app.pixelsToTwips = 15;
	hide('');
	scrollTo(0, 0);
	[rows, columns] = [new RowHeader(), new ColumnHeader()];
	for (const section of [new CornerHeader(), rows, columns]) {
		container.addSection(section);
	}
	// The scroll above came before there were any sections; this one lets the headers work out
	// what they show.
	container.onNewDocumentTopLeft();
});

/** As in the server's list: on and off take turns after each index. */
function hide(hidden: string): void {
	// With "0 2 " the hidden list reads "0:0 2 99": index 0 is shown, 1 and 2 are hidden, and 3 to
	// 99 are shown again. The same indexes are hidden among the rows.
	const axis = (size: number, last: number) => ({
		sizes: `${size}:${last} `,
		hidden: `0:${hidden}${last} `,
		filtered: `0:${last} `,
	});
	app.map._docLayer.sheetGeometry!.update({
		maxtiledcolumn: '99',
		maxtiledrow: '1048575',
		part: 0,
		columns: axis(WIDTH, 99),
		rows: axis(HEIGHT, 1_048_575),
	});
}

/**
 * Takes pixels and stores twips. The size of the view stays 450 by 100 pixels, wherever it is.
 */
function scrollTo(left: number, top: number): void {
	const view = new SimpleRectangle(left * 15, top * 15, 450 * 15, 100 * 15);
	Object.assign(app.activeDocument.activeLayout, { viewedRectangle: view });
	container.onNewDocumentTopLeft();
}

/**
 * Subtracts the visible size, not that in the document, so a column cut off by the scroll reads "C
 * 0-50".
 */
function shown(header: ColumnHeader | RowHeader): string[] {
	const entries: HeaderEntry[] = [];
	header._headerInfo.forEachElement((entry) => entries.push(entry));
	return entries.map(({ index, pos, size }) => `${header.nameOf(index)} ${pos - size}-${pos}`);
}

describe('headers show', () => {
	test.each([
		[
			'what is in sight, and the first as far as it is',
			250,
			0,
			'',
			1,
			'C 0-50, D 50-150, E 150-250, F 250-350, G 350-450',
		],
		[
			'what stays in place, and what scrolls beside it',
			150,
			200,
			'',
			1,
			'A 0-100, B 100-200, D 200-250, E 250-350, F 350-450, G 450-550, H 550-650',
		],
		['nothing of what is hidden', 50, 0, '0 2 ', 1, 'A 0-50, D 50-150, E 150-250, F 250-350, G 350-450'],
		['the frames of a zoom at their scale', 100, 200, '', 2, 'A 0-200, B 200-300, C 300-500, D 500-700'],
	])('%s', (_, left, frozen, hidden, scale, names) => {
		// All of this is set before the scroll, which makes the headers read it. In the zoom case
		// the scrolled part starts at (100 + 200) / 2 = 150 in the sheet, inside B. B ends at 200
		// * 2 - 100 = 300 and is cut off at the split, which leaves 200 to 300.
		hide(hidden);
		split = new Point(frozen, 0);
		zoomFrameScale = scale;
		scrollTo(left, 0);
		expect(shown(columns).join(', ')).toBe(names);
	});

	test('which cells are selected and where the cursor stands, also far down', () => {
		Object.assign(app.map._docLayer, {
			_cellSelections: [new SimpleRectangle(WIDTH, 0, 2 * WIDTH - 1, HEIGHT)],
		});
		app.tavlo.cellCursor.address = new SimplePoint(0, 999_999);
		app.tavlo.cellCursor.visible = true;
		scrollTo(0, 999_999 * 20);
		// The selection spans 1500 to 4499 twips. Columns are judged by their middle, so B at 2250
		// and C at 3750 are in it, while A at 750 and D at 5250 are not.
		const marks = [0, 1, 2, 3].map((index) => columns._headerInfo.getElementData(index)!);
		expect(marks.map(({ isCurrent }) => isCurrent)).toEqual([true, false, false, false]);
		expect(marks.map(({ isHighlighted }) => isHighlighted)).toEqual([false, true, true, false]);
		expect(shown(rows)[0]).toBe('1000000 0-20');
		expect(rows._headerInfo.getElementData(999_999)?.isCurrent).toBe(true);

		// Merged cells are one to the cursor.
		Object.assign(app.map._docLayer, { _cellSelections: [] });
		app.tavlo.cellCursor.rectangle = new SimpleRectangle(0, 0, 2 * WIDTH, HEIGHT);
		// Marks are worked out in an update and kept in the entries. Changing the cursor's
		// rectangle directly fires no event, so the update is called by hand.
		columns._updateCanvas();
		const areMarked = [0, 1, 2].map((index) => columns._headerInfo.getElementData(index)?.isHighlighted);
		expect(areMarked).toEqual([true, true, false]);

		// Whole rows have cells in each column, and still no column is selected.
		app.map.wholeRowSelected = true;
		columns._updateCanvas();
		expect(columns._headerInfo.getElementData(3)?.isHighlighted).toBe(true);
		// The menu depends on this difference: a column that is merely highlighted must be
		// selected before a command is sent for it.
		expect(columns._isRowColumnInSelectedRange(3)).toBe(false);
	});
});

describe('with the mouse', () => {
	const at = (type: string, x: number, y: number, init: MouseEventInit = {}) =>
		container.canvas.dispatchEvent(new MouseEvent(type, { clientX: x, clientY: y, buttons: 1, ...init }));
	// Moves without a button first, as a real pointer hovers before it presses.
	const drag = (from: [number, number], ...to: [number, number][]) => {
		at('mousemove', ...from, { buttons: 0 });
		at('mousedown', ...from);
		for (const place of to) at('mousemove', ...place);
	};
	const release = () => at('mouseup', 0, 0, { buttons: 0 });
	const inColumn = (index: number): [number, number] => [LEFT + 100 * index + 50, 10];
	// The last pixel of a column, well inside the narrow band at its end.
	const borderOf = (index: number): [number, number] => [LEFT + 100 * (index + 1) - 1, 10];

	test('a drag selects from where it began, however fast it is, and keys add to what is selected', () => {
		// The jump from column 1 to 3 sends nothing for the one between, and staying in 3 sends
		// nothing new. Going back to 2 sends the shorter range.
		drag(inColumn(1), inColumn(3), inColumn(3), inColumn(2));
		release();
		expect(sent).toEqual([
			'.vyx:SelectColumn  1 0',
			'.vyx:SelectColumn  3 4096',
			'.vyx:SelectColumn  2 4096',
		]);
		sent.length = 0;
		// Pressing and releasing in place sends nothing; the selection comes from the click, with
		// the keys held at that moment.
		at('mousedown', 10, TOP + 30);
		at('mouseup', 10, TOP + 30);
		at('click', 10, TOP + 30, { ctrlKey: true, shiftKey: true });
		expect(sent).toEqual(['.vyx:SelectRow  1 12288']);
	});

	// Widths are sent in hundredths of a millimetre: 100 + 40 pixels are 2100 twips, or 37.04 mm,
	// hence 3704. In the scrolled case 20 is added to the full 100 pixels, not to the 50 in sight.
	// With B hidden, 40 to the right gives B those 40 pixels, while 20 to the left leaves A with
	// 80.
	test.each([
		['wider', 1, 40, 0, '', '.vyx:ColumnWidth 3704 2'],
		['no narrower than nothing', 1, -300, 0, '', '.vyx:ColumnWidth 0 2'],
		['by what is scrolled out of sight too', 0, 20, 50, '', '.vyx:ColumnWidth 3175 1'],
		['or brings back what is hidden behind the border', 0, 40, 0, '0 1 ', '.vyx:ColumnWidth 1058 2'],
		['but not when it goes the other way', 0, -20, 0, '0 1 ', '.vyx:ColumnWidth 2117 1'],
	])('the drag of a border makes a column %s', (_, index, way, scrolled, hidden, command) => {
		hide(hidden);
		scrollTo(scrolled, 0);
		const [x, y] = borderOf(index);
		// Ends below the header, at a height of 60, because a drag goes on outside the section
		// where it began.
		drag([x - scrolled, y], [x - scrolled + way, 60]);
		release();
		expect(sent).toEqual([command]);
	});

	test('a drag that is called off changes nothing, nor does one in a view that only reads', () => {
		drag(borderOf(0), borderOf(1));
		container.cancelDragging();
		release();
		expect(sent).toEqual([]);
		isEditing = false;
		// Where nothing can be edited, the same press on the border selects the column instead.
		// The move stays within that column, so one command is sent.
		drag(borderOf(0), [LEFT + 95, 10]);
		release();
		at('dblclick', ...borderOf(0));
		expect(sent).toEqual(['.vyx:SelectColumn  0 0']);
	});

	test('a column goes into the formula of a dialog that waits for it, which stays open', () => {
		// Hides the canvas container of the same name in this test only; `drag` and `release`
		// still use the outer one.
		const container = document.createElement('div');
		let closed = 0;
		app.map.on('closepopups', () => closed++);
		Object.assign(app.map, {
			dialog: { hasOpenedDialog: () => true, getCurrentDialogContainer: () => container },
		});
		// The dialog's container has no id yet, so this first call neither types nor sends
		// anything. Once it has one, index 27 is typed as "AB:AB".
		columns.selectIndex(27, 0);
		container.dataset.uniqueId = 'FormulaDialog';
		columns.selectIndex(27, 0);
		rows.selectIndex(4, 0);
		drag(inColumn(0));
		release();
		expect([typed, sent, closed]).toEqual([['AB:AB', '5:5'], [], 0]);
	});

	test('the headers take the room that another pixel ratio asks for', () => {
		// At twice the ratio the corner is 96 by 38 pixels, and a line of 2 puts the headers at 98
		// and 40.
		Object.assign(app, { dpiScale: 2, roundedDpiScale: 2 });
		container.onResize(400, 300);
		expect([rows.size[0], columns.size[1], columns.myTopLeft, rows.myTopLeft]).toEqual([
			96,
			38,
			[98, 0],
			[0, 40],
		]);
	});
});

describe('the menu of a column', () => {
	let offered: { vyx?: string }[];
	let choose: (command: string) => void;

	beforeEach(() => {
		const place = document.createElement('div');
		place.id = 'canvas-container';
		document.body.append(place);
		onTestFinished(() => place.remove());
		Object.assign(app.map, { stateChangeHandler: { statusOf: () => ({ isEnabled: true }) } });
		// Stands for the real dropdown: it keeps the entries that are offered, and `choose`
		// reports one as selected, which runs its command.
		const OpenDropdown: typeof app.definitions.OpenDropdown = (_id, _anchor, entries, onEvent) => {
			offered = entries;
			choose = (vyx) => onEvent!('', 'selected', {} as never, '', { vyx } as never);
		};
		app.definitions = { OpenDropdown } as typeof app.definitions;
	});
	const openAt = (x: number) =>
		container.canvas.dispatchEvent(
			new MouseEvent('contextmenu', { clientX: x, clientY: 10, cancelable: true }),
		);

	test('is for that column alone, or for all that are selected when it is among them', () => {
		// This highlights each column but selects none, so the menu selects column 3 before it
		// deletes.
		app.map.wholeRowSelected = true;
		openAt(LEFT + 350);
		choose('.vyx:DeleteColumns');
		expect(sent).toEqual(['.vyx:SelectColumn  3 0', '.vyx:DeleteColumns']);
		sent.length = 0;
		Object.assign(app.map._docLayer, {
			_cellSelections: [new SimpleRectangle(WIDTH, 0, 3 * WIDTH - 1, HEIGHT)],
		});
		columns._updateCanvas();
		openAt(LEFT + 350);
		choose('.vyx:InsertColumnsBefore');
		expect(sent).toEqual(['.vyx:InsertColumns']);
		isEditing = false;
		// Emptied so that a list from the menus opened earlier can't be taken for a new one.
		offered = [];
		openAt(LEFT + 350);
		expect(offered).toEqual([]);
	});

	test('has on a protected sheet what is allowed there', () => {
		vi.spyOn(app.tavlo, 'isPartProtected').mockReturnValue(true);
		vi.spyOn(app.tavlo, 'isProtectedSheetEditAllowed').mockImplementation(
			(_, edit) => edit === 'insertcolumns',
		);
		openAt(LEFT + 350);
		// Deleting is missing because the sheet allows inserting alone, and hiding, showing and
		// the optimal width because they have no rule for protected sheets. The width and the
		// panes are offered whatever the sheet allows.
		expect(offered.map(({ vyx }) => vyx?.slice(5))).toEqual([
			'InsertColumnsBefore',
			'InsertColumnsAfter',
			'ColumnWidth',
			'FreezePanes',
		]);
	});
});

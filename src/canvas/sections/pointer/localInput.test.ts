/** Presses that the client answers itself, with objects and texts that only note down what is asked of them. */

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openTestDocument, type TestDocument } from '../../../../test/testDocument';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import type { Point } from '../../../geometry/Point';
import { inputMessages } from '../../../layer/tile/messages/inputMessages';
import { GraphicSelection } from '../../../selection/GraphicSelection';
import type { ObjectClasses } from '../../../selection/ObjectClasses';
import { objectPresses } from '../../../selection/presses/objectPresses';
import { tablePresses } from '../../../selection/presses/tablePresses';
import { textPresses } from '../../../selection/presses/textPresses';
import { ScrollSection } from '../scrolling/ScrollSection';
import { MouseControl } from './MouseControl';
import { addPresses } from './presses';

let opened: TestDocument;
/** Places are columns of 100 CSS pixels. */
let calls: string[];
/**
 * The fake `ChangeOutbox` reads this through a closure on each call, so a test can let the undo be
 * answered in the middle of a drag.
 */
let undoOnItsWay: boolean;

/**
 * From twips to canvas pixels, then CSS pixels, then hundreds: an event in column 2 lies at 250
 * CSS pixels, and 2.5 is rounded down to 2.
 */
const columnOf = (x: number) => Math.floor((x * app.twipsToPixels) / app.dpiScale / 100);
/**
 * The column is written only when a place is passed. That tells a drag ended by release ("drop 4")
 * from one called off without a place ("put back").
 */
const note =
	(name: string) =>
	(place?: Point): void =>
		void calls.push(place ? `${name} ${columnOf(place.x)}` : name);

class Drawn {
	dragTo = note('draw to');
	/**
	 * These two ids are what "select 7,8" shows once a lasso is let go.
	 */
	selects = () => [7, 8];
}

/** An object 2 in the second column, with object 3 behind it. */
const objects: ObjectClasses = {
	RenderGeometrySection: {
		answersPointer: () => true,
		objectIdAt: (x) => (columnOf(x) === 2 ? 2 : undefined),
		objectIdsAt: () => [2, 3],
		pointerAt: (x) => (columnOf(x) === 2 ? 'move' : 'default'),
	},
	Interaction: {
		modeOn: () => false,
		// `push` returns the new length, which is above zero, so the presses note themselves and
		// answer true, as a press that was taken does.
		context: () => ({
			press: (id) => calls.push(`press ${id}`) > 0,
			altPress: (ids) => calls.push(`behind ${ids}`) > 0,
			doublePress: (id) => calls.push(`open ${id}`) > 0,
			takesHoldFor: (id) => id,
			selectCellRange: (from, to) => void calls.push(`cells ${from.column}-${to.column}`),
		}),
	},
	ClassicTableContext: {
		// Without data there is no selected table, and presses fall through to objects and text.
		// The test about cells puts `{}` in its place.
		data: () => undefined,
		layout: () => ({ columns: [], rows: [] }),
		// Columns 0 to 5 are cells. Further right there is none, so a drag to column 8 finds no
		// cell to extend to.
		cellAt: (_, x) => (columnOf(x) < 6 ? { column: columnOf(x), row: 0 } : null),
		editedCell: () => ({ column: 3, row: 0 }),
		noteInputSent() {},
		outdatedCellReport: () => false,
	},
	FrameSelect: Object.assign(class extends Drawn {}, { begins: () => undefined }),
	LassoSelect: Object.assign(class extends Drawn {}, {
		// It begins only with a modifier held. `objects` may name itself here, since this runs
		// long after the constant is set.
		begins: (_: Point, modifier: number) => (modifier ? new objects.LassoSelect(_) : undefined),
		drawnWith: (modifier: number) => modifier === app.VYXModifier.CTRL,
		mayBeginAt: () => true,
		pointer: () => 'url(images/lasso.svg) 3 21, crosshair',
		pointerImage: 'images/lasso.svg',
	}),
	ChangeOutbox: { undoOnItsWay: () => undoOnItsWay },
};

beforeEach(() => {
	opened = openTestDocument(10, 1000, 600);
	const { map, sections } = opened;
	// The real message methods are put on the layer, so that what goes to the server can be read
	// in `opened.sent`; the rest are stubs for calls made along the way.
	Object.assign(map._docLayer, inputMessages, { followNextCursorJump() {}, _clearSearchResults() {} });
	Object.assign(map, { focus() {}, _textInput: { _emptyArea() {}, cancelKeyboardRequest() {} } });
	app.activeDocument.mouseControl = new MouseControl();
	sections.addSection(app.activeDocument.mouseControl);
	sections.addSection(new ScrollSection());
	// Columns count from the edge of the canvas.
	vi.spyOn(app.activeDocument.activeLayout, 'getCenteringOffset').mockReturnValue([0, 0]);
	app.activeDocument.activeLayout.refreshVisibleAreaRectangle();
	// Whatever the setup has sent is dropped, so that `toServer` tells only of the test's own
	// input.
	opened.sent.length = 0;

	calls = [];
	undoOnItsWay = false;
	// The real takers are tested here; only the objects they ask are fakes.
	addPresses({
		tables: tablePresses(objects),
		objects: objectPresses(objects),
		text: textPresses(objects),
	});
	vi.spyOn(GraphicSelection, 'selectObjects').mockImplementation((ids) => void calls.push(`select ${ids}`));
	// Assigned, not spied on, so `restoreAllMocks` does not undo it: `afterEach` has to clear it
	// by hand.
	Object.assign(GraphicSelection, {
		selectionSection: {
			beginCarrying: note('lift'),
			carryTo: note('carry to'),
			finishCarrying: note('drop'),
			cancelCarrying: note('put back'),
			showTheHoldBack: note('wait'),
		},
	});
	vi.spyOn(RenderManager, 'startTextDrag').mockReturnValue(true);
	vi.spyOn(RenderManager, 'dragTextTo').mockImplementation((x) => void calls.push(`text to ${columnOf(x)}`));
	vi.spyOn(RenderManager, 'endTextDrag').mockImplementation(note('end text'));
	// From column 7 on, a text drag has left its text; columns 4 and 5 are still inside.
	vi.spyOn(RenderManager, 'textDragLeavesItsText').mockImplementation((x) => columnOf(x) > 6);
});

afterEach(() => {
	addPresses({ tables: {}, objects: {}, text: {} });
	Object.assign(GraphicSelection, { selectionSection: undefined });
	vi.restoreAllMocks();
	// The caret's visibility is shared by the app. Left on, it would make the next test's drags
	// select text.
	app.setCursorVisibility(false);
	opened.sections.removeSection('mouse-control');
});

function mouse(type: string, column: number, init?: MouseEventInit): void {
	// The middle of the column, so that rounding cannot move it into the next one. `detail` stays
	// 1 even for a second click: a higher count on a first click would be taken as a slow double
	// click and flushed at once. `init` comes last and overrides all of these.
	const at = { clientX: column * 100 + 50, clientY: 300, buttons: 1, detail: 1, ...init };
	opened.sections.canvas.dispatchEvent(new MouseEvent(type, at));
}

/** Presses in the first column and moves through the others. */
function drag([from, ...others]: number[], init?: MouseEventInit): void {
	mouse('mousedown', from, init);
	// The button stays down: the test itself lets go or calls the drag off.
	for (const column of others) mouse('mousemove', column, init);
}

/**
 * It empties the list, so each call gives only the messages since the last one.
 */
const toServer = () => opened.sent.splice(0).map((line) => /type=(\w+)/.exec(line)?.[1]);

test('a click selects an object, a double one opens it, and Alt goes through those that lie there', () => {
	mouse('click', 2);
	mouse('click', 2);
	// The second click waits for a possible third. Flushing it here stands for the 250
	// milliseconds running out, and brings "open 2".
	app.activeDocument.mouseControl.flushPendingClick();
	mouse('click', 2, { altKey: true });
	// An Alt click that is taken forgets the pending count, so two in a row stay two single ones
	// and nothing is opened.
	mouse('click', 2, { altKey: true });
	expect(calls).toEqual(['press 2', 'open 2', 'behind 2,3', 'behind 2,3']);
	expect(toServer()).toEqual([]);
});

test('an object is carried, once an undo has been answered, and put back when the drag is called off', () => {
	undoOnItsWay = true;
	// With the undo still unanswered, the move to column 3 only brings "wait": nothing is selected
	// or lifted yet.
	drag([2, 3]);
	undoOnItsWay = false;
	// Now the carrying begins, from where the button went down: "lift 2", though the pointer is
	// already at column 4.
	mouse('mousemove', 4);
	mouse('mouseup', 4);
	expect(calls.splice(0)).toEqual(['wait', 'select 2', 'lift 2', 'carry to 4', 'drop 4']);
	drag([2, 3]);
	opened.sections.cancelDragging();
	expect(calls).toEqual(['select 2', 'lift 2', 'carry to 3', 'put back']);
	expect(toServer()).toEqual([]);
});

test('with Ctrl, a lasso is drawn around objects, and the pointer says so before', () => {
	const { canvas } = opened.sections;
	// The pointer has to be over the section first, because a key changes the cursor only while it
	// is hovered.
	mouse('mousemove', 0, { buttons: 0 });
	expect(canvas.style.cursor).toBe('default');
	const key = (type: string, ctrlKey: boolean) =>
		document.body.dispatchEvent(new KeyboardEvent(type, { key: 'Control', ctrlKey, bubbles: true }));
	// No mouse move follows: the key alone must change the pointer.
	key('keydown', true);
	expect(canvas.style.cursor).toContain('lasso');
	key('keyup', false);
	expect(canvas.style.cursor).toBe('default');

	drag([0, 3], { ctrlKey: true });
	mouse('mouseup', 3);
	drag([0, 3], { ctrlKey: true });
	// Called off, the second lasso has been drawn but selects nothing, so "select 7,8" appears
	// once.
	opened.sections.cancelDragging();
	expect(calls).toEqual(['draw to 3', 'select 7,8', 'draw to 3']);
	expect(objects.RenderGeometrySection.dragSelect).toBeUndefined();
	expect(toServer()).toEqual([]);
});

test('text is selected here until the drag leaves it; then the server gets the whole drag', () => {
	// The client selects text itself only while the caret is visible.
	app.setCursorVisibility(true);
	drag([3, 4, 5]);
	expect(toServer()).toEqual([]);
	// Column 8 is outside the text, so the local drag ends and the press is sent after all:
	// `buttondown` at the place where it began, then `move` to the current one. The release adds
	// `buttonup`.
	mouse('mousemove', 8);
	mouse('mouseup', 8);
	expect(calls).toEqual(['text to 4', 'text to 5', 'end text']);
	expect(toServer()).toEqual(['buttondown', 'move', 'buttonup']);
});

test('from the text of a cell into another one, a drag selects cells', () => {
	app.setCursorVisibility(true);
	vi.spyOn(objects.ClassicTableContext, 'data').mockReturnValue({});
	// 3.1 is at 360 CSS pixels, still in column 3, so it selects text. Column 4 is another cell:
	// the text drag ends and cells 3 to 4 are selected, then 3 to 5. Column 8 has no cell and adds
	// nothing.
	drag([3, 3.1, 4, 5, 8]);
	mouse('mouseup', 8);
	// A Shift press that never moves leaves no note. The click after it extends the selection from
	// the edited cell, column 3, to column 1.
	drag([1], { shiftKey: true });
	mouse('mouseup', 1);
	mouse('click', 1, { shiftKey: true });
	expect(calls).toEqual(['text to 3', 'end text', 'cells 3-4', 'cells 3-5', 'cells 3-1']);
	expect(toServer()).toEqual([]);
});

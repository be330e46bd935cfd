/** Presses that a feature answers itself: what of them the server hears. */

import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openTestDocument, type TestDocument } from '../../../../test/testDocument';
import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { inputMessages } from '../../../layer/tile/messages/inputMessages';
import { VYXModifier } from '../../../protocol/modifiers';
import { ScrollSection } from '../scrolling/ScrollSection';
import { MouseControl } from './MouseControl';
import { type LocalDrag, pressTakers } from './presses';

let opened: TestDocument;
/** Places are columns of 100 CSS pixels. */
let calls: string[];
let feature: AbortController;

/**
 * The place comes in twips and goes to core pixels, then CSS pixels, then columns: 250 CSS pixels
 * give 2.5, so column 2.
 */
const columnOf = ({ x }: SimplePoint) => Math.floor((x * app.twipsToPixels) / app.dpiScale / 100);

/** Goes as far as the sixth column. */
const drag = (name: string): LocalDrag => ({
	scrolls: false,
	moveTo(place) {
		const column = columnOf(place);
		calls.push(`${name} to ${column}`);
		// Returning nothing leaves the rest of the drag to the server: column 6 still goes on
		// here, column 8 does not. The move is noted in both cases.
		return column > 6 ? undefined : this;
	},
	end: (place) => void calls.push(place ? `${name} ends at ${columnOf(place)}` : `${name} is called off`),
});

beforeEach(() => {
	opened = openTestDocument(10, 1000, 600);
	const { map, sections } = opened;
	Object.assign(map._docLayer, inputMessages, { followNextCursorJump() {}, _clearSearchResults() {} });
	Object.assign(map, { focus() {}, _textInput: { _emptyArea() {}, cancelKeyboardRequest() {} } });
	app.activeDocument.mouseControl = new MouseControl();
	sections.addSection(app.activeDocument.mouseControl);
	sections.addSection(new ScrollSection());
	// Columns count from the edge of the canvas.
	vi.spyOn(app.activeDocument.activeLayout, 'getCenteringOffset').mockReturnValue([0, 0]);
	app.activeDocument.activeLayout.refreshVisibleAreaRectangle();
	// Drops what the setup itself sent, so that a test sees its own messages alone.
	opened.sent.length = 0;

	calls = [];
	// The new length of the list is at least 1, so noting a call also returns true, which tells
	// that the press was answered.
	const note = (what: string) => calls.push(what) > 0;
	feature = new AbortController();
	// Something lies in the second column, …
	pressTakers.add(
		'objects',
		{
			// False in the other columns, which leaves a click in column 4 to the server.
			click: ({ place }) => columnOf(place) === 2 && note('click'),
			altClick: ({ place }) => columnOf(place) === 2 && note('click behind'),
			clicks: ({ place }, count) => columnOf(place) === 2 && note(`${count} clicks`),
			carry: ({ place }) => (columnOf(place) === 2 ? drag('carry') : undefined),
			// Compares the whole modifier, so Ctrl together with Shift would still give 'default'.
			pointer: ({ modifier }) => (modifier === VYXModifier.CTRL ? 'crosshair' : 'default'),
		},
		feature.signal,
	);
	// … and text all over the page.
	pressTakers.add('text', { select: () => drag('select') }, feature.signal);
});

afterEach(() => {
	// The takers sit in a list that the whole module shares; they must leave it before the next
	// test adds its own.
	feature.abort();
	vi.restoreAllMocks();
	opened.sections.removeSection('mouse-control');
});

function mouse(type: string, column: number, init?: MouseEventInit): void {
	// Aims at the middle of a column, so column 2 is pressed at 250. Values in init win, as they
	// are spread last.
	const at = { clientX: column * 100 + 50, clientY: 300, buttons: 1, detail: 1, ...init };
	opened.sections.canvas.dispatchEvent(new MouseEvent(type, at));
}

/**
 * Empties the list as it reads, so each call tells of the messages since the one before.
 */
const toServer = () => opened.sent.splice(0).map((line) => /type=(\w+)/.exec(line)?.[1]);

test('clicks are counted for who takes them, but not with Alt; the others are the server’s', () => {
	// Both events carry a detail of 1, so the count of two has to come from the mouse control and
	// not from the event.
	mouse('click', 2);
	mouse('click', 2);
	app.activeDocument.mouseControl.flushPendingClick();
	mouse('click', 2, { altKey: true });
	mouse('click', 2, { altKey: true });
	expect(calls.splice(0)).toEqual(['click', '2 clicks', 'click behind', 'click behind']);
	expect(toServer()).toEqual([]);
	mouse('click', 4);
	app.activeDocument.mouseControl.flushPendingClick();
	expect(calls).toEqual([]);
	expect(toServer()).toEqual(['buttondown', 'buttonup']);
});

test('a drag goes to the first who takes it, and can be called off', () => {
	mouse('mousedown', 2);
	for (const column of [3, 4]) mouse('mousemove', column);
	mouse('mouseup', 4);
	// Nothing can be carried in column 3, so the text's select takes this drag. Calling it off
	// passes no place, hence no column in the last note.
	mouse('mousedown', 3);
	mouse('mousemove', 4);
	opened.sections.cancelDragging();
	expect(calls).toEqual([
		...['carry to 3', 'carry to 4', 'carry ends at 4'],
		...['select to 4', 'select is called off'],
	]);
	expect(toServer()).toEqual([]);
});

test('the server gets the whole of a drag that was given up on its way', () => {
	mouse('mousedown', 3);
	for (const column of [4, 5]) mouse('mousemove', column);
	expect(toServer()).toEqual([]);
	// Column 8 makes moveTo return nothing. The server then hears of the press it was not told
	// about, before the move.
	mouse('mousemove', 8);
	mouse('mouseup', 8);
	expect(toServer()).toEqual(['buttondown', 'move', 'buttonup']);
});

test('the pointer says what a press would do, also when a key changes that', () => {
	const { canvas } = opened.sections;
	mouse('mousemove', 0, { buttons: 0 });
	expect(canvas.style.cursor).toBe('default');
	const key = (type: string, ctrlKey: boolean) =>
		document.body.dispatchEvent(new KeyboardEvent(type, { key: 'Control', ctrlKey, bubbles: true }));
	// The mouse stays where it is, so the key alone has to bring the new pointer.
	key('keydown', true);
	expect(canvas.style.cursor).toBe('crosshair');
	key('keyup', false);
	expect(canvas.style.cursor).toBe('default');
});

/** The mouse in the text. */

import { mouse, mousePointer, selectText, textCaret } from '../../src/protocol/input';
import { QFButtons, VYXModifier } from '../../src/protocol/modifiers';
import { tooltip } from '../../src/protocol/notices';
import { writeRectangle } from '../../src/protocol/rectangles';
import { openContextMenu } from '../text/contextMenu';
import { fieldAt, fieldOf } from '../text/fields/fields';
import { paint } from '../text/looks/paintbrush';
import { paragraphAt, wordAt } from '../text/movement';
import { takeMouseOnPictures } from '../text/pictures/picturePointer';
import { comparePositions, isBetween, type Position, type Range, type TextModel } from '../text/TextModel';
import type { TextView as View } from '../text/TextView';
import { openField } from './fields';
import { on } from './handler';

const FIELD_HINT = 'A field: click it and press Alt+Down to fill it in';

export const pointer = [
	on(mouse, takeMouse),

	on(textCaret, (view: View, { version, ...fields }) => {
		const { object, paragraph, index, anchorparagraph, anchorindex } = fields;
		// A missing anchor counts as 0 here, merely to pass the check. A negative or fractional
		// number drops the whole message, and the caret stays.
		const numbers = [paragraph, index, anchorparagraph ?? 0, anchorindex ?? 0];
		if (!numbers.every((value) => Number.isInteger(value) && value >= 0)) return;
		// The view has gone on to another text: the answer says where its caret is.
		if (object !== view.objectId) return;
		const caret = { paragraph, offset: index };
		// Both parts of the anchor are needed; with only one, the caret is put without a
		// selection.
		const isSelecting = anchorparagraph !== undefined && anchorindex !== undefined;
		const anchor = isSelecting ? { paragraph: anchorparagraph, offset: anchorindex } : caret;
		const now = (place: Position) => (version === undefined ? place : view.placeNow(place, version));
		// The anchor goes in as `from` and the caret as `to`, so a selection made backwards has
		// `from` behind `to`.
		view.select({ from: now(anchor), to: now(caret) });
	}),

	on(selectText, (view: View, { type, x, y }) => moveEnd(view, type, view.layout.positionAt(x, y))),
];

/**
 * Pictures get each event first, and one that they take goes no further. The rest becomes a press,
 * a drag, a release or a hover by its type and buttons.
 */
export function takeMouse(view: View, event: ReturnType<typeof mouse.read>): void {
	if (takeMouseOnPictures(view, event)) return;
	const { type, x, y, count, buttons, modifier } = event;
	const place = view.layout.positionAt(x, y);
	if (type === 'buttonup') release(view);
	else if (type === 'buttondown') {
		if (buttons & QFButtons.left) press(view, place, count, (modifier & VYXModifier.SHIFT) !== 0);
		else if (!isBetween(view.selection.from, place, view.selection.to)) view.moveTo(place);
		// Comes after the press has been dealt with, so the menu opens for the selection or caret
		// as it now is.
		if (buttons & QFButtons.right) openContextMenu(view);
	} else if (type === 'move') {
		// Left must be the only button held, unlike the bit test for a press: with left and right
		// together, a move just hovers.
		if (buttons === QFButtons.left) drag(view, place);
		else hover(view, x, y);
	}
}

/** What one, two and three clicks select. */
const units: ((text: TextModel, at: Position) => Range)[] = [
	(_, at) => ({ from: at, to: at }),
	wordAt,
	paragraphAt,
];

function press(view: View, place: Position, count: number, extendSelection: boolean): void {
	// Four clicks or more count as three. A count of 0 gives index -1, which finds nothing and
	// falls back to the plain caret.
	const unit = units[Math.min(count, units.length) - 1] ?? units[0];
	// With Shift the drag starts from the anchor as an empty range, whatever the count. Both ends
	// are copies, so that they share no object with the view's anchor or each other.
	const start = extendSelection
		? { from: { ...view.anchor }, to: { ...view.anchor } }
		: unit(view.text, place);
	view.drag = { unit: (at) => unit(view.text, at), start };
	if (extendSelection) view.moveTo(place, true);
	else view.select(start);
}

/**
 * After a double click on "two" in "one two three", the start is 4 to 7. Dragging back into "one"
 * selects from 7 to 0, and dragging on into "three" selects from 4 to 13.
 */
function drag(view: View, place: Position): void {
	if (!view.drag) return;
	const { unit, start } = view.drag;
	const { from, to } = unit(place);
	// The unit where the drag began stays selected, whichever way it goes.
	if (comparePositions(place, start.from) < 0) view.select({ from: start.to, to: from });
	else view.select({ from: start.from, to: comparePositions(to, start.to) > 0 ? to : start.to });
}

/** A finger drags an end of the selection: up to the other one. */
function moveEnd(view: View, end: string, to: Position): void {
	const other = { ...(end === 'start' ? view.selection.to : view.selection.from) };
	// An end that would meet or cross the other one is ignored, so this never empties or turns
	// round the selection. The dragged end becomes `to`, also when it is the start.
	const order = comparePositions(to, other);
	if (end === 'start' ? order < 0 : order > 0) view.select({ from: other, to });
}

function release(view: View): void {
	// Has to be worked out before `view.drag` is cleared below, since a release without a press in
	// the text is no click.
	const isClick = view.drag !== undefined && !view.hasSelection;
	if (view.drag) paint(view);
	view.drag = undefined;
	// The place of a picture is there to be pressed.
	if (isClick && fieldOf(view)?.isPicture) openField(view);
}

/** Says how a field is filled in, while the pointer rests on it. */
function hover(view: View, x: number, y: number): void {
	tellPointer(view);
	const { document, text, layout } = view;
	const field = document.type === 'text' && fieldAt(text, layout.positionAt(x, y));
	if (!field) return;
	const places = layout.selectionBetween(field.content.from, field.content.to);
	// The field was found by a position in the text; its rectangles then tell whether the pointer
	// is really over the content, edges included.
	const place = places.find(
		([left, top, width, height]) => x >= left && x <= left + width && y >= top && y <= top + height,
	);
	if (!place) return;
	const rectangle = writeRectangle(place);
	view.client.send(tooltip.write({ type: 'generaltooltip', text: FIELD_HINT, rectangle }));
}

export function tellPointer(view: View, shape = 'text'): void {
	// Moves of the mouse come in great numbers, so a shape is sent only when it differs from the
	// last one this view was told.
	if (view.told.pointer === shape) return;
	view.told.pointer = shape;
	view.client.send(mousePointer.write(shape));
}

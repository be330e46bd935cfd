/** The mouse in the text. */

import { mouse, mousePointer } from '../../src/protocol/input';
import { QFButtons, VYXModifier } from '../../src/protocol/modifiers';
import { paragraphAt, wordAt } from '../text/movement';
import { comparePositions, isBetween, type Position, type Range, type TextModel } from '../text/TextModel';
import type { TextView as View } from '../text/TextView';
import { on } from './handler';

export const pointer = [
	on(mouse, (view: View, { type, x, y, count, buttons, modifier }) => {
		const place = view.layout.positionAt(x, y);
		if (type === 'buttonup') view.drag = undefined;
		else if (type === 'buttondown') {
			if (buttons & QFButtons.left) press(view, place, count, (modifier & VYXModifier.SHIFT) !== 0);
			else if (!isBetween(view.selection.from, place, view.selection.to)) view.moveTo(place);
		} else if (type === 'move') {
			if (buttons === QFButtons.left) drag(view, place);
			else tellPointer(view);
		}
	}),
];

/** What one, two and three clicks select. */
const units: ((text: TextModel, at: Position) => Range)[] = [
	(_, at) => ({ from: at, to: at }),
	wordAt,
	paragraphAt,
];

function press(view: View, place: Position, count: number, extendSelection: boolean): void {
	const unit = units[Math.min(count, units.length) - 1] ?? units[0];
	const start = extendSelection
		? { from: { ...view.anchor }, to: { ...view.anchor } }
		: unit(view.text, place);
	view.drag = { unit: (at) => unit(view.text, at), start };
	if (extendSelection) view.moveTo(place, true);
	else view.select(start);
}

function drag(view: View, place: Position): void {
	if (!view.drag) return;
	const { unit, start } = view.drag;
	const { from, to } = unit(place);
	// The unit where the drag began stays selected, whichever way it goes.
	if (comparePositions(place, start.from) < 0) view.select({ from: start.to, to: from });
	else view.select({ from: start.from, to: comparePositions(to, start.to) > 0 ? to : start.to });
}

function tellPointer(view: View): void {
	if (view.told.pointer === 'text') return;
	view.told.pointer = 'text';
	view.client.send(mousePointer.write('text'));
}

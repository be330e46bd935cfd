/** Keys and letters while nobody writes: they are for what is selected on the slide. */

import { VYXKey } from '../../src/protocol/keys';
import { KEY_MASK, VYXModifier } from '../../src/protocol/modifiers';
import type { SlidesView } from '../slides/SlidesView';
import { Mark } from '../text/TextModel';
import { toggleMark } from '../text/writing/editing';
import { sendMenuOfObjects } from './contextMenu';
import { deleteObjects, moveObjects } from './editing';
import type { ObjectsView } from './ObjectsView';
import type { PageObject } from './PageObject';
import { emptyCells, nextCellOf } from './tables/cells';
import { insertRowBehind } from './tables/commands';
import { formatTexts } from './textFormats';

/** Twips: a millimetre, and a centimetre with Shift. */
const STEP = 57;
const LARGE_STEP = 567;

const ways = new Map<number, readonly [across: number, down: number]>([
	[VYXKey.LEFT, [-1, 0]],
	[VYXKey.RIGHT, [1, 0]],
	[VYXKey.UP, [0, -1]],
	[VYXKey.DOWN, [0, 1]],
]);

const markKeys = new Map<number, number>([
	[VYXKey.B | VYXModifier.CTRL, Mark.bold],
	[VYXKey.I | VYXModifier.CTRL, Mark.italic],
	[VYXKey.U | VYXModifier.CTRL, Mark.underline],
]);

/** `pressed` has the bits of the modifiers. False for a key that is for something else. */
export function takeKeyForObjects(view: SlidesView, pressed: number): boolean {
	const { objectSelection, objectPage: page, isWriting } = view;
	if (isWriting || !page) return false;
	const code = pressed & KEY_MASK;
	const isShiftHeld = (pressed & VYXModifier.SHIFT) !== 0;
	if (code === VYXKey.TAB) return selectNext(view, isShiftHeld ? -1 : 1);
	if (pressed === (VYXKey.HOME | VYXModifier.CTRL)) return selectOneOf(view, () => 0);
	if (pressed === (VYXKey.END | VYXModifier.CTRL)) return selectOneOf(view, () => -1);
	if (pressed === (VYXKey.A | VYXModifier.CTRL)) return objectSelection.selectAll();
	if (objectSelection.isEmpty) {
		// Whoever presses it once more after an object has gone doesn't mean the text of the slide.
		const isForNothing = code === VYXKey.DELETE || code === VYXKey.BACKSPACE;
		if (code === VYXKey.RETURN && objectSelection.isLeft) return true;
		return isForNothing && !view.hasSelection;
	}
	const mark = markKeys.get(pressed);
	if (mark) return formatTexts(view, (text) => toggleMark(text, mark), mark);
	if (takeKeyForSelected(view, pressed)) return true;
	if (code !== VYXKey.RETURN && code !== VYXKey.F2) return false;
	if (objectSelection.objects[0].fields.chart) objectSelection.open(objectSelection.objects[0]);
	else writeInSelected(view);
	return true;
}

/** What some keys do with selected objects wherever these lie. */
export function takeKeyForSelected(view: ObjectsView, pressed: number): boolean {
	const { objectSelection } = view;
	const code = pressed & KEY_MASK;
	const way = ways.get(code);
	if (way) {
		const step = pressed & VYXModifier.SHIFT ? LARGE_STEP : STEP;
		moveObjects(view, way[0] * step, way[1] * step, 'steps');
		return true;
	}
	switch (code) {
		case VYXKey.DELETE:
		case VYXKey.BACKSPACE:
			// A bar of an open chart isn't the chart.
			if (!objectSelection.openChart && !emptyCells(view)) deleteObjects(view, objectSelection.objects);
			return true;
		case VYXKey.ESCAPE: {
			const [{ id, fields }] = objectSelection.objects;
			if (objectSelection.isCropping) objectSelection.switchCropping();
			else if (objectSelection.openChart) objectSelection.select([id]);
			else objectSelection.select(fields.parent === undefined ? [] : [fields.parent]);
			return true;
		}
		case VYXKey.CONTEXTMENU:
			sendMenuOfObjects(view);
			return true;
		default:
			return false;
	}
}

/** Tab leads from cell to cell, and behind the last one to a new row. False outside of tables. */
export function goToNextCell(view: SlidesView, pressed: number): boolean {
	if ((pressed & KEY_MASK) !== VYXKey.TAB || !view.writtenText?.object.table) return false;
	const isBack = (pressed & VYXModifier.SHIFT) !== 0;
	const next = nextCellOf(view, isBack) ?? insertRowBehind(view);
	if (next) view.write(view.page.textOf(next));
	return true;
}

/** Opens the text of the object that is selected. False where several are, or one that has no text. */
export function writeInSelected(view: SlidesView): boolean {
	const [object, ...others] = view.objectSelection.objects;
	if (others.length || !object?.takesText) return false;
	view.write(view.page.textOf(object));
	return true;
}

function selectNext(view: SlidesView, step: 1 | -1): boolean {
	return selectOneOf(view, (around, latest) =>
		latest ? (around.indexOf(latest) + step) % around.length : step > 0 ? 0 : -1,
	);
}

/** Among those in the same group, or on the page. */
function selectOneOf(
	{ objectSelection, objectPage: page, document }: SlidesView,
	placeIn: (around: readonly PageObject[], latest?: PageObject) => number,
): boolean {
	const latest = objectSelection.objects.at(-1);
	const around = page!.objects.filter(
		// That of the master page never shows.
		(object) => object.fields.parent === latest?.fields.parent && object !== document.master.objects.text,
	);
	const next = around.at(placeIn(around, latest));
	if (next) objectSelection.select([next.id]);
	return next !== undefined;
}

/** The mouse among the objects of a slide, for clients that don't know themselves what lies below it. */

import type { mouse } from '../../src/protocol/input';
import { QFButtons, VYXModifier } from '../../src/protocol/modifiers';
import { tellPointer } from '../messages/pointer';
import type { SlidesView } from '../slides/SlidesView';
import { openMenuOfObjects } from './contextMenu';
import { moveObjects } from './editing';
import { objectAt, REACH, takenWith } from './hits';
import type { PageObject } from './PageObject';

type MouseEvent = ReturnType<typeof mouse.read>;

/** Pixels up to which a press is a click. */
const LEAST_DRAG = 3;

/** False for what is meant for a text. */
export function takeMouseOnObjects(view: SlidesView, event: MouseEvent): boolean {
	const { type, x, y, buttons } = event;
	if (type === 'buttondown') return press(view, event);
	const { carriedFrom: from } = view;
	if (type === 'move') return buttons ? from !== undefined : hover(view, x, y);
	view.carriedFrom = undefined;
	if (!from) return false;
	const [across, down] = [x - from.x, y - from.y];
	const isDrag = Math.hypot(across, down) > LEAST_DRAG * view.twipsPerPixel;
	if (isDrag) moveObjects(view, across, down);
	else if (!event.modifier && view.objectSelection.ids.length > 1) {
		// A click on one of several means just that one.
		const object = objectAt(view, x, y);
		if (object) view.objectSelection.select([takenWith(view, object).id]);
	}
	return true;
}

function press(view: SlidesView, event: MouseEvent): boolean {
	const { x, y, count, buttons, modifier } = event;
	const { objectSelection, objectPage: page, writtenText, slide } = view;
	view.carriedFrom = undefined;
	if (!page) return false;
	const object = objectAt(view, x, y);
	const written = object?.textAt(x, y);
	if (writtenText && !writtenText.isOfSlide && isIn(view, writtenText.object, written, event)) return false;
	if (object ? object === page.text : isAtTextOfSlide(view, x, y)) {
		if (objectSelection.ids.some((id) => id !== page.text.id)) objectSelection.select([]);
		return false;
	}
	if (!object) {
		objectSelection.select([]);
		if (buttons & QFButtons.right) openMenuOfObjects(view);
		return true;
	}
	if (objectSelection.openChart === object) {
		objectSelection.selectPartAt(x, y);
		return true;
	}
	if (count > 1 && object.fields.chart) {
		objectSelection.open(object);
		return true;
	}
	const isNextCell = writtenText !== undefined && writtenText.object.table === object;
	// Who selects objects without asking presses on a selected one here only for its text.
	const isForText =
		!view.hearsOfPointer &&
		!view.isWriting &&
		!view.hasJustLeftText &&
		buttons === QFButtons.left &&
		!modifier &&
		objectSelection.ids.join() === String(object.id);
	if ((count > 1 || isNextCell || isForText) && object.takesText) {
		const text = slide.textOf(written!);
		view.write(text);
		view.moveTo(text.layout.positionAt(x, y));
		return true;
	}
	const { id } = takenWith(view, object);
	const { ids } = objectSelection;
	if (modifier & VYXModifier.SHIFT) {
		objectSelection.select(ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]);
	} else if (!ids.includes(id) || writtenText) objectSelection.select([id]);
	if (writtenText) view.noteTextLeft();
	if (buttons & QFButtons.right) openMenuOfObjects(view);
	else if (objectSelection.ids.includes(id)) view.carriedFrom = { x, y };
	return true;
}

/** Whether a press is for the text that is written in: on its object, or where nothing else lies in its box. */
function isIn(
	view: SlidesView,
	written: PageObject,
	pressed: PageObject | undefined,
	place: MouseEvent,
): boolean {
	const box = pressed ? undefined : view.objectPage?.boxOf([written]);
	const { x, y } = place;
	return pressed === written || (!!box && x >= box.minX && x <= box.maxX && y >= box.minY && y <= box.maxY);
}

/** Where there is nothing else, anybody who presses the slide means its text; else whoever presses beside its lines. */
function isAtTextOfSlide({ slide, twipsPerPixel }: SlidesView, x: number, y: number): boolean {
	const { text, layout } = slide.ownText;
	const box = slide.objects.boxOf([slide.objects.text]);
	if (slide.objects.objects.length === 1 || !box) return true;
	const [, top] = layout.caretAt({ paragraph: 0, offset: 0 });
	const [, lastTop, , lastHeight] = layout.caretAt(text.end);
	const reach = REACH * twipsPerPixel;
	const isBeside = x >= box.minX - reach && x <= box.maxX + reach;
	return isBeside && y >= top - reach && y <= lastTop + lastHeight + reach;
}

function hover(view: SlidesView, x: number, y: number): boolean {
	const { hearsOfPointer, objectPage: page, writtenText } = view;
	if (!hearsOfPointer) return true;
	const object = page && objectAt(view, x, y);
	const isText = object
		? object === page.text || object === writtenText?.object
		: !page || isAtTextOfSlide(view, x, y);
	if (!isText) tellPointer(view, object ? 'move' : 'default');
	return !isText;
}

/**
 * How slides are divided, by the engine's numbers. Each has its own text, which is its title and may go on with what it is
 * about. Layouts with several areas put a text box into each, and what was written goes along.
 */

import type { MatrixValues } from '../../src/protocol/vectors/primitives';
import type { ObjectFields } from '../objects/fields';
import type { PageObject } from '../objects/PageObject';
import { writeStored } from '../text/files/stored';
import type { Edit } from '../undo/edits';
import type { Slide } from './Slide';
import { roomOn } from './size';

/** Where an area lies, as parts of the room that it is in: left, top, width, height. */
type Area = readonly [x: number, y: number, width: number, height: number, isVertical?: boolean];

interface Layout {
	areas?: readonly Area[];
	/** The title stands on the right, from top to bottom. */
	hasVerticalTitle?: boolean;
	isCentred?: boolean;
}

const whole: Area = [0, 0, 1, 1];
const [left, right, top, bottom]: Area[] = [
	[0, 0, 0.5, 1],
	[0.5, 0, 0.5, 1],
	[0, 0, 1, 0.5],
	[0, 0.5, 1, 0.5],
];
const [topLeft, topRight, bottomLeft, bottomRight]: Area[] = [
	[0, 0, 0.5, 0.5],
	[0.5, 0, 0.5, 0.5],
	[0, 0.5, 0.5, 0.5],
	[0.5, 0.5, 0.5, 0.5],
];
/** Its text runs from top to bottom. */
const down = ([x, y, width, height]: Area): Area => [x, y, width, height, true];
const sixth = (i: number): Area => [(i % 3) / 3, Math.floor(i / 3) / 2, 1 / 3, 1 / 2];

/** Title and text, as slides begin. */
export const USUAL_LAYOUT = 1;

const layouts = new Map<number, Layout>([
	[20, {}],
	[0, { isCentred: true }],
	[USUAL_LAYOUT, {}],
	[3, { areas: [left, right] }],
	[19, {}],
	[32, { isCentred: true }],
	[15, { areas: [topLeft, bottomLeft, right] }],
	[12, { areas: [left, topRight, bottomRight] }],
	[16, { areas: [topLeft, topRight, bottom] }],
	[14, { areas: [top, bottom] }],
	[18, { areas: [topLeft, topRight, bottomLeft, bottomRight] }],
	[34, { areas: [0, 1, 2, 3, 4, 5].map(sixth) }],
	[27, { areas: [top, bottom], hasVerticalTitle: true }],
	[28, { areas: [down(whole)], hasVerticalTitle: true }],
	[29, { areas: [down(whole)] }],
	[30, { areas: [left, down(right)] }],
]);

/** Twips of the slide. */
interface Room {
	x: number;
	y: number;
	width: number;
	height: number;
}

const TITLE = 1300;
const GAP = 300;
const MIDDLE = 2500;

const titlePlaces = {
	across: (room: Room) => ({ title: { ...room, height: TITLE }, rest: below(room, TITLE + GAP) }),
	down: (room: Room) => ({
		title: { ...room, x: room.x + room.width - TITLE, width: TITLE },
		rest: { ...room, width: room.width - TITLE - GAP },
	}),
};

/** A title and a line or two. */
const middleOf = (room: Room): Room => ({
	...room,
	y: room.y + Math.round((room.height - MIDDLE) / 2),
	height: MIDDLE,
});

function below({ x, y, width, height }: Room, distance: number): Room {
	return { x, y: y + distance, width, height: height - distance };
}

export const isLayout = (number: number): boolean => layouts.has(number);

/** Gives the text box into which the text below the title has gone, if it has. */
export function assignLayout(edit: Edit, slide: Slide, number: number): PageObject | undefined {
	const layout = layouts.get(number)!;
	const { objects: page, text } = slide;
	const boxes = page.objects.filter((object) => object !== page.text && object.fields.placeholder);
	const areas = layout.areas ?? (number === USUAL_LAYOUT && boxes.some(isWritten) ? [whole] : []);
	const room = roomOn(slide);
	const { title, rest } = titlePlaces[layout.hasVerticalTitle ? 'down' : 'across'](room);

	// What the slide is about has stood below its title until now.
	const body = text.paragraphs.slice(1);
	const moves = areas.length > 0 && !boxes.length && body.some((paragraph) => paragraph.text);
	const lines = moves ? writeStored(body).replace(/\n$/, '').split('\n') : [''];
	if (moves) text.remove(edit, { paragraph: 0, offset: text.paragraphs[0].text.length }, text.end);

	const places = areas.map((area) => placeOf(area, rest));
	const own = areas.length ? title : layout.isCentred ? middleOf(room) : room;
	const changes = new Map<PageObject, Partial<ObjectFields>>([
		[page.text, { transform: onto(own, layout.hasVerticalTitle) }],
	]);
	for (const [i, box] of boxes.entries()) if (places[i]) changes.set(box, { transform: places[i] });
	page.changeAll(edit, changes);
	const wasCentred = layouts.get(slide.layoutNumber)?.isCentred;
	if (wasCentred !== layout.isCentred) {
		const alignment = layout.isCentred && 'center';
		text.formatParagraphs(edit, 0, text.paragraphs.length - 1, { alignment: alignment || undefined });
	}
	for (const [i, transform] of places.entries()) {
		if (boxes[i]) continue;
		const paragraphs = i ? [''] : lines;
		boxes[i] = page.insert(edit, { kind: 'text', transform, placeholder: true, text: { paragraphs } });
	}
	const unused = boxes.slice(places.length).filter((box) => !isWritten(box));
	if (unused.length) page.remove(edit, ...unused);
	if (moves) page.effects.followText(edit, page.text.id, boxes[0].id);
	return moves ? boxes[0] : undefined;
}

function isWritten({ text }: PageObject): boolean {
	return text?.paragraphs.some((paragraph) => paragraph.text) ?? false;
}

function placeOf([x, y, width, height, isVertical]: Area, room: Room): MatrixValues {
	// Between two areas there is a gap, and none at the edges.
	const [wide, high] = [room.width + GAP, room.height + GAP];
	return onto(
		{ x: room.x + x * wide, y: room.y + y * high, width: width * wide - GAP, height: height * high - GAP },
		isVertical,
	);
}

function onto({ x, y, width, height }: Room, isVertical = false): MatrixValues {
	return isVertical ? [0, height, -width, 0, x + width, y] : [width, 0, 0, height, x, y];
}

/** Comments in a presentation or a drawing. Each has its place on a slide, to which people drag its marker. */

import { type RawRectangle, writeRectangle } from '../../src/protocol/rectangles';
import { argumentIn } from '../messages/arguments';
import type { Slide } from '../slides/Slide';
import type { SlidesDocument } from '../slides/SlidesDocument';
import type { SlidesView } from '../slides/SlidesView';
import { slideOf } from '../slides/wholeSlides';
import { describeComment } from './Comments';
import { commentCommands, idIn, nextEdit } from './commentCommands';
import { sharedReport } from './shared';

/**
 * `rectangle` holds x, y, width and height in this order, as `move` takes it apart again.
 */
export interface PlaceOnSlide {
	slide: Slide;
	rectangle: RawRectangle;
	/** The rectangle was chosen, and isn't just that of the marker. */
	hasArea: boolean;
}

/** Twips along each side. */
const MARKER = 566;

/**
 * The array of slides is given beside the version because the report depends on it too: comments
 * whose slide isn't among them are left out, though they stay in the list.
 */
export const reportSlideComments = sharedReport<SlidesDocument>(
	({ comments, slides }) => [comments.version, slides],
	({ comments, slides }) => {
		const present = new Set(slides);
		return comments.list
			.filter(({ place }) => present.has(place.slide))
			.map((comment) => {
				const { slide, rectangle, hasArea } = comment.place;
				const area = hasArea ? { hasArea } : {};
				return describeComment(comment, { part: slide.id, rectangle: writeRectangle(rectangle), ...area });
			});
	},
);

const shared = commentCommands<SlidesView, PlaceOnSlide>(
	({ document }) => document.comments,
	(view, args) => {
		const slide = slideOf(view);
		if (!slide) return undefined;
		const [x, y, width, height] = ['PositionX', 'PositionY', 'Width', 'Height'].map((name) =>
			numberIn(args, name),
		);
		// It takes both sides to make an area. With a Width of 1000 alone the rectangle is 1000 by
		// 566, and `hasArea` is false.
		const hasArea = width !== undefined && height !== undefined;
		return { slide, rectangle: [x ?? 0, y ?? 0, width ?? MARKER, height ?? MARKER], hasArea };
	},
);

/**
 * The last entry has the same name as one in `shared`. In a Map made from this list the later one
 * wins, so it has to stay behind the others.
 */
export const slideCommentCommands: typeof shared = [
	...shared,
	['.vyx:EditAnnotation', (view, args) => (move(view, args) ? true : editText(view, args))],
];

/**
 * Looked up in `shared`, not in the list above, where the same name also stands for the command
 * that calls this.
 */
const [, editText] = shared.find(([name]) => name === '.vyx:EditAnnotation')!;

/** False for a command that names no place. */
function move(view: SlidesView, args: unknown): boolean {
	const [x, y] = [numberIn(args, 'PositionX'), numberIn(args, 'PositionY')];
	if (x === undefined || y === undefined) return false;
	const { comments } = view.document;
	const edit = nextEdit(view);
	// The whole thread goes to the new position under one edit. Each comment keeps its own width,
	// height and `hasArea`.
	for (const { id, place } of comments.threadOf(idIn(args))) {
		const [, , width, height] = place.rectangle;
		comments.change(edit, id, { place: { ...place, rectangle: [x, y, width, height] } });
	}
	return true;
}

function numberIn(args: unknown, name: string): number | undefined {
	const value = argumentIn(args, name);
	// `Number.isFinite` converts nothing, so the string "12" counts as missing, as NaN does. A
	// position of 0 is a number and stays one.
	return Number.isFinite(value) ? (value as number) : undefined;
}

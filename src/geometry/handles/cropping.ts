/**
 * What shows of a picture, and how much of its graphic is cut off around that. Places are those on the picture's unit square:
 * what shows fills it, and the whole graphic reaches beyond. Client and server go by the same rules.
 */

import { Matrix2D } from '../Matrix2D';
import { Range2D } from '../Range2D';
import type { XY } from '../XY';

/** Only the ratios to the graphic's size count. What is cut off is counted on the graphic before it is mirrored. */
export interface CroppedGraphic {
	readonly graphicWidth?: number;
	readonly graphicHeight?: number;
	readonly cropLeft?: number;
	readonly cropRight?: number;
	readonly cropTop?: number;
	readonly cropBottom?: number;
	/** 1: left and right have changed places. 2: top and bottom have. */
	readonly graphicMirror?: number;
}

const ALL = new Range2D(0, 0, 1, 1);

/** Where the whole graphic lies. Nothing where none of it shows. */
export function graphicExtentOf(graphic: CroppedGraphic): Range2D | undefined {
	const { graphicWidth = 0, graphicHeight = 0 } = graphic;
	const { left, right, top, bottom } = seenFrom(graphic);
	const [width, height] = [graphicWidth - left - right, graphicHeight - top - bottom];
	if (!(graphicWidth && graphicHeight && width > 0 && height > 0)) return undefined;
	return new Range2D(-left / width, -top / height, 1 + right / width, 1 + bottom / height);
}

function seenFrom(graphic: CroppedGraphic) {
	const { cropLeft = 0, cropRight = 0, cropTop = 0, cropBottom = 0, graphicMirror = 0 } = graphic;
	const [left, right] = graphicMirror & 1 ? [cropRight, cropLeft] : [cropLeft, cropRight];
	const [top, bottom] = graphicMirror & 2 ? [cropBottom, cropTop] : [cropTop, cropBottom];
	return { left, right, top, bottom };
}

/** But for rounding. */
export const isWhole = (extent: Range2D) =>
	extent.toArray().every((edge, at) => Math.abs(edge - ALL.toArray()[at]) < 1e-6);

/** What is cut off once only that window shows. */
export function cropOf(graphic: CroppedGraphic, extent: Range2D, window: Range2D) {
	const { graphicWidth = 0, graphicHeight = 0, graphicMirror } = graphic;
	const [across, down] = [graphicWidth / extent.width, graphicHeight / extent.height];
	const { left, right, top, bottom } = seenFrom({
		cropLeft: (window.minX - extent.minX) * across,
		cropRight: (extent.maxX - window.maxX) * across,
		cropTop: (window.minY - extent.minY) * down,
		cropBottom: (extent.maxY - window.maxY) * down,
		graphicMirror,
	});
	return { cropLeft: left, cropRight: right, cropTop: top, cropBottom: bottom };
}

/** The change of the page that takes the picture's frame to a window on it. */
export function changeTo(square: Matrix2D, window: Range2D): Matrix2D | undefined {
	return square.invert()?.then(Matrix2D.fromRange(window)).then(square);
}

export interface Cropping {
	/** What shows keeps the ratio of its sides. */
	keepsRatio?: boolean;
	/** No side gets shorter, in parts of the picture's. */
	least: XY;
}

/** A mark at `place` is taken to a point. Its edges follow as far as there is something to see, the others stay. */
export function windowByMark(extent: Range2D, place: XY, to: XY, { keepsRatio, least }: Cropping): Range2D {
	const rooms = {
		x: place.x < 0.5 ? 1 - Math.min(0, extent.minX) : Math.max(1, extent.maxX),
		y: place.y < 0.5 ? 1 - Math.min(0, extent.minY) : Math.max(1, extent.maxY),
	};
	const held = (length: number, axis: 'x' | 'y') =>
		Math.max(Math.min(1, least[axis]), Math.min(rooms[axis], length));
	let width = place.x === 0.5 ? 1 : held(place.x < 0.5 ? 1 - to.x : to.x, 'x');
	let height = place.y === 0.5 ? 1 : held(place.y < 0.5 ? 1 - to.y : to.y, 'y');
	if (keepsRatio && place.x !== 0.5 && place.y !== 0.5)
		width = height = Math.min(Math.max(width, height), rooms.x, rooms.y);
	const [x, y] = [place.x < 0.5 ? 1 - width : 0, place.y < 0.5 ? 1 - height : 0];
	return new Range2D(x, y, x + width, y + height);
}

/** The window goes over the graphic, up to its edges. */
export function windowMovedBy(extent: Range2D, by: XY): Range2D {
	const x = Math.max(Math.min(0, extent.minX), Math.min(by.x, Math.max(0, extent.maxX - 1)));
	const y = Math.max(Math.min(0, extent.minY), Math.min(by.y, Math.max(0, extent.maxY - 1)));
	return new Range2D(x, y, 1 + x, 1 + y);
}

/**
 * The window between two corners, which were given in whole twips of the page: edges that lie within a twip of where they
 * were, or of the graphic's, are meant to be there. Nothing where none of the graphic lies between them.
 */
export function windowBetween(square: Matrix2D, extent: Range2D, first: XY, last: XY): Range2D | undefined {
	const inverse = square.invert();
	if (!inverse) return undefined;
	const [start, end] = [first, last].map(({ x, y }) => inverse.apply(x, y));
	const [across, down] = [1 / square.lengthOfXAxis(), 1 / square.lengthOfYAxis()];
	const edge = (at: number, least: number, most: number, twip: number) =>
		[least, most, 0, 1].find((known) => Math.abs(known - at) <= twip) ?? Math.max(least, Math.min(most, at));
	const window = new Range2D(
		edge(start.x, extent.minX, extent.maxX, across),
		edge(start.y, extent.minY, extent.maxY, down),
		edge(end.x, extent.minX, extent.maxX, across),
		edge(end.y, extent.minY, extent.maxY, down),
	);
	return window.width > across && window.height > down ? window : undefined;
}

/** A picture, of which only what isn't cropped away shows, and how people crop it. */

import {
	changeTo,
	cropOf,
	graphicExtentOf,
	windowBetween,
	windowByMark,
} from '../../../src/geometry/handles/cropping';
import { Matrix2D } from '../../../src/geometry/Matrix2D';
import type { Range2D } from '../../../src/geometry/Range2D';
import type { XY } from '../../../src/geometry/XY';
import type { VectorEntry } from '../../../src/protocol/vectors/pages';
import type { Graphic, Primitive } from '../../../src/protocol/vectors/primitives';
import { characterAt, pictureOf as pictureOfAddress } from '../../text/pictures/pictures';
import type { ObjectFields, PictureFields } from '../fields';
import { checksumOf } from '../graphics';
import type { Place } from '../places';
import { primitive } from '../primitive';

export function pictureOf({ picture }: ObjectFields, { matrix }: Place): Primitive[] {
	if (!picture) return [];
	const { file, cropLeft = 0, cropRight = 0, cropTop = 0, cropBottom = 0, ...look } = picture;
	const [width, height] = [1 / (1 - cropLeft - cropRight), 1 / (1 - cropTop - cropBottom)];
	const isCropped = width !== 1 || height !== 1;
	const imageRect = isCropped && { x: -cropLeft * width, y: -cropTop * height, width, height };
	return [
		primitive<Graphic>({
			type: 'graphic',
			matrix: matrix.toArray(),
			checksum: checksumOf(file),
			...look,
			...(imageRect && { imageRect }),
		}),
	];
}

/** What clients crop it by. Nothing for a graphic that is turned within its frame: its edges don't lie along those. */
export function graphicOf({ picture }: ObjectFields): Partial<VectorEntry> {
	const known = pictureOfAddress(characterAt(picture?.file ?? '') ?? '');
	if (!picture || picture.rotation || !known) return {};
	const { cropLeft, cropRight, cropTop, cropBottom, mirror } = picture;
	return {
		graphicChecksum: known.checksum,
		graphicMirror: mirror,
		// The sides are given as parts of it.
		graphicWidth: 1,
		graphicHeight: 1,
		cropLeft,
		cropRight,
		cropTop,
		cropBottom,
	};
}

/** Only what lies between two corners of the page shows from here on. */
export function croppedBetween(fields: ObjectFields, first: XY, last: XY): Partial<ObjectFields> | undefined {
	return croppedTo(fields, (square, extent) => windowBetween(square, extent, first, last));
}

/** Twips: nothing is cropped so far that nobody gets hold of it again. */
const LEAST_SIDE = 15;

/** The edges at a place of the frame go to one of the page, as far as there is something to see. */
export function croppedByHandle(fields: ObjectFields, handle: XY, to: XY): Partial<ObjectFields> | undefined {
	return croppedTo(fields, (square, extent) => {
		const inverse = square.invert();
		if (!inverse) return undefined;
		const [from, at] = [handle, to].map(({ x, y }) => inverse.apply(x, y));
		const place = { x: Math.round(from.x * 2) / 2, y: Math.round(from.y * 2) / 2 };
		const least = { x: LEAST_SIDE / square.lengthOfXAxis(), y: LEAST_SIDE / square.lengthOfYAxis() };
		return windowByMark(extent, place, at, { least });
	});
}

function croppedTo(
	fields: ObjectFields,
	windowOn: (square: Matrix2D, extent: Range2D) => Range2D | undefined,
): Partial<ObjectFields> | undefined {
	const { picture } = fields;
	const graphic = graphicOf(fields);
	const square = Matrix2D.fromArray(fields.transform);
	const extent = graphicExtentOf(graphic);
	const window = square && extent && windowOn(square, extent);
	const change = window && changeTo(square, window);
	if (!picture || !change) return undefined;
	return {
		transform: square.then(change).toArray(),
		picture: { ...picture, ...cropOf(graphic, extent, window) },
	};
}

/**
 * Somebody has moved the picture while another part of it showed, and the crop has been taken back since. Its graphic stays as
 * large as it is, where it was moved to.
 */
export function placedWithItsCrop(fields: ObjectFields, then: PictureFields | undefined): ObjectFields {
	const now = graphicOf(fields);
	const { cropLeft, cropRight, cropTop, cropBottom } = then ?? {};
	const before = { ...now, cropLeft, cropRight, cropTop, cropBottom };
	const [from, to] = [graphicExtentOf(before), graphicExtentOf(now)];
	const square = Matrix2D.fromArray(fields.transform);
	if (!then || !from || !to || !square || String(from.toArray()) === String(to.toArray())) return fields;
	const change = Matrix2D.fromRange(to).invert()?.then(Matrix2D.fromRange(from));
	return change ? { ...fields, transform: change.then(square).toArray() } : fields;
}

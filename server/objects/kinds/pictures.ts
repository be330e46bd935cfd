/** A picture, of which only what isn't cropped away shows, and how people crop it. */

import { changeTo, cropOf, graphicExtentOf, windowBetween } from '../../../src/geometry/handles/cropping';
import { Matrix2D } from '../../../src/geometry/Matrix2D';
import type { VectorEntry } from '../../../src/protocol/vectors/pages';
import type { Graphic, Primitive } from '../../../src/protocol/vectors/primitives';
import { characterAt, pictureOf as pictureOfAddress } from '../../text/pictures';
import type { ObjectFields } from '../fields';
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

interface Corner {
	readonly x: number;
	readonly y: number;
}

/** Only what lies between two corners of the page shows from here on. */
export function croppedBetween(
	fields: ObjectFields,
	first: Corner,
	last: Corner,
): Partial<ObjectFields> | undefined {
	const { picture } = fields;
	const graphic = graphicOf(fields);
	const square = Matrix2D.fromArray(fields.transform);
	const extent = graphicExtentOf(graphic);
	const window = square && extent && windowBetween(square, extent, first, last);
	const change = window && changeTo(square, window);
	if (!picture || !change) return undefined;
	return {
		transform: square.then(change).toArray(),
		picture: { ...picture, ...cropOf(graphic, extent, window) },
	};
}

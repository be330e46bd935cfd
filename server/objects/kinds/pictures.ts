/** A picture, of which only what isn't cropped away shows. */

import type { Graphic, Primitive } from '../../../src/protocol/vectors/primitives';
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

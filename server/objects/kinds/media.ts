/** A video or a sound, as long as it doesn't play: a dark screen, and the sign that it can be played. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { mapped } from '../../../src/geometry/paths/PathGeometry';
import type { ColoredArea, Graphic, Primitive } from '../../../src/protocol/vectors/primitives';
import type { ObjectFields } from '../fields';
import { checksumOf } from '../graphics';
import { outlineOf, type Place, pathDataOf } from '../places';
import { primitive } from '../primitive';

/** Of the screen's shorter side. */
const SIGN_SIZE = 0.3;

const triangle = {
	closed: true,
	points: [
		{ x: -0.4, y: -0.5 },
		{ x: 0.6, y: 0 },
		{ x: -0.4, y: 0.5 },
	],
};

export function mediaOf(fields: ObjectFields, { matrix }: Place): Primitive[] {
	const [width, height] = [matrix.lengthOfXAxis(), matrix.lengthOfYAxis()];
	const size = SIGN_SIZE * Math.min(width, height);
	const sign = new Matrix2D(size / width, 0, 0, size / height, 0.5, 0.5).then(matrix);
	const area = (path: string, color: string) =>
		primitive<ColoredArea>({ type: 'polyPolygonColor', path, color });
	const { poster, isBackground } = fields.media ?? {};
	return [
		poster
			? primitive<Graphic>({ type: 'graphic', matrix: matrix.toArray(), checksum: checksumOf(poster) })
			: area(pathDataOf(outlineOf(fields, matrix)), isBackground ? '#E4E9F0' : '#202428'),
		area(pathDataOf([mapped(triangle, sign)]), '#FFFFFF'),
	];
}

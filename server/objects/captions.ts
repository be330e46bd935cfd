/** The tail of a caption leads to a place of the page, and stays there when the caption is moved. */

import type { Matrix2D } from '../../src/geometry/Matrix2D';
import { Point } from '../../src/geometry/Point';
import type { VectorEntry } from '../../src/protocol/vectors/pages';
import type { Primitive } from '../../src/protocol/vectors/primitives';
import { boxOf, laidOut } from '../../src/vector/previews/CaptionTail';
import { build } from '../../src/vector/previews/ConnectorLine';
import type { ObjectFields } from './fields';

/** As the engine counts kinds. */
const TAIL_END = 9;

export function tailOf({ caption }: ObjectFields, matrix: Matrix2D): Point[] {
	return caption ? laidOut(caption, new Point(caption.end.x, caption.end.y), boxOf(matrix)) : [];
}

export function drawnTailOf(fields: ObjectFields, matrix: Matrix2D): Primitive[] {
	const tail = tailOf(fields, matrix);
	if (!tail.length || !fields.line) return [];
	return [{ type: 'captionTail', children: build(tail, fields.line).primitives }];
}

export function handlesOfCaption({ caption }: ObjectFields): Partial<VectorEntry> {
	if (!caption) return {};
	const { end, ...values } = caption;
	return { caption: values, handles: [{ kind: TAIL_END, polygon: 0, point: 0, ...end }] };
}

/** Of one whose whole page is another, and what the tail leads to with it. */
export function withTailThrough({ caption }: ObjectFields, matrix: Matrix2D): Partial<ObjectFields> {
	return caption ? { caption: { ...caption, end: { ...matrix.apply(caption.end.x, caption.end.y) } } } : {};
}

export const withTailAt = (
	{ caption }: ObjectFields,
	end: { x: number; y: number },
): Partial<ObjectFields> => ({
	caption: caption && { ...caption, end },
});

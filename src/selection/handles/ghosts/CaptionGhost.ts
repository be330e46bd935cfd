/** A caption while the end of its tail is dragged: its box, and the tail as it will lead there. */

import { Matrix2D } from '../../../geometry/Matrix2D';
import { Point } from '../../../geometry/Point';
import { outlineOf, type PathPolygon } from '../../../geometry/paths/PathGeometry';
import type { XY } from '../../../geometry/XY';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import { boxOf, laidOut } from '../../../vector/previews/CaptionTail';

export function outline({ caption, transform }: VectorEntry, at: XY): PathPolygon[] | undefined {
	const square = Matrix2D.fromArray(transform);
	const box = square && boxOf(square);
	if (!caption || !box) return undefined;
	const tail = laidOut(caption, new Point(at.x, at.y), box).map(({ x, y }) => ({ x, y }));
	return [outlineOf(box), { points: tail }];
}

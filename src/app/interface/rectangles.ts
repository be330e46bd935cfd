/** Rectangles as messages and the page's elements give them. */

import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import { overlap, type Quad, type ReadonlyQuad } from '../../geometry/SimpleRectangle';

type Edges = Pick<DOMRectReadOnly, 'top' | 'right' | 'bottom' | 'left'>;

export const rectangles = {
	/** A plain rectangle without a unit is its bounds. */
	Rectangle: Bounds,

	createRectangle(x: number, y: number, width: number, height: number): Bounds {
		return new Bounds(new Point(x, y), new Point(x + width, y + height));
	},

	/** The first four numbers of the text as x, y, width and height; nothing when there are fewer. */
	stringToBounds(bounds: string): Bounds | undefined {
		return Bounds.parse(bounds);
	},

	/** The corners of each rectangle in the text: bottom left, bottom right, top left, top right. */
	stringToRectangles(strRect: string): Point[][] {
		return (Bounds.parseArray(strRect) ?? []).map((bounds) => bounds.getPointArray());
	},

	/** Whether `rect` lies in `viewRect`, edges included. */
	containsDOMRect(viewRect: Edges, rect: Edges): boolean {
		return (
			rect.top >= viewRect.top &&
			rect.left >= viewRect.left &&
			rect.right <= viewRect.right &&
			rect.bottom <= viewRect.bottom
		);
	},

	/** Whether two rectangles of x, y, width and height share more than an edge. */
	_doRectanglesIntersect(a: ReadonlyQuad, b: ReadonlyQuad): boolean {
		return overlap(a[0], a[2], b[0], b[2]) && overlap(a[1], a[3], b[1], b[3]);
	},

	_getIntersectionRectangle(a: ReadonlyQuad, b: ReadonlyQuad): Quad | undefined {
		if (!rectangles._doRectanglesIntersect(a, b)) return undefined;
		const x = Math.max(a[0], b[0]);
		const y = Math.max(a[1], b[1]);
		return [x, y, Math.min(a[0] + a[2], b[0] + b[2]) - x, Math.min(a[1] + a[3], b[1] + b[3]) - y];
	},
};

/** What a canvas shows of a scene, for who draws only that. */

import type { Matrix2D } from '../Matrix2D';

/** Of the scene's unit square. */
export interface SeenPart {
	left: number;
	top: number;
	right: number;
	bottom: number;
}

/** `onTheDevice` takes the unit square to pixels. Nothing where none of it is in sight. */
export function partSeen(
	onTheDevice: Matrix2D,
	deviceWidth: number,
	deviceHeight: number,
): SeenPart | undefined {
	const back = onTheDevice.invert();
	if (!back) return undefined;
	const corners = [0, deviceWidth].flatMap((x) => [0, deviceHeight].map((y) => back.apply(x, y)));
	const within = (value: number) => Math.min(Math.max(value, 0), 1);
	const [xs, ys] = [corners.map(({ x }) => within(x)), corners.map(({ y }) => within(y))];
	const [left, top, right, bottom] = [Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys)];
	return left < right && top < bottom ? { left, top, right, bottom } : undefined;
}

/** A part with a picture of it. */
export interface PicturedPart {
	part: SeenPart;
	width: number;
	height: number;
}

/**
 * How large the picture of a part has to be. Where the scene stands upright the part grows to whole pixels of the canvas,
 * so that the picture needs no smoothing. A longer one than `longestSide` is stretched.
 */
export function inPixels(part: SeenPart, onTheDevice: Matrix2D, longestSide: number): PicturedPart {
	const { a, b, c, d, e, f } = onTheDevice;
	if (!b && !c && a > 0 && d > 0) {
		const [left, right] = [Math.floor(e + part.left * a), Math.ceil(e + part.right * a)];
		const [top, bottom] = [Math.floor(f + part.top * d), Math.ceil(f + part.bottom * d)];
		const [width, height] = [right - left, bottom - top];
		if (width <= longestSide && height <= longestSide) {
			const grown = {
				left: (left - e) / a,
				top: (top - f) / d,
				right: (right - e) / a,
				bottom: (bottom - f) / d,
			};
			return { part: grown, width, height };
		}
	}
	const pixels = (length: number) => Math.min(longestSide, Math.max(1, Math.ceil(length)));
	return {
		part,
		width: pixels((part.right - part.left) * onTheDevice.lengthOfXAxis()),
		height: pixels((part.bottom - part.top) * onTheDevice.lengthOfYAxis()),
	};
}

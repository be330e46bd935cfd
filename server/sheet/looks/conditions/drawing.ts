/** The bars and signs of conditional formats as drawing primitives, at their place in a cell. */

import type { ColoredArea, GradientArea, Primitive } from '../../../../src/protocol/vectors/primitives';
import type { CellPosition } from '../../../../src/protocol/vectors/sheets';
import { hexOf } from '../../../text/looks/letterLooks';
import type { Places } from '../../../vectors/cellPrimitives';
import type { ConditionalLook } from './Conditions';
import { type Point, setsOfSigns } from './signs';

/** Around a bar, and between a sign and the edge of its cell. */
const GAP = 30;
const LARGEST_SIGN = 200;

interface DrawnCondition {
	/** Behind the text. */
	bar: Primitive[];
	sign: Primitive[];
	/** What the text leaves free for the sign. */
	taken: number;
	/** All of the colours are light enough for black, and few for white. */
	fontcolor?: string;
}

export function drawnCondition(
	look: ConditionalLook | undefined,
	{ across, down }: Places,
	width: number,
	height: number,
): DrawnCondition {
	const { bar, sign, fill } = look ?? {};
	const fontcolor = fill === undefined ? undefined : '#000000';
	const pathOf = (points: readonly Point[]) =>
		`M${points.map(([x, y]) => `${placeIn(across(x))} ${placeIn(down(y))}`).join('L')}Z`;
	const bars: Primitive[] = [];
	if (bar && bar.to > bar.from) {
		const [left, right] = [bar.from, bar.to].map((part) => GAP + part * (width - 2 * GAP));
		const [top, bottom] = [GAP, height - GAP / 2];
		const area = {
			path: pathOf([
				[left, top],
				[right, top],
				[right, bottom],
				[left, bottom],
			]),
			color: hexOf(bar.colour),
		};
		if (!bar.isFading) bars.push({ type: 'polyPolygonColor', ...area } as ColoredArea);
		else {
			const bounds = [across(left), down(top), across(right), down(bottom)];
			bars.push({
				type: 'polyPolygonAlphaGradient',
				...area,
				bounds: bounds as never,
				alphaGradient: fading,
			} as GradientArea);
		}
	}
	if (!sign) return { bar: bars, sign: [], taken: 0, fontcolor };
	const { shapes, colours } = setsOfSigns[sign.set];
	const size = Math.max(0, Math.min(LARGEST_SIGN, height - 2 * GAP));
	const top = height - GAP - size;
	const path = shapes[sign.place]
		.map((points) => pathOf(points.map(([x, y]) => [GAP + x * size, top + y * size])))
		.join('');
	const color = colours[sign.place % colours.length];
	const drawn = { type: 'polyPolygonColor', path, color } as ColoredArea;
	return { bar: bars, sign: [drawn], taken: size + 2 * GAP, fontcolor };
}

const placeIn = ([cell, offset]: CellPosition) => `${cell}:${Math.round(offset)}`;

/** What is bright in it lets the paper through. */
const fading = {
	angle: 90,
	colorStops: [
		{ offset: 0, color: '#000000' },
		{ offset: 1, color: '#D0D0D0' },
	],
};

/**
 * Shapes that have handles of their own, which bend them: a corner gets rounder, an arrow's head longer. An object keeps one
 * number for each. Places are those of its unit square, and outlines data of SVG paths in a square of 100 by 100.
 */

import type { XY } from '../XY';
import { arc } from './pieces';

/** In twips. */
export interface ShapeSize {
	readonly width: number;
	readonly height: number;
}

/** Where the handle may go; see the rails of handles. */
export interface ShapeHandle extends XY {
	readonly rails: {
		movesAcross?: boolean;
		movesDown?: boolean;
		leastAcross?: XY;
		mostAcross?: XY;
		leastDown?: XY;
		mostDown?: XY;
		keepsItsLength?: boolean;
	};
}

interface Adjustable {
	/** As new shapes have them. */
	readonly usual: (size: ShapeSize) => readonly number[];
	readonly outline: (values: readonly number[], size: ShapeSize) => string;
	readonly handles: (values: readonly number[], size: ShapeSize) => readonly ShapeHandle[];
	/** What the values become when a handle is taken to a place. */
	readonly taken: (values: readonly number[], at: number, place: XY, size: ShapeSize) => readonly number[];
}

const between = (least: number, value: number, most: number) => Math.min(most, Math.max(least, value));

/** One value, from 0 to `most`, along the upper side. */
const alongTheTop = (usual: number, most: number, outline: (percent: number) => string): Adjustable => ({
	usual: () => [usual],
	outline: ([value]) => outline(value * 100),
	handles: ([value]) => [
		{
			x: value,
			y: 0,
			rails: { movesAcross: true, leastAcross: { x: 0, y: 0 }, mostAcross: { x: most, y: 0 } },
		},
	],
	taken: (_values, _at, { x }) => [between(0, x, most)],
});

/** The radius is a length: it stays when the shape is sized. */
const roundRectangle: Adjustable = {
	usual: ({ width, height }) => [Math.min(width, height) * 0.17],
	outline([radius], { width, height }) {
		const held = Math.min(radius, Math.min(width, height) / 2);
		const [x, y] = [(held / width) * 100, (held / height) * 100];
		const corner = (centerX: number, centerY: number, from: number) =>
			arc(centerX, centerY, x, y, from, from + 90);
		return `M${corner(x, y, 180)}L${corner(100 - x, y, 270)}L${corner(100 - x, 100 - y, 0)}L${corner(x, 100 - y, 90)}Z`;
	},
	handles: ([radius], { width, height }) => [
		{
			x: Math.min(radius, Math.min(width, height) / 2) / width,
			y: 0,
			rails: {
				movesAcross: true,
				leastAcross: { x: 0, y: 0 },
				mostAcross: { x: Math.min(width, height) / 2 / width, y: 0 },
				keepsItsLength: true,
			},
		},
	],
	taken: (_values, _at, { x }, { width, height }) => [between(0, x * width, Math.min(width, height) / 2)],
};

/** How long the head is, and how far from the edge the shaft; drawn to the right, and turned by quarters. */
const arrow = (quarters: 0 | 1 | 2 | 3): Adjustable => {
	const turned = (x: number, y: number): XY =>
		[
			{ x, y },
			{ x: 1 - y, y: x },
			{ x: 1 - x, y: 1 - y },
			{ x: y, y: 1 - x },
		][quarters];
	const isUpright = quarters % 2 === 1;
	return {
		usual: () => [0.4, 0.25],
		outline([head, edge]) {
			const corners = [
				[0, edge],
				[1 - head, edge],
				[1 - head, 0],
				[1, 0.5],
				[1 - head, 1],
				[1 - head, 1 - edge],
				[0, 1 - edge],
			];
			const places = corners.map(([x, y]) => turned(x, y));
			return `M${places.map(({ x, y }) => `${x * 100} ${y * 100}`).join('L')}Z`;
		},
		handles([head, edge]) {
			const [least, most] = [turned(0, 0), turned(1, 0.5)];
			const limits = isUpright
				? {
						leastAcross: turned(0, 0),
						mostAcross: turned(0, 0.5),
						leastDown: turned(0, 0),
						mostDown: turned(1, 0),
					}
				: { leastAcross: least, mostAcross: most, leastDown: least, mostDown: most };
			return [{ ...turned(1 - head, edge), rails: { movesAcross: true, movesDown: true, ...limits } }];
		},
		taken(_values, _at, place) {
			// Back to where it points to the right.
			const back = [
				place,
				{ x: place.y, y: 1 - place.x },
				{ x: 1 - place.x, y: 1 - place.y },
				{ x: 1 - place.y, y: place.x },
			][quarters];
			return [between(0, 1 - back.x, 1), between(0, back.y, 0.5)];
		},
	};
};

/** The tip of what is said goes anywhere. */
const callout: Adjustable = {
	usual: () => [0.2, 1],
	outline: ([x, y]) => `M0 0H100V75H42L${x * 100} ${y * 100}L17 75H0Z`,
	handles: ([x, y]) => [{ x, y, rails: { movesAcross: true, movesDown: true } }],
	taken: (_values, _at, { x, y }) => [x, y],
};

const adjustable = new Map<string, Adjustable>([
	['BasicShapes.round-rectangle', roundRectangle],
	['BasicShapes.round-quadrat', roundRectangle],
	['BasicShapes.isosceles-triangle', alongTheTop(0.5, 1, (apex) => `M${apex} 0L100 100H0Z`)],
	['BasicShapes.trapezoid', alongTheTop(0.25, 0.5, (inset) => `M${inset} 0H${100 - inset}L100 100H0Z`)],
	['BasicShapes.parallelogram', alongTheTop(0.25, 1, (inset) => `M${inset} 0H100L${100 - inset} 100H0Z`)],
	[
		'BasicShapes.hexagon',
		alongTheTop(0.25, 0.5, (inset) => `M${inset} 0H${100 - inset}L100 50L${100 - inset} 100H${inset}L0 50Z`),
	],
	['ArrowShapes.right-arrow', arrow(0)],
	['ArrowShapes.down-arrow', arrow(1)],
	['ArrowShapes.left-arrow', arrow(2)],
	['ArrowShapes.up-arrow', arrow(3)],
	['CalloutShapes.rectangular-callout', callout],
]);

/** Nothing where the shape can't be bent. */
export function adjustedOutline(
	name: string,
	values: readonly number[] | undefined,
	size: ShapeSize,
): string | undefined {
	const shape = adjustable.get(name);
	return shape?.outline(values ?? shape.usual(size), size);
}

export function handlesOfShape(
	name: string,
	values: readonly number[] | undefined,
	size: ShapeSize,
): readonly ShapeHandle[] {
	const shape = adjustable.get(name);
	return shape?.handles(values ?? shape.usual(size), size) ?? [];
}

/** The values after a handle was taken to a place of the unit square. */
export function adjustedBy(
	name: string,
	values: readonly number[] | undefined,
	at: number,
	place: XY,
	size: ShapeSize,
): readonly number[] | undefined {
	const shape = adjustable.get(name);
	return shape?.taken(values ?? shape.usual(size), at, place, size);
}

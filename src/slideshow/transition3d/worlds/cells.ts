/** The cells into which slides break: small hexagons that glitter, large ones that rise, and tiles in a whirl. */

import type { Place } from '../pieces';
import type { Cell, Cells } from './CellsTransition';

const clamp = (value: number) => Math.max(0, Math.min(value, 1));

/** Hexagons that stand on a corner, and cover the slide. */
function hexagons(columns: number, rows: number): Cell[] {
	const [width, height] = [1 / columns, 4 / 3 / rows];
	const cells: Cell[] = [];
	for (let row = 0; row <= rows; row++) {
		for (let column = 0; column <= columns; column++) {
			const x = (column + (row % 2 ? 0 : 0.5)) * width;
			const y = row * height * 0.75;
			const corner = (across: number, down: number): Place => [
				clamp(x + (across * width) / 2),
				clamp(y + (down * height) / 2),
			];
			const corners = [
				corner(0, 1),
				corner(1, 0.5),
				corner(1, -0.5),
				corner(0, -1),
				corner(-1, -0.5),
				corner(-1, 0.5),
			];
			cells.push({ middle: [clamp(x), clamp(y)], corners });
		}
	}
	return cells;
}

function tiles(count: number): Cell[] {
	return Array.from({ length: count * count }, (_, i): Cell => {
		const [left, top] = [(i % count) / count, Math.floor(i / count) / count];
		const [right, bottom] = [left + 1 / count, top + 1 / count];
		const corners: Place[] = [
			[left, bottom],
			[right, bottom],
			[right, top],
			[left, top],
		];
		return { middle: [(left + right) / 2, (top + bottom) / 2], corners };
	});
}

/** Each spins once, and flashes black while its back shows. */
export function glitter(): Cells {
	return {
		cells: hexagons(40, 53),
		byDistance: 0,
		motion: 'turned = turn(vec3(0.0, 1.0, 0.0), 2.0 * PI * done);',
		hasBlackBack: true,
	};
}

/** Each rises and turns over, those in the middle first. */
export function honeycomb(): Cells {
	return {
		cells: hexagons(12, 12),
		byDistance: 0.6,
		motion: `turned = turn(normalize(vec3(1.0, 0.6, 0.0)), PI * (done < 0.5 ? done : done - 1.0));
	middle.z = 1.2 * sin(PI * done);
	turned *= 1.0 - 0.25 * sin(PI * done);`,
	};
}

/** Each turns over while a whirl carries it around the middle of the slide. */
export function vortex(): Cells {
	return {
		cells: tiles(48),
		byDistance: 0.5,
		motion: `turned = turn(vec3(1.0, 0.0, 0.0), PI * (done < 0.5 ? done : done - 1.0));
	float lift = sin(PI * done);
	middle = turn(vec3(0.0, 0.0, 1.0), 2.5 * lift * (1.5 - length(a_middle))) * middle * (1.0 - 0.4 * lift);
	middle.z = lift;`,
	};
}

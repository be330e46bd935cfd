/**
 * The arrow keys of grids such as a palette of colours. Each cell says in its attribute "index" where it is, as
 * "row:column"; rows may be missing, and be of different lengths.
 */

import { FindFocusableElement, GetFocusableElements } from './focusables';
import { mark } from './listNavigation';

type Direction = 'next' | 'previous';
type Axis = 'horizontal' | 'vertical';

const moves = new Map<string, [Direction, Axis]>([
	['ArrowRight', ['next', 'horizontal']],
	['ArrowLeft', ['previous', 'horizontal']],
	['ArrowDown', ['next', 'vertical']],
	['ArrowUp', ['previous', 'vertical']],
]);

export function KeyboardGridNavigation(
	event: KeyboardEvent,
	current: HTMLElement,
	container: HTMLElement,
): void {
	const move = moves.get(event.key);
	if (!move) return;
	event.preventDefault();
	moveFocus(container, current, ...move);
}

/** A row is a ring. Beyond the first and the last row, the keys lead out of the grid. */
function moveFocus(container: HTMLElement, current: HTMLElement, direction: Direction, axis: Axis): void {
	const stops = GetFocusableElements(container);
	const step = direction === 'next' ? 1 : -1;
	const place = placeOf(current);
	const target = place
		? (cellBeside(stops, place, step, axis) ?? outside(container, current, direction, axis))
		: // A button among the cells
			stops[stops.indexOf(current) + step];
	mark(current, false);
	if (!target) return;
	mark(target, true);
	target.focus();
}

function cellBeside(
	stops: HTMLElement[],
	[row, column]: [row: number, column: number],
	step: 1 | -1,
	axis: Axis,
): HTMLElement | undefined {
	const rows = new Map<number, Map<number, HTMLElement>>();
	for (const stop of stops) {
		const place = placeOf(stop);
		if (!place) continue;
		if (!rows.has(place[0])) rows.set(place[0], new Map());
		rows.get(place[0])!.set(place[1], stop);
	}
	if (axis === 'horizontal') {
		const cells = rows.get(row);
		const next = column + step;
		return cells?.get(next < 0 ? cells.size - 1 : next) ?? (step > 0 ? cells?.get(0) : undefined);
	}
	const beyond = [...rows.keys()].filter((other) => (other - row) * step > 0);
	const cells = rows.get(step > 0 ? Math.min(...beyond) : Math.max(...beyond));
	return cells?.get(Math.min(column, cells.size - 1));
}

function outside(
	container: HTMLElement,
	current: HTMLElement,
	direction: Direction,
	axis: Axis,
): HTMLElement | null {
	const from = axis === 'vertical' ? container : current;
	const sibling = direction === 'next' ? from.nextElementSibling : from.previousElementSibling;
	return FindFocusableElement(sibling, direction);
}

function placeOf(cell: Element): [row: number, column: number] | undefined {
	const found = /^(\d+):(\d+)$/.exec(cell.getAttribute('index') ?? '');
	return found ? [Number(found[1]), Number(found[2])] : undefined;
}

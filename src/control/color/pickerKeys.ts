/**
 * The arrow keys among colours. They are radio buttons, where the browser's own keys would choose the next colour at
 * once. Each knows its row and column; rows may be of any length, and some may be missing.
 */

const steps: Record<string, [rows: number, columns: number]> = {
	ArrowUp: [-1, 0],
	ArrowDown: [1, 0],
	ArrowLeft: [0, -1],
	ArrowRight: [0, 1],
};

export function moveInPicker(event: KeyboardEvent, picker: HTMLElement): void {
	const current = event.target as HTMLElement;
	const step = steps[event.key];
	if (!step || !current.hasAttribute('index')) return;
	event.preventDefault();
	event.stopPropagation();
	const rows = rowsOf(picker);
	const at = rows.findIndex((row) => row.includes(current));
	const column = rows[at].indexOf(current);
	const [down, right] = step;
	const row = rows[at + down];
	const target = right
		? rows[at].at((column + right) % rows[at].length)
		: row?.[Math.min(column, row.length - 1)];
	target?.focus();
}

/** In the order of their numbers, whatever those are. */
function rowsOf(picker: HTMLElement): HTMLElement[][] {
	const rows = new Map<number, HTMLElement[]>();
	for (const cell of picker.querySelectorAll<HTMLElement>('[index]')) {
		const row = Number.parseInt(cell.getAttribute('index')!, 10);
		rows.set(row, [...(rows.get(row) ?? []), cell]);
	}
	return [...rows].sort(([a], [b]) => a - b).map(([, row]) => row);
}

/** Columns beside the document. Where it would have too little room left, the one that opens has the place of the others. */

/** CSS pixels for the document. */
const LEAST_WIDTH = 500;

interface Column {
	/** For now: it changes nothing that people have chosen. */
	close(): void;
	/** For one that comes back as soon as there is room again. */
	reopen?(): void;
}

const columns = new Map<HTMLElement, Column>();
/** Those that have gone, by the one that has their place. */
const closedFor = new Map<HTMLElement, Column[]>();

export function addColumn(wrapper: HTMLElement, column: Column): void {
	columns.set(wrapper, column);
}

/** The column shows already. */
export function makeRoomFor(wrapper: HTMLElement): void {
	const documentWidth = () => document.getElementById('document-and-notes')?.clientWidth ?? LEAST_WIDTH;
	const own = columns.get(wrapper);
	const closed: Column[] = [];
	for (const [other, column] of columns) {
		if (documentWidth() >= LEAST_WIDTH) break;
		if (column === own || !other.classList.contains('visible')) continue;
		// What had gone for that one waits for this one now.
		closed.push(...(closedFor.get(other) ?? []), column);
		closedFor.delete(other);
		column.close();
	}
	// People have opened it themselves, or it has come back.
	for (const [other, gone] of closedFor) {
		closedFor.set(
			other,
			gone.filter((column) => column !== own),
		);
	}
	if (closed.length) closedFor.set(wrapper, closed);
}

/** The column has gone. */
export function giveRoomBack(wrapper: HTMLElement): void {
	const closed = closedFor.get(wrapper) ?? [];
	closedFor.delete(wrapper);
	for (const column of closed) column.reopen?.();
}

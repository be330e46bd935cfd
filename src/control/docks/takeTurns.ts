/** Columns beside the document. Where it would have too little room left, the one that opens has the place of the others. */

/** CSS pixels for the document. */
const LEAST_WIDTH = 500;

const columns = new Map<HTMLElement, () => void>();

/** `close` is for now, and changes nothing that people have chosen. */
export function addColumn(wrapper: HTMLElement, close: () => void): void {
	columns.set(wrapper, close);
}

/** The column shows already. */
export function makeRoomFor(wrapper: HTMLElement): void {
	const documentWidth = () => document.getElementById('document-and-notes')?.clientWidth ?? LEAST_WIDTH;
	for (const [other, close] of columns) {
		if (documentWidth() >= LEAST_WIDTH) return;
		if (other !== wrapper && other.classList.contains('visible')) close();
	}
}

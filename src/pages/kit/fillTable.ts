/** Rows of what others have named: people, documents, files. Whatever they are called, it shows as text. */

export type Cell = string | number | Node;

export function fillTable(body: HTMLElement, rows: readonly (readonly Cell[])[]): void {
	body.replaceChildren(
		...rows.map((cells) => {
			const row = document.createElement('tr');
			for (const cell of cells) row.insertCell().append(typeof cell === 'number' ? String(cell) : cell);
			return row;
		}),
	);
}

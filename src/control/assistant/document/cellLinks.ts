/** Cells that an answer names lead to them. */

import type { DocumentView } from '../../../map/DocumentView';

const SHEET = String.raw`(?:\$?(?:'(?:[^']|'')+'|[^\s'"!.:<>]+)[.!])?`;
const CELL = String.raw`\$?[A-Za-z]{1,3}\$?\d{1,7}`;
const REFERENCE = new RegExp(`^${SHEET}${CELL}(?::${SHEET}${CELL})?$`);

/** The cell or the range that a link leads to. Nothing for what is none. */
export function cellReference(target: string): string | undefined {
	try {
		const text = decodeURIComponent(target);
		return REFERENCE.test(text) ? text : undefined;
	} catch {
		return undefined;
	}
}

/** People stay in the panel. */
export function followCellLinks(answers: HTMLElement, map: DocumentView): void {
	const follow = (event: Event) => {
		const cell = (event.target as Element).closest<HTMLElement>('.aichat-cell-ref')?.dataset.cell;
		if (!cell) return;
		event.preventDefault();
		map.sendVyxCommand('.vyx:GoToCell', { ToPoint: { type: 'string', value: cell } });
	};
	answers.addEventListener('click', follow);
	answers.addEventListener('keydown', (event) => {
		if (event.key === 'Enter' || event.key === ' ') follow(event);
	});
}

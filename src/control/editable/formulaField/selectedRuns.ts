/**
 * The same text below the characters, cut where the selection begins and ends: only the ground of what is selected is
 * seen of it, and the caret.
 */

import type { FormulaSelection } from '../../../protocol/dialogs/formulaField';

export function showSelection(layer: HTMLElement, text: string, selection: FormulaSelection): void {
	const { start, end, isBackward } = ordered(selection);
	const runs = text.split('\n').flatMap((line, y) => {
		const lineBreak = document.createElement('br');
		if (y < start.y || y > end.y) return [run(line), lineBreak];
		const from = y === start.y ? start.x : 0;
		const to = y === end.y ? end.x : line.length;
		return [
			run(line.slice(0, from)),
			isBackward && y === start.y && run('', 'cursor'),
			from < to && run(line.slice(from, to), 'selection'),
			!isBackward && y === end.y && run('', 'cursor'),
			run(line.slice(to)),
			lineBreak,
		];
	});
	layer.replaceChildren(...runs.filter((part) => part !== false));
}

/** People select backwards too: then the caret is at the start. */
export function ordered({ startX, startY, endX, endY }: FormulaSelection) {
	const [anchor, caret] = [
		{ x: startX, y: startY },
		{ x: endX, y: endY },
	];
	const isBackward = endY < startY || (endY === startY && endX < startX);
	return isBackward ? { start: caret, end: anchor, isBackward } : { start: anchor, end: caret, isBackward };
}

function run(text: string, className = ''): HTMLElement {
	const element = document.createElement('span');
	element.className = className;
	element.textContent = text;
	return element;
}

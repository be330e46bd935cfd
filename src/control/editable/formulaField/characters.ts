/** The characters of the text in the formula field, each in an element of its own, and their places. */

import type { FormulaSelection } from '../../../protocol/dialogs/formulaField';

/** Cells that the formula names, and where it does. */
export interface FormulaMark extends FormulaSelection {
	/** "ff0000" */
	color: string;
}

let segmenter: Intl.Segmenter | undefined;

/** An emoji is one, of two units and more: its halves would show nothing. */
function charactersOf(text: string): string[] {
	if (/^[\n -~]*$/.test(text)) return text.split('');
	segmenter ??= new Intl.Segmenter(undefined, { granularity: 'grapheme' });
	return Array.from(segmenter.segment(text), ({ segment }) => segment);
}

export function showCharacters(layer: HTMLElement, text: string): void {
	layer.replaceChildren(
		...charactersOf(text).map((character) => {
			if (character === '\n') return document.createElement('br');
			const element = document.createElement('span');
			element.textContent = character;
			return element;
		}),
	);
}

/** The first mark that has a character gives it its colour. */
export function colourCharacters(layer: HTMLElement, marks: FormulaMark[]): void {
	forEachPlace(layer, (character, x, y) => {
		const mark = marks.find(({ startX, startY, endX, endY }) => {
			const isBehindStart = y > startY || (y === startY && x >= startX);
			return isBehindStart && (y < endY || (y === endY && x < endX));
		});
		if (mark) character.style.setProperty('--reference', `#${mark.color}`);
		else character.removeAttribute('style');
	});
}

function forEachPlace(layer: HTMLElement, visit: (child: HTMLElement, x: number, y: number) => void): void {
	let [x, y] = [0, 0];
	for (const child of layer.children) {
		visit(child as HTMLElement, x, y);
		if (child.tagName === 'BR') [x, y] = [0, y + 1];
		else x += child.textContent.length;
	}
}

/** The column and the line of an end of the page's selection, which lies in the layer. */
export function placeOf(layer: HTMLElement, node: Node, offset: number): [x: number, y: number] {
	const isLayer = node === layer;
	const index = isLayer ? offset : [...layer.childNodes].findIndex((child) => child.contains(node));
	const before = [...layer.childNodes].slice(0, index);
	const lineStart = before.findLastIndex(({ nodeName }) => nodeName === 'BR') + 1;
	const lines = before.filter(({ nodeName }) => nodeName === 'BR').length;
	const column = before.slice(lineStart).reduce((sum, { textContent }) => sum + textContent!.length, 0);
	const inCharacter = isLayer || node.nodeName === 'BR' || offset === 0 ? 0 : node.textContent!.length;
	return [column + inCharacter, lines];
}

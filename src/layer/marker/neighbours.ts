/** What screen readers find around the paragraph with the caret: the next paragraphs, and all headings of the text. */

import { app } from '../../core/app';
import { type Heading, headingsCommand } from '../../protocol/accessibility';
import { commandValuesRequest } from '../../protocol/input';
import { QFButtons } from '../../protocol/modifiers';
import type { A11yTextInput } from './A11yTextInput';
import { listOf } from './descriptions';

/** Milliseconds without a change of the text after which its headings are asked for. */
const HEADINGS_DELAY = 250;

/** How far from a paragraph's top, at most, a click on it lands, in twips. That is in its first line. */
const FIRST_LINE = 120;

/** A paragraph that can be read, and gone to: its rectangle is "x,y,width,height" in twips. */
export interface Neighbour {
	text: string;
	rectangle: string;
	level: number;
}

export const neighbours = {
	/** True when others than before stand there, and so the caret has come to another paragraph. */
	_setNeighbours(this: A11yTextInput, before: Neighbour[], after: Neighbour[]): boolean {
		const textsOf = ({ before, after }: A11yTextInput['_neighbours']) =>
			JSON.stringify([before, after].map((side) => side.map(({ text }) => text)));
		const textsBefore = textsOf(this._neighbours);
		this._neighbours = { before, after };
		this._showNeighbours();
		return textsOf(this._neighbours) !== textsBefore;
	},

	/** To read on in them, and beyond them to jump from heading to heading. */
	_showNeighbours(this: A11yTextInput): void {
		const { before, after } = this._neighbours;
		const [first, last] = [before[0], after.at(-1)];
		const headings = this._headings.map(({ text, rectangle, level }) => ({ text, rectangle, level }));
		const above = headings.filter((heading) => first && topOf(heading) < topOf(first));
		const below = headings.filter((heading) => last && topOf(heading) > topOf(last));
		this._setContext('before', [...above, ...before]);
		this._setContext('after', [...after, ...below]);
	},

	/** A click on one of them, which screen readers make too, leads the caret there. */
	_setContext(this: A11yTextInput, side: 'before' | 'after', paragraphs: Neighbour[]): void {
		const key = JSON.stringify(paragraphs);
		if (key === this._context[side].key) return;
		const elements = paragraphs.map(({ text, rectangle, level }) => {
			const element = document.createElement('div');
			element.contentEditable = 'false';
			setLevel(element, level);
			element.textContent = text;
			element.dataset.rectangle = rectangle;
			element.addEventListener('click', () => this._jumpToContextParagraph(rectangle));
			return element;
		});
		for (const old of this._context[side].elements) old.remove();
		this._context[side] = { key, elements };
		this._paragraph[side](...elements);
	},

	/** Once the text has rested. */
	_requestHeadings(this: A11yTextInput): void {
		if (this._map.getDocType() !== 'text') return;
		clearTimeout(this._headingsRequestTimer);
		this._headingsRequestTimer = setTimeout(() => {
			this._headingsRequestTimer = undefined;
			this._headingsPending++;
			app.socket.sendMessage(commandValuesRequest.write({ command: headingsCommand }));
		}, HEADINGS_DELAY);
	},

	setA11yHeadings(this: A11yTextInput, values: unknown): void {
		this._headingsPending--;
		// The text has changed since.
		if (this._headingsPending > 0 || this._headingsRequestTimer) return;
		this._headings = listOf((values as { headings?: Heading[] } | undefined)?.headings);
		this._showNeighbours();
	},

	/** `rectangle` is "x,y,width,height" in twips. */
	_jumpToContextParagraph(this: A11yTextInput, rectangle: string): void {
		const layer = this._map._docLayer;
		if (!layer) return;
		const [x, y, , height] = rectangle.split(',').map(Number);
		const top = y + Math.min(height / 2, FIRST_LINE);
		layer._postMouseEvent('buttondown', x + 1, top, 1, QFButtons.left, 0);
		layer._postMouseEvent('buttonup', x + 1, top, 1, QFButtons.left, 0);
	},
};

export function readNeighbours(
	texts: string[] = [],
	rectangles: string[] = [],
	levels: (number | string)[] = [],
): Neighbour[] {
	return texts.map((text, i) => ({ text, rectangle: rectangles[i], level: Number(levels[i]) }));
}

const topOf = ({ rectangle }: { rectangle: string }) => Number(rectangle.split(',')[1]);

export function setLevel(element: HTMLElement, headingLevel: number): void {
	const isHeading = headingLevel > 0;
	element.role = isHeading ? 'heading' : 'paragraph';
	element.ariaLevel = isHeading ? String(headingLevel) : null;
}

/** What stands above and below the text of each page: the document's name, and the number of the page. */

import type { Primitive } from '../../src/protocol/vectors/primitives';
import { widthOf } from './fonts';
import type { Letter } from './lines';
import { Placed } from './Placed';
import type { Page } from './pages';
import { textRun } from './textRuns';

/** Twips. */
const SIZE = 200;
const INK = '#5b6470';

/** For one page, counted from 0. */
export function drawnEdges(page: Page, number: number, title: string): Primitive[] {
	const { text, height, hasHeader, hasFooter } = page;
	const at = new Placed({ left: 0, top: 0, scale: 1 });
	const write = (line: string, middle: number) => {
		const widths = Array.from(line, (character) => widthOf(character, 0, SIZE));
		let left = (text.left + text.right - widths.reduce((sum, width) => sum + width, 0)) / 2;
		const letters = Array.from(line, (character, offset): Letter => {
			const letter = { character, marks: 0, offset, left, right: left + widths[offset] };
			left = letter.right;
			return letter;
		});
		const baseline = middle + SIZE / 3;
		return textRun(letters, { marks: 0, size: SIZE, baseline, spacing: 0, look: { fontcolor: INK } }, at);
	};
	return [
		...(hasHeader ? [write(title, text.top / 2)] : []),
		...(hasFooter ? [write(String(number + 1), (text.bottom + height) / 2)] : []),
	];
}

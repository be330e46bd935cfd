/** Texts that are read from the right: where their letters stand, and where a caret finds them. */

import { expect, test } from 'vitest';
import { VYXKey } from '../../src/protocol/keys';
import { pressKey } from '../messages/typing';
import { lettersOf as lettersInCell } from '../sheet/looks/cellTexts';
import { widthOfText } from '../sheet/looks/letterSizes';
import { readPlain } from '../text/copying/html';
import { readStored, writeStored } from '../text/files/stored';
import { TextDocument } from '../text/TextDocument';
import { type } from '../text/writing/editing';
import { type Letter, lettersOf } from './lines';
import { letterPage } from './pages';
import { drawnText } from './primitives';

/**
 * The text area's margins, on the same scale as the letters' own left and right, so the tests
 * below can compare them directly.
 */
const { left, right } = letterPage.text;

/**
 * The client that joins drops whatever is sent to it, as these tests look only at the layout and
 * the text. `lines` asks the layout anew at each call, so it also shows what has been typed since.
 */
function open(stored: string) {
	const document = new TextDocument('test', readStored(stored), () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	const lines = () => document.layout.linesBetween(0, document.layout.height);
	return { document, view, lines };
}

/** As they are read from the left. */
const seen = (letters: Iterable<Letter>) =>
	[...letters]
		.sort((a, b) => a.left - b.left)
		.map(({ character }) => character)
		.join('');

test('words, numbers and signs stand where they are read', () => {
	// Each case holds the stored text and its characters from left to right. The full stop at the
	// end lands leftmost, while "12" keeps the order of its digits: they are turned once by
	// themselves and once more with the whole line.
	const cases = [
		['אב גד 12 הו.', '.וה 12 דג בא'],
		['אב (abc 123) גד', 'דג (abc 123) בא'],
	];
	for (const [text, order] of cases) {
		const { lines } = open(`<p isRightToLeft=true>${text}`);
		// Brackets are turned when they are drawn.
		expect(seen(lettersOf(lines()[0])).replace(/[()]/g, '|')).toBe(order.replace(/[()]/g, '|'));
	}
	// Without `isRightToLeft` the line keeps its course from the left, and only the stretch of
	// Hebrew is turned.
	const { lines } = open('one אב גד two');
	expect(seen(lettersOf(lines()[0]))).toBe('one דג בא two');
	expect(seen(lettersInCell('אב 12 ', 0, 90))).toBe(' 12 בא');
	// The blank at the end is the leftmost letter, and it begins at 90 itself instead of hanging
	// out to the left of it.
	expect(Math.min(...lettersInCell('אב ', 0, 90).map((letter) => letter.left))).toBe(90);
});

test('joined letters are as wide in a cell as in a text, and a caret is found again among them', () => {
	const text = 'سلام abc سلام';
	const { document, lines } = open(text);
	const letters = [...lettersOf(lines()[0])];
	const width = Math.max(...letters.map((letter) => letter.right)) - left;
	// The blanks in the second text keep its letters from joining and add width of their own, so
	// the joined word has to come out clearly narrower.
	expect(widthOfText('سلام', 0) / widthOfText('س ل ا م', 0)).toBeLessThan(0.8);
	expect(widthOfText(text, 0)).toBeCloseTo((width * 200) / 240, 0);
	for (const { offset, left, right } of letters) {
		const { top, height } = lines()[0];
		// The point lies just left of the letter's middle. Depending on which way the letter is
		// read, the caret belongs before or behind it, so both offsets will do.
		const at = document.layout.positionAt((left + right) / 2 - 5, top + height / 2).offset;
		expect([offset, offset + 1]).toContain(at);
	}
});

test('tab stops and the numbers of lists begin at the right', () => {
	const { lines, document } = open(
		'<p tabs=5080 isRightToLeft=true>א\tב\n<p isRightToLeft=true list=numbers>א',
	);
	const [, , behindTab] = lettersOf(lines()[0]);
	// The stop is measured from the right margin, and the letter behind the tab ends there with
	// its right edge: 5080 as stored is 2880 in the layout.
	expect(behindTab.right).toBeCloseTo(right - 2880, 0);
	const drawn = JSON.stringify(drawnText(document.layout, { left: 0, top: 0, scale: 1 }));
	const label = JSON.parse(/"textHierarchyBullet","children":(\[.*?\}\])/.exec(drawn)![1]);
	// The fifth number of a matrix is where a run begins from the left. The dot follows the number
	// in reading, so it has to stand further left.
	const [number, dot] = label.map(({ matrix }: { matrix: number[] }) => matrix[4]);
	expect(dot).toBeLessThan(number);
});

test('the first letter tells from which side a new text is read', () => {
	const { view, document } = open('');
	// A digit leaves the direction open, and the Hebrew letter behind it settles it for the
	// paragraph. The next paragraph takes it over, and the Latin "b" doesn't change it. Three
	// steps back undo all of the input, the direction included.
	type(view, readPlain('1'));
	type(view, readPlain('א'));
	expect(view.layout.caretAt({ paragraph: 0, offset: 0 })[0]).toBeGreaterThan(right - 200);
	pressKey(view, VYXKey.RETURN);
	type(view, readPlain('b'));
	expect(writeStored(document.text.paragraphs)).toBe('<p isRightToLeft=true>1א\n<p isRightToLeft=true>b\n');
	for (let i = 0; i < 3; i++) view.history.undo();
	expect(writeStored(document.text.paragraphs)).toBe('\n');
});

test('selected words in a table are marked where they stand, whichever way they are read', () => {
	const { document, lines } = open('<p isRightToLeft=true columns=2>one אב\tגד two');
	// The second cell's line starts at offset 7, behind "one", a blank, two letters and the tab.
	// Its "two" has the offsets 10 to 12.
	const line = lines().find(({ start }) => start === 7)!;
	const two = [...lettersOf(line)].filter(({ offset }) => offset >= 10);
	const marked = document.layout.selectionBetween({ paragraph: 0, offset: 10 }, { paragraph: 0, offset: 13 });
	const start = Math.round(Math.min(...two.map(({ left }) => left)));
	const end = Math.max(...two.map(({ right }) => right));
	expect(marked).toEqual([[start, line.top, Math.round(end - start), line.height]]);
});

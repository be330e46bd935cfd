/*
 * Lays out short stored texts, draws them as primitives and checks the runs that come out. Each
 * test goes the same way: markup becomes a layout, the layout a tree, and the tree a flat list of
 * runs. These are compared with expected pieces and fonts, with their places in paragraph and
 * line, or with the layout's own carets.
 */
import '../objects/canvas';
import { expect, test } from 'vitest';
import type { Primitive, RunPrimitive } from '../../src/protocol/vectors/primitives';
import { pieceOf } from '../../src/vector/text/runs';
import { readStored } from '../text/files/stored';
import { TextModel } from '../text/TextModel';
import { fontFileOf } from './fonts';
import { PageLayout } from './PageLayout';
import { drawnText } from './primitives';

const lay = (stored: string) => new PageLayout(new TextModel(readStored(stored)).paragraphs);
/**
 * At scale 1 from the origin, so that places in the runs can be compared with the layout's twips.
 */
const draw = (layout: PageLayout) => drawnText(layout, { left: 0, top: 0, scale: 1 });

/**
 * Walks down to the portions in drawing order. Labels of list items come along, but borders,
 * grounds and pictures drop out, as they have no portions below them.
 */
function runsOf({ type, children = [], ...rest }: Primitive): RunPrimitive[] {
	return type.endsWith('Portion') ? [{ type, ...rest }] : children.flatMap(runsOf);
}

test('a run ends where another font file or a tab begins', () => {
	const look = (stored: string) => runsOf(draw(lay(stored))).map((run) => [pieceOf(run), run.fontId]);
	expect(look('Hi <b>there</b>, мой друг. Ćao')).toEqual([
		['Hi ', 'latin-400-normal'],
		['there', 'latin-700-normal'],
		[', ', 'latin-400-normal'],
		['мой друг', 'cyrillic-400-normal'],
		['. ', 'latin-400-normal'],
		['Ć', 'latin-ext-400-normal'],
		['ao', 'latin-400-normal'],
	]);
	// The place for a letter between the tabs, and the line below the second.
	expect(look('a\t<u>\t</u>b')).toEqual([
		['a', 'latin-400-normal'],
		['', 'latin-400-normal'],
		['', 'latin-400-normal'],
		['b', 'latin-400-normal'],
	]);
	// The comma and blank between two Hebrew words stay in their run; the exclamation mark goes
	// with the Latin.
	expect(look('שלום, עולם! Hi')).toEqual([
		['שלום, עולם', 'hebrew-400-normal'],
		['! Hi', 'latin-400-normal'],
	]);
	expect(fontFileOf('latin-ext-400-normal')).toContain('tinos-latin-ext-400-normal.woff2');
});

test('a run says where it stands in its paragraph and in the line', () => {
	const words = 'word '.repeat(30);
	const runs = runsOf(draw(lay(`<p alignment=right>${words}\n\nend`)));
	const [first, second, empty] = runs;
	expect(runs).toHaveLength(4);
	// 9360 is the page's width without its margins: 12240 - 2 * 1440.
	const inLine = { lineAscent: 236, lineHeight: 310, textAreaWidth: 9360, lineIndent: 0, lineWidth: 9360 };
	const length = pieceOf(first).length;
	const common = { ...inLine, paragraph: 0, text: words, align: 'right' };
	expect(first).toMatchObject({ ...common, textPosition: 0, textLength: length });
	// Between them stands the blank at which the line ends, which no run shows.
	expect(pieceOf(first)).toMatch(/d$/);
	// The paragraph's last blank counts here, since only lines that go on lose theirs: 150
	// characters, less the first run and one blank.
	expect(second).toMatchObject({
		...common,
		textPosition: length + 1,
		textLength: words.length - length - 1,
	});
	expect(empty).toMatchObject({ ...inLine, paragraph: 1, text: '', textPosition: 0, textLength: 0 });
});

/** Each line of a text has other formats. */
const formats = `# AVATAR To Ya
<p alignment=justify>The quick <b>brown fox</b> jumps<i> over the lazy</i> dog, <font color="#cc0000">and</font> under it lies another one.
x<sup>2</sup> and H<sub>2</sub>O, <font style="background-color: #ffee00">marked</font>, <font style="font-size: 20pt">large</font>
<font style="letter-spacing: 4pt">Set well apart</font> and мой друг, Ελλάδα, שלום, עולם – “quotes” …
<p list=bullets>First item
<p list=numbers level=1>Below it
<p ground=14671839>On a <ins>new</ins> <del>old</del> ground
<p alignment=right>Right
<p alignment=center>tabs\tunder\t<u>line\tline</u>
<p columns=3>Name\tAge\t<b>City</b>`;

test('letters stand where their carets do', () => {
	const layout = lay(formats);
	// Right to left runs are left out because x grows with the offset below; labels, because they
	// are drawn without a paragraph.
	const runs = runsOf(draw(layout)).filter(({ rtl, paragraph }) => !rtl && paragraph !== undefined);
	// An empty list would pass the loop without one comparison.
	expect(runs.length).toBeGreaterThan(40);
	for (const { paragraph = 0, textPosition = 0, advances = [], matrix = [] } of runs) {
		let x = matrix[4] as number;
		for (const [index, advance] of advances.entries()) {
			const [caret] = layout.caretAt({ paragraph, offset: textPosition + index });
			// Advances add up, so even the last letter of a run must stay within a twip.
			expect(Math.abs(x - caret)).toBeLessThan(1);
			x += advance;
		}
	}
});

/*
 * Checks the looks of letters from stored text to the page. Commands run on a view that has joined
 * a document, and what they did is read from the stored text, which shows marks and paragraph
 * looks together. The other tests go through reading and writing, the marks that two runs share,
 * and the heights that the layout gives to lines.
 */
import { expect, test } from 'vitest';
import { PageLayout } from '../../layout/PageLayout';
import { readHtml, writeHtml } from '../copying/html';
import { readStored, writeStored } from '../files/stored';
import { TextDocument } from '../TextDocument';
import { TextModel } from '../TextModel';
import { letterFormats } from './letterFormats';
import { commonMarks, lookOf } from './letterLooks';
import { paint, takeBrush } from './paintbrush';

const big = '<font style="font-size: 24pt">Big</font>';

test('a table stays one without its formats, and with those of a line', () => {
	const document = new TextDocument(
		'test',
		readStored('<p alignment=right>one\n<p columns=2>a\t<b>b</b>'),
		() => 1,
	);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	view.moveTo({ paragraph: 1, offset: 3 });
	// Clearing replaces the whole format of the paragraph, and rowOf puts the columns back.
	new Map(letterFormats).get('.vyx:ResetAttributes')!(view);
	expect(document.write()).toContain('<p columns=2>a\t');
	view.moveTo({ paragraph: 0, offset: 0 });
	takeBrush(view);
	view.moveTo({ paragraph: 1, offset: 0 });
	paint(view);
	// The brush took the format of a line without columns. Painting keeps the row's own, so here
	// only the alignment comes over.
	expect(document.write()).toContain('<p alignment=right columns=2>a\t');
});

test('every format of letters is stored, copied and pasted', () => {
	const line =
		'<font color="#e53935" face="DejaVu Sans" style="font-size: 14.5pt; letter-spacing: -1.5pt; ' +
		'background-color: #000000">red</font> <s>gone</s> H<sub>2</sub>O <font color="#0000ff"><b>10<sup>3</sup></b></font>\n';
	const opened = readStored(line);
	// Each run is written in elements of its own, so the raised 3 repeats the colour and bold of
	// the 10.
	expect(writeStored(opened)).toBe(
		line.replace('10<sup>3</sup></b>', '10</b></font><font color="#0000ff"><b><sup>3</sup></b>'),
	);
	expect(writeStored(readHtml(writeHtml(opened)))).toBe(writeStored(opened));
	// A semicolon can't stand in a font's name, so the face is dropped, and limitSize brings 9999
	// down to 500.
	expect(writeStored(readStored('<font face="a;b" style="font-size: 9999pt">x</font>'))).toBe(
		'<font style="font-size: 500pt">x</font>\n',
	);
});

test('two looks share what is the same in both', () => {
	const [first, second] = readStored(
		`<font color="#e53935" style="font-size: 14pt"><b>a</b></font><font color="#e53935"><b><i>b</i></b></font>`,
	)[0].runs;
	// Bold is shared too, but it is a bit of the marks and not part of the look.
	expect(lookOf(commonMarks(first.marks, second.marks))).toEqual({ colour: 0xe53935 });
});

test('a line is as high as its largest letters need, and so is the caret', () => {
	const text = new TextModel(readStored(`small\n${big} and small\nsmall`));
	const layout = new PageLayout(text.paragraphs);
	const heights = [0, 1, 2].map((paragraph) => layout.caretAt({ paragraph, offset: 0 })[3]);
	expect(heights).toEqual([310, 620, 310]);
});

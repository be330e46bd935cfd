/*
 * Follows pictures from the bytes of an image to the character that stands for it in a text, and
 * on through storage, HTML, plain text, layout and looks. The sample files are made here: small
 * canvases and a drawing that must be accepted, and broken, oversized or deeply nested files that
 * must give no character. Files count in pixels and the text in twips, 15 to a pixel.
 */
import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { PageLayout } from '../../layout/PageLayout';
import { readHtml, readPlain, writeHtml, writePlain } from '../copying/html';
import { readStored, writeStored } from '../files/stored';
import { letterFormats } from '../looks/letterFormats';
import { lookOf, withLook } from '../looks/letterLooks';
import { TextDocument } from '../TextDocument';
import { type Position, TextModel } from '../TextModel';
import { type } from '../writing/editing';
import { characterFor } from './pictures';

/** Six groups, each of which has the one before ten times. */
function million(part: string, name = 'g'): Buffer {
	// `ID` becomes the name of the group before, down to the single `g0`. So `g1` has it 10 times,
	// `g2` 100 times and `g6` a million times, from only sixty references.
	const groups = Array.from(
		{ length: 6 },
		(_, i) => `<${name} id="g${i + 1}">${part.replace('ID', `g${i}`).repeat(10)}</${name}>`,
	);
	// A class has the name of the group that it fills with, so that class `g3` leads to the group
	// `g3` through the style sheet alone. The cases without a class leave these rules unused.
	const rules = groups.map((_, i) => `.g${i} { fill: url(#g${i}) }`);
	const content = `<style>${rules.join('')}</style><rect id="g0"/>${groups.join('')}`;
	return Buffer.from(
		`<!DOCTYPE svg [<!ENTITY a "#">]><svg xmlns="http://www.w3.org/2000/svg" width="9" height="9">${content}</svg>`,
	);
}

const draw = (width: number, height: number) => createCanvas(width, height).toBuffer('image/png');

/** Only its size is read. */
const huge = draw(20, 10);
// In a PNG the width stands at byte 16 and the height at byte 20, behind the signature and the
// head of the first chunk. 40000 by 30000 makes 1.2 billion pixels in a file that stays tiny.
huge.writeUInt32BE(40_000, 16);
huge.writeUInt32BE(30_000, 20);

test('a picture is stored, copied and pasted with the text, and leaves plain text', () => {
	const picture = characterFor(draw(20, 10))!;
	// The same bytes give the same character, so a picture that is read again can be compared with
	// the first.
	expect(characterFor(draw(20, 10))).toBe(picture);
	const paragraphs = readStored(
		`one ${writeStored([{ style: 'text', runs: [{ text: picture, marks: 1 }] }])}`,
	);
	expect(paragraphs[0].runs.map(({ text }) => text)).toEqual(['one ', picture]);
	expect(readStored(writeStored(paragraphs))).toEqual(paragraphs);
	const [pasted] = readHtml(writeHtml(paragraphs));
	expect(pasted.runs.map(({ text }) => text).join('')).toBe(`one ${picture}`);
	expect(writePlain(paragraphs)).toBe('one ');
	// Nobody gets at the pictures of others by typing.
	expect(writePlain(readPlain(`a${picture}b`))).toBe('ab');
});

// A refused file gives undefined and no error, also where it is cut off or empty.
test.each([
	['a text', Buffer.from('nothing to see')],
	['the start of a picture', draw(20, 10).subarray(0, 12)],
	['an empty file', Buffer.alloc(0)],
	['a billion pixels', huge],
	['a million rectangles in a few letters', million('<use href="#ID"/>')],
	['a million, written in other ways', million('<s:use x:href=" &a;ID"/>')],
	['a million patterns in each other', million('<rect fill="url(#ID)"/>', 'pattern')],
	['a million, by a style sheet', million('<rect class="ID"/>', 'pattern')],
])('%s is no picture', (_, file) => expect(characterFor(file)).toBeUndefined());

test('a drawing may have colours in common, and entities for its languages', () => {
	const stops = '<linearGradient id="a"><stop/><stop offset="1"/></linearGradient>';
	// Fifty shapes name one gradient, but nothing in that refers any further, so the work adds up
	// and doesn't multiply as in the nested groups.
	const shapes = '<rect fill="url(#a)" width="9" height="9"/>'.repeat(50);
	const file = `<?xml version="1.0"?><!DOCTYPE svg [<!ENTITY ns "http://www.w3.org/2000/svg">]>
		<svg xmlns="&ns;" width="9" height="9">${stops}${shapes}</svg>`;
	expect(characterFor(Buffer.from(file))).toBeDefined();
});

test('pictures elsewhere are not fetched', () => {
	// A web address and a path on the server are both dropped, and the letters around them join as
	// if there had been no image.
	expect(readHtml('a<img src="http://example.com/b.png"><img src="/etc/passwd">c')).toEqual(readHtml('ac'));
});

// The image has 200 by 100 pixels. One given length brings the other along: a width of 100 pixels
// is 1500 twips, and half of that is the height. A style goes before attributes, `max-width` isn't
// taken for `width`, 20 points are 400 twips, and a percentage gives no size at all.
test.each([
	['width="100" height="25"', 1500, 375],
	['width="100"', 1500, 750],
	['width="9" height="9" style="max-width: 1px; width: 1in; height: 2.54cm"', 1440, 1440],
	['style="height:20PT;width:auto"', 800, 400],
	['width="50%"', undefined, undefined],
])('a pasted picture with %s', (attributes, width, height) => {
	const address = `data:image/png;base64,${draw(200, 100).toString('base64')}`;
	const [{ runs }] = readHtml(`<img src="${address}" ${attributes}>`);
	expect(lookOf(runs[0].marks)).toEqual({ ...lookOf(0), width, height });
});

test('a line makes room for its picture, and one that is too large is made smaller', () => {
	const text = new TextModel(readPlain('before after\nnext'));
	const layout = new PageLayout(text.paragraphs);
	// The layout hears of changes through this; without it the places below would be those of the
	// first text.
	text.onChange = (change) => layout.update(change);
	const place = (at: Position) => layout.caretAt(at);
	const [, top] = place({ paragraph: 1, offset: 0 });
	const insert = (width: number, height: number) => {
		const picture = { text: characterFor(draw(width, height))!, marks: 0 };
		const edit = {};
		text.insert(edit, { paragraph: 0, offset: 7 }, [{ style: 'text', runs: [picture] }]);
		return edit;
	};

	const small = insert(100, 100);
	// 100 pixels are 1500 twips, but the line had some height already, so the next one needn't
	// move by all of them.
	expect(place({ paragraph: 1, offset: 0 })[1]).toBeGreaterThan(top + 1200);
	text.setUndone(small, true);
	expect(place({ paragraph: 1, offset: 0 })[1]).toBe(top);

	insert(5000, 100);
	// It has a line to itself, as wide as the page allows.
	expect(place({ paragraph: 0, offset: 7 })[0]).toBe(1440);
	// Offset 9 is behind the two units of the picture: the letters after it start a new line.
	expect(place({ paragraph: 0, offset: 9 })[0]).toBe(1440);
	// At full size 5000 pixels would be 75000 twips and fill far more than two pages.
	insert(100, 5000);
	expect(layout.pageCount).toBe(2);
});

test('a picture keeps the size that it was given, and what stands beside it has none', () => {
	const picture = characterFor(draw(200, 100))!;
	// 1501 twips are 75.05 points, which would come back changed if a file kept whole points only.
	const marks = withLook(1, { colour: 0xff0000, width: 1501, height: 750 });
	const document = new TextDocument('test', [{ style: 'text', runs: [{ text: picture, marks }] }], () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	view.moveTo({ paragraph: 0, offset: 2 });
	type(view, readPlain('beside'));
	const looks = () => document.text.paragraphs[0].runs.map(({ marks }) => lookOf(marks));
	const size = { width: 1501, height: 750 };
	expect(looks()).toEqual([{ colour: 0xff0000, ...size }, { colour: 0xff0000 }]);
	const { paragraphs } = document.text;
	expect(lookOf(readStored(writeStored(paragraphs))[0].runs[0].marks)).toMatchObject(size);
	expect(lookOf(readHtml(writeHtml(paragraphs))[0].runs[0].marks)).toMatchObject(size);

	view.select({ from: { paragraph: 0, offset: 0 }, to: document.text.end });
	letterFormats.find(([name]) => name === '.vyx:ResetAttributes')![1](view);
	// The reset takes the colour from both runs, but the picture keeps its size.
	expect(looks()).toEqual([size, {}]);
});

/*
 * Follows a link from the address that somebody writes to the places where it has to work: stored
 * text, HTML, Markdown, PDF and slides. readAddress completes or refuses what is written, and the
 * dialogs are driven by events like those of a client, so what they refuse has to leave the
 * document as it was. Texts are compared in their stored form, where a link shows as a tag around
 * its letters.
 */
import { expect, test } from 'vitest';
import { ObjectLinkDialog } from '../../dialogs/ObjectLinkDialog';
import { TextLinkDialog } from '../../dialogs/TextLinkDialog';
import { convert } from '../../files/formats';
import { interactionsOf } from '../../slides/effects/tree';
import { SlidesDocument } from '../../slides/SlidesDocument';
import { readHtml, readPlain, writeHtml } from '../copying/html';
import { markdownToHtml, writeMarkdown } from '../copying/markdown';
import { readStored, writeStored } from '../files/stored';
import { letterFormats } from '../looks/letterFormats';
import { TextDocument } from '../TextDocument';
import { rangeIn } from '../TextModel';
import { type } from '../writing/editing';
import { linkAt } from './fields';
import { readAddress, removeLink } from './links';

/**
 * The ampersand and the quotation mark in this address have to be escaped within an attribute, so
 * each round trip also tests that.
 */
const LINK = '<a href="https://a.example/?b=1&amp;c=&quot;">';

// A colon alone doesn't tell a scheme: before a port it belongs to the host, as in example.org:80,
// while tel: is kept as it is. Browsers drop tabs within an address, so the script with a tab in
// its name is refused like the one without.
test.each([
	['example.org/a?b=c', 'https://example.org/a?b=c'],
	['example.org:80/a', 'https://example.org:80/a'],
	[' ada@example.org ', 'mailto:ada@example.org'],
	['tel:+4912345', 'tel:+4912345'],
	['#Second part', '#Second part'],
	['javascript:alert(1)', undefined],
	['javascript:1', undefined],
	['java\tscript:alert(1)', undefined],
	['data:text/html,x', undefined],
	['file:///etc/passwd', undefined],
	['two words', undefined],
	['/path', undefined],
])('the address %j leads to %j', (written, address) => {
	expect(readAddress(written)).toBe(address);
});

test('links stay in stored texts, HTML and Markdown, and harmful ones go', () => {
	const stored = `one ${LINK}two</a> <font color="#ff0000">${LINK}<b>three</b></a></font>\n`;
	const paragraphs = readStored(stored);
	expect(writeStored(paragraphs)).toBe(stored);
	expect(writeStored(readHtml(writeHtml(paragraphs)))).toBe(stored);
	// Parentheses are signs of the link itself in Markdown, so this address stands in angle
	// brackets. The number sign stays bare because it isn't at the start of the line.
	const markdown = writeMarkdown(readStored('<a href="https://a.example/b_(c)">two</a> #'));
	expect(markdown).toBe('[two](<https://a.example/b_(c)>) #');
	expect(writeStored(readHtml(markdownToHtml(markdown)))).toContain(
		'<a href="https://a.example/b_(c)">two</a>',
	);
	// The letters stay when their address is refused, both from stored text and from HTML.
	const harmful = '<a href="javascript:alert(1)">a</a>';
	expect([writeStored(readStored(harmful)), writeStored(readHtml(harmful))]).toEqual(['a\n', 'a\n']);
});

function open(stored: string) {
	const document = new TextDocument('test', readStored(stored), () => 1);
	// Each call adds another view of the same document, with a caret of its own.
	const join = () => document.join({ send() {}, sendBinary() {} }, undefined);
	return { document, view: join(), join };
}
const event = (id: string, cmd: string, data = '') => ({ windowId: '1', id, cmd, data, type: '' });

test('the selected letters become a link while others write, and what follows it is none', () => {
	const { document, view, join } = open('see this page');
	view.select(rangeIn(0, 4, 4));
	const dialog = new TextLinkDialog(view);
	dialog.open();
	// Another view writes four letters at the start while the dialog is open, so the selected word
	// moves from 4 to 8. The link has to land on it there.
	type(join(), readPlain('Oh, '));
	// A refused address changes nothing, and the same dialog can still take a better one.
	dialog.onEvent(event('address', 'change', 'javascript:1'));
	dialog.onEvent(event('ok', 'click'));
	expect(document.write()).toBe('Oh, see this page\n');
	dialog.onEvent(event('address', 'change', 'a.example'));
	dialog.onEvent(event('ok', 'click'));
	// The caret is right behind the link now, and what is typed there must not become part of it.
	type(view, readPlain(' next'));
	const linked = (text: string) => `<a href="https://a.example">${text}</a>`;
	expect(document.write()).toBe(`Oh, see ${linked('this')} next page\n`);

	// Within it, letters belong to it, and formats come and go without it.
	view.moveTo({ paragraph: 0, offset: 10 });
	type(view, readPlain('-'));
	view.select(rangeIn(0, 0, 20));
	// The selection reaches over the whole link. Resetting formats must leave its address alone,
	// though both belong to the looks of letters.
	new Map(letterFormats).get('.vyx:ResetAttributes')!(view);
	expect(document.write()).toBe(`Oh, see ${linked('th-is')} next page\n`);

	// Nothing is selected here, so the dialog works on the whole link around the caret. A change
	// of the text alone keeps the address, and one undo brings the old letters back.
	view.moveTo({ paragraph: 0, offset: 9 });
	const other = new TextLinkDialog(view);
	other.onEvent(event('text', 'change', 'that'));
	other.onEvent(event('ok', 'click'));
	expect(document.write()).toBe(`Oh, see ${linked('that')} next page\n`);
	view.history.undo();
	expect(document.write()).toBe(`Oh, see ${linked('th-is')} next page\n`);
	view.moveTo({ paragraph: 0, offset: 9 });
	removeLink(view);
	expect(document.write()).toBe('Oh, see th-is next page\n');
});

// Offset 6 is within the word, which becomes the link. Offset 8 is its end, where the address is
// inserted as it was typed and links to its completed form.
test.each([
	['within a word', 6, 'see <a href="https://a.example">this</a> page'],
	['behind one', 8, 'see this<a href="https://a.example">a.example</a> page'],
])('an address alone leads there from the word at the caret: %s', (_, offset, expected) => {
	const { document, view } = open('see this page');
	view.moveTo({ paragraph: 0, offset });
	const dialog = new TextLinkDialog(view);
	dialog.onEvent(event('address', 'change', 'a.example'));
	dialog.onEvent(event('ok', 'click'));
	expect(document.write()).toBe(`${expected}\n`);
});

test('an address that is written right behind a word leads there', () => {
	const { document, view } = open('see this page');
	view.moveTo({ paragraph: 0, offset: 8 });
	const dialog = new TextLinkDialog(view);
	dialog.onEvent(event('address', 'change', 'https://a.example'));
	dialog.onEvent(event('ok', 'click'));
	// No tag is stored, since the letters already are a web address. linkAt finds it by its
	// pattern, even with a word right before it and with the caret at either end.
	expect(document.write()).toBe('see thishttps://a.example page\n');
	expect(linkAt(view.text, view.caret)?.link).toBe('https://a.example');
});

test('a link can be followed in the PDF', async () => {
	const { document } = open('see <a href="https://a.example/x">this</a>');
	const pdf = await convert(document, 'test.pdf', 'pdf');
	// Latin-1 turns each byte into one character, so a binary file can be searched as text. PDF
	// writes strings in parentheses.
	expect(Buffer.from(pdf!.content).toString('latin1')).toContain('(https://a.example/x)');
});

test('a word on a slide leads to a page: in shows, in the PDF, and when the slide is opened again', async () => {
	const document = new SlidesDocument('presentation', 'test', '# See this page\n', () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	const [slide] = document.slides;
	// The selection and the dialog below work in the slide's own text, so the view has to go there
	// first.
	view.write(slide.ownText);
	view.select(rangeIn(0, 4, 4));
	const dialog = new TextLinkDialog(view);
	dialog.onEvent(event('address', 'change', '#Heading'));
	dialog.onEvent(event('ok', 'click'));
	// An address that names a heading gives nothing to press on this slide.
	expect(interactionsOf(slide)).toEqual([]);
	dialog.onEvent(event('address', 'change', 'a.example'));
	dialog.onEvent(event('ok', 'click'));
	const [{ x, width, link }] = interactionsOf(slide);
	// Offsets 4 and 8 are the edges of the linked word, and the area to press has to reach from
	// one to the other.
	const [left, right] = [4, 8].map((offset) => slide.ownText.layout.caretAt({ paragraph: 0, offset })[0]);
	expect([x, link]).toEqual([left, 'https://a.example']);
	expect(Math.abs(x + width - right)).toBeLessThan(5);
	// What was written is read into a new document, so the link has to come from the file and not
	// from memory.
	const again = new SlidesDocument('presentation', 'test', document.write(), () => 1);
	expect(interactionsOf(again.slides[0])).toMatchObject([{ link }]);
	const pdf = await convert(document, 'test.pdf', 'pdf');
	expect(Buffer.from(pdf!.content).toString('latin1')).toContain('(https://a.example)');
});

test('an object leads to a slide that is chosen by its name, or to an address', () => {
	const document = new SlidesDocument('presentation', 'test', '# One\n---\n# Two\n', () => 1);
	const view = document.join({ send() {}, sendBinary() {} }, undefined);
	const { objects: page } = document.slides[0];
	// Each choice opens a new dialog, so it begins with what the object holds by then.
	const dialog = () => new ObjectLinkDialog({ view, page, objects: page.objects });
	const choose = (...events: Parameters<typeof event>[]) => {
		const opened = dialog();
		opened.open();
		for (const each of events) opened.onEvent(event(...each));
		opened.take({ ...event('ok', 'click'), type: 'responsebutton' });
		return page.objects[0].fields.link;
	};
	// Entry 0 is None, so slides count from 1. The link keeps the slide's id instead of the name
	// that was chosen.
	expect(choose(['slide', 'selected', '2;2. Two'])).toBe(`#${document.slides[1].id}`);
	expect(choose(['slide', 'selected', '0;None'], ['address', 'change', 'a.example'])).toBe(
		'https://a.example',
	);
	// A refused address keeps the link from before, while an empty one takes it away, which is
	// what the undo brings back.
	expect(choose(['address', 'change', 'javascript:1'])).toBe('https://a.example');
	expect(choose(['address', 'change', ''])).toBeUndefined();
	view.history.undo();
	expect(page.objects[0].fields.link).toBe('https://a.example');
});

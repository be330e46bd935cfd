/*
 * Takes stored text to Markdown and checks the result letter by letter, then takes Markdown back
 * through markdownToHtml and readHtml and compares it with the stored text it came from. The way
 * back shows that the escapes and tags that writeMarkdown adds are read as plain letters and looks
 * again.
 */
import { expect, test } from 'vitest';
import { readStored, writeStored } from '../files/stored';
import { readHtml } from './html';
import { markdownToHtml, writeMarkdown } from './markdown';

test('lists, tables and headings stand in Markdown as it writes them', () => {
	// The last item asks for level 1 but follows a paragraph outside any list, so its depth is
	// min(1, -1 + 1) = 0 and it isn't indented. The bold item follows one of depth 0, so it keeps
	// min(1, 0 + 1) = 1 and gets four blanks.
	const lines = [
		'## A * heading',
		'<p list=numbers>one',
		'<p list=bullets level=1><b>bold </b>- item',
		'<p list=numbers>two',
		'<p columns=2>a|b\t',
		'<p columns=2>\tc',
		'- no list',
		'<p list=bullets level=1>alone',
	];
	expect(writeMarkdown(readStored(lines.join('\n')))).toBe(
		[
			'## A \\* heading\n',
			'1. one',
			'    - **bold** - item',
			'1. two\n',
			'| a\\|b |  |',
			'| --- | --- |',
			'|  | c |\n',
			'\\- no list\n',
			'- alone',
		].join('\n'),
	);
});

test('notes are notes in Markdown too, and come back from there', () => {
	const small = (text: string) => `<font style="font-size: 10pt">${text}</font>`;
	const number = (number: number) => `<font class="note"><sup>${number}</sup></font>`;
	const own = (number: number) => `<font style="font-size: 10pt" class="note"><sup>${number}</sup></font>`;
	const stored = [
		`one${number(1)} and m<sup>2</sup>, [^2]${number(2)}${number(3)}`,
		`<p isNote=true>${own(1)}${small('first')}`,
		`<p isNote=true>${small('goes on')}`,
		`<p isNote=true>${own(2)}${small('<b>second</b>')}`,
		`<p isNote=true>${own(3)}${small('last')}`,
	].join('\n');
	const markdown = writeMarkdown(readStored(stored));
	expect(markdown).toBe(
		'one[^1] and m2, \\[^2\\][^2][^3]\n\n[^1]: first\n\n    goes on\n\n[^2]: **second**\n\n[^3]: last',
	);
	const back = writeStored(readHtml(markdownToHtml(markdown)));
	// Markdown is written without a sign for raised letters, so m2 gets them back by hand before
	// the comparison.
	expect(back.trimEnd().replace('m2', 'm<sup>2</sup>')).toBe(writeStored(readStored(stored)).trimEnd());
});

test('what comes back as it was has the same paragraphs, blanks and signs', () => {
	// Filled paragraphs stand at both ends because writeMarkdown drops empty ones there. The bold
	// colon touches a letter behind it, so that run takes tags instead of asterisks.
	const lines = [
		'## A heading',
		'',
		'',
		'  two  blanks\tand a tab',
		'<p list=bullets>one',
		'<p list=bullets>',
		'<p list=bullets level=1>> three',
		'',
		'<b>注意：</b>本文',
		'<b>https://example.org/a_b_c?a=1&amp;b=2</b> ~no~ <s>gone</s>',
	];
	const text = `${lines.join('\n')}\n`;
	const markdown = writeMarkdown(readStored(text));
	expect(writeStored(readHtml(markdownToHtml(markdown)))).toBe(text);
});

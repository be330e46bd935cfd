/*
 * Compares what writeMarkdown makes of stored text with the exact Markdown, and takes notes
 * through Markdown and HTML back to stored text. Blanks, escapes and line breaks all count.
 */
import { expect, test } from 'vitest';
import { readHtml } from './html';
import { markdownToHtml, writeMarkdown } from './markdown';
import { readStored, writeStored } from './stored';

test('lists, tables and headings stand in Markdown as it writes them', () => {
	const lines = [
		'## A * heading',
		'<p list=numbers>one',
		'<p list=bullets level=1><b>bold </b>- item',
		'<p list=numbers>two',
		'<p columns=2>a|b\t',
		'<p columns=2>\tc',
		'- no list',
	];
	// The blank after "bold" moves out of the signs, the bar in a cell is escaped, and only the
	// table's first row is followed by dashes.
	expect(writeMarkdown(readStored(lines.join('\n')))).toBe(
		[
			'## A \\* heading\n',
			'1. one',
			'    - **bold** - item',
			'1. two\n',
			'| a\\|b |  |',
			'| --- | --- |',
			'|  | c |\n',
			'\\- no list',
		].join('\n'),
	);
});

test('notes are notes in Markdown too, and come back from there', () => {
	const small = (text: string) => `<font style="font-size: 10pt">${text}</font>`;
	const stored = [
		'one<sup>1</sup> and m<sup>3</sup>, [^2]<sup>2</sup>',
		`${small('<sup>1</sup>')}${small(' first')}`,
		`${small('<sup>2</sup>')}${small(' ')}${small('<b>last</b>')}`,
	].join('\n');
	const markdown = writeMarkdown(readStored(stored));
	expect(markdown).toBe('one[^1] and m3, \\[^2\\][^2]\n\n[^1]: first\n\n[^2]: **last**');
	const back = writeStored(readHtml(markdownToHtml(markdown)));
	// The raised 3 belongs to no note and comes back as a plain one, so it is raised again before
	// comparing.
	expect(back.trimEnd().replace('m3', 'm<sup>3</sup>')).toBe(writeStored(readStored(stored)).trimEnd());
});

import { expect, test } from 'vitest';
import { writeMarkdown } from './markdown';
import { readStored } from './stored';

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

import { expect, test } from 'vitest';
import type { Primitive, TextRun } from '../../src/protocol/vectors/primitives';
import { readStored } from '../text/stored';
import { TextModel } from '../text/TextModel';
import { fontFileOf } from './fonts';
import { PageLayout } from './PageLayout';
import { drawnText } from './primitives';

function draw(stored: string, scale = 1) {
	return drawnText(new PageLayout(new TextModel(readStored(stored)).paragraphs), { left: 0, top: 0, scale });
}

function runsOf({ type, children = [], ...rest }: Primitive): TextRun[] {
	return type.endsWith('Portion') ? [{ type, ...rest }] : children.flatMap(runsOf);
}

const look = (stored: string) => runsOf(draw(stored)).map(({ text, fontId }) => [text, fontId]);

test('a run ends where another font file, a tab or a picture begins', () => {
	expect(look('Hi <b>there</b>, мой друг. Ćao')).toEqual([
		['Hi ', 'latin-400-normal'],
		['there', 'latin-700-normal'],
		[', ', 'latin-400-normal'],
		['мой друг', 'cyrillic-400-normal'],
		['. ', 'latin-400-normal'],
		['Ć', 'latin-ext-400-normal'],
		['ao', 'latin-400-normal'],
	]);
	expect(look('a\tb')).toEqual([
		['a', 'latin-400-normal'],
		['b', 'latin-400-normal'],
	]);
	expect(fontFileOf('latin-ext-400-normal')).toContain('tinos-latin-ext-400-normal.woff2');
});

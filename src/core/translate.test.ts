/*
 * Translates through the table on the global, which is read anew at each call, so a test just
 * assigns it first. Also maps language tags to table codes.
 */
import { afterEach, expect, test } from 'vitest';
import { tableCodeOf } from './tableCode';
import { _, _n } from './translate';

afterEach(() => {
	// A table left here would translate the texts of the next test.
	globalThis.LOCALIZATIONS = undefined;
});

test('texts that a table lacks stay English, and so do names that every object has', () => {
	globalThis.LOCALIZATIONS = { Error: 'Fehler' };
	// Only the table's own keys count; otherwise "constructor" would find the function inherited
	// from Object.
	expect(['Error', 'Error: ', 'constructor'].map(_)).toEqual(['Fehler', 'Error: ', 'constructor']);
	expect([0, 1, 2].map((count) => _n('%n row', '%n rows', count))).toEqual(['0 rows', '1 row', '2 rows']);
});

test('each count has the form that its language wants', () => {
	globalThis.LOCALIZATIONS = {
		'\0plural-forms':
			'nplurals=3; plural=(n%10==1 && n%100!=11 ? 0 : n%10>=2 && n%10<=4 && (n%100<10 || n%100>=20) ? 1 : 2);',
		'%n row\0%n rows': '%n строка\0%n строки\0%n строк',
	};
	const rows = [0, 1, 3, 11, 21].map((count) => _n('%n row', '%n rows', count));
	// 11 fails n%100!=11 and ends in less than 2, so it takes form 2; 21 takes form 0.
	expect(rows).toEqual(['0 строк', '1 строка', '3 строки', '11 строк', '21 строка']);
});

test.each([
	['de', 'de de-CH de_CH de-CH_x de_AT-x'],
	['pt-BR', 'pt-BR pt_BR'],
	['pt', 'pt pt-PT pt_PT pt-br'],
	['zh-CN', 'zh-CN zh_CN zh-Hans-CN zh_Hans_CN'],
	['zh-TW', 'zh-TW zh_TW zh-Hant-TW zh_Hant_TW'],
	// There is no such table.
	['zh', 'zh zh-Hans zh-HK zh-cn'],
	['en', 'en en-US en-gb'],
	['-de', '-de'],
	['_de', '_de'],
])('"%s" serves %s', (code, tags) => {
	for (const tag of tags.split(' ')) expect(tableCodeOf(tag), tag).toBe(code);
});

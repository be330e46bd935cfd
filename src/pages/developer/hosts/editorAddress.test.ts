import { expect, test } from 'vitest';
import { editorAddress } from './editorAddress';
import { filePattern, matchesMimeTypeFilter } from './pickers';
import { pathInStorage, relativePath, resolvePath, serverRoot } from './testStorage';

const O = 'http://host:1';

test.each([
	[
		'dist/debug.html?file_path=/a/b.odt&userid=2',
		`dist/vexa.html?WOPISrc=${O}/wopi/files/a%2Fb.odt&userid=2`,
	],
	[
		`dist/debug.html?WOPISrc=${encodeURIComponent(`${O}/wopi/files/a`)}&file_path=/x`,
		`dist/vexa.html?WOPISrc=${encodeURIComponent(`${O}/wopi/files/a`)}&file_path=%2Fx`,
	],
	['dist/debug.html?file_path=/a&wopiPort=9', 'dist/vexa.html?WOPISrc=http://host:9/wopi/files/a'],
	[
		'dist/debug.html?file_path=/a&interactivepreview=false',
		`dist/vexa-preview.html?WOPISrc=${O}/wopi/files/a&interactivepreview=false`,
	],
	[
		'dist/debug.html?file_path=/a&req=/browser/dist/debug.html',
		`dist/debug.html?req=/browser/dist/vexa.html&WOPISrc=${O}/wopi/files/a`,
	],
])('%s frames %s', (page, editor) => {
	expect(editorAddress(new URL(`${O}/browser/${page}`)).address).toBe(`${O}/browser/${editor}`);
});

test('a name reaches the server whole, whatever is in it', () => {
	const path = '/uploads/a b&c+d#50%?\\é.txt';
	const page = `${O}/debug.html?file_path=${encodeURIComponent(path)}`;
	const { address, fileName } = editorAddress(new URL(page));
	const [, source] = /WOPISrc=([^&]*)/.exec(address)!;
	// As the editor does, and then the server.
	expect(pathInStorage(new URL(decodeURIComponent(source)).pathname)).toBe(path);
	expect(fileName).toBe('a b&c+d#50%?\\é.txt');
});

test('documents are found from each other', () => {
	expect(relativePath('/dir/master.odm', '/dir/sub/ch1.odt')).toBe('sub/ch1.odt');
	expect(relativePath('/dir/master.odm', '/other/ch.odt')).toBe('../other/ch.odt');
	expect(resolvePath('/dir/master.odm', '../x.odt')).toBe('/x.odt');
	expect(resolvePath('/dir/master.odm', './sub//y.odt')).toBe('/dir/sub/y.odt');
	expect(serverRoot('/prefix/browser/abc/debug.html')).toBe('/prefix');
});

test('pickers offer what was asked for', () => {
	const accepted = (filters: unknown) =>
		['a.ODT', 'a.ott', 'a.docx', 'a.rtf', 'a.txt'].filter((name) => filePattern(filters).test(name));
	expect(accepted(['*.odt;*.ott', '*.docx'])).toEqual(['a.ODT', 'a.ott', 'a.docx']);
	expect(accepted(['*.*'])).toEqual(['a.ODT', 'a.ott', 'a.docx', 'a.rtf']);
	expect(matchesMimeTypeFilter('a.PPS', ['application/vnd.ms-powerpoint'])).toBe(true);
	expect(matchesMimeTypeFilter('a.odp', ['application/vnd.ms-powerpoint', 'constructor'])).toBe(false);
});

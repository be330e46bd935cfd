/*
 * Runs a real server and a client against it, to check how documents are saved, downloaded,
 * printed and given pictures. Requests go over the client's connection, while the files themselves
 * travel by `fetch`, under names that one side tells the other. Each test gets a new server with
 * the same short text. The helpers leave traces that later steps build on: `selectedHtml`, for
 * one, leaves everything selected.
 */
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCanvas } from '@napi-rs/canvas';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { stateChanged, vyxCommandResult } from '../../src/protocol/commands';
import {
	downloadAs,
	downloadReady,
	filePicker,
	filePickerResult,
	getChildId,
	insertFile,
	save,
} from '../../src/protocol/files';
import { getTextSelection, textInput, textSelectionContent, vyx } from '../../src/protocol/input';
import { error } from '../../src/protocol/session';
import { SheetDocument } from '../sheet/SheetDocument';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';
import { convert, type ExportOptions } from './formats';

const DOCUMENT = 'samples/welcome.txt';

let server: TestServer;
let client: TestClient;

beforeEach(async () => {
	server = await TestServer.start({ 'welcome.txt': '# Notes\nsome <b>bold</b> text\n' });
	client = await TestClient.open(server.address, DOCUMENT);
});

afterEach(() => server.end());

/**
 * The slash in the name is encoded too, so the document stays one part of the path.
 */
const addressOf = (action: string) => `${server.address}/vexa/${encodeURIComponent(DOCUMENT)}${action}`;

async function download(format: string): Promise<Response> {
	client.send(downloadAs.write({ filename: `Nötes.${format}`, format, id: 'export' }));
	// The file can be fetched only once its id has been announced.
	const { id, downloadid, filename } = await client.next(downloadReady);
	expect([id, filename]).toEqual(['export', `Nötes.${format}`]);
	return fetch(addressOf(`/download/${downloadid}`));
}

test('a "video" that is a page runs nothing at the address of the server', async () => {
	const { media } = server.documentAt('samples/deck.slides');
	const page = `data:text/html;base64,${btoa('<script>alert(1)</script>')}`;
	// `urlOf` keeps the type that the address claims, here a page, and gives a path that starts
	// with a slash. The header makes a browser run no scripts in it.
	const { headers } = await fetch(server.address + media!.urlOf(page));
	expect(headers.get('Content-Security-Policy')).toBe('sandbox');
});

test('saving stores the text at once, and says so to everybody in it', async () => {
	// Other states are reported by the same message, so the name has to be compared.
	const isModified = ({ commandName }: { commandName: string }) => commandName === '.vyx:ModifiedStatus';
	const other = await TestClient.open(server.address, DOCUMENT);
	client.input(textInput, { id: '0', text: 'My ' });
	expect(await other.next(stateChanged, isModified)).toMatchObject({ state: 'true' });
	client.send(save.write({ keepcelledit: false, skipunmodified: false }));
	expect(await client.next(vyxCommandResult)).toEqual({ commandName: '.vyx:Save', success: true });
	// The file is read as soon as the answer is there, so it must have been written before the
	// answer went out.
	expect(readFileSync(join(server.storage, 'welcome.txt'), 'utf8')).toMatch(/^# My Notes\n/);
	expect(await other.next(stateChanged, isModified)).toMatchObject({ state: 'false' });

	// A file where the folder should be.
	vi.spyOn(console, 'error').mockImplementation(() => {});
	rmSync(server.storage, { recursive: true });
	writeFileSync(server.storage, '');
	// Nothing has been changed since the last save, but this one is tried all the same, and its
	// failure is told.
	client.send(save.write({ keepcelledit: false, skipunmodified: false }));
	expect(await client.next(vyxCommandResult)).toMatchObject({ success: false });
	other.close();
});

test('the document can be had as a file in several formats', async () => {
	const pdf = await download('pdf');
	// The name is sent as percent-encoded UTF-8, in which `ö` is the two bytes C3 B6.
	expect(pdf.headers.get('Content-Disposition')).toBe(`attachment; filename*=UTF-8''N%C3%B6tes.pdf`);
	expect(await pdf.text()).toMatch(/^%PDF/);
	expect(await (await download('txt')).text()).toBe('Notes\nsome bold text');
	expect(await (await download('md')).text()).toBe('# Notes\n\nsome **bold** text');
	expect(await (await download('html')).text()).toContain('some <b>bold</b> text</p>');

	// This command brings no file name, so the name is made from that of the document.
	client.send(vyx.write({ command: '.vyx:ExportDirectToPDF' }));
	const { downloadid, filename } = await client.next(downloadReady);
	expect(filename).toBe('welcome.pdf');
	// With `attachment=0` the browser is to show the file instead of storing it.
	const shown = await fetch(addressOf(`/download/${downloadid}?attachment=0`));
	expect(shown.headers.get('Content-Disposition')).toMatch(/^inline/);

	// `download` can't be used here: an error comes in place of the id it waits for.
	client.send(downloadAs.write({ filename: 'a.doc', format: 'doc', id: 'export' }));
	expect(await client.next(error)).toMatchObject({ cmd: 'downloadas', kind: 'unsupported' });
	expect((await fetch(addressOf('/download/other'))).status).toBe(404);
});

test('a spreadsheet is printed whole, or the sheets that are asked for', async () => {
	// The path is relative, so the tests have to be started in the folder that holds `samples`.
	const numbers = new SheetDocument('numbers.csv', readFileSync('samples/numbers.csv', 'utf8'), () => 1);
	const countPages = async (options?: ExportOptions) => {
		const pdf = (await convert(numbers, 'print.pdf', 'pdf', options))!.content as Uint8Array;
		// In latin1 each byte is one character, so binary parts do no harm to the search. The `\b`
		// keeps `/Pages`, the node above the pages, from being counted.
		return Buffer.from(pdf)
			.toString('latin1')
			.match(/\/Type ?\/Page\b/g)?.length;
	};
	expect([await countPages(), await countPages({ SheetRange: { value: '2-2' } })]).toEqual([2, 1]);
	const edit = {};
	// Sheets count from 0 here and from 1 in the range, so 1 and `2-2` are the same sheet. One
	// cell far out makes its print grow from one page to ten.
	numbers.writeCells(edit, 1, [[{ column: 30, row: 70 }, 'far']]);
	expect(await countPages({ SheetRange: { value: '2-2' } })).toBe(10);
});

const picture = Buffer.from(createCanvas(30, 20).toBuffer('image/png'));

function upload(fields: Record<string, string | Blob>, headers = {}): Promise<Response> {
	const form = new FormData();
	for (const [name, value] of Object.entries(fields)) form.append(name, value);
	// `fetch` sets the content type of a form itself, with the boundary between its parts; the
	// headers given here come on top.
	return fetch(addressOf('/insertfile'), { method: 'POST', body: form, headers });
}

async function selectedHtml(): Promise<string> {
	client.send(vyx.write({ command: '.vyx:SelectAll' }));
	client.send(getTextSelection.write({ mimetype: 'text/html' }));
	return (await client.next(textSelectionContent))['text/html'];
}

test('an uploaded picture goes in when the client says so, also one that the server had asked for', async () => {
	const address = `<img src="data:image/png;base64,${picture.toString('base64')}">`;
	const answer = await upload({ file: new File([picture], '../../a.png') });
	// The client asks for the picture by the name in the answer, not by the name of the file.
	const name = await answer.text();
	client.send(insertFile.write({ name, type: 'graphic' }));
	expect(await client.next(vyxCommandResult)).toMatchObject({ success: true });
	// Nobody has moved the caret, so the picture lands before the first word.
	expect(await selectedHtml()).toContain(`${address}Notes`);

	client.send(vyx.write({ command: '.vyx:InsertGraphic' }));
	const { id } = await client.next(filePicker);
	client.send(filePickerResult.write({ id, name }));
	// Everything was still selected from the look before, so the picture replaces the whole text.
	// The same upload serves a second time.
	expect(await selectedHtml()).toBe(`<span style="white-space: pre-wrap">${address}</span>`);

	// A name that no upload was answered with is refused, even if it is the path of a file. The
	// condition passes over answers that tell of success.
	client.send(insertFile.write({ name: '/etc/passwd', type: 'graphic' }));
	expect(await client.next(vyxCommandResult, ({ success }) => !success)).toBeDefined();
});

test('a picture goes where its person was when they chose it, though they have written on', async () => {
	const name = await (await upload({ file: new File([picture], 'a.png') })).text();
	const type = (text: string) => client.send(textInput.write({ id: '0', text }));
	type('before ');
	// This marks the place for the picture. `behind ` is written after it, yet the picture goes in
	// before that, and `it` still follows at the caret.
	client.send(getChildId);
	type('behind ');
	client.send(insertFile.write({ name, type: 'graphic' }));
	type('it');
	expect(await selectedHtml()).toMatch(/before <img[^>]*>behind itNotes/);
});

test('only pictures from pages and addresses of this server are taken', async () => {
	vi.spyOn(console, 'error').mockImplementation(() => {});
	const { content, downloadid } = await offerHtml();
	expect(content).toContain('Notes');
	// An address of this server gets past the check of addresses, but what lies there is a page,
	// so the answer is 415 and not 403.
	const own = addressOf(`/download/${downloadid}`);
	const cases: [fields: Record<string, string | Blob>, headers: object, status: number][] = [
		[{ file: new Blob([picture]) }, { Origin: server.address }, 200],
		[{ file: new Blob([picture]) }, { Origin: 'https://elsewhere.example' }, 403],
		[{ file: new Blob(['no picture']) }, {}, 415],
		[{ url: own, filename: 'a.html' }, {}, 415],
		[{ url: own.replace('localhost', '127.0.0.1'), filename: 'a' }, {}, 403],
		[{ url: 'file:///etc/passwd', filename: 'a' }, {}, 403],
		[{ file: 'no file' }, {}, 400],
	];
	for (const [fields, headers, status] of cases) {
		// The fields and headers go along as the message, to tell which case failed.
		expect((await upload(fields, headers)).status, JSON.stringify([fields, headers])).toBe(status);
	}
});

async function offerHtml() {
	client.send(downloadAs.write({ filename: 'a.html', format: 'html', id: 'export' }));
	const { downloadid } = await client.next(downloadReady);
	return { downloadid, content: await (await fetch(addressOf(`/download/${downloadid}`))).text() };
}

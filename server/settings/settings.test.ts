/*
 * Runs the stores for settings, personal files, word lists and extensions against real folders on
 * disk. Each test makes its own folder, so nothing carries over between them, while the steps
 * inside a test build on each other. Results are checked both through the objects and in the files
 * that they leave behind.
 */
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { strToU8, zipSync } from 'fflate';
import { expect, test } from 'vitest';
import { errorsIn } from '../text/spelling';
import { unpack } from './extensionFiles';
import { wordsOf } from './personal';
import { UserFiles } from './UserFiles';
import { UserSettings } from './UserSettings';
import { ViewRecords } from './ViewRecords';

const makeFolder = () => mkdtempSync(join(tmpdir(), 'vexa-settings-'));

test('a key stays on the server, and with the address that it came with', () => {
	const folder = makeFolder();
	const records = new ViewRecords(folder);
	const [url, other] = ['https://one.example', 'https://two.example'];
	records.update('Ada', { aiProviderURL: url, aiProviderAPIKey: 'secret' });
	expect(records.of('Ada')).toMatchObject({ aiProviderAPIKey: '', aiProviderAPIKeyStored: true });
	expect(readFileSync(join(folder, 'view.json'), 'utf8')).not.toContain('secret');

	// As the page sends it back.
	records.update('Ada', { ...records.of('Ada'), aiRequestTimeout: '60' });
	// A second instance on the same folder has only the disk to go by, so this shows that the key
	// was stored. The record sent back held an empty key, which with an unchanged address leaves
	// the stored one in place.
	expect(new ViewRecords(folder).secretOf('Ada', 'aiProviderAPIKey')).toBe('secret');
	// The key is again sent back empty, but now beside another address, so the stored one is
	// dropped rather than used there.
	records.update('Ada', { ...records.of('Ada'), aiProviderURL: other });
	expect(records.secretOf('Ada', 'aiProviderAPIKey')).toBeUndefined();
	expect(records.secretOf('Ben', 'aiProviderAPIKey')).toBeUndefined();
});

test('files have any name, and none leads elsewhere', () => {
	const files = new UserFiles(makeFolder());
	const uri = files.write('Ada', 'wordbook', '../../ä & b.dic', Buffer.from('word'));
	expect(files.list('Ada').wordbook).toEqual([{ uri, stamp: expect.any(String) }]);
	expect(files.read('Ada', uri)?.toString()).toBe('word');
	expect(files.list('Ben').wordbook).toEqual([]);
	// Ada's file still exists here, so these fail for their form: two climb with "..", one names
	// another kind of file, and one has no file name.
	for (const bad of ['wordbook/../../settings.json', 'wordbook/..', 'other/x', 'wordbook']) {
		expect(files.read('Ada', bad)).toBeUndefined();
	}
	expect(files.remove('Ada', uri)).toBe(true);
	expect(files.read('Ada', uri)).toBeUndefined();
});

test("words of one's own are right, or wrong", () => {
	const settings = new UserSettings(join(makeFolder(), 'settings.json'));
	settings.files.write('Ada', 'wordbook', 'mine.dic', Buffer.from('Recieve\n'));
	// The first line turns the list round: the words after it count as wrong.
	settings.files.write('Ada', 'wordbook', 'never.dic', Buffer.from('exceptions\nutilize\n'));
	const text = 'We recieve and utilize teh news';
	const found = (user: string) =>
		errorsIn(text, wordsOf(user, settings)).map(({ start, end }) => text.slice(start, end));
	// "Recieve" in the list also covers "recieve" in the text, and "utilize" is an error for Ada
	// alone.
	expect(found('Ada')).toEqual(['utilize', 'teh']);
	expect(found('Ben')).toEqual(['recieve', 'teh']);
});

test('an archive unpacks only where it belongs, and only so much', () => {
	const folder = makeFolder();
	const manifest = { 'manifest.json': strToU8('{}') };
	expect(unpack('notes.zip', zipSync({ ...manifest, 'a/b.js': strToU8('1') }), folder)).toBe('notes');
	expect(readFileSync(join(folder, 'notes/a/b.js'), 'utf8')).toBe('1');
	expect(readFileSync(join(folder, 'index.json'), 'utf8')).toBe('["notes"]');
	// A file where others need a folder: the extension that there is stays.
	const clash = { ...manifest, a: strToU8('1'), 'a/b.js': strToU8('2') };
	// The new b.js would hold "2", so reading "1" afterwards proves that the earlier one survived.
	expect(() => unpack('notes.zip', zipSync(clash), folder)).toThrow();
	expect(readFileSync(join(folder, 'notes/a/b.js'), 'utf8')).toBe('1');
	const refused: [name: string, archive: Uint8Array][] = [
		['../x.zip', zipSync(manifest)],
		['x.zip', zipSync({ ...manifest, '../../x': strToU8('1') })],
		['x.zip', zipSync({ ...manifest, '/x': strToU8('1') })],
		['x.zip', zipSync({ ...manifest, 'big.txt': new Uint8Array(21_000_000) })],
		['x.zip', withEmptySizes(zipSync({ ...manifest, 'big.txt': new Uint8Array(21_000_000) }, { level: 0 }))],
		['x.zip', zipSync({ 'other.json': strToU8('{}') })],
		['x.zip', zipSync({ 'manifest.json': strToU8('{name') })],
		['x.zip', strToU8('no archive')],
	];
	for (const [name, archive] of refused) expect(() => unpack(name, archive, folder)).toThrow();
	// Checked after all the refusals, so that none of them has added a name to the index.
	expect(readFileSync(join(folder, 'index.json'), 'utf8')).toBe('["notes"]');
});

/** As an archive that tells of less than there is in it. What isn't packed takes up its place all the same. */
function withEmptySizes(archive: Uint8Array): Uint8Array {
	const bytes = Buffer.from(archive);
	const entry = Buffer.from('PK\x01\x02', 'latin1');
	// Each entry of a ZIP's central directory starts with this signature and has its unpacked
	// size, four bytes, at offset 24.
	for (let at = bytes.indexOf(entry); at >= 0; at = bytes.indexOf(entry, at + 1))
		bytes.writeUInt32LE(0, at + 24);
	return bytes;
}

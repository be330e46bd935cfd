import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { UserFiles } from './UserFiles';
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
	expect(new ViewRecords(folder).secretOf('Ada', 'aiProviderAPIKey')).toBe('secret');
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
	for (const bad of ['wordbook/../../settings.json', 'wordbook/..', 'other/x', 'wordbook']) {
		expect(files.read('Ada', bad)).toBeUndefined();
	}
	expect(files.remove('Ada', uri)).toBe(true);
	expect(files.read('Ada', uri)).toBeUndefined();
});

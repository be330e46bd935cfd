/*
 * Tries uploads from end to end against a running server, which is started before each test and
 * ended after it. Files go in through an HTTP form and are looked for in the JSON list. Then a
 * client connects and loads an address, and the title it is told, or an error, shows whether the
 * document could be opened. The helpers read the shared `server`, so they work only while a test
 * runs.
 */
import { readdirSync } from 'node:fs';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { error, load, wopiProps } from '../../src/protocol/session';
import type { DocumentList } from '../../src/protocol/storage';
import { TestClient } from '../TestClient';
import { TestServer } from '../TestServer';

let server: TestServer;

beforeEach(async () => {
	server = await TestServer.start();
});

afterEach(() => server.end());

async function upload(name: string, content: string | Uint8Array = 'Hello'): Promise<number> {
	const body = new FormData();
	body.append('file', new File([content as BlobPart], name));
	return (await fetch(`${server.address}/wopi/documents`, { method: 'POST', body })).status;
}

const list = async (): Promise<DocumentList> => (await fetch(`${server.address}/wopi/documents`)).json();

async function titleOf(url: string): Promise<string | undefined> {
	const client = await TestClient.connect(server.address);
	client.send(load.write({ url }));
	const { line } = await client.nextRaw(wopiProps.prefix, error.prefix);
	return line.startsWith(error.prefix) ? undefined : wopiProps.read(line).BaseFileName;
}

const ODD = 'a b#50%?.txt';

test('an upload has any name, and is found by its path and by its address', async () => {
	for (const name of [ODD, ODD, 'letter.odt']) expect(await upload(name)).toBe(200);
	const { samples, uploaded } = await list();
	expect(samples).toContainEqual(expect.objectContaining({ path: '/samples/welcome.txt' }));
	// The second upload under the same name got a number before its ending, and the list keeps the
	// order of uploading.
	const paths = [ODD, 'a b#50%? 2.txt', 'letter.odt'].map((name) => `/uploads/${name}`);
	expect(uploaded.map(({ path }) => path)).toEqual(paths);
	expect(uploaded[0]).toMatchObject({ name: ODD, size: 5, lastModifiedTime: expect.stringMatching(/Z$/) });

	expect(await titleOf(paths[0])).toBe(ODD);
	// Encoding keeps "#", "%" and "?" part of the name. Bare, they would begin a fragment, an
	// escape or a query.
	expect(await titleOf(`${server.address}/wopi/files/uploads%2F${encodeURIComponent(ODD)}`)).toBe(ODD);
	expect(await titleOf('/uploads/pennar-edit.fodt')).toBe('welcome.txt');
	// The title must now come from the disk, as nothing in memory has outlived the restart.
	await server.restart();
	expect(await titleOf(paths[0])).toBe(ODD);
});

test('what leads elsewhere, or is too large is refused', async () => {
	const before = readdirSync(server.storage);
	// It comes first: while it is put together, the server may close a connection that is idle.
	expect(await upload('x.txt', new Uint8Array(20_000_001))).toBe(413);
	expect(await upload('../x.txt')).toBe(400);
	expect(await upload('..')).toBe(400);
	const other = { headers: { Origin: 'https://other.example' } };
	expect((await fetch(`${server.address}/wopi/documents`, other)).status).toBe(403);
	// Refused uploads must leave no file behind, not even a part of one.
	expect(readdirSync(server.storage)).toEqual(before);
	for (const path of [
		'/uploads/settings.json',
		'/uploads/../package.json',
		'/wopi/files/..%2Fpackage.json',
	]) {
		expect(await titleOf(path)).toBeUndefined();
	}
});

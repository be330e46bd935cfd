/** Extensions that people have uploaded: archives, unpacked beside the other files of their owners. */

import { existsSync, mkdirSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join, posix } from 'node:path';
import { strFromU8, unzipSync } from 'fflate';
import { isExtensionId } from '../../src/protocol/extensions';

const LARGEST = 20_000_000;
const MOST_FILES = 1000;

/** Told to who has uploaded it. */
export class BadArchive extends Error {}

/** Gives the id of the extension, which is the name of its file. */
export function unpack(name: string, archive: Uint8Array, folder: string): string {
	const id = name.replace(/\.zip$/i, '');
	if (!isExtensionId(id))
		throw new BadArchive('The name of the file may have letters, digits, "-" and "_" only.');
	const files = readArchive(archive);
	if (!files['manifest.json']) throw new BadArchive('There is no manifest.json in the archive.');
	if (!isRecord(files['manifest.json'])) throw new BadArchive('The manifest.json in the archive is no JSON.');
	const [target, fresh] = [join(folder, id), join(folder, `${id}.new`)];
	try {
		writeFiles(files, fresh);
		// The one that there was goes only now.
		rmSync(target, { recursive: true, force: true });
		renameSync(fresh, target);
	} finally {
		rmSync(fresh, { recursive: true, force: true });
	}
	writeIndex(folder);
	return id;
}

function writeFiles(files: Record<string, Uint8Array>, folder: string): void {
	for (const [path, content] of Object.entries(files)) {
		if (path.endsWith('/')) continue;
		const file = join(folder, path);
		mkdirSync(dirname(file), { recursive: true, mode: 0o700 });
		writeFileSync(file, content, { mode: 0o600 });
	}
}

function isRecord(content: Uint8Array): boolean {
	try {
		return JSON.parse(strFromU8(content)) instanceof Object;
	} catch {
		return false;
	}
}

/** Sizes are told before anything is unpacked, and hold: no more is ever written out. */
function readArchive(archive: Uint8Array): Record<string, Uint8Array> {
	let size = 0;
	let count = 0;
	try {
		return unzipSync(archive, {
			filter({ name, size: packed, originalSize }) {
				const isWithin = posix.normalize(name) === name && !/^([/\\]|\.\.|[a-z]:)|\\|\0/i.test(name);
				if (!isWithin) throw new BadArchive(`The archive would unpack elsewhere: ${name}`);
				// What isn't packed comes out as long as it is, whatever it says of itself.
				size += Math.max(packed, originalSize);
				if (size > LARGEST || ++count > MOST_FILES) throw new BadArchive('The archive is too large.');
				return true;
			},
		});
	} catch (error) {
		throw error instanceof BadArchive ? error : new BadArchive('The file is not an archive.');
	}
}

export function removeExtension(id: string, folder: string): void {
	if (!isExtensionId(id)) return;
	rmSync(join(folder, id), { recursive: true, force: true });
	if (existsSync(folder)) writeIndex(folder);
}

const idsIn = (folder: string): string[] =>
	readdirSync(folder, { withFileTypes: true }).flatMap((entry) => (entry.isDirectory() ? [entry.name] : []));

/** As in every folder of extensions, a file says which there are. */
function writeIndex(folder: string): void {
	writeFileSync(join(folder, 'index.json'), JSON.stringify(idsIn(folder)));
}

export const hasExtensions = (folder: string): boolean => existsSync(folder) && idsIn(folder).length > 0;

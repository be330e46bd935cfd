/** What a document was like whenever somebody saved it. */

import { existsSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { StoredVersion } from '../../src/protocol/versionHistory';
import { usualVersions } from '../../src/protocol/versionSettings';
import { log } from '../log';
import { writeWhole } from '../writeWhole';

interface Version extends Required<StoredVersion> {
	/** As the document is stored. */
	content: string;
}

export class Versions {
	/** `opened` is what the document was before it was saved for the first time. */
	constructor(
		private readonly file: string,
		private opened?: Omit<Version, 'id'>,
	) {}

	/** The newest first. They are only in the file, from which they may be deleted together with those of others. */
	private get list(): readonly Version[] {
		return readVersions(this.file);
	}

	keep(content: string, author: string, wishes = usualVersions): void {
		const { isKept, most, minutes, megabytes, megabytesOfAll } = wishes;
		if (!isKept || content.length > megabytes * 1e6) return;
		const { list, opened } = this;
		const before = list.length || !opened ? list : [{ ...opened, id: '1' }];
		const latest = before.at(0);
		if (latest?.content === content) return;
		// The first one is what the document was before: nothing else has that.
		if (list.length && Date.now() - Date.parse(list[0].dateTime) < minutes * 60_000) return;
		const version = {
			id: String(Number(latest?.id ?? 0) + 1),
			dateTime: new Date().toISOString(),
			author,
			content,
		};
		writeVersions(this.file, [version, ...before].slice(0, most));
		leaveVersions(dirname(this.file), megabytesOfAll * 1e6);
	}

	/** What the document was before must not come back either, when all versions have been deleted. */
	forgetOpened(): void {
		this.opened = undefined;
	}

	find(id: string): Version | undefined {
		return this.list.find((version) => version.id === id);
	}

	describe(): StoredVersion[] {
		return this.list.map(({ id, dateTime, author }) => ({ id, dateTime, author }));
	}
}

const writeVersions = (file: string, versions: readonly Version[]): void =>
	writeWhole(file, JSON.stringify(versions));

function readVersions(file: string): Version[] {
	try {
		return JSON.parse(readFileSync(file, 'utf8'));
	} catch (error) {
		const isNew = (error as NodeJS.ErrnoException).code === 'ENOENT';
		if (!isNew) log(`Starting without earlier versions: ${(error as Error).message}`);
		return [];
	}
}

const filesIn = (folder: string): string[] =>
	existsSync(folder)
		? readdirSync(folder)
				.filter((name) => name.endsWith('.versions'))
				.map((name) => join(folder, name))
		: [];

/** Of all documents, in bytes. */
export const sizeOfVersions = (folder: string): number =>
	filesIn(folder).reduce((sum, file) => sum + statSync(file).size, 0);

/** Deletes the oldest ones, of whichever document, until no more than so many bytes are left. */
export function leaveVersions(folder: string, most: number): void {
	let left = sizeOfVersions(folder);
	if (left <= most) return;
	const files = filesIn(folder).map((file) => ({ file, versions: readVersions(file) }));
	const all = files.flatMap(({ versions }) => versions);
	const gone = new Set<Version>();
	for (const version of all.sort((a, b) => Date.parse(a.dateTime) - Date.parse(b.dateTime))) {
		if (left <= most) break;
		left -= Buffer.byteLength(JSON.stringify(version)) + 1;
		gone.add(version);
	}
	for (const { file, versions } of files) {
		const kept = versions.filter((version) => !gone.has(version));
		if (!kept.length) rmSync(file);
		else if (kept.length < versions.length) writeVersions(file, kept);
	}
}

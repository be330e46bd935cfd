/** What a document was like whenever somebody saved it. */

import { readFileSync } from 'node:fs';
import type { StoredVersion } from '../../src/protocol/versionHistory';
import { usualVersions } from '../../src/protocol/versionSettings';
import { log } from '../log';
import { writeWhole } from '../writeWhole';

interface Version extends Required<StoredVersion> {
	/** As the document is stored. */
	content: string;
}

export class Versions {
	/** The newest first. */
	private list: readonly Version[];

	/** `opened` is what the document was before it was saved for the first time. */
	constructor(
		private readonly file: string,
		private readonly opened: Omit<Version, 'id'>,
	) {
		this.list = readStored(file);
	}

	keep(content: string, author: string, wishes = usualVersions): void {
		const { isKept, most, minutes, megabytes } = wishes;
		if (!isKept || content.length > megabytes * 1e6) return;
		const before = this.list.length ? this.list : [{ ...this.opened, id: '1' }];
		if (before[0].content === content) return;
		// The first one is what the document was before: nothing else has that.
		const age = Date.now() - Date.parse(before[0].dateTime);
		if (this.list.length && age < minutes * 60_000) return;
		const version = {
			id: String(Number(before[0].id) + 1),
			dateTime: new Date().toISOString(),
			author,
			content,
		};
		this.list = [version, ...before].slice(0, most);
		writeWhole(this.file, JSON.stringify(this.list));
	}

	find(id: string): Version | undefined {
		return this.list.find((version) => version.id === id);
	}

	describe(): StoredVersion[] {
		return this.list.map(({ id, dateTime, author }) => ({ id, dateTime, author }));
	}
}

function readStored(file: string): Version[] {
	try {
		return JSON.parse(readFileSync(file, 'utf8'));
	} catch (error) {
		const isNew = (error as NodeJS.ErrnoException).code === 'ENOENT';
		if (!isNew) log(`Starting without earlier versions: ${(error as Error).message}`);
		return [];
	}
}

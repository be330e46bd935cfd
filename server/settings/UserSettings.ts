/** The preferences of the users, as their clients send them. They outlast the server, as changed texts do. */

import { readFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { type BrowserSettings, readBrowserSettings } from '../../src/protocol/settings';
import { log } from '../log';
import { writeWhole } from '../writeWhole';
import { hasExtensions } from './extensionFiles';
import { UserFiles } from './UserFiles';
import { ViewRecords } from './ViewRecords';

export class UserSettings {
	readonly view: ViewRecords;
	readonly files: UserFiles;
	private readonly byUser: Map<string, BrowserSettings>;

	constructor(private readonly file: string) {
		this.byUser = readStored(file);
		const folder = join(dirname(file), 'settings');
		this.view = new ViewRecords(folder);
		this.files = new UserFiles(folder);
	}

	/** Where their extensions lie unpacked. */
	extensionsOf(user: string): string {
		return join(this.files.folderOf(user), 'extensions');
	}

	/** Under which pages ask for them. Nothing without any. */
	presetOf(user: string): string | undefined {
		const folder = this.extensionsOf(user);
		return hasExtensions(folder) ? `user-${basename(dirname(folder))}` : undefined;
	}

	extensionsOfPreset(preset: string): string | undefined {
		const [, name] = /^user-([0-9a-f]{16})$/.exec(preset) ?? [];
		return name && join(this.files.folder, name, 'extensions');
	}

	of(user: string): BrowserSettings {
		return this.byUser.get(user) ?? {};
	}

	update(user: string, changes: BrowserSettings): void {
		this.byUser.set(user, { ...this.of(user), ...changes });
		try {
			writeWhole(this.file, JSON.stringify([...this.byUser]));
		} catch (error) {
			// They hold as long as the server runs, and the next change stores them all.
			log(`Couldn't store the settings of "${user}": ${(error as Error).message}`);
		}
	}
}

function readStored(file: string): Map<string, BrowserSettings> {
	try {
		const entries: [string, BrowserSettings][] = JSON.parse(readFileSync(file, 'utf8'));
		return new Map(entries.map(([user, settings]) => [user, readBrowserSettings(JSON.stringify(settings))]));
	} catch (error) {
		const isNew = (error as NodeJS.ErrnoException).code === 'ENOENT';
		if (!isNew) log(`Starting without the stored settings: ${(error as Error).message}`);
		return new Map();
	}
}

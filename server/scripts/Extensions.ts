/** The extensions that an administrator has listed, as far as this server runs them itself. */

import { readFile } from 'node:fs/promises';
import { join, resolve, sep } from 'node:path';
import type { Script } from './sandbox/Sandbox';

export class Extensions {
	/** Where they are; the first that lists one has it. */
	private readonly folders: readonly string[];

	constructor(folders: readonly string[]) {
		this.folders = folders;
	}

	static in(client: string, preset?: string): Extensions {
		const folders = preset ? [`preset/${preset}/extensions`, 'extensions'] : ['extensions'];
		return new Extensions(folders.map((folder) => join(client, folder)));
	}

	/** With those that somebody has added for themselves. */
	withThoseOf(folder: string): Extensions {
		return new Extensions([folder, ...this.folders]);
	}

	/** The files in which an extension has its functions for the server: `list` in `file` names them. */
	async scriptsOf(id: string, file: string, list: string): Promise<Script[]> {
		const folder = await this.folderOf(id);
		const names = (await readJson(join(folder, file)))?.[list];
		if (!Array.isArray(names)) throw new Error(`The extension "${id}" has no scripts`);
		return Promise.all(names.map((name) => readScript(folder, String(name))));
	}

	private async folderOf(id: string): Promise<string> {
		for (const folder of this.folders) {
			const ids = await readJson(join(folder, 'index.json')).catch(() => undefined);
			if (Array.isArray(ids) && ids.includes(id)) return join(folder, id);
		}
		throw new Error(`There is no extension "${id}"`);
	}
}

/** Only from its own folder. */
async function readScript(folder: string, name: string): Promise<Script> {
	const path = resolve(folder, name);
	if (!path.startsWith(folder + sep)) throw new Error(`Not a file of the extension: ${name}`);
	return { name, code: await readFile(path, 'utf8') };
}

async function readJson(path: string) {
	return JSON.parse(await readFile(path, 'utf8'));
}

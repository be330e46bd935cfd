/** Files of users that come along to every document: autotexts, words, themes and so on, a folder for each kind. */

import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

export const fileGroups = [
	'autotext',
	'wordbook',
	'xcu',
	'theme',
	'securitypolicy',
	'extension',
	'cloudproviders',
] as const;
export type FileGroup = (typeof fileGroups)[number];

export class UserFiles {
	constructor(readonly folder: string) {}

	/** A `stamp` changes with the file. */
	list(user: string): Partial<Record<FileGroup, { uri: string; stamp: string }[]>> {
		const groups = fileGroups.map((group) => {
			const folder = join(this.folderOf(user), group);
			const names = existsSync(folder) ? readdirSync(folder) : [];
			const files = names.map((name) => ({
				uri: `${group}/${name}`,
				stamp: String(Math.round(statSync(join(folder, name)).mtimeMs)),
			}));
			return [group, files];
		});
		return Object.fromEntries(groups);
	}

	read(user: string, uri: string): Buffer | undefined {
		const file = this.pathOf(user, uri);
		return file && existsSync(file) ? readFileSync(file) : undefined;
	}

	/** Under its own name, also one that no folder could have. Gives its `uri`. */
	write(user: string, group: FileGroup, name: string, content: Uint8Array): string {
		const uri = `${group}/${encodeURIComponent(name.split(/[/\\]/).at(-1)!).replaceAll('.', '%2E')}`;
		const file = this.pathOf(user, uri);
		if (!file) throw new Error('Not the name of a file');
		mkdirSync(join(this.folderOf(user), group), { recursive: true, mode: 0o700 });
		writeFileSync(file, content, { mode: 0o600 });
		return uri;
	}

	remove(user: string, uri: string): boolean {
		const file = this.pathOf(user, uri);
		if (!file || !existsSync(file)) return false;
		rmSync(file);
		return true;
	}

	/** Nothing for what leads elsewhere. */
	private pathOf(user: string, uri: string): string | undefined {
		const [group, name, ...rest] = uri.split('/');
		const isOwn = (fileGroups as readonly string[]).includes(group) && /^[\w%!'()*~-]+$/.test(name ?? '');
		return isOwn && !rest.length ? join(this.folderOf(user), group, name) : undefined;
	}

	folderOf(user: string): string {
		return join(this.folder, createHash('sha256').update(user).digest('hex').slice(0, 16));
	}
}

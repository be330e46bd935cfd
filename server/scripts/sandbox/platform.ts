/** What foreign scripts find where they run, beside the language: the scripts of this folder. */

import { readFile } from 'node:fs/promises';
import type { Script } from './Sandbox';

export function readPlatform(...names: string[]): Promise<Script[]> {
	return Promise.all(
		names.map(async (name) => ({ name, code: await readFile(new URL(name, import.meta.url), 'utf8') })),
	);
}

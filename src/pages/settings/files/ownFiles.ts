/** Files that the settings themselves write, beside those that people upload. */

import type { SettingsServer } from '../SettingsServer';
import type { SharedSettingsPage } from '../SharedSettingsPage';
import { nameOf } from './fileSection';

/** Has no members when nothing was written yet, or what can't be read. */
export async function readOwnFile<Content extends object>(
	{ files, server }: SharedSettingsPage,
	name: string,
): Promise<Partial<Content>> {
	const file = files.xcu?.find((file) => nameOf(file) === name);
	const text = file ? await (await server.read(file.uri)).text() : '';
	try {
		return JSON.parse(text) ?? {};
	} catch {
		return {};
	}
}

export async function writeOwnFile(server: SettingsServer, name: string, content: object): Promise<void> {
	const file = new File([JSON.stringify(content)], name, { type: 'application/json' });
	await server.ask('uploadSettings', { group: 'xcu', file });
}

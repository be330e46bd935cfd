/** What the settings page asks of the server. Whose settings are meant stands in the address that the page has from here. */

import type { IncomingMessage, ServerResponse } from 'node:http';
import { readBrowserSettings } from '../../src/protocol/settings';
import { fetchModels } from '../assistant/models';
import { log } from '../log';
import { isOwnPage } from '../ownPage';
import { readFormData } from '../readFormData';
import { BadArchive, removeExtension, unpack } from './extensionFiles';
import { userOf } from './settingsPage';
import { type FileGroup, fileGroups } from './UserFiles';
import type { UserSettings } from './UserSettings';

/**
 * Without a status it is 200, and without content the body is empty.
 */
interface Answer {
	status?: number;
	content?: string | Uint8Array;
}

/**
 * May throw as well: `serveSettings` turns that into the error's own status, or 400.
 */
type Operation = (form: FormData, settings: UserSettings, user: string) => Answer | Promise<Answer>;

const json = (value: unknown): Answer => ({ content: JSON.stringify(value) });
/**
 * A missing field counts as empty text, not as "null".
 */
const textIn = (form: FormData, name: string) => String(form.get(name) ?? '');

/** By the last part of their addresses. */
const operations: Record<string, Operation> = {
	'fetch-settings-config': (_form, settings, user) => json(settings.files.list(user)),

	'fetch-settings-file': (form, settings, user) => {
		const uri = textIn(form, 'uri');
		// `browser` and `view` have no slash, so they can't be mistaken for the `group/name` of a
		// file.
		if (uri === 'browser') return json(settings.of(user));
		if (uri === 'view') return json(settings.view.of(user));
		const content = settings.files.read(user, uri);
		// An empty file is still a Buffer, and so is found.
		return content ? { content } : { status: 404 };
	},

	'upload-settings': async (form, settings, user) => {
		const browserSettings = form.get('browser_settings');
		if (typeof browserSettings === 'string') settings.update(user, readBrowserSettings(browserSettings));
		const [group, file] = [textIn(form, 'group') as FileGroup, form.get('file')];
		if (file instanceof File) {
			// The type of `group` is merely claimed by the cast above; this check makes it true.
			if (!fileGroups.includes(group)) return { status: 400 };
			const content = new Uint8Array(await file.arrayBuffer());
			try {
				// Before the file is stored, so that a refused archive isn't listed among the
				// user's files.
				if (group === 'extension') unpack(file.name, content, settings.extensionsOf(user));
			} catch (error) {
				if (error instanceof BadArchive) return { status: 415, content: error.message };
				throw error;
			}
			settings.files.write(user, group, file.name, content);
		}
		return { status: 204 };
	},

	'delete-settings-config': (form, settings, user) => {
		const uri = textIn(form, 'uri');
		const isRemoved = settings.files.remove(user, uri);
		// Names are stored encoded: `extension/notes%2Ezip` becomes `notes.zip`, and its folder is
		// `notes`. `remove` needs the uri as it came.
		const [group, name] = decodeURIComponent(uri).split('/');
		if (isRemoved && group === 'extension') {
			removeExtension(name.replace(/\.zip$/i, ''), settings.extensionsOf(user));
		}
		return { status: isRemoved ? 204 : 404 };
	},

	'fetch-models': (form, settings, user) => {
		const [url, kind] = [textIn(form, 'url'), textIn(form, 'kind')];
		const [name, address] =
			kind === 'image'
				? (['aiImageProviderAPIKey', 'aiImageProviderURL'] as const)
				: (['aiProviderAPIKey', 'aiProviderURL'] as const);
		// A stored key goes nowhere but where it belongs.
		const isOwn = settings.view.of(user)[address] === url;
		// A key typed into the form comes first, then the stored one if the address is unchanged,
		// else an empty text.
		return fetchModels(url, textIn(form, 'key') || (isOwn && settings.view.secretOf(user, name)) || '');
	},
};

/** The function says whether the request was one for it. */
export function serveSettings(folder: string, settings: UserSettings) {
	return (request: IncomingMessage, response: ServerResponse): boolean => {
		const { pathname } = new URL(request.url ?? '/', 'http://localhost');
		// With the folder `/settings`, `/settings/fetch-models` gives `fetch-models`. Other paths
		// give an empty name, which is no operation.
		const name = pathname.startsWith(`${folder}/`) ? pathname.slice(folder.length + 1) : '';
		// Own names only, as `constructor` would otherwise be found on every object.
		if (request.method !== 'POST' || !Object.hasOwn(operations, name)) return false;
		const answer = async (): Promise<Answer> => {
			// Comes before the body is read, so other pages can't make the server take in a form.
			if (!isOwnPage(request)) return { status: 403 };
			const form = await readFormData(request);
			return operations[name](form, settings, userOf(textIn(form, 'wopi_setting_base_url')));
		};
		// Failures become an answer before the one place that writes, so the response is ended
		// once either way.
		answer()
			.catch((error): Answer => {
				log(`Request failed: ${error.message}`);
				return { status: error.status ?? 400 };
			})
			.then(({ status = 200, content }) => response.writeHead(status).end(content));
		// Said at once, while the answer is still being made: the caller must leave the response
		// alone from here.
		return true;
	};
}

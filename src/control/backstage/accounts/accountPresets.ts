/**
 * The files that servers give to their accounts, and that the desktop app keeps: templates, and lists of services. They come
 * into the app when somebody opens a document of such a server (`src/initialization/shell/accountPresets.ts`).
 */

import { app } from '../../../core/app';
import { isObject } from '../../../protocol/cloudProviders';
import type { Template } from '../templates/templateCard';
import { isTemplate } from '../templates/templateLibrary';
import { replaceProviderFiles } from './cloudKinds';
import { getRegisteredCloudProviders } from './storedAccounts';

type AccountTemplate = Pick<Template, 'id' | 'name' | 'type' | 'path' | 'preview'>;

export interface AccountTemplates {
	/** Its id. */
	account: string;
	templates: readonly AccountTemplate[];
}

let templates: readonly AccountTemplates[] = [];

export const accountTemplates = (): readonly AccountTemplates[] => templates;

/** Whether the app has any. */
export async function readAccountPresets(): Promise<boolean> {
	if (!window.bridge?.readAccountPresets) return false;
	const [files, stored] = await Promise.all(['cloudproviders', 'template'].map(readGroup));
	const accounts = getRegisteredCloudProviders().map(({ id }) => id);
	replaceProviderFiles(files, accounts);
	templates = stored.flatMap((entry) => {
		if (!isObject(entry) || typeof entry.account !== 'string' || !Array.isArray(entry.templates)) return [];
		return [{ account: entry.account, templates: entry.templates.filter(isAccountTemplate) }];
	});
	return files.length + stored.length > 0;
}

async function readGroup(group: string): Promise<unknown[]> {
	const answer = await new Promise<string>((done) => window.bridge!.readAccountPresets!(group, done));
	try {
		const list: unknown = JSON.parse(answer || '[]');
		if (Array.isArray(list)) return list;
	} catch {
		// Said below.
	}
	app.console.warn(`Account presets: what the app has of the group ${group} is no list`);
	return [];
}

const isAccountTemplate = (value: unknown): value is AccountTemplate =>
	isObject(value) && isTemplate({ ...value, basename: '', searchText: '' });

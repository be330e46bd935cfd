/** Extensions bring translations of what they show in our menus and in the ribbon. */

import type { ExtensionManifest } from '../../protocol/extensions';
import { fetchObject } from './files';
import { uiLanguage } from './pageLanguage';

/** From the English text to its translation. */
export type Catalogue = Record<string, string>;

/** By the folders of the extensions. Each is asked for once. */
const catalogCache = new Map<string, Promise<Catalogue | undefined>>();

const loaded = new Map<string, Catalogue>();

/** Of an extension that has been found. */
export const loadedCatalogue = (folder: string): Catalogue | undefined => loaded.get(folder);

/** The most specific first; English needs none. */
export function catalogCandidates(language: string): string[] {
	const whole = language.replaceAll('-', '_');
	const [first, ...rest] = whole.split('_');
	if (first === 'en') return [];
	return rest.length ? [whole, first] : [whole];
}

export function loadExtensionCatalog(folder: string): Promise<Catalogue | undefined> {
	const known = catalogCache.get(folder);
	if (known) return known;
	const found = Promise.all(
		catalogCandidates(uiLanguage()).map((name) => fetchObject<Catalogue>(`${folder}l10n/${name}.json`)),
	).then((catalogues) => {
		const catalogue = catalogues.find((catalogue) => catalogue);
		if (catalogue) loaded.set(folder, catalogue);
		return catalogue;
	});
	catalogCache.set(folder, found);
	return found;
}

/** Puts the translations in the place of the English texts. */
export async function localizeManifest(manifest: ExtensionManifest, folder: string): Promise<void> {
	const catalogue = await loadExtensionCatalog(folder);
	if (!catalogue) return;
	const translate = <Name extends string>(texts: { [key in Name]?: string }, name: Name) => {
		const text = texts[name];
		const translation = text !== undefined && Object.hasOwn(catalogue, text) && catalogue[text];
		if (translation && typeof translation === 'string') texts[name] = translation;
	};
	translate(manifest, 'name');
	const { commands = [], notebookbar = [] } = manifest.contributes ?? {};
	for (const command of commands) translate(command, 'title');
	for (const tab of notebookbar) {
		translate(tab, 'tab');
		for (const group of tab.groups ?? []) {
			translate(group, 'label');
			for (const item of group.items ?? []) if (item.type === 'menu') translate(item, 'title');
		}
	}
}

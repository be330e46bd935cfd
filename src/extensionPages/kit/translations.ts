/** The page in the user's language: from the catalogue that the editor gives it, or from the extension's own files. */

import { englishForm, type PluralRule, readPluralRule } from '../../core/pluralRule';
import { type Catalogue, given } from './given';

const parameters = new URLSearchParams(location.search);
export const lang = parameters.get('lang') || 'en-US';
export const dir = parameters.get('dir') === 'rtl' ? 'rtl' : 'ltr';

let catalogue: Catalogue | undefined;
/** Read with the first counted text. */
let rule: PluralRule | undefined;

/** Names that every object has are no texts, nor is all that somebody may write into such a file. */
function entryOf(key: string): string {
	const entry: unknown = catalogue && Object.hasOwn(catalogue, key) && catalogue[key];
	return typeof entry === 'string' ? entry : '';
}

export const translate = (text: string): string => entryOf(text) || text;

export function translateCount(one: string, many: string, count: number): string {
	const forms = entryOf(`${one}\0${many}`).split('\0');
	rule ??= readPluralRule(entryOf('\0plural-forms')) ?? englishForm;
	return forms[Math.min(rule(count), forms.length - 1)] || (count === 1 ? one : many);
}

const marks: [attribute: string, put: (element: Element, text: string) => void][] = [
	['data-l10n', (element, text) => element.replaceChildren(text)],
	['data-l10n-title', (element, text) => element.setAttribute('title', text)],
	['data-l10n-placeholder', (element, text) => element.setAttribute('placeholder', text)],
	['data-l10n-aria-label', (element, text) => element.setAttribute('aria-label', text)],
];

/** The marked elements below it, and itself. */
export function applyL10n(root: Document | Element = document): void {
	for (const [attribute, put] of marks) {
		const marked = [...root.querySelectorAll(`[${attribute}]`)];
		if (root instanceof Element && root.hasAttribute(attribute)) marked.push(root);
		for (const element of marked) put(element, translate(element.getAttribute(attribute)!));
	}
}

/** Whether there is any translation. */
export async function loadTranslations(): Promise<boolean> {
	document.documentElement.lang = lang;
	document.documentElement.dir = dir;
	// In its sandbox the page can't fetch any.
	catalogue = (given.lang === lang && given.catalogue) || (await fetchCatalogue());
	if (document.readyState === 'loading') {
		await new Promise((resolve) => document.addEventListener('DOMContentLoaded', resolve, { once: true }));
	}
	if (catalogue) applyL10n();
	return catalogue !== undefined;
}

async function fetchCatalogue(): Promise<Catalogue | undefined> {
	const tag = lang.replaceAll('-', '_');
	const [language, ...rest] = tag.split('_');
	if (language === 'en' || window.origin === 'null') return undefined;
	const { origin, pathname } = location;
	const folder = /^.*\/extensions\/[^/]+\//.exec(pathname)?.[0] ?? pathname.replace(/[^/]*$/, '');
	for (const name of rest.length ? [tag, language] : [tag]) {
		const answer = await fetch(`${origin}${folder}l10n/${name}.json`).catch(() => undefined);
		const found = answer?.ok ? await answer.json().catch(() => undefined) : undefined;
		if (found && typeof found === 'object') return found;
	}
	return undefined;
}

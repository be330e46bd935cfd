/** The help, as it is for this person: in their language, for the document that is open, and with the keys that hold here. */

import { loadPart } from '../../app/loadPart';
import { app } from '../../core/app';
import { tableCodeOf } from '../../core/tableCode';
import { ShortcutsUtil } from '../ShortcutsUtil';

export type HelpContent = 'online-help-content' | 'keyboard-shortcuts-content';

type HelpTable = Readonly<Record<string, string>>;

declare global {
	interface Window {
		/** By the markup of the help's texts. */
		LOCALIZATIONS_HELP?: HelpTable;
	}
}

const finished = import.meta.glob<HelpTable>('../../../l10n/help/*.json', { import: 'default' });
/** Half a language is shown only to those who write it. */
const begun = import.meta.env.VITE_BEGUN_LANGUAGES
	? import.meta.glob<HelpTable>('../../../l10n/begun/help/*.json', { import: 'default' })
	: {};

/** What is one text for translators. */
const TEXTS = 'h1, h2, h3, h4, p, li, td.function, a.scroll-button, kbd';

let page: Promise<string> | undefined;

export async function makeHelp(id: HelpContent): Promise<HTMLElement> {
	page ??= loadPart(fetchPage);
	page.catch(() => {
		page = undefined;
	});
	const file = `help/${tableCodeOf(String.locale ?? '')}.json`;
	const loadTable = finished[`../../../l10n/${file}`] ?? begun[`../../../l10n/begun/${file}`];
	const [markup, table] = await Promise.all([
		page,
		window.LOCALIZATIONS_HELP ?? (loadTable && loadPart(loadTable)),
		// The engine's shortcuts come with them.
		app.definitions.dialogWidgets(),
	]);
	const content = new DOMParser().parseFromString(markup, 'text/html').getElementById(id)!;
	if (table) translate(content, table);
	keepForDocument(content);
	fillInKeys(content);
	for (const name of content.querySelectorAll('.productname')) name.textContent = window.brandProductName;
	ShortcutsUtil.groupKeys(content);
	return content;
}

async function fetchPage(): Promise<string> {
	const answer = await fetch(app.QFUtil.getURL('help/vexa-help.html'));
	if (!answer.ok) throw new Error(`There is no help: HTTP ${answer.status}`);
	return answer.text();
}

/** From the outside in: a text may hold keys that have translations of their own. */
function translate(content: HTMLElement, table: HelpTable): void {
	const done = new Set<Element>();
	for (const element of content.querySelectorAll(TEXTS)) {
		const text = element.innerHTML.trim();
		if (!Object.hasOwn(table, text) || (element.parentElement && done.has(element.parentElement))) continue;
		element.innerHTML = table[text];
		done.add(element);
	}
}

function keepForDocument(content: HTMLElement): void {
	const type = app.map.getDocType() ?? 'text';
	for (const element of content.querySelectorAll('.hide')) {
		if (element.classList.contains(type)) element.classList.remove('hide');
		else element.remove();
	}
	// Phones, and who prefers the classic menus, have no ribbon.
	if (app.map.uiManager.getCurrentMode() === 'notebookbar') return;
	for (const element of content.querySelectorAll('.with-ribbon')) element.remove();
}

/** What has no key here isn't listed. */
function fillInKeys(content: HTMLElement): void {
	for (const key of content.querySelectorAll('kbd')) {
		key.textContent = app.util.replaceCtrlAltInMac(ShortcutsUtil.localizeModifiers(key.textContent));
	}
	for (const row of content.querySelectorAll<HTMLElement>('[data-vyx]')) {
		const shortcut = ShortcutsUtil.getShortcutText(row.dataset.vyx!);
		if (shortcut) row.querySelector('.shortcut')!.append(ShortcutsUtil.createKeyCap(shortcut));
		else row.remove();
	}
}

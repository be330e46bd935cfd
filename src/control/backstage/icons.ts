/** The icons of the backstage. They are drawn into the page, so that they have the colour of the text beside them. */

import { iconAddresses } from '../../app/icons/iconAddresses';
import { iconMarkup } from '../../app/icons/iconFile';
import { QFUtil } from '../../app/QFUtil';

/** Markup by name. */
export const BackstageSVGIcons: Record<string, string> = {};

const names = [
	...['lc_back.svg', 'lc_home.svg', 'lc_newdocument.svg', 'lc_open.svg', 'lc_about.svg', 'lc_downloadas.svg'],
	...['lc_save.svg', 'lc_saveas.svg', 'lc_print.svg', 'lc_closedocument.svg', 'lc_openoutside.svg'],
	...[
		'lc_editdoc.svg',
		'lc_searchdialog.svg',
		'lc_insertmobile.svg',
		'lc_deletepage.svg',
		'lc_renamedocument.svg',
	],
	...['lc_star.svg', 'lc_starred.svg'],
];

/** Before anything is drawn. The start screen has loaded neither the icons nor what cleans markup. */
export async function loadIcons(): Promise<void> {
	await Promise.all([iconAddresses.loadIcons(), QFUtil.loadSanitizer()]);
	for (const name of names) BackstageSVGIcons[name] ??= iconMarkup(name) ?? '';
}

/** By their markup. Hundreds of templates have the same star. */
const drawings = new Map<string, Element | null>();

export function inlineIcon(name: string): Element | undefined {
	if (!Object.hasOwn(BackstageSVGIcons, name)) return undefined;
	const markup = BackstageSVGIcons[name];
	if (!drawings.has(markup)) {
		const template = document.createElement('template');
		template.innerHTML = QFUtil.sanitize(markup, 'svg');
		drawings.set(markup, template.content.firstElementChild);
	}
	return drawings.get(markup)?.cloneNode(true) as Element | undefined;
}

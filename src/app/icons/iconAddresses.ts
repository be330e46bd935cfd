/** Where the client's own files lie, and which file of an icon fits the theme and the language. */

import { drawnIcon, loadIconFile } from './iconFile';
import { iconNames } from './iconNames';

/** Icons that are the same in both themes, and lie with the light ones. */
const commonItems = new Set([
	'serverauditok',
	'serverauditerror',
	'compact_customanimation',
	'slideshow-exit',
	'slideshow-slideNext',
	'slideshow-slidePrevious',
]);

const onlydarkModeItems = new Set(['invertbackground']);

/** Icons that show a letter have a folder for each language in which it is another one; without "lc_" and ".svg". */
const localizedIcons = new Map(
	Object.entries({
		ar: 'chapternumberingdialog linenumberingdialog',
		da: 'bold italic',
		de: 'bold italic numberformatdecdecimals numberformatdecimal numberformatincdecimals numberformatthousands',
		es: 'bold italic underline underlinedouble',
		fr: 'bold',
		hu: 'italic underline underlinedouble',
		it: 'italic',
		km: 'bold italic underline underlinedouble',
		ko:
			'bold charfontname color datasort editstyle fontdialog grow italic overline shadowed shrink sortascending ' +
			'sortdescending strikeout stylenewbyexample styleupdatebyexample text underline underlinedouble verticaltext',
		nl: 'bold underline underlinedouble',
		pl: 'underline underlinedouble',
		ru: 'bold underline underlinedouble',
		sl: 'bold italic',
		tr: 'italic',
	}).map(([language, names]) => [language, new Set(names.split(' ').map((name) => `lc_${name}.svg`))]),
);

/** Languages whose letters are those of another one. */
const localeIconAlias = new Map([['da', 'de']]);

/** One transparent pixel: it never fails to load and shows nothing. */
export const noPicture =
	'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAQAAAC1HAwCAAAAC0lEQVR42mNkYAAAAAYAAjCB0C8AAAAASUVORK5CYII=';

export const iconAddresses = {
	/** Fetches all icons at once. Bars that wait for it show whole. */
	loadIcons: (): Promise<void> => loadIconFile(iconAddresses.getURL('images/icons.json')),

	/** The address of one of the client's served files, such as "images/lc_bold.svg". */
	getURL(path: string): string {
		if (!path) return '';
		const relative = path.replace(/^\//, '');
		const { images, base } = window.druvRemotePage ?? {};
		if (images && Object.hasOwn(images, relative)) return images[relative];
		const drawn = drawnIcon(relative);
		if (drawn) return drawn;
		if (base) return new URL(relative, new URL(base, location.href)).href;
		// The client's files lie beside the page when there is no server.
		if (window.host === '' && window.serviceRoot === '') return relative;
		return window.makeHttpUrl(`/browser/${window.versionPath}/${relative}`);
	},

	/** The address of an icon file for the theme and the language of now. */
	getImageURL(imgName: string): string {
		const plain = iconAddresses.getURL(`images/${imgName}`);
		if (iconAddresses.isCommonForAllMode(imgName)) return plain;
		const variant = localFolder(imgName);
		if (window.prefs.getBoolean('darkTheme')) {
			return iconAddresses.getURL(`images/dark/${variant}${imgName}`);
		}
		if (variant) return iconAddresses.getURL(`images/${variant}${imgName}`);
		return iconAddresses.isDarkModeItem(imgName) ? noPicture : plain;
	},

	isDarkModeItem(name: string): boolean {
		return onlydarkModeItems.has(iconNames.stripName(name));
	},

	isCommonForAllMode(name: string): boolean {
		return commonItems.has(iconNames.stripName(name));
	},

	/** "pt" for "pt-BR". */
	getUILanguageCode(): string {
		return (String.locale ?? '').split(/[-_]/, 1)[0].toLowerCase();
	},
};

/** "de/" for an icon that shows another letter there. */
function localFolder(name: string): string {
	const language = iconAddresses.getUILanguageCode();
	if (!localizedIcons.get(language)?.has(name)) return '';
	const folder = `${localeIconAlias.get(language) ?? language}/`;
	// Our own drawings have the letters of some languages; a server may have files with all.
	const isDrawn = drawnIcon(`images/${name}`) !== undefined;
	return isDrawn && !drawnIcon(`images/${folder}${name}`) ? '' : folder;
}

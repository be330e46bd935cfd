/** Shows the client's own icons, and shows them anew when the theme changes. */

import { app } from '../../core/app';
import type { DocumentView } from '../../map/DocumentView';
import { cssURL, forcedColorIcons } from './forcedColors';
import { iconAddresses } from './iconAddresses';
import { forgetPicture, imageFallbacks, unhide } from './imageFallbacks';

interface ThemedIcon {
	readonly element: WeakRef<HTMLElement>;
	name: string;
	imageIsLayoutCritical: boolean;
}

/** The icons that follow the theme of one document view. */
interface IconSet {
	readonly icons: Set<ThemedIcon>;
	readonly byElement: WeakMap<HTMLElement, ThemedIcon>;
	themeChanges: number;
}

const wholeAddresses = new Map<string, string>();

const themedIconSets = new WeakMap<DocumentView, IconSet>();

/** Takes the icons of elements that are gone out of their set. */
const themedIconCleanup = new FinalizationRegistry<() => void>((removeIcon) => removeIcon());

/** How many icons that nobody sees are changed in one go. */
const hiddenIconBatchSize = 20;

export const themedIcons = {
	/** Shows the icon, such as "lc_bold.svg", and keeps it in the theme of the view. */
	setImage(element: HTMLElement, name: string, map: DocumentView, imageIsLayoutCritical = false): void {
		if (isImage(element)) forgetPicture(element);
		themedIcons.showIcon(element, name, imageIsLayoutCritical);

		const { icons, byElement } = iconSetOf(map);
		const known = byElement.get(element);
		if (known) {
			Object.assign(known, { name, imageIsLayoutCritical });
			return;
		}
		const icon = { element: new WeakRef(element), name, imageIsLayoutCritical };
		icons.add(icon);
		byElement.set(element, icon);
		themedIconCleanup.register(element, () => icons.delete(icon));
	},

	/** Shows the icon once, for the theme of now. */
	showIcon(element: HTMLElement, name: string, imageIsLayoutCritical = false): void {
		const url = iconAddresses.getImageURL(name);
		if (!isImage(element)) {
			element.style.backgroundImage = cssURL(url);
			return;
		}
		unhide(element);
		element.src = url;
		// The style sheet, which lies elsewhere, needs the whole address. Browsers take a while to tell it.
		const address = wholeAddresses.get(url) ?? element.src;
		wholeAddresses.set(url, address);
		forcedColorIcons.publishIconURL(element, address);
		imageFallbacks.checkIfImageExists(element, imageIsLayoutCritical);
	},

	/** The theme has changed: what is in sight follows at once, the rest in small portions. */
	refreshThemedIcons(iconSet: IconSet): void {
		const change = ++iconSet.themeChanges;
		const visible: ThemedIcon[] = [];
		const hidden: ThemedIcon[] = [];
		// All are looked at before any changes: a look in between would have the browser compute styles again.
		for (const icon of iconSet.icons) {
			const element = icon.element.deref();
			if (element) (element.checkVisibility() ? visible : hidden).push(icon);
			else iconSet.icons.delete(icon);
		}
		visible.forEach(showAgain);

		const showNextHidden = () => {
			if (iconSet.themeChanges !== change) return;
			hidden.splice(0, hiddenIconBatchSize).forEach(showAgain);
			if (hidden.length) app.timerRegistry.setTimeout('hidden icons', showNextHidden);
		};
		if (hidden.length) app.timerRegistry.setTimeout('hidden icons', showNextHidden);
	},
};

/** The element's icon no longer follows the theme. */
export function forgetThemedIcon(element: HTMLElement, map: DocumentView): void {
	const { icons, byElement } = iconSetOf(map);
	const icon = byElement.get(element);
	if (!icon) return;
	icons.delete(icon);
	byElement.delete(element);
}

function iconSetOf(map: DocumentView): IconSet {
	let iconSet = themedIconSets.get(map);
	if (!iconSet) {
		const created: IconSet = { icons: new Set(), byElement: new WeakMap(), themeChanges: 0 };
		themedIconSets.set(map, created);
		map.on('themechanged', () => themedIcons.refreshThemedIcons(created));
		iconSet = created;
	}
	return iconSet;
}

function showAgain({ element, name, imageIsLayoutCritical }: ThemedIcon): void {
	const shown = element.deref();
	if (shown) themedIcons.showIcon(shown, name, imageIsLayoutCritical);
}

/** Also of another window, where `instanceof` fails. */
function isImage(element: HTMLElement): element is HTMLImageElement {
	return element.localName === 'img';
}

/**
 * Icons in the browser's forced colours. An icon's file is published to the style sheet as a mask, through which
 * it paints the icon in a colour of the system.
 */

import { isSvgAddress } from './iconFile';

const forcedColors = matchMedia('(forced-colors: active)');
let followingForcedColors = false;

const PUBLISHED_URL = '--icon-url';

export const forcedColorIcons = {
	publishIconURL(element: HTMLElement, url: string): void {
		const isWhole = isSvgAddress(url);
		if (!isWhole && !url.endsWith('.svg')) return;
		const light = forcedColorIcons.lightIconURL(url);
		forcedColorIcons.setIconMaskURL(element, light);
		element.classList.add('icon-maskable');
		forcedColorIcons.followForcedColors();
		// What came in one file has the same lines in both themes.
		if (!forcedColors.matches || isWhole) return;

		// Not every icon has a dark file, and a mask that doesn't load would hide the icon.
		const published = element.style.getPropertyValue(PUBLISHED_URL);
		const dark = new Image();
		dark.addEventListener('load', () => {
			if (element.style.getPropertyValue(PUBLISHED_URL) === published) {
				forcedColorIcons.setIconMaskURL(element, dark.src);
			}
		});
		dark.src = forcedColorIcons.darkIconURL(light);
	},

	lightIconURL: (url: string): string => url.replace(/(^|\/)images\/dark\//, '$1images/'),

	darkIconURL: (lightURL: string): string => lightURL.replace(/(^|\/)images\//, '$1images/dark/'),

	setIconMaskURL(element: HTMLElement, url: string): void {
		element.style.setProperty(PUBLISHED_URL, cssURL(url));
	},

	/** Publishes all icons anew whenever forced colours are switched on. */
	followForcedColors(): void {
		if (followingForcedColors) return;
		followingForcedColors = true;
		forcedColors.addEventListener('change', forcedColorIcons.onForcedColorsChange);
	},

	onForcedColorsChange({ matches }: { matches: boolean }): void {
		if (!matches) return;
		for (const image of document.querySelectorAll<HTMLImageElement>('img.icon-maskable')) {
			forcedColorIcons.publishIconURL(image, image.src);
		}
	},
};

/** The address as a style property takes it, whatever characters it has. */
export function cssURL(url: string): string {
	return `url(${JSON.stringify(url)})`;
}

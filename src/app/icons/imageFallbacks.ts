/**
 * What an image shows instead of a picture that doesn't load, so that nobody sees a broken one: the light icon,
 * then what the engine has for it (a bitmap that came with the dialog, or an icon of the engine's theme, which is
 * asked for by its path), and at last nothing.
 */

import { app } from '../../core/app';
import { console } from '../../core/console';
import type { DocumentView } from '../../map/DocumentView';
import { commandValuesRequest } from '../../protocol/input';
import { type ThemeIcon, themeIcon } from '../../protocol/themeIcon';
import { iconAddresses, noPicture } from './iconAddresses';
import { svgAddress } from './iconFile';

/** The images whose errors are handled, each with whether it must keep its place when there is nothing to show. */
const imagesWithFallback = new WeakMap<HTMLImageElement, boolean>();

/** What the engine has for an image: a bitmap, or an icon of its theme under the path `source`. */
const engineBitmapFallbacks = new WeakMap<HTMLImageElement, { bitmap?: string; source: string }>();

/** The addresses of users' pictures, which a plain user icon replaces. */
const avatars = new WeakMap<HTMLImageElement, string>();

/** Images that were hidden for want of a picture, with their `display` from before. */
const hiddenImages = new WeakMap<HTMLImageElement, string>();

interface RequestedIcon {
	/** Data address, once it has come. */
	url?: string;
	failed?: boolean;
	waiting: Set<HTMLImageElement>;
}

/** The engine's theme icons by path, for as long as the page lives. */
const themeIcons = new Map<string, RequestedIcon>();
const themeIconWanted = new WeakMap<HTMLImageElement, string>();
/** The view on which the answers are heard. */
let themeIconMap: DocumentView | undefined;

export const imageFallbacks = {
	/** Handles the image's load errors. The latest call says whether the image keeps its place. */
	checkIfImageExists(image: HTMLImageElement, imageIsLayoutCritical = false): void {
		if (!imagesWithFallback.has(image)) image.addEventListener('error', onLoadError);
		imagesWithFallback.set(image, imageIsLayoutCritical);
	},

	/** What the image shows when its own icon fails: the bitmap, else the theme icon under the path `source`. */
	setEngineBitmapFallback(image: HTMLImageElement, bitmap?: string, source = ''): void {
		if (!bitmap && !imageFallbacks.isThemeIconPath(source)) return;
		engineBitmapFallbacks.set(image, { bitmap, source });
		if (!imagesWithFallback.has(image)) imageFallbacks.checkIfImageExists(image);
	},

	/** Shows a bitmap of the engine where we have no icon for `source`. */
	showEngineBitmap(image: HTMLImageElement, bitmap: string, source: string): void {
		imageFallbacks.reportEngineBitmap(source);
		showPicture(image, bitmap);
	},

	reportEngineBitmap(source: string): void {
		console.warn(`engine bitmap used for ${source || 'an unnamed icon'}`);
	},

	reportEngineIcon(source: string): void {
		console.warn(`engine icon used for ${source}`);
	},

	/** Whether the text is a path of the engine's icon theme, and not an icon name or an address. */
	isThemeIconPath(source: string): boolean {
		return source.includes('/') && !source.startsWith('data:') && !source.includes(':/');
	},

	/** Shows an icon of the engine's theme. The engine is asked once for each path. */
	showThemeIcon(image: HTMLImageElement, iconPath: string): void {
		imageFallbacks.reportEngineIcon(iconPath);
		if (!imagesWithFallback.has(image)) imageFallbacks.checkIfImageExists(image);
		themeIconWanted.set(image, iconPath);
		const icon = themeIcons.get(iconPath);
		if (icon?.url) showPicture(image, icon.url);
		else if (icon?.failed) fail(image);
		else if (icon) icon.waiting.add(image);
		else if (imageFallbacks.listenToThemeIcons()) {
			themeIcons.set(iconPath, { waiting: new Set([image]) });
			requestThemeIcon(iconPath);
		} else fail(image);
	},

	/** False as long as there is no document view that could bring an answer. */
	listenToThemeIcons(): boolean {
		const { map } = app;
		if (!map) return false;
		if (themeIconMap === map) return true;
		themeIconMap = map;
		map.on('commandvalues', ({ commandName, commandValues }) => {
			if (commandName === themeIcon.commandName) imageFallbacks.onThemeIcon(commandValues as ThemeIcon);
		});
		map.on('statusindicator', ({ statusType }) => {
			if (statusType !== 'reconnected') return;
			// What the lost connection still owed won't come.
			for (const [path, { waiting }] of themeIcons) if (waiting.size) requestThemeIcon(path);
		});
		return true;
	},

	onThemeIcon(values?: Partial<ThemeIcon>): void {
		const { path, svg, image: png } = values ?? {};
		const icon = path && themeIcons.get(path);
		if (!icon) return;
		if (svg) icon.url = svgAddress(svg);
		else if (png?.startsWith('data:image/png;base64,')) icon.url = png;
		else icon.failed = true;

		const waiting = [...icon.waiting];
		icon.waiting.clear();
		for (const image of waiting) {
			if (themeIconWanted.get(image) !== path) {
				console.debug(`engine icon ${path} came for an image that shows another one now`);
			} else if (icon.url) showPicture(image, icon.url);
			else fail(image);
		}
	},

	/** The picture of a user, or a plain user icon. */
	setUserImage(image: HTMLImageElement, map: DocumentView, viewId: number): void {
		const avatar = map._viewInfo.get(viewId)?.userextrainfo?.avatar;
		forgetPicture(image);
		if (avatar) avatars.set(image, avatar);
		showPicture(image, avatar || iconAddresses.getImageURL('user.svg'));
		imageFallbacks.checkIfImageExists(image, true);
	},
};

/** Nothing that was meant for the image's former picture reaches the next one. */
export function forgetPicture(image: HTMLImageElement): void {
	themeIconWanted.delete(image);
	engineBitmapFallbacks.delete(image);
	avatars.delete(image);
}

/** Shows a picture that isn't an icon of ours, and so is no mask for forced colours. */
export function showPicture(image: HTMLImageElement, url: string): void {
	image.classList.remove('icon-maskable');
	unhide(image);
	image.src = url;
}

/** Undoes the hiding by an earlier failure. */
export function unhide(image: HTMLImageElement): void {
	const display = hiddenImages.get(image);
	if (display === undefined) return;
	image.style.display = display;
	hiddenImages.delete(image);
}

function onLoadError({ currentTarget }: Event): void {
	const image = currentTarget as HTMLImageElement;
	const shown = image.getAttribute('src') ?? '';
	if (shown && shown === avatars.get(image)) {
		image.src = iconAddresses.getImageURL('user.svg');
		return;
	}
	// Not every server has the letters of every language.
	const withoutLanguage = image.src.replace(/(\/images\/(?:dark\/)?)[a-z]{2}\//, '$1');
	if (withoutLanguage !== image.src) {
		image.src = withoutLanguage;
		return;
	}
	const next = image.src.includes('/images/branding/dark/')
		? image.src.replace('/images/branding/dark/', '/images/dark/')
		: image.src.replace('/images/dark/', '/images/').replace('/images/branding/', '/images/');
	if (next !== image.src) {
		image.src = next;
		return;
	}

	const { bitmap, source = '' } = engineBitmapFallbacks.get(image) ?? {};
	if (bitmap && shown !== bitmap) imageFallbacks.showEngineBitmap(image, bitmap, source);
	else if (!bitmap && canShowThemeIcon(source, shown)) {
		unhide(image);
		imageFallbacks.showThemeIcon(image, source);
	} else if (imagesWithFallback.get(image)) image.src = noPicture;
	else if (!hiddenImages.has(image)) {
		hiddenImages.set(image, image.style.display);
		image.style.display = 'none';
	}
}

function canShowThemeIcon(path: string, shown: string): boolean {
	// Without a view to bring the icon, asking fails at once and would end here again.
	if (!imageFallbacks.isThemeIconPath(path) || !imageFallbacks.listenToThemeIcons()) return false;
	const icon = themeIcons.get(path);
	return !icon?.failed && (!icon?.url || icon.url !== shown);
}

function requestThemeIcon(path: string): void {
	app.socket.sendMessage(commandValuesRequest.write({ command: themeIcon.write(path) }));
}

/** As if the image's picture hadn't loaded. */
function fail(image: HTMLImageElement): void {
	image.dispatchEvent(new Event('error'));
}

/** What an entry of an icon view shows: its picture, or its name until the engine has drawn one. */

import { ownPicture } from '../../app/icons/ownPictures';
import { QFUtil } from '../../app/QFUtil';
import type { IconViewEntry } from '../../protocol/dialogs/iconViews';
import { picturesOf } from '../jsdialog/builder/entryPictures';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';

/** Where the client's icons are, which follow the theme. */
const OWN_ICONS = 'images/';

/** The picture that an entry's element is about to show, while the browser decodes it. */
const pending = new WeakMap<HTMLElement, HTMLImageElement>();

export function createEntryPicture(
	entry: IconViewEntry,
	classes: string,
	hasTitle: boolean,
	{ map }: JSDialogBuilder,
): HTMLImageElement {
	const picture = document.createElement('img');
	picture.alt = hasTitle ? '' : (entry.text ?? entry.tooltip ?? '');
	QFUtil.preventDrag(picture);
	describe(picture, entry, classes);
	const { command, iconpath, icon, image } = entry;
	if (command) QFUtil.showEngineImage(picture, { icon: QFUtil.getIconNameOfCommand(command) }, map);
	else if (iconpath) QFUtil.showEngineImage(picture, { iconpath, icon }, map);
	else if (image?.startsWith(OWN_ICONS)) QFUtil.setImage(picture, image.slice(OWN_ICONS.length), map);
	else if (image) picture.src = ownPicture(image);
	return picture;
}

export function createPlaceholder(entry: IconViewEntry, classes: string): HTMLElement {
	const placeholder = document.createElement('span');
	placeholder.textContent = entry.text ?? '';
	describe(placeholder, entry, classes);
	return placeholder;
}

/** A known size keeps the others in their places when the picture comes. */
function describe(element: HTMLElement, entry: IconViewEntry, classes: string): void {
	const { width, height } = entry;
	const tooltip = entry.tooltip || entry.text;
	if (tooltip) element.dataset.vexatip = tooltip;
	const isSized = width && height;
	element.className = isSized ? `${classes} ui-iconview-sized` : classes;
	// In one go, as there may be thousands.
	if (isSized) element.style.cssText = `width: ${Number(width)}px; height: ${Number(height)}px`;
}

/** Puts what the engine has drawn into the entry, in one step: no entry is ever an empty box. */
export function showPicture(
	element: HTMLElement,
	picture: HTMLImageElement,
	content: Element,
	waitsForDecoding: boolean,
): void {
	pending.set(element, picture);
	const swap = () => {
		// A later picture has overtaken this one.
		if (pending.get(element) !== picture) return;
		pending.delete(element);
		element.replaceChildren(content);
	};
	// What can't be decoded shows its name.
	if (waitsForDecoding) picture.decode().then(swap, swap);
	else swap();
}

/**
 * Pictures are kept by position. One stays for as long as the entry there says the same, and the screen has the
 * density for which it was drawn.
 */
export function forgetOldPictures(builder: JSDialogBuilder, viewId: string, entries: IconViewEntry[]): void {
	const pictures = picturesOf(builder, viewId);
	const texts = new Map<string, string>();
	entries.forEach(({ ondemand, text, tooltip, imagechecksum }, position) => {
		if (ondemand) texts.set(String(position), [text, tooltip, imagechecksum].join('\t'));
	});
	const isBlurred = !pictures.persistent && pictures.dpiScale !== devicePixelRatio;
	for (const position of pictures.images.keys()) {
		const isSame = texts.get(position) === pictures.texts.get(position);
		if (isBlurred || !isSame) pictures.images.delete(position);
	}
	pictures.texts = texts;
	pictures.dpiScale = devicePixelRatio;
}

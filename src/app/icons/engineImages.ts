/** The pictures that the engine puts into the descriptions of its dialogs and toolbars. */

import type { DocumentView } from '../../map/DocumentView';
import { iconNames } from './iconNames';
import { forgetPicture, imageFallbacks, showPicture } from './imageFallbacks';
import { ownPicture } from './ownPictures';
import { forgetThemedIcon, themedIcons } from './themedIcons';

export interface EngineImage {
	/** A bitmap as data address: an icon that the engine has painted, or a picture that it drew. */
	image?: string;
	/** An icon name, such as "lc_insertfooter.svg". */
	icon?: string;
	/** A path of the engine's icon theme, such as "sd/cmd/transition-wipe.png", and that icon's size. */
	iconpath?: string;
	iconwidth?: number;
	iconheight?: number;
}

interface Size {
	width: number;
	height: number;
}

const PNG = 'data:image/png;base64,';

export const engineImages = {
	/** Shows an icon of our own where there is one, else what the engine has. */
	showEngineImage(image: HTMLImageElement, data: EngineImage, map: DocumentView): void {
		const { icon, iconpath = '' } = data;
		const bitmap = ownPicture(data.image);
		const source = iconpath || icon || '';
		const own = engineImages.getIconNameOfEngineImage(data);
		if (own) {
			themedIcons.setImage(image, own, map);
			imageFallbacks.setEngineBitmapFallback(image, bitmap, source);
			return;
		}
		forgetPicture(image);
		forgetThemedIcon(image, map);
		image.removeAttribute('src');
		if (bitmap && source) imageFallbacks.showEngineBitmap(image, bitmap, source);
		else if (bitmap) showPicture(image, bitmap);
		else if (imageFallbacks.isThemeIconPath(iconpath)) imageFallbacks.showThemeIcon(image, iconpath);
	},

	hasEngineImage(data: EngineImage): boolean {
		return Boolean(
			engineImages.getIconNameOfEngineImage(data) ||
				typeof data.image === 'string' ||
				imageFallbacks.isThemeIconPath(data.iconpath ?? ''),
		);
	},

	getIconNameOfEngineImage({ icon = '', iconpath = '' }: EngineImage): string {
		return iconNames.getIconNameOfIconPath(iconpath) || iconNames.getIconNameOfIcon(icon);
	},

	getEngineImageSize({ image, iconwidth, iconheight }: EngineImage): Size | undefined {
		const size = engineImages.getPngDataUriSize(image ?? '');
		if (size) return size;
		return iconwidth && iconheight ? { width: iconwidth, height: iconheight } : undefined;
	},

	/** Read from the file's header, without decoding the picture. */
	getPngDataUriSize(uri: string): Size | undefined {
		if (!uri.startsWith(PNG)) return undefined;
		let header: string;
		try {
			header = atob(uri.slice(PNG.length, PNG.length + 32));
		} catch {
			return undefined;
		}
		if (header.length < 24 || header.slice(12, 16) !== 'IHDR') return undefined;
		const bytes = new DataView(Uint8Array.from(header, (character) => character.charCodeAt(0)).buffer);
		return { width: bytes.getUint32(16), height: bytes.getUint32(20) };
	},
};

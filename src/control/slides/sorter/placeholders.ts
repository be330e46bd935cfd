/** What shows until the picture of a slide comes: a sign in the middle of a box with the slide's proportions. */

import type { PartsPreview } from '../PartsPreview';
import type { SlidePicture } from './SlidePicture';

const SVG = 'data:image/svg+xml;base64,';
const BOX_WIDTH = 512;
/** Height over width, while nothing is known of the slides. */
const USUAL_RATIO = 9 / 16;

type Sign = 'previewSmile' | 'previewImg';

export const placeholders = {
	_setPlaceholder(this: PartsPreview, picture: SlidePicture, name: Sign): void {
		const src = this._placeholderSrc(name);
		picture.placeholderName = name;
		if (picture.src !== src) picture.src = src;
	},

	_refreshPlaceholders(this: PartsPreview): void {
		for (const picture of this._previewTiles) {
			if (picture.placeholderName) this._setPlaceholder(picture, picture.placeholderName);
		}
	},

	_slideRatio(this: PartsPreview): number {
		const { x, y } = this._map!._docLayer.getPartDimensions(0);
		return x > 0 && y > 0 ? y / x : USUAL_RATIO;
	},

	/** The page has the signs. */
	_placeholderSrc(this: PartsPreview, name: Sign): string {
		const ratio = this._slideRatio();
		const known = this._placeholderCache.get(name);
		if (known?.ratio === ratio) return known.src;
		const sign = document.querySelector<HTMLMetaElement>(`meta[name="${name}"]`)?.content.replace(SVG, '');
		const src = SVG + btoa(boxed(atob(sign ?? ''), Math.round(BOX_WIDTH * ratio)));
		this._placeholderCache.set(name, { ratio, src });
		return src;
	},
};

function boxed(sign: string, height: number): string {
	const side = Math.round(Math.min(BOX_WIDTH, height) / 2);
	const [x, y] = [(BOX_WIDTH - side) / 2, (height - side) / 2].map(Math.round);
	const place = ` x="${x}" y="${y}" width="${side}" height="${side}"`;
	const placed = sign.replace(
		/^<svg\b[^>]*/,
		(tag) => tag.replace(/\s(width|height)=(["']).*?\2/g, '') + place,
	);
	return `<svg xmlns="http://www.w3.org/2000/svg" width="${BOX_WIDTH}" height="${height}">${placed}</svg>`;
}

/** The slide that shows, as it moves, and a picture of the one that comes next. */

import type { MapEvents } from '../../map/events';
import type { PresenterConsole } from './PresenterConsole';

interface Size {
	width: number;
	height: number;
}

/**
 * Tells the answers to these requests from other previews that arrive with the same event.
 */
const PREVIEW = 'presenter-console-';

export const slideViews = {
	/** The frame is gone right after. */
	_drawFrame(this: PresenterConsole, frame: CanvasImageSource): void {
		const canvas = this._find('current-slide') as HTMLCanvasElement | null;
		const context = canvas?.getContext('2d');
		if (!canvas || !context) return;
		// Taken from the console's window, which may be on another screen than the show. At a
		// ratio of 1.5, 400 CSS pixels become 600 in the canvas.
		const pixels = this._proxyPresenter!.devicePixelRatio;
		const [width, height] = [canvas.clientWidth, canvas.clientHeight].map((size) =>
			Math.round(size * pixels),
		);
		// Setting a canvas's size clears it even when the value is the same, so it is set only on
		// a real change.
		if (canvas.width !== width) canvas.width = width;
		if (canvas.height !== height) canvas.height = height;
		// A canvas that has no room yet has nothing to draw on.
		if (width && height) context.drawImage(frame, 0, 0, width, height);
	},

	/** The window has another size, or other things in it. */
	_resize(this: PresenterConsole): void {
		// The views get their sizes first, because `_showNextSlide` measures the picture to decide
		// what to ask for. The render comes last, since the current slide's canvas may need a
		// frame in its new size.
		this._resizeSlideView('current-view', 'current-slide');
		this._resizeSlideView('next-view', 'next-slide');
		this._showNextSlide();
		this._presenter._slideRenderer?.requestRender();
	},

	_resizeSlideView(this: PresenterConsole, viewId: string, imageId: string): void {
		const view = this._find(viewId);
		if (!view) return;
		const image = this._find(imageId);
		const { width, height } = this._fitPreview(view.clientWidth, this._heightLeftForPreview(view, image));
		if (image) Object.assign(image.style, { width: `${width}px`, height: `${height}px` });
	},

	_heightLeftForPreview(this: PresenterConsole, view: HTMLElement, image: HTMLElement | null): number {
		// Neither the image nor an element around it counts as taken. In a view 300 high with a
		// heading of 40, 260 are left.
		const others = [...view.children].filter((child) => child !== image && !child.contains(image));
		const taken = others.reduce((sum, child) => sum + (child as HTMLElement).offsetHeight, 0);
		return Math.max(0, view.clientHeight - taken);
	},

	/** As large as a slide can be in there. */
	_fitPreview(this: PresenterConsole, width: number, height: number): Size {
		// Only the returned size is of use here, so the options turn off fetching. Slide 0 gives
		// the proportions for whichever slide is shown.
		const options = { fetchThumbnail: false, autoUpdate: false };
		return this._map.previews.getPreview(this._previewId(0), 0, width, height, options);
	},

	// --- The next one

	_showNextSlide(this: PresenterConsole): void {
		const image = this._find('next-slide') as HTMLImageElement | null;
		const index = this._presenter._slideShowNavigator.currentSlideIndex;
		if (!image || index === undefined) return;
		const next = this._presenter.getNextVisibleSlide(index);
		// Asks if need be; the picture itself comes later through `_takePreview`, which calls this
		// method again.
		this._fetchPreview(next, image);
		const address = this._previews[next];
		// Past the last slide, or before the picture has come, there is no address. The attribute
		// is then removed, or the picture of an earlier slide would stay.
		if (address) image.src = address;
		else image.removeAttribute('src');
	},

	_fetchPreview(this: PresenterConsole, index: number, element: HTMLElement): void {
		if (index >= this._getSlidesCount()) return;
		const { offsetWidth, offsetHeight } = element;
		// An image that is not laid out has no size to ask for.
		if (!offsetWidth && !offsetHeight) return;
		// A known address is enough here, even if its picture is old or small; `_renewNextSlide`
		// deals with those.
		if (this._previews[index]) return;
		const { width, height } = this._fitPreview(offsetWidth, offsetHeight);
		const options = { autoUpdate: false, slideshow: true };
		this._map.previews.getPreview(this._previewId(index), index, width, height, options);
	},

	/** Once a second: others may have written on it, or the window has grown. */
	_renewNextSlide(this: PresenterConsole): void {
		const { previews } = this._map;
		// Without a current slide the search for the next one starts from -1, just before the
		// first index.
		const index = this._presenter._slideShowNavigator.currentSlideIndex ?? -1;
		const id = this._previewId(this._presenter.getNextVisibleSlide(index));
		const width = this._find('next-slide')?.offsetWidth ?? 0;
		const height = this._find('next-slide')?.offsetHeight ?? 0;
		for (const preview of previews.all) {
			if (preview.id !== id || !('maxWidth' in preview) || !width) continue;
			// A preview asked for at 320 wide is asked for again once the image is 480 wide; a
			// smaller image keeps the larger picture.
			const isOutdated = preview.invalid || preview.maxWidth < width;
			if (isOutdated) previews.request({ ...preview, maxWidth: width, maxHeight: height, invalid: false });
		}
	},

	_previewId(this: PresenterConsole, index: number): string {
		return `${PREVIEW}${index}`;
	},

	_takePreview(this: PresenterConsole, { id, partIndex, tile }: MapEvents['tilepreview']): void {
		// The slide may have moved meanwhile.
		if (id !== this._previewId(partIndex)) return;
		// Kept by index, so going back to a slide needs no new request until the slides change.
		this._previews[partIndex] = tile.src;
		this._showNextSlide();
	},

	/** Others work on them during the show. */
	_onSlidesChanged(this: PresenterConsole): void {
		// After a change an index may stand for another slide, so all addresses are dropped. The
		// update then asks for the next slide's picture again.
		this._previews = [];
		this.update();
	},
};

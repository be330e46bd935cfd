/** On phones and tablets a slide that is held for a moment goes along with the finger. */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import type { PartsPreview } from '../PartsPreview';
import type { SlidePicture } from '../sorter/SlidePicture';
import { scrollNearEnd } from './gap';

/** In CSS pixels: a finger never lies still. */
const TREMBLE = 8;

export const touchDrag = {
	_followFinger(this: PartsPreview): void {
		const { signal, _partsPreviewCont: list } = this;
		list.addEventListener(
			'touchstart',
			(event) => {
				// Only a touch on the picture itself counts, not one on the rest of its frame.
				const picture = this._previewTiles.find((picture) => picture === event.target);
				if (picture && event.touches.length === 1 && !window.mode.isDesktop())
					this._holdSlide(picture, event);
			},
			{ signal, passive: true },
		);
	},

	/** Until the finger leaves it. One that moves at once scrolls the list. */
	_holdSlide(this: PartsPreview, picture: SlidePicture, { touches: [start] }: TouchEvent): void {
		// One controller for each touch: aborting it takes off all four listeners below at once.
		const life = new AbortController();
		const { signal } = life;
		const { clientX, clientY } = start;
		let carried: CarriedSlide | undefined;
		const lift = () => {
			// Both the timer and the browser's menu event call this. Whichever comes second finds
			// the slide already carried and does nothing.
			if (carried || !this._mayCarry(picture)) return;
			app.map.setPart(this._previewTiles.indexOf(picture));
			// Those that were held before it go along.
			app.map.selectPart(app.map.getCurrentPartNumber(), 1);
			carried = new CarriedSlide(this._partsPreviewCont, picture, start);
		};
		const timer = app.timerRegistry.setTimeout('heldSlide', lift, QFUtil.longPressTime);
		// `carried` keeps its value here, because `release` still asks it whether the finger has
		// moved.
		const end = () => {
			app.timerRegistry.clearTimeout(timer);
			life.abort();
			carried?.remove();
		};
		const follow = (event: TouchEvent) => {
			const [{ clientX: x, clientY: y }] = event.touches;
			if (!carried) {
				// A finger that is 5 to the right and 6 down is about 7.8 away and still holds. At
				// 6 and 6 it is about 8.5 away, which ends the hold before anything is lifted.
				if (Math.hypot(x - clientX, y - clientY) > TREMBLE) end();
				return;
			}
			event.preventDefault();
			carried.moveTo(x, y);
		};
		const release = (event: TouchEvent) => {
			// Read before `end`, which removes the copy and clears its target with it.
			const target = carried?.target;
			end();
			if (!carried) return;
			// Else it would be a tap as well.
			event.preventDefault();
			event.stopPropagation();
			const isCancelled = event.type === 'touchcancel';
			if (target && !isCancelled && picture.isConnected) this._dropBehind(target);
			// Held and let go without a move, the slide gets its menu. By then `end` has taken off
			// `preventMenu`, so the event sent by `openMenu` isn't swallowed here.
			if (carried.hasMoved) app.map.deselectAll();
			else if (!isCancelled) openMenu(picture, start);
		};
		// The browser's own long press. It may come first, and its menu would end the touch.
		const preventMenu = (event: MouseEvent) => {
			// Where the slide may not be carried, nothing is lifted and the browser's event goes
			// its way.
			lift();
			if (!carried) return;
			event.preventDefault();
			event.stopPropagation();
		};
		// Must not be passive, or `preventDefault` in `follow` would have no effect and the list
		// would scroll under the carried slide.
		picture.addEventListener('touchmove', follow, { signal, passive: false });
		picture.addEventListener('contextmenu', preventMenu, { signal });
		picture.addEventListener('touchend', release, { signal });
		picture.addEventListener('touchcancel', release, { signal });
	},

	// Asked when the hold ends, not when it begins: the picture may have left the page in between.
	_mayCarry(this: PartsPreview, picture: SlidePicture): boolean {
		const isOverview = picture === this._previewTiles[0] && app.slidra.hasOverviewPage;
		return picture.isConnected && !isOverview && this._maySlidesMove();
	},

	/** Behind the slide that the finger has left, or in front of them all. */
	_dropBehind(this: PartsPreview, target: Element): void {
		const parts = this._travellingParts();
		const before = this._findClickedPart(target);
		const first = app.slidra.hasOverviewPage ? 1 : 0;
		// A negative index drops nothing. With an overview page, 0 becomes 1, so that no slide
		// gets in front of it.
		if (parts.length && before >= 0) this._moveSlides(parts, Math.max(first, before));
	},
};

function openMenu(picture: SlidePicture, { clientX, clientY }: Touch): void {
	const place = { clientX, clientY, bubbles: true, cancelable: true };
	picture.dispatchEvent(new MouseEvent('contextmenu', place));
}

/** A copy of its picture above the finger. */
class CarriedSlide {
	hasMoved = false;
	/** The frame under the finger. */
	target?: Element;
	private readonly copy: HTMLImageElement;
	private finger?: { x: number; y: number };
	private scrollFrame?: number;

	constructor(
		private readonly list: HTMLElement,
		picture: SlidePicture,
		{ clientX, clientY }: Touch,
	) {
		// A clone has no listeners of its own, and without the id there is no second element with
		// the same one.
		this.copy = picture.cloneNode() as HTMLImageElement;
		this.copy.removeAttribute('id');
		this.copy.className = 'carried-slide';
		this.copy.ariaHidden = 'true';
		// Has to be in the page before `place`, which reads its size: outside the page that is 0.
		document.body.append(this.copy);
		this.list.classList.add('carrying');
		this.place(clientX, clientY);
	}

	moveTo(x: number, y: number): void {
		this.hasMoved = true;
		this.finger = { x, y };
		this.place(x, y);
		// Away from the frames of the list there is no target, and letting go there moves nothing.
		this.mark(document.elementFromPoint(x, y)?.closest('#slide-sorter > .preview-frame') ?? undefined);
		this.scroll();
	}

	remove(): void {
		app.timerRegistry.cancelAnimationFrame(this.scrollFrame);
		this.mark(undefined);
		this.copy.remove();
		this.list.classList.remove('carrying');
	}

	private place(x: number, y: number): void {
		const { style, offsetWidth, offsetHeight } = this.copy;
		// Centred on the finger, with its lower edge there: a copy of 120 by 90 with the finger at
		// 200, 300 goes to 140, 210.
		style.translate = `${x - offsetWidth / 2}px ${y - offsetHeight}px`;
	}

	private mark(target: Element | undefined): void {
		this.target?.classList.remove('preview-img-dropsite');
		target?.classList.add('preview-img-dropsite');
		this.target = target;
	}

	private scroll(): void {
		// At most one frame is waiting at a time, and it reads the latest place of the finger.
		// While the list scrolls, `moveTo` marks the frame that has come under a resting finger
		// and asks for the next step, until `scrollNearEnd` reports no more or `remove` cancels
		// it.
		this.scrollFrame ??= app.timerRegistry.requestAnimationFrame('carriedSlide', () => {
			this.scrollFrame = undefined;
			const { x, y } = this.finger!;
			const isRow = getComputedStyle(this.list).display === 'flex';
			if (scrollNearEnd(this.list, { x, y }, isRow)) this.moveTo(x, y);
		});
	}
}

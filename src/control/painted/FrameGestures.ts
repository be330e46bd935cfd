/**
 * A painted window is dragged by its title bar, or by a part of it that does nothing under the pointer, and scaled with
 * two fingers. The server never learns of that.
 */

import type { PaintedDialog } from './QfkDialog';

/** CSS pixels that a pointer moves before it drags: on the picture it may only press a button. */
const TOLERANCE = { titleBar: 3, canvas: 20 };
const SMALLEST_SCALE = 0.4;
/** CSS pixels of the title bar that stay on the page. */
const KEPT = 48;

interface Place {
	x: number;
	y: number;
	scale: number;
}

export class FrameGestures {
	private place: Place = { x: 0, y: 0, scale: 1 };
	/** Where the pointers are, by their ids. */
	private readonly pointers = new Map<number, { x: number; y: number }>();
	/** Where the window was when the first of them came down; none when the gesture is over before they are up. */
	private start?: Place;
	/** Where the window and the pointers were when the latest of them came or went. */
	private anchor = { ...this.place, pointers: spanOf([]) };
	private isDragging = false;

	/** The host knows when the server has repainted something. */
	constructor(
		private readonly dialog: Pick<PaintedDialog, 'frame' | 'titleBar' | 'canvas' | 'width' | 'height'>,
		private readonly host: { wasInvalidated: boolean },
	) {
		this.listenTo(dialog.titleBar, TOLERANCE.titleBar);
		this.listenTo(dialog.canvas, TOLERANCE.canvas);
		const { width, height } = dialog;
		if (window.mode.isTablet() && screen.width < width) {
			dialog.frame.classList.add('fitted');
			this.place = {
				x: (screen.width - width) / 2,
				y: Math.min(0, (innerHeight - height) / 2),
				scale: screen.width / (width + 40),
			};
		}
		this.apply();
	}

	private listenTo(handle: HTMLElement, tolerance: number): void {
		handle.addEventListener('pointerdown', (event) => {
			if (event.button !== 0 || (event.target as Element).closest('button')) return;
			// A release beyond the window is heard too, by the server as well.
			handle.setPointerCapture(event.pointerId);
			if (!this.pointers.size) {
				this.start = this.place;
				this.isDragging = false;
				this.host.wasInvalidated = false;
			}
			this.pointers.set(event.pointerId, event);
			this.takeAnchor();
		});
		handle.addEventListener('pointermove', (event) => {
			if (!this.start || !this.pointers.has(event.pointerId)) return;
			this.pointers.set(event.pointerId, event);
			if (handle === this.dialog.canvas && this.host.wasInvalidated) this.giveUp();
			else this.follow(tolerance);
		});
		for (const end of ['pointerup', 'pointercancel'] as const) {
			handle.addEventListener(end, ({ pointerId }) => {
				if (this.pointers.delete(pointerId)) this.takeAnchor();
			});
		}
	}

	private takeAnchor(): void {
		this.anchor = { ...this.place, pointers: spanOf([...this.pointers.values()]) };
	}

	/** The pointer moves something that is painted in the window, such as a slider. */
	private giveUp(): void {
		this.place = this.start!;
		this.start = undefined;
		this.apply();
	}

	private follow(tolerance: number): void {
		const { anchor } = this;
		const { x, y, spread } = spanOf([...this.pointers.values()]);
		const [dx, dy] = [x - anchor.pointers.x, y - anchor.pointers.y];
		this.isDragging ||= Math.hypot(dx, dy) >= tolerance;
		const scale = anchor.pointers.spread ? (anchor.scale * spread) / anchor.pointers.spread : anchor.scale;
		this.place = {
			...(this.isDragging ? this.keepInReach(anchor.x + dx, anchor.y + dy) : this.place),
			scale: scale > SMALLEST_SCALE ? scale : this.place.scale,
		};
		this.apply();
	}

	/** Who drags a window out of the page can't drag it back. */
	private keepInReach(x: number, y: number): { x: number; y: number } {
		const { offsetLeft, offsetTop, offsetWidth, offsetHeight } = this.dialog.frame;
		// It is scaled about its middle.
		const { scale } = this.place;
		const left = offsetLeft + (offsetWidth * (1 - scale)) / 2;
		const top = offsetTop + (offsetHeight * (1 - scale)) / 2;
		return {
			x: between(x, KEPT - offsetWidth * scale - left, innerWidth - KEPT - left),
			y: between(y, -top, innerHeight - KEPT - top),
		};
	}

	/** It always has a transformation, and so its child windows are placed by the frame. */
	private apply(): void {
		const { x, y, scale } = this.place;
		this.dialog.frame.style.transform = `translate3d(${x}px, ${y}px, 0) scale(${scale})`;
	}
}

/** The middle of the pointers, and how far two of them are apart. */
function spanOf(pointers: { x: number; y: number }[]): { x: number; y: number; spread: number } {
	const count = pointers.length || 1;
	const [a, b] = pointers;
	return {
		x: pointers.reduce((sum, { x }) => sum + x, 0) / count,
		y: pointers.reduce((sum, { y }) => sum + y, 0) / count,
		spread: b ? Math.hypot(a.x - b.x, a.y - b.y) : 0,
	};
}

function between(value: number, least: number, most: number): number {
	return Math.min(Math.max(value, least), most);
}

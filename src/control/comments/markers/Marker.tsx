/**
 * Stands for a comment on its slide, and can be dragged to another place there. Where somebody has chosen an area for
 * the comment, that has an outline. Only the mouse and fingers need it: the keyboard finds the card.
 */

import { app } from '../../../core/app';
import { h } from '../../../dom/markup';
import type { Pair } from '../../../geometry/SimplePoint';
import { twipsToCss } from '../../../geometry/units';
import type { Comment } from '../Comment';
import { makeFace } from '../card/elements';
import './Marker.css';

/** CSS pixels: fingers tremble. */
const TOLERANCE = 3;

/**
 * Two elements in the page, laid over the canvas, show the comment: a sign with a face and, if the
 * data has an area, its outline. SlideMarkers calls place() with the slide's corner, and the
 * position in the comment's data is added to that. A drag changes no data until release; its
 * distance lives in the press and is added at each placing, so a redraw halfway doesn't throw the
 * sign back.
 */
export class Marker {
	private readonly sign: HTMLElement;
	private readonly area?: HTMLElement;
	/** Where the slide's corner lies, in CSS pixels. */
	private corner: Pair = [0, 0];
	private press?: { from: Pair; distance: Pair; isDrag: boolean };

	constructor(private readonly card: Comment) {
		this.sign = <div class="annotation-marker">{makeFace(card)}</div>;
		if (card.data.hasArea) {
			this.area = <div class="annotation-area" />;
			this.area.style.setProperty('--person-color', card.authorColor());
		}
		document.getElementById('document-container')!.append(...this.elements);
		for (const element of this.elements) {
			// Whoever writes goes on.
			element.addEventListener('mousedown', (event) => event.preventDefault());
			// Not passive, since passOn prevents the default, which browsers ignore from passive
			// listeners.
			element.addEventListener('wheel', passOn, { passive: false });
			element.addEventListener('contextmenu', passOn);
		}
		this.area?.addEventListener('click', () => card.list.select(card));
		this.sign.addEventListener('pointerdown', (event) => this.onPress(event));
		this.sign.addEventListener('pointermove', (event) => this.onMove(event));
		this.sign.addEventListener('pointerup', () => this.onRelease());
		this.sign.addEventListener('pointercancel', () => this.onCancel());
	}

	private get elements(): HTMLElement[] {
		return this.area ? [this.area, this.sign] : [this.sign];
	}

	remove(): void {
		for (const element of this.elements) element.remove();
	}

	place(corner: Pair): void {
		this.corner = corner;
		const [x, y, width, height] = this.card.data.rectangles[0].map(twipsToCss);
		const [moveX, moveY] = this.press?.distance ?? [0, 0];
		// With the slide's corner at 100, the comment 20 further and a drag of 5, the sign lands
		// at 125.
		const place = `translate(${corner[0] + x + moveX}px, ${corner[1] + y + moveY}px)`;
		for (const element of this.elements) element.style.transform = place;
		const isSelected = this.card.list.selectedComment === this.card.list.threads.rootOf(this.card);
		this.sign.classList.toggle('annotation-active', isSelected);
		if (!this.area) return;
		this.area.style.width = `${width}px`;
		this.area.style.height = `${height}px`;
	}

	private onPress({ button, clientX, clientY, pointerId }: PointerEvent): void {
		if (button !== 0) return;
		this.press = { from: [clientX, clientY], distance: [0, 0], isDrag: false };
		// Moves and the release still arrive here when the pointer outruns the small sign.
		this.sign.setPointerCapture(pointerId);
	}

	private onMove({ clientX, clientY }: PointerEvent): void {
		const { press } = this;
		if (!press || !app.isCommentEditingAllowed()) return;
		const distance: Pair = [clientX - press.from[0], clientY - press.from[1]];
		// Once a drag, it stays one, even back at the start: 2 and 2 pixels make 2.8, still a
		// click, while 3 and 1 make 3.2, a drag.
		press.isDrag ||= Math.hypot(...distance) > TOLERANCE;
		if (!press.isDrag) return;
		press.distance = distance;
		this.place(this.corner);
	}

	private onRelease(): void {
		const { press, card } = this;
		// Cleared before the move, which puts the distance into the data: a later placing would
		// otherwise count it twice.
		this.press = undefined;
		if (press?.isDrag) card.list.slideMarkers.move(card, press.distance);
		else if (press) {
			card.list.click(card);
			card.list.phone?.openList(card);
		}
	}

	private onCancel(): void {
		this.press = undefined;
		this.place(this.corner);
	}
}

/** What isn't about the comment is about the slide under it. */
export function passOn(event: MouseEvent): void {
	event.preventDefault();
	// An event can't be dispatched again while it is still under way, so a new one of the same
	// class takes its values; a wheel event thus keeps its deltas.
	const Kind = event.constructor as typeof MouseEvent;
	app.sectionContainer.canvas.dispatchEvent(new Kind(event.type, event));
}

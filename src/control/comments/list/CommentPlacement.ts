/**
 * Where all pages lie below each other, people show where a new comment belongs: with a click, or by dragging out an
 * area. Until then the primary button writes and selects nothing in the document. Enter takes the place that a comment
 * has by itself, for people without a mouse, and Escape leaves it.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { Pair } from '../../../geometry/SimplePoint';
import { cssToTwips } from '../../../geometry/units';
import type { SlidraTileLayer } from '../../../layer/tile/slides/SlidraTileLayer';
import type { CommentSection } from '../CommentSection';
import type { CommentData } from '../records/CommentData';
import './CommentPlacement.css';

/** A page, and a place on it in twips. With a size it is an area. */
type PlacementPick = Partial<Pick<CommentData, 'part' | 'position' | 'size' | 'hasArea'>>;

/** CSS pixels on the canvas. */
interface Page {
	part: string;
	corner: Pair;
	size: Pair;
}

/** CSS pixels from the press: less than that is a click. */
const DRAG_THRESHOLD = 5;
const HINT_TIME = 5000;

/** What a press and a release say besides; the click comes after them. */
const partsOfPress = ['mousedown', 'mouseup', 'click', 'dblclick', 'touchstart', 'touchend'];
/** These are the document's again as soon as the button is up. */
const partsOfDrag = ['mousemove', 'touchmove', 'wheel'];

/** Has people show the place of one new comment at a time. */
export class CommentPlacement {
	private gesture?: PlacementGesture;

	constructor(private readonly list: CommentSection) {}

	/** Opens the new comment where somebody wants it. A second Insert Comment meanwhile changes nothing. */
	start(record: CommentData): void {
		const layer = this.list.map._docLayer as SlidraTileLayer;
		this.gesture ??= new PlacementGesture(
			(pick) => layer.newAnnotation({ ...record, ...pick }),
			() => {
				this.gesture = undefined;
			},
		);
	}

	end(): void {
		this.gesture?.end();
	}
}

class PlacementGesture {
	private readonly hint = _('Click where the comment belongs, or drag out an area.');
	private readonly canvas = app.sectionContainer.canvas;
	private readonly lifetime = new AbortController();
	private press?: { page?: Page; from: Pair };
	private area?: HTMLElement;

	constructor(
		private readonly onPicked: (pick: PlacementPick) => void,
		private readonly onEnd: () => void,
	) {
		const { canvas } = this;
		// Ahead of all others.
		const options = { signal: this.lifetime.signal, capture: true };
		canvas.classList.add('comment-placement-cursor');
		canvas.addEventListener('pointerdown', (event) => this.onPress(event), options);
		canvas.addEventListener('pointermove', (event) => this.onMove(event), options);
		canvas.addEventListener('pointerup', (event) => this.onRelease(event), options);
		canvas.addEventListener('pointercancel', () => this.forgetPress(), options);
		window.addEventListener('keydown', (event) => this.onKey(event), options);
		app.map.uiManager.showSnackbar(this.hint, '', undefined, HINT_TIME);
	}

	end(): void {
		this.lifetime.abort();
		this.forgetPress();
		this.canvas.classList.remove('comment-placement-cursor');
		app.map.uiManager.closeSnackbarWithLabel(this.hint);
		this.onEnd();
	}

	private onPress(event: PointerEvent): void {
		// A second finger makes it a gesture that moves or zooms the view.
		if (!event.isPrimary) this.forgetPress();
		if (!event.isPrimary || event.button !== 0) return;
		take(event);
		this.keepFromDocument();
		this.canvas.setPointerCapture(event.pointerId);
		const from = this.pointOf(event);
		this.press = { from, page: pageAt(from) };
	}

	/** All that belongs to this press, until the next one. */
	private keepFromDocument(): void {
		const gesture = new AbortController();
		const options = { signal: gesture.signal, capture: true, passive: false };
		for (const type of [...partsOfPress, ...partsOfDrag]) {
			this.canvas.addEventListener(
				type,
				(event) => {
					const isOver = !this.press && partsOfDrag.includes(type);
					const isMultiTouch = 'targetTouches' in event && (event as TouchEvent).targetTouches.length > 1;
					if (!isOver && !isMultiTouch) take(event);
				},
				options,
			);
		}
		window.addEventListener('pointerdown', () => gesture.abort(), options);
	}

	private onMove(event: PointerEvent): void {
		const { press } = this;
		if (!press) return;
		take(event);
		const to = this.pointOf(event);
		if (!press.page || (!this.area && !isDrag(press.from, to))) return;
		if (!this.area) {
			this.area = document.createElement('div');
			this.area.className = 'comment-placement-overlay';
			this.canvas.after(this.area);
		}
		const [x, y, width, height] = areaOn(press.page, press.from, to);
		const { style } = this.area;
		style.left = `${this.canvas.offsetLeft + press.page.corner[0] + x}px`;
		style.top = `${this.canvas.offsetTop + press.page.corner[1] + y}px`;
		style.width = `${width}px`;
		style.height = `${height}px`;
	}

	/** Beside the pages there is nothing to comment on: people try again. */
	private onRelease(event: PointerEvent): void {
		const { press } = this;
		if (!press || event.button !== 0) return;
		take(event);
		this.forgetPress();
		const { page, from } = press;
		if (!page) return;
		const to = this.pointOf(event);
		const [x, y, width, height] = areaOn(page, from, to).map(cssToTwips);
		const size: Pair | undefined = isDrag(from, to) ? [width, height] : undefined;
		this.finish({ part: page.part, position: [x, y], size, hasArea: Boolean(size) });
	}

	private finish(pick: PlacementPick): void {
		this.end();
		this.onPicked(pick);
	}

	private forgetPress(): void {
		this.press = undefined;
		this.area?.remove();
		this.area = undefined;
	}

	private onKey(event: KeyboardEvent): void {
		const isPicked = event.key === 'Enter' && !event.repeat && isInDocument(event.target);
		if (event.key !== 'Escape' && !isPicked) return;
		take(event);
		if (isPicked) this.finish({});
		else this.end();
	}

	private pointOf({ clientX, clientY }: PointerEvent): Pair {
		const { left, top } = app.sectionContainer.getCanvasBoundingClientRect();
		return [clientX - left, clientY - top];
	}
}

function take(event: Event): void {
	event.stopImmediatePropagation();
	event.preventDefault();
}

function isInDocument(target: EventTarget | null): boolean {
	const element = target as Element;
	return element === document.body || element.closest('#document-container') !== null;
}

function isDrag(from: Pair, to: Pair): boolean {
	return Math.hypot(to[0] - from[0], to[1] - from[1]) >= DRAG_THRESHOLD;
}

function pageAt([x, y]: Pair): Page | undefined {
	const { activeLayout } = app.activeDocument;
	return activeLayout
		.getPanes()
		.map(({ part, origin }): Page => {
			const corner = origin.map((place) => place / app.dpiScale) as Pair;
			return { part, corner, size: activeLayout.getPartSize(part).cToArray() };
		})
		.find(
			({ corner: [left, top], size: [width, height] }) =>
				x >= left && x < left + width && y >= top && y < top + height,
		);
}

/** Between two points of the canvas, as far as it lies on the page; from the corner of that. */
function areaOn({ corner, size }: Page, from: Pair, to: Pair): [number, number, number, number] {
	const [first, last] = [Math.min, Math.max].map((pick) =>
		size.map((length, axis) => {
			const place = pick(from[axis], to[axis]) - corner[axis];
			return Math.max(0, Math.min(place, length));
		}),
	);
	return [first[0], first[1], last[0] - first[0], last[1] - first[1]];
}

/** What people drag on a ruler, or move with the arrow keys: a margin, an indent or a tab stop. */

import { app } from '../../core/app';
import type { Ruler } from './Ruler';

/** Lengths are hundredths of a millimetre. */
export interface Marked {
	/** Its look, as a class. */
	kind: string;
	label: string;
	/** What belongs together shows its values together. */
	group?: string;
	/** As people read it. */
	value(): number;
	/** Where on the page it is 0, and whether it grows towards the page's start. */
	origin(): number;
	growsBack?(): boolean;
	limits(): [least: number, most: number];
	/** Shows another value, until the drag ends. */
	set(value: number): void;
	/** Tells the engine. */
	send(): void;
	/** Those that can be taken off the ruler. */
	remove?(): void;
}

/** CSS pixels beside the ruler at which a marker comes off. */
const TAKEN_OFF = 40;

export class RulerMarker {
	readonly element = document.createElement('div');
	isDragged = false;
	/** What it was before it was dragged or moved by keys. */
	private _before?: number;

	constructor(
		private readonly _ruler: Ruler,
		readonly marked: Marked,
	) {
		const { element } = this;
		element.className = `ruler-marker ${marked.kind}`;
		element.role = 'slider';
		element.tabIndex = 0;
		element.ariaLabel = marked.label;
		element.ariaOrientation = _ruler.isDownwards ? 'vertical' : 'horizontal';
		element.addEventListener('pointerdown', (event) => this.follow(event));
		// The document keeps the keyboard.
		element.addEventListener('mousedown', (event) => event.preventDefault());
		element.addEventListener('keydown', (event) => this._onKey(event));
		element.addEventListener('keyup', () => this._end());
		element.addEventListener('focus', () => this._ruler.showValues(this));
		element.addEventListener('blur', () => {
			this._end();
			this._ruler.hideValues();
		});
	}

	/** From the page's start. */
	get place(): number {
		const { origin, growsBack, value } = this.marked;
		return origin() + (growsBack?.() ? -value() : value());
	}

	/** Puts it where it belongs, in CSS pixels from the page's start. */
	lay(pixels: number): void {
		const { element, marked } = this;
		this._ruler.moveTo(element, this.place * pixels);
		const [least, most] = marked.limits();
		element.ariaValueMin = String(least);
		element.ariaValueMax = String(most);
		element.ariaValueNow = String(marked.value());
		element.ariaValueText = this._ruler.format(marked.value());
	}

	/** Follows the pointer until it is released; one that `jumps` begins there. */
	follow(event: PointerEvent, jumps = false): void {
		if (event.button !== 0) return;
		event.stopPropagation();
		const { element, marked } = this;
		const press = new AbortController();
		const { signal } = press;
		let isOff = false;
		element.setPointerCapture(event.pointerId);
		this.isDragged = true;
		this._begin();
		if (jumps) this._moveTo(this._ruler.placeOf(event), true);
		const offset = this.place - this._ruler.placeOf(event);
		this._ruler.showValues(this);
		const end = (cancelled: boolean) => {
			press.abort();
			this.isDragged = false;
			this._ruler.hideValues();
			if (cancelled) this._cancel();
			else if (isOff) this._remove();
			else this._end();
			this._ruler.lay();
		};
		element.addEventListener(
			'pointermove',
			(move) => {
				isOff = marked.remove !== undefined && this._ruler.distanceTo(move) > TAKEN_OFF;
				element.classList.toggle('off', isOff);
				this._moveTo(this._ruler.placeOf(move) + offset, !move.altKey);
			},
			{ signal },
		);
		element.addEventListener('pointerup', () => end(false), { signal });
		element.addEventListener('pointercancel', () => end(true), { signal });
		const onKey = (key: KeyboardEvent) => {
			if (key.key !== 'Escape') return;
			key.stopPropagation();
			end(true);
		};
		window.addEventListener('keydown', onKey, { signal, capture: true });
	}

	private _onKey(event: KeyboardEvent): void {
		const { marked } = this;
		const [back, on] = this._ruler.isDownwards ? ['ArrowUp', 'ArrowDown'] : ['ArrowLeft', 'ArrowRight'];
		const { step } = this._ruler;
		if (event.key === back || event.key === on) {
			this._begin();
			this._moveTo(this.place + (event.key === on ? step : -step), true);
		} else if (event.key === 'Home' || event.key === 'End') {
			this._begin();
			this._set(marked.limits()[event.key === 'Home' ? 0 : 1]);
		} else if (event.key === 'Delete' && marked.remove) {
			this._remove();
			app.map.focus();
		} else if (event.key === 'Escape') {
			this._cancel();
			app.map.focus();
		} else return;
		event.preventDefault();
		event.stopPropagation();
	}

	private _moveTo(place: number, snaps: boolean): void {
		const { origin, growsBack } = this.marked;
		const value = growsBack?.() ? origin() - place : place - origin();
		const { step } = this._ruler;
		this._set(snaps ? Math.round(value / step) * step : value);
	}

	private _set(value: number): void {
		const [least, most] = this.marked.limits();
		this.marked.set(Math.round(Math.max(least, Math.min(most, value))));
		this._ruler.lay();
		this._ruler.showValues(this);
	}

	private _begin(): void {
		this._before ??= this.marked.value();
		this._ruler.isMoving = true;
	}

	private _end(): void {
		const before = this._stop();
		if (before === undefined) return;
		if (before !== this.marked.value()) this.marked.send();
		else this._ruler.readLengths();
	}

	private _cancel(): void {
		this._stop();
		this._ruler.readLengths();
	}

	private _remove(): void {
		this._stop();
		this.marked.remove?.();
	}

	/** Gives what it was before, if it was moved. */
	private _stop(): number | undefined {
		const before = this._before;
		this._before = undefined;
		this._ruler.isMoving = false;
		return before;
	}
}

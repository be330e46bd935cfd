/**
 * Arrows at the ends of a row that is too narrow even for its folded groups. They are for the mouse: the keyboard and
 * fingers bring into sight what they go to.
 */

import './scrollArrows.css';

/** How far a press leads, of the width that shows. */
const DISTANCE = 0.7;
/** Pixels that may be missing at the edge of the last button. */
const MARGIN = 8;

export class ScrollArrows {
	private readonly _left = this._create('left', -DISTANCE);
	private readonly _right = this._create('right', DISTANCE);

	constructor(
		private readonly _row: HTMLElement,
		signal: AbortSignal,
	) {
		_row.addEventListener('scroll', () => this.show(), { passive: true });
		signal.addEventListener('abort', () => {
			for (const arrow of [this._left, this._right]) arrow.remove();
		});
	}

	/** Where something is hidden. It reads the layout. */
	show(): void {
		const { scrollLeft, scrollWidth, clientWidth } = this._row;
		const hidden = scrollWidth - clientWidth;
		// Counted from the other end where people write from right to left.
		const before = document.documentElement.dir === 'rtl' ? hidden + scrollLeft : scrollLeft;
		this._toggle(this._left, before > MARGIN);
		this._toggle(this._right, hidden - before > MARGIN);
	}

	private _toggle(arrow: HTMLElement, isShown: boolean): void {
		if (!isShown) arrow.remove();
		if (!isShown || arrow.isConnected) return;
		this._row.after(arrow);
		arrow.parentElement!.classList.add('has-scroll-arrows');
	}

	private _create(side: string, distance: number): HTMLElement {
		const arrow = document.createElement('div');
		arrow.className = `ui-scroll-arrow ${side}`;
		arrow.ariaHidden = 'true';
		arrow.addEventListener('mousedown', (event) => event.preventDefault());
		arrow.addEventListener('click', () =>
			this._row.scrollBy({ left: distance * this._row.clientWidth, behavior: 'smooth' }),
		);
		return arrow;
	}
}

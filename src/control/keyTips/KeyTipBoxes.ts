/** The small boxes with the letters, each beside what it stands for. They follow it while the page scrolls. */

import './keyTips.css';

/** Something that is reached by letters. */
export interface Tip {
	/** Of the element. */
	id: string;
	combination: string;
	/** The document has the keyboard again afterwards. */
	focusBack: boolean;
	/** Of a tab: what stands in its page is reached next. */
	opensTab?: boolean;
	/** It is large, and gets the focus in place of a press: its box stands at its head. */
	focusOnly?: boolean;
}

const BOX = 'accessibility-info-box';
/** CSS pixels by which a box covers its button. */
const OVERLAP = 5;

export class KeyTipBoxes {
	private _boxes: { tip: Tip; box: HTMLElement; anchor: HTMLElement; ownKey: string }[] = [];
	private _scrolling = new AbortController();

	/** In the place of those that there are. What isn't on the screen gets none. */
	show(tips: Tip[], typed: string): void {
		this.remove();
		// The tabs keep theirs, and browsers know one place for each.
		const taken = new Set(
			Array.from(document.querySelectorAll<HTMLElement>('[accesskey]'), ({ accessKey }) => accessKey),
		);
		for (const tip of tips) {
			const anchor = document.getElementById(tip.id);
			if (!anchor?.checkVisibility({ visibilityProperty: true })) continue;
			const ownKey = anchor.accessKey;
			const box = document.createElement('div');
			box.className = BOX;
			box.textContent = tip.combination;
			if (!taken.has(tip.combination)) anchor.accessKey = tip.combination;
			box.ariaHidden = 'true';
			this._boxes.push({ tip, box, anchor, ownKey });
		}
		this._place();
		this.filter(typed);
		document.body.append(...this._boxes.map(({ box }) => box));
		this._scrolling = new AbortController();
		const { signal } = this._scrolling;
		document.addEventListener('scroll', () => this._place(), { capture: true, signal });
		window.addEventListener('resize', () => this._place(), { signal });
	}

	/** Shows those that begin with what was typed. False when there are none. */
	filter(typed: string): boolean {
		for (const { tip, box } of this._boxes) {
			box.classList.toggle('filtered_out', !tip.combination.startsWith(typed));
		}
		return this._boxes.some(({ tip }) => tip.combination.startsWith(typed));
	}

	find(typed: string): Tip | undefined {
		return this._boxes.find(({ tip }) => tip.combination === typed)?.tip;
	}

	remove(): void {
		this._scrolling.abort();
		for (const { tip, box, anchor, ownKey } of this._boxes) {
			box.remove();
			if (ownKey) anchor.accessKey = ownKey;
			else if (!tip.opensTab) anchor.removeAttribute('accesskey');
		}
		this._boxes = [];
	}

	private _place(): void {
		const places = this._boxes.map(({ anchor }) => ({
			around: anchor.getBoundingClientRect(),
			view: scrollingParentOf(anchor)?.getBoundingClientRect(),
		}));
		this._boxes.forEach(({ tip, box }, at) => {
			const { around, view } = places[at];
			box.style.top = `${tip.focusOnly ? around.top : around.bottom - OVERLAP}px`;
			box.style.left = `${around.left}px`;
			const isOutside =
				view &&
				(around.top < view.top ||
					around.top > view.bottom ||
					around.right < view.left ||
					around.left > view.right);
			box.classList.toggle('scrolled_out', Boolean(isOutside));
		});
	}
}

function scrollingParentOf(element: HTMLElement): HTMLElement | undefined {
	for (let at = element.parentElement; at; at = at.parentElement) {
		const isLarger = at.scrollHeight > at.clientHeight || at.scrollWidth > at.clientWidth;
		if (isLarger && /auto|scroll/.test(getComputedStyle(at).overflow)) return at;
	}
	return undefined;
}

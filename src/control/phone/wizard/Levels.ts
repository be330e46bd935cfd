/**
 * How deep somebody is in a window of the wizard. An entry with a level of its own has the class "entered" while
 * people are in it, and the style sheet leaves out all that isn't on the way there. So the page itself keeps the
 * level, whatever updates put into it (`explorableEntry.ts`).
 */

/** Milliseconds. */
const SLIDE_TIME = 200;

const reducedMotion = matchMedia('(prefers-reduced-motion: reduce)');

export class Levels {
	/** How far each level that was left behind had been scrolled. */
	private readonly _scrolled: number[] = [];

	constructor(private readonly _content: HTMLElement) {}

	/** The outermost first. */
	get entered(): HTMLElement[] {
		return [...this._content.querySelectorAll<HTMLElement>('.ui-explorable-entry.entered')];
	}

	/** 0 at the top. */
	get depth(): number {
		return this.entered.length;
	}

	get title(): string | undefined {
		const entry = this.entered.at(-1);
		return entry && contentOf(entry)?.title;
	}

	enter(entry: HTMLElement): void {
		this._scrolled.push(this._content.scrollTop);
		entry.classList.add('entered');
		const inside = contentOf(entry);
		inside?.classList.remove('hidden');
		this._content.scrollTop = 0;
		this._showChosen(inside);
		slide(inside, 1);
	}

	/** In a long list it is in the middle of the view. */
	private _showChosen(inside: HTMLElement | null): void {
		const chosen = inside?.querySelector('.ui-mobile-combobox-entry.selected');
		if (!chosen) return;
		const [view, box] = [this._content, chosen].map((element) => element.getBoundingClientRect());
		if (box.bottom > view.bottom) this._content.scrollTop = box.top - view.top - view.height / 2;
	}

	leave(): void {
		const entry = this.entered.at(-1);
		if (!entry) return;
		entry.classList.remove('entered');
		const outer = this.entered.at(-1);
		slide(outer ? contentOf(outer) : this._content.firstElementChild, -1);
		this._content.scrollTop = this._scrolled.pop() ?? 0;
		const wayIn = entry.querySelector<HTMLElement>(':scope > button.ui-header, :scope > .ui-header > button');
		wayIn?.focus({ preventScroll: true });
	}

	/** An update may have taken the entry away in which people were: then they are in the one around it. */
	settle(): void {
		const { depth } = this;
		if (depth >= this._scrolled.length) return;
		this._scrolled.length = depth;
		this._content.scrollTop = 0;
	}
}

function contentOf(entry: Element): HTMLElement | null {
	return entry.querySelector(':scope > .ui-content');
}

/** From the right on the way in, from the left on the way out. */
function slide(element: Element | null, from: 1 | -1): void {
	if (reducedMotion.matches) return;
	element?.animate({ translate: [`${from * 100}%`, '0'] }, { duration: SLIDE_TIME, easing: 'ease-out' });
}

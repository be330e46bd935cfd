/** The threads beside one page. More than fit there scroll in a box of their own, while the document stays. */

import { h } from '../../../dom/markup';
import { arrange, stack } from './arrangement';
import { moveAfter } from './moveAfter';
import type { Span } from './pages';
import type { Thread } from './Thread';

/** CSS pixels. */
const MARGIN = 12;

export class PageCards {
	readonly element = (<div class="annotation-page" />) as HTMLElement;
	threads: Thread[] = [];
	private span: Span = { top: 0, bottom: 0 };
	/** Of the threads, from the top of the page. */
	private tops = new Map<Thread, number>();
	private scrolls = false;
	private scrolled = 0;
	private selected?: Thread;

	constructor(onScroll: () => void) {
		this.element.addEventListener('scroll', () => {
			this.scrolled = this.element.scrollTop;
			onScroll();
		});
		// The keyboard leads to cards that are further up or down.
		this.element.addEventListener('focusin', ({ target }) => this.showWithFocus(target as Element));
	}

	/** Where a thread stands now, as far as the box is scrolled. */
	topOf(thread: Thread): number {
		return this.span.top - this.scrolled + (this.tops.get(thread) ?? 0);
	}

	/** Gives each thread its place. Whatever people look at in a box stays there. */
	arrange(span: Span, selected: Thread | undefined, view: Span): void {
		const { threads, element } = this;
		const kept = this.scrolls ? this.inSight(view) : undefined;
		const before = kept && this.topOf(kept);
		this.span = span;
		const at = selected ? threads.indexOf(selected) : -1;
		const beside = arrange(threads, at, span.top, span.bottom);
		this.scrolls = !beside;
		const tops = beside?.map((y) => y - span.top) ?? stack(threads);
		// So that the first ones can be scrolled down to their words.
		const room = beside || at < 0 ? 0 : Math.max(0, threads[at].anchor - span.top - tops[at]);
		this.tops = new Map(threads.map((thread, index) => [thread, tops[index] + room]));
		element.classList.toggle('scrolls', this.scrolls);
		element.style.translate = `0 ${span.top}px`;
		element.style.height = `${span.bottom - span.top}px`;
		const last = threads.length - 1;
		const all = this.scrolls ? tops[last] + room + threads[last].height : 0;
		// And the last ones up.
		const length =
			this.scrolls && at >= 0 ? Math.max(all, tops[at] + room + span.bottom - threads[at].anchor) : all;
		element.style.setProperty('--cards-length', `${length}px`);
		for (const thread of threads) if (thread.element) this.put(thread);

		const isNews = selected !== this.selected && at >= 0;
		this.selected = at >= 0 ? selected : undefined;
		if (!this.scrolls) this.scrolled = 0;
		else if (isNews && !element.matches(':hover, :focus-within'))
			this.scrollBy(this.topOf(selected!) - selected!.anchor);
		else if (kept && this.tops.has(kept)) this.scrollBy(this.topOf(kept) - before!);
	}

	private showWithFocus(target: Element): void {
		if (!this.scrolls) return;
		const [box, place] = [this.element, target].map((element) => element.getBoundingClientRect());
		if (place.bottom > box.bottom) this.scrollBy(place.bottom - box.bottom + MARGIN);
		if (place.top < box.top) this.scrollBy(place.top - box.top - MARGIN);
	}

	scrollBy(distance: number): void {
		if (!this.scrolls || Math.abs(distance) < 1) return;
		this.element.scrollTop = this.scrolled + distance;
		this.scrolled = this.element.scrollTop;
	}

	/** The thread that somebody is at, else the first one that shows whole. */
	private inSight(view: Span): Thread | undefined {
		const top = Math.max(view.top, this.span.top);
		return (
			this.threads.find(({ isBusy }) => isBusy) ?? this.threads.find((thread) => this.topOf(thread) >= top)
		);
	}

	private put(thread: Thread): void {
		thread.element!.style.translate = `0 ${this.tops.get(thread)}px`;
	}

	/** Only threads in this part of the extent take part in the page. */
	showWithin({ top, bottom }: Span, onMade: (thread: Thread) => void): void {
		let last: Element | null = null;
		for (const thread of this.threads) {
			const y = this.topOf(thread);
			const isNear = y < bottom && y + thread.height > top;
			const shows = isNear || thread === this.selected || thread.isBusy;
			if (shows && !thread.element) {
				thread.make();
				this.put(thread);
				onMade(thread);
			}
			const { element } = thread;
			if (!element) continue;
			moveAfter(this.element, last, element);
			last = element;
			if (element.hidden === shows) element.hidden = !shows;
		}
	}
}

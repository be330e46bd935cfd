/**
 * Bars that are too narrow for what is in them. Toolbars get an arrow at each end where something is hidden; the
 * status bar leaves out what matters least.
 */

import { app } from '../../../core/app';
import { part } from './frames';

/** Of a click on an arrow. */
const SCROLL_DISTANCE = 300;
const SCROLL_TIME = 300;
/** When the bar has come to rest. */
const REST = 350;
const REFRESH = 'refreshscrollables';

/** An item of the status bar, as far as its room goes. */
export interface StatusItem {
	id: string;
	/** The largest are left out first; without one, an item always stays. */
	dataPriority?: number;
}

export function RefreshScrollables(): void {
	app.console.debug('JSDialog.RefreshScrollables');
	window.dispatchEvent(new Event(REFRESH));
}

export function MakeScrollable(parent: HTMLElement, scrollable: HTMLElement): void {
	scrollable.classList.add('ui-scrollable-content', 'ui-scroll-wrapper');
	const [left, right] = ['ui-scroll-left', 'ui-scroll-right'].map((name) => part('div', name, parent));
	const isMirrored = document.documentElement.dir === 'rtl';
	const [toStart, toEnd] = isMirrored ? [right, left] : [left, right];
	left.addEventListener('click', () => scrollBy(scrollable, -SCROLL_DISTANCE));
	right.addEventListener('click', () => scrollBy(scrollable, SCROLL_DISTANCE));

	onChange(['resize', 'scroll', REFRESH], () => {
		const content = scrollable.querySelector('div');
		if (!content) return;
		const offset = isMirrored ? -scrollable.scrollLeft : scrollable.scrollLeft;
		const hidden = content.scrollWidth - window.innerWidth;
		toStart.style.display = hidden > 0 && offset > 0 ? 'block' : 'none';
		toEnd.style.display = hidden > 0 && offset < hidden - 1 ? 'block' : 'none';
	});

	let rest: number | undefined;
	scrollable.addEventListener(
		'wheel',
		({ shiftKey, deltaX }) => {
			if (!shiftKey && !deltaX) return;
			window.clearTimeout(rest);
			rest = window.setTimeout(RefreshScrollables, REST);
		},
		{ passive: true },
	);
}

export function MakeStatusPriority(scrollable: HTMLElement, items: StatusItem[]): void {
	scrollable.classList.add('ui-scrollable-content');
	onChange(['resize', REFRESH], () => {
		const content = scrollable.querySelector('div');
		if (!content) return;
		const byPriority = new Map<number, HTMLElement[]>();
		for (const element of content.children as HTMLCollectionOf<HTMLElement>) {
			element.classList.remove('status-hidden');
			const priority = items.find(
				({ id }) => id.split(':')[0] === element.id || `${id}-container` === element.id,
			)?.dataPriority;
			if (!priority) delete element.dataset.priority;
			else {
				element.dataset.priority = String(priority);
				byPriority.set(priority, [...(byPriority.get(priority) ?? []), element]);
			}
		}
		let excess = content.scrollWidth - (scrollable.parentElement?.clientWidth ?? window.innerWidth);
		for (const priority of [...byPriority.keys()].sort((a, b) => b - a)) {
			if (excess <= 0) return;
			const group = byPriority.get(priority)!;
			const widths = group.map(({ offsetWidth }) => offsetWidth);
			for (const element of group) element.classList.add('status-hidden');
			excess -= widths.reduce((sum, width) => sum + width, 0);
		}
	});
}

/** Once a frame, however many of the window's events come. */
function onChange(events: string[], evaluate: () => void): void {
	let task: string | undefined;
	const queue = () => {
		if (task) app.layoutingService.cancelLayoutingTask(task);
		task = app.layoutingService.appendLayoutingTask(() => {
			task = undefined;
			evaluate();
		});
	};
	for (const event of events) window.addEventListener(event, queue);
}

function scrollBy(scrollable: HTMLElement, distance: number): void {
	const from = scrollable.scrollLeft;
	const start = performance.now();
	const step = (now: number) => {
		const done = Math.min((now - start) / SCROLL_TIME, 1);
		scrollable.scrollLeft = from + distance * done;
		if (done < 1) requestAnimationFrame(step);
	};
	requestAnimationFrame(step);
	window.setTimeout(RefreshScrollables, REST);
}

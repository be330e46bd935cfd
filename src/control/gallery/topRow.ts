/** Tells the server which row people have scrolled an icon view to. Scrolling to a selected entry isn't theirs. */

/** Milliseconds without scrolling after which the view counts as resting. */
const REST = 100;

export class TopRow {
	private isScrolledByUser = false;
	private told?: HTMLElement;
	private timer?: number;

	constructor(
		private readonly view: HTMLElement,
		private readonly tell: (entry: HTMLElement) => void,
	) {
		const takeOver = () => {
			this.isScrolledByUser = true;
		};
		view.addEventListener('wheel', takeOver, { passive: true });
		view.addEventListener('touchstart', takeOver, { passive: true });
		for (const type of ['pointerdown', 'keydown']) {
			// The scroll bar belongs to the view itself.
			view.addEventListener(type, ({ target }) => target === view && takeOver());
		}
		view.addEventListener('scroll', () => this.onScroll(), { passive: true });
	}

	/** The server follows the selection by itself, so whatever is at the top next is news. */
	scrolledBySelection(): void {
		this.isScrolledByUser = false;
		this.told = undefined;
		window.clearTimeout(this.timer);
	}

	private onScroll(): void {
		if (!this.isScrolledByUser) return;
		window.clearTimeout(this.timer);
		this.timer = window.setTimeout(() => this.report(), REST);
	}

	private report(): void {
		const entry = findLastOfTopRow(this.view);
		if (!entry || entry === this.told) return;
		this.told = entry;
		this.tell(entry);
	}
}

/** A row is at the top while more than half of it shows. */
function findLastOfTopRow(view: HTMLElement): HTMLElement | undefined {
	const entries = view.querySelectorAll<HTMLElement>('.ui-iconview-entry');
	const { top } = view.getBoundingClientRect();
	const isBelowTop = (entry: HTMLElement) => {
		const box = entry.getBoundingClientRect();
		return box.top + box.height / 2 > top;
	};
	let last = findFirst(entries, isBelowTop);
	while (entries[last + 1]?.offsetTop === entries[last]?.offsetTop && entries[last + 1]) last++;
	return entries[last];
}

/** The place of the first entry far enough down, as all behind it are; behind the last when there is none. */
export function findFirst(
	entries: ArrayLike<HTMLElement>,
	isFarEnough: (entry: HTMLElement) => boolean,
): number {
	let [low, high] = [0, entries.length];
	while (low < high) {
		const middle = (low + high) >> 1;
		if (isFarEnough(entries[middle])) high = middle;
		else low = middle + 1;
	}
	return low;
}

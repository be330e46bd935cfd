/** In the grid, slides slide to where a change puts them. */

/** In ms. */
const DURATION = 150;
const calmMotion = matchMedia('(prefers-reduced-motion: reduce)');

export function slideInGrid(list: HTMLElement, change: () => void): void {
	if (calmMotion.matches) {
		change();
		return;
	}
	// Those that are still on their way go on from there.
	const before = new Map([...list.children].map((child) => [child, child.getBoundingClientRect()]));
	for (const child of list.children) for (const slide of slidesOf(child)) slide.cancel();
	change();
	const moved = [...list.children].flatMap((child) => {
		const [old, now] = [before.get(child), child.getBoundingClientRect()];
		if (!old?.width || !now.width || (old.left === now.left && old.top === now.top)) return [];
		return [[child, old.left - now.left, old.top - now.top] as const];
	});
	for (const [child, x, y] of moved) {
		child.animate([{ transform: `translate(${x}px, ${y}px)` }, {}], {
			...{ id: SLIDE, duration: DURATION, easing: 'ease-out' },
		});
	}
}

const SLIDE = 'slide in grid';

function slidesOf(element: Element): Animation[] {
	return element.getAnimations().filter(({ id }) => id === SLIDE);
}

/** A window can be dragged by its title bar: what people look for in the text may lie behind it. */

/** CSS pixels of the bar that stay on the page. */
const KEPT = 48;

export function moveByTitleBar(container: HTMLElement, bar: HTMLElement): void {
	let grabbed: { x: number; y: number } | undefined;
	bar.addEventListener('pointerdown', (event) => {
		if (event.button !== 0 || (event.target as Element).closest('button')) return;
		const { left, top } = container.getBoundingClientRect();
		grabbed = { x: event.clientX - left, y: event.clientY - top };
		bar.setPointerCapture(event.pointerId);
	});
	bar.addEventListener('pointermove', (event) => {
		if (!grabbed) return;
		const { width } = container.getBoundingClientRect();
		const left = between(event.clientX - grabbed.x, KEPT - width, innerWidth - KEPT);
		const top = between(event.clientY - grabbed.y, 0, innerHeight - KEPT);
		// The page may get smaller.
		const inset = `min(${top}px, 100vh - ${KEPT}px) auto auto min(${left}px, 100vw - ${KEPT}px)`;
		Object.assign(container.style, { margin: '0', inset });
	});
	for (const end of ['pointerup', 'pointercancel']) {
		bar.addEventListener(end, () => {
			grabbed = undefined;
		});
	}
}

function between(value: number, least: number, most: number): number {
	return Math.min(Math.max(value, least), most);
}

/** Tabs are dragged to another place with the mouse or a pen. The others make room on the way. */

import { app } from '../../../core/app';
import { isRenaming } from './renaming';

/** Pixels that a press may slip without being a drag. */
const SLIP = 5;

/** `drop` gets the tab, and the index that it is to have. */
export function dragTabs(strip: HTMLElement, drop: (tab: HTMLElement, position: number) => void): void {
	strip.addEventListener('pointerdown', (event) => {
		const tab = (event.target as HTMLElement).closest<HTMLElement>('.spreadsheet-tab');
		// Fingers scroll the strip.
		if (!tab || event.button !== 0 || event.pointerType === 'touch') return;
		if (app.map.isEditMode() && !isRenaming(tab)) follow(strip, tab, event, drop);
	});
}

function follow(
	strip: HTMLElement,
	tab: HTMLElement,
	{ pointerId, clientX: start }: PointerEvent,
	drop: (tab: HTMLElement, position: number) => void,
): void {
	const startScroll = strip.scrollLeft;
	const ended = new AbortController();
	const { signal } = ended;
	let x = start;

	const place = () => {
		const others = [...strip.children].filter((other) => other !== tab) as HTMLElement[];
		const way = x - start + strip.scrollLeft - startScroll;
		const middle = tab.offsetLeft + tab.offsetWidth / 2 + way;
		const passed = others.filter((other) => !other.hidden && middleOf(other) < middle);
		return { others, way, position: passed.length ? others.indexOf(passed.at(-1)!) + 1 : 0 };
	};
	const show = () => {
		const { others, way, position } = place();
		const from = [...strip.children].indexOf(tab);
		const room = tab.offsetWidth;
		tab.style.translate = `${way}px`;
		for (const [index, other] of others.entries()) {
			const isPassed = index >= from !== index >= position;
			other.style.translate = isPassed ? `${index >= from ? -room : room}px` : '';
		}
	};
	const scrollAtEdges = () => {
		if (signal.aborted) return;
		const { left, right } = strip.getBoundingClientRect();
		const beyond = Math.min(0, x - left - 20) + Math.max(0, x - right + 20);
		if (beyond) {
			strip.scrollLeft += Math.sign(beyond) * Math.min(12, Math.abs(beyond) / 2);
			show();
		}
		requestAnimationFrame(scrollAtEdges);
	};
	const end = () => {
		ended.abort();
		strip.classList.remove('dragging');
		tab.classList.remove('dragged');
		for (const child of strip.children) (child as HTMLElement).style.translate = '';
	};

	const onMove = (event: PointerEvent) => {
		x = event.clientX;
		if (!tab.classList.contains('dragged')) {
			if (Math.abs(x - start) < SLIP) return;
			tab.setPointerCapture(pointerId);
			tab.classList.add('dragged');
			strip.classList.add('dragging');
			scrollAtEdges();
		}
		show();
	};
	const onUp = () => {
		const wasDragged = tab.classList.contains('dragged');
		const { position } = place();
		const from = [...strip.children].indexOf(tab);
		end();
		if (!wasDragged) return;
		// The release is no click.
		strip.addEventListener('click', (event) => event.stopPropagation(), { capture: true, once: true });
		if (position !== from) drop(tab, position);
	};
	window.addEventListener('pointermove', onMove, { signal });
	window.addEventListener('pointerup', onUp, { signal });
	window.addEventListener('pointercancel', end, { signal });
	window.addEventListener('keydown', ({ key }) => key === 'Escape' && end(), { signal, capture: true });
}

function middleOf({ offsetLeft, offsetWidth }: HTMLElement): number {
	return offsetLeft + offsetWidth / 2;
}

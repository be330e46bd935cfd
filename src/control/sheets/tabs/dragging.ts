/** Tabs are dragged to another place with the mouse or a pen. The others make room on the way. */

import { app } from '../../../core/app';
import { isRenaming } from './renaming';

/** Pixels that a press may slip without being a drag. */
const SLIP = 5;

type Drop = (tab: HTMLElement, position: number) => void;

/** `drop` gets the tab, and the index that it is to have. */
export function dragTabs(strip: HTMLElement, drop: Drop): void {
	strip.addEventListener('pointerdown', (event) => {
		const tab = (event.target as HTMLElement).closest<HTMLElement>('.spreadsheet-tab');
		// Fingers scroll the strip.
		if (!tab || event.button !== 0 || event.pointerType === 'touch') return;
		if (app.map.isEditMode() && !isRenaming(tab)) followPress(strip, tab, event, drop);
	});
}

/** Until the button is released. */
function followPress(strip: HTMLElement, tab: HTMLElement, press: PointerEvent, drop: Drop): void {
	const released = new AbortController();
	const { signal } = released;
	let drag: TabDrag | undefined;
	const onMove = (event: PointerEvent) => {
		if (!drag && Math.abs(event.clientX - press.clientX) >= SLIP) drag = new TabDrag(strip, tab, press);
		drag?.moveTo(event.clientX);
	};
	const onUp = () => {
		released.abort();
		if (!drag) return;
		ignoreClick(strip);
		const position = drag.end();
		if (position !== undefined) drop(tab, position);
	};
	const onKeyDown = (event: KeyboardEvent) => {
		if (event.key !== 'Escape' || !drag) return;
		event.preventDefault();
		event.stopPropagation();
		drag.end();
	};
	window.addEventListener('pointermove', onMove, { signal });
	window.addEventListener('pointerup', onUp, { signal });
	window.addEventListener('pointercancel', () => [drag?.end(), released.abort()], { signal });
	window.addEventListener('keydown', onKeyDown, { signal, capture: true });
}

/** The browser takes the release for one. */
function ignoreClick(strip: HTMLElement): void {
	const passed = new AbortController();
	const options = { signal: passed.signal, capture: true };
	strip.addEventListener('click', (event) => event.stopPropagation(), options);
	setTimeout(() => passed.abort());
}

class TabDrag {
	private readonly startX: number;
	private readonly startScroll: number;
	private x: number;
	private isOver = false;

	constructor(
		private readonly strip: HTMLElement,
		private readonly tab: HTMLElement,
		{ pointerId, clientX }: PointerEvent,
	) {
		this.x = this.startX = clientX;
		this.startScroll = strip.scrollLeft;
		tab.setPointerCapture(pointerId);
		tab.classList.add('dragged');
		strip.classList.add('dragging');
		this.scrollAtEdges();
	}

	moveTo(x: number): void {
		this.x = x;
		if (!this.isOver) this.show();
	}

	/** Gives the new index of the tab, unless it stays where it was or the drag was over before. */
	end(): number | undefined {
		if (this.isOver) return undefined;
		this.isOver = true;
		const { position } = this;
		this.strip.classList.remove('dragging');
		this.tab.classList.remove('dragged');
		for (const tab of this.tabs) tab.style.translate = '';
		return position === this.tabs.indexOf(this.tab) ? undefined : position;
	}

	private get tabs(): HTMLElement[] {
		return [...this.strip.children] as HTMLElement[];
	}

	/** How far the tab has gone, also when the strip has been scrolled below it. */
	private get way(): number {
		return this.x - this.startX + this.strip.scrollLeft - this.startScroll;
	}

	/** Behind the last tab whose middle it has passed. Others may have come meanwhile. */
	private get position(): number {
		const others = this.tabs.filter((tab) => tab !== this.tab);
		const middle = middleOf(this.tab) + this.way;
		return others.findLastIndex((tab) => !tab.hidden && middleOf(tab) < middle) + 1;
	}

	private show(): void {
		const { tab, tabs, position } = this;
		const from = tabs.indexOf(tab);
		const room = tab.offsetWidth;
		// In sight, and not beyond the others: that would make the strip longer, which would scroll for ever.
		const { scrollLeft, clientWidth } = this.strip;
		const ends = tabs.map(({ offsetLeft, offsetWidth }) => offsetLeft + offsetWidth);
		const last = Math.min(scrollLeft + clientWidth, Math.max(...ends)) - room;
		const left = Math.max(scrollLeft, Math.min(tab.offsetLeft + this.way, last));
		for (const [index, other] of tabs.entries()) {
			const isPassed = from < index && index <= position;
			const isAhead = position <= index && index < from;
			other.style.translate = isPassed ? `${-room}px` : isAhead ? `${room}px` : '';
		}
		tab.style.translate = `${left - tab.offsetLeft}px`;
	}

	private scrollAtEdges(): void {
		if (this.isOver) return;
		const { left, right } = this.strip.getBoundingClientRect();
		const beyond = Math.min(0, this.x - left - 20) + Math.max(0, this.x - right + 20);
		if (beyond) {
			this.strip.scrollLeft += Math.sign(beyond) * Math.min(12, Math.abs(beyond) / 2);
			this.show();
		}
		requestAnimationFrame(() => this.scrollAtEdges());
	}
}

function middleOf({ offsetLeft, offsetWidth }: HTMLElement): number {
	return offsetLeft + offsetWidth / 2;
}

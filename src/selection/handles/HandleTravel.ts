/**
 * The keyboard's way over the handles: F8 leads to the first one and back, Tab along them, Escape back to the selection.
 * Arrow keys do what a drag of the handle does. The handle that the keyboard is on blinks like a caret.
 */

import type { SimplePoint } from '../../geometry/SimplePoint';
import { arrowWay } from '../keys/EditSteps';
import type { SelectionSection } from '../section/SelectionSection';
import { selection } from '../selection';
import type { SelectionHandle } from './SelectionHandle';

export class HandleTravel {
	/** The handle that it is on. */
	private name?: string;
	/** As that was last. */
	private last?: SelectionHandle;
	private nextBlink?: number;
	/** Between two blinks it looks like the others. */
	isLit = true;

	constructor(private readonly section: SelectionSection) {}

	isOn(handle: SelectionHandle): boolean {
		return this.name !== undefined && handle.name === this.name;
	}

	/** True when the key is used up. */
	keyboard(event: KeyboardEvent): boolean {
		const { key, shiftKey, ctrlKey, altKey, metaKey } = event;
		if (key === 'F8' && !(shiftKey || ctrlKey || altKey || metaKey))
			return this.name ? this.end() : this.walk(1);
		const handle = this.section.handles.find((each) => this.isOn(each));
		if (!handle) return false;
		if (key === 'Escape') return this.end();
		if (key === 'Tab' && !(ctrlKey || altKey || metaKey)) return this.walk(shiftKey ? -1 : 1);
		const group = this.section.groupOf(handle);
		const way = arrowWay(key);
		if (!way) return group.pressByKey(handle, event);
		const place = group.moveByKey(handle, way, event);
		if (place) selection.scrollPointIntoView(place);
		return true;
	}

	/** There are other handles now: its own may have got another name, or be gone. Then it goes on to the nearest of that kind. */
	followTheHandles(): void {
		const { handles } = this.section;
		if (this.name === undefined || !handles.length) return;
		const { last } = this;
		const own = handles.find((handle) => this.isOn(handle));
		const alike = handles.filter(({ name, kind }) => name && kind === last?.kind);
		const isThere = ({ point }: SelectionHandle) => last?.point.equals(point.toArray()) ?? true;
		const found = own && isThere(own) ? own : (alike.find(isThere) ?? own ?? nearestTo(last?.point, alike));
		this.name = found?.name;
		this.last = found;
		this.blink(true);
	}

	private blink(isLit: boolean): void {
		this.isLit = isLit;
		this.stopBlinking();
		const time = blinkTime();
		if (this.name === undefined || !time) return;
		this.nextBlink = window.setTimeout(() => {
			this.blink(!isLit);
			this.section.redraw();
		}, time);
	}

	stopBlinking(): void {
		clearTimeout(this.nextBlink);
	}

	/** Takes the point away that it is on. True also where somebody else has done so: the object must stay then. */
	deleteThePoint(): boolean {
		if (this.name === undefined) return false;
		const handle = this.section.handles.find((each) => this.isOn(each));
		return !handle || this.section.groupOf(handle).deleteThePoint(handle);
	}

	goTo(name: string): void {
		this.name = name;
		this.last = undefined;
		this.followTheHandles();
		this.section.redraw();
	}

	/** Onto one that the change moves, or takes away: another may stand where it stood. */
	goAlong(name: string, change: () => void): void {
		this.goTo(name);
		change();
		if (this.section.handles.some((handle) => handle.name === name)) this.goTo(name);
	}

	leave(): void {
		if (!this.name) return;
		this.name = undefined;
		this.stopBlinking();
		this.section.redraw();
	}

	private end(): true {
		this.leave();
		return true;
	}

	private walk(by: number): boolean {
		const names = this.section.handles.flatMap(({ name, deactivated, isForPointer }) =>
			name && !deactivated && !isForPointer ? [name] : [],
		);
		if (!names.length) return false;
		const at = this.name ? names.indexOf(this.name) : by > 0 ? -1 : 0;
		this.goTo(names.at((at + by) % names.length)!);
		return true;
	}
}

/** Milliseconds; 0 where the user's desktop has carets that don't blink. */
function blinkTime(): number {
	const whole = getComputedStyle(document.documentElement).getPropertyValue('--caret-blink-time');
	return Number.parseInt(whole || '1060', 10) / 2;
}

function nearestTo(
	place: SimplePoint | undefined,
	handles: readonly SelectionHandle[],
): SelectionHandle | undefined {
	const distance = ({ point }: SelectionHandle) => Math.hypot(point.x - place!.x, point.y - place!.y);
	return [...handles].sort((one, other) => distance(one) - distance(other))[0];
}

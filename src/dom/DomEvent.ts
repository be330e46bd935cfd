/** Listening to page elements with a receiver, also known to extensions as `K.DomEvent`. */

import { stamp } from '../core/stamp';
import { Point } from '../geometry/Point';
import {
	addMultiClickListener,
	type MultiClickEvent,
	type MultiClickType,
	removeMultiClickListener,
} from './multiClick';

interface Registration {
	type: string;
	listener: (event: never) => void;
	context: unknown;
	/** What the element really calls. */
	installed: (event: Event | MultiClickEvent) => void;
}

const registrations = new WeakMap<EventTarget, Registration[]>();

/** Events that the document view must not act on. */
const skipped = new WeakSet<Event>();

const presses = 'pointerdown mousedown touchstart click dblclick contextmenu';

export class DomEvent {
	/** `types` may hold several names, also "trplclick" and "qdrplclick"; the listener is called on `context`. */
	static on<Received extends Event | MultiClickEvent = Event>(
		target: EventTarget,
		types: string,
		listener: (event: Received) => void,
		context?: unknown,
	): typeof DomEvent {
		const list = registrations.get(target) ?? [];
		registrations.set(target, list);
		for (const type of types.split(' ')) {
			if (list.some((held) => matches(held, type, listener, context))) continue;
			const installed = (event: Event | MultiClickEvent) =>
				listener.call(context ?? target, event as Received);
			list.push({ type, listener, context, installed });
			if (isMultiClick(type)) addMultiClickListener(target, installed, String(stamp(installed)), type);
			// Else browsers ignore that a listener on the window cancels a wheel or a touch.
			else target.addEventListener(type, installed, { passive: false });
		}
		return DomEvent;
	}

	/** Removes what `on` installed with the same arguments. */
	static off(
		target: EventTarget,
		types: string,
		listener: (event: never) => void,
		context?: unknown,
	): typeof DomEvent {
		const list = registrations.get(target) ?? [];
		for (const type of types.split(' ')) {
			const at = list.findIndex((held) => matches(held, type, listener, context));
			if (at < 0) continue;
			const { installed } = list[at];
			if (isMultiClick(type)) removeMultiClickListener(target, String(stamp(installed)));
			else target.removeEventListener(type, installed);
			list.splice(at, 1);
		}
		return DomEvent;
	}

	static addMultiClickListener(...listener: Parameters<typeof addMultiClickListener>): typeof DomEvent {
		addMultiClickListener(...listener);
		return DomEvent;
	}

	static removeMultiClickListener(element: EventTarget, id: string): typeof DomEvent {
		removeMultiClickListener(element, id);
		return DomEvent;
	}

	static stopPropagation(event: Event): void {
		event.stopPropagation();
	}

	static preventDefault(event: Event): void {
		event.preventDefault();
	}

	static stop(event: Event): void {
		event.preventDefault();
		event.stopPropagation();
	}

	/** CSS pixels from the container's top left corner. */
	static getMousePosition(event: MouseEvent, container: Element): Point {
		const { left, top } = container.getBoundingClientRect();
		return new Point(event.clientX - left, event.clientY - top);
	}

	/** The document doesn't scroll under the element. */
	static disableScrollPropagation(element: Element): typeof DomEvent {
		return DomEvent.on(element, 'wheel', DomEvent.stopPropagation);
	}

	/** Presses and clicks on the element don't act on the document view. */
	static disableClickPropagation(element: Element): typeof DomEvent {
		return DomEvent.on(element, presses, skip);
	}

	static _skipped(event: Event): boolean {
		return skipped.has(event);
	}

	/** For "mouseover" and "mouseout": whether the pointer really crossed the element's border. */
	static _checkMouse(element: Element, event: MouseEvent): boolean {
		return !element.contains(event.relatedTarget as Node | null);
	}
}

function isMultiClick(type: string): type is MultiClickType {
	return type === 'trplclick' || type === 'qdrplclick';
}

function skip(event: Event): void {
	skipped.add(event);
}

function matches(held: Registration, type: string, listener: unknown, context: unknown): boolean {
	return held.type === type && held.listener === listener && held.context === context;
}

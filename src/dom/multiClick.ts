/**
 * Triple and quadruple clicks, which browsers don't tell apart from others. `DomEvent.on` listens to them as
 * to any event; what it hears is a record of the click that completed the series.
 */

export type MultiClickType = 'trplclick' | 'qdrplclick';

export interface MultiClickEvent {
	type: MultiClickType;
	clientX: number;
	clientY: number;
	button: number;
	target: EventTarget | null;
	pointerType: string;
	isMouseEvent: boolean;
}

/** Clicks further apart, in ms, belong to different series. */
const DELAY = 250;

type Listening = EventTarget & { [member: `_tarnel_click${string}`]: EventListener | undefined };

/** `id` names the listener on this element, for `removeMultiClickListener`. */
export function addMultiClickListener(
	element: EventTarget,
	handler: (event: MultiClickEvent) => void,
	id: string,
	type: MultiClickType,
): void {
	/** When the last three clicks were, the latest first. */
	let times: number[] = [];
	const listener = (event: Event) => {
		// The time of the hand: a busy page hears of clicks later, and of several at once.
		const now = event.timeStamp;
		const [last, second, third] = times;
		times = [now, last, second].filter((time) => time !== undefined);
		if (!isFast(now, last) || !isFast(last, second)) return;
		if (type !== (isFast(second, third) ? 'qdrplclick' : 'trplclick')) return;
		const { clientX, clientY, button, target, pointerType } = event as PointerEvent;
		const isMouseEvent = !window.touch.isTouchEvent(event);
		handler({ type, clientX, clientY, button, target, pointerType, isMouseEvent });
	};
	removeMultiClickListener(element, id);
	(element as Listening)[`_tarnel_click${id}`] = listener;
	element.addEventListener('click', listener);
}

export function removeMultiClickListener(element: EventTarget, id: string): void {
	const listener = (element as Listening)[`_tarnel_click${id}`];
	if (!listener) return;
	element.removeEventListener('click', listener);
	delete (element as Listening)[`_tarnel_click${id}`];
}

/** Clicks at the very same time aren't a person's. */
function isFast(time: number, earlier: number | undefined): boolean {
	return earlier !== undefined && time > earlier && time - earlier <= DELAY;
}

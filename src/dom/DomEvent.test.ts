/*
 * Dispatches events on detached elements to check how listeners are registered and removed, how
 * clicks are marked for the document view, and how quick clicks add up to multiple ones.
 */
import { expect, test } from 'vitest';
import { setPageGlobals } from '../initialization/pageGlobals';
import { DomEvent } from './DomEvent';
import type { MultiClickEvent } from './multiClick';

test('a listener is called on its context and removed with the same arguments', () => {
	const element = document.createElement('button');
	const log: string[] = [];
	function listener(this: { name: string }, event: Event) {
		log.push(`${this.name} ${event.type}`);
	}
	const [ann, ben] = [{ name: 'Ann' }, { name: 'Ben' }];
	// The context is part of a registration's identity, so the same function for Ben is a second
	// one, and removing Ann's click leaves his and her focus listener.
	DomEvent.on(element, 'click focus', listener, ann).on(element, 'click', listener, ben);
	element.click();
	DomEvent.off(element, 'click', listener, ann);
	element.click();
	element.dispatchEvent(new Event('focus'));
	expect(log).toEqual(['Ann click', 'Ben click', 'Ben click', 'Ann focus']);
});

test('a click on a marked element bubbles as one to pass over', () => {
	const page = document.createElement('div');
	const element = page.appendChild(document.createElement('button'));
	const skipped: boolean[] = [];
	DomEvent.on(page, 'click', (event) => skipped.push(DomEvent._skipped(event)));
	page.click();
	// The mark is set on the event at the button, before it bubbles to the page's listener.
	DomEvent.disableClickPropagation(element);
	element.click();
	expect(skipped).toEqual([false, true]);
});

test('three fast clicks are a triple click, and each fast one after them a quadruple click', () => {
	setPageGlobals();
	const element = document.createElement('button');
	const heard: string[] = [];
	let now = 0;
	const listener = ({ type, clientX }: MultiClickEvent) => heard.push(`${type} at ${now}, ${clientX}`);
	const clickAt = (...times: number[]) => {
		for (now of times) {
			const click = new PointerEvent('click', { clientX: 7 });
			// An own property hides the inherited read-only time, so the test needs no waiting.
			Object.defineProperty(click, 'timeStamp', { value: now });
			element.dispatchEvent(click);
		}
	};
	DomEvent.on(element, 'trplclick qdrplclick', listener);
	// The 400 ms before 2000 end the series. The 251 ms before 2501 do so too, or 2250 and both
	// clicks at 2501 would be a triple click.
	clickAt(1000, 1200, 1400, 1600, 2000, 2250, 2501, 2501);
	expect(heard).toEqual(['trplclick at 1400, 7', 'qdrplclick at 1600, 7']);

	DomEvent.off(element, 'trplclick', listener);
	clickAt(5000, 5100, 5200, 5300);
	// Removing one type leaves the other counting on the same element.
	expect(heard.slice(2)).toEqual(['qdrplclick at 5300, 7']);
	DomEvent.off(element, 'qdrplclick', listener);
	clickAt(6000, 6100, 6200, 6300);
	expect(heard).toHaveLength(3);
});

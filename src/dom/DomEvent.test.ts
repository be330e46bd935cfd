import { expect, test } from 'vitest';
import { DomEvent } from './DomEvent';

test('a listener is called on its context and removed with the same arguments', () => {
	const element = document.createElement('button');
	const log: string[] = [];
	function listener(this: { name: string }, event: Event) {
		log.push(`${this.name} ${event.type}`);
	}
	const [ann, ben] = [{ name: 'Ann' }, { name: 'Ben' }];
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
	DomEvent.disableClickPropagation(element);
	element.click();
	expect(skipped).toEqual([false, true]);
});

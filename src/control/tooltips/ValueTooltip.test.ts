/*
 * Renders one chip into the page, then checks its markup, its place near two points and its
 * removal.
 */
import { expect, test } from 'vitest';
import { setPageGlobals } from '../../initialization/pageGlobals';
import { ValueTooltip } from './ValueTooltip';

test('a chip stays in the window, and only the focused one has a label and an icon', () => {
	setPageGlobals();
	const tooltip = new ValueTooltip();
	const element = document.querySelector<HTMLElement>('.vexa-value-tooltip')!;
	tooltip.show();
	tooltip.render({ value: '<b>2 cm</b>', focused: false, label: 'Left', iconName: 'lc_copy.svg' });
	// The value goes in as text, so its tags come out escaped.
	expect(element.innerHTML).toBe('&lt;b&gt;2 cm&lt;/b&gt;');
	tooltip.render({ value: '2 cm', focused: true, label: 'Left', iconName: 'lc_copy.svg' });
	expect([element.textContent, element.childElementCount]).toEqual(['Left: 2 cm', 1]);

	// Measured while the chip is displayed, as a hidden element has the size 0.
	const { offsetWidth: width, offsetHeight: height } = element;
	const places = [
		[10, 20, 22, 32],
		[innerWidth - 1, innerHeight - 1, innerWidth - 13 - width, innerHeight - 13 - height],
	];
	// With the gap of 12, x = 10 gives 22. One pixel from the right edge the chip doesn't fit, so
	// it goes to innerWidth - 1 - width - 12.
	for (const [x, y, left, top] of places) {
		tooltip.placeNearPoint(x, y);
		expect([element.offsetLeft, element.offsetTop]).toEqual([left, top]);
	}
	tooltip.destroy();
	expect(element.isConnected).toBe(false);
});

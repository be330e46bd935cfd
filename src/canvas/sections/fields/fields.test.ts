/*
 * Plays the engine's part by giving a section its descriptions directly, then works the opened
 * list with key events. It follows the choice to the message that is sent, the focus back to the
 * map, and the marker out of the document.
 */
import { expect, test } from 'vitest';
import { openTestDocument } from '../../../../test/testDocument';
import { ContentControlSection } from './ContentControlSection';

test('a list that opens as soon as its field is known takes the keyboard, and gives it back', async () => {
	const { map, sections, sent } = openTestDocument();
	let focused = 0;
	Object.assign(map, {
		getCursorOverlayContainer: () => document.body,
		focus: () => focused++,
	});
	const section = new ContentControlSection();
	sections.addSection(section);
	section.drawContentControl({ action: 'show', rectangles: '0, 0, 900, 300', items: ['One', 'Two'] });
	section.drawContentControl({ action: 'popup' });
	expect(document.activeElement?.role).toBe('listbox');
	// The list opens at entry 0, so one step down and Enter choose entry 1.
	for (const key of ['ArrowDown', 'Enter']) {
		document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
	}
	expect(sent).toContain('contentcontrolevent type=drop-down selected=1');
	// Polled, because the browser reports the closing of a popover in a later task, and the focus
	// returns only then.
	await expect.poll(() => focused).toBeGreaterThan(0);
	section.drawContentControl({ action: 'hide' });
	expect(document.querySelector('.choice-button')).toBeNull();
});

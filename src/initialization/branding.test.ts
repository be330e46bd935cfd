/*
 * Runs the branding against a page whose elements appear only after it has started, with fake
 * timers in place of the repeated looks for them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { startBranding } from './branding';

afterEach(() => {
	vi.useRealTimers();
	document.body.innerHTML = '';
});

test('the logo, the menu and the about dialog get their names whenever they come', () => {
	vi.useFakeTimers();
	Object.assign(window, { brandProductName: 'Brand', brandProductURL: 'https://a.example/' });
	const release = () => document.dispatchEvent(new KeyboardEvent('keyup', { altKey: true, shiftKey: true }));
	startBranding();
	// No menu links are collected yet, so this release underlines nothing.
	release();
	vi.advanceTimersByTime(1000);
	document.body.innerHTML = `
		<div id="document-header"><a></a></div>
		<ul id="main-menu"><li><a class="top"></a><ul><li><a class="inner"></a></li></ul></li></ul>
		<div id="about-dialog-info"><p id="line"><span id="qfkit-version"></span></p></div>`;
	// One more interval is enough for the pending looks to find the new elements.
	vi.advanceTimersByTime(250);
	release();
	expect(document.querySelector<HTMLElement>('#document-header a')?.dataset.vexatip).toBe('Brand');
	expect(document.querySelector('#line')?.previousElementSibling?.textContent).toBe(
		'built on\u00a0a great technology base',
	);
	const decorations = [...document.querySelectorAll<HTMLElement>('#main-menu a')].map(
		({ style }) => style.textDecoration,
	);
	// Only links directly in the top-level items are underlined, not those of submenus.
	expect(decorations).toEqual(['underline', '']);
});

/*
 * Takes one dialog id through two windows, with frames in place of real ones, and counts how often
 * the owner is told of a close.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { ClosePopoutWindow, FindInPopoutWindows, GetPopoutWindow, OpenPopoutWindow } from './popoutWindows';

afterEach(() => {
	window.ThisIsTheQtApp = window.origOpen = undefined;
	document.body.replaceChildren();
});

/** A frame stands for the app's window. */
function openFrame(): Window {
	const frame = document.createElement('iframe');
	document.body.append(frame);
	return frame.contentWindow!;
}

test('the app is asked to close a window, and the owner hears only of what the user does', () => {
	const closed = vi.fn();
	// Neither property of the app is set yet, so nothing is opened or registered.
	expect(OpenPopoutWindow(7, false, 'Find', closed)).toBeNull();
	window.ThisIsTheQtApp = true;
	window.origOpen = openFrame;

	const first = OpenPopoutWindow(7, false, 'Find', closed)!;
	first.document.body.innerHTML = '<p id="found"></p>';
	expect(GetPopoutWindow('7')).toBe(first);
	expect(FindInPopoutWindows('found')).not.toBeNull();
	ClosePopoutWindow(7);
	expect(first.location.hash).toBe('#druv-dialog-close');
	const second = OpenPopoutWindow(7, true, 'Find', closed)!;
	// The first window was marked as closing, so its late event tells nobody, and the entry for 7
	// stays because it holds the second by now.
	first.dispatchEvent(new Event('pagehide'));
	expect(closed).not.toHaveBeenCalled();
	expect(GetPopoutWindow(7)).toBe(second);

	second.dispatchEvent(new Event('pagehide'));
	expect(closed).toHaveBeenCalledOnce();
	expect(GetPopoutWindow(7)).toBeNull();
});

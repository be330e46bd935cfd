/*
 * Types into one editable box, plays the host's answer through the map and presses Enter, to check
 * that the name taken fits the letters at the caret and isn't just the first of the last answer.
 */
import { expect, test } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { Mention } from './Mention';

test('who types on and presses Enter before the host has answered mentions the one that they mean', () => {
	const { map } = createTestMap();
	new Mention(map, map.signal);
	document.body.innerHTML =
		'<div class="vexa-annotation-textarea" contenteditable="true" tabindex="0"></div>';
	const box = document.body.firstElementChild as HTMLElement;
	box.focus();
	const type = (text: string) => document.execCommand('insertText', false, text);
	const answer = () =>
		map.fire('mentionlist', {
			list: ['Ann', 'Anton'].map((username) => ({ username, profile: 'https://people.example/' })),
		});
	const enter = () =>
		box.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }));
	type('@An');
	answer();
	type('to');
	enter();
	expect(box.textContent).toBe('@Anton\u00a0');
	type('@Ant');
	// Ann comes first in the answer, but only Anton contains "ant" and moves to the top.
	answer();
	enter();
	expect(box.textContent).toBe('@Anton\u00a0@Anton\u00a0');
	// Nobody is called so.
	type('@An');
	answer();
	type('x');
	// True means that nobody prevented the key, so Enter stays with the comment.
	expect(enter()).toBe(true);
});

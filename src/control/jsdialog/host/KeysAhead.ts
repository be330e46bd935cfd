/**
 * Who presses a button in a window of the server's, or uses a row of a list, goes on typing, and only the answer tells
 * where that leads: to a field that comes later, or out of the window. The keys go there as if they had just been pressed.
 */

import { isTextField } from '../../../dom/textFields';

/** Milliseconds that the server has for its answer. What is typed later is meant for what the person sees. */
export const ANSWER_TIME = 2000;

/** Without a letter before them, these may still be for the window. */
const others: Readonly<Record<string, number>> = { Backspace: 8, Tab: 9, Enter: 13 };

export class KeysAhead {
	private keys: string[] = [];
	private begunAt = Number.NEGATIVE_INFINITY;
	/** It would be pressed again, or do nothing with them: there the keys wait. */
	private button?: Element;

	constructor(container: HTMLElement) {
		container.addEventListener('mousedown', () => this.take());
		container.addEventListener('keydown', (event) => this.onKey(event), { capture: true });
		container.addEventListener('focusin', ({ target }) => {
			if (!this.button || target === this.button) return;
			const keys = this.take();
			// Once the field is ready: its text may be about to be selected.
			if (keys.length) queueMicrotask(() => pressAgain(keys));
		});
	}

	/** The server has been told of something that may lead elsewhere. */
	begin(): void {
		// Keys that were pressed since the last time can't have been for this window either.
		if (!this.isWaiting) this.keys = [];
		this.begunAt = performance.now();
		const { activeElement } = document;
		this.button = activeElement instanceof HTMLButtonElement ? activeElement : undefined;
	}

	/** Those that nobody has had yet. */
	take(): string[] {
		const keys = this.isWaiting ? this.keys : [];
		this.keys = [];
		this.begunAt = Number.NEGATIVE_INFINITY;
		this.button = undefined;
		return keys;
	}

	private get isWaiting(): boolean {
		return performance.now() - this.begunAt < ANSWER_TIME;
	}

	private onKey(event: KeyboardEvent): void {
		const { key, target, isComposing, ctrlKey, altKey, metaKey } = event;
		const isCommand = (ctrlKey || altKey || metaKey) && !event.getModifierState('AltGraph');
		if (!this.isWaiting || isCommand || isComposing) return;
		const isForWindow = !this.keys.length && (key === ' ' || !isLetter(key));
		if (isForWindow || !(isLetter(key) || key in others)) return;
		this.keys.push(key);
		if (target !== this.button) return;
		event.preventDefault();
		event.stopPropagation();
	}
}

const isLetter = (key: string) => [...key].length === 1;

/** In the field that has the focus. A key may lead on to the next one. */
export function pressAgain(keys: readonly string[]): void {
	for (const key of keys) {
		const field = document.activeElement as HTMLElement;
		if (!isTextField(field)) return;
		if (isLetter(key)) document.execCommand('insertText', false, key);
		else if (key === 'Backspace') document.execCommand('delete');
		else {
			const options = { key, keyCode: others[key], bubbles: true, cancelable: true };
			const isUsed = !field.dispatchEvent(new KeyboardEvent('keydown', options));
			if (isUsed || key !== 'Enter') continue;
			const inputType = 'insertParagraph';
			field.dispatchEvent(new InputEvent('beforeinput', { inputType, bubbles: true, cancelable: true }));
		}
	}
}

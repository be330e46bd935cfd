/**
 * What people type, paste and delete in a rich text, as events for the engine. The browser changes nothing there by
 * itself, except while an input method composes.
 */

import { app } from '../../../core/app';
import { Browser } from '../../../dom/Browser';
import { isComposing, toVYXKeyCode } from '../../../map/handler/keyTables';
import type { EditEngineKey } from '../../../protocol/dialogs/richTexts';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';
import type { WidgetElement } from '../../jsdialog/builder/widgetTypes';

/** These do nothing by themselves, and F6 leads to the document and the bar. */
const passingKeys = new Set(['Shift', 'Control', 'Alt', 'AltGraph', 'Meta', 'CapsLock', 'Dead', 'F6']);

/** Text that comes with a place of its own. */
const placedInputs = new Set(['insertFromDrop', 'insertReplacementText']);

export class RichTextInput {
	/** An input method is at work in the text. */
	isComposing = false;
	/** It began with text that was there, which is gone in any case. */
	private replacesText = false;
	/** The key that was sent last, until the browser has done whatever else it does about it. */
	private sentKey?: KeyboardEvent;

	constructor(
		private readonly element: WidgetElement,
		private readonly send: (action: string, data: object) => void,
		/** What comes next doesn't go where the caret is. */
		private readonly sendPlace: (place: AbstractRange) => void,
		/** An input method has given up. */
		private readonly onCancelled: () => void,
	) {
		element.addEventListener('keydown', (event) => this.onKeyDown(event));
		element.addEventListener('keyup', () => this.forgetKey());
		element.addEventListener('beforeinput', (event) => this.onBeforeInput(event));
		element.addEventListener('compositionend', ({ data }) => this.onComposed(data));
		element.addEventListener('paste', (event) => this.onPaste(event));
		element.addEventListener('cut', (event) => this.onCut(event));
		// It would be taken away here, and come to nothing there.
		element.addEventListener('dragstart', (event) => event.preventDefault());
	}

	private onKeyDown(event: KeyboardEvent): void {
		this.forgetKey();
		if (isComposing(event) || passingKeys.has(event.key) || isForClipboard(event)) return;
		event.preventDefault();
		// The client has shortcuts of its own for some of them.
		event.stopPropagation();
		this.send('key', readKey(event));
		this.sentKey = event;
		app.timerRegistry.setTimeout('richtextkey', () => {
			if (this.sentKey === event) this.forgetKey();
		});
	}

	private forgetKey(): void {
		this.sentKey = undefined;
	}

	/** Without a key: from an on-screen keyboard, a correction, or dropped there. */
	private onBeforeInput(event: InputEvent): void {
		event.preventDefault();
		const { inputType, data, dataTransfer } = event;
		const [place] = event.getTargetRanges();
		if (inputType.includes('Composition')) {
			if (!this.isComposing) this.onComposing(place);
			return;
		}
		if (this.sentKey) {
			this.forgetKey();
			return;
		}
		const text = data ?? dataTransfer?.getData('text/plain');
		if (inputType === 'insertParagraph') this.press(VYXKey.RETURN);
		else if (inputType === 'insertLineBreak') this.press(VYXKey.RETURN | VYXModifier.SHIFT);
		else if (inputType.startsWith('insert') && text) {
			if (placedInputs.has(inputType) && place) this.sendPlace(place);
			this.sendText(text);
		} else if (inputType.startsWith('delete')) {
			this.press(inputType.includes('Forward') ? VYXKey.DELETE : VYXKey.BACKSPACE);
		}
	}

	private onComposing(place?: AbstractRange): void {
		this.isComposing = true;
		this.replacesText = place !== undefined && !place.collapsed;
		// A word that it corrects isn't selected.
		if (this.replacesText) this.sendPlace(place!);
	}

	private onComposed(text: string): void {
		this.isComposing = false;
		if (text) this.sendText(text);
		else if (this.replacesText) this.press(VYXKey.DELETE);
		else this.onCancelled();
	}

	private onPaste(event: ClipboardEvent): void {
		event.preventDefault();
		const { element } = this;
		this.sendText(element.editEnginePendingPasteText ?? event.clipboardData?.getData('text/plain'));
		element.editEnginePendingPasteText = undefined;
	}

	private onCut(event: ClipboardEvent): void {
		event.preventDefault();
		const text = this.element.ownerDocument.getSelection()?.toString();
		if (!text) return;
		event.clipboardData?.setData('text/plain', text);
		this.press(VYXKey.DELETE);
	}

	private press(keyCode: number): void {
		this.send('key', { keyCode, charCode: 0, repeat: 0 } satisfies EditEngineKey);
	}

	private sendText(text?: string): void {
		if (text) this.send('text', { text });
	}
}

/** The browser makes events of their own of them. */
function isForClipboard({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): boolean {
	if (!(ctrlKey || metaKey) || altKey) return false;
	return (shiftKey ? ['v'] : ['x', 'c', 'v']).includes(key.toLowerCase());
}

function readKey(event: KeyboardEvent): EditEngineKey {
	// As in the document.
	if (event.key === 'F10' && event.shiftKey) return { keyCode: VYXKey.CONTEXTMENU, charCode: 0, repeat: 0 };
	const isLetter = [...event.key].length === 1;
	const hasCtrl = event.ctrlKey || event.metaKey;
	// Some systems tell of it as Ctrl and Alt, and on a Mac it is the Option key.
	const isAltGr =
		isLetter && (event.getModifierState('AltGraph') || (Browser.mac && event.altKey && !hasCtrl));
	const isCtrl = hasCtrl && !isAltGr;
	const held = [
		!isAltGr && event.shiftKey && VYXModifier.SHIFT,
		isCtrl && VYXModifier.CTRL,
		!isAltGr && event.altKey && VYXModifier.ALT,
	];
	return {
		keyCode: held.reduce<number>((code, modifier) => code | Number(modifier), toVYXKeyCode(event.keyCode)),
		charCode: isLetter && !isCtrl ? event.key.codePointAt(0)! : 0,
		repeat: event.repeat ? 1 : 0,
	};
}

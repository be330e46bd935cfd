/**
 * `map.screenReading`: reading the document out. A screen reader needs a text input that holds the paragraph with the
 * caret, and the server has to send it. The user's choice is a preference; it can be locked on.
 */

import { app } from '../../core/app';
import { TextInput } from '../../layer/marker/TextInput';
import { a11yState, type DocumentType } from '../../protocol/session';
import type { DocumentView } from '../DocumentView';

const PREFERENCE = 'accessibilityState';

export class ScreenReading {
	/** The document is read out, or will be as soon as the text input for it is there. */
	private isOn = false;
	private locked = false;

	constructor(private readonly map: DocumentView) {}

	/** It can't be switched off. */
	get isLocked(): boolean {
		return this.locked;
	}

	/** Drawings keep the plain text input whatever the user prefers. */
	isOfferedFor(docType: DocumentType | undefined): boolean {
		const hasInput = app.definitions.a11yTextInput !== undefined;
		return hasInput && docType !== undefined && docType !== 'drawing';
	}

	/** Reads the document out from the start, for who wants it. */
	begin(docType: DocumentType): void {
		const isWanted = window.enableAccessibility && window.prefs.getBoolean(PREFERENCE);
		this.switch(isWanted && this.isOfferedFor(docType));
	}

	/** Keeps the user's choice for this document and the next ones. */
	choose(enable: boolean): void {
		window.prefs.set(PREFERENCE, enable);
		this.map.fire('a11ystatechanged');
		const isOn = enable && this.isOfferedFor(this.map.getDocType());
		if (this.map._textInput && this.isOn !== isOn) this.switch(isOn);
	}

	toggle(): void {
		if (!this.locked) this.choose(!window.prefs.getBoolean(PREFERENCE));
	}

	/** Switches it on for good. */
	lock(): void {
		if (this.locked) return;
		this.choose(true);
		this.locked = true;
		this.map.fire('a11ystatechanged');
	}

	/** Lets people switch it off again. Until they do, it stays as it is. */
	unlock(): void {
		if (!this.locked) return;
		this.locked = false;
		this.map.fire('a11ystatechanged');
	}

	/** Has the server send what is read. It begins with the paragraph that has the caret. */
	tellServer(enable: boolean): void {
		app.socket.sendMessage(a11yState.write(String(enable)));
	}

	private switch(enable: boolean): void {
		this.isOn = enable;
		if (enable) {
			this.useReadableInput();
			return;
		}
		if (this.waitsForInputMethod()) return;
		this.tellServer(false);
		if (this.map._textInput.hasAccessibilitySupport()) this.replaceInput(new TextInput());
	}

	/** Until it has been loaded, people write in the plain one, and the server has nothing to report. */
	private async useReadableInput(): Promise<void> {
		try {
			const { A11yTextInput } = await app.definitions.a11yTextInput!();
			if (!this.isOn || this.map._textInput.hasAccessibilitySupport()) return;
			if (this.waitsForInputMethod()) return;
			this.replaceInput(new A11yTextInput());
			this.tellServer(true);
		} catch (failure) {
			app.console.error('The text input for screen readers could not be loaded:', failure);
		}
	}

	/** An input method ends its text in the element where it began it. Only then another one takes over. */
	private waitsForInputMethod(): boolean {
		const { _isComposing, _textArea } = this.map._textInput;
		const goOn = () => this.switch(this.isOn);
		if (_isComposing) _textArea.addEventListener('compositionend', goOn, { once: true });
		return _isComposing;
	}

	private replaceInput(input: TextInput): void {
		const { map } = this;
		const before = map._textInput;
		const hadFocus = before.hasFocus();
		// Beside the caret, where input methods open their lists.
		input._textArea.style.cssText = before._textArea.style.cssText;
		map.removeLayer(before);
		map._textInput = input;
		map.addLayer(input);
		// The permission was announced to the one before.
		input.enable();
		if (hadFocus) input.focus();
		input.showCursor();
	}
}

/**
 * Reading the document out. A screen reader needs a text input that holds the paragraph with the caret, and
 * the server has to send it. The user's choice is a preference; it can be locked on.
 */

import { app } from '../../core/app';
import { TextInput } from '../../layer/marker/TextInput';
import { a11yState, type DocumentType } from '../../protocol/session';
import type { DocumentView } from '../DocumentView';

const PREFERENCE = 'accessibilityState';

export const screenReading = {
	/** Drawings keep the plain text input whatever the user prefers. */
	supportsScreenReading(this: DocumentView, docType: DocumentType | undefined): boolean {
		const hasInput = app.definitions.a11yTextInput !== undefined;
		return hasInput && docType !== undefined && docType !== 'drawing';
	},

	/**
	 * Makes the text input, as soon as the first status message has come. The layer that is added after it
	 * announces the permission that lets it take input.
	 */
	initTextInput(this: DocumentView, docType: DocumentType): void {
		const wanted = window.enableAccessibility && window.prefs.getBoolean(PREFERENCE);
		const enable = wanted && this.supportsScreenReading(docType);
		this._textInput = new TextInput();
		this.addLayer(this._textInput);
		this._readOut(enable);
	},

	_readOut(this: DocumentView, enable: boolean): void {
		this._isReadOut = enable;
		if (enable) {
			this._useReadableInput();
			return;
		}
		if (this._waitsForInputMethod()) return;
		this.setupCoreAccessibility(false);
		if (this._textInput.hasAccessibilitySupport()) this._replaceTextInput(new TextInput());
	},

	/** Until it has been loaded, people write in the plain one, and the server has nothing to report. */
	async _useReadableInput(this: DocumentView): Promise<void> {
		try {
			const { A11yTextInput } = await app.definitions.a11yTextInput!();
			if (!this._isReadOut || this._textInput.hasAccessibilitySupport()) return;
			if (this._waitsForInputMethod()) return;
			this._replaceTextInput(new A11yTextInput());
			this.setupCoreAccessibility(true);
		} catch (failure) {
			app.console.error('The text input for screen readers could not be loaded:', failure);
		}
	},

	/** An input method ends its text in the element where it began it. Only then another one takes over. */
	_waitsForInputMethod(this: DocumentView): boolean {
		const { _isComposing, _textArea } = this._textInput;
		const goOn = () => this._readOut(this._isReadOut);
		if (_isComposing) _textArea.addEventListener('compositionend', goOn, { once: true });
		return _isComposing;
	},

	_replaceTextInput(this: DocumentView, input: TextInput): void {
		const hadFocus = this._textInput.hasFocus();
		// Beside the caret, where input methods open their lists.
		input._textArea.style.cssText = this._textInput._textArea.style.cssText;
		this.removeLayer(this._textInput);
		this._textInput = input;
		this.addLayer(input);
		// The permission was announced to the one before.
		input.enable();
		if (hadFocus) input.focus();
		input.showCursor();
	},

	/** Once it is on, the server begins with the paragraph that has the caret. */
	setupCoreAccessibility(this: DocumentView, enable: boolean): void {
		app.socket.sendMessage(a11yState.write(String(enable)));
	},

	/** The user's choice, for this document and the next ones. */
	setAccessibilityState(this: DocumentView, enable: boolean): void {
		window.prefs.set(PREFERENCE, enable);
		this.fire('a11ystatechanged');
		const wanted = enable && this.supportsScreenReading(this.getDocType());
		if (this._textInput && this._isReadOut !== wanted) this._readOut(wanted);
	},

	toggleAccessibilityState(this: DocumentView): void {
		if (!this._lockAccessibilityOn) this.setAccessibilityState(!window.prefs.getBoolean(PREFERENCE));
	},

	lockAccessibilityOn(this: DocumentView): void {
		this.setAccessibilityState(true);
		this._lockAccessibilityOn = true;
		this.fire('a11ystatechanged');
	},

	/** Without the lock, screen reading stays as it is and can be switched off. */
	setAccessibilityLock(this: DocumentView, locked: boolean): void {
		if (locked === this._lockAccessibilityOn) return;
		if (locked) {
			this.lockAccessibilityOn();
			return;
		}
		this._lockAccessibilityOn = false;
		this.fire('a11ystatechanged');
	},
};

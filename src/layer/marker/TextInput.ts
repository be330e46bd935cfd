/**
 * The hidden editable element that has the focus while people work in the document: whatever they type, on a
 * keyboard, with an input method or by voice, the browser writes into it. Each change of its text becomes a
 * message, so a corrected word or a dead key needs no rule of its own. The keyboard handler takes the keys
 * that write nothing.
 */

import { sendInput } from '../../app/connection/sendInput';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { Browser } from '../../dom/Browser';
import type { DocumentView } from '../../map/DocumentView';
import { removeTextContext, textInput } from '../../protocol/input';
import { Layer } from '../Layer';
import type { KeyMessageType } from '../tile/messages/inputMessages';
import { findChange } from './textChange';
import './TextInput.css';

/**
 * The text begins with a blank and ends with another kind of blank, which no keyboard has, and what is typed
 * stands between. So there is always something for Backspace and Delete to take, which is how they are noticed.
 */
export const START = ' ';
export const END = '\u2008';

/** Corrections reach back a few words. A longer text is forgotten at the next blank. */
const LONGEST_TEXT = 500;

export class TextInput extends Layer {
	declare _map: DocumentView;

	readonly _textArea = document.createElement('div');
	/** What was typed since the caret was last moved, as the server has it. */
	_typed = '';
	/** The deletion under way has reached the document already. */
	private _ignoreNextBackspace = false;
	/** The on-screen keyboard is to open when the caret shows. */
	private _keyboardRequest?: 'waiting' | 'due';
	/** An input method is at work on the text before the caret. */
	_isComposing = false;
	/** It shows on the page, for the debug panel. */
	_isDebugOn = false;

	constructor() {
		super();
		const area = this._textArea;
		area.className = 'vexa-text-input';
		area.tabIndex = 0;
		area.role = 'textbox';
		area.ariaMultiLine = 'true';
		area.ariaLabel = _('Document text');
		area.spellcheck = false;
		// The blank before the caret would look like the start of a sentence.
		area.autocapitalize = 'none';
		this._setEditable(false);

		area.addEventListener('beforeinput', (event) => this._onBeforeInput(event));
		area.addEventListener('input', (event) => this._onInput(event as InputEvent));
		area.addEventListener('compositionstart', () => {
			this._isComposing = true;
		});
		area.addEventListener('compositionend', () => {
			this._isComposing = false;
			this._sendChange();
		});
		area.addEventListener('focus', () => this._reset());
		area.addEventListener('cut', () => this._afterOtherInput());
		area.addEventListener('paste', () => this._afterOtherInput());
	}

	override onAdd(_map: DocumentView): void {
		document.getElementById('document-container')?.append(this._textArea);
		app.events.on('updatepermission', ({ detail }) => this._setEditable(detail.perm === 'edit'), this.signal);
	}

	override onRemove(_map: DocumentView): void {
		this._textArea.remove();
	}

	// --- The focus, and the on-screen keyboard of phones and tablets

	/** `acceptInput` opens or closes the on-screen keyboard; without it, the keyboard stays as it is. */
	focus(acceptInput?: boolean): void {
		if (window.keyboard.isOnScreen()) {
			// A keyboard that is away would come with the focus, as when a finger has only moved the document.
			if (!this.hasFocus()) acceptInput ??= false;
			// One that the user has put away comes back only with the focus.
			if (acceptInput) this.blur();
		}
		if (acceptInput !== undefined) this._setAcceptInput(acceptInput);
		// In a framed page the element can have the focus while the frame has not.
		if (!this.hasFocus() || !document.hasFocus()) this._textArea.focus({ preventScroll: true });
	}

	blur(): void {
		this._textArea.blur();
	}

	/** The page's focused element while the document has the keyboard. */
	activeElement(): HTMLElement {
		return this._textArea;
	}

	hasFocus(): boolean {
		return document.activeElement === this._textArea;
	}

	_setAcceptInput(accept: boolean): void {
		const mode = accept ? '' : 'none';
		if (this._textArea.inputMode !== mode) this._textArea.inputMode = mode;
	}

	canAcceptKeyboardInput(): boolean {
		return this._textArea.isContentEditable && this._textArea.inputMode !== 'none' && this.hasFocus();
	}

	requestKeyboardWhenCaretAppears(): void {
		this._keyboardRequest = 'waiting';
	}

	cancelKeyboardRequest(): void {
		this._keyboardRequest = undefined;
	}

	caretAppeared(): void {
		if (this._keyboardRequest) this._keyboardRequest = 'due';
	}

	/** Whether the keyboard is to open now. */
	takeKeyboardRequest(): boolean {
		const isDue = this._keyboardRequest === 'due';
		if (isDue) this._keyboardRequest = undefined;
		return isDue;
	}

	// --- Whether it takes text

	enable(): void {
		this._setEditable(this._map.isEditMode());
	}

	disable(): void {
		this._setEditable(false);
	}

	/** It keeps the focus either way: keys that only move the view come through it too. */
	private _setEditable(editable: boolean): void {
		this._textArea.contentEditable = String(editable);
		this._textArea.toggleAttribute('disabled', !editable);
		this._textArea.ariaDisabled = editable ? null : 'true';
	}

	// --- The caret

	/** Whether it holds the paragraph with the caret, for screen readers. */
	hasAccessibilitySupport(): boolean {
		return false;
	}
	/** Only screen readers have use for it. */
	_announce(_text: string): void {}
	/** Left or Right beside a picture in the paragraph, where the document has no place for the caret. */
	stepOverAnchoredImage(_direction: -1 | 1, _event: KeyboardEvent): boolean {
		return false;
	}
	/** A key went to the document; `sequence` is the number of its message. */
	noteKeySequence?(key: number, sequence: number, type: KeyMessageType): void;

	showCursor(): void {
		const marker = this._map._docLayer?._cursorMarker;
		if (marker && !marker.isDomAttached()) marker.add();
	}

	hideCursor(): void {
		const marker = this._map._docLayer?._cursorMarker;
		if (marker?.isDomAttached()) marker.remove();
	}

	/**
	 * Follows the caret, or the cell where the next letter begins a text. It stays within the canvas: the browser
	 * would scroll the page to it.
	 */
	update(): void {
		const { textCursor } = app.file;
		const { cellCursor } = app.tavlo;
		const isInCell = cellCursor.visible && !textCursor.visible;
		const { v1X, v1Y, cHeight } = (isInCell ? cellCursor : textCursor).rectangle;
		const { width, height } = app.sectionContainer;
		const x = app.sectionContainer.mirrorOnRTLSheet(v1X);
		const place = (position: number, end: number) => Math.max(0, Math.min(position, end)) / app.dpiScale;
		const { style } = this._textArea;
		style.transform = `translate(${place(x, width)}px, ${place(v1Y, height - cHeight * app.dpiScale)}px)`;
		style.height = `${cHeight}px`;
	}

	/** Shows what it holds, and where. */
	debug(on: boolean): void {
		this._isDebugOn = on;
		this._textArea.classList.toggle('shown', on);
		this.update();
	}

	// --- What is typed

	_onBeforeInput(event: InputEvent): void {
		this._ignoreNextBackspace = false;
		if (Browser.mobile && this._isCursorAtBeginning()) this._handleMisplacedCursorAtBeginning(event);
		switch (event.inputType) {
			case 'insertText':
				// A letter leaves before the browser lays it out. `_sendChange` then finds nothing left to do.
				if (!event.data || event.isComposing) break;
				this._sendText(event.data);
				this._noteTyped(event.data);
				break;
			case 'insertParagraph':
			case 'insertLineBreak':
				event.preventDefault();
				this._map.keyboard.pressEnter(event.inputType === 'insertLineBreak');
				break;
			// The browser's own menu, or a phone that is shaken.
			case 'historyUndo':
			case 'historyRedo':
				event.preventDefault();
				// Browsers undo here too what people have done before they went to another field.
				if (this.hasFocus()) this._map.keyboard.undoOrRedo(event.inputType === 'historyUndo');
		}
	}

	_noteTyped(text: string): void {
		this._typed += text;
	}

	private _isCursorAtBeginning(): boolean {
		return getSelection()?.isCollapsed === true && getSelection()?.anchorOffset === 0;
	}

	/** Some on-screen keyboards put the caret before everything, where a Backspace would come to nothing. */
	_handleMisplacedCursorAtBeginning(event: InputEvent): void {
		app.console.log('Oh dear, gboard sabotaged our cursor position, fixing');
		if (event.inputType === 'deleteContentBackward') {
			this._removeTextContent(1, 0);
			this._ignoreNextBackspace = true;
		}
		// What the event does comes after this, at the right place.
		this._reset();
	}

	private _onInput({ inputType }: InputEvent): void {
		// Safari takes the composed text away before it puts the final one there.
		if (inputType !== 'deleteCompositionText') this._sendChange();
	}

	/** Brings the document up to what the element holds now. */
	_sendChange(): void {
		const text = this._textArea.textContent;
		const keptStart = text.startsWith(START);
		const keptEnd = text.includes(END);
		// Some browsers write behind the end, as when the focus comes here with the letter.
		const typed = text.slice(keptStart ? 1 : 0).replace(END, '');
		const isBehindEnd = keptEnd && !text.endsWith(END) && !this._isComposing;
		const { removed, inserted } = findChange(this._typed, typed);
		this._typed = typed;

		const before = removed + (keptStart || this._ignoreNextBackspace ? 0 : 1);
		const after = keptEnd ? 0 : 1;
		if (before || after) this._removeTextContent(before, after);
		if (inserted) this._sendText(inserted);
		const isLong = typed.length > LONGEST_TEXT && typed.endsWith(' ');
		if (!keptStart || !keptEnd || isBehindEnd || isLong) this._reset();
	}

	_sendText(text: string): void {
		if (this._windowId() === 0) app.definitions.objects?.selection.beginTheEditByTyping(text);
		const id = String(this._windowId());
		const send = (typed: string) => this._send(textInput.write({ id, text: typed }));
		const { typedTextWait } = this._map._debug;
		if (typedTextWait) typedTextWait.add(text, send);
		else send(text);
	}

	_removeTextContent(before: number, after: number): void {
		if (this._map._debug.logKeyboardEvents) app.console.log(`Remove ${before} before, and ${after} after`);
		this._send(removeTextContext.write({ id: String(this._windowId()), before, after }));
	}

	/** The letter shows at once, ahead of the answer: `Socket.sendMessage` tells the renderer of it, which lays it on. */
	private _send(message: string): void {
		sendInput(message);
		this._followMyCursor();
	}

	/** Who changes something wants to see it, and follows nobody else any more. */
	_followMyCursor(): void {
		const { _docLayer, userList } = this._map;
		// What is typed in a dialog that the server paints moves no caret of the document.
		if (this._map.getWinId() !== 0) return;
		if (_docLayer._viewId === undefined || _docLayer._viewFollowsOwnCursor()) return;
		userList.followUser(_docLayer._viewId, false);
		// Also where the caret stays, as before text that is deleted.
		_docLayer.followNextCursorJump();
	}

	/** A form control that holds the caret has a window of its own. */
	private _windowId(): number | string {
		return app.file.textCursor.formWindow ?? this._map.getWinId();
	}

	/** The user has moved the caret or changed the text by other means than typing. */
	_afterOtherInput(): void {
		this._emptyArea();
		this._followMyCursor();
	}

	/** What was typed before isn't at the caret any more, so nothing may correct it. */
	_emptyArea(): void {
		if (this._typed) this._reset();
	}

	_reset(): void {
		this._typed = '';
		this._textArea.textContent = START + END;
		if (this.hasFocus()) getSelection()?.collapse(this._textArea.firstChild, START.length);
	}
}

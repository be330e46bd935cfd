/**
 * The text input for people with a screen reader. It holds the paragraph with the caret, so the screen reader
 * finds there what it reads out. The browser moves the caret in it with Left and Right, as the document does;
 * everything else follows the server's reports.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { a11yState } from '../../protocol/session';
import type { KeyMessageType } from '../tile/messages/inputMessages';
import type { AccessibleInput } from './AccessibleInput';
import { END, START, TextInput } from './TextInput';
import { findChange } from './textChange';

/** Milliseconds for which a new paragraph is described beside its text. */
const DESCRIBED_TIME = 1000;

interface FocusedParagraph {
	content: string;
	start: number;
	end: number;
	headingLevel: number;
}

/** An own input that no report reflects yet. `step` is how far the caret went here, NaN where only the server knows. */
export interface InputAhead {
	sequence: number;
	step: number;
}

export class A11yTextInput extends TextInput implements AccessibleInput {
	/** The paragraph between the blanks that stand around it, as the server has it. */
	private _text = START + END;
	/** The selection in it, or the caret. */
	private _start = START.length;
	private _end = START.length;
	private _isComposing = false;
	/** Came while the area was ahead of it. */
	private _heldBack?: FocusedParagraph;
	_inputsAhead: InputAhead[] = [];
	private _timeoutForA11yDescription?: ReturnType<typeof setTimeout>;

	constructor() {
		super();
		this._textArea.addEventListener('compositionstart', () => {
			this._isComposing = true;
			this._readSelection();
		});
		this._textArea.addEventListener('compositionend', () => {
			this._isComposing = false;
			this._showHeldBack();
		});
	}

	override hasAccessibilitySupport(): boolean {
		return true;
	}

	/** The server answers with it whenever it is told that the document is read out. */
	override _requestFocusedParagraph(): void {
		app.socket.sendMessage(a11yState.write('true'));
	}

	// --- What is typed

	override _onBeforeInput(event: InputEvent): void {
		// A correction selects the word that it replaces, and the document's caret stays where it was.
		if (!this._isComposing && event.inputType !== 'insertReplacementText') this._readSelection();
		super._onBeforeInput(event);
	}

	/** The browser does at the right place what it was about to do. */
	override _handleMisplacedCursorAtBeginning(): void {
		this._placeSelection();
	}

	override _noteTyped(text: string): void {
		this._text = this._text.slice(0, this._start) + text + this._text.slice(this._end);
		this._start += text.length;
		this._end = this._start;
	}

	override _sendChange(): void {
		const text = this._textArea.textContent;
		if (text === this._text) return;
		const before = this._text.slice(0, this._start);
		const after = this._text.slice(this._end);
		const hadSelection = this._start < this._end;
		// The caret tells which of several equal letters is gone.
		const behindCaret = text.length - (this._selectionInArea()?.end ?? text.length);
		const kept = Math.min(behindCaret, sameAtEnd(after, text));
		const { removed, inserted } = findChange(before, text.slice(0, text.length - kept));
		const removedBehind = findChange(after.slice(0, after.length - kept), '').removed;
		const keptBefore = text.length - kept - inserted.length;

		this._text = (keptBefore ? '' : START) + text + (kept ? '' : END);
		this._start = this._end = text.length - kept + (keptBefore ? 0 : START.length);
		// Text that takes the place of the selection needs no deletion.
		if (removed || removedBehind) this._removeTextContent(removed, removedBehind);
		else if (hadSelection && !inserted) this._removeTextContent(1, 0);
		if (inserted) this._sendText(inserted);
		if (this._text !== text) this._reset();
	}

	override _sendText(text: string): void {
		super._sendText(text);
		this._inputsAhead.push({ sequence: app.file.inputSequence, step: text.length });
	}

	override _removeTextContent(before: number, after: number): void {
		super._removeTextContent(before, after);
		this._inputsAhead.push({ sequence: app.file.inputSequence, step: -before });
	}

	override noteKeySequence(_key: number, sequence: number, _type: KeyMessageType): void {
		this._inputsAhead.push({ sequence, step: Number.NaN });
	}

	/** The own inputs that come after the newest one that a report reflects. */
	_takeInputsAfter(sequence: number): InputAhead[] {
		this._inputsAhead = this._inputsAhead.filter((input) => input.sequence > sequence);
		if (!this._inputsAhead.length) return [];
		const known = new Set(this._inputsAhead.map((input) => input.sequence));
		let next = sequence + 1;
		while (known.has(next)) next++;
		// Something else went out between them, such as a click.
		const isGap = next <= app.file.inputSequence;
		return isGap ? [...this._inputsAhead, { sequence: next, step: Number.NaN }] : this._inputsAhead;
	}

	// --- What the server reports

	onAccessibilityFocusChanged(
		...[content, position, start, end, , , , , , , headingLevel]: Parameters<
			Required<AccessibleInput>['onAccessibilityFocusChanged']
		>
	): void {
		this._takeParagraph(content, position, start, end, headingLevel);
	}

	setA11yFocusedParagraph(
		...[content, position, start, end, , , , , headingLevel]: Parameters<
			AccessibleInput['setA11yFocusedParagraph']
		>
	): void {
		this._takeParagraph(content, position, start, end, headingLevel);
	}

	onAccessibilityCaretChanged(position: number, inputSequence: number): void {
		this._takeSelection(position, position, inputSequence);
	}

	onAccessibilityTextSelectionChanged(start: number, end: number, inputSequence: number): void {
		this._takeSelection(start, end, inputSequence);
	}

	setA11yCaretPosition(position: number): void {
		this._takeSelection(position, position, app.file.inputSequence);
	}

	// Cells and selected objects are told of where they are shown.
	onAccessibilityFocusedCellChanged(): void {}
	onAccessibilityEditingInSelectionState(): void {}
	onAccessibilitySelectionChanged(): void {}

	private _takeParagraph(
		content: string,
		position: number,
		start: number,
		end: number,
		headingLevel: number,
	): void {
		const selection = start < end ? { start, end } : { start: position, end: position };
		this._heldBack = { content, headingLevel, ...selection };
		this._showHeldBack();
	}

	/** What is typed stands in the area already. A report from before it would take it out again. */
	private _showHeldBack(): void {
		const paragraph = this._heldBack;
		const isTypedAhead = this._inputsAhead.some(({ step }) => !Number.isNaN(step));
		if (!paragraph || this._isComposing || isTypedAhead) return;
		this._heldBack = undefined;
		this._updateArea(paragraph);
	}

	private _takeSelection(start: number, end: number, inputSequence: number): void {
		if (this._heldBack) Object.assign(this._heldBack, { start, end });
		// The browser's caret is where the newest key has put it, and a later report tells of that.
		const isBehind = this._takeInputsAfter(inputSequence || app.file.inputSequence).length > 0;
		if (this._heldBack) this._showHeldBack();
		else if (!isBehind && !this._isComposing) this._select(start, end);
	}

	// --- The area

	private _updateArea(paragraph: FocusedParagraph): void {
		const description = this._setArea(paragraph);
		if (description === null) return;
		clearTimeout(this._timeoutForA11yDescription);
		this._textArea.ariaDescription = description;
		// Said once, and not again with each move of the caret.
		this._timeoutForA11yDescription = setTimeout(() => {
			this._textArea.ariaDescription = null;
		}, DESCRIBED_TIME);
	}

	/** Gives what is to be said of a new text beside its words, and null where the text was there already. */
	private _setArea({ content, start, end, headingLevel }: FocusedParagraph): string | null {
		const text = START + content + END;
		const isNew = text !== this._text;
		this._text = text;
		this._select(start, end);
		if (!isNew) return null;
		return headingLevel > 0 ? _('Heading %1').replace('%1', String(headingLevel)) : '';
	}

	private _select(start: number, end: number): void {
		const last = this._text.length - END.length;
		this._start = Math.min(start + START.length, last);
		this._end = Math.min(end + START.length, last);
		this._reset();
	}

	/** Writes only what differs: a screen reader speaks up at each change. */
	override _reset(): void {
		if (this._textArea.textContent !== this._text) this._textArea.textContent = this._text;
		this._placeSelection();
	}

	private _placeSelection(): void {
		const node = this._textArea.firstChild;
		const current = this._selectionInArea();
		if (!node || !this.hasFocus() || (current?.start === this._start && current.end === this._end)) return;
		getSelection()?.setBaseAndExtent(node, this._start, node, this._end);
	}

	/** Where the browser's own keys have put the caret, but for the blanks around the paragraph. */
	private _readSelection(): void {
		const selection = this._selectionInArea();
		if (!selection) return;
		const { start, end } = selection;
		const last = this._text.length - END.length;
		// Left at the start of the paragraph leads out of it.
		this._start = Math.min(Math.max(start, START.length), last);
		this._end = Math.min(Math.max(end, START.length), last);
		this._placeSelection();
	}

	private _selectionInArea(): { start: number; end: number } | undefined {
		const selection = getSelection();
		if (!selection?.rangeCount || !this._textArea.contains(selection.anchorNode)) return undefined;
		const range = selection.getRangeAt(0);
		const toStart = document.createRange();
		toStart.setStart(this._textArea, 0);
		toStart.setEnd(range.startContainer, range.startOffset);
		const start = toStart.toString().length;
		return { start, end: start + range.toString().length };
	}

	override onRemove(...args: Parameters<TextInput['onRemove']>): void {
		clearTimeout(this._timeoutForA11yDescription);
		super.onRemove(...args);
	}
}

function sameAtEnd(a: string, b: string): number {
	let same = 0;
	while (same < a.length && a.at(-1 - same) === b.at(-1 - same)) same++;
	return same;
}

/**
 * The text input for people with a screen reader. It holds the paragraph with the caret, so the screen reader
 * finds there what it reads out. The browser moves the caret in it with Left and Right, as the document does;
 * everything else follows the server's reports.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { CommentAnchor, TextFormat } from '../../protocol/accessibility';
import { QFButtons } from '../../protocol/modifiers';
import type { KeyMessageType } from '../tile/messages/inputMessages';
import type { InlineElements } from '../tile/notices/inlineElements';
import type { AccessibleInput, Surroundings } from './AccessibleInput';
import { END, START, TextInput } from './TextInput';
import { findChange } from './textChange';

/** Milliseconds for which a new paragraph is described beside its text. */
const DESCRIBED_TIME = 1000;

/** Stands in a text for what isn't text. */
const OBJECT = '\ufffc';

/** How far from a paragraph's top, at most, a click on it lands, in twips. That is in its first line. */
const FIRST_LINE = 120;

interface FocusedParagraph {
	content: string;
	start: number;
	end: number;
	surroundings: Surroundings;
}

/** An own input that no report reflects yet. `step` is how far the caret went here, NaN where only the server knows. */
export interface InputAhead {
	sequence: number;
	step: number;
}

export class A11yTextInput extends TextInput implements AccessibleInput {
	/** Stands in the area among the paragraphs around it, which can only be read. */
	readonly _paragraph = document.createElement('div');
	/** The paragraph between the blanks that stand around it, as the server has it. */
	private _text = START + END;
	/** The selection in it, or the caret. */
	private _start = START.length;
	private _end = START.length;
	private _context: Record<'before' | 'after', HTMLElement[]> = { before: [], after: [] };
	/** Before the first report, the area holds only what was typed. */
	private _hasParagraph = false;
	/** Came while the area was ahead of it. */
	private _heldBack?: FocusedParagraph;
	_inputsAhead: InputAhead[] = [];
	private _timeoutForA11yDescription?: ReturnType<typeof setTimeout>;

	constructor() {
		super();
		this._textArea.append(this._paragraph);
		this._textArea.addEventListener('compositionstart', () => this._readSelection());
		this._textArea.addEventListener('compositionend', () => this._showHeldBack());
	}

	override hasAccessibilitySupport(): boolean {
		return true;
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
		const text = this._paragraph.textContent;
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

	/** The paragraph stays for the screen reader, and its caret where the browser's keys have put it. */
	override _emptyArea(): void {
		if (this._hasParagraph) return;
		this._text = START + END;
		this._inputsAhead = [];
		this._select(0, 0);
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
		content: string,
		position: number,
		start: number,
		end: number,
		_listPrefixLength: number,
		_force: boolean,
		...surroundings: Surroundings
	): void {
		this.setA11yFocusedParagraph(content, position, start, end, ...surroundings);
	}

	setA11yFocusedParagraph(
		content: string,
		position: number,
		start: number,
		end: number,
		...surroundings: Surroundings
	): void {
		const selection = start < end ? { start, end } : { start: position, end: position };
		this._hasParagraph = true;
		this._heldBack = { content, surroundings, ...selection };
		this._showHeldBack();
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
	private _setArea({ content, start, end, surroundings }: FocusedParagraph): string | null {
		const [before, after, beforeRects, afterRects, headingLevel, beforeLevels, afterLevels, inline] =
			surroundings;
		const text = START + content + END;
		const isNew = text !== this._text;
		this._text = text;
		const written = document.createElement('div');
		written.append(START, ...this._createNodes(content, inline.paragraph), END);
		written.normalize();
		if (written.innerHTML !== this._paragraph.innerHTML) {
			this._paragraph.replaceChildren(...written.childNodes);
		}
		setLevel(this._paragraph, headingLevel);
		this._setContext('before', before, beforeRects, beforeLevels);
		this._setContext('after', after, afterRects, afterLevels);
		this._select(start, end);
		if (!isNew) return null;
		return headingLevel > 0 ? _('Heading %1').replace('%1', String(headingLevel)) : '';
	}

	/** The text with its formats, and an element for each comment on a place. */
	private _createNodes(text: string, { formats, comments, images }: InlineElements): Node[] {
		const nodes: Node[] = [];
		let position = 0;
		const anchors = listOf<CommentAnchor>(comments).sort((a, b) => (a.anchor ?? 0) - (b.anchor ?? 0));
		for (const comment of anchors) {
			const anchor = this._createCommentAnchor(text, comment, listOf(images));
			if (!anchor || comment.anchor! < position) continue;
			nodes.push(...this._createFormatNodes(text, position, comment.anchor!, listOf(formats)), anchor);
			position = comment.end;
		}
		return [...nodes, ...this._createFormatNodes(text, position, text.length, listOf(formats))];
	}

	/** Nothing for a comment on a stretch of text, or where a picture stands. */
	_createCommentAnchor(
		text: string,
		{ id, anchor, end }: CommentAnchor,
		images: { position: number }[],
	): HTMLElement | null {
		if (anchor === undefined || end !== anchor + 1 || text[anchor] !== OBJECT) return null;
		if (images.some(({ position }) => position === anchor)) return null;
		const element = document.createElement('span');
		element.contentEditable = 'false';
		element.role = 'img';
		element.ariaRoleDescription = _('Comment');
		element.dataset.commentAnchor = id;
		element.textContent = OBJECT;
		return element;
	}

	/** The text between two places. Of formats that overlap, the first one counts. */
	_createFormatNodes(text: string, start: number, end: number, formats: TextFormat[]): Node[] {
		const nodes: Node[] = [];
		let position = start;
		for (const format of formats) {
			const from = Math.max(start, Number.parseInt(String(format.start), 10));
			const to = Math.min(end, Number.parseInt(String(format.end), 10));
			if (!(from >= position && from < to)) continue;
			if (from > position) nodes.push(new Text(text.slice(position, from)));
			nodes.push(this._createFormatElement(format, text.slice(from, to)));
			position = to;
		}
		if (position < end) nodes.push(new Text(text.slice(position, end)));
		return nodes;
	}

	private _createFormatElement({ bold, italic, underline }: TextFormat, text: string): HTMLElement {
		const element = document.createElement('span');
		if (bold) element.style.fontWeight = 'bold';
		if (italic) element.style.fontStyle = 'italic';
		if (underline) element.style.textDecoration = 'underline';
		element.textContent = text;
		return element;
	}

	/** The paragraphs on one side, to read on in. A click on one leads the caret there. */
	private _setContext(
		side: 'before' | 'after',
		texts: string[] = [],
		rectangles: string[] = [],
		levels: (number | string)[] = [],
	): void {
		const elements = texts.map((text, i) => {
			const element = document.createElement('div');
			element.contentEditable = 'false';
			setLevel(element, Number(levels[i]));
			element.textContent = text;
			element.dataset.rectangle = rectangles[i];
			element.addEventListener('click', () => this._jumpToContextParagraph(rectangles[i]));
			return element;
		});
		const html = (list: HTMLElement[]) => list.map(({ outerHTML }) => outerHTML).join('');
		if (html(elements) === html(this._context[side])) return;
		for (const old of this._context[side]) old.remove();
		this._context[side] = elements;
		this._paragraph[side](...elements);
	}

	/** `rectangle` is "x,y,width,height" in twips. */
	_jumpToContextParagraph(rectangle: string): void {
		const layer = this._map._docLayer;
		if (!layer) return;
		const [x, y, , height] = rectangle.split(',').map(Number);
		const top = y + Math.min(height / 2, FIRST_LINE);
		layer._postMouseEvent('buttondown', x + 1, top, 1, QFButtons.left, 0);
		layer._postMouseEvent('buttonup', x + 1, top, 1, QFButtons.left, 0);
	}

	private _select(start: number, end: number): void {
		const last = this._text.length - END.length;
		this._start = Math.min(start + START.length, last);
		this._end = Math.min(end + START.length, last);
		this._reset();
	}

	/** Writes only what differs: a screen reader speaks up at each change. */
	override _reset(): void {
		if (this._paragraph.textContent !== this._text) this._paragraph.textContent = this._text;
		this._placeSelection();
	}

	private _placeSelection(): void {
		const current = this._selectionInArea();
		if (!this.hasFocus() || (current?.start === this._start && current.end === this._end)) return;
		getSelection()?.setBaseAndExtent(...this._placeOf(this._start), ...this._placeOf(this._end));
	}

	private _placeOf(offset: number): [Node, number] {
		const texts = document.createTreeWalker(this._paragraph, NodeFilter.SHOW_TEXT);
		while (texts.nextNode()) {
			const { length } = texts.currentNode as Text;
			if (offset <= length) return [texts.currentNode, offset];
			offset -= length;
		}
		return [this._paragraph, this._paragraph.childNodes.length];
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
		if (!selection?.rangeCount || !this._paragraph.contains(selection.anchorNode)) return undefined;
		const range = selection.getRangeAt(0);
		const toStart = document.createRange();
		toStart.setStart(this._paragraph, 0);
		toStart.setEnd(range.startContainer, range.startOffset);
		const start = toStart.toString().length;
		return { start, end: start + range.toString().length };
	}

	override onRemove(...args: Parameters<TextInput['onRemove']>): void {
		clearTimeout(this._timeoutForA11yDescription);
		super.onRemove(...args);
	}
}

function setLevel(element: HTMLElement, headingLevel: number): void {
	const isHeading = headingLevel > 0;
	element.role = isHeading ? 'heading' : 'paragraph';
	element.ariaLevel = isHeading ? String(headingLevel) : null;
}

/** Reports come from outside, and may leave a list out. */
function listOf<Item>(value: unknown): Item[] {
	return Array.isArray(value) ? [...value] : [];
}

function sameAtEnd(a: string, b: string): number {
	let same = 0;
	while (same < a.length && a.at(-1 - same) === b.at(-1 - same)) same++;
	return same;
}

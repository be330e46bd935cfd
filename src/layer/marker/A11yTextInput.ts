/**
 * The text input for people with a screen reader. It holds the paragraph with the caret, so the screen reader
 * finds there what it reads out. The browser moves the caret in it with Left and Right, as the document does;
 * everything else follows the server's reports.
 */

import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { Heading, Lines, TableSize } from '../../protocol/accessibility';
import type { ContentControl } from '../../protocol/fields';
import type { KeyMessageType } from '../tile/messages/inputMessages';
import type { InlineElements } from '../tile/notices/inlineElements';
import type { AccessibleInput, Surroundings } from './AccessibleInput';
import {
	describeComment,
	describePlace,
	describeSelection,
	describeTableCell,
	listOf,
	type ReadableComment,
	sentence,
} from './descriptions';
import { type Neighbour, neighbours, readNeighbours, setLevel } from './neighbours';
import { breakLines, isLineEnd, paragraphNodes } from './paragraphNodes';
import { END, START, TextInput } from './TextInput';
import { findChange } from './textChange';
import './A11yTextInput.css';

/** Milliseconds for which a new paragraph is described beside its text. */
const DESCRIBED_TIME = 1000;

const NOTHING_AROUND: Surroundings = [
	[],
	[],
	[],
	[],
	0,
	[],
	[],
	{ paragraph: {}, before: {}, after: {} },
	undefined,
	undefined,
	undefined,
];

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

const topics = joinTopics(paragraphNodes, neighbours);
type Topics = typeof topics;

export interface A11yTextInput extends Topics {}

export class A11yTextInput extends TextInput implements AccessibleInput {
	static {
		addTopics(A11yTextInput, topics);
	}

	/** Stands in the area among the paragraphs around it, which can only be read. */
	readonly _paragraph = document.createElement('div');
	/** The paragraph between the blanks that stand around it, as the server has it. */
	private _text = START + END;
	/** The selection in it, or the caret. */
	private _start = START.length;
	private _end = START.length;
	_context = {
		before: { key: '[]', elements: <HTMLElement[]>[] },
		after: { key: '[]', elements: <HTMLElement[]>[] },
	};
	_neighbours: Record<'before' | 'after', Neighbour[]> = { before: [], after: [] };
	/** What the paragraph holds beside text. */
	private _inline: InlineElements = {};
	/** Where no text has the caret, as between cells, the area holds only what was typed. */
	private _hasParagraph = false;
	/** Came while the area was ahead of it. */
	private _heldBack?: FocusedParagraph;
	_inputsAhead: InputAhead[] = [];
	/** The selection as the last key found it. */
	private _caretBeforeKey?: { held: boolean; collapsed: boolean; end: number };

	private _timeoutForA11yDescription?: ReturnType<typeof setTimeout>;
	/** What was last said of the place of the caret. */
	private _placeDescribed = '';
	/** What is written here is read out. */
	readonly _announcements = document.createElement('div');

	/** All headings of the text, from top to bottom. */
	_headings: Heading[] = [];
	_headingsRequestTimer?: ReturnType<typeof setTimeout>;
	/** Requests whose answers are still to come. Only the last one is up to date. */
	_headingsPending = 0;
	_comments = new Map<string, ReadableComment>();

	constructor() {
		super();
		this._textArea.append(this._paragraph);
		this._announcements.className = 'vexa-announcements';
		this._announcements.ariaLive = 'polite';
		this._textArea.addEventListener('keydown', ({ repeat }) => this._noteCaret(repeat));
		this._textArea.addEventListener('compositionstart', () => this._readSelection());
		this._textArea.addEventListener('compositionend', () => this._showHeldBack());
	}

	override onAdd(map: DocumentView): void {
		super.onAdd(map);
		this._textArea.after(this._announcements);
		map.on(
			'statusindicator',
			({ statusType }) => {
				if (statusType !== 'reconnected' || !this._headingsPending) return;
				// The answers went with the connection.
				this._headingsPending = 0;
				this._requestHeadings();
			},
			this.signal,
		);
	}

	override onRemove(map: DocumentView): void {
		clearTimeout(this._timeoutForA11yDescription);
		clearTimeout(this._headingsRequestTimer);
		this._announcements.remove();
		super.onRemove(map);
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
		this._heldBack = undefined;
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

	onAccessibilityFocusedCellChanged(
		outCount: number,
		inList: TableSize[],
		row: number,
		col: number,
		rowSpan: number,
		colSpan: number,
		paragraph: string | undefined,
	): void {
		this._announce(describeTableCell(outCount, listOf(inList), [row, col], [rowSpan, colSpan], paragraph));
	}

	onAccessibilityEditingInSelectionState(
		_cell: boolean,
		enabled: boolean,
		selection = '',
		paragraph = '',
	): void {
		if (enabled) {
			const name = _('Editing %1').replace('%1', () => selection);
			// What has just been typed was heard already.
			const isHeard = this._text === START + paragraph + END;
			this._announce(sentence([name, !isHeard && paragraph]));
			return;
		}
		this._hasParagraph = false;
		this._heldBack = { content: '', start: 0, end: 0, surroundings: NOTHING_AROUND };
		this._showHeldBack();
	}

	onAccessibilitySelectionChanged(
		cell: boolean,
		action: string | undefined,
		name: string | undefined,
		text: string | undefined,
		contentControl: ContentControl | undefined,
	): void {
		this._announce(describeSelection(cell, action, name, text, contentControl));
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
		if (this._heldBack) {
			this._showHeldBack();
		} else if (!isBehind && !this._isComposing) {
			this._select(start, end);
			this._describeCaretState();
		}
	}

	// --- The area

	private _updateArea(paragraph: FocusedParagraph): void {
		const description = this._setArea(paragraph);
		if (description === null) return;
		clearTimeout(this._timeoutForA11yDescription);
		if (!description) {
			this._describeCaretState();
			return;
		}
		this._placeDescribed = this._caretDescription();
		this._setDescription(sentence([description, this._placeDescribed]));
		this._timeoutForA11yDescription = setTimeout(() => this._describeCaretState(), DESCRIBED_TIME);
	}

	/** Gives what is to be said of a paragraph beside its words, and null while the caret stays in it. */
	private _setArea({ content, start, end, surroundings }: FocusedParagraph): string | null {
		const [
			before,
			after,
			beforeRects,
			afterRects,
			headingLevel,
			beforeLevels,
			afterLevels,
			inline,
			,
			,
			area,
		] = surroundings;
		const text = START + content + END;
		if (text !== this._text) this._requestHeadings();
		this._text = text;
		this._inline = inline.paragraph;
		const written = document.createElement('div');
		written.append(START, ...this._createNodes(content, inline.paragraph), END);
		written.normalize();
		breakLines(written, (area as Lines | undefined)?.lines);
		if (written.innerHTML !== this._paragraph.innerHTML) {
			this._paragraph.replaceChildren(...written.childNodes);
		}
		const role = this._paragraph.role + String(this._paragraph.ariaLevel);
		setLevel(this._paragraph, headingLevel);
		const isElsewhere = this._setNeighbours(
			readNeighbours(before, beforeRects, beforeLevels),
			readNeighbours(after, afterRects, afterLevels),
		);
		this._select(start, end);
		if (!isElsewhere && role === this._paragraph.role + String(this._paragraph.ariaLevel)) return null;
		return headingLevel > 0 ? _('Heading %1').replace('%1', String(headingLevel)) : '';
	}

	// --- What is said beside the text

	/** What stands at the caret is said when the caret comes to it, and not again with each letter. */
	private _describeCaretState(): void {
		const place = this._caretDescription();
		this._setDescription(place === this._placeDescribed ? '' : place);
		this._placeDescribed = place;
	}

	private _caretDescription(): string {
		return describePlace(this._inline, this._end - START.length, this._comments);
	}

	private _setDescription(text: string): void {
		if ((this._textArea.ariaDescription ?? '') !== text) this._textArea.ariaDescription = text || null;
	}

	/** Reads a message out. The last one can still be found on the page. */
	override _announce(text: string): void {
		if (!text) return;
		const earlier = [...this._announcements.children];
		const message = document.createElement('div');
		message.textContent = text;
		this._announcements.append(message);
		// A screen reader may not have come to them yet.
		setTimeout(() => {
			for (const element of earlier) element.remove();
		}, DESCRIBED_TIME);
	}

	/** The comments that the list beside the text shows. */
	setA11yComments(list: ReadableComment[]): void {
		this._comments = new Map(list.map((comment) => [comment.id, comment]));
		for (const anchor of this._paragraph.querySelectorAll<HTMLElement>('[data-comment-anchor]')) {
			anchor.ariaLabel = describeComment(this._comments.get(anchor.dataset.commentAnchor!));
		}
	}

	// --- The paragraph

	// --- The caret in it

	private _noteCaret(held: boolean): void {
		const selection = this._selectionInArea();
		this._caretBeforeKey = selection && {
			held,
			collapsed: selection.start === selection.end,
			end: selection.end,
		};
	}

	/**
	 * A picture that is only anchored in the text has one place in the document and two in the area, before and
	 * behind it. The caret goes from one to the other, so that the picture is read out, and the document's stays.
	 */
	override stepOverAnchoredImage(direction: -1 | 1, _event: KeyboardEvent): boolean {
		const before = this._caretBeforeKey;
		// Else the browser moves the caret, or has done so already.
		if (!before || before.held || !before.collapsed || this._selectionInArea()?.end !== before.end)
			return false;
		const place = before.end - START.length;
		const images = [...this._paragraph.querySelectorAll(`[data-anchored-at="${place}"]`)];
		if (!images.length || this._isCaretPlacedBeforeAnchoredImages(images) !== direction > 0) return false;
		this._caretBeforeKey = undefined;
		const range = document.createRange();
		if (direction > 0) range.setStartAfter(images.at(-1)!);
		else range.setStartBefore(images[0]);
		getSelection()?.collapse(range.startContainer, range.startOffset);
		return true;
	}

	/** `images` are all that are anchored at the place of the caret. */
	_isCaretPlacedBeforeAnchoredImages(images: Element[]): boolean {
		const selection = getSelection();
		if (!selection?.rangeCount) return false;
		const { startContainer, startOffset } = selection.getRangeAt(0);
		const text = images[0].previousSibling;
		if (startContainer === text) return startOffset === (text as Text).length;
		return startContainer.childNodes[startOffset] === images[0];
	}

	private _select(start: number, end: number): void {
		const last = this._text.length - END.length;
		this._start = Math.min(start + START.length, last);
		this._end = Math.min(end + START.length, last);
		this._reset();
		// The browser's own keys may leave it there.
		const selection = getSelection();
		if (selection && isLineEnd(selection.focusNode, selection.focusOffset)) this._setSelection();
	}

	/** Writes only what differs: a screen reader speaks up at each change. */
	override _reset(): void {
		if (this._paragraph.textContent !== this._text) this._paragraph.textContent = this._text;
		this._placeSelection();
	}

	private _placeSelection(): void {
		const current = this._selectionInArea();
		if (current?.start !== this._start || current.end !== this._end) this._setSelection();
	}

	private _setSelection(): void {
		if (!this.hasFocus()) return;
		getSelection()?.setBaseAndExtent(...this._placeOf(this._start), ...this._placeOf(this._end));
	}

	private _placeOf(offset: number): [Node, number] {
		const texts = document.createTreeWalker(this._paragraph, NodeFilter.SHOW_TEXT);
		while (texts.nextNode()) {
			const text = texts.currentNode as Text;
			const { parentElement: parent, nextSibling } = text;
			const isPicture = parent?.contentEditable === 'false';
			// Nothing can be typed in a picture: the caret stands behind it.
			if (isPicture && offset <= text.length && !nextSibling) return placeBehind(parent);
			// Between two lines, the caret stands at the start of the second one.
			if (offset <= text.length && !isLineEnd(text, offset)) return [text, offset];
			offset -= text.length;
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
}

function placeBehind(element: Element): [Node, number] {
	const { parentNode, nextSibling } = element;
	if (nextSibling instanceof Text) return [nextSibling, 0];
	return [parentNode!, [...parentNode!.childNodes].indexOf(element) + 1];
}

function sameAtEnd(a: string, b: string): number {
	let same = 0;
	while (same < a.length && a.at(-1 - same) === b.at(-1 - same)) same++;
	return same;
}

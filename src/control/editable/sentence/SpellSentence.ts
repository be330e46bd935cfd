/**
 * The sentence that the engine's spelling check is at. People correct it in its place, but it is the engine that
 * changes it: the page tells of each edit, and shows what comes back.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { FlatSelection } from '../../../protocol/dialogs/runs';
import type {
	SentenceEdit,
	SpellSentenceJSON,
	SpellSentenceModel,
} from '../../../protocol/dialogs/sentences';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import type { WidgetElement } from '../../jsdialog/builder/widgetTypes';
import { SetupA11yLabelForNonLabelableElement } from '../../jsdialog/focus/names';
import { getFlatSelection, offsetWithin, setFlatCaret } from '../offsets';
import { scrollCaretIntoView } from '../richText/selections';
import { drawSentence } from './drawSentence';
import '../documentText.css';
import './sentence.css';

/** Milliseconds after an edit in which the caret of the engine's answers counts as old. */
const ACTIVE_TYPING = 700;

const start: FlatSelection = { start: 0, end: 0 };

const navigationKeys = new Set([
	'ArrowLeft',
	'ArrowRight',
	'ArrowUp',
	'ArrowDown',
	'Home',
	'End',
	'PageUp',
	'PageDown',
]);

class SpellSentence {
	private readonly element: WidgetElement;
	/** The newest that the engine has sent. */
	private model: SpellSentenceModel = {};
	private shownModel?: SpellSentenceModel;
	/** What the next edit is for. While people type, it is ahead of what the page shows. */
	private selection = start;
	/** As the engine has it, once it has dealt with what it was sent. */
	private known = start;
	/** What the page had selected when we last looked. */
	private seen: FlatSelection | null = null;
	private lastEdit = 0;
	private isComposing = false;
	/** The mouse selects, or puts something there. */
	private isPressed = false;

	constructor(
		parent: HTMLElement,
		data: SpellSentenceJSON,
		private readonly builder: JSDialogBuilder,
	) {
		const { cssClass } = builder.options;
		this.element = builder._createIdentifiable(
			'div',
			`ui-document-text ui-spell-sentence ${cssClass}`,
			parent,
			data,
		);
		const { element } = this;
		element.role = 'textbox';
		element.ariaMultiLine = 'true';
		element.contentEditable = 'true';
		element.spellcheck = false;
		element.setAttribute('autocorrect', 'off');
		element.tabIndex = 0;
		SetupA11yLabelForNonLabelableElement(element, data, builder);
		if (!data.labelledBy) element.ariaLabel ||= _('Sentence');
		element.onEditEngineUpdate = (data) => this.update(data);
		this.update(data);
		this.listen();
	}

	private send(action: string, data: object): void {
		this.builder.callback('customwidget', action, this.element, JSON.stringify(data), this.builder);
	}

	// --- What the engine has

	private update(data: SpellSentenceJSON): void {
		this.model = data.data ?? (data as SpellSentenceModel);
		// An input method or the mouse at work would lose its place.
		if (!this.isComposing && !this.isPressed) this.show();
	}

	private show(): void {
		this.followPage();
		const { selection = start } = this.model;
		const isTyping = Date.now() - this.lastEdit < ACTIVE_TYPING;
		const isAhead = isTyping || !isSame(this.selection, this.known);
		if (!isAhead || selection.start !== selection.end) {
			this.selection = this.known = selection;
			this.lastEdit = 0;
		}
		drawSentence(this.element, this.model);
		this.shownModel = this.model;
		// Browsers would give the focus to the field.
		if (!this.hasFocus) return;
		this.select();
		scrollCaretIntoView(this.element);
	}

	private get hasFocus(): boolean {
		return this.element.ownerDocument.activeElement === this.element;
	}

	// --- What is selected

	private select(): void {
		setFlatCaret(this.element, this.selection.start, this.selection.end);
		this.seen = getFlatSelection(this.element);
	}

	/** Whoever has selected something since we last looked means that. */
	private followPage(): void {
		const selected = this.hasFocus ? getFlatSelection(this.element) : null;
		if (!selected || (this.seen && isSame(selected, this.seen))) return;
		this.selection = this.seen = selected;
	}

	private reportSelection(): void {
		this.followPage();
		if (isSame(this.selection, this.known)) return;
		this.known = this.selection;
		this.send('selection', this.selection);
	}

	// --- What people do

	private listen(): void {
		const { element } = this;
		element.addEventListener('focus', () => {
			// The browser selects the place itself.
			if (this.isPressed) this.seen = null;
			else this.select();
		});
		element.addEventListener('mousedown', () => {
			this.isPressed = true;
			element.ownerDocument.addEventListener('mouseup', () => this.onRelease(), { once: true });
		});
		element.addEventListener('keyup', ({ key }) => {
			if (navigationKeys.has(key)) this.reportSelection();
		});
		element.addEventListener('beforeinput', (event) => this.onBeforeInput(event));
		element.addEventListener('compositionstart', () => {
			this.followPage();
			this.isComposing = true;
		});
		element.addEventListener('compositionend', ({ data }) => this.endComposition(data));
		element.addEventListener('paste', (event) => this.onPaste(event));
		element.addEventListener('cut', (event) => this.onCut(event));
		element.addEventListener('drop', () => {
			this.isPressed = true;
			this.onRelease();
		});
		// It would be taken away here, and come to nothing there.
		element.addEventListener('dragstart', (event) => event.preventDefault());
	}

	private onRelease(): void {
		// The browser changes the selection after the event.
		app.layoutingService.appendLayoutingTask(() => {
			this.isPressed = false;
			this.reportSelection();
			if (this.shownModel !== this.model) this.show();
		});
	}

	private onBeforeInput(event: InputEvent): void {
		event.preventDefault();
		if (this.isComposing) return;
		this.followPage();
		const { inputType, data, dataTransfer } = event;
		if (inputType === 'insertParagraph' || inputType === 'insertLineBreak') this.edit('insertText', '\n');
		else if (inputType.startsWith('delete')) {
			this.edit(inputType.endsWith('Forward') ? 'deleteContentForward' : 'deleteContentBackward');
		} else if (['insertText', 'insertReplacementText', 'insertFromDrop'].includes(inputType)) {
			const text = data ?? dataTransfer?.getData('text/plain');
			if (inputType !== 'insertText') this.selectTarget(event);
			if (text) this.edit('insertText', text);
		}
	}

	/** Corrections and drops have a place of their own. */
	private selectTarget(event: InputEvent): void {
		const [target] = event.getTargetRanges();
		if (!target) return;
		this.selection = {
			start: offsetWithin(this.element, target.startContainer, target.startOffset),
			end: offsetWithin(this.element, target.endContainer, target.endOffset),
		};
	}

	private endComposition(text: string): void {
		this.isComposing = false;
		if (text) {
			this.edit('insertText', text);
			this.seen = getFlatSelection(this.element);
		} else this.show();
	}

	private onPaste(event: ClipboardEvent): void {
		event.preventDefault();
		const text = event.clipboardData?.getData('text/plain');
		if (!text) return;
		this.followPage();
		this.send('selection', this.selection);
		this.send('paste', { text });
		this.moveBehind('insertText', text);
	}

	private onCut(event: ClipboardEvent): void {
		event.preventDefault();
		this.followPage();
		const text = this.element.ownerDocument.getSelection()?.toString();
		if (!text || this.selection.start === this.selection.end) return;
		event.clipboardData?.setData('text/plain', text);
		this.edit('deleteContentBackward');
	}

	private edit(inputType: SentenceEdit['inputType'], text = ''): void {
		const { start, end } = this.selection;
		this.send('edit', { start, end, text, inputType } satisfies SentenceEdit);
		this.moveBehind(inputType, text);
	}

	/** To where the caret will be after the edit: the next one may come before the answer. */
	private moveBehind(inputType: SentenceEdit['inputType'], text: string): void {
		const { start, end } = this.selection;
		const isBackspace = inputType === 'deleteContentBackward' && start === end;
		const place = isBackspace ? this.placeBefore(start) : start + text.length;
		this.selection = this.known = { start: place, end: place };
		this.lastEdit = Date.now();
	}

	/** Emoji and the like take two units. */
	private placeBefore(offset: number): number {
		const isPair = (this.model.text?.codePointAt(offset - 2) ?? 0) > 0xffff;
		return Math.max(0, offset - (isPair ? 2 : 1));
	}
}

function isSame(a: FlatSelection, b: FlatSelection): boolean {
	return a.start === b.start && a.end === b.end;
}

export function spellSentence(
	parent: HTMLElement,
	data: SpellSentenceJSON,
	builder: JSDialogBuilder,
): boolean {
	new SpellSentence(parent, data, builder);
	return false;
}

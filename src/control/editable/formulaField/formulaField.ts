/**
 * The field of the formula bar. The server has the text of the cell, and says after each letter how it reads now. Here
 * people see it, and choose where to write: then the document's text input gets the keyboard, and what is typed goes
 * the way of all typed text.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { DomUtil } from '../../../dom/DomUtil';
import type { ReferenceMark } from '../../../protocol/cells';
import { type FormulaSelection, formulaSelection } from '../../../protocol/dialogs/formulaField';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import type { WidgetElement } from '../../jsdialog/builder/widgetTypes';
import { colourCharacters, type FormulaMark, placeOf, showCharacters } from './characters';
import { onLongPress, showClipboardMenu } from './longPress';
import { SelectionHandles } from './SelectionHandles';
import { showSelection } from './selectedRuns';
import './formulaField.css';

/** What the formula bar asks of the field. */
export interface FormulaFieldElement extends WidgetElement {
	/** Start column, end column, start line and end line. */
	setText(text: string, selection: (string | number)[]): void;
	setReferenceMarks(marks: ReferenceMark[]): void;
	enable(): void;
	disable(): void;
	setReadOnly(readOnly: boolean): void;
	/** Typing goes on where the caret is. */
	takeKeyboard(): void;
}

/** Around the caret in its line, in CSS pixels. */
const MARGIN = 2;

/** Keys that only change what others do. */
const stateKeys = new Set(
	'Shift Control Alt Meta AltGraph CapsLock NumLock ScrollLock Fn FnLock ContextMenu'.split(' '),
);

class FormulaField {
	private readonly element: HTMLElement;
	private readonly characters: HTMLElement;
	private readonly runs: HTMLElement;
	private readonly sight: IntersectionObserver;
	/** Only fingers need them. */
	private readonly handles?: SelectionHandles;
	private text = '';
	private marks: FormulaMark[] = [];
	/** Ends with the press that is under way in the field. */
	private press?: AbortController;
	/** Has come during a press, which new characters would take the ground from. */
	private late?: [text: string, selection: FormulaSelection];

	constructor(
		parent: HTMLElement,
		data: WidgetJSON,
		private readonly builder: JSDialogBuilder,
	) {
		const { cssClass } = builder.options;
		const layer = (name: string, around: HTMLElement) =>
			DomUtil.create('div', `${cssClass} ui-custom-textarea-${name}`, around);
		this.element = builder._createIdentifiable('div', `${cssClass} ui-custom-textarea`, parent, data);
		const wrapper = layer('overflow-wrapper', this.element);
		this.sight = new IntersectionObserver((entries) => this.scrollTo(entries.at(-1)!), { root: wrapper });
		this.characters = layer('text-layer', wrapper);
		this.runs = layer('cursor-layer', wrapper);
		this.runs.ariaHidden = 'true';
		this.characters.role = 'textbox';
		this.characters.ariaMultiLine = 'true';
		this.characters.ariaLabel = _('Formula bar');
		this.characters.spellcheck = false;
		this.setEditable(data.enabled !== false);
		if (!window.mode.isDesktop()) {
			this.handles = new SelectionHandles(this.element, this.characters, this.runs, (selection) => {
				this.select(selection);
				this.report('textselection', formulaSelection.write(selection));
			});
		}
		this.listen();
		Object.assign(this.element, this.operations());
		this.setText(data.text ?? '', { startX: 0, endX: 0, startY: 0, endY: 0 });
		this.element.classList.toggle('disabled', data.enabled === false);
		this.element.classList.toggle('hidden', data.hidden === true);
	}

	private operations(): Omit<FormulaFieldElement, keyof HTMLElement> {
		return {
			setText: (text, selection) => this.setText(text, formulaSelection.read(selection.join(';'))),
			setReferenceMarks: (marks) => {
				this.marks = marks.flatMap(({ selection, color }) =>
					selection ? { ...formulaSelection.read(selection), color } : [],
				);
				colourCharacters(this.characters, this.marks);
			},
			enable: () => {
				this.element.classList.remove('disabled');
				this.setEditable(true);
			},
			disable: () => {
				this.element.classList.add('disabled');
				this.setEditable(false);
			},
			setReadOnly: (readOnly) => {
				this.element.classList.toggle('readonly', readOnly);
				this.setEditable(!readOnly);
			},
			takeKeyboard: () => this.takeKeyboard(),
		};
	}

	private setEditable(editable: boolean): void {
		this.characters.contentEditable = String(editable);
		this.characters.tabIndex = editable ? 0 : -1;
	}

	private get isActive(): boolean {
		return this.builder.map.isEditMode() && !this.element.classList.contains('disabled');
	}

	// --- What the server has

	private setText(text: string, selection: FormulaSelection): void {
		if (this.press) {
			this.late = [text, selection];
			return;
		}
		if (text !== this.text) {
			this.text = text;
			showCharacters(this.characters, text);
			colourCharacters(this.characters, this.marks);
		}
		this.select(selection);
	}

	private select(selection: FormulaSelection): void {
		showSelection(this.runs, this.text, selection);
		this.handles?.place(selection);
		this.scrollSoonToCaret();
	}

	/** When the browser has laid the text out in any case: for each letter, more would be felt. */
	private scrollSoonToCaret(): void {
		this.sight.disconnect();
		const caret = this.runs.querySelector('.cursor');
		if (caret) this.sight.observe(caret);
	}

	/** An empty element can't be scrolled into view. */
	private scrollTo({ boundingClientRect: caret, rootBounds: field }: IntersectionObserverEntry): void {
		this.sight.disconnect();
		if (!field) return;
		const { parentElement: wrapper } = this.runs;
		if (caret.top < field.top) wrapper!.scrollTop -= field.top - caret.top + MARGIN;
		else if (caret.bottom > field.bottom) wrapper!.scrollTop += caret.bottom - field.bottom + MARGIN;
	}

	// --- Where people write

	private listen(): void {
		const { characters } = this;
		characters.addEventListener('mousedown', () => this.beginPress());
		characters.addEventListener('click', (event) => {
			event.preventDefault();
			// Who clicks by other means than a pointer has not pressed before.
			if (this.isActive && !this.builder.map.hasFocus()) this.handOver();
		});
		if (window.mode.isSmallScreenDevice()) onLongPress(characters, () => this.offerMenu());
		else {
			characters.addEventListener('contextmenu', (event) => {
				event.preventDefault();
				if (this.isActive) this.handOver();
			});
		}
		characters.addEventListener('focus', () => {
			if (!this.press && this.isActive) this.takeKeyboard();
		});
		characters.addEventListener('keydown', (event) => this.onKeyDown(event));
		// Nothing is written here, whatever is dropped or dictated.
		characters.addEventListener('beforeinput', (event) => event.preventDefault());
	}

	/** The browser puts its caret there, or selects along with the pointer; the server hears of it at the end. */
	private beginPress(): void {
		if (!this.isActive) return;
		this.press?.abort();
		this.press = new AbortController();
		const signal = AbortSignal.any([this.press.signal, this.builder.signal]);
		// A drag may end outside the field, or with the window losing the keyboard.
		for (const end of ['mouseup', 'blur']) window.addEventListener(end, () => this.handOver(), { signal });
		this.report('grab_focus');
		for (const shown of this.runs.querySelectorAll('.selection, .cursor')) shown.classList.add('hidden');
	}

	/** Who types before the button is up means the place where the pointer is. */
	private onKeyDown(event: KeyboardEvent): void {
		const isCommand = event.ctrlKey || event.metaKey || event.altKey;
		if (!this.press || !this.isActive || isCommand || stateKeys.has(event.key)) return;
		this.handOver();
		// The field lies outside the document. A letter goes where the focus is by now.
		this.builder.map.keyboard._onKeyDown(event);
	}

	private handOver(): void {
		const selection = this.selectionOfPage();
		this.press?.abort();
		this.press = undefined;
		this.takeKeyboard(selection);
		const late = this.late;
		this.late = undefined;
		if (late) this.setText(late[0], selection ?? late[1]);
		else if (selection) this.select(selection);
	}

	private offerMenu(): void {
		if (!this.isActive) return;
		this.press?.abort();
		this.press = undefined;
		const all = { startX: 0, startY: 0, ...this.end };
		this.takeKeyboard(all);
		this.select(all);
		showClipboardMenu();
	}

	private takeKeyboard(selection?: FormulaSelection): void {
		const { map } = this.builder;
		this.report('grab_focus');
		if (selection) {
			this.report('textselection', formulaSelection.write(selection));
			// Letters that are on their way will stand before the end.
			if (this.isAtEnd(selection) && app.socket.outbox.isTypingDue) {
				map._docLayer.postKeyboardEvent('input', 0, VYXModifier.CTRL | VYXKey.END);
			}
		}
		map.setWinId(0);
		map._textInput._emptyArea();
		map._textInput.focus(true);
	}

	private get end(): Pick<FormulaSelection, 'endX' | 'endY'> {
		const lines = this.text.split('\n');
		return { endX: lines.at(-1)!.length, endY: lines.length - 1 };
	}

	private isAtEnd({ startX, startY, endX, endY }: FormulaSelection): boolean {
		const { end } = this;
		return startX === endX && startY === endY && endX === end.endX && endY === end.endY;
	}

	private report(event: string, data?: string): void {
		this.builder.callback('edit', event, this.element, data, this.builder);
	}

	private selectionOfPage(): FormulaSelection | undefined {
		const { anchorNode, anchorOffset, focusNode, focusOffset } = getSelection() ?? {};
		if (document.activeElement !== this.characters || !anchorNode || !focusNode) return undefined;
		const [startX, startY] = placeOf(this.characters, anchorNode, anchorOffset!);
		const [endX, endY] = placeOf(this.characters, focusNode, focusOffset!);
		return { startX, endX, startY, endY };
	}
}

export function formulabarEdit(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	new FormulaField(parent, data, builder);
	return false;
}

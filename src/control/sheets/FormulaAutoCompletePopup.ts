/**
 * The functions that begin with what is being typed into a formula, below the caret. The keyboard stays where it is:
 * the arrow keys choose one, Tab and Enter put it into the formula, and Escape closes the list.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { chooseSuggestion, useSuggestionKey } from '../suggestions';
import { formulaPopup } from './formulaPopup';

type Completion = MapEvents['sendformulatext']['data'][0];

/** The name that a formula ends with. */
const NAME = /[\p{L}_][\p{L}\p{N}_.]*$/u;

export class FormulaAutoCompletePopup {
	private readonly popup = formulaPopup('formula-completions');
	private list = document.createElement('div');
	private completions: Completion[] = [];

	constructor(private readonly map: DocumentView) {
		const { signal } = map;
		map.on('sendformulatext', ({ data }) => this.show(data), signal);
		map.on('closepopup', () => this.close(), signal);
		map.on('closepopups', () => this.close(), signal);
		app.events.on('TextCursorVisibility', ({ detail }) => detail.visible || this.close(), signal);
		// Before the keys reach the document.
		window.addEventListener('keydown', (event) => this.onKey(event), { capture: true, signal });
		this.popup.addEventListener('click', ({ target }) => {
			const index = [...this.list.children].findIndex((entry) => entry.contains(target as Node));
			if (index >= 0) this.take(index);
		});
	}

	private get isOpen(): boolean {
		return this.completions.length > 0;
	}

	private show(completions: Completion[]): void {
		const wasOpen = this.isOpen;
		// People may have typed on since.
		this.completions = completions.filter((completion) => this.fits(completion));
		if (!this.isOpen) {
			this.close();
			return;
		}
		// A new one begins at its top.
		this.list = document.createElement('div');
		this.list.role = 'listbox';
		this.list.ariaLabel = _('Functions');
		this.list.append(...this.completions.map(entry));
		this.popup.replaceChildren(this.list);
		if (!wasOpen) this.popup.showPopover();
		chooseSuggestion({ list: this.list, input: this.input }, 0);
	}

	private close(): void {
		this.completions = [];
		this.popup.hidePopover();
		this.input.removeAttribute('aria-activedescendant');
	}

	private get input(): HTMLElement {
		return this.map._textInput._textArea;
	}

	private onKey(event: KeyboardEvent): void {
		if (!this.isOpen || !this.map.hasFocus()) return;
		if (!this.completions.every((completion) => this.fits(completion))) this.show(this.completions);
		if (!this.isOpen) return;
		const { list, input } = this;
		useSuggestionKey(event, { list, input, take: (index) => this.take(index), close: () => this.close() });
	}

	/** As much of a name as is written before the caret. */
	private get begun(): string {
		const { _textInput: input, _docLayer: layer } = this.map;
		const typed = NAME.exec(input._typed)?.[0] ?? '';
		if (typed.length < input._typed.length || !layer.isTavlo()) return typed;
		// The caret may have been put into the name before the rest was typed.
		const { _lastFormula: formula = '', _newFormulaDiffIndex: last } = layer;
		const answered = formula.slice(0, last + 1);
		// What the server has told may still be that of the cell before.
		return (answered.endsWith(typed) && NAME.exec(answered)?.[0]) || typed;
	}

	private fits({ name }: Completion): boolean {
		const { begun } = this;
		return begun !== '' && name.toUpperCase().startsWith(begun.toUpperCase());
	}

	/** In the place of what is typed of its name. */
	private take(index: number): void {
		const { name, namedRange } = this.completions[index];
		const { _textInput: input } = this.map;
		const { begun } = this;
		this.close();
		const text = namedRange ? name : `${name}(`;
		if (text.startsWith(begun)) input._sendText(text.slice(begun.length));
		else {
			input._removeTextContent(begun.length, 0);
			input._sendText(text);
		}
		input._afterOtherInput();
		this.map.focus();
	}
}

function entry({ name, description }: Completion, index: number): HTMLElement {
	const element = document.createElement('div');
	element.role = 'option';
	element.id = `formula-completion-${index}`;
	const [title, explanation] = [name, description].map((text) => {
		const part = document.createElement('span');
		part.textContent = text;
		return part;
	});
	element.append(title, explanation);
	return element;
}

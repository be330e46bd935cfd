/**
 * A field with a list: people write in it, and it completes what it knows, or they choose from the list, which is a
 * dropdown with a search field. The engine may draw the entries, and also the chosen one in the box.
 */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { elementIdOf } from '../../../protocol/dialogs/widgets';
import { inputIdOf } from '../basic/basicWidgets';
import { SynchronizeDisabledState, setDisabled } from '../builder/enabledState';
import { createPicture, forgetChangedPictures, OnDemandRenderer } from '../builder/entryPictures';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { isTyping, settleText, showText } from '../builder/typedText';
import { isSame, updateInPlace } from '../builder/updateInPlace';
import { whenAllIsBuilt } from '../builder/whenAllIsBuilt';
import { widget } from '../builder/widgetTable';
import type { JSDialogCallback, WidgetElement } from '../builder/widgetTypes';
import { CreateDropdownEntriesId, entryIdOf } from '../dropdown/DropdownEntry';
import { OpenDropdown } from '../dropdown/dropdowns';
import { CloseDropdown, GetDropdown } from '../dropdown/openDropdowns';
import { AddAriaDescription, GetA11yLabelText, SetupA11yLabelForLabelableElement } from '../focus/names';
import {
	type ComboboxEntry,
	type ComboboxJSON,
	findCompletion,
	readEntries,
	selectedPosition,
} from './comboboxEntries';
import { addSearchField } from './comboboxSearch';
import { followFont } from './fontBoxes';
import { ValuePicture } from './valuePicture';
import './fieldWithButtons.css';
import './combobox.css';

export function combobox(parent: HTMLElement, data: ComboboxJSON, builder: JSDialogBuilder): boolean {
	new Combobox(parent, data, builder);
	return false;
}

class Combobox {
	private readonly id: string;
	private readonly element: WidgetElement;
	private readonly field = document.createElement('input');
	private readonly button = document.createElement('button');
	private entries: ComboboxEntry[];
	/** Only where the engine draws the value. */
	private readonly picture?: ValuePicture;
	/** What people call the box. */
	private name = '';
	/** Enter went down here, and not in a list that has closed since. */
	private isEnterHere = false;
	private isOpen = false;
	/** It says what its command does, whatever its description says. */
	private readonly isFontBox: boolean;
	/** Bars lead to each of their buttons. */
	private readonly isInBar: boolean;
	/** The text that the engine knows. */
	private reported: string;

	constructor(
		parent: HTMLElement,
		private data: ComboboxJSON,
		private readonly builder: JSDialogBuilder,
	) {
		const { cssClass } = builder.options;
		this.isInBar = ['notebookbar', 'toolbar'].includes(cssClass);
		this.id = data.id ?? '';
		this.reported = data.text ?? '';
		this.element = builder._createIdentifiable('div', `${cssClass} ui-combobox`, parent, data);
		this.entries = readEntries(data);
		this.createParts(parent);
		if (data.customEntryRenderer || data.renderSelectedEntry) {
			const texts = this.entries.map(({ text }, position) => [String(position), text] as const);
			forgetChangedPictures(builder, this.id, new Map(texts));
		}
		if (data.customEntryRenderer && data.renderSelectedEntry) {
			this.picture = new ValuePicture(this.element, this.id, this.entries, builder);
			this.picture.show(selectedPosition(data));
		}

		const { element } = this;
		element.onSelect = (position) => this.select(position);
		element.onSetText = (text) => this.setText(text);
		element.updateRenders = (position) => this.updatePictures(position);
		element._onDropDown = (isOpen) => this.showOpen(isOpen);
		builder.signal.addEventListener('abort', () => {
			if (this.isOpen) CloseDropdown(this.id);
		});
		// Others than the description have a say in these lists.
		const isPlain = !data.command && !data.customEntryRenderer && !data.renderSelectedEntry;
		const members = ['text', 'selectedCount', 'selectedEntries', ...(isPlain ? ['entries'] : [])];
		updateInPlace(element, data, members, (next) => this.update(next));
		const offer = (entries: string[]) => {
			this.entries = readEntries({ ...data, entries });
		};
		const show = (text: string) => this.setText(text);
		this.isFontBox = data.command !== undefined && followFont(data.command, { offer, show }, builder);
		if (this.id === 'fontnamecombobox') {
			app.layoutingService.appendLayoutingTask(() => builder.map?.markFontNameBox(element));
		}
	}

	// --- Its elements

	private createParts(parent: HTMLElement): void {
		const { element, field, button, data, builder } = this;
		const { cssClass, suffix = '' } = builder.options;
		field.className = `${cssClass} ui-combobox-content`;
		field.id = inputIdOf(this.id, `-${suffix}`);
		field.type = 'text';
		field.role = 'combobox';
		field.autocomplete = 'off';
		field.ariaExpanded = 'false';
		showText(field, data.text ?? '');
		SetupA11yLabelForLabelableElement(parent, field, data, builder);
		AddAriaDescription(field, data);

		button.type = 'button';
		button.className = `${cssClass} ui-combobox-button`;
		const arrow = document.createElement('span');
		arrow.className = `${cssClass} ui-listbox-arrow`;
		arrow.id = `listbox-arrow-${elementIdOf(this.id)}`;
		button.append(arrow);
		element.append(field, button);
		if (data.wholeWidthPreview) element.classList.add('ui-combobox-whole-width-preview');
		whenAllIsBuilt(() => {
			this.name = nameOpenButton(button, parent, field, data, builder);
		});

		if (data.enabled === false) for (const part of [element, field, button]) setDisabled(part, true);
		SynchronizeDisabledState(element, [field, button]);
		if (data.pickWithSystemControl) this.useSystemPicker(data.pickWithSystemControl);
		else this.listen();
	}

	private useSystemPicker(pick: () => void): void {
		const { element, field, button } = this;
		element.classList.add('ui-combobox-system-picker');
		field.readOnly = true;
		field.tabIndex = -1;
		field.ariaHasPopup = button.ariaHasPopup = 'dialog';
		element.addEventListener('click', () => {
			if (element.hasAttribute('disabled')) return;
			button.focus();
			pick();
		});
	}

	private listen(): void {
		const { element, field, button } = this;
		field.ariaAutoComplete = 'list';
		button.ariaExpanded = 'false';
		if (!this.isInBar) this.makeOneStop();
		// The key tips of the ribbon click the whole box.
		element.addEventListener('click', ({ target }) => target === element && field.focus());
		button.addEventListener('click', () => this.open());
		// What people write takes the place of the value, as behind the Tab key.
		field.addEventListener('mousedown', (event) => {
			if (event.button || field.ownerDocument.activeElement === field) return;
			// The browser would put the caret there when the button is released.
			event.preventDefault();
			field.focus();
			field.select();
		});
		field.addEventListener('keydown', (event) => this.onKeyDown(event));
		field.addEventListener('keyup', (event) => this.onKeyUp(event));
		// What the mouse has pasted or dropped, or somebody has dictated, came without a key.
		field.addEventListener('change', () => this.reportText());
	}

	/** Tab leads on to the next field, and who has chosen from the list is in this one: nothing is typed into a button. */
	private makeOneStop(): void {
		const { field, button } = this;
		button.tabIndex = -1;
		button.addEventListener('mousedown', (event) => {
			event.preventDefault();
			if (!button.disabled) field.focus();
		});
	}

	// --- Writing

	private onKeyDown(event: KeyboardEvent): void {
		const { key, isComposing } = event;
		this.isEnterHere = key === 'Enter' && !isComposing;
		if (this.isOpeningKey(event)) this.open();
		else if (!this.isEnterHere) return;
		// Enter is for the box, not for the default button of its window.
		event.preventDefault();
		event.stopPropagation();
	}

	private isOpeningKey({ key, altKey, shiftKey, ctrlKey, metaKey, isComposing }: KeyboardEvent): boolean {
		if (key !== 'ArrowDown' || isComposing) return false;
		return altKey || !(shiftKey || ctrlKey || metaKey || this.isInBar);
	}

	private onKeyUp({ key }: KeyboardEvent): void {
		const { field, data, entries } = this;
		const isEnter = key === 'Enter' && this.isEnterHere;
		this.isEnterHere = false;
		if (key.length === 1 && data.entrycompletion !== false) this.complete();
		if (isEnter) {
			field.setSelectionRange(field.value.length, field.value.length);
			settleText(field);
		}
		if (isEnter) this.report('change');
		else this.reportText();
		if (isEnter) {
			if (data.changeOnEnterOnly && data.focusMapOnEnter) this.builder.map.focus();
			this.report('activate');
		}
		this.mark(entries.findIndex(({ text }) => text === field.value));
		if (key === 'ArrowDown') GetDropdown(this.id)?.querySelector<HTMLElement>('.selected')?.focus();
	}

	/** What the box adds is selected, so that the next letter takes its place. */
	private complete(): void {
		const { field, entries, data } = this;
		const { value, selectionStart } = field;
		// In the middle of a text, or over a selection, it would take away what is there.
		if (selectionStart !== value.length) return;
		const completed = findCompletion(entries, value, data.entrycompletionmatchcase);
		if (completed === undefined) return;
		field.value = completed;
		field.setSelectionRange(value.length, completed.length);
	}

	/** Unless it is known: who only passes by with Tab changes nothing. */
	private reportText(): void {
		if (!this.data.changeOnEnterOnly && this.field.value !== this.reported) this.report('change');
	}

	private report(event: string): void {
		this.reported = this.field.value;
		this.builder.callback('combobox', event, this.data, this.field.value, this.builder);
	}

	// --- Choosing

	private open(): void {
		const { id, element, builder } = this;
		// An empty list would take the focus, and with it what is typed.
		if (element.hasAttribute('disabled') || !this.entries.length) return;
		const entries = this.entries.map((entry, position) => ({
			...entry,
			customRenderer: entry.isPicture
				? (row: HTMLElement, text: HTMLElement) =>
						OnDemandRenderer(builder, id, 'combobox', position, text, row, entry.text)
				: undefined,
		}));
		// Nothing is marked as chosen that isn't.
		OpenDropdown(id, element, entries, this.onDropdownEvent, undefined, false, false, true);
		const list = GetDropdown(id)?.querySelector<HTMLElement>('.ui-grid[role="listbox"]');
		if (!list || list.parentElement!.querySelector('.ui-combobox-search-input')) return;
		list.ariaLabel = this.name || _('Entries');
		addSearchField({ list, cssClass: builder.options.cssClass, leave: () => this.leaveList() });
	}

	private leaveList(): void {
		CloseDropdown(this.id, true);
		this.field.focus();
	}

	/** The events leave with the window of the box, and not with that of the list. */
	private readonly onDropdownEvent: JSDialogCallback = (...event) => {
		const [objectType, eventType, object, data] = event;
		if (eventType === 'close') return true;
		const { id, builder } = this;
		const answer = builder.callback(objectType, eventType, object, data, builder);
		if (eventType === 'selected') {
			const [position] = String(data).split(';', 1);
			this.select(Number(position));
			this.setText(String(data).slice(position.length + 1));
			CloseDropdown(id, answer === 'focusHandled');
		}
		return true;
	};

	private showOpen(isOpen: boolean): void {
		this.isOpen = isOpen;
		for (const part of [this.field, this.button]) {
			part.ariaExpanded = String(isOpen);
			if (isOpen) part.setAttribute('aria-controls', CreateDropdownEntriesId(this.id));
			else part.removeAttribute('aria-controls');
		}
	}

	// --- What the engine says

	private update(data: ComboboxJSON): void {
		if (!isSame(data.entries, this.data.entries)) {
			this.entries = readEntries(data);
			if (this.isOpen) CloseDropdown(this.id);
		}
		this.data = data;
		const { text = '' } = data;
		const position = selectedPosition(data);
		this.mark(position);
		this.picture?.show(position);
		if (this.isFontBox || isTyping(this.field)) return;
		showText(this.field, text);
		this.reported = text;
	}

	/** -1 chooses none. */
	private select(position: number): void {
		const entry = this.entries[position];
		this.mark(position);
		if (entry) this.showUnlessWriting(entry.text);
		else if (position >= 0) {
			app.console.warn(`Cannot find entry with pos: "${position}" in "${this.id}"`);
		}
		this.picture?.show(position);
	}

	private setText(text: string): void {
		this.picture?.show(this.entries.findIndex((entry) => entry.text === text));
		this.showUnlessWriting(text);
	}

	private showUnlessWriting(text: string): void {
		if (this.field.ownerDocument.activeElement === this.field) return;
		showText(this.field, text);
		this.reported = text;
	}

	/** The list opens there. */
	private mark(position: number): void {
		this.entries.forEach((entry, at) => {
			entry.selected = at === position;
		});
	}

	/** The engine has drawn an entry. */
	private updatePictures(position: number): void {
		this.picture?.update(position);
		const image = this.builder.rendersCache.get(this.id)?.images.get(String(position));
		const row = GetDropdown(this.id)?.querySelector(`[id="${CSS.escape(entryIdOf(this.id, position))}"]`);
		if (!image || !row) return;
		row.replaceChildren(createPicture(image, 'ui-combobox-entry-text', this.entries[position].text));
	}
}

/** After what people call the box, which it gives. */
export function nameOpenButton(
	button: HTMLElement,
	parent: HTMLElement,
	field: HTMLElement,
	data: ComboboxJSON,
	builder: JSDialogBuilder,
): string {
	const name = GetA11yLabelText(parent, field, data, builder) || data.aria?.label || '';
	button.ariaLabel = name ? _('Open {name}').replace('{name}', () => name) : _('Open list');
	return name;
}

export const comboboxWidgets = [widget('combobox', combobox)];

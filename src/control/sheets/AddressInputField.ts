/**
 * The field before the formula bar: `map.addressInputField`. It shows the address of the selected cells, and takes
 * people to whatever cells they write into it, on other sheets too.
 */

import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import './addressInputField.css';

const GO = '.vyx:GoToCell';

export class AddressInputField {
	private readonly input = document.createElement('input');
	private address = '';
	/** What the server has been asked to go to. */
	private wanted = '';

	constructor(private readonly map: DocumentView) {
		const { input } = this;
		input.type = 'text';
		input.id = 'addressInput-input';
		input.ariaLabel = _('Name Box');
		input.autocomplete = 'off';
		input.spellcheck = false;
		const place = document.createElement('div');
		place.id = 'addressInput';
		place.append(input);
		document.getElementById('formulabar-row')!.prepend(place);

		const { signal } = map;
		map.on('celladdress', ({ address }) => this.show(address), signal);
		map.on('commandresult', (event) => event.commandName === GO && this.onAnswer(event.success), signal);
		input.addEventListener('focus', () => input.select());
		input.addEventListener('blur', () => this.restore());
		input.addEventListener('keydown', (event) => this.onKey(event));
	}

	focus(): void {
		this.input.focus();
	}

	/** Not over what is being written. An address that is selected, for typing over it, is so again when it changes. */
	private show(address: string): void {
		const { input } = this;
		const isUntouched = input.value === this.address;
		const isSelected = input.selectionStart === 0 && input.selectionEnd === input.value.length;
		const hasFocus = document.activeElement === input;
		this.address = address;
		if (isUntouched || !hasFocus) this.restore();
		if (isUntouched && hasFocus && isSelected) input.select();
	}

	private restore(): void {
		this.input.value = this.address;
	}

	private onKey(event: KeyboardEvent): void {
		if (event.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return;
		event.preventDefault();
		event.stopPropagation();
		this.wanted = this.input.value.trim();
		if (event.key === 'Enter' && this.wanted && this.wanted !== this.address) {
			this.map.sendVyxCommand(GO, { ToPoint: { type: 'string', value: this.wanted } });
		}
		this.restore();
		this.map.focus();
	}

	private onAnswer(success?: boolean): void {
		if (success !== false) return;
		const text = _('There is no cell with the name "%1".').replace('%1', () => this.wanted);
		this.map.uiManager.showSnackbar(text);
	}
}

/** The controls of the settings, each with its name beside it. */

import { h } from '../../dom/markup';

export function checkbox(
	id: string,
	label: string,
	isOn: boolean,
	onChange: (isOn: boolean) => void,
): HTMLElement {
	const box = (
		<input type="checkbox" id={id} checked={isOn} onChange={() => onChange(box.checked)} />
	) as HTMLInputElement;
	return (
		<div class="setting">
			{box}
			<label for={id}>{label}</label>
		</div>
	) as HTMLElement;
}

export interface Option {
	value: string;
	label: string;
}

/** A value that isn't among them is the last one. */
export function createSelectField(
	containerId: string,
	label: string,
	id: string,
	options: readonly Option[],
	selected: string,
	onChange: (value: string) => void,
): HTMLElement {
	const isKnown = !selected || options.some(({ value }) => value === selected);
	const select = (
		<select id={id} onChange={() => onChange(select.value)}>
			{[...options, ...(isKnown ? [] : [{ value: selected, label: selected }])].map(({ value, label }) => (
				<option value={value}>{label}</option>
			))}
		</select>
	) as HTMLSelectElement;
	select.value = selected || (options[0]?.value ?? '');
	return (
		<div id={containerId} class="setting view-input-container">
			<label for={id}>{label}</label>
			<div class="select-field">{select}</div>
		</div>
	) as HTMLElement;
}

/** What is behind `unit` stands behind the field. */
export function textField(
	id: string,
	label: string,
	value: string,
	onInput: (value: string) => void,
	look: { type?: string; placeholder?: string; unit?: string; min?: string } = {},
): HTMLElement {
	const { type = 'text', placeholder, unit, min } = look;
	const input = (
		<input
			type={type}
			id={id}
			value={value}
			placeholder={placeholder}
			min={min}
			// Addresses, keys and names of models run from the left in every language.
			dir="ltr"
			autocomplete="off"
			onInput={() => onInput(input.value.trim())}
		/>
	) as HTMLInputElement;
	return (
		<div id={`${id}container`} class="setting view-input-container">
			<label for={id}>{label}</label>
			<span class="ai-input-with-unit">
				{input}
				{unit}
			</span>
		</div>
	) as HTMLElement;
}

/** A key never comes back from the server: the field tells only whether there is one, and what is typed takes its place. */
export function secretField(
	id: string,
	label: string,
	isStored: boolean,
	onInput: (value: string) => void,
): HTMLElement {
	return textField(id, label, '', onInput, { type: 'password', placeholder: placeholderFor(isStored) });
}

export const placeholderFor = (isStored: boolean): string => (isStored ? '••••••••' : '');

export function areaField(
	id: string,
	label: string,
	value: string,
	onInput: (value: string) => void,
	placeholder = '',
): HTMLElement {
	const area = (
		<textarea
			id={id}
			rows={3}
			placeholder={placeholder}
			spellcheck="false"
			onInput={() => onInput(area.value.trim())}
		/>
	) as HTMLTextAreaElement;
	area.value = value;
	return (
		<div class="setting area">
			<label for={id}>{label}</label>
			{area}
		</div>
	) as HTMLElement;
}

export const note = (text: string): HTMLElement => (<p class="note">{text}</p>) as HTMLElement;

export function createFieldset(legend: string, name: string, ...controls: HTMLElement[]): HTMLElement {
	return (
		<fieldset class={`xcu-settings-fieldset ${name.startsWith('Grid-') ? 'grid-options-fieldset' : ''}`}>
			<legend>{legend}</legend>
			{controls}
		</fieldset>
	) as HTMLElement;
}

/**
 * Fields in which people write. What is typed stays here until it is done; then the engine gets all of it, and sends back
 * what it makes of it.
 */

import { createCalendar, focusDay } from '../../../app/interface/calendar';
import { app } from '../../../core/app';
import type { FormControl } from '../../../protocol/vectors/formControls';
import type { Draft, FormControlLayer } from '../VectorFormControlLayer';
import { filterCharacters, takesCharacter } from './characters';
import { typeByMask } from './masks';

type Editor = HTMLInputElement | HTMLTextAreaElement;

/**
 * In the order of the model's numbers. No number means left, and so does one beyond the list.
 */
const alignments = ['left', 'center', 'right'];
const filtered = ['numericField', 'currencyField', 'dateField'];

export const typableFields = {
	_takesCharacter: takesCharacter,
	_typeByMask: typeByMask,

	// Turns the picture of a field into one to write in: the element with the text gives way to an
	// editor, while the arrows stay and get listeners. The draft that comes back from following
	// the editor holds what isn't sent yet, and is kept under the wrapper. A wrapper without a
	// field in it is left as it is.
	_makeTypable(this: FormControlLayer, id: number, wrapper: HTMLElement, model: FormControl): void {
		const box = wrapper.querySelector<HTMLElement>('.ui-edit');
		const text = box?.firstElementChild;
		if (!box || !text) return;
		const { kind, duration, multiLine, dropdown, spin, disabled, readOnly, editMask, literalMask } = model;
		// A duration may exceed a day, which the browser's time input can't hold, so it is edited
		// as text.
		const isTime = kind === 'timeField' && !duration;
		const editor = isTime ? makeTimeInput(model) : makeEditor(model);
		editor.classList.add('vector-form-field');
		editor.style.textAlign = alignments[model.align ?? 0] ?? 'left';
		editor.disabled = Boolean(disabled);
		editor.readOnly = Boolean(readOnly);
		text.replaceWith(editor);
		if (kind === 'comboBox') {
			editor.role = 'combobox';
			editor.ariaExpanded = 'false';
		}

		const draft = isTime
			? this._followTime(id, editor as HTMLInputElement, model)
			: this._followText(id, editor, model);
		this._drafts.set(wrapper, draft);
		if (!isTime && (filtered.includes(kind!) || kind === 'timeField')) filterCharacters(editor, model);
		// The mask needs an input of one line; a field with several lines has a textarea instead.
		if (kind === 'patternField' && model.strictFormat && editMask && !multiLine) {
			typeByMask(editor as HTMLInputElement, editMask, literalMask ?? '');
		}

		// The editor is the first child and is skipped. With both an arrow to open and a pair to
		// step, the opener has to be taken off first, so that the pair is then at the front.
		const boxes = [...box.children].slice(1) as HTMLElement[];
		const opener = dropdown ? boxes.shift() : undefined;
		const [up, down] = spin ? boxes[0].children : [];
		const mayChange = !disabled && !readOnly;
		const step = (isUp: boolean) => {
			if (!mayChange) return;
			if (isTime) stepTime(editor as HTMLInputElement, draft, isUp);
			else {
				// What is typed goes out first, so that the engine steps from that text and not
				// from the one before it.
				draft.send();
				this._send(id, 'spin', isUp ? 'up' : 'down');
			}
		};
		up?.addEventListener('click', () => step(true));
		down?.addEventListener('click', () => step(false));
		// Where this closes a part that is open, nothing is opened anew, so a second click on the
		// arrow just closes it.
		const open = () => {
			if (mayChange && !this._closeOpenPart(wrapper)) this._openChoices(id, wrapper, model, editor, draft);
		};
		opener?.addEventListener('click', open);
		if (opener) opener.style.cursor = 'pointer';

		// Keys pressed during a composition belong to the input method. Escape takes the text back
		// before the focus leaves, as leaving would otherwise send it. Enter in a field with
		// several lines, and arrows in a time, fall through to the browser, which is why the
		// default is prevented only at the end.
		editor.addEventListener('keydown', (event: Event) => {
			const { key, altKey, isComposing } = event as KeyboardEvent;
			const isArrow = key === 'ArrowUp' || key === 'ArrowDown';
			if (isComposing) return;
			if (key === 'Escape') {
				draft.takeBack();
				editor.blur();
				app.map.focus();
			} else if (key === 'Enter' && !multiLine) draft.send();
			else if (isArrow && altKey && opener) open();
			else if (isArrow && up && !isTime) step(key === 'ArrowUp');
			else return;
			event.preventDefault();
		});
	},

	/** Sends the text when the field is left, and before anything else that the engine does with it. */
	_followText(this: FormControlLayer, id: number, editor: Editor, { text = '' }: FormControl): FieldDraft {
		// What the engine is taken to have. Each sending updates it, so Enter followed by leaving
		// the field sends the text once.
		let sent = text;
		let isComposing = false;
		editor.addEventListener('compositionstart', () => {
			isComposing = true;
		});
		editor.addEventListener('compositionend', () => {
			isComposing = false;
		});
		const draft = {
			// The browser writes the ends of lines in its own way.
			isUnsent: () => isComposing || linesOf(editor.value) !== linesOf(sent),
			send: () => {
				// An editor that was taken out of the page no longer sends.
				if (!editor.isConnected || linesOf(editor.value) === linesOf(sent)) return;
				sent = editor.value;
				this._send(id, 'text', sent);
			},
			takeBack: () => {
				editor.value = sent;
			},
		};
		editor.addEventListener('change', draft.send);
		return draft;
	},

	/** The browser tells of each part of a time that is entered: it goes out as a whole. */
	_followTime(this: FormControlLayer, id: number, input: HTMLInputElement, model: FormControl): FieldDraft {
		let sent = input.value;
		const takeBack = () => {
			input.value = sent;
		};
		const draft = {
			// A half entered time reads as an empty value, so the input's own verdict is needed to
			// tell it from a field that was emptied.
			isUnsent: () => input.validity.badInput || input.value !== sent,
			send: () => {
				if (!input.isConnected) return;
				// Half a time is none.
				if (input.validity.badInput) takeBack();
				const { value } = input;
				if (value === sent) return;
				sent = value;
				// An emptied field has no time to send and goes out as a text without content.
				if (value) this._send(id, 'time', withSeconds(value, model));
				else this._send(id, 'text');
			},
			takeBack,
		};
		// On blur rather than on change, which would come while the parts are still being entered.
		input.addEventListener('blur', draft.send);
		return draft;
	},

	/** The entries of a combo box, or a month to choose a day from. */
	_openChoices(
		this: FormControlLayer,
		id: number,
		wrapper: HTMLElement,
		{ kind, items = [], date }: FormControl,
		editor: Editor,
		draft: FieldDraft,
	): void {
		const goOn = () => editor.focus({ preventScroll: true });
		if (kind === 'comboBox' && items.length) {
			// A value set by script causes no change event, so the draft has to be sent here.
			const take = (index: number) => {
				editor.value = items[index];
				draft.send();
				goOn();
			};
			const entries = items.map((text) => ({ text }));
			this._openEntries(wrapper, 'listbox', entries, take);
		} else if (kind === 'dateField') {
			// The callback uses the closing function that is declared below it. That works because
			// a day can be picked only once the calendar has been opened, and by then the function
			// is there.
			const calendar = this._calendar(date, (day) => {
				close();
				// The day takes the place of what was typed.
				draft.takeBack();
				this._send(id, 'date', day);
				goOn();
			});
			const close = this._openUnder(wrapper, calendar);
		}
	},

	/** Opens at the day ("2024-02-29"), or at today. */
	_calendar(this: FormControlLayer, given: string | undefined, onPick: (day: string) => void): HTMLElement {
		// The place is returned empty and filled when the calendar has loaded. It may have been
		// closed by then, so a day gets the focus only if the place is still on the page.
		const place = document.createElement('div');
		place.className = 'jsdialog vector-form-calendar';
		createCalendar(given, onPick).then(
			(calendar) => {
				place.append(calendar);
				if (place.isConnected) void focusDay(calendar, given || calendar.today);
			},
			(failure) => app.console.error('The calendar could not be loaded:', failure),
		);
		return place;
	},
};

interface FieldDraft extends Draft {
	/** Puts back what the engine has. */
	takeBack(): void;
}

function makeEditor({ multiLine, text = '', kind }: FormControl): Editor {
	const editor = document.createElement(multiLine ? 'textarea' : 'input');
	editor.value = text;
	editor.autocomplete = 'off';
	if (kind === 'numericField' || kind === 'currencyField') editor.inputMode = 'decimal';
	return editor;
}

function makeTimeInput({ time = '', seconds }: FormControl): HTMLInputElement {
	const input = document.createElement('input');
	input.type = 'time';
	// A step of one second makes the browser offer seconds; with sixty it shows hours and minutes.
	input.step = seconds ? '1' : '60';
	input.value = time.slice(0, seconds ? 8 : 5);
	return input;
}

function stepTime(input: HTMLInputElement, draft: FieldDraft, isUp: boolean): void {
	// A half entered time has no value to step from, so the last one sent is put back first.
	if (input.validity.badInput) draft.takeBack();
	if (isUp) input.stepUp();
	else input.stepDown();
	draft.send();
}

/** The input leaves out seconds that are zero, and those that it doesn't show. */
function withSeconds(value: string, { seconds, time = '' }: FormControl): string {
	// Seconds that aren't shown are kept from the model: with "14:30:45" there, entering "15:10"
	// gives "15:10:45". Where the field shows seconds, or the model has none, ":00" is added.
	// Longer values already have their seconds.
	if (value.length !== 5) return value;
	return value + ((!seconds && time.slice(5, 8)) || ':00');
}

const linesOf = (text: string) => text.replace(/\r\n?/g, '\n');

/** Makes the element of a control that works: what keys and presses do in it. */

import { app } from '../../core/app';
import type { FormControl } from '../../protocol/vectors/formControls';
import { makeElement } from './elements';
import type { FormControlLayer } from './VectorFormControlLayer';

export const making = {
	// The order matters: _addBehaviour may put in further fields, such as the select of a
	// drop-down list, and the naming and the loop over tabIndex must reach those too. The wrapper
	// is returned without being put into the document.
	_make(this: FormControlLayer, id: number, model: FormControl): HTMLElement {
		const wrapper = document.createElement('div');
		wrapper.className = 'vector-form-control';
		const element = makeElement(model);
		element.style.margin = '0';
		wrapper.append(element);
		this._addBehaviour(id, wrapper, model);
		nameWidgets(wrapper, model);
		// Tab leads from one control to the next, and past them from the rest of the page.
		for (const widget of wrapper.querySelectorAll<HTMLElement>('button, input, select, textarea, a')) {
			widget.tabIndex = -1;
		}
		this._addPresses(wrapper, model);
		this._addKeys(id, wrapper);
		return wrapper;
	},

	// Listeners go on the wrapper where they can, since change and click events bubble up to it
	// from the widgets.
	_addBehaviour(this: FormControlLayer, id: number, wrapper: HTMLElement, model: FormControl): void {
		const { kind, disabled, dropdown } = model;
		switch (kind) {
			case 'checkBox':
				// Sends 1 for checked and 0 for unchecked.
				wrapper.addEventListener('change', ({ target }) =>
					this._send(id, 'state', Number((target as HTMLInputElement).checked)),
				);
				break;
			case 'optionButton':
				// A radio button reports a change when it becomes checked, not when it loses the
				// check to another, so no value is needed.
				wrapper.addEventListener('change', () => this._send(id, 'check'));
				break;
			case 'fileSelection':
				wrapper.querySelector('button')?.remove();
				this._makeTypable(id, wrapper, model);
				break;
			case 'textBox':
			case 'formattedField':
			case 'numericField':
			case 'currencyField':
			case 'dateField':
			case 'timeField':
			case 'patternField':
			case 'comboBox':
				this._makeTypable(id, wrapper, model);
				break;
			case 'listBox':
				if (dropdown) this._makeDropDownList(id, wrapper, model);
				else this._makeList(id, wrapper, model);
				break;
			case 'spinButton':
				this._makeSpinButton(id, wrapper, model);
				break;
			case 'scrollBar':
				this._makeScrollBar(id, wrapper, model);
				break;
			case 'imageControl':
				this._makeImageControl(id, wrapper, model);
				break;
			case 'imageButton':
				this._makeImageButton(id, wrapper, model);
				break;
			// These kinds do nothing when clicked. They have to be named, or the default below
			// would send a press for them.
			case 'label':
			case 'groupBox':
			case 'tableControl':
			case 'navigationBar':
				break;
			default:
				// Push buttons end up here, as does a model without a kind. readOnly doesn't
				// count: a button holds no value that a press would change.
				if (!disabled) wrapper.addEventListener('click', () => this._send(id, 'press'));
		}
	},

	// Decides where the focus goes on a press, and passes on clicks on a label and turns of the
	// wheel.
	_addPresses(this: FormControlLayer, wrapper: HTMLElement, { readOnly }: FormControl): void {
		wrapper.addEventListener('mousedown', (event) => {
			const target = event.target as Element;
			// Text fields and open parts need the browser's own handling, to place the caret for
			// instance.
			if (target.closest('.vector-form-field, .vector-form-open-part')) return;
			// Keeps the focus where it is. Check boxes and radio buttons are then focused by hand,
			// so that the keys work in them.
			event.preventDefault();
			const focusTarget = this._focusTarget(wrapper);
			if (focusTarget?.matches('[type="checkbox"], [type="radio"]'))
				focusTarget.focus({ preventScroll: true });
		});
		const input = wrapper.querySelector<HTMLInputElement>('[type="checkbox"], [type="radio"]');
		if (input) {
			// Cancelling the click makes the browser undo the change of state, so no change event
			// follows and nothing is sent.
			if (readOnly) input.addEventListener('click', (event) => event.preventDefault());
			wrapper.querySelector('label')?.addEventListener('click', () => input.disabled || input.click());
		}
		wrapper.addEventListener('wheel', (event) => {
			event.preventDefault();
			// An event that is being dispatched can't be dispatched again, so the canvas gets a
			// copy. This way the document still scrolls with the pointer over a control.
			document.getElementById('document-canvas')?.dispatchEvent(new WheelEvent(event.type, event));
		});
	},

	// Tab comes first, then an open part, then Escape. A key that none of them takes is left
	// untouched for the widget.
	_addKeys(this: FormControlLayer, id: number, wrapper: HTMLElement): void {
		const onKey = (event: KeyboardEvent) => {
			const { key, ctrlKey, altKey, metaKey, shiftKey, isComposing, target } = event;
			// While an input method composes a character, the keys belong to it.
			if (isComposing) return;
			if (ctrlKey || altKey || metaKey) {
				// What is stored has what stands in the field.
				if (key.toLowerCase() === 's') this._drafts.get(wrapper)?.send();
				// The event isn't stopped here, so the shortcut itself still runs after the draft
				// has been sent.
				return;
			}
			if (key === 'Tab') {
				// Closing may give the focus back to this control, so it has to happen before the
				// focus moves on.
				this._closeOpenPart(wrapper);
				this._moveFocus(id, !shiftKey);
			} else if (this._openPartOf(wrapper)?.takeKey?.(key)) {
				// Done there.
			} else if (key === 'Escape' && !(target as Element).matches('input.vector-form-field, textarea')) {
				// Escape in a text field doesn't come here; it is left for the field, where it
				// discards what was typed.
				app.map.focus();
			} else return;
			event.preventDefault();
			event.stopPropagation();
		};
		// In the capture phase the wrapper sees a key before the widgets inside it, and can keep
		// it from them.
		wrapper.addEventListener('keydown', onKey, { capture: true });
		wrapper.addEventListener('focusin', () => {
			// focusin bubbles, unlike focus, so one listener covers all widgets in the wrapper.
			this._lastFocused = id;
		});
	},
};

/** For screen readers. A field has no words beside it that belong to it. */
function nameWidgets(wrapper: HTMLElement, { name, label, kind }: FormControl): void {
	const widgets = 'input, select, textarea, .vector-form-list, .vector-form-value, .vector-form-image-box';
	const widget = wrapper.querySelector(widgets);
	// An empty label counts as none, and the name is used instead.
	const given = label || name;
	if (widget && given) widget.ariaLabel = given;
	// Without words on it, a button is only its name.
	const button = wrapper.querySelector('button');
	if (button && !label && given && kind !== 'fileSelection') button.ariaLabel = given;
}

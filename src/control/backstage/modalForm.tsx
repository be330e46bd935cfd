/** What the forms in the dialogs of the backstage are made of. */

import { _ } from '../../core/translate';
import { h } from '../../dom/markup';

/**
 * Makes the parts of a form, which a dialog puts together: fields with labels, a line for errors,
 * and the row of buttons. The submit button and the Enter key both end in the submit event, which
 * modalForm hands to its callback. The browser checks nothing, so the callback has to check the
 * input itself.
 */
export function modalForm(onSubmit: () => void | Promise<void>, children: readonly Element[]): HTMLElement {
	const form = <form class="backstage-modal-form">{children}</form>;
	// The client's own messages are translated.
	(form as HTMLFormElement).noValidate = true;
	form.addEventListener('submit', (event) => {
		// Otherwise the browser would send the form and load a page. Nobody waits for the callback
		// here, so it must deal with its own failures.
		event.preventDefault();
		void onSubmit();
	});
	return form;
}

/**
 * Counts up for as long as the page lives, so that each field gets an id of its own, to which its
 * label can point.
 */
let fields = 0;

export function textField(options: {
	value?: string;
	placeholder?: string;
	required?: boolean;
	maxLength?: number;
}): HTMLInputElement {
	const input = document.createElement('input');
	input.id = `backstage-field-${++fields}`;
	input.className = 'backstage-modal-input ui-edit';
	input.autocomplete = 'off';
	// Leave out an option that isn't wanted: given as undefined, it would be assigned too, and a
	// value would then read "undefined".
	return Object.assign(input, options);
}

/** `notes` stand below the field. */
export function field(label: string, input: HTMLInputElement, ...notes: Element[]): HTMLElement {
	return (
		<div class="backstage-modal-field">
			<label class="backstage-modal-field-label" for={input.id}>
				{label}
			</label>
			{input}
			{notes}
		</div>
	);
}

export const errorLine = (): HTMLElement => <div class="backstage-modal-error" role="alert" />;

export function submitButton(label: string): HTMLButtonElement {
	// Without a type, a button in a form submits it.
	const button = document.createElement('button');
	button.className = 'button button-primary';
	button.textContent = label;
	return button;
}

export const formActions = (onCancel: () => void, submit: HTMLElement): HTMLElement => (
	<div class="backstage-modal-actions">
		<button type="button" class="button" onClick={onCancel}>
			{_('Cancel')}
		</button>
		{submit}
	</div>
);

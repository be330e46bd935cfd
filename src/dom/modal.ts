/** Modal dialogs that the client raises by itself, as the browser's own. */

export interface ModalButton {
	id: string;
	text: string;
	/** The modal stays open when it gives true. */
	run?: () => unknown;
	isDefault?: boolean;
}

interface Modal {
	id: string;
	title?: string;
	lines?: string[];
	/** Empty entries are buttons that aren't wanted. */
	buttons?: (ModalButton | false | '')[];
	/** False: only a call of `close` ends it. */
	closable?: boolean;
}

export function openModal(options: Modal): HTMLDialogElement {
	const modal = createModal(options);
	const { closable = true } = options;
	if (!closable) {
		modal.setAttribute('closedby', 'none');
		modal.addEventListener('cancel', (event) => event.preventDefault());
	}
	modal.addEventListener('close', () => modal.remove());
	// An inert modal takes no focus. One that asks nothing must not, while the page that frames this one has it.
	modal.inert = !closable && !document.hasFocus();
	modal.showModal();
	modal.inert = false;
	return modal;
}

/** Puts a modal on the page, where it waits for `showModal`. Whoever makes it removes it too. */
export function createModal({ id, title, lines = [], buttons = [] }: Modal): HTMLDialogElement {
	document.getElementById(id)?.remove();
	const modal = document.createElement('dialog');
	modal.id = id;
	modal.className = 'vexa-modal';
	// Texts come from documents and peers too: they only ever become text.
	if (title) {
		const heading = document.createElement('h2');
		heading.textContent = title;
		modal.append(heading);
		modal.ariaLabel = title;
	}
	for (const line of lines) {
		if (!line) continue;
		const paragraph = document.createElement('p');
		paragraph.textContent = line;
		modal.append(paragraph);
	}
	const row = document.createElement('div');
	row.className = 'vexa-modal-buttons';
	for (const button of buttons) if (button) row.append(createButton(modal, button));
	if (row.childElementCount) modal.append(row);

	// Its keys are not the document's.
	modal.addEventListener('keydown', (event) => event.stopPropagation());
	document.body.append(modal);
	return modal;
}

function createButton(
	modal: HTMLDialogElement,
	{ id, text, run, isDefault }: ModalButton,
): HTMLButtonElement {
	const button = document.createElement('button');
	button.id = id;
	button.type = 'button';
	button.className = isDefault ? 'vexa-modal-button default' : 'vexa-modal-button';
	button.textContent = text;
	button.autofocus = isDefault ?? false;
	button.addEventListener('click', () => {
		if (run?.() !== true) modal.close();
	});
	return button;
}

/** Modals of the browser's own, which keep the rest of the page from being used: over frames, and while it waits. */

export interface ModalButton {
	id: string;
	text: string;
	/** The modal stays open when it gives true. */
	run?: () => unknown;
	isDefault?: boolean;
}

/** A modal that only a call of `close` ends. */
export function openBlockingModal(id: string): HTMLDialogElement {
	const modal = createModal({ id });
	modal.setAttribute('closedby', 'none');
	modal.addEventListener('cancel', (event) => event.preventDefault());
	// Whoever fills cells may press Tab just then. The focus would leave the page, and not be given back at the end.
	modal.addEventListener('keydown', (event) => event.key === 'Tab' && event.preventDefault());
	modal.addEventListener('close', () => modal.remove());
	// An inert modal takes no focus. This one must not, while the page that frames the editor has it.
	modal.inert = !document.hasFocus();
	showModal(modal);
	modal.inert = false;
	return modal;
}

/** How people get back to where they were when a modal came over the page, if browsers don't see to it. */
const waysBack = new WeakMap<HTMLDialogElement, () => void>();

/** At its end the focus is where it was. Browsers forget frames, and the caret in texts with formats. */
export function showModal(modal: HTMLDialogElement): void {
	const { activeElement } = document;
	if (activeElement instanceof HTMLIFrameElement) waysBack.set(modal, () => activeElement.focus());
	else waysBack.set(modal, keepCaret());
	modal.addEventListener('close', () => goBack(modal));
	modal.showModal();
}

/** Gives what puts the caret back into the text with formats where it is now, once that has the focus again. */
export function keepCaret(): () => void {
	const { activeElement } = document;
	const range = getSelection()?.rangeCount ? getSelection()!.getRangeAt(0).cloneRange() : undefined;
	if (!range || !activeElement?.contains(range.startContainer) || isForDocument(activeElement))
		return () => {};
	return () => {
		if (document.activeElement !== activeElement) return;
		getSelection()!.removeAllRanges();
		getSelection()!.addRange(range);
	};
}

/** What is typed there goes into the document. It sees to its caret itself. */
const isForDocument = (element: Element) => element.classList.contains('vexa-text-input');

function goBack(modal: HTMLDialogElement): void {
	waysBack.get(modal)?.();
	waysBack.delete(modal);
}

/** The focus is again where it was, unless the page that frames the editor has it now. */
export function closeBlockingModal(modal: HTMLDialogElement): void {
	if (!document.hasFocus()) {
		modal.remove();
		return;
	}
	modal.close();
	// At once: the event comes later, and the next letter may be faster.
	goBack(modal);
}

/** Puts a modal on the page, where it waits for `showModal`. Whoever makes it removes it too. */
export function createModal({
	id,
	buttons = [],
}: {
	id: string;
	buttons?: ModalButton[];
}): HTMLDialogElement {
	document.getElementById(id)?.remove();
	const modal = document.createElement('dialog');
	modal.id = id;
	modal.className = 'vexa-modal';
	if (buttons.length) {
		const row = document.createElement('div');
		row.className = 'vexa-modal-buttons';
		row.append(...buttons.map((button) => createButton(modal, button)));
		modal.append(row);
	}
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

/** Notices, questions, progress and errors, each with its widgets and what its buttons do. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { generateModalId, sendJSON } from '../jsdialog/host/localModals';
import type { UIManager } from '../shell/UIManager';
import { copyErrorDetails } from './errorDetails';
import { DISMISSED, type ModalCallback } from './modals';

/**
 * A widget in the making: showModalWithCustomButtons copies all members into the JSON and adds the
 * type. What a click does comes from the callback with the same id.
 */
interface ModalButton {
	id: string;
	text?: string;
	func_?: () => void;
	[member: string]: unknown;
}

/**
 * Each kind describes its widgets as JSON and passes it to showModal with a list of callbacks. The
 * two are tied together only by the ids of the widgets, so an id has to change in both. The
 * methods use `this` as the UIManager and have to be called on it.
 */
export const modalKinds = {
	/**
	 * A notice with up to two lines. The button runs the callback and closes the modal, unless that gives true. With
	 * nothing but its id, a modal is for who fills it in, and a click anywhere closes it.
	 */
	showInfoModal(
		this: UIManager,
		id: string,
		title?: string,
		message1?: string,
		message2?: string,
		buttonText?: string,
		callback?: () => unknown,
		withCancel = false,
		focusId?: string,
	): void {
		const [answer, cancel] = [`${id}-response`, `${id}-cancel`];
		// Only a missing title counts as none: with '' as title the modal isn't bare. For the
		// messages and the button, '' is the same as nothing.
		const isBare = title === undefined && !message1 && !message2 && !buttonText && !withCancel;
		const json = this._modalDialogJSON(
			id,
			title,
			true,
			[
				phoneTitle(title),
				text('info-modal-label1', message1),
				text('info-modal-label2', message2),
				buttonRow(
					withCancel && button(cancel, _('Cancel')),
					button(answer, buttonText, { has_default: true, hidden: !buttonText }),
				),
			],
			focusId ?? (buttonText ? answer : undefined),
			isBare,
		);
		this.showModal(json, [{ id: answer, func: this._closeUnless(id, callback) }], cancel);
		// Comes after showModal, since it looks for the labels of this modal in the page.
		describeByMessages(id);
		const container = document.getElementById(generateModalId(id));
		// With no button to take the focus, the window itself gets it, so that the keyboard
		// doesn't stay in what lies behind.
		if (container && !buttonText && !withCancel) {
			container.classList.add('focus-hidden');
			container.focus();
		}
	},

	showProgressBarDialog(
		this: UIManager,
		id: string,
		title: string,
		message: string,
		buttonText: string,
		callback?: () => unknown,
		value?: number,
		cancelCallback?: () => void,
		infinite = false,
	): void {
		const [answer, cancel] = [`${id}-response`, `${id}-cancel`];
		const json = this._modalDialogJSON(
			id,
			title,
			true,
			[
				phoneTitle(title),
				text('info-modal-label1', message),
				progressBar(generateModalId(id), value, infinite),
				buttonRow(
					button(cancel, _('Cancel')),
					button(answer, buttonText, { has_default: true, hidden: !buttonText }),
				),
			],
			buttonText ? answer : cancel,
		);
		const callbacks = [
			{ id: answer, func: this._closeUnless(id, callback) },
			{ id: cancel, func: cancelCallback },
		];
		this.showModal(json, callbacks, cancel);
	},

	/** Percent. `id` is the one that the dialog was opened with. */
	setDialogProgress(this: UIManager, id: string, value: number, infinite = false): void {
		// The same key as at opening, so that progressBar gives the same id and the update meets
		// the right widget. The whole bar is described anew: an endless one has to be passed
		// `infinite` again, or it turns into one with a value.
		const key = generateModalId(id);
		sendJSON({ id: key, jsontype: 'dialog', action: 'update', control: progressBar(key, value, infinite) });
	},

	showModalWithCustomButtons(
		this: UIManager,
		id: string,
		title: string,
		message: string,
		cancellable: boolean,
		buttons: ModalButton[],
		callbacks: (ModalCallback & { func_?: () => void })[],
		errorDetail?: string,
		focusId?: string,
	): void {
		const json = this._modalDialogJSON(
			id,
			title,
			Boolean(cancellable),
			[
				phoneTitle(title),
				text('info-modal-label1', message),
				...(errorDetail ? [this._technicalDetailsExpander(errorDetail)] : []),
				buttonRow(...buttons.map((data) => ({ ...data, type: 'pushbutton' }))),
			],
			focusId,
		);
		// Only callbacks for one of the buttons are wrapped so that they close the modal. Others,
		// such as one for DISMISSED, are passed on as they are.
		const ids = new Set(buttons.map((data) => data.id));
		const own = callbacks.map((entry) => {
			if (!ids.has(entry.id)) return entry;
			const close = () => {
				entry.func_?.();
				this.closeModal(generateModalId(id));
			};
			// The wrapper takes the place of any `func` the entry had, so the work of a button has
			// to be in `func_`.
			return { ...entry, func: close };
		});
		this.showModal(json, own);
	},

	showInputModal(
		this: UIManager,
		id: string,
		title: string,
		message: string,
		defaultValue: string,
		buttonText: string,
		callback: (value: string) => void,
		passwordInput = false,
		cancelCallback?: () => void,
	): void {
		// The field is described as 'input-modal', but the focus goes to its input element, whose
		// id ends in '-input'. typedIn relies on the same ending.
		const json = this._modalDialogJSON(
			id,
			title,
			isCancellable(),
			[
				{ ...text('info-modal-label1', message), labelFor: 'input-modal' },
				field('input-modal', defaultValue, 'info-modal-label1', passwordInput),
				okCancel(buttonText),
			],
			'input-modal-input',
		);
		// The Cancel button and any other way of dismissing the dialog lead to the same callback.
		const callbacks: ModalCallback[] = [
			{
				id: 'response-ok',
				func: () => {
					// Read before closing, because the text is taken from the field in the page.
					// An empty field gives ''.
					callback(typedIn(id, 'input-modal'));
					this.closeModal(generateModalId(id));
				},
			},
			{ id: 'response-cancel', func: cancelCallback },
			{ id: DISMISSED, func: cancelCallback },
		];
		this.showModal(json, callbacks);
	},

	/** Asks for a new password, twice. */
	showPasswordConfirmModal(
		this: UIManager,
		id: string,
		title: string,
		message: string,
		buttonText: string,
		callback: (password: string) => void,
	): void {
		// text() hides a label without content. The one for the mismatch is empty at first, so it
		// sets `hidden` back to false; otherwise the message put into it later would stay out of
		// sight.
		const json = this._modalDialogJSON(
			id,
			title,
			isCancellable(),
			[
				{ ...text('info-modal-label1', message), labelFor: 'password-modal' },
				field('password-modal', '', 'info-modal-label1', true),
				{ ...text('info-modal-label2', _('Confirm password')), labelFor: 'password-confirm' },
				field('password-confirm', '', 'info-modal-label2', true),
				{ ...text('info-modal-label-mismatch'), allyRole: 'alert', hidden: false },
				okCancel(buttonText),
			],
			'password-modal-input',
		);
		const confirm = () => {
			const password = typedIn(id, 'password-modal');
			// The callback gets the password only when both fields agree. Otherwise the modal
			// stays open for another try.
			if (password === typedIn(id, 'password-confirm')) {
				callback(password);
				this.closeModal(generateModalId(id));
				return;
			}
			// Only the text of this one label is sent, not the whole dialog. The id has to be that
			// of the empty label described above.
			const control_id = 'info-modal-label-mismatch';
			const message = _('The confirmation does not match the password');
			const data = { control_id, action_type: 'setText', text: message };
			sendJSON({ id: generateModalId(id), jsontype: 'dialog', action: 'action', data });
		};
		this.showModal(json, [{ id: 'response-ok', func: confirm }]);
	},

	showYesNoButton(
		this: UIManager,
		id: string,
		title: string,
		message: string,
		yesButtonText: string,
		noButtonText?: string,
		yesFunction?: () => void,
		noFunction?: () => void,
		cancellable = false,
		focusId?: string,
	): void {
		// The ids of the widgets contain the key of the modal, unlike the fixed 'response-ok' of
		// other kinds. A `focusId` has to be given in that longer form, such as the key followed
		// by '-yesbutton'.
		const key = generateModalId(id);
		const widgets = [
			{ ...phoneTitle(title), id: `${key}-title` },
			text(`${key}-label`, message),
			buttonRow(
				noButtonText && button(`${key}-nobutton`, noButtonText),
				button(`${key}-yesbutton`, yesButtonText),
			),
		];
		const json = this._modalDialogJSON(id, title, cancellable, widgets, focusId);
		// Makes the handler for either button. The function of the caller runs first; if it
		// throws, the modal stays open.
		const closing = (run?: () => void) => () => {
			run?.();
			this.closeModal(key);
		};
		this.showModal(json, [
			{ id: `${key}-nobutton`, func: closing(noFunction) },
			{ id: `${key}-yesbutton`, func: closing(yesFunction) },
		]);
	},

	showConfirmModal(
		this: UIManager,
		id: string,
		title: string,
		message: string,
		buttonText: string,
		callback?: () => void,
		hideCancelButton = false,
		cancelCallback?: () => void,
	): void {
		const json = this._modalDialogJSON(id, title, isCancellable(), [
			text('info-modal-label1', message),
			okCancel(buttonText, hideCancelButton === true),
		]);
		// What the callback returns is ignored: unlike with _closeUnless, it can't keep the modal
		// open by giving true.
		const confirm = () => {
			callback?.();
			this.closeModal(generateModalId(id));
		};
		this.showModal(json, [
			{ id: 'response-ok', func: confirm },
			{ id: 'response-cancel', func: cancelCallback },
		]);
	},

	showErrorModal(
		this: UIManager,
		message: string,
		errorDetail?: string,
		buttonText = _('Close'),
		callback?: () => void,
	): void {
		// All errors share this id, while for the other kinds the caller names the modal.
		const id = 'vexa_alert';
		// copyErrorDetails finds the button by this id to show the check mark, so the two have to
		// agree.
		const copy = {
			id: 'copy-error-details',
			type: 'pushbutton',
			image: 'lc_copy.svg',
			aria: { label: _('Copy error details') },
		};
		const json = this._modalDialogJSON(
			id,
			'',
			isCancellable(),
			[
				text('info-modal-label1', message),
				...(errorDetail ? [this._technicalDetailsExpander(errorDetail)] : []),
				buttonRow(errorDetail && copy, button('response-ok', buttonText, { has_default: true })),
			],
			'response-ok',
		);
		const close = () => {
			callback?.();
			this.closeModal(generateModalId(id));
		};
		// Copying leaves the modal open. The button is only there when there are details, so ''
		// merely satisfies the type.
		this.showModal(json, [
			{ id: 'response-ok', func: close },
			{ id: copy.id, func: () => copyErrorDetails(this, message, errorDetail ?? '') },
		]);
	},

	_technicalDetailsExpander(this: UIManager, errorDetail: string): WidgetJSON {
		return {
			id: 'technical-details-expander',
			type: 'expander',
			expanded: false,
			children: [
				text('technical-details-label', _('Show technical details')),
				{
					id: 'technical-details-text',
					type: 'multilineedit',
					text: errorDetail,
					rows: 5,
					readonly: true,
					labelledBy: 'technical-details-label',
				},
			],
		};
	},

	/** An answer that closes the modal, unless its callback gives true: then whoever asked closes it later. */
	_closeUnless(this: UIManager, id: string, callback?: () => unknown): () => void {
		return () => {
			// Only true itself keeps the modal open. An async callback gives a promise, so its
			// modal closes at once, before the work is done.
			if (callback?.() !== true) this.closeModal(generateModalId(id));
		};
	},
};

/** On a small screen Back does it. */
function isCancellable(): boolean {
	return !window.mode.isDesktop();
}

function text(id: string, content = ''): WidgetJSON {
	// Without content the label is hidden, so callers can list their optional lines without
	// checking them first.
	return { id, type: 'fixedtext', text: content, hidden: !content };
}

/** Phones have no title bar. */
export function phoneTitle(title?: string): WidgetJSON {
	// The title is part of the widgets on every device and only its visibility differs. Without a
	// title it is hidden on phones too.
	const visible = window.mode.isSmallScreenDevice();
	return { ...text('info-modal-tile-m', title), visible, cssClass: 'phone-title' };
}

function button(id: string, label?: string, more: object = {}): WidgetJSON {
	// `more` is spread last and wins over the members before it.
	return { id, type: 'pushbutton', text: label, ...more };
}

/**
 * The ids are fixed, so whoever uses this row has to register callbacks for 'response-ok' and,
 * where needed, 'response-cancel'. A Cancel button that isn't wanted is hidden, not left out.
 */
export function okCancel(buttonText: string, hideCancel = false): WidgetJSON {
	const cancel = button('response-cancel', _('Cancel'), { hidden: hideCancel });
	return buttonRow(cancel, button('response-ok', buttonText, { has_default: true }));
}

/** The last one keeps its place when another isn't wanted. */
function buttonRow(...buttons: (WidgetJSON | false | '' | undefined)[]): WidgetJSON {
	// Whatever is false, '' or undefined becomes an empty container. A notice without Cancel thus
	// still has two children, and its answer is the second.
	return {
		id: '',
		type: 'buttonbox',
		text: '',
		enabled: true,
		vertical: false,
		layoutstyle: 'end',
		children: buttons.map((data) => data || { id: '', type: 'container' }),
	};
}

/**
 * `label` is the id of the text that names the field, not the text itself.
 */
function field(id: string, value: string, label: string, password: boolean): WidgetJSON {
	return { id, type: 'edit', password, text: value, labelledBy: label };
}

function progressBar(key: string, value = 0, infinite = false): WidgetJSON {
	return { id: `${key}-progressbar`, type: 'progressbar', value, maxValue: 100, infinite };
}

/** What stands in a field of a modal now. */
function typedIn(modalId: string, fieldId: string): string {
	// Searched within this modal, because ids such as 'input-modal' are the same for each modal of
	// that kind.
	const container = document.getElementById(generateModalId(modalId));
	return container?.querySelector<HTMLInputElement>(`#${fieldId}-input`)?.value ?? '';
}

/** The messages are read out with the title. Several notices may be open, and ids are for the whole page. */
function describeByMessages(id: string): void {
	// Runs later as a layouting task. If the modal is gone by then, no labels are found and
	// nothing happens.
	app.layoutingService.appendLayoutingTask(() => {
		const container = document.getElementById(generateModalId(id));
		const labels = [...(container?.querySelectorAll('[id^="info-modal-label"]') ?? [])].filter(
			({ textContent }) => textContent.trim(),
		);
		for (const label of labels) {
			// getElementById gives the first element with an id. If that is a label of another
			// open notice, this one gets the key of its modal appended; otherwise the description
			// would point to the other notice's message.
			if (document.getElementById(label.id) !== label) label.id += `-${generateModalId(id)}`;
		}
		if (labels.length) {
			// Having labels proves that the container exists. The description goes on the form
			// inside it, which has to be there.
			const form = container!.querySelector('form')!;
			form.setAttribute('aria-describedby', labels.map((label) => label.id).join(' '));
		}
	});
}

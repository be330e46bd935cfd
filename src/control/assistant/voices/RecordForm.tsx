/** For what people keep under a name: a tone of voice, or a prompt. */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';

/**
 * The caller owns this object and may give it more fields, as the tone form does with its icon.
 */
export interface RecordDraft {
	name: string;
	text: string;
}

/**
 * Texts come from the caller, so the form itself knows nothing of tones or prompts.
 */
interface RecordFormTexts {
	title: string;
	name: string;
	nameLabel: string;
	namePlaceholder: string;
	text: string;
	textLabel: string;
	textPlaceholder: string;
	save: string;
	back: string;
	delete: string;
}

interface RecordFormProps {
	texts: RecordFormTexts;
	draft: RecordDraft;
	longestText: number;
	/** Between the heading and the name. */
	above?: HTMLElement;
	/**
	 * Takes no arguments: the caller reads the draft it passed in, which holds the latest input.
	 */
	onSave(): void;
	onBack(): void;
	/** Only for what is stored already. */
	onDelete?(): void;
}

/**
 * A maxlength limits what people type, not a value set by script, so a longer stored name would
 * still be shown whole.
 */
const LONGEST_NAME = 50;

/** It writes into the draft. */
export function RecordForm({ texts, draft, longestText, above, ...on }: RecordFormProps): HTMLElement {
	const save = (
		<button type="submit" class="ui-pushbutton">
			{texts.save}
		</button>
	) as HTMLButtonElement;
	// Text of spaces alone counts as empty. The draft keeps the spaces as typed, so trimming is
	// left to whoever saves it.
	const check = () => {
		save.disabled = !draft.name.trim() || !draft.text.trim();
	};
	const name = (
		<input
			type="text"
			class="ui-edit-input"
			maxlength={LONGEST_NAME}
			placeholder={texts.namePlaceholder}
			aria-label={texts.nameLabel}
			onInput={() => {
				draft.name = name.value;
				check();
			}}
		/>
	) as HTMLInputElement;
	const text = (
		<textarea
			class="ui-edit-input"
			rows={4}
			maxlength={longestText}
			placeholder={texts.textPlaceholder}
			aria-label={texts.textLabel}
			onInput={() => {
				draft.text = text.value;
				check();
			}}
		/>
	) as HTMLTextAreaElement;
	// Fills the fields from the draft, which may hold unsaved edits when the form is built again
	// after a cancelled delete.
	[name.value, text.value] = [draft.name, draft.text];
	// Setting a value by script fires no input event, so the button's first state has to be worked
	// out here. A new, empty draft starts with saving disabled.
	check();
	const trash = (<img alt="" />) as HTMLImageElement;
	QFUtil.setImage(trash, 'lc_aichat_trash.svg', app.map);
	return (
		<form
			class="aichat-record-form"
			onSubmit={(event) => {
				// Without this the browser would submit the form itself and load a page. Enter in
				// the name field arrives here too, but not while the submit button is disabled.
				event.preventDefault();
				on.onSave();
			}}
		>
			<div class="aichat-picker-head">
				<button type="button" class="aichat-icon-button" aria-label={texts.back} onClick={on.onBack}>
					←
				</button>
				<h3>{texts.title}</h3>
				{on.onDelete && (
					<button
						type="button"
						class="aichat-icon-button aichat-record-delete"
						aria-label={texts.delete}
						onClick={on.onDelete}
					>
						{trash}
					</button>
				)}
			</div>
			{above}
			<span aria-hidden="true">{texts.name}</span>
			{name}
			<span aria-hidden="true">{texts.text}</span>
			{text}
			<div class="aichat-approval-buttons">
				<button type="button" class="ui-pushbutton" onClick={on.onBack}>
					{_('Cancel')}
				</button>
				{save}
			</div>
		</form>
	) as HTMLElement;
}

/**
 * The question deletes nothing itself; both answers are left to the caller.
 */
interface DeleteQuestionProps {
	title: string;
	text: string;
	label: string;
	onDelete(): void;
	onCancel(): void;
}

/**
 * Cancel comes before Delete, so Picker.show(), which focuses the first usable input or button,
 * lands on the harmless answer.
 */
export function DeleteQuestion({ title, text, label, onDelete, onCancel }: DeleteQuestionProps): HTMLElement {
	return (
		<fieldset class="aichat-record-form" aria-label={label}>
			<h3>{title}</h3>
			<p>{text}</p>
			<div class="aichat-approval-buttons">
				<button type="button" class="ui-pushbutton" aria-label={_('Cancel delete')} onClick={onCancel}>
					{_('Cancel')}
				</button>
				<button type="button" class="ui-pushbutton" onClick={onDelete}>
					{_('Delete')}
				</button>
			</div>
		</fieldset>
	) as HTMLElement;
}

/**
 * Leaving out pressed makes a plain button instead of a switch, and leaving out onEdit drops the
 * edit button, in which case editLabel has no use.
 */
interface RecordChipProps {
	text: string;
	label: string;
	pressed?: boolean;
	editLabel?: string;
	onPress(): void;
	onEdit?(): void;
}

/** One of them in a list, and beside it the way to change it. */
export function RecordChip({
	text,
	label,
	pressed,
	editLabel,
	onPress,
	onEdit,
}: RecordChipProps): HTMLElement {
	const pen = (<img alt="" />) as HTMLImageElement;
	// The image is set only when there is an edit button to hold it.
	if (onEdit) QFUtil.setImage(pen, 'lc_edit.svg', app.map);
	// False has to become the string "false", a switch that is off, while undefined stays
	// undefined for a button that is no switch.
	const isSwitch = pressed === undefined ? undefined : String(pressed);
	return (
		<li class="ui-chip">
			<button type="button" class="ui-chip-main" aria-label={label} aria-pressed={isSwitch} onClick={onPress}>
				{text}
			</button>
			{onEdit && (
				<button
					type="button"
					class="ui-chip-action"
					aria-label={editLabel}
					data-vexatip={editLabel}
					onClick={onEdit}
				>
					{pen}
				</button>
			)}
		</li>
	) as HTMLElement;
}

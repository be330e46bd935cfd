/** How the assistant is to write: one of some tones, or one that people describe; and with emoji or without. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { AIChatSidebar } from '../AIChatSidebar';
import { IconChoice } from './IconChoice';
import { Picker } from './Picker';
import { DeleteQuestion, RecordChip, RecordForm } from './RecordForm';
import { type CustomTone, TONE_PRESETS, Voices } from './Voices';

/**
 * Checked only where the add button is built; tones already stored stay listed and editable at the
 * limit.
 */
const MAX_CUSTOM_TONES = 20;
const MAX_TONE_DESC_LEN = 1000;

/**
 * The replacement is a function because people choose the names: in a plain string, "$&" would be
 * read as a pattern.
 */
const toneLabel = (name: string) => _('{0} tone').replace('{0}', () => name);

/**
 * Shows one view at a time in the inherited section: the list, the form, or the question before a
 * deletion. Each is passed to show() with its own way back. The chip's label is derived from
 * voices, so whatever changes the selection, a tone or the emoji setting has to call labelChip()
 * afterwards.
 */
export class TonePicker extends Picker {
	constructor(panel: AIChatSidebar) {
		super(panel, 'tone');
		// The chip and the panel are set by the base constructor, so this has to follow super().
		this.labelChip();
	}

	private get voices(): Voices {
		return this.panel.voices;
	}

	labelChip(): void {
		const { selectedTone, emojify } = this.voices;
		const preset = TONE_PRESETS.find(({ id }) => id === selectedTone);
		const custom = this.voices.findCustomTone(selectedTone);
		const name = preset?.label ?? custom?.name;
		// A custom tone's icon is shown regardless, a preset's only with emojify on. "formal"
		// gives "💼 Formal" with it and "Formal" without; with no tone the chip reads "Set Tone".
		const icon = custom?.icon ?? (emojify ? preset?.icon : undefined);
		this.chip.textContent = name ? [icon, name].filter(Boolean).join(' ') : _('Set Tone');
		this.chip.ariaLabel = name
			? _('Tone of voice: {0}{1}')
					.replace('{0}', () => name)
					.replace('{1}', emojify ? ` ${_('with emoji')}` : '')
			: _('Set tone of voice');
	}

	// --- The list

	protected override openList(): void {
		const { voices } = this;
		// Presets pass no onEdit, so only people's own tones get an edit button.
		const chip = (id: string, icon: string, name: string, onEdit?: () => void) => (
			<RecordChip
				text={`${icon} ${name}`}
				label={toneLabel(name)}
				pressed={voices.selectedTone === id}
				editLabel={_('Edit tone')}
				onPress={() => this.select(id)}
				onEdit={onEdit}
			/>
		);
		const own = voices.customTones.map((tone) =>
			chip(tone.id, tone.icon, tone.name, () => this.openForm(tone)),
		);
		const label = () => {
			emojify.textContent = voices.emojify ? _('On') : _('Off');
			emojify.ariaLabel = `${_('Emojify')}: ${emojify.textContent}`;
			emojify.ariaPressed = String(voices.emojify);
		};
		// Unlike select(), this leaves the list open, so both the button and the chip need new
		// labels.
		const toggle = () => {
			voices.setEmojify(!voices.emojify);
			label();
			this.labelChip();
		};
		// label and toggle use this element before its declaration, so neither may be called until
		// it exists.
		const emojify = (<button type="button" class="ui-pushbutton" onClick={toggle} />) as HTMLElement;
		label();
		const reset = () => {
			// Set before select(), whose labelChip() then sees both changes; select() also closes
			// the picker.
			voices.setEmojify(false);
			this.select(null);
		};
		const isFull = voices.customTones.length >= MAX_CUSTOM_TONES;
		const content = (
			<div>
				<div class="aichat-picker-head">
					<h3>{_('Tone of voice')}</h3>
					<button type="button" class="ui-link" onClick={reset}>
						{_('Reset voice')}
					</button>
				</div>
				<ul class="aichat-record-list">{TONE_PRESETS.map(({ id, icon, label }) => chip(id, icon, label))}</ul>
				{own.length > 0 && <p>{_('Your tones')}</p>}
				{own.length > 0 && <ul class="aichat-record-list">{own}</ul>}
				<button type="button" class="ui-link" disabled={isFull} onClick={() => this.openForm()}>
					{_('+ Add my own voice')}
				</button>
				<div class="aichat-emojify">
					<span>😌 {_('Emojify')}</span>
					{emojify}
				</div>
			</div>
		) as HTMLElement;
		// The first match in document order: the selected tone, or else the Emojify button if that
		// is on. With neither, the focus goes to the first tone.
		const selected = content.querySelector<HTMLElement>('[aria-pressed="true"]');
		this.show(content, undefined, selected ?? content.querySelector<HTMLElement>('.ui-chip-main'));
	}

	/**
	 * Null clears the selection. Closing returns the focus to the chip.
	 */
	private select(id: string | null): void {
		this.voices.selectTone(id);
		this.labelChip();
		this.close();
	}

	// --- One's own

	private openForm(stored?: CustomTone): void {
		// A copy, so typing leaves the stored tone alone until save(), and going back to the list
		// drops the edits. A new tone starts with the most recent icon.
		const draft = {
			name: stored?.name ?? '',
			text: stored?.description ?? '',
			icon: stored?.icon ?? this.voices.recentIcons[0],
		};
		this.showForm(draft, stored);
	}

	private showForm(draft: { name: string; text: string; icon: string }, stored?: CustomTone): void {
		const back = () => this.openList();
		const ask = () => {
			// Builds the form again around the same draft, so unsaved edits outlive a cancelled
			// delete. It is also passed to show(), so Escape does the same as Cancel.
			const cancel = () => this.showForm(draft, stored);
			const question = (
				<DeleteQuestion
					title={_('Delete tone')}
					text={`${_('This tone of voice will be deleted')}: ${draft.icon} ${stored!.name}`}
					label={_('Delete tone confirmation')}
					onDelete={() => this.delete(stored!)}
					onCancel={cancel}
				/>
			);
			this.show(question, cancel);
		};
		const form = (
			<RecordForm
				texts={{
					title: _('Tone of voice'),
					name: _('Name your tone'),
					nameLabel: _('Tone name'),
					namePlaceholder: _('e.g. Quick reply'),
					text: _('Describe how AI should write'),
					textLabel: _('Tone description'),
					textPlaceholder: _('Write short, direct sentences. Use plain language and skip the small talk.'),
					save: _('Save voice'),
					back: _('Back to tones'),
					delete: _('Delete tone'),
				}}
				draft={draft}
				longestText={MAX_TONE_DESC_LEN}
				above={new IconChoice(this.voices, draft).element}
				onSave={() => this.save(draft, stored)}
				onBack={back}
				onDelete={stored && ask}
			/>
		);
		// The input is named explicitly, since show() would otherwise focus the back button, which
		// comes first.
		this.show(form, back, form.querySelector('input'));
	}

	/** A new one is taken at once. */
	private save(
		{ name, text, icon }: { name: string; text: string; icon: string },
		stored?: CustomTone,
	): void {
		const { voices } = this;
		// An edited tone keeps its id, so a selection that points at it still holds.
		const tone = {
			id: stored?.id ?? Voices.newId('tone'),
			name: name.trim(),
			icon,
			description: text.trim(),
		};
		// Replaces an edited tone at its place in the list; a new one goes to the end.
		voices.customTones = stored
			? voices.customTones.map((other) => (other.id === stored.id ? tone : other))
			: [...voices.customTones, tone];
		voices.save('customTones');
		if (!stored) voices.selectTone(tone.id);
		this.labelChip();
		// Takes the form's place with a list built from the changed tones.
		this.openList();
	}

	private delete(stored: CustomTone): void {
		const { voices } = this;
		voices.customTones = voices.customTones.filter(({ id }) => id !== stored.id);
		voices.save('customTones');
		// Otherwise the selection would name a tone that is gone, and requests would carry its
		// bare id.
		if (voices.selectedTone === stored.id) voices.selectTone(null);
		this.labelChip();
		this.openList();
	}
}

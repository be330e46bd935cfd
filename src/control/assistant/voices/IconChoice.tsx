/*
 * Lets people choose the emoji of a tone, from a short row of recent ones or from a full picker
 * that opens beneath it. Either way the choice is written into the draft object shared with the
 * surrounding form. A press in the row changes only the draft, whereas a pick from the full picker
 * also goes to the front of the stored recent icons and rebuilds the row. The full picker is built
 * anew on each opening and emptied on closing.
 */
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { emojiPicker } from '../../emoji/EmojiPickerWidget';
import { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import type { Voices } from './Voices';

/** The emoji of a tone: one of those used last, or any. The row stays as it is while people choose. */
export class IconChoice {
	readonly element: HTMLElement;
	private readonly row = (<div class="aichat-icon-row" />) as HTMLElement;
	private readonly all = (<div class="aichat-all-emoji" hidden />) as HTMLElement;
	private readonly more = (
		<button
			type="button"
			class="aichat-icon-button"
			aria-label={_('Pick another emoji')}
			aria-expanded="false"
			onClick={() => this.toggleAll()}
		>
			+
		</button>
	) as HTMLElement;

	constructor(
		private readonly voices: Voices,
		private readonly draft: { icon: string },
	) {
		this.element = (
			<fieldset class="aichat-icon-choice">
				<legend>{_('Icon')}</legend>
				{this.row}
				{this.all}
			</fieldset>
		) as HTMLElement;
		this.fillRow();
		this.element.addEventListener('keydown', (event) => {
			if (event.key !== 'Escape' || this.all.hidden) return;
			// Picker listens for Escape further out and skips events already prevented, so the
			// first Escape closes just the emoji and the next one leaves the form.
			event.preventDefault();
			this.toggleAll();
		});
	}

	private fillRow(): void {
		const { draft, voices } = this;
		const { length } = voices.recentIcons;
		// The draft's icon comes first and the Set drops its duplicate. With eight recent icons, a
		// ninth in the draft pushes out the last; one already among them only moves to the front.
		const icons = [...new Set([draft.icon, ...voices.recentIcons])].slice(0, length);
		const buttons = icons.map((icon) => {
			const press = () => {
				draft.icon = icon;
				// Only the pressed states change here; rebuilding the row would reorder it under
				// the pointer and lose the focus.
				for (const button of buttons) button.ariaPressed = String(button.textContent === icon);
			};
			return (
				<button
					type="button"
					class="aichat-icon-button"
					aria-label={`${_('Use icon')} ${icon}`}
					aria-pressed={String(icon === draft.icon)}
					onClick={press}
				>
					{icon}
				</button>
			) as HTMLElement;
		});
		this.row.replaceChildren(...buttons, this.more);
	}

	private toggleAll(): void {
		const { all, more } = this;
		all.hidden = !all.hidden;
		more.ariaExpanded = String(!all.hidden);
		// Emptied both ways, so reopening does not add a second widget to the first.
		all.replaceChildren();
		if (all.hidden) {
			more.focus();
			return;
		}
		const callback = (_type: string, event: string, _widget: unknown, emoji: unknown) => {
			// The builder's callback may report other events too; only a change carries the chosen
			// emoji.
			if (event === 'change') this.take(String(emoji));
		};
		const widget = {
			id: 'aichat-tone-form-emoji-picker',
			type: 'emojipicker',
			recentsPrefsKey: 'aichat.emojiPickerRecents',
			placeholder: _('Search emojis'),
			aria: { label: _('Choose an emoji') },
		};
		emojiPicker(all, widget, new JSDialogBuilder({ cssClass: 'jsdialog sidebar', callback }));
		all.querySelector('input')?.focus();
	}

	private take(emoji: string): void {
		const { voices, draft } = this;
		draft.icon = emoji;
		const { length } = voices.recentIcons;
		// The length has to stay the same, because readIcons() falls back to the defaults when a
		// stored list has another length.
		voices.recentIcons = [...new Set([emoji, ...voices.recentIcons])].slice(0, length);
		voices.save('recentIcons');
		this.fillRow();
		// The picker is open when an emoji is taken, so this closes it and moves the focus to the
		// plus button.
		this.toggleAll();
	}
}

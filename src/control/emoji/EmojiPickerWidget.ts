/** Emoji to pick from, found by a word. Those that people took last stand first, for each place that has a picker. */

import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { widget } from '../jsdialog/builder/widgetTable';
import type { JSDialogCallback } from '../jsdialog/builder/widgetTypes';
import { KeyboardGridNavigation } from '../jsdialog/focus/gridNavigation';
import { part } from '../jsdialog/layout/frames';
import { type Emoji, emojiCategories } from './catalogue';
import './emojiPicker.css';

/**
 * Shows a search field above a grid of emoji buttons and hands the chosen emoji to a callback.
 * build() fills the list once; after that, typing only hides or shows entries, and place()
 * renumbers what is left and picks the entry that Tab reaches. The page's elements hold the state:
 * an entry's title has its search words, and its hidden attribute tells whether it matches.
 * Choosing one rewrites the preference and then calls back. The Recent group is filled only while
 * building, so an open picker keeps the order it began with.
 */
interface EmojiPickerJSON extends WidgetJSON {
	/** Of the preference that keeps the last ones. */
	recentsPrefsKey?: string;
	searchPlaceholder?: string;
}

/** As the style sheet has it. */
const COLUMNS = 8;

export class EmojiPickerWidget {
	static readonly DEFAULT_RECENTS_KEY = 'emojiPickerRecents';
	/**
	 * Two full rows of the grid, at eight columns each.
	 */
	static readonly DEFAULT_MAX_RECENTS = 16;
	static readonly CATEGORIES = emojiCategories;

	/**
	 * Made with the instance, not in build(), so one instance serves one picker: building again
	 * would move these same elements.
	 */
	private readonly list = document.createElement('div');
	private readonly notice = document.createElement('div');

	constructor(
		private readonly parent: HTMLElement,
		private readonly data: EmojiPickerJSON,
		private readonly builder: JSDialogBuilder,
		private readonly callback: JSDialogCallback = builder.callback,
	) {}

	build(): boolean {
		const { parent, data, builder, list, notice } = this;
		const { cssClass } = builder.options;
		const picker = builder._createIdentifiable('div', `${cssClass} ui-emoji-picker`, parent, data);
		const name = data.aria?.label ?? _('Choose an emoji');
		picker.role = 'group';
		picker.ariaLabel = list.ariaLabel = name;

		const field = part('input', `${cssClass} ui-edit-input ui-emoji-search`, picker);
		field.type = 'search';
		field.autocomplete = 'off';
		field.placeholder = field.ariaLabel = data.searchPlaceholder ?? _('Search emojis');
		field.addEventListener('input', () => this.search(field.value));
		field.addEventListener('keydown', (event) => this.onFieldKey(event));

		list.className = 'ui-emoji-list';
		list.role = 'listbox';
		list.addEventListener('keydown', (event) =>
			KeyboardGridNavigation(event, event.target as HTMLElement, list),
		);
		list.addEventListener('focusin', ({ target }) => this.setTabStop(target as HTMLElement));
		// With nothing stored this group stays empty, and place() hides it together with its
		// label.
		this.addGroup(_('Recent'), this.recents);
		for (const { label, emojis } of EmojiPickerWidget.CATEGORIES) this.addGroup(label, emojis);
		notice.className = 'ui-emoji-notice';
		notice.role = 'status';
		picker.append(list, notice);
		// Has to come after all groups are in the list, since rows are counted on from one group
		// to the next.
		this.place();
		return false;
	}

	private addGroup(label: string, emojis: Emoji[]): void {
		const group = part('div', 'ui-emoji-group', this.list);
		group.role = 'group';
		group.ariaLabel = label;
		for (const { e, k } of emojis) {
			const entry = part('button', 'ui-emoji', group);
			entry.type = 'button';
			entry.role = 'option';
			entry.tabIndex = -1;
			entry.textContent = e;
			entry.title = k;
			entry.addEventListener('click', () => this.choose(e));
		}
	}

	/** Every word that was typed begins one of the emoji's. */
	private search(text: string): void {
		const words = text.toLowerCase().split(/\s+/).filter(Boolean);
		for (const entry of this.list.querySelectorAll<HTMLElement>('.ui-emoji')) {
			// The blank put before both sides ties a match to the start of a word: "ha bl" finds
			// "smile happy blush", "py" doesn't. An empty field gives no words, so every entry
			// shows.
			entry.hidden = !words.every((word) => ` ${entry.title}`.includes(` ${word}`));
		}
		this.place();
	}

	/** Rows and columns of what shows, for the arrow keys. */
	private place(): void {
		let row = 0;
		// Each child of the list counts as a group, which is why the notice stands beside the list
		// and not in it.
		for (const group of this.list.children as HTMLCollectionOf<HTMLElement>) {
			const shown = [...group.children].filter((entry) => !(entry as HTMLElement).hidden);
			group.hidden = !shown.length;
			shown.forEach((entry, at) => {
				// With 19 entries shown from row 0, the last one (at = 18) gets "2:2". The next
				// group then starts at row 3, because a row that is only begun counts as a whole
				// one.
				entry.setAttribute('index', `${row + Math.floor(at / COLUMNS)}:${at % COLUMNS}`);
			});
			row += Math.ceil(shown.length / COLUMNS);
		}
		this.notice.textContent = row ? '' : _('No emoji found');
		this.setTabStop(this.first);
	}

	private get first(): HTMLElement | null {
		return this.list.querySelector('.ui-emoji:not([hidden])');
	}

	private setTabStop(entry: HTMLElement | null): void {
		// The old stop is cleared before the new one is set. The other way round, this query could
		// find the new entry and take its stop away again.
		this.list.querySelector<HTMLElement>('[tabindex="0"]')?.setAttribute('tabindex', '-1');
		if (entry) entry.tabIndex = 0;
	}

	private onFieldKey(event: KeyboardEvent): void {
		const { key, isComposing, target } = event;
		// While an input method is composing, Enter accepts its suggestion and must not choose an
		// emoji.
		if (isComposing || (key !== 'ArrowDown' && key !== 'Enter')) return;
		event.preventDefault();
		if (key === 'ArrowDown') this.first?.focus();
		else if ((target as HTMLInputElement).value) this.first?.click();
	}

	private choose(emoji: string): void {
		const { data, builder } = this;
		// Taking the emoji out before putting it in front keeps each one in the list once, however
		// often it is chosen.
		const others = this.recents.map(({ e }) => e).filter((other) => other !== emoji);
		const recents = [emoji, ...others].slice(0, EmojiPickerWidget.DEFAULT_MAX_RECENTS);
		window.prefs.set(this.recentsKey, recents.join(' '));
		this.callback('emojipicker', 'change', data, emoji, builder);
	}

	private get recentsKey(): string {
		return this.data.recentsPrefsKey ?? EmojiPickerWidget.DEFAULT_RECENTS_KEY;
	}

	/** The latest first. */
	private get recents(): Emoji[] {
		const all = EmojiPickerWidget.CATEGORIES.flatMap(({ emojis }) => emojis);
		// An empty preference splits into one empty string, which matches no emoji and is dropped,
		// as is anything the catalogue doesn't have.
		const stored = window.prefs.get(this.recentsKey, '').split(' ');
		return stored.flatMap((emoji) => all.find(({ e }) => e === emoji) ?? []);
	}
}

export function emojiPicker(
	parentContainer: HTMLElement,
	data: EmojiPickerJSON,
	builder: JSDialogBuilder,
	callback?: JSDialogCallback,
): boolean {
	return new EmojiPickerWidget(parentContainer, data, builder, callback).build();
}

export const emojiWidgets = [widget('emojipicker', emojiPicker)];

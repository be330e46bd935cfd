/**
 * Searches the document on a phone; `map.mobileSearchBar`. It takes the place of the top bar, where no on-screen
 * keyboard covers it, and leaves the rest of the screen to the text.
 */

import { _, _n } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { part } from '../jsdialog/layout/frames';
import { makeToolbarBuilder } from '../toolbars/toolbarBuilder';
import './mobileSearchBar.css';

/** What the engine is to do with a phrase: go to the next place, or mark all. */
const [FIND_NEXT, FIND_ALL] = [0, 1];

export class MobileSearchBar {
	private readonly bar = document.createElement('search');
	private readonly field = document.createElement('input');
	private readonly count: HTMLElement;

	constructor(private readonly map: DocumentView) {
		const { bar, field } = this;
		bar.id = 'toolbar-search';
		bar.hidden = true;
		const builder = makeToolbarBuilder(map);
		builder.build(bar, [button('hidesearchbar', _('Close Search'), 'lc_closedocmobile.svg')]);
		bar.append(field);
		this.addField();
		this.count = part('span', 'mobile-search-count', bar);
		this.count.role = 'status';
		builder.build(bar, [
			button('searchprev', _('Previous'), 'lc_searchprev.svg'),
			button('searchnext', _('Next'), 'lc_searchnext.svg'),
		]);
		// The keyboard stays while people go from place to place.
		bar.addEventListener('mousedown', (event) => event.target !== field && event.preventDefault());
		document.querySelector('.main-nav')!.after(bar);
		map.on('search', this.showCount, this, map.signal);
	}

	private addField(): void {
		const { field } = this;
		field.id = 'search-input';
		field.className = 'ui-edit-input';
		field.type = 'search';
		field.enterKeyHint = 'search';
		field.placeholder = _('Search');
		field.ariaLabel = _('Search in the document');
		field.autocomplete = 'off';
		field.spellcheck = false;
		field.addEventListener('input', () => this.find(FIND_ALL));
		field.addEventListener('keydown', (event) => {
			// No key here is for the document.
			event.stopPropagation();
			if (event.isComposing) return;
			if (event.key === 'Enter') this.step(event.shiftKey);
			else if (event.key === 'Escape') this.hide();
		});
	}

	isOpen(): boolean {
		return !this.bar.hidden;
	}

	show(): void {
		this.bar.hidden = false;
		// For the phone's way back (`shell/wayBack.ts`).
		history.pushState({ context: 'mobile-search' }, '');
		this.map.fire('searchstart');
		this.field.focus();
		this.field.select();
	}

	/** People go on where the search has led them. */
	hide(): void {
		this.bar.hidden = true;
		this.count.textContent = '';
		this.map.fire('searchend');
		this.map.focus();
	}

	/** To the next place, or the one before. */
	step(backwards: boolean): void {
		this.find(FIND_NEXT, backwards);
	}

	private find(command: number, backwards = false): void {
		const { value } = this.field;
		this.count.textContent = '';
		if (!value) return;
		this.map.sendVyxCommand('.vyx:ExecuteSearch', {
			'SearchItem.SearchString': { type: 'string', value },
			'SearchItem.Backward': { type: 'boolean', value: backwards },
			'SearchItem.Command': { type: 'long', value: command },
		});
	}

	private showCount({ originalPhrase, count, highlightAll }: MapEvents['search']): void {
		if (originalPhrase !== this.field.value) return;
		if (!count) this.count.textContent = _('Not found');
		else if (highlightAll) this.count.textContent = _n('%n found', '%n found', count);
	}
}

function button(command: string, text: string, icon: string): WidgetJSON {
	return { id: command, type: 'customtoolitem', command, text, icon, noLabel: true };
}

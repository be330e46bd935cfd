/** Finds a phrase in a document, and puts another one in its place, while other people write there. */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { Query } from '../text/search';
import type { View } from '../View';
import { close, type DialogContent, DialogWindow, dialogWith } from './DialogWindow';

/** The ids of the fields. */
type Term = 'searchterm' | 'replaceterm';

const labels = { searchterm: '~Find:', replaceterm: 'Re~place with:' };

/** What somebody has looked for and put in its place before, the latest first. */
const earlierTerms = new WeakMap<View, Record<Term, string[]>>();
const KEPT_TERMS = 10;

export abstract class FindReplaceDialog<Viewed extends View> extends DialogWindow<Viewed> {
	private readonly terms = { searchterm: '', replaceterm: '' };
	private readonly options = { matchCase: false, wholeWords: false };
	private readonly earlier = earlierTerms.get(this.view) ?? { searchterm: [], replaceterm: [] };

	/** Whoever has selected a word or a few means them. */
	protected abstract selectedPhrase(): string;
	/** Goes to the next place, and says which one it is; 0 when there is none. */
	protected abstract findNext(query: Query, isBackwards: boolean): { number: number; count: number };
	/** Where the last search has led; false when that isn't one of the places. */
	protected abstract replaceFound(query: Query, replacement: string): boolean;
	/** Says how many there were. */
	protected abstract replaceEverywhere(query: Query, replacement: string): number;

	/** Asking for it again leads back to the one that is open. */
	show(args?: unknown): void {
		const open = [...this.view.dialogs.values()].find((dialog) => dialog instanceof FindReplaceDialog);
		const dialog: FindReplaceDialog<View> = open ?? this;
		dialog.terms.searchterm = this.selectedPhrase() || dialog.terms.searchterm;
		if (open) dialog.update(dialog.field('searchterm'));
		else dialog.open();
		const items = args as { InitialFocusReplace?: { value: unknown } } | undefined;
		const isToReplace = String(items?.InitialFocusReplace?.value) === 'true';
		dialog.order({ control_id: isToReplace ? 'replaceterm' : 'searchterm', action_type: 'grab_focus' });
	}

	protected override describe(): DialogContent {
		return dialogWith(
			[
				{ id: 'backsearch', text: 'Pre~vious' },
				{ id: 'search', text: '~Next' },
				{ id: 'replace', text: '~Replace' },
				{ id: 'replaceall', text: 'Replace ~All' },
				close,
			],
			'FindReplaceDialog',
			'Find and Replace',
			[
				{
					type: 'grid',
					id: 'terms',
					children: [
						label('searchterm'),
						this.field('searchterm'),
						label('replaceterm'),
						this.field('replaceterm'),
						{ type: 'checkbox', id: 'matchcase', text: '~Match case', left: 1, top: 2 },
						{ type: 'checkbox', id: 'wholewords', text: '~Whole words only', left: 1, top: 3 },
					],
				},
				{ type: 'fixedtext', id: 'searchlabel', text: '', ariaLive: 'polite' },
			],
		);
	}

	private field(id: Term): WidgetJSON {
		return {
			type: 'combobox',
			id,
			text: this.terms[id],
			entries: this.earlier[id],
			entrycompletion: false,
			labelledBy: `${id}-label`,
			hexpand: true,
			left: 1,
			top: rowOf(id),
		};
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id === 'searchterm' || id === 'replaceterm') {
			if (cmd === 'change') this.terms[id] = data;
			if (cmd === 'selected') this.terms[id] = data.slice(data.indexOf(';') + 1);
		} else if (id === 'matchcase') this.options.matchCase = data === 'true';
		else if (id === 'wholewords') this.options.wholeWords = data === 'true';
		else if (cmd === 'click') this.press(id);
	}

	private press(button: string): void {
		if (button === 'search') this.find();
		else if (button === 'backsearch') this.find(true);
		else if (button === 'replace') this.replace();
		else if (button === 'replaceall') this.replaceAll();
	}

	private find(isBackwards = false): void {
		const { number, count } = this.findNext(this.query(), isBackwards);
		this.tell(number ? `${number} of ${count}` : 'Not found');
	}

	/** What is found already; otherwise it finds the next place, which people may look at first. */
	private replace(): void {
		if (this.replaceFound(this.query(), this.terms.replaceterm)) this.remember('replaceterm');
		this.find();
	}

	private replaceAll(): void {
		const count = this.replaceEverywhere(this.query(), this.terms.replaceterm);
		this.remember('replaceterm');
		this.tell(count ? `Replaced: ${count}` : 'Not found');
	}

	private query(): Query {
		this.remember('searchterm');
		return { phrase: this.terms.searchterm, ...this.options };
	}

	/** For the list of the field. */
	private remember(id: Term): void {
		const { view, terms, earlier } = this;
		const term = terms[id];
		if (!term || earlier[id][0] === term) return;
		earlier[id] = [term, ...earlier[id].filter((other) => other !== term)].slice(0, KEPT_TERMS);
		earlierTerms.set(view, earlier);
		this.update(this.field(id));
	}

	private tell(text: string): void {
		this.order({ control_id: 'searchlabel', action_type: 'setText', text });
	}
}

function rowOf(id: Term): number {
	return Object.keys(labels).indexOf(id);
}

function label(id: Term): WidgetJSON {
	return {
		type: 'fixedtext',
		id: `${id}-label`,
		text: labels[id],
		labelFor: id,
		labelForType: 'combobox',
		left: 0,
		top: rowOf(id),
	};
}

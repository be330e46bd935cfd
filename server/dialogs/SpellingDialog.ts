/** Goes through the text from one mistake to the next. Each shows in its sentence, where it can be corrected. */

import type { TreeViewJSON } from '../../src/protocol/dialogs/trees';
import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { readPlain } from '../text/copying/html';
import { errorsIn, sentenceAt } from '../text/spelling';
import { Mark, type Position, rangeIn } from '../text/TextModel';
import type { TextView } from '../text/TextView';
import { type } from '../text/writing/editing';
import { type DialogContent, DialogWindow, dialogToClose } from './DialogWindow';
import { changeBetween, SentenceDraft } from './SentenceDraft';

/**
 * Each round finds a mistake from the place on, selects it in the document and makes a draft of
 * its sentence. What people write goes into the draft, and the document changes only when they
 * press the button to correct. Every answer but an undo leads to the next round, until none is
 * found and the closing window opens. Changes made in the document meanwhile are merged into the
 * draft.
 */
export class SpellingDialog extends DialogWindow<TextView> {
	/** Where the mistake under review begins. It stays with the text while people write there. */
	private readonly place: Position = { paragraph: 0, offset: 0 };
	/** The sentence around it. */
	private sentence = { start: 0, text: '' };
	/**
	 * Empty until the first review, which comes before the window is described.
	 */
	private draft = new SentenceDraft('');
	/** Which suggestion is chosen. */
	private chosen = 0;
	/**
	 * Compared letter by letter, so 'Teh' is still shown after 'teh' was ignored. Lasts as long as
	 * this dialog object.
	 */
	private readonly ignored = new Set<string>();

	/**
	 * The place follows the text from before the search. Without any mistake this window never
	 * opens, and finish() still runs close(), which takes the place off the followers again.
	 */
	override open(): void {
		this.view.text.followers.add(this.place);
		if (this.findNext()) super.open();
		else this.finish();
	}

	override close(): void {
		this.view.text.followers.delete(this.place);
		super.close();
	}

	private finish(): void {
		// Whoever presses Enter for each mistake has this window before the other is gone, and not the document.
		new SpellingDone(this.view).open();
		this.close();
	}

	// --- The way through the text

	/** From the place on, and to it. */
	private findNext(): boolean {
		const { place, view } = this;
		for (let at = place.paragraph; at < view.text.paragraphs.length; at++) {
			const text = this.textOf(at);
			// The offset counts only in the paragraph where the search begins. Later ones are
			// searched from their start.
			const from = at === place.paragraph ? place.offset : 0;
			const error = errorsIn(text, view.words).find(
				({ start, end }) => start >= from && !this.ignored.has(text.slice(start, end)),
			);
			if (!error) continue;
			// Written into the same object, since the followers hold that very one. A new object
			// would no longer move with the text.
			Object.assign(place, { paragraph: at, offset: error.start });
			view.select(rangeIn(at, error.start, error.end - error.start));
			this.review();
			return true;
		}
		return false;
	}

	private review(): void {
		const { paragraph, offset } = this.place;
		// The draft counts from the start of its sentence: with the sentence at 20 and the mistake
		// at 27, it is told 7.
		this.sentence = sentenceAt(this.textOf(paragraph), offset);
		this.draft = new SentenceDraft(this.sentence.text, offset - this.sentence.start);
		this.chosen = 0;
	}

	/** What is only marked as deleted is blank. */
	private textOf(paragraph: number): string {
		// As many blanks as there were letters, so that offsets in this text are also offsets in
		// the paragraph.
		const { runs } = this.view.text.paragraphs[paragraph];
		return runs.map(({ text, marks }) => (marks & Mark.deleted ? ' '.repeat(text.length) : text)).join('');
	}

	override onDocumentChange(): void {
		const { paragraph, offset } = this.place;
		const { start, text } = sentenceAt(this.textOf(paragraph), offset);
		// The sentence itself is untouched, but text before it may have grown or shrunk, so only
		// its start is renewed.
		if (text === this.sentence.text) this.sentence.start = start;
		else {
			// Held here because review() puts a new draft in its place, and what was written in
			// the old one has to be carried over.
			const { draft } = this;
			this.review();
			this.draft.takeOver(draft);
			this.show();
		}
	}

	// --- What people do

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id === 'sentence') this.write(cmd, data);
		else if (id === 'suggestions') this.choose(cmd, Number(data));
		else if (cmd === 'click') this.answers[id]?.();
	}

	private write(cmd: string, data: string): void {
		// Read before the draft takes the event, which may change it. The button needs an update
		// only when it turns from ignoring to undoing or back.
		const wasChanged = this.draft.isChanged;
		if (!this.draft.take(cmd, data)) return;
		this.update(this.sentenceField());
		if (this.draft.isChanged !== wasChanged) this.update(this.ignoreButton());
	}

	private choose(cmd: string, row: number): void {
		if (cmd !== 'select' && cmd !== 'activate') return;
		// Set before the answer below, which reads it to know the suggestion. An activated row
		// corrects at once, a selected one is only marked.
		this.chosen = row;
		if (cmd === 'activate') this.answers.correct();
		else this.order({ control_id: 'suggestions', action_type: 'select', position: row });
	}

	/** By the buttons that give them. */
	private readonly answers: Record<string, () => void> = {
		correct: () => {
			const { draft, sentence } = this;
			// What was written by hand goes before the chosen suggestion. With neither, the
			// sentence comes back as it was, and no stretch differs.
			this.replace(sentence.text, draft.isChanged ? draft.text : draft.correctedBy(this.chosen));
			this.goOn();
		},
		ignore: () => {
			// With changes in the draft this button is the undo: a new draft is made from the
			// sentence in the document, and the same mistake stays under review.
			if (this.draft.isChanged) {
				this.review();
				this.show();
				return;
			}
			// Steps behind the mistake, or the search would find it again: one of 4 letters at 27
			// moves the place to 31.
			this.place.offset += this.draft.mistake.length;
			this.goOn();
		},
		'ignore-all': () => {
			// The place can stay, as the search now passes over this spelling here and further on.
			this.ignored.add(this.draft.mistake);
			this.goOn();
		},
	};

	private goOn(): void {
		if (this.findNext()) this.show();
		else this.finish();
	}

	/** Only what differs, so that the rest keeps its format. */
	private replace(before: string, after: string): void {
		const { view, place, sentence } = this;
		// From 'teh cat' to 'the cat' the first letter and the end from the blank on are the same,
		// which leaves start 1, end 3 and 'he'. In a sentence at 20, two letters from 21 are then
		// selected and written over.
		const { start, end, text } = changeBetween(before, after);
		view.select(rangeIn(place.paragraph, sentence.start + start, end - start));
		type(view, readPlain(text));
		view.history.close();
	}

	// --- What it shows

	protected override describe(): DialogContent {
		const label = (id: string, text: string, top: number): WidgetJSON => {
			return { type: 'fixedtext', id, text, left: 0, top };
		};
		const buttons = [
			{ type: 'pushbutton', id: 'correct', text: 'Co~rrect', has_default: true },
			this.ignoreButton(),
			{ type: 'pushbutton', id: 'ignore-all', text: 'Ignore ~All' },
		];
		const children: WidgetJSON[] = [
			label('sentence-label', 'Sentence', 0),
			{ ...this.sentenceField(), left: 0, top: 1 },
			label('suggestions-label', 'Suggestions', 2),
			{ ...this.suggestions(), left: 0, top: 3 },
			{
				type: 'buttonbox',
				id: 'ways',
				vertical: true,
				children: buttons,
				left: 1,
				top: 1,
				height: 3,
				valign: 'start',
			},
		];
		return dialogToClose('SpellingDialog', 'Spelling', [{ type: 'grid', id: 'review', children }]);
	}

	private show(): void {
		// Replaces the three widgets that depend on the mistake or the draft. The rest of the
		// window stays as it is.
		for (const widget of [this.sentenceField(), this.suggestions(), this.ignoreButton()]) this.update(widget);
	}

	private sentenceField(): WidgetJSON {
		return { ...this.draft.field, labelledBy: 'sentence-label' };
	}

	private suggestions(): TreeViewJSON {
		const entries = this.draft.suggestions.map((text, row) => {
			return { row, text, columns: [{ text }], selected: row === this.chosen };
		});
		return {
			type: 'treelistbox',
			id: 'suggestions',
			labelledBy: 'suggestions-label',
			heightRows: 4,
			entries,
		};
	}

	private ignoreButton(): WidgetJSON {
		// The id stays the same under both texts, so one answer has to tell the two cases apart,
		// by the same isChanged.
		return { type: 'pushbutton', id: 'ignore', text: this.draft.isChanged ? '~Undo' : '~Ignore' };
	}
}

/**
 * Stands on its own, so that it can be open before the review closes, or without a review where
 * nothing was wrong.
 */
class SpellingDone extends DialogWindow<TextView> {
	protected override describe(): DialogContent {
		const text = { type: 'fixedtext', id: 'done', text: 'There are no more mistakes in the text.' };
		const content = dialogToClose('SpellingDone', 'Spelling', [text], { has_default: true });
		return { ...content, hasOverlay: true };
	}
}

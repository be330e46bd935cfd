/** A sentence while people correct it in a dialog. In the document it stays as it is until they are done. */

import type { FlatSelection } from '../../src/protocol/dialogs/runs';
import type { SentenceEdit, SpellSentenceJSON, SpellSentenceRun } from '../../src/protocol/dialogs/sentences';
import { errorsIn, type TextError } from '../text/spelling';

export class SentenceDraft {
	text: string;
	private selection: FlatSelection;
	/** The one under review. There is none where somebody has corrected it in the document. */
	private readonly error?: TextError;

	constructor(
		private readonly original: string,
		errorStart?: number,
	) {
		this.text = original;
		this.error = errorsIn(original).find(({ start }) => start === errorStart);
		const { start, end } = this.error ?? { start: 0, end: 0 };
		this.selection = { start, end };
	}

	get isChanged(): boolean {
		return this.text !== this.original;
	}

	get mistake(): string {
		return this.error ? this.original.slice(this.error.start, this.error.end) : '';
	}

	get suggestions(): string[] {
		return this.error?.suggestions ?? [];
	}

	correctedBy(suggestion: number): string {
		const { error, original, suggestions } = this;
		if (!error || !suggestions[suggestion]) return original;
		return original.slice(0, error.start) + suggestions[suggestion] + original.slice(error.end);
	}

	/** False when there is nothing new to show. */
	take(cmd: string, data: string): boolean {
		if (cmd === 'selection') this.selection = JSON.parse(data);
		else if (cmd === 'paste') this.replace(this.selection, JSON.parse(data).text);
		else if (cmd === 'edit') this.edit(JSON.parse(data));
		return cmd !== 'selection';
	}

	/** Somebody has changed the sentence in the document meanwhile. What was written here stays, and goes before theirs. */
	takeOver(earlier: SentenceDraft): void {
		if (!earlier.isChanged) return;
		const mine = changeBetween(earlier.original, earlier.text);
		const theirs = changeBetween(earlier.original, this.original);
		const grown = this.original.length - earlier.original.length;
		if (theirs.end <= mine.start)
			this.replace({ start: mine.start + grown, end: mine.end + grown }, mine.text);
		else if (mine.end <= theirs.start) this.replace(mine, mine.text);
		else this.replace({ start: 0, end: this.text.length }, earlier.text);
	}

	private edit({ start, end, text, inputType }: SentenceEdit): void {
		const isRange = start < end || inputType === 'insertText';
		const [before, after] = [this.text.slice(0, start), this.text.slice(end)];
		if (!isRange && inputType === 'deleteContentForward') end += lengthOf([...after][0]);
		else if (!isRange) start -= lengthOf([...before].at(-1));
		this.replace({ start, end }, text);
	}

	private replace({ start, end }: FlatSelection, text: string): void {
		const before = this.text.slice(0, start) + text;
		this.text = before + this.text.slice(end);
		this.selection = { start: before.length, end: before.length };
	}

	get field(): SpellSentenceJSON {
		const { text, selection, runs, isChanged } = this;
		const data = { text, runs, selection, undoEditMode: isChanged };
		return { type: 'customwidget', name: 'spellsentence', id: 'sentence', data };
	}

	private get runs(): SpellSentenceRun[] {
		let end = 0;
		const marked = errorsIn(this.text).flatMap(({ start, isGrammar: grammar, ...error }) => {
			const before = { start: end, end: start };
			end = error.end;
			const active = this.text.slice(start, end) === this.mistake;
			return [before, { start, end, error: true, active, grammar }];
		});
		return [...marked, { start: end, end: this.text.length }];
	}
}

/** The one stretch of a text that has to be replaced to make it another. */
export function changeBetween(before: string, after: string): FlatSelection & { text: string } {
	const shorter = Math.min(before.length, after.length);
	let start = 0;
	while (start < shorter && before[start] === after[start]) start++;
	let sameAtEnd = 0;
	while (sameAtEnd < shorter - start && before.at(-1 - sameAtEnd) === after.at(-1 - sameAtEnd)) sameAtEnd++;
	return { start, end: before.length - sameAtEnd, text: after.slice(start, after.length - sameAtEnd) };
}

function lengthOf(character = ''): number {
	return character.length;
}

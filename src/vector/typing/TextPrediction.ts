/**
 * Keeps what this view has typed and the server hasn't answered, and shows it on the pages: whatever the server sends
 * takes its place below, and what it doesn't include yet is laid on again.
 */

import type { CaretGeometry } from './CaretPosition';
import { type Answer, type Input, readInput, type TextCaret } from './inputs';
import { type Laid, layOn, type TypedPage, type Typing, takeBack } from './layOn';
import { PredictionTree } from './PredictionTree';

export interface WrittenPages extends Typing {
	pageOf(caret: TextCaret): TypedPage | undefined;
}

export class TextPrediction {
	/** In the order in which they have left. */
	private unanswered: Input[] = [];
	private lastAnswer: Answer = { inputSequence: 0 };
	/** The newest input with which the server has told where the caret is. That comes a moment behind the pages. */
	private caretTold = 0;
	private laid: Laid = { count: 0 };
	private readonly typedPages = new Set<TypedPage>();

	constructor(private readonly pages: WrittenPages) {}

	/** A message has left. True when what it does shows already. */
	sent(message: string | Blob): boolean {
		const input = readInput(message);
		if (!input) return false;
		if (input.kind === 'caret') this.dropHandled();
		const { isAllShown } = this;
		this.unanswered.push(input);
		if (!isAllShown) return false;
		const { caret, count } = this.layOn(this.laid.caret, [input]);
		this.laid = { caret, count: this.laid.count + count };
		return count > 0;
	}

	/** `take` puts what the server has sent into the page, or into its place. */
	pageAnswered<Result>(page: TypedPage | undefined, answer: Answer, take: () => Result): Result {
		// The page that is written on has an answer of its own, which may be on its way.
		const isElsewhere = this.typedPages.size > 0 && !(page && this.typedPages.has(page));
		if (isElsewhere) return take();
		this.takeBack();
		try {
			const result = take();
			this.settle(answer);
			return result;
		} finally {
			this.layAgain();
		}
	}

	/**
	 * The server has told where the caret is. All that it had to say of the pages before has come. True when they may look
	 * different now.
	 */
	caretAnswered(answer: Answer): boolean {
		this.caretTold = answer.inputSequence;
		// Right behind a change the same is told again.
		if (isSame(answer, this.lastAnswer)) return false;
		const { count } = this.laid;
		this.takeBack();
		this.settle(answer);
		this.layAgain();
		return count > 0 || this.laid.count > 0;
	}

	/** The server has handled all that was sent. Commands have no number that an answer could name. */
	allHandled(): void {
		for (const input of this.unanswered) input.isHandled = input.sequence === undefined;
	}

	/** None of it will be answered. Gives where the caret stands without what showed of it. */
	forget(): TextCaret | undefined {
		const moved = this.unanswered.findLast((input) => input.kind === 'caret');
		const caret = moved?.caret ?? this.lastAnswer.caret;
		const { typedCaret } = this;
		this.takeBack();
		this.unanswered = [];
		this.layAgain();
		return typedCaret && caret;
	}

	/** Changes something else on the pages: what is typed comes off before, and on again. */
	changeBelow(change: () => void): void {
		this.takeBack();
		try {
			change();
		} finally {
			this.layAgain();
		}
	}

	/**
	 * The next letter opens another text, and goes there. `sequence` is the number that it will have; what was sent before
	 * and can't be shown is no matter there.
	 */
	openAt(caret: TextCaret, sequence: number): void {
		this.takeBack();
		this.unanswered.push({ kind: 'caret', caret, opens: true, sequence });
		this.layAgain();
	}

	/** Whether letters are on their way to a text that the server hasn't opened yet. */
	get hasOpenedText(): boolean {
		return this.unanswered.some((input) => input.kind === 'caret' && input.opens);
	}

	/** Whether the caret is where the server will have it once it has handled all that was sent. */
	get isCaretKnown(): boolean {
		if (this.caretTold < this.lastAnswer.inputSequence) return false;
		return this.unanswered.slice(this.laid.count).every(({ isHandled }) => isHandled);
	}

	/** Whether the next letter can be shown as it will look, too. */
	get isAllShown(): boolean {
		return this.laid.count === this.unanswered.length;
	}

	/** Behind the last letter that shows ahead of the server; nothing when none does. */
	get typedCaret(): TextCaret | undefined {
		return this.laid.count ? this.laid.caret : undefined;
	}

	/** The input that has left it there. */
	get latestShown(): Input | undefined {
		return this.unanswered[this.laid.count - 1];
	}

	/** Twips of its page. */
	geometryOf(caret: TextCaret): CaretGeometry | undefined {
		const { measurer, viewId } = this.pages;
		const page = this.pages.pageOf(caret);
		const tree = page && new PredictionTree(page, measurer, false, viewId);
		return tree?.caretIn(caret.object, caret)?.geometry();
	}

	/** Whether a letter would show at once. */
	canTypeAt(caret: TextCaret | undefined): boolean {
		return this.isAllShown && !caret?.anchor && caret !== undefined && this.geometryOf(caret) !== undefined;
	}

	/** The look that a command has chosen for the next letters is for where the caret stood. */
	private dropHandled(): void {
		if (!this.unanswered.some(({ isHandled }) => isHandled)) return;
		this.takeBack();
		this.unanswered = this.unanswered.filter(({ isHandled }) => !isHandled);
		this.layAgain();
	}

	private settle(answer: Answer): void {
		const { inputSequence } = answer;
		const last = this.unanswered.findLastIndex(({ sequence = Infinity }) => sequence <= inputSequence);
		this.unanswered.splice(0, last + 1);
		this.lastAnswer = answer;
	}

	private takeBack(): void {
		for (const page of this.typedPages) takeBack(page);
		this.typedPages.clear();
	}

	private layAgain(): void {
		this.laid = this.layOn(this.lastAnswer.caret, this.unanswered);
	}

	private layOn(from: TextCaret | undefined, inputs: readonly Input[]): Laid {
		const { pages } = this;
		const pageOf = (caret: TextCaret) => {
			const page = pages.pageOf(caret);
			if (page) this.typedPages.add(page);
			return page;
		};
		return layOn(pageOf, from, inputs, pages);
	}
}

function isSame(a: Answer, b: Answer): boolean {
	return JSON.stringify(a) === JSON.stringify(b);
}

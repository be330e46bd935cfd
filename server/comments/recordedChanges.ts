/** What is recorded in a text, change by change: who did it and when, and what others say of it. */

import type { ChangeReport } from '../../src/protocol/comments';
import { writeRectangles } from '../../src/protocol/rectangles';
import { pictureCharacters } from '../text/pictures/pictures';
import type { TextDocument } from '../text/TextDocument';
import {
	isBetween,
	Mark,
	type Paragraph,
	type Position,
	recordedMarks,
	type TextModel,
} from '../text/TextModel';
import { type Change, changesIn } from '../text/writing/changes';
import { Translator } from '../translation/Translator';

/** Of the changed text, in a description. */
const LONGEST_QUOTE = 40;

interface RecordedChange {
	readonly index: number;
	readonly marks: number;
	readonly author: string;
	readonly dateTime: string;
	/** Stays with the text, also while the change is accepted: that may be undone. */
	readonly at: Position;
	comment: string;
}

export class RecordedChanges {
	private readonly known: RecordedChange[] = [];
	private present = new Map<RecordedChange, Change>();
	/** The text that they were last looked up in. */
	private version = -1;
	/** How many paragraphs have any. */
	private concerned = 0;

	constructor(private readonly text: TextModel) {
		this.follow(text.paragraphs, []);
		// The file doesn't say who it was.
		this.list('');
	}

	get isEmpty(): boolean {
		return this.concerned === 0;
	}

	/** Everybody hears after each letter whether there are any: that must cost no more in a long text. */
	follow(now: readonly Paragraph[], before: readonly Paragraph[]): void {
		this.concerned += now.filter(isRecorded).length - before.filter(isRecorded).length;
	}

	/** In the order of the text. What is new is this person's. */
	list(author: string): Map<RecordedChange, Change> {
		if (this.version === this.text.version) return this.present;
		this.version = this.text.version;
		const free = new Set(this.known);
		const entries = changesIn(this.text).map((change): [RecordedChange, Change] => {
			const { from, to, marks } = change;
			const isSame = (known: RecordedChange) => known.marks === marks && isBetween(from, known.at, to);
			const recorded = [...free].find(isSame) ?? this.record(change, author);
			free.delete(recorded);
			return [recorded, change];
		});
		this.present = new Map(entries);
		return this.present;
	}

	find(index: number): Change | undefined {
		return [...this.present].find(([recorded]) => recorded.index === index)?.[1];
	}

	comment(index: number, comment: string): void {
		for (const recorded of this.known) if (recorded.index === index) recorded.comment = comment;
	}

	private record({ from, to, marks }: Change, author: string): RecordedChange {
		const { from: at } = this.text.hold({ from, to });
		const dateTime = new Date().toISOString();
		const recorded = { index: this.known.length + 1, marks, author, dateTime, at, comment: '' };
		this.known.push(recorded);
		return recorded;
	}
}

const isRecorded = ({ runs }: Paragraph) => runs.some(({ marks }) => marks & recordedMarks);

/** What is new is the author's. The language is that of the page which gets the report. */
export function reportChanges(
	{ recorded, layout, text }: TextDocument,
	author: string,
	language = '',
): ChangeReport[] {
	return [...recorded.list(author)].map(([{ index, author, dateTime, comment }, { from, to, marks }]) => {
		const changed = text.read(from, to).flatMap(({ runs }) => runs.map((run) => run.text));
		return {
			index,
			author: author || Translator.say(language, 'Unknown author'),
			dateTime,
			comment,
			description: Translator.say(
				language,
				marks & Mark.deleted ? 'Deleted %1' : 'Inserted %1',
				nameOf(changed.join(''), language),
			),
			textRange: writeRectangles(layout.selectionBetween(from, to)),
		};
	});
}

function nameOf(changed: string, language: string): string {
	const text = changed.replace(pictureCharacters, '');
	if (changed && !text) return Translator.say(language, 'a picture');
	return `“${text.length > LONGEST_QUOTE ? `${text.slice(0, LONGEST_QUOTE)}…` : text}”`;
}

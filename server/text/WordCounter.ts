/** How many words and characters a text has. A change costs as much as the paragraphs that it touches. */

import { pictureCharacters } from './pictures/pictures';
import { replaceItems } from './replaceItems';
import { Mark, type Paragraph, type ParagraphChange, type TextParagraph } from './TextModel';

interface Count {
	words: number;
	characters: number;
}

export class WordCounter {
	readonly total: Count = { words: 0, characters: 0 };
	private counts: Count[] = [];

	constructor(paragraphs: readonly TextParagraph[]) {
		this.update({ first: 0, removed: 0, inserted: paragraphs });
	}

	update({ first, removed, inserted }: ParagraphChange): void {
		const added = inserted.map(countIn);
		for (const count of this.counts.slice(first, first + removed)) this.add(count, -1);
		for (const count of added) this.add(count, 1);
		this.counts = replaceItems(this.counts, first, removed, added);
	}

	private add({ words, characters }: Count, times: 1 | -1): void {
		this.total.words += times * words;
		this.total.characters += times * characters;
	}
}

/** Without pictures, and without what was deleted while changes were recorded. */
function countIn({ runs }: Paragraph): Count {
	const text = runs
		.filter(({ marks }) => !(marks & Mark.deleted))
		.map(({ text }) => text)
		.join('')
		.replace(pictureCharacters, '');
	return { words: text.match(/\S+/g)?.length ?? 0, characters: [...text].length };
}

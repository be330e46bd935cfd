/** Numbers for paragraphs in lists. Each keeps its own when others come before it: by the break that begins it. */

import type { TextModel, TextParagraph } from '../text/TextModel';

export class ParagraphRows {
	private readonly rows = new WeakMap<object, number>();
	private lastRow = 0;

	rowOf({ pieces }: TextParagraph): number {
		const [begin] = pieces;
		if (!this.rows.has(begin)) this.rows.set(begin, ++this.lastRow);
		return this.rows.get(begin)!;
	}

	/** The index of the paragraph, or -1 when it has gone. */
	find({ paragraphs }: TextModel, row: string): number {
		return paragraphs.findIndex((paragraph) => String(this.rowOf(paragraph)) === row);
	}
}

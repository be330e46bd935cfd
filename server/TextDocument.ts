/** An open text document: its text, and where it stands on the pages. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { textFormats } from './files/formats';
import { PAGE_WIDTH, PageLayout } from './layout/PageLayout';
import { paintPages } from './layout/paint';
import { OpenDocument, type PaintArea } from './OpenDocument';
import { writeStored } from './text/stored';
import { type Edit, type Paragraph, TextModel } from './text/TextModel';
import { type PartPosition, TextView, type WrittenPart } from './text/TextView';
import type { Person } from './View';

/** Text documents are of one part. */
const PART = '0';

/**
 * Its own only part: views get `this` both as the document and as the part they write in. Whatever
 * changes `text` comes through `onChange`, which brings the layout up to date, notes the areas to
 * be painted anew and then the edit itself.
 */
export class TextDocument extends OpenDocument<TextView> implements WrittenPart {
	readonly id = PART;
	override readonly type = 'text';
	override readonly formats = textFormats;
	readonly text: TextModel;
	readonly layout: PageLayout;

	constructor(name: string, paragraphs: readonly Paragraph[], nextNumber: () => number) {
		super(name, nextNumber);
		this.text = new TextModel(paragraphs);
		this.layout = new PageLayout(this.text.paragraphs);
		this.text.onChange = (change) => {
			// Has to be read before `update`, which may change the height.
			const heightBefore = this.layout.height;
			const area = this.layout.update(change);
			if (area) this.noteChange({ ...area, part: PART });
			// Pages have come or gone, with all their paper.
			const [top, bottom] = [heightBefore, this.layout.height].sort((a, b) => a - b);
			// Going from 3 pages to 2 or from 2 to 3 marks the same strip, between the smaller
			// height and the larger one, over the full width. With equal heights there is nothing
			// to add.
			if (top < bottom) this.noteChange({ part: PART, left: 0, right: PAGE_WIDTH, top, bottom });
			// Noted even where `update` gave no area.
			this.noteEdit();
		};
	}

	override get outline(): string {
		return String(this.layout.pageCount);
	}

	override hasPart(part: string): boolean {
		return part === PART;
	}

	override statusFor() {
		const { pages, height } = this.layout;
		return { width: PAGE_WIDTH, height, partscount: 1, selectedpart: PART, pagerectangles: pages };
	}

	override paint(context: SKRSContext2D, area: PaintArea): void {
		paintPages(context, this.layout, area);
	}

	override write(): string {
		return writeStored(this.text.paragraphs);
	}

	/**
	 * Adds the part to the position that the model gives; without a position the result is
	 * undefined too.
	 */
	setUndone(edit: Edit, undone: boolean): PartPosition | undefined {
		const position = this.text.setUndone(edit, undone);
		return position && { part: this, position };
	}

	protected override makeView(...person: Person): TextView {
		return new TextView(this, this, ...person);
	}
}

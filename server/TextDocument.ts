/** An open text document: its text, and where it stands on the pages. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { textFormats } from './files/formats';
import { PAGE_WIDTH, PageLayout } from './layout/PageLayout';
import { paintPages } from './layout/paint';
import { OpenDocument, type PaintArea } from './OpenDocument';
import { writeStored } from './text/stored';
import { type Paragraph, TextModel } from './text/TextModel';
import { TextView } from './text/TextView';
import type { Person } from './View';

/** Text documents are of one part. */
export const PART = '0';

export class TextDocument extends OpenDocument<TextView> {
	override readonly type = 'text';
	override readonly formats = textFormats;
	readonly text: TextModel;
	readonly layout: PageLayout;

	constructor(name: string, paragraphs: readonly Paragraph[], nextNumber: () => number) {
		super(name, nextNumber);
		this.text = new TextModel(paragraphs);
		this.layout = new PageLayout(this.text.paragraphs);
		this.text.onChange = (change) => {
			const heightBefore = this.layout.height;
			const area = this.layout.update(change);
			if (area) this.noteChange({ ...area, part: PART });
			// Pages have come or gone, with all their paper.
			const [top, bottom] = [heightBefore, this.layout.height].sort((a, b) => a - b);
			if (top < bottom) this.noteChange({ part: PART, left: 0, right: PAGE_WIDTH, top, bottom });
			this.noteEdit();
		};
	}

	override get outline(): string {
		return String(this.layout.pageCount);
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

	override leave(view: TextView): void {
		super.leave(view);
		this.text.followers.delete(view.caret);
		this.text.followers.delete(view.anchor);
	}

	protected override makeView(...person: Person): TextView {
		const view = new TextView(this, ...person);
		this.text.followers.add(view.caret).add(view.anchor);
		return view;
	}
}

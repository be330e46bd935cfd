/** An open text document: its text, and where it stands on the pages. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { textFormats } from '../files/formats';
import { PAGE_WIDTH, PageLayout } from '../layout/PageLayout';
import { changesLooks, paintPages } from '../layout/paint';
import { OpenDocument, type PaintArea } from '../OpenDocument';
import type { Person } from '../View';
import { writeStored } from './stored';
import { type Edit, type Paragraph, type ParagraphChange, TextModel } from './TextModel';
import { type PartPosition, TextView, type WrittenPart } from './TextView';

/** Text documents are of one part. */
const PART = '0';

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
			this.lay(change);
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

	override get states() {
		return {
			...super.states,
			'.vyx:TrackChanges': this.text.isTracking,
			'.vyx:ShowTrackedChanges': !this.layout.hidesChanges,
		};
	}

	/** The modes of tiles: as people write, and the two sides of a comparison. */
	override paint(context: SKRSContext2D, area: PaintArea): void {
		const normal = this.layout.hidesChanges ? changesLooks.hidden : changesLooks.inline;
		const look = [normal, changesLooks.before, changesLooks.after][area.mode];
		paintPages(context, this.layout, { ...area, look });
	}

	override write(): string {
		return writeStored(this.text.paragraphs);
	}

	/** Shows the recorded changes in the text, or only what it says with them. */
	showChanges(on: boolean): void {
		if (this.layout.hidesChanges === !on) return;
		this.layout.hidesChanges = !on;
		const { paragraphs } = this.text;
		// Selections stand elsewhere.
		this.text.version++;
		this.lay({ first: 0, removed: paragraphs.length, inserted: paragraphs });
	}

	setUndone(edit: Edit, undone: boolean): PartPosition | undefined {
		const position = this.text.setUndone(edit, undone);
		return position && { part: this, position };
	}

	private lay(change: ParagraphChange): void {
		const heightBefore = this.layout.height;
		const area = this.layout.update(change);
		if (area) this.noteChange({ ...area, part: PART });
		// Pages have come or gone, with all their paper.
		const [top, bottom] = [heightBefore, this.layout.height].sort((a, b) => a - b);
		if (top < bottom) this.noteChange({ part: PART, left: 0, right: PAGE_WIDTH, top, bottom });
	}

	protected override makeView(...person: Person): TextView {
		return new TextView(this, this, ...person);
	}
}

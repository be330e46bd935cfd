/** An open text document: its text, and where it stands on the pages. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { Citations } from '../citations/Citations';
import { Comments } from '../comments/Comments';
import type { CommentedWords } from '../comments/cutComments';
import { RecordedChanges } from '../comments/recordedChanges';
import { StylesGallery } from '../dialogs/StylesGallery';
import { textFormats } from '../files/formats';
import { PageLayout } from '../layout/PageLayout';
import { OpenDocument, type PaintArea } from '../OpenDocument';
import type { DrawnPage } from '../objects/pages';
import type { Edit } from '../undo/edits';
import type { Person, View } from '../View';
import { TextPages } from '../vectors/TextPages';
import { writeStored } from './files/stored';
import { splitNotes } from './notes/notePairs';
import { PagesView } from './PagesView';
import { type PageChoice, PageSetup } from './pageSetup';
import { SeenText } from './SeenText';
import { type Paragraph, type ParagraphChange, TextModel } from './TextModel';
import type { PartPosition, TextView, WrittenPart } from './TextView';
import { WordCounter } from './WordCounter';

/** Text documents are of one part. */
const PART = '0';

/** There are no dialogs for them here. */
const withoutDialogs = Object.fromEntries(
	(
		'TitlePageDialog FormatColumns LineNumberingDialog Watermark ContourDialog ' +
		'FootnoteDialog ThesaurusDialog AutoCorrectDlg OutlineBullet EditRegion ChapterNumberingDialog ' +
		'ThemeDialog InsertCaptionDialog CompareDocumentsOptions SetDocumentProperties'
	)
		.split(' ')
		.map((name) => [`.vyx:${name}`, 'disabled']),
);

/**
 * What derives from the text (seen places, word count, recorded changes, layout and drawn pages)
 * is kept in step by the one `onChange` handler set in the constructor. Choosing other pages, or
 * hiding recorded changes, alters no text and goes round that handler, so `layPages` and
 * `showChanges` lay the text out again themselves.
 */
export class TextDocument extends OpenDocument<TextView> implements WrittenPart {
	readonly id = PART;
	/** The frame that its pages have in common. */
	readonly objectId = 2;
	override readonly type = 'text';
	override readonly formats = textFormats;
	readonly text: TextModel;
	readonly layout: PageLayout;
	readonly comments = new Comments<CommentedWords>();
	readonly recorded: RecordedChanges;
	readonly citations: Citations;
	readonly counter: WordCounter;
	readonly seen = new SeenText();
	/** For clients that draw them themselves. */
	private readonly drawnPages: TextPages;

	constructor(
		name: string,
		paragraphs: readonly Paragraph[],
		nextNumber: () => number,
		readonly pages = new PageSetup(),
	) {
		super(name, nextNumber);
		const { text, notes } = splitNotes(paragraphs);
		// Notes follow the body in one list of paragraphs, so a paragraph's number may lie in
		// either.
		this.text = new TextModel([...text, ...notes]);
		this.citations = new Citations(this.text);
		this.recorded = new RecordedChanges(this.text);
		this.layout = new PageLayout(this.text.paragraphs, pages.page);
		// Needs the layout made just before, and `heading` reads the name that `super` was given.
		this.drawnPages = new TextPages(this.layout, this.text.paragraphs.length, this.heading);
		this.counter = new WordCounter(this.text.paragraphs);
		// Set last, when all that it uses exists. `before` holds the paragraphs that were replaced
		// and `change.inserted` those now in their place.
		this.text.onChange = (change, before) => {
			// The pages that show it get later ones.
			this.seen.note(this.drawnPages.nextVersion(), change.first, before, change.inserted);
			this.counter.update(change);
			this.recorded.follow(change.inserted, before);
			this.lay(change);
			this.noteEdit();
		};
	}

	/**
	 * For example "3,12000,16000" for three pages. It differs as soon as their number or size
	 * does.
	 */
	override get outline(): string {
		const { pageCount, page } = this.layout;
		return [pageCount, page.width, page.height].join();
	}

	override hasPart(part: string): boolean {
		return part === PART;
	}

	override statusFor() {
		const { page, pages, height } = this.layout;
		// Recorded changes count here too, so this can be true while the list of comments is
		// empty.
		const hascomments = this.comments.list.length > 0 || !this.recorded.isEmpty;
		return {
			width: page.width,
			height,
			partscount: 1,
			selectedpart: PART,
			pagerectangles: pages,
			pageids: this.drawnPages.pageIds,
			vector: true,
			hascomments,
		};
	}

	/**
	 * Order matters, as later entries win: the dialogs that are missing here override what
	 * `super.states` may say of them.
	 */
	override get states() {
		const { words, characters } = this.counter.total;
		return {
			...super.states,
			...withoutDialogs,
			...this.pages.states,
			StateWordCount: `${count(words, 'word')}, ${count(characters, 'character')}`,
			'.vyx:ShowTrackedChanges': !this.layout.hidesChanges,
		};
	}

	/** What stands above the text of each page. */
	get heading(): string {
		// Takes off the last ending only: "report.final.txt" becomes "report.final".
		return this.name.replace(/\.\w+$/, '');
	}

	override drawnPage(id: string, _mode: number, view: View): DrawnPage | undefined {
		const page = this.drawnPages.page(id, view.showsCodes);
		const { text } = this;
		// An unknown id gives undefined. Otherwise the shared page is overlaid with the waves of
		// the view that asks. The cast holds because `makeView` builds nothing but a `PagesView`.
		return (
			page &&
			(view as PagesView).waves.over(page, () => ({
				// Entries without lines hold no text to look through, and give an empty list.
				entriesOf: () => page.entries(),
				textsOf: ({ entry, lines }) =>
					lines ? [{ drawing: entry, text, lines: () => lines, place: page.place }] : [],
			}))
		);
	}

	/** Of what people see, by which they are told of changes. */
	nextVersion(): number {
		return this.drawnPages.nextVersion();
	}

	entryOf(paragraph: number): number {
		return this.drawnPages.idOf(paragraph);
	}

	override get wordsOfEdits() {
		return this.text.wordsOfEdits;
	}

	override noteWriters(author: View): void {
		// Signs every change back to the latest one that has an author. It must therefore run
		// before another view changes the text, or that view's changes would be signed with this
		// name too.
		this.seen.signAs(author);
	}

	override paint(context: SKRSContext2D, area: PaintArea): void {
		this.drawnPages.paint(context, area);
	}

	override write(): string {
		return this.pages.write() + writeStored(this.text.paragraphs);
	}

	/** Shows the recorded changes in the text, or only what it says with them. */
	showChanges(on: boolean): void {
		// `hidesChanges` is the opposite of `on`, so equality with `!on` means that nothing would
		// change.
		if (this.layout.hidesChanges === !on) return;
		this.layout.hidesChanges = !on;
		const { paragraphs } = this.text;
		// Selections stand elsewhere.
		this.text.version++;
		// The whole text is replaced by itself: the paragraphs are the same, but they take up
		// other room. No edit is noted, as what would be stored has not changed.
		this.lay({ first: 0, removed: paragraphs.length, inserted: paragraphs });
	}

	/**
	 * Looks for what the edit touched in turn: the text, then the comments, then the pages. An
	 * edit of the pages has no position, so only the part is given, and undefined means that
	 * nothing to show was found.
	 */
	setUndone(edit: Edit, undone: boolean): PartPosition | undefined {
		const position = this.text.setUndone(edit, undone) ?? this.comments.placeOf(edit)?.from;
		this.comments.version++;
		if (position) return { part: this, position };
		return this.layPages() ? { part: this } : undefined;
	}

	forgetFinal(): void {
		this.comments.forgetFinal();
		this.text.forgetFinal();
	}

	/**
	 * A choice that leaves the page as it was lays nothing out and notes no edit.
	 */
	choosePages(edit: Edit, choice: Partial<PageChoice>): void {
		this.pages.choose(edit, choice);
		this.layPages();
	}

	/** Puts the text on the pages that are chosen now. False when they are the same as before. */
	private layPages(): boolean {
		const { layout, text, pages } = this;
		// Copied before the layout is altered, since the old size is needed below. The height in
		// the copy is that of the whole layout, not of one page.
		const [before, { page }] = [{ ...layout.page, height: layout.height }, pages];
		// Compares the values, as two objects for the same page would not be equal by themselves.
		if (JSON.stringify(page) === JSON.stringify(layout.page)) return false;
		layout.page = page;
		const whole = { first: 0, removed: text.paragraphs.length, inserted: text.paragraphs };
		layout.update(whole);
		this.drawnPages.follow(whole, { left: 0, right: 0, top: 0, bottom: Number.POSITIVE_INFINITY });
		// Selections stand elsewhere.
		text.version++;
		// Covers the old paper and the new. From 12000 by 48000 to 16000 by 36000, the area is
		// 16000 by 48000, so that what has gone is painted over as well.
		const [right, bottom] = [Math.max(before.width, page.width), Math.max(before.height, layout.height)];
		this.noteChange({ part: PART, left: 0, top: 0, right, bottom });
		this.noteEdit();
		return true;
	}

	private lay(change: ParagraphChange): void {
		// Read first, because `update` changes it.
		const heightBefore = this.layout.height;
		const area = this.layout.update(change);
		this.drawnPages.follow(change, area);
		// There may be no area, and then only a change of height is left to report.
		if (area) this.noteChange({ ...area, part: PART });
		// Pages have come or gone, with all their paper.
		const [top, bottom] = [heightBefore, this.layout.height].sort((a, b) => a - b);
		// Sorting makes growing and shrinking alike: from 32000 to 48000, or back, the strip
		// between the two is noted. Equal heights note nothing.
		if (top < bottom) this.noteChange({ part: PART, left: 0, right: this.layout.page.width, top, bottom });
	}

	protected override makeView(...person: Person): TextView {
		const view = new PagesView(this, this.layout, ...person);
		const styles = new StylesGallery(view);
		// Kept under its id as text, the form of the map's keys.
		view.dialogs.set(String(styles.id), styles);
		return view;
	}
}

/**
 * Gives "1 word", "0 words" and "1,200 words". The fixed locale keeps the grouping the same on
 * every machine.
 */
function count(number: number, unit: string): string {
	return `${number.toLocaleString('en')} ${unit}${number === 1 ? '' : 's'}`;
}

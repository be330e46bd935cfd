/** One person's view of a presentation or a drawing: the slide it shows and how, and whether text is being written. */

import { a11yEditingInSelectionState } from '../../src/protocol/accessibility';
import { graphicViewSelection, type ViewLock, viewLock } from '../../src/protocol/cursors';
import { WindowId } from '../../src/protocol/dialogs/windows';
import type { Context } from '../../src/protocol/notices';
import { type SlideViewMode, setPart, slideViewModes, viewPart } from '../../src/protocol/parts';
import { EMPTY, writeRectangle, writeRectangles } from '../../src/protocol/rectangles';
import { showSettings } from '../../src/protocol/slides/show';
import type { MatrixValues } from '../../src/protocol/vectors/primitives';
import { reportSlideComments } from '../comments/slideComments';
import { tellOfComments } from '../comments/tell';
import { LostWordsNotice } from '../dialogs/LostWordsNotice';
import { objectStates } from '../objects/commands/commands';
import { formSwitches } from '../objects/controls/switches';
import type { StoredObject } from '../objects/fields';
import type { ObjectPage } from '../objects/ObjectPage';
import { ObjectText } from '../objects/ObjectText';
import type { PageObject } from '../objects/PageObject';
import { ObjectSelection, type StoredSelection } from '../objects/Selection';
import { lockedWith } from '../objects/TextLocks';
import { tellOfTable } from '../objects/tables/cells';
import { tableStates } from '../objects/tables/commands';
import type { CellPlace, CellRange } from '../objects/tables/places';
import { colourOf } from '../text/looks/letterLooks';
import { contextInText, tellOfContext } from '../text/reports';
import type { Position } from '../text/TextModel';
import { type StoredPlace, TextView, type WrittenPart } from '../text/TextView';
import { marksAtCaret } from '../text/writing/editing';
import type { Edit } from '../undo/edits';
import { History } from '../undo/History';
import { type Client, joinStates, type Person, usable, type View } from '../View';
import { SpellingWaves } from '../vectors/SpellingWaves';
import { NotesPane, type StoredNotes } from './NotesPane';
import type { Slide } from './Slide';
import type { SlidesDocument } from './SlidesDocument';
import type { StoredSlide } from './stored';

/** Milliseconds for which letters are still on their way to a slide that somebody else has just deleted. */
const LETTERS_UNDERWAY = 1000;

/** What a new object takes of it. */
const MOST_OF_SLIDE = 0.7;

const TAKEN_MEANWHILE =
	'Somebody took over the text while you had no connection. What you have typed there since is lost.';

/** Slides and objects have the same ids in the next server. */
interface PlaceOnSlide extends StoredPlace {
	slide: string;
	viewMode: SlideViewMode;
	selectedSlides: readonly string[];
	selection: StoredSelection;
	selectedCells?: CellRange;
	reservedIds: readonly number[];
	isWriting: boolean;
	/** In which the person writes, unless that is on the page of notes. */
	object?: number;
	cell?: CellPlace;
	/** The pane is open. */
	notes?: StoredNotes;
}

export class SlidesView extends TextView {
	override isWriting = false;
	/** The ids of slides that are selected together, beside the one that is shown. */
	selected = new Set<string>();
	/** For the objects that it makes. */
	readonly reservedIds = new Set<number>();
	/** What is selected on it. */
	readonly objectSelection = new ObjectSelection(this);
	/** What the pointer is to look like; clients that draw objects themselves know it. */
	hearsOfPointer = true;
	/** What Cut and Copy took, for the command Paste. */
	copiedObjects: readonly StoredObject[] = [];
	copiedSlides: readonly StoredSlide[] = [];
	/** Of the selected table. */
	selectedCells?: CellRange;
	private textLeftAt = Number.NEGATIVE_INFINITY;
	readonly waves = new SpellingWaves(
		this,
		() => this.document.counters.nextVersion(),
		() => this.writtenText?.object.id,
	);
	/** A text box in which nobody has written yet, and what has made it. */
	newTextBox?: { object: PageObject; edit: Edit };
	/** Where the mouse has taken hold of what is selected. */
	carriedFrom?: { x: number; y: number };
	/** The last ones about slides from elsewhere, by their first words. */
	readonly importAnswers = new Map<string, string>();
	/** It has changed the text that it writes since others were told, and when it last did. */
	hasEditedText = false;
	editedTextAt = Number.NEGATIVE_INFINITY;
	/** When it last tried to write in a text that is another view's. */
	private textRefusedAt = Number.NEGATIVE_INFINITY;
	/** What it has to hear when its page comes back. */
	private readonly kept: string[] = [];
	/** A text was taken from it while its page had no connection. */
	private hasLostTextUnseen = false;
	private viewMode: SlideViewMode = 'normal';
	/** When the slide that was written on was deleted, or the last letter for it came. */
	private textLostAt = Number.NEGATIVE_INFINITY;
	/** When the last letter came for an object that has no text. */
	private letterStrayedAt = Number.NEGATIVE_INFINITY;

	constructor(
		override readonly document: SlidesDocument,
		public slide: Slide,
		...person: Person
	) {
		super(document, slide.ownText, new History(document), ...person);
		this.history.beforeEdit = (kind) => document.textLocks.checkEdit(this, kind);
		if (document.hasForm) for (const [name, isOn] of formSwitches) this.switches.set(name, isOn);
		this.waitBehindTitle();
	}

	/** The page whose objects can be selected. */
	get objectPage(): ObjectPage | undefined {
		return this.viewMode === 'notes' ? undefined : this.page.objects;
	}

	/** The slide, or what all slides have. */
	get page(): Slide {
		return this.viewMode === 'master' ? this.document.master : this.slide;
	}

	/** What the view leafs through. */
	get parts(): readonly Slide[] {
		return this.viewMode === 'master' ? [this.document.master] : this.document.slides;
	}

	override get states(): Record<string, boolean | string | object> {
		const modes = Object.entries(slideViewModes).map(([mode, { command }]) => [
			command,
			mode === this.viewMode,
		]);
		const { parts, part, document } = this;
		const place = `${parts.findIndex(({ id }) => id === part) + 1} of ${parts.length}`;
		return joinStates(super.states, Object.fromEntries(modes), objectStates(this), tableStates(this), {
			'.vyx:HyperlinkDialog': usable(this.isWriting || !this.objectSelection.isEmpty),
			...(document.type === 'presentation' && {
				'.vyx:SlideSections': document.sections,
				[showSettings]: document.showSettings.value,
				'.vyx:AssignLayout': String(this.slide.layoutNumber),
			}),
			'.vyx:Color': String(colourOf(marksAtCaret(this))),
			'.vyx:CloseMasterView': usable(this.viewMode === 'master'),
			'.vyx:PageSetup': usable(this.viewMode !== 'master'),
			// The master page takes no text.
			'.vyx:Text': usable(this.viewMode !== 'master'),
			'.vyx:VerticalText': usable(this.viewMode !== 'master'),
			'.vyx:HideSlide': usable(!this.slide.isHidden),
			'.vyx:ShowSlide': usable(this.slide.isHidden),
			...(document.type === 'drawing' ? { PageStatus: `Page ${place}` } : { SlideStatus: `Slide ${place}` }),
		});
	}

	override get ownLook(): object {
		return this.waves.look;
	}

	/** Who comes back from the master page is on the slide that they left. */
	lookAt(viewMode: SlideViewMode): void {
		this.viewMode = viewMode;
		this.mode = slideViewModes[viewMode].mode;
		const isStillThere = this.document.slides.includes(this.slide);
		if (viewMode === 'master') this.showText(this.document.master.ownText);
		else this.show(isStillThere ? this.slide : this.document.slides[0]);
	}

	/** Shows the slide that many places further on, or the last one there is. */
	turn(steps: number): void {
		const index = this.parts.findIndex(({ id }) => id === this.part) + steps;
		this.show(this.parts[Math.max(0, Math.min(index, this.parts.length - 1))]);
	}

	/** Goes to a slide, or to the text of an object there. Whoever is on the slide already stays in their text. */
	override show(part: Slide | ObjectText): void {
		// Who changes what all slides have stays at theirs.
		if (this.viewMode === 'master' || part === this.document.master) return;
		const isObject = part instanceof ObjectText;
		const slide = isObject ? part.slide : part;
		const isThere = this.written instanceof ObjectText && this.written.slide === slide;
		this.slide = slide;
		if (this.viewMode === 'notes') this.showText(slide.notes);
		else if (isObject) this.showObjectText(part);
		else if (!isThere) this.showText(slide.ownText);
	}

	private showText(part: WrittenPart): void {
		if (part.text === this.text) return;
		super.show(part);
		this.waitBehindTitle();
	}

	/** Who types without a click goes on there. */
	private waitBehindTitle(): void {
		const { length } = this.text.paragraphs[0].text;
		if (length && this.shownText?.isOfSlide) this.moveTo({ paragraph: 0, offset: length });
		this.isWriting = false;
	}

	keepCopies(objects: readonly StoredObject[]): void {
		this.copiedObjects = objects;
		this.copied = [];
	}

	/** In the middle of the slide. */
	placeForNew(width: number, height: number): MatrixValues {
		const { page } = this;
		const most = Math.min((page.width * MOST_OF_SLIDE) / width, (page.height * MOST_OF_SLIDE) / height);
		const [across, down] = [width, height].map((length) => Math.round(length * Math.min(1, most)));
		const place = [(page.width - across) / 2, (page.height - down) / 2].map(Math.round);
		return [across, 0, 0, down, ...place];
	}

	/** Opens the text of an object, with the caret at its end unless a place is given. */
	write(part: ObjectText, at?: Position): void {
		this.showObjectText(part);
		this.moveTo(at ?? part.text.end);
	}

	private showObjectText(part: ObjectText): void {
		part.slide.objects.openText(part.object);
		this.showText(part);
	}

	/** Other objects are selected. The states of the commands for texts are those of the first one, or of the slide. */
	leaveText(): void {
		if (this.isWriting) this.stopWriting();
		if (this.viewMode === 'notes') return;
		const { objectSelection, objectPage, page } = this;
		const object = objectPage?.withMembers(objectSelection.objects).find(({ text }) => text);
		this.showText(object ? page.textOf(object) : page.ownText);
	}

	override leave(): void {
		super.leave();
		this.objectSelection.leaveChart();
		this.document.presentedShow.leave(this);
	}

	/** Who goes on from a new text box without a letter in it leaves nothing there. */
	dropEmptyBox(): void {
		const { newTextBox, objectSelection, writtenText, history } = this;
		if (!newTextBox) return;
		const { object, edit } = newTextBox;
		if (writtenText?.object === object || objectSelection.objects.includes(object)) return;
		this.newTextBox = undefined;
		const words = [...(object.text?.wordsOfEdits.values() ?? [])];
		if (!words.some((written) => written.trim())) history.forget(edit);
	}

	/** Somebody may have deleted the object that is written in. */
	leaveGoneObject(): void {
		const { written, history, isWriting } = this;
		const cause = written instanceof ObjectText && !written.isOfSlide ? written.object.goneBy : undefined;
		if (!cause) return;
		this.leaveText();
		if (isWriting && !history.steps.some((own) => own === cause)) this.loseText();
	}

	leaveTextByKey(): void {
		this.stopWriting();
		this.noteTextLeft();
	}

	/** A press that comes right behind this was sent by a client that took it to be still writing. */
	noteTextLeft(): void {
		this.textLeftAt = Date.now();
	}

	get hasJustLeftText(): boolean {
		return Date.now() - this.textLeftAt < LETTERS_UNDERWAY;
	}

	stopWriting(): void {
		this.moveTo(this.caret);
		this.isWriting = false;
	}

	/** Beside the page nobody means its text. */
	isOnPage({ x, y }: { x: number; y: number }): boolean {
		const { width = 0, height = 0 } = this.document.drawnPage(this.part, this.mode) ?? {};
		return x >= 0 && y >= 0 && x <= width && y <= height;
	}

	/** In which it writes, unless that is in notes. */
	get writtenText(): ObjectText | undefined {
		return this.isWriting && this.written instanceof ObjectText ? this.written : undefined;
	}

	/** Whose caret it has, whether or not that shows. */
	get shownText(): ObjectText | undefined {
		return this.written instanceof ObjectText ? this.written : undefined;
	}

	/** Whoever only reads keeps nobody from writing. */
	get mayHoldTexts(): boolean {
		return this.history.mayWrite && !this.isReadOnly;
	}

	/** Another view has the text: this one has selected its object, as before a double click. */
	leaveLockedText(): void {
		const text = this.writtenText;
		this.drag = undefined;
		if (text) this.objectSelection.select(text.isOfSlide ? [] : [lockedWith(text).id]);
	}

	/** Keys that were meant for it are still on their way. */
	noteLostText(): void {
		this.textRefusedAt = Date.now();
	}

	/**
	 * Whether a key that comes now was meant for such a text. Clients make it a change of the object, which it would move or
	 * delete.
	 */
	dropsKey(): boolean {
		if (this.isWriting || Date.now() - this.textRefusedAt >= LETTERS_UNDERWAY) return false;
		this.noteLostText();
		return true;
	}

	/** Nothing else was chosen since a text was taken from this view. */
	isStillAt(text: ObjectText): boolean {
		if (this.isWritingAnywhere || this.slide !== text.slide || !this.objectPage) return false;
		const ids = text.isOfSlide ? [] : [lockedWith(text).id];
		return this.objectSelection.ids.join() === ids.join();
	}

	/** What a page misses while its connection is cut is lost on it, unless it `matters` later too. */
	sendOrKeep(line: string, matters: boolean): void {
		if (!this.isParked) this.client.send(line);
		else if (matters) this.kept.push(line);
	}

	override takeUp(client: Client): void {
		super.takeUp(client);
		this.notesPane?.repeat();
		if (!this.kept.length) return;
		// What was written without a connection comes now.
		this.hasLostTextUnseen = true;
		this.textLostAt = Date.now();
		this.noteLostText();
	}

	/** On the slide, or in its notes. */
	get isWritingAnywhere(): boolean {
		return this.isWriting || this.windowText !== undefined;
	}

	/** Whoever writes there types on for a while. */
	loseText(): void {
		this.textLostAt = Date.now();
		new LostWordsNotice(this).open();
	}

	strayLetter(): void {
		this.letterStrayedAt = Date.now();
	}

	/** Whoever takes such a letter back doesn't mean the object. */
	takesLetterBack(): boolean {
		return Date.now() - this.letterStrayedAt < LETTERS_UNDERWAY;
	}

	/** Whether a letter that comes now was meant for a slide that is gone, and not for the one in its place. */
	dropsLetter(): boolean {
		if (Date.now() - this.textLostAt >= LETTERS_UNDERWAY) return false;
		this.textLostAt = Date.now();
		if (this.hasLostTextUnseen) new LostWordsNotice(this, TAKEN_MEANWHILE).open();
		this.hasLostTextUnseen = false;
		return true;
	}

	override setCaret(position: Position, extendSelection?: boolean): void {
		super.setCaret(position, extendSelection);
		this.textLostAt = Number.NEGATIVE_INFINITY;
		this.hasLostTextUnseen = false;
		this.isWriting = this.viewMode !== 'master';
	}

	/** Where slides can come from, which follow others, and what has become of those that came in. */
	tellOfSources(): void {
		const { sources, links } = this.document;
		if (!sources.line) return;
		this.sendNews(sources.line);
		if (links.isUsed) this.sendNews(links.line);
		for (const answer of this.importAnswers.values()) this.sendNews(answer);
	}

	protected override get storedPlace(): PlaceOnSlide | undefined {
		const { slide, viewMode, selectedCells, isWriting, writtenText, objectSelection, notesPane } = this;
		const selection = objectSelection.stored;
		const text = super.storedPlace;
		const isInDialog = this.windowText !== undefined && !notesPane?.isWritten;
		if (!text || !selection || isInDialog) return undefined;
		const object = writtenText?.object;
		return {
			...text,
			...{ slide: slide.id, viewMode, selection, selectedCells, isWriting },
			selectedSlides: [...this.selected],
			reservedIds: [...this.reservedIds],
			object: object?.id,
			cell: object?.table?.placeOfCell(object),
			notes: notesPane?.stored,
		};
	}

	protected override returnTo(place: PlaceOnSlide): void {
		const { viewMode, selection, selectedCells, isWriting, object: id, cell, notes } = place;
		const slide = this.document.slides.find(({ id }) => id === place.slide);
		if (!slide) throw new Error('The slides have changed');
		this.show(slide);
		this.lookAt(viewMode);
		this.selected = new Set(place.selectedSlides);
		for (const reserved of place.reservedIds) this.reservedIds.add(reserved);
		this.objectSelection.returnTo(selection);
		this.selectedCells = selectedCells;
		if (isWriting && id !== undefined) {
			const [object] = this.page.objects.find([id]);
			const written = cell ? object?.cells[cell.row]?.[cell.column] : object;
			if (!written) throw new Error('The objects have changed');
			this.write(this.page.textOf(written));
		}
		if (isWriting) super.returnTo(place);
		if (notes) new NotesPane(this).reopen(notes);
	}

	private get notesPane(): NotesPane | undefined {
		const pane = this.dialogs.get(String(WindowId.NotesPanel));
		return pane instanceof NotesPane ? pane : undefined;
	}

	override tell(author: View, wasInput: boolean): void {
		this.document.presentedShow.tellReturned(this);
		this.tellOfSources();
		if (this.sendNews(setPart.write({ part: this.part }))) this.sendToOthers(this.viewPart());
		this.objectSelection.tell();
		tellOfContext(this);
		const wasWriting = this.told.isWriting;
		if (this.isReadOut && Boolean(wasWriting) !== this.isWriting) this.tellOfWriting();
		super.tell(author, wasInput);
		tellOfTable(this);
		if (this.told.comments) tellOfComments(this, reportSlideComments(this.document));
		// It grows with the text.
		const place = this.frame;
		const frame = place === EMPTY ? EMPTY : `${this.part} ${place}`;
		if (this.told.frame !== frame) this.sendToOthers(this.selectionForOthers());
		this.told.frame = frame;
		this.tellOfLock();
		if (!this.isParked) for (const line of this.kept.splice(0)) this.client.send(line);
	}

	/** Also the view itself hears that it has changed the text: so it knows that others who waited for it don't any more. */
	private tellOfLock(): void {
		const { lock, told } = this;
		const changed = this.hasEditedText && lock.rectangle !== EMPTY;
		this.hasEditedText = false;
		const known = lock.rectangle === EMPTY ? EMPTY : JSON.stringify(lock);
		if (known === (told.lock ?? EMPTY) && !changed) return;
		told.lock = known;
		const line = viewLock.write({ ...lock, ...(changed && { changed }) });
		this.sendToOthers(line);
		if (changed) this.client.send(line);
	}

	override introduce(): string[] {
		const { lock } = this;
		const existing = lock.rectangle !== EMPTY && { existing: true };
		return [
			this.viewPart(),
			...super.introduce(this.mode),
			this.selectionForOthers(),
			viewLock.write({ ...lock, ...existing }),
			...this.document.presentedShow.introduce(this),
		];
	}

	/** Places on a slide mean nothing on its page of notes: they go by this view's mode. */
	override sendToOthers(line: string | ((mode: number) => string)): void {
		super.sendToOthers(typeof line === 'string' ? line : line(this.mode));
	}

	/** Screen readers forget the text when it is left, and hear it anew when it is written in again. */
	private tellOfWriting(): void {
		const { text } = this.text.paragraphs[this.caret.paragraph];
		const state = { cell: 0, enabled: Number(this.isWriting), selection: 'Text', paragraph: text };
		this.client.send(a11yEditingInSelectionState.write(state));
		this.told.paragraph = undefined;
	}

	private viewPart(): string {
		return viewPart.write({ viewId: this.id, part: this.part });
	}

	override get context(): Context {
		const inText = this.isWriting ? contextInText(this) : undefined;
		const selected = this.objectSelection.context;
		// Who writes in a shape formats its text.
		const ofObject = selected === 'Draw' && this.isWriting ? 'DrawText' : selected;
		const onPage = ofObject ?? slideViewModes[this.viewMode].context;
		return { appId: this.document.type, contexts: [inText ?? onPage] };
	}

	/** What others see around the text that is written in, or else around what is selected. */
	private get frame(): string {
		const { layout, text, isWriting, objectSelection } = this;
		if (!isWriting || !objectSelection.isEmpty) {
			return writeRectangles(objectSelection.rectangle ? [objectSelection.rectangle] : []);
		}
		const [left, top] = layout.caretAt({ paragraph: 0, offset: 0 });
		const [, lastTop, , lastHeight] = layout.caretAt(text.end);
		return writeRectangle([left, top, this.page.width - 2 * left, lastTop + lastHeight - top]);
	}

	private selectionForOthers(): string {
		const { id: viewId, part, mode, frame: selection } = this;
		return graphicViewSelection.write({ viewId, selection, part, mode });
	}

	/** The text that nobody else can write in now. */
	private get lock(): ViewLock {
		const { id: viewId, part, mode, frame, writtenText } = this;
		if (!writtenText || !this.document.textLocks.isHeldBy(this))
			return { viewId, rectangle: EMPTY, part, mode };
		return { viewId, rectangle: frame, part, mode, objectId: String(lockedWith(writtenText).id) };
	}
}

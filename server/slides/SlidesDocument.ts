/** An open presentation or drawing. Its parts are its slides or pages, which go by their ids. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { type SlideSection, slideViewModes } from '../../src/protocol/parts';
import { Comments } from '../comments/Comments';
import type { PlaceOnSlide } from '../comments/slideComments';
import { slideFormats } from '../files/formats';
import { Media } from '../files/Media';
import { OpenDocument, type PaintArea } from '../OpenDocument';
import { Counters } from '../objects/Counters';
import { formSwitches } from '../objects/controls/switches';
import { OBJECTS_EDIT } from '../objects/editing';
import type { ObjectText } from '../objects/ObjectText';
import type { DrawnPage } from '../objects/pages';
import { TextLocks } from '../objects/TextLocks';
import { tellOfChange } from '../reports';
import type { PartPosition } from '../text/TextView';
import type { Edit } from '../undo/edits';
import { byPlace, putBetween } from '../undo/order';
import { Undoable, UndoableRecord } from '../undo/Undoable';
import type { Person, View } from '../View';
import { textsOnPage } from '../vectors/SpellingWaves';
import { EffectGalleries } from './EffectGalleries';
import type { SlideEffects } from './effects';
import { animationsOf, interactionsOf } from './effects/tree';
import { fittedTo } from './fitting';
import { type KeptIds, withIds } from './ids';
import { Links, type StoredLink } from './links/Links';
import { Sources } from './links/Sources';
import { MasterPage } from './MasterPage';
import { NOTES_PAGE } from './NotesPage';
import { type MasterParts, Slide } from './Slide';
import { SlidesView } from './SlidesView';
import { beginAsStored, type Section, sectionsOf } from './sections';
import { PresentedShow } from './show/PresentedShow';
import { videoOf } from './show/presentation';
import { type ShowSettings, settingsOf } from './show/settings';
import { fittedObjects, type PageSize, USUAL_SIZE } from './size';
import { readMaster, readSlides, type StoredSlide } from './stored';
import { WrittenSlides } from './WrittenSlides';

const WHOLE_NOTES_PAGE = { left: 0, top: 0, right: NOTES_PAGE.width, bottom: NOTES_PAGE.height };

/** A point for each centimetre, and four between; lengths in hundredths of a millimetre. */
const gridOn = ({ width, height }: PageSize) => ({
	width: Math.round((width * 2540) / 1440),
	height: Math.round((height * 2540) / 1440),
	gridCoarseWidth: 1000,
	gridCoarseHeight: 1000,
	innerSpacesX: 5,
	innerSpacesY: 5,
});

/** Milliseconds after which shows hear of new notes: they needn't follow each letter. */
const NOTES_PAUSE = 1000;

/** There are no dialogs for them here. */
const withoutDialogs = Object.fromEntries(
	['ThemeDialog', 'ThesaurusDialog', 'TableDialog', 'AutoCorrectDlg', 'OutlineBullet'].map((name) => [
		`.vyx:${name}`,
		'disabled',
	]),
);

interface KnownEffects {
	/** Of the slide's objects, and of how it comes and goes in a show. */
	version: string;
	animations: ReturnType<typeof animationsOf>;
	interactions: ReturnType<typeof interactionsOf>;
	effects: string;
	/** How often they have become others. */
	changes: number;
}

interface Known {
	slides?: readonly Slide[];
	sections?: readonly SlideSection[];
	outline?: string;
	written?: WrittenSlides;
}

export class SlidesDocument extends OpenDocument<SlidesView> {
	override readonly formats = slideFormats;
	override readonly media = new Media(this.name);
	readonly counters = new Counters();
	/** Those that were deleted too: somebody may undo it. */
	private all: Slide[];
	/** The same, to be found for each message. */
	private readonly byId = new Map<string, Slide>();
	/** What all slides have in common; here it is only looked at. */
	readonly master: MasterPage;
	readonly comments = new Comments<PlaceOnSlide>();
	/** Where slides can come from, and which have come and follow them. */
	readonly sources = new Sources(this);
	readonly links = new Links(this);
	readonly textLocks = new TextLocks(this.views);
	/** Of each slide. */
	readonly slideSize: Undoable<PageSize>;
	readonly showSettings: UndoableRecord<ShowSettings>;
	readonly presentedShow = new PresentedShow(this);
	/** What follows from which slides there are, and from what they are as a whole. */
	private known: Known = {};
	/** Those on which something is new since the views were last told. */
	private touched = new Set<Slide>();
	/** Any of them may have come or changed since. */
	private isAnyTouched = false;
	/** On the objects of each slide. */
	private readonly knownEffects = new WeakMap<Slide, KnownEffects>();
	/** How often shows were told of other notes. */
	private notesChanges = 0;
	private notesTimer?: NodeJS.Timeout;
	private writtenTexts: readonly ObjectText[] = [];
	/** People fill it in. */
	hasForm: boolean;

	constructor(
		override readonly type: 'presentation' | 'drawing',
		name: string,
		file: string,
		nextNumber: () => number,
		kept?: KeptIds,
	) {
		super(name, nextNumber);
		const slides = withIds(readSlides(file), kept);
		const master = readMaster(file);
		const stored = [...slides.flatMap(({ objects = [] }) => objects), ...(master ?? [])];
		this.counters.reserve(stored.map(({ id }) => id));
		this.hasForm = slides.some(({ objects }) => objects?.some(({ kind }) => kind === 'control'));
		this.showSettings = new UndoableRecord(settingsOf(slides[0]));
		this.slideSize = new Undoable(slides[0].size ?? USUAL_SIZE);
		this.all = slides.map((slide) => this.open(new Slide(slide, this.counters, {}, this.slideSize)));
		beginAsStored(this.all, slides);
		this.master = new MasterPage(master, this.counters, this.slideSize, kept?.master);
		this.counters.reserve([kept?.latest]);
		this.master.objects.onChange = () => this.noteMaster();
		this.master.objects.onRepeat = () => this.touched.add(this.master);
		for (const slide of this.all) slide.master = this.master;
	}

	/** Somebody has put the first control on a slide. */
	beginForm(): void {
		if (this.hasForm) return;
		this.hasForm = true;
		for (const { switches } of this.views.values())
			for (const [name, on] of formSwitches) switches.set(name, on);
	}

	/** There is always one: if need be a deleted one, as nothing is on those that have never been made. */
	get slides(): readonly Slide[] {
		this.known.slides ??= this.findSlides();
		return this.known.slides;
	}

	private findSlides(): readonly Slide[] {
		const slides = this.all.filter(({ isGone }) => !isGone);
		return slides.length ? slides : [this.all.find(({ inserted }) => !inserted.undone)!];
	}

	override get states() {
		return { ...super.states, ...withoutDialogs };
	}

	override get outline(): string {
		// Perhaps also what plays there.
		for (const slide of this.touched) this.effectsOf(slide);
		this.known.outline ??= this.describeSlides();
		return this.known.outline;
	}

	private describeSlides(): string {
		const slides = this.slides.map((slide) => {
			const { id, isHidden, name } = slide;
			return [id, isHidden, name.value, this.effectsOf(slide).changes];
		});
		return JSON.stringify([slides, this.notesChanges, this.slideSize.value]);
	}

	/** What plays on it. */
	effectsOf(slide: Slide): KnownEffects {
		const around = JSON.stringify([slide.effects, this.master.video?.id]);
		const version = `${slide.objects.version} ${around}`;
		const known = this.knownEffects.get(slide);
		if (known?.version === version) return known;
		const videos = slide.objects.objects.map((object) => videoOf(this, object));
		const [animations, interactions] = [animationsOf(slide), interactionsOf(slide)];
		const effects = JSON.stringify([animations, interactions, around, videos]);
		const isOther = known !== undefined && known.effects !== effects;
		if (isOther) this.known.outline = undefined;
		const changes = (known?.changes ?? 0) + Number(isOther);
		const now = { version, animations, interactions, effects, changes };
		this.knownEffects.set(slide, now);
		return now;
	}

	override hasPart(part: string): boolean {
		return part === this.master.id || this.slides.some(({ id }) => id === part);
	}

	override statusFor({ part, parts: slides, mode, selected }: SlidesView) {
		return {
			...(mode === slideViewModes.notes.mode ? NOTES_PAGE : this.slideSize.value),
			mode,
			partscount: slides.length,
			selectedpart: part,
			partdefaults: gridOn(this.slideSize.value),
			vector: true,
			parts: slides.map((slide) => ({
				part: slide.id,
				realName: slide.name.value || undefined,
				visible: slide.isHidden ? 0 : 1,
				selected: selected.has(slide.id) ? 1 : 0,
				effectchanges: this.effectsOf(slide).changes + this.notesChanges || undefined,
			})),
		};
	}

	override paint(context: SKRSContext2D, { part, x, y, pixelsPerTwip, ...looks }: PaintArea): void {
		context.translate(-x, -y);
		[this.master, ...this.all].find(({ id }) => id === part)?.paint(context, pixelsPerTwip, looks);
	}

	override noteWriters(): void {
		for (const view of this.views.values()) {
			view.dropEmptyBox();
			view.leaveGoneObject();
			view.objectSelection.leaveGoneChart();
		}
		this.textLocks.settle();
		const writers = new Map<ObjectText, number[]>();
		for (const view of this.views.values()) {
			const { writtenText, objectSelection } = view;
			if (!writtenText) continue;
			objectSelection.followText(writtenText);
			writers.set(writtenText, [...(writers.get(writtenText) ?? []), view.id]);
		}
		const left = this.writtenTexts.filter((text) => !writers.has(text));
		for (const { slide, object } of left) slide.objects.setWriters(object, []);
		for (const [{ slide, object }, ids] of writers) slide.objects.setWriters(object, ids);
		this.writtenTexts = [...writers.keys()];
	}

	/** By its id, or by its place in the list while the client doesn't know that. */
	override drawnPage(part: string, mode: number, view?: View): DrawnPage | undefined {
		const page = this.pageOf(part, mode);
		if (mode === slideViewModes.notes.mode) return page?.notes;
		if (!page || !view) return page;
		return (view as SlidesView).waves.over(page, () => ({
			entriesOf: () => page.entriesToSend(),
			textsOf: ({ entry }) => textsOnPage(page.objects, entry.id),
			has: (id) => page.objects.find([id]).length > 0,
		}));
	}

	private pageOf(part: string, mode: number): Slide | undefined {
		const isMaster = mode === slideViewModes.master.mode;
		const slide = isMaster ? undefined : this.byId.get(part);
		if (slide && !slide.isGone) return slide;
		const pages = isMaster ? [this.master] : this.slides;
		return pages.find(({ id }, place) => id === part || String(place) === part);
	}

	override write(): string {
		this.known.written ??= new WrittenSlides(this);
		return this.known.written.write();
	}

	override get ids(): KeptIds {
		const sections = new Map(this.sections.map(({ startIndex, id }) => [startIndex, id]));
		return {
			slides: this.slides.map(({ ids }, index) => ({ ...ids, section: sections.get(index) })),
			master: this.master.ids,
			latest: this.counters.latestId,
		};
	}

	/** Puts a slide at an index. */
	insert(edit: Edit, index: number, stored: StoredSlide): Slide {
		const fitted = fittedTo(this.slideSize.value, stored);
		const slide = this.open(new Slide(fitted, this.counters, edit, this.slideSize));
		const { slides } = this;
		this.all.push(slide);
		this.place(edit, [slide], slides[index - 1], slides[index]);
		return slide;
	}

	/** Puts slides between two others, where they belong to the section of the one before unless another is given. */
	place(edit: Edit, slides: readonly Slide[], before?: Slide, after?: Slide, section?: Section): void {
		putBetween(edit, slides, before, after, this.all);
		this.setSection(edit, slides, section ?? before?.section.value);
	}

	setSection(edit: Edit, slides: readonly Slide[], section: Section | undefined): void {
		for (const slide of slides) slide.section.set(edit, section);
		this.noteEdit();
	}

	setName(edit: Edit, named: Slide | Section, name: string): void {
		named.name.set(edit, name);
		this.noteEdit();
	}

	get sections(): readonly SlideSection[] {
		this.known.sections ??= sectionsOf(this.slides);
		return this.known.sections;
	}

	/** The last one stays. */
	remove(edit: Edit, slide: Slide): boolean {
		if (this.slides.length < 2) return false;
		slide.removed.push(edit);
		this.forgetKnown();
		this.leaveGoneSlides(edit);
		this.noteEdit();
		return true;
	}

	hide(edit: Edit, slide: Slide, on: boolean): void {
		slide.hidden.push({ edit, on });
		this.noteEdit();
	}

	setShowSettings(edit: Edit, settings: Partial<ShowSettings>): void {
		this.showSettings.set(edit, settings);
		this.noteEdit();
	}

	resize(edit: Edit, size: PageSize): void {
		const { value: before } = this.slideSize;
		this.slideSize.set(edit, size);
		// Also those that were deleted: somebody may undo it.
		for (const slide of [...this.all, this.master]) {
			slide.objects.changeAll(edit, fittedObjects(slide, before, size));
			slide.noteBackground();
			if (slide !== this.master) this.noteWhole(slide);
		}
		this.noteEdit();
	}

	setBackground(edit: Edit, slide: Slide, picture: string): void {
		slide.backgrounds.push({ edit, picture });
		slide.noteBackground();
		this.noteWhole(slide);
		this.noteEdit();
	}

	setMasterParts(edit: Edit, slide: Slide, parts: MasterParts): void {
		slide.masterParts.set(edit, parts);
		slide.noteBackground();
		this.noteWhole(slide);
		this.noteEdit();
	}

	setEffects(edit: Edit, slide: Slide, effects: SlideEffects): void {
		slide.arrival.set(edit, effects);
		this.noteEdit();
	}

	/** The slide keeps its id and its place. */
	takeOver(edit: Edit, slide: Slide, stored: StoredSlide): void {
		slide.takeOver(edit, fittedTo(this.slideSize.value, stored));
		slide.noteBackground();
		this.noteWhole(slide);
		this.noteEdit();
	}

	setLinks(edit: Edit, slide: Slide, links: readonly StoredLink[]): void {
		slide.links.set(edit, links);
		this.links.isUsed = true;
		this.noteEdit();
	}

	/** Slides of other presentations follow those of this one, also after the next start of the server. */
	keepIds(): void {
		if (this.slides.every(({ keepsId }) => keepsId)) return;
		for (const slide of this.slides) slide.keepsId = true;
		this.forgetKnown();
		this.onEdited();
	}

	/** Another presentation has been stored. */
	noteNeighbour(): void {
		this.sources.noteChange();
		this.links.noteChange();
		for (const view of this.views.values()) view.tellOfSources();
	}

	override get wordsOfEdits() {
		return new Map(this.all.flatMap(({ objects }) => objects.wordsOfEdits));
	}

	setUndone(edit: Edit, undone: boolean): PartPosition | undefined {
		const pages = [...this.all, this.master];
		const isResize = this.slideSize.isConcernedBy(edit);
		const settleObjects = pages.map(({ objects }) => objects.beginUndo(edit));
		edit.undone = undone;
		const isOfSlides =
			isResize || this.showSettings.isConcernedBy(edit) || pages.some((slide) => slide.isConcernedBy(edit));
		if (isOfSlides) this.forgetKnown();
		// The first of them: who has moved or deleted several was on it.
		let slideOfChange: Slide | MasterPage | undefined;
		let textOfChange: PartPosition | undefined;
		for (const [i, slide] of pages.entries()) {
			const isOnPage = settleObjects[i]();
			const [inText] = slide.objects.setTextsUndone(edit, undone);
			const isInNotes = slide.notes.text.setUndone(edit, undone) !== undefined;
			if (!slideOfChange && (inText || isInNotes || isOnPage || slide.isConcernedBy(edit))) {
				slideOfChange = slide;
				const text = inText && edit.kind !== OBJECTS_EDIT ? slide.textOf(inText.object) : undefined;
				textOfChange =
					text && this.textLocks.maySeeUndone(edit, text)
						? { part: text, position: inText.position }
						: undefined;
			}
			if (isResize || slide.isGroundConcernedBy(edit)) {
				slide.noteBackground();
				this.noteWhole(slide);
			}
		}
		slideOfChange ??= this.comments.placeOf(edit)?.slide;
		this.comments.version++;
		if (isOfSlides) this.noteEdit();
		else if (slideOfChange) super.noteEdit();
		// A slide whose insertion is undone loses its place, too.
		this.leaveGoneSlides(edit);
		const before = slideOfChange && this.slideBefore(slideOfChange.id);
		if (isOfSlides) {
			this.all.sort(byPlace);
			this.forgetKnown();
		}
		// Who undoes what became of all slides stays at theirs.
		if (!slideOfChange || isResize) return undefined;
		if (slideOfChange === this.master) return { part: this.master };
		const isThere = this.slides.includes(slideOfChange);
		return isThere ? (textOfChange ?? { part: slideOfChange }) : { part: before! };
	}

	forgetFinal(): void {
		this.comments.forgetFinal();
		const { slides } = this;
		for (const slide of this.all) {
			// When all are gone, one of them stays.
			if (slide.isForgotten && !slides.includes(slide)) this.byId.delete(slide.id);
		}
		this.all = this.all.filter(({ id }) => this.byId.has(id));
		for (const { objects, notes } of [...this.all, this.master]) {
			objects.forgetFinal();
			notes.text.forgetFinal();
		}
	}

	protected override makeView(...person: Person): SlidesView {
		const view = new SlidesView(this, this.slides[0], ...person);
		if (this.type === 'presentation') {
			const galleries = new EffectGalleries(view);
			view.dialogs.set(String(galleries.id), galleries);
		}
		return view;
	}

	private open(slide: Slide): Slide {
		const { id: part, objects, notes } = slide;
		this.byId.set(part, slide);
		slide.master = this.master;
		this.links.isUsed ||= slide.links.value.length > 0;
		objects.onChange = (area) => {
			if (area) {
				this.noteChange({ ...area, part, mode: slideViewModes.normal.mode });
				// The slide is on that page too.
				this.noteChange({ ...WHOLE_NOTES_PAGE, part, mode: slideViewModes.notes.mode });
			}
			this.noteEditOn(slide);
		};
		objects.onRepeat = () => this.touched.add(slide);
		notes.text.onChange = (change) => {
			const area = notes.layout.update(change);
			notes.noteText();
			if (area) this.noteChange({ ...area, part, mode: slideViewModes.notes.mode });
			this.noteNotes();
			this.noteEditOn(slide);
		};
		return slide;
	}

	private noteEditOn(slide: Slide): void {
		this.touched.add(slide);
		this.known.written?.forget(slide);
		super.noteEdit();
	}

	protected override noteEdit(): void {
		this.forgetKnown();
		super.noteEdit();
	}

	/** Slides may have come, gone or moved, or are others as a whole. */
	private forgetKnown(): void {
		this.known = {};
		this.isAnyTouched = true;
	}

	override takeChangedParts(): ReadonlySet<string> | undefined {
		const { touched, isAnyTouched } = this;
		this.touched = new Set();
		this.isAnyTouched = false;
		return isAnyTouched ? undefined : new Set(Array.from(touched, ({ id }) => id));
	}

	private noteNotes(): void {
		clearTimeout(this.notesTimer);
		this.notesTimer = setTimeout(() => {
			this.notesChanges++;
			this.known.outline = undefined;
			tellOfChange(this);
		}, NOTES_PAUSE).unref();
	}

	/** It is on all slides. */
	private noteMaster(): void {
		const { id: part, width, height } = this.master;
		const { mode } = slideViewModes.master;
		this.noteChange({ part, mode, left: 0, top: 0, right: width, bottom: height });
		for (const slide of this.all) {
			slide.noteBackground();
			this.noteWhole(slide);
		}
		this.noteEdit();
	}

	/** On the slide itself, and on the page with its notes. */
	private noteWhole({ id: part, width, height }: Slide): void {
		const { normal, notes } = slideViewModes;
		this.noteChange({ part, mode: normal.mode, left: 0, top: 0, right: width, bottom: height });
		this.noteChange({ part, mode: notes.mode, ...WHOLE_NOTES_PAGE });
	}

	/** Whoever is on a slide that has gone comes to the one before it. */
	private leaveGoneSlides(edit: Edit): void {
		for (const view of this.views.values()) {
			if (this.hasPart(view.part)) continue;
			const isSurprised = view.isWritingAnywhere && !view.history.steps.some((own) => own === edit);
			view.show(this.slideBefore(view.part));
			if (isSurprised) view.loseText();
		}
	}

	/** Where people go on when a slide is gone. */
	private slideBefore(part: string): Slide {
		const { slides } = this;
		const at = this.all.findIndex(({ id }) => id === part);
		return this.all.slice(0, at).findLast((slide) => slides.includes(slide)) ?? slides[0];
	}
}

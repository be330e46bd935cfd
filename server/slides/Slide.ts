/** A slide, or a page of a drawing: what is on it, its notes, and what people have done with it as a whole. */

import { randomUUID } from 'node:crypto';
import type { SKRSContext2D } from '@napi-rs/canvas';
import { slideViewModes } from '../../src/protocol/parts';
import { ObjectKind, type VectorEntry } from '../../src/protocol/vectors/pages';
import type { BackgroundColor, Graphic, Primitive } from '../../src/protocol/vectors/primitives';
import { drawnText } from '../layout/primitives';
import type { PaintArea } from '../OpenDocument';
import type { Counters } from '../objects/Counters';
import { ObjectPage } from '../objects/ObjectPage';
import { ObjectText } from '../objects/ObjectText';
import type { PageObject } from '../objects/PageObject';
import type { DrawnPage } from '../objects/pages';
import { paintPage } from '../objects/paint';
import { primitive } from '../objects/primitive';
import { pictureOf } from '../text/pictures/pictures';
import { TextModel } from '../text/TextModel';
import type { WrittenPart } from '../text/TextView';
import { replaceText } from '../text/writing/replacing';
import type { Edit } from '../undo/edits';
import { Place } from '../undo/order';
import { Undoable, UndoableRecord } from '../undo/Undoable';
import { noEffects, type SlideEffects } from './effects';
import { objectsWithIds, type SlideIds } from './ids';
import { USUAL_LAYOUT } from './layouts';
import type { StoredLink } from './links/Links';
import type { MasterPage } from './MasterPage';
import { NotesPage } from './NotesPage';
import { SlideLayout, type TextBox } from './SlideLayout';
import type { Section } from './sections';
import { type PageSize, placeOfText, roomOn, USUAL_SIZE } from './size';
import type { StoredSlide } from './stored';

const PAPER = '#FFFFFF';
const FOOTER = { fromBottom: 710, height: 500, scale: 0.9 };

export type MasterParts = Pick<StoredSlide, 'footer' | 'hidesMaster' | 'layout'>;
type SlideLooks = Pick<PaintArea, 'onDark'> & Partial<Pick<PaintArea, 'mode'>>;

export class Slide implements WrittenPart, DrawnPage {
	readonly id: string;
	/** Others follow the slide, and find it by its id. */
	keepsId: boolean;
	readonly objects: ObjectPage;
	readonly notes: NotesPage;
	/** As with the pieces of a text, edits that were undone don't count. */
	readonly removed: Edit[] = [];
	readonly hidden: { edit: Edit; on: boolean }[] = [];
	/** Pictures that were put behind the objects. */
	readonly backgrounds: { edit: Edit; picture: string }[] = [];
	/** What it has from the master page: its field, whether it shows at all, and how it is divided. */
	readonly masterParts: UndoableRecord<MasterParts>;
	/** How it comes in a show. */
	readonly arrival: UndoableRecord<SlideEffects>;
	/** What it follows. */
	readonly links: Undoable<readonly StoredLink[]>;
	/** Empty until people give it one. */
	readonly name: Undoable<string>;
	/** Among the others. */
	readonly place = new Place(0);
	/** To which it belongs, with the slides around it. */
	readonly section = new Undoable<Section | undefined>(undefined);
	private backgroundVersion: number;
	private drawnFooter?: readonly Primitive[];
	private footerId?: number;
	/** That page has none itself. */
	master?: MasterPage;
	private readonly texts = new Map<PageObject, ObjectText>();

	constructor(
		private readonly stored: StoredSlide,
		private readonly counters: Counters,
		readonly inserted: Edit = {},
		/** That of all slides. */
		private readonly size: { readonly value: PageSize } = { value: USUAL_SIZE },
	) {
		const { ids } = stored;
		this.id = stored.id ?? ids?.slide ?? randomUUID();
		this.footerId = ids?.footer;
		this.keepsId = stored.id !== undefined;
		this.objects = new ObjectPage(
			objectsWithIds(stored),
			stored.paragraphs,
			counters,
			inserted,
			stored.objectEffects,
			() => placeOfText(this.size.value),
		);
		this.masterParts = new UndoableRecord(masterPartsOf(stored));
		this.arrival = new UndoableRecord(stored.effects ?? {});
		this.notes = new NotesPage(this, stored.notes, counters, ids?.notes);
		this.name = new Undoable(stored.name ?? '');
		this.links = new Undoable(stored.links ?? []);
		this.backgroundVersion = counters.nextVersion();
	}

	get width(): number {
		return this.size.value.width;
	}

	get height(): number {
		return this.size.value.height;
	}

	/** For who writes in the text of an object; in a table that of its first cell. */
	textOf(given: PageObject): ObjectText {
		const object = given.cells[0]?.[0] ?? given;
		const known = this.texts.get(object) ?? new ObjectText(this, object);
		this.texts.set(object, known);
		return known;
	}

	/** The slide's own text is its first object. */
	get ownText(): ObjectText {
		return this.textOf(this.objects.text);
	}

	get text(): TextModel {
		return this.objects.text.text!;
	}

	get objectId(): number {
		return this.objects.text.id;
	}

	get layout(): SlideLayout {
		return this.objects.text.layout!;
	}

	get ids(): SlideIds {
		return { slide: this.id, text: this.objectId, notes: this.notes.ids, footer: this.footerId };
	}

	get isGone(): boolean {
		return Boolean(this.inserted.undone) || this.removed.some((edit) => !edit.undone);
	}

	/** Nobody can bring it back. */
	get isForgotten(): boolean {
		const { inserted, removed } = this;
		return (
			Boolean(inserted.isFinal && inserted.undone) || removed.some((edit) => edit.isFinal && !edit.undone)
		);
	}

	/** Left out when the presentation runs. */
	get isHidden(): boolean {
		return this.hidden.findLast(({ edit }) => !edit.undone)?.on ?? this.stored.isHidden;
	}

	/** The character of a picture. */
	get background(): string | undefined {
		return this.backgrounds.findLast(({ edit }) => !edit.undone)?.picture ?? this.stored.background;
	}

	get effects(): SlideEffects {
		return this.arrival.value;
	}

	get footer(): string | undefined {
		return this.masterParts.value.footer;
	}

	get hidesMaster(): boolean {
		return Boolean(this.masterParts.value.hidesMaster);
	}

	/** See `layouts.ts`. */
	get layoutNumber(): number {
		return this.masterParts.value.layout ?? USUAL_LAYOUT;
	}

	/** Whether something else lies below its objects for it. */
	isGroundConcernedBy(edit: Edit): boolean {
		return this.masterParts.isConcernedBy(edit) || this.backgrounds.some((entry) => entry.edit === edit);
	}

	isConcernedBy(edit: Edit): boolean {
		return (
			this.inserted === edit ||
			this.isGroundConcernedBy(edit) ||
			this.removed.includes(edit) ||
			[this.name, this.place, this.section, this.links, this.arrival].some((value) =>
				value.isConcernedBy(edit),
			) ||
			this.section.value?.name.isConcernedBy(edit) ||
			this.hidden.some((entry) => entry.edit === edit)
		);
	}

	/** What a copy of it gets, too. */
	toStored(): StoredSlide {
		const { isHidden, background, effects, text, objects } = this;
		const { hidesMaster, footer, layout } = this.masterParts.value;
		const notes = this.notes.text.paragraphs;
		const hasNotes = notes.some(({ text }) => text);
		return {
			name: this.name.value,
			isHidden,
			size: this.size.value,
			background,
			effects,
			hidesMaster,
			footer,
			layout,
			paragraphs: text.paragraphs,
			notes: hasNotes ? notes : undefined,
			objects: objects.toStored(),
			objectEffects: objects.effectsToStore(),
		};
	}

	/** Shows from now on what another one shows. */
	takeOver(edit: Edit, stored: StoredSlide): void {
		const { name = '', paragraphs, notes, objects, objectEffects, background, effects } = stored;
		this.name.set(edit, name);
		this.masterParts.set(edit, masterPartsOf(stored));
		this.objects.replaceAll(edit, objects, objectEffects);
		replaceText(edit, this.text, paragraphs);
		replaceText(edit, this.notes.text, notes ?? [{ style: 'text', runs: [] }]);
		this.backgrounds.push({ edit, picture: background ?? '' });
		this.arrival.set(edit, { ...noEffects, ...effects });
	}

	noteBackground(): void {
		this.drawnFooter = undefined;
		this.backgroundVersion = this.counters.nextVersion();
	}

	get version(): number {
		return Math.max(this.backgroundVersion, this.objects.version);
	}

	entries(): ReturnType<DrawnPage['entries']> {
		return [...this.ground, ...this.objects.entries()];
	}

	/** What lies below its objects. */
	get ground(): ReturnType<DrawnPage['entries']> {
		return [this.pageEntry(), ...this.masterEntries, ...this.footerEntries];
	}

	/** Clients draw the master page themselves. */
	entriesToSend(): ReturnType<DrawnPage['entries']> {
		const ground = this.masterPartId ? [this.pageEntry(), ...this.footerEntries] : this.ground;
		return [...ground, ...this.objects.entries(true)];
	}

	/** One with a background of its own has that in the place of the video, and the rest of the master page on itself. */
	get masterPartId(): string | undefined {
		return this.showsMaster && !(this.background && this.master?.video) ? this.master?.id : undefined;
	}

	private get showsMaster(): boolean {
		return this.master !== undefined && !this.hidesMaster;
	}

	protected pageEntry() {
		const { width, height, backgroundVersion: version } = this;
		const primitives = this.drawBackground();
		const entry = { id: 1, kind: 'page', x: 0, y: 0, width, height, primitives } as const;
		return { version, entry };
	}

	private get masterEntries(): ReturnType<DrawnPage['entries']> {
		const { backgroundVersion: version, background } = this;
		const content = this.showsMaster ? this.master!.content(!background) : [];
		return content.map(({ entry }) => ({ version, entry: { ...entry, masterContent: true } }));
	}

	/** The text in the field of the master page. */
	get footerEntries(): ReturnType<DrawnPage['entries']> {
		if (!this.showsMaster || !this.footer) return [];
		const box = this.footerBox;
		this.drawnFooter ??= drawFooter(this.footer, box);
		this.footerId ??= this.counters.take();
		const { left: x, top: y, width, height } = box;
		const entry: VectorEntry = {
			...{ id: this.footerId, objectKind: ObjectKind.text, x, y, width, height },
			...{ primitives: this.drawnFooter, masterContent: true },
		};
		return [{ version: this.backgroundVersion, entry }];
	}

	private get footerBox(): TextBox {
		const { x: left, width } = roomOn(this);
		return { left, top: this.height - FOOTER.fromBottom, width, height: FOOTER.height };
	}

	private drawBackground(): Primitive[] {
		const { width, height, background } = this;
		const drawn = [primitive<BackgroundColor>({ type: 'backgroundColor', color: PAPER })];
		const picture = pictureOf(background ?? '');
		if (picture) {
			// It covers the slide, and keeps its proportions.
			const scale = Math.max(width / picture.width, height / picture.height);
			const [across, down] = [(picture.width * scale) / width, (picture.height * scale) / height];
			const imageRect = { x: (1 - across) / 2, y: (1 - down) / 2, width: across, height: down };
			const matrix = [width, 0, 0, height, 0, 0];
			drawn.push(primitive<Graphic>({ type: 'graphic', matrix, checksum: picture.checksum, imageRect }));
		}
		return drawn;
	}

	/** At the top left of the canvas. */
	paint(context: SKRSContext2D, pixelsPerTwip: number, { mode, onDark }: SlideLooks = {}): void {
		const page = mode === slideViewModes.notes.mode ? this.notes : this;
		paintPage(context, page, pixelsPerTwip, { onDark });
	}
}

function masterPartsOf({ footer, hidesMaster, layout }: StoredSlide): MasterParts {
	return { footer, hidesMaster, layout };
}

function drawFooter(footer: string, box: TextBox): Primitive[] {
	const { paragraphs } = new TextModel([{ style: 'text', runs: [{ text: footer, marks: 0 }] }]);
	const { pages, place } = new SlideLayout(paragraphs, box, 'middle', FOOTER.scale);
	return [drawnText(pages, place)];
}

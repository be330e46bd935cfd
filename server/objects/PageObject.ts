/**
 * An object on a page. As with the pieces of a text, nothing is taken out of it: it remembers which edit made it, which
 * removed it and which set which fields. Of each field the last edit that counts holds, so one person's undo of a move
 * leaves the colour that somebody else has chosen since.
 */

import { Matrix2D } from '../../src/geometry/Matrix2D';
import { Range2D } from '../../src/geometry/Range2D';
import { type MotionPath, ObjectKind, type VectorEntry } from '../../src/protocol/vectors/pages';
import type { ColoredRectangle, Primitive } from '../../src/protocol/vectors/primitives';
import { log } from '../log';
import { SlideLayout } from '../slides/SlideLayout';
import { readStored, writeStored } from '../text/files/stored';
import { type Paragraph, TextModel } from '../text/TextModel';
import { type Edit, joinFinal } from '../undo/edits';
import { type ChartChange, withIds } from './charts/changes';
import { chartIn } from './charts/stored';
import { shapeText } from './creating/newObjects';
import type { ObjectFields, PictureFields, StoredObject, TextFields } from './fields';
import { withChecksums } from './graphics';
import { boxGrownToText, grownToTexts, withRoomToGrow } from './growing';
import { drawObject, rangeOfChart } from './kinds';
import { entriesOfOpenChart } from './kinds/charts';
import type { FindTied } from './kinds/connectors';
import { graphicOf, placedWithItsCrop } from './kinds/pictures';
import { fittedToContent, spaceOf } from './kinds/scenes';
import { handlesOfObject } from './ownHandles';
import {
	asKept,
	doneAgain,
	type PathEdit,
	type PointsEdit,
	pathChangeOf,
	pathOnPage,
	squared,
} from './paths';
import { textBoxOf } from './places';
import { primitive, primitivesThrough } from './primitive';
import { type CellPlace, cellAt, isShown, transformOfCells, wholeCell } from './tables/places';

const UNIT_SQUARE = new Range2D(0, 0, 1, 1);

interface Drawing {
	/** As clients get it while nobody writes in it. */
	entry: VectorEntry;
	/** Without its text, and the text by itself. */
	apart?: { shape: readonly Primitive[]; text: readonly Primitive[] };
	/** All that it paints, with its shadow and its glow. */
	box?: Range2D;
}

interface Change {
	readonly edit: Edit;
	readonly fields: Partial<ObjectFields>;
	/** What showed of the picture that was placed. */
	readonly picture?: PictureFields;
	readonly points?: PointsEdit;
	readonly chart?: ChartChange;
	/** Who holds a newer one of the page has seen it. */
	readonly version: number;
}

/** What is made with its place at the time, or of what was there, stays by itself. */
function joined(before: Change, change: Change): Change | undefined {
	if ([before, change].some(({ points, chart, fields }) => points || chart || fields.primitives))
		return undefined;
	const picture = change.fields.transform ? change.picture : before.picture;
	return { ...change, fields: { ...before.fields, ...change.fields }, picture };
}

export class PageObject {
	readonly removed: Edit[] = [];
	private changes: Change[] = [];
	/** Shapes without one get theirs once somebody writes in them. */
	text?: TextModel;
	/** Of the document, at the last change of this object. */
	version = 0;
	/** The ids of the views that write in it. */
	writers: readonly number[] = [];
	/** Of a chart that somebody has open in its place: gives what stands for a number its id. */
	idOfPart?: (number: string) => number;
	/** Along which it moves in a show. */
	findPaths: () => readonly MotionPath[] = () => [];
	/** Finds what a connector holds on to, also objects that were removed. */
	findTied?: FindTied;
	/** Of a cell, which shows where its table has it, and only there. */
	table?: PageObject;
	/** Hears of each new cell of a table. */
	onCell: (cell: PageObject) => void = () => {};
	/** All cells that the table has ever had: somebody may undo that one is gone. */
	private readonly madeCells = new Map<TextFields, PageObject>();
	/** What its page makes of it, such as the place of a cell that it goes along with. */
	onPage: (fields: ObjectFields) => Partial<ObjectFields> = () => ({});
	/** All that is in it. */
	members: () => readonly PageObject[] = () => [];
	/** What follows from the edits that count now. */
	private known?: {
		/** As the edits have left them. */
		kept: ObjectFields;
		fields: ObjectFields;
		cells?: readonly (readonly PageObject[])[];
		layout?: SlideLayout;
		drawing?: Drawing;
	};

	constructor(
		readonly id: number,
		private readonly stored: ObjectFields,
		private readonly inserted: Edit,
		/** Of the slide's own text; other objects bring theirs. */
		paragraphs: readonly Paragraph[] | undefined = stored.text &&
			readStored(stored.text.paragraphs.map((line) => `${line}\n`).join('')),
	) {
		if (paragraphs) this.text = new TextModel(paragraphs);
	}

	get isGone(): boolean {
		return this.goneBy !== undefined;
	}

	/** The edit for which it isn't there. */
	get goneBy(): Edit | undefined {
		if (this.table) return this.table.goneBy ?? this.table.whoRemoved(this);
		return this.inserted.undone ? this.inserted : this.removed.find((edit) => !edit.undone);
	}

	/** Of a table, row by row: objects that are nothing but a text. */
	get cells(): readonly (readonly PageObject[])[] {
		const { now, madeCells } = this;
		if (now.cells) return now.cells;
		const made: PageObject[] = [];
		const cellWith = (text: TextFields): PageObject => {
			const known = madeCells.get(text);
			if (known) return known;
			const cell = new PageObject(this.id, { kind: 'text', parent: this.id, text }, {});
			cell.table = this;
			madeCells.set(text, cell);
			made.push(cell);
			return cell;
		};
		now.cells = (now.fields.table?.cells ?? []).map((row) => row.map(cellWith));
		for (const cell of made) this.onCell(cell);
		return now.cells;
	}

	/** Also those that were removed. */
	get allCells(): readonly PageObject[] {
		return this.fields.table && this.cells ? [...this.madeCells.values()] : [];
	}

	/** Whose text is written in at a place: the cell's, in a table. */
	textAt(x: number, y: number): PageObject {
		const { row, column } = cellAt(this.fields, x, y);
		return this.cells[row]?.[column] ?? this;
	}

	/** None where it is gone, or others have taken it in. */
	placeOfCell(cell: PageObject): CellPlace | undefined {
		const row = this.cells.findIndex((cells) => cells.includes(cell));
		const place = { row, column: this.cells[row]?.indexOf(cell) };
		return row >= 0 && isShown(this.fields.table!, place) ? place : undefined;
	}

	get shownCells(): readonly PageObject[] {
		const { table } = this.fields;
		return this.cells.flatMap((cells, row) => cells.filter((_, column) => isShown(table!, { row, column })));
	}

	private whoRemoved(cell: PageObject): Edit | undefined {
		if (this.placeOfCell(cell)) return undefined;
		return this.changes.findLast(({ edit, fields }) => !edit.undone && fields.table)?.edit ?? this.inserted;
	}

	/** Whether people can write in it: it draws its text itself. */
	get takesText(): boolean {
		const { kind, primitives } = this.fields;
		return this.text !== undefined || kind === 'table' || (kind === 'shape' && !primitives);
	}

	/** Of its text. */
	private get textFields(): Omit<TextFields, 'paragraphs'> {
		const { fields, text, stored } = this;
		return fields.text ?? (text && stored.kind === 'shape' ? shapeText : {});
	}

	get fields(): ObjectFields {
		return this.now.fields;
	}

	/** It stands upright, wherever the object is turned to. */
	get layout(): SlideLayout | undefined {
		const { now, text } = this;
		if (!now.layout && text) {
			const { transform } = now.fields;
			const { insets, anchor } = this.textFields;
			now.layout = new SlideLayout(text.paragraphs, textBoxOf(transform, insets), anchor);
		}
		return now.layout;
	}

	/** Worked out when somebody looks. */
	get drawing(): Drawing {
		const { now } = this;
		if (now.drawing) return now.drawing;
		const { id, fields } = this;
		try {
			now.drawing = this.draw();
		} catch (error) {
			// It stands in a file like that. The rest of the page shows.
			log(`Object ${id} can't be drawn: ${(error as Error).message}`);
			now.drawing = { entry: { id, objectKind: ObjectKind[fields.kind], parent: fields.parent } };
		}
		return now.drawing;
	}

	/** All that it paints. Charts of cells are drawn only for who sees them: a hundred thousand formulas may be behind one. */
	get box(): Range2D | undefined {
		const { fields, now, text } = this;
		return fields.chart && !text && !now.drawing ? rangeOfChart(fields) : this.drawing.box;
	}

	/** What it covers without its line and its shadow. */
	get frame(): Range2D | undefined {
		const { entry, box } = this.drawing;
		const matrix = Matrix2D.fromArray(entry.transform);
		return matrix ? UNIT_SQUARE.transform(matrix) : box;
	}

	/** As clients get it: a text that is written in stands above its object, once for each who writes. */
	get entries(): readonly VectorEntry[] {
		if (this.fields.table) return this.entriesOfTable;
		if (this.idOfPart) return entriesOfOpenChart(this.drawing.entry, this.fields, this.idOfPart);
		const { id: parent, writers } = this;
		const { entry, apart } = this.drawing;
		if (!writers.length || !apart) return [entry];
		const { x, y, width, height } = entry;
		const texts = writers.map(
			(viewId): VectorEntry => ({
				id: -2 - viewId,
				kind: 'texteditoverlay',
				parent,
				viewId,
				x,
				y,
				width,
				height,
				primitives: apart.text,
			}),
		);
		return [{ ...entry, primitives: apart.shape }, ...texts];
	}

	/** The texts that somebody writes in stand above it, too. */
	private get entriesOfTable(): readonly VectorEntry[] {
		const { entry, apart } = this.drawing;
		const cells = this.shownCells;
		const written = cells.flatMap((cell) => cell.entries.slice(1));
		if (!written.length || !apart) return [entry];
		const others = cells.filter(({ writers }) => !writers.length);
		const primitives = [...apart.shape, ...others.flatMap((cell) => cell.drawing.entry.primitives ?? [])];
		return [{ ...entry, primitives }, ...written];
	}

	/** Nothing of it is painted beside the letters where they stand. */
	get isTextAlone(): boolean {
		const { shadow, glow, softEdge, reflection, transform } = this.fields;
		return !(shadow || glow || softEdge || reflection || transform?.[1] || transform?.[2]);
	}

	isConcernedBy(edit: Edit): boolean {
		return (
			this.inserted === edit ||
			this.removed.includes(edit) ||
			this.changes.some((change) => change.edit === edit)
		);
	}

	/** Some edits have become final. */
	forgetFinal(): void {
		this.changes = joinFinal(this.changes, joined);
		this.text?.forgetFinal();
	}

	/** Other edits count now. */
	forget(): void {
		this.known = undefined;
		for (const cell of this.madeCells.values()) cell.forget();
	}

	/** The text is another one, and its layout has followed. */
	redraw(): void {
		if (this.known) this.known.drawing = undefined;
		this.table?.redraw();
	}

	/** The slide's own text stands elsewhere in the file. */
	toStored(isOwnText: boolean): StoredObject {
		const { id, fields, text } = this;
		const lines = text && !isOwnText && writeStored(text.paragraphs).replace(/\n$/, '').split('\n');
		// Without its text, a copy of an empty one would be taken for the slide's own.
		const isWritten = fields.text || fields.kind === 'text' || String(lines) !== String(shapeText.paragraphs);
		return {
			id,
			...fields,
			...(fields.primitives && { primitives: this.givenPrimitives }),
			...(fields.kind === 'connector' && this.ends),
			...(lines && isWritten && { text: { ...this.textFields, paragraphs: lines } }),
			...(fields.chart && { chart: chartIn(fields.chart) }),
			...(fields.table && { table: { ...fields.table, cells: this.storedCells } }),
		};
	}

	private get storedCells(): TextFields[][] {
		return this.cells.map((row) => row.map((cell) => cell.toStored(false).text ?? { paragraphs: [''] }));
	}

	/** Whoever copies a connector without its objects finds its ends in their places. */
	private get ends(): Partial<ObjectFields> | undefined {
		const { routing, tiedToAtStart, tiedToAtEnd } = this.drawing.entry;
		return routing && { routing, tiedToAtStart, tiedToAtEnd };
	}

	private get now() {
		if (this.known) return this.known;
		const own = this.keptAfter();
		const kept = { ...own, ...this.onPage(own) };
		this.known = { kept, fields: { ...squared(kept), ...this.givenByTable } };
		if (this.known.fields.table) {
			this.known.fields = grownToTexts(this.known.fields, this.cells);
			for (const cell of this.madeCells.values()) cell.forget();
		} else if (this.text) this.known.fields = boxGrownToText(this.known.fields, this.text);
		else if (this.known.fields.picture) {
			const placed = this.changes.findLast(({ edit, fields }) => !edit.undone && fields.transform);
			this.known.fields = placedWithItsCrop(this.known.fields, placed ? placed.picture : this.stored.picture);
		} else if (this.known.fields.scene3D && this.changes.length) {
			const entries = this.members().map(({ drawing }) => drawing.entry);
			this.known.fields = fittedToContent(this.id, this.known.fields, entries);
		}
		return this.known;
	}

	private keptAfter(changes = this.changes): ObjectFields {
		const kept = { ...this.stored };
		for (const { edit, fields, points, chart } of changes) {
			if (edit.undone) continue;
			const path = points && kept.path && doneAgain(points, kept.path);
			Object.assign(kept, fields, path && { path });
			if (chart && kept.chart) Object.assign(kept, { chart: chart(withIds(kept.chart)) });
		}
		return kept;
	}

	/** `fields` are made from what everybody sees. */
	change(edit: Edit, fields: Partial<ObjectFields>, version: number, points?: PointsEdit): void {
		const { kept, fields: seen } = this.now;
		const picture = fields.transform && (fields.picture ?? seen.picture);
		const own = points ? fields : asKept(fields, kept, seen);
		this.changes.push({ edit, fields: own, picture, points, version });
	}

	changeChart(edit: Edit, chart: ChartChange, version: number): void {
		this.changes.push({ edit, fields: {}, chart, version });
	}

	/** Nothing where it has no such path, or would have none any more. */
	pathChange(to: PathEdit, by: unknown): { fields: Partial<ObjectFields>; points?: PointsEdit } | undefined {
		// Whoever asks has seen all that they did themselves, and of others what had come to them.
		const { version: known = Number.POSITIVE_INFINITY } = 'changes' in to ? to : {};
		const seen = this.changes.filter(({ version, points }) => version < known || points?.by === by);
		return pathChangeOf(this.now.kept, this.keptAfter(seen), to, by);
	}

	private get givenByTable(): Partial<ObjectFields> | undefined {
		const { table } = this;
		const place = table?.placeOfCell(this);
		return place && { transform: transformOfCells(table!.fields, wholeCell(table!.fields.table!, place)) };
	}

	private get counting(): Partial<ObjectFields>[] {
		return this.changes.filter(({ edit }) => !edit.undone).map(({ fields }) => fields);
	}

	/** They were made for the place that came with them, and have gone along since. */
	private get givenPrimitives(): readonly Primitive[] | undefined {
		const { primitives, transform } = this.fields;
		const source = this.counting.findLast((fields) => fields.primitives && fields.transform) ?? this.stored;
		if (!primitives || source.transform === transform) return primitives;
		const back = Matrix2D.fromArray(source.transform)?.invert();
		const there = Matrix2D.fromArray(transform);
		if (!back || !there) return primitives;
		return primitivesThrough(primitives, back.then(there));
	}

	private get isEmpty(): boolean {
		return !this.text?.paragraphs.some((paragraph) => paragraph.text);
	}

	private draw(): Drawing {
		const { id, fields, layout } = this;
		const { kind, parent, name, shape: shapeType, transform, placeholder, isDiagram, gluePoints } = fields;
		const emptyPlaceholder = placeholder && !this.text?.paragraphs.some((paragraph) => paragraph.text);
		const cells = this.shownCells.flatMap((cell) => cell.drawing.entry.primitives ?? []);
		const space = spaceOf(fields);
		const inSpace = kind === 'scene' ? this.members().map(({ drawing }) => drawing.entry) : [];
		const entries = [{ id, objectKind: ObjectKind[kind], ...space }, ...inSpace];
		const drawn = drawObject(fields, layout, this.findTied, entries);
		const { shape = [], range, more } = drawn ?? {};
		const text = withRoomToGrow(fields, drawn?.text ?? []);
		const given = this.givenPrimitives;
		const paths = this.findPaths();
		const entry: VectorEntry = {
			id,
			objectKind: ObjectKind[kind],
			parent,
			name,
			shapeType,
			...(range && { x: range.minX, y: range.minY, width: range.width, height: range.height }),
			transform,
			placeholder,
			...(emptyPlaceholder && { emptyPlaceholder }),
			isDiagram,
			gluePoints,
			...(paths.length && { motionPaths: paths }),
			...handlesOfObject(fields),
			...graphicOf(fields),
			properties: plainColorsOf(fields),
			path: pathOnPage(fields),
			...more,
			...(placeholder && range && this.isEmpty && { aids: [outlineFor(range)] }),
			primitives: given ? withChecksums(given) : [...shape, ...text, ...cells],
			...space,
		};
		return { entry, apart: given ? undefined : { shape, text }, box: range };
	}
}

/** From which effects of a show turn them into others. */
function plainColorsOf({ fill, line }: ObjectFields): VectorEntry['properties'] {
	const colors = { fillColor: fill?.color, lineColor: line?.color };
	return colors.fillColor || colors.lineColor ? colors : undefined;
}

function outlineFor({ minX, minY, maxX, maxY }: Range2D): Primitive {
	const bounds = [minX, minY, maxX, maxY];
	return primitive<ColoredRectangle>({ type: 'lineRectangle', bounds, color: '#8C8C8C' });
}

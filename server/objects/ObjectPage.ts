/** The objects of a page, and what people do with them. */

import { Matrix2D } from '../../src/geometry/Matrix2D';
import type { Range2D } from '../../src/geometry/Range2D';
import type { VectorEntry } from '../../src/protocol/vectors/pages';
import type { MatrixValues } from '../../src/protocol/vectors/primitives';
import type { Area } from '../layout/changedArea';
import { EffectList, follow } from '../slides/effects/EffectList';
import type { StoredEffect } from '../slides/effects/StoredEffect';
import { readStored } from '../text/files/stored';
import { type Paragraph, type Position, TextModel } from '../text/TextModel';
import type { Edit } from '../undo/edits';
import type { Counters } from './Counters';
import type { ChartChange } from './charts/changes';
import { shapeText } from './creating/newObjects';
import type { ObjectFields, StoredObject } from './fields';
import { PageObject } from './PageObject';
import type { PointsEdit } from './paths';
import { isOwnText, underFreeIds, underIds, underNewIds } from './stored';
import { broughtOnto } from './storedPlaces';

export class ObjectPage {
	/** Those that were removed too: somebody may undo it. */
	private readonly all: PageObject[];
	/** The slide's own text. Sheets have none. */
	readonly ownText?: PageObject;
	/** Something looks different, with all that shadows and glows cover. */
	onChange: (area?: Area) => void = () => {};
	/** Clients get an object anew, though nothing was edited. */
	onRepeat: () => void = () => {};
	/** Of the document, at this page's last change. */
	version: number;
	/** Those that are there. */
	private order?: {
		readonly objects: readonly PageObject[];
		readonly byId: ReadonlyMap<number, PageObject>;
		/** Which object of them each is. */
		readonly places: ReadonlyMap<PageObject, number>;
		/** What is in each, by its id. */
		readonly members: ReadonlyMap<number | undefined, readonly PageObject[]>;
	};
	private knownAll?: {
		readonly among: number;
		readonly byId: ReadonlyMap<number | undefined, PageObject>;
		readonly scenes: readonly PageObject[];
	};
	/** What the objects do in a show. */
	readonly effects: EffectList;

	/** `paragraphs` are those of the slide's own text; without them, it has none. */
	constructor(
		stored: readonly StoredObject[],
		paragraphs: readonly Paragraph[] | undefined,
		private readonly counters: Counters,
		inserted: Edit,
		effects: readonly StoredEffect[] = [],
		/** Where the slide's own text stands unless people have moved it: then the file needn't say so. */
		private readonly placeOfText?: () => MatrixValues,
	) {
		const own = stored.find(isOwnText);
		const objects = underFreeIds(own || !paragraphs ? stored : [{ kind: 'text' }, ...stored], counters);
		this.version = counters.nextVersion();
		this.all = objects.map(({ id, ...fields }, z) => {
			const object = isOwnText(fields)
				? new PageObject(
						id,
						{ z, transform: placeOfText?.(), placeholder: true, ...fields },
						inserted,
						paragraphs,
					)
				: new PageObject(id, { z, ...fields }, inserted);
			return this.follow(object);
		});
		if (paragraphs) this.ownText = this.all[Math.max(0, stored.findIndex(isOwnText))];
		// Copied objects have other ids than the file says.
		const ids = new Map(stored.map(({ id }, i) => [id, objects[own || !paragraphs ? i : i + 1].id]));
		this.effects = new EffectList(
			inserted,
			follow(effects, ids, this.ownText?.id),
			(id) => this.present.byId.has(id),
			(changed) => this.settle(this.find(changed)),
		);
	}

	/** Of slides. */
	get text(): PageObject {
		return this.ownText!;
	}

	/** From back to front, each before what is in it. */
	get objects(): readonly PageObject[] {
		return this.present.objects;
	}

	/** What is in each of them, by its id. It stays as it is when the page changes. */
	get members(): ReadonlyMap<number | undefined, readonly PageObject[]> {
		return this.present.members;
	}

	/** Somebody may undo that. */
	get removed(): PageObject[] {
		return this.all.filter(({ isGone }) => isGone);
	}

	private get present() {
		if (this.order) return this.order;
		const present = this.all.filter(({ isGone }) => !isGone);
		const ids = new Set(present.map(({ id }) => id));
		const held = new Map<number | undefined, PageObject[]>();
		for (const object of present) {
			const { parent } = object.fields;
			// Whose holder isn't there stands on the page itself.
			const holder = ids.has(parent!) ? parent : undefined;
			const others = held.get(holder);
			if (others) others.push(object);
			else held.set(holder, [object]);
		}
		const within = (holder?: number): PageObject[] =>
			(held.get(holder) ?? [])
				.sort((a, b) => (a.fields.z ?? 0) - (b.fields.z ?? 0))
				.flatMap((object) => [object, ...within(object.id)]);
		const objects = within();
		this.order = {
			objects,
			byId: new Map(objects.map((object) => [object.id, object])),
			places: new Map(objects.map((object, place) => [object, place])),
			members: held,
		};
		return this.order;
	}

	/** As clients get them. What groups cover follows from what is in them, and changes with it. */
	entries(toSend = false): { version: number; entry: VectorEntry }[] {
		return this.objects.flatMap((object) => {
			const { version, drawing, fields } = object;
			if (fields.kind !== 'group') {
				return (toSend ? object.entries : [drawing.entry]).map((entry) => ({ version, entry }));
			}
			const box = this.boxOf([object]);
			const place = box && {
				x: box.minX,
				y: box.minY,
				width: box.width,
				height: box.height,
				transform: Matrix2D.fromRange(box).toArray(),
			};
			return [{ version, entry: { ...drawing.entry, ...place } }];
		});
	}

	/** Those with these ids that are there, in their order. */
	find(ids: readonly number[]): PageObject[] {
		const { byId } = this.present;
		return [...new Set(ids)].flatMap((id) => byId.get(id) ?? []);
	}

	/** These objects with all that is in them, from back to front. */
	withMembers(objects: readonly PageObject[]): PageObject[] {
		const { byId, places, members } = this.present;
		const found = new Set<PageObject>();
		const add = (object: PageObject) => {
			if (found.has(object)) return;
			found.add(object);
			for (const member of members.get(object.id) ?? []) add(member);
		};
		for (const { id } of objects) if (byId.has(id)) add(byId.get(id)!);
		return [...found].sort((one, other) => places.get(one)! - places.get(other)!);
	}

	/** What they and all in them cover, without lines and shadows. Of what lies in a scene, that is the scene. */
	boxOf(objects: readonly PageObject[]): Range2D | undefined {
		const boxes = this.withMembers(this.withScenes(objects)).flatMap((object) => object.frame ?? []);
		return boxes.length ? boxes.reduce((whole, box) => whole.union(box)) : undefined;
	}

	/** In front of all others. */
	private get nextZ(): number {
		return Math.max(-1, ...this.objects.map((object) => object.fields.z ?? 0)) + 1;
	}

	/** In front of all others. An `id` must have been reserved. */
	insert(edit: Edit, fields: ObjectFields, id?: number): PageObject {
		const z = this.nextZ;
		const object = this.follow(new PageObject(id ?? this.counters.take(), { z, ...fields }, edit));
		this.all.push(object);
		this.settle([object]);
		return object;
	}

	/** As they are stored, with all that is in them. What was a placeholder is an object like any other. */
	copy(objects: readonly PageObject[]): StoredObject[] {
		const copied = this.withMembers(objects);
		const own = this.effects.present.filter((effect) => copied.some(({ id }) => id === effect.object));
		const effects = own.length ? own.map(({ fields }) => fields) : undefined;
		return copied.map((object, i) => ({
			...object.toStored(false),
			placeholder: undefined,
			...(i === 0 && { effects }),
		}));
	}

	/** Copies from another page, as they would lie on this one. */
	placedHere(
		stored: readonly StoredObject[],
		size: NonNullable<StoredObject['pageSize']>,
	): readonly StoredObject[] {
		return broughtOnto(size, stored);
	}

	/** In front of all others, under ids of their own. Gives those that are in no other. */
	insertCopies(edit: Edit, stored: readonly StoredObject[], nameCopies = underNewIds): PageObject[] {
		const front = this.nextZ;
		const copies = nameCopies(stored, this.counters).map(({ id, effects: _, pageSize, ...fields }, i) => {
			const z = fields.parent === undefined ? front + i : (fields.z ?? i);
			return this.follow(new PageObject(id, { ...fields, z }, edit));
		});
		this.all.push(...copies);
		this.settle(copies);
		const ids = new Map(stored.map(({ id }, i) => [id, copies[i].id]));
		this.effects.add(edit, follow(stored[0]?.effects ?? [], ids));
		return copies.filter(({ fields }) => fields.parent === undefined);
	}

	/**
	 * Puts those of another page in the place of all that are there. The page's own text takes the look of the one there;
	 * what it says is the caller's matter.
	 */
	replaceAll(edit: Edit, stored: readonly StoredObject[] = [], effects: readonly StoredEffect[] = []): void {
		const { text: ownText, objects: old } = this;
		const all = stored.some(isOwnText) ? stored : [{ kind: 'text' } as const, ...stored];
		const own = all.findIndex(isOwnText);
		const ids = all.map((_, i) => (i === own ? ownText.id : this.counters.take()));
		const copies = underIds(all, ids).map(({ id, ...fields }, z) => ({ id, fields: { z, ...fields } }));
		const nothing = Object.fromEntries(Object.keys(ownText.fields).map((name) => [name, undefined]));
		const look = { ...nothing, transform: this.placeOfText?.(), placeholder: true, ...copies[own].fields };
		this.effects.remove(edit, this.effects.of(ownText.id));
		// First, as it may stand in a group that goes.
		this.change(edit, ownText, look);
		this.remove(edit, ...old.filter((object) => object !== ownText));
		const added = copies
			.filter((_, i) => i !== own)
			.map(({ id, fields }) => this.follow(new PageObject(id, fields, edit)));
		this.all.push(...added);
		this.settle([ownText, ...added]);
		const newIds = new Map(all.map(({ id }: StoredObject, i) => [id, ids[i]]));
		this.effects.add(edit, follow(effects, newIds, ownText.id));
	}

	effectsToStore(): StoredEffect[] | undefined {
		const effects = this.effects.present.map(({ fields }) => fields);
		return effects.length ? effects : undefined;
	}

	change(edit: Edit, object: PageObject, fields: Partial<ObjectFields>): void {
		this.changeAll(edit, new Map([[object, fields]]));
	}

	/** Tells of many changes at once. */
	changeAll(edit: Edit, changes: ReadonlyMap<PageObject, Partial<ObjectFields>>, points?: PointsEdit): void {
		if (!changes.size) return;
		const objects = this.withConnectors([...changes.keys()]);
		const before = this.areaOf(objects);
		const version = this.counters.nextVersion();
		for (const [object, fields] of changes) object.change(edit, fields, version, points);
		this.settle(objects, before);
	}

	/** Who asked for a change that left everything as it was hears of the object, too. */
	repeat(object: PageObject): void {
		this.version = this.counters.nextVersion();
		(object.table ?? object).version = this.version;
		this.onRepeat();
	}

	changeChart(edit: Edit, chart: PageObject, change: ChartChange): void {
		chart.changeChart(edit, change, this.counters.nextVersion());
		this.settle([chart]);
	}

	/** What stands for its numbers are objects for clients as long as somebody has it open. */
	setOpen(chart: PageObject, isOpen: boolean): void {
		if (isOpen === (chart.idOfPart !== undefined)) return;
		const ids = new Map<string, number>();
		const idOfPart = (number: string) => {
			const id = ids.get(number) ?? this.counters.take();
			ids.set(number, id);
			return id;
		};
		chart.idOfPart = isOpen ? idOfPart : undefined;
		this.repeat(chart);
	}

	/** Those who write in an object, by the ids of their views. */
	setWriters(object: PageObject, writers: readonly number[]): void {
		if (writers.join() === object.writers.join()) return;
		object.writers = writers;
		this.repeat(object);
	}

	/** Somebody is about to write in it. */
	openText(object: PageObject): void {
		if (object.text) return;
		object.text = new TextModel(readStored(shapeText.paragraphs.join('\n')));
		object.forget();
		this.follow(object);
	}

	/** Where texts of the page are others now, with their objects. */
	setTextsUndone(edit: Edit, undone: boolean): { object: PageObject; position: Position }[] {
		return this.withCells.flatMap((object) => {
			const position = object.text?.setUndone(edit, undone);
			return position && !object.isGone ? [{ object, position }] : [];
		});
	}

	forgetFinal(): void {
		for (const object of this.withCells) object.forgetFinal();
	}

	get wordsOfEdits(): [Edit, string][] {
		return this.withCells.flatMap(({ text }) => [...(text?.wordsOfEdits ?? [])]);
	}

	/** The cells of tables have texts too. */
	private get withCells(): readonly PageObject[] {
		return this.all.flatMap((object) => [object, ...object.allCells]);
	}

	/** What is in groups goes with them. */
	remove(edit: Edit, ...objects: PageObject[]): void {
		const removed = this.withMembers(objects);
		const concerned = this.withConnectors(removed);
		const before = this.areaOf(concerned);
		for (const each of removed) each.removed.push(edit);
		this.settle(concerned, before);
	}

	/**
	 * To be called before an edit is undone or done again, as its objects then lie elsewhere. What it gives is called
	 * afterwards, and says whether there were any.
	 */
	beginUndo(edit: Edit): () => boolean {
		const moved = this.effects.concernedBy(edit);
		const changed = this.all.filter((object) => object.isConcernedBy(edit) || moved.has(object.id));
		if (!changed.length) return () => false;
		const concerned = this.withConnectors(changed);
		const before = this.areaOf(concerned);
		return () => {
			this.effects.settle();
			this.settle(concerned, before);
			return true;
		};
	}

	toStored(): StoredObject[] | undefined {
		const present = this.all.filter(({ isGone }) => !isGone);
		const stored = present.map((object, i): StoredObject => {
			const isOwn = object === this.ownText;
			const fields = object.toStored(isOwn);
			const isUsual = isOwn && String(fields.transform) === String(this.placeOfText?.());
			return withoutUndefined({
				...fields,
				...(fields.z === i && { z: undefined }),
				...(isUsual && { transform: undefined }),
				...(isOwn && { placeholder: undefined }),
			});
		});
		const isPlain =
			stored.length === 1 &&
			!this.effectsToStore() &&
			!stored.some(({ id, kind, ...rest }) => Object.keys(rest).length);
		return isPlain ? undefined : stored;
	}

	/** These objects, and the connectors that follow them. */
	private withConnectors(objects: readonly PageObject[]): readonly PageObject[] {
		const ids = new Set<number | undefined>(objects.map(({ id }) => id));
		const connectors = this.all.filter(({ id, fields: { kind, tiedToAtStart, tiedToAtEnd } }) => {
			const isTied = ids.has(tiedToAtStart) || ids.has(tiedToAtEnd);
			return kind === 'connector' && isTied && !ids.has(id);
		});
		return [...objects, ...connectors];
	}

	protected follow(object: PageObject): PageObject {
		object.version = this.version;
		object.onCell = (cell) => this.follow(cell);
		object.findPaths = () =>
			this.effects.of(object.id).flatMap(({ fields: { path } }) => (path ? { path } : []));
		object.findTied = (id) => this.everMade.byId.get(id);
		object.members = () => this.withMembers([object]).filter((other) => other !== object);
		// Laid out from the beginning, and anew whenever it settles: a change of the text then only moves some lines.
		const { text, layout } = object;
		if (text && layout)
			text.onChange = (change) => {
				const { grows } = object.fields.text ?? {};
				const growing = object.table ?? (grows && object);
				const concerned = growing ? this.withConnectors([growing]) : [object];
				const before = object.isTextAlone && !growing ? undefined : this.areaOf(concerned);
				const height = object.layout!.textHeight;
				const area = object.layout!.update(change);
				if (growing && (grows === 'both' || object.layout!.textHeight !== height)) {
					this.settle(concerned, before);
					return;
				}
				object.redraw();
				this.note([object], area && before ? before.union(this.areaOf([object])!) : area);
			};
		return object;
	}

	/** Works out anew what these objects are, after their edits have changed. */
	protected settle(changed: readonly PageObject[], before?: Range2D): void {
		const objects = this.withScenes(changed);
		for (const object of objects) object.forget();
		this.order = undefined;
		const after = this.areaOf(objects);
		this.note(objects, before && after ? before.union(after) : (after ?? before));
	}

	/** Those that were removed too. None ever goes from all that there are, nor becomes a scene later. */
	private get everMade() {
		const { all } = this;
		if (this.knownAll?.among !== all.length) {
			const byId = new Map(all.map((object) => [object.id, object]));
			const scenes = all.filter(({ fields }) => fields.kind === 'scene');
			this.knownAll = { among: all.length, byId, scenes };
		}
		return this.knownAll;
	}

	/** A scene is one picture of all that is in it. */
	private withScenes(objects: readonly PageObject[]): readonly PageObject[] {
		if (!objects.some(({ fields: { parent } }) => parent !== undefined)) return objects;
		const around = this.everMade.scenes.filter(({ id }) => objects.some((object) => this.liesIn(object, id)));
		return [...new Set([...objects, ...around])];
	}

	/** Also what was removed does. In a damaged file, parents may go round in a circle. */
	private liesIn({ fields: { parent } }: PageObject, id: number): boolean {
		const passed = new Set<number>();
		let holder = parent;
		while (holder !== undefined && holder !== id && !passed.has(holder)) {
			passed.add(holder);
			holder = this.everMade.byId.get(holder)?.fields.parent;
		}
		return holder === id;
	}

	private note(objects: readonly PageObject[], area: Range2D | Area | undefined): void {
		this.version = this.counters.nextVersion();
		for (const object of objects) {
			// Groups are as large as what is in them.
			for (let each: PageObject | undefined = object; each && each.version < this.version; ) {
				each.version = this.version;
				const { parent }: ObjectFields = each.fields;
				each = parent === undefined ? undefined : this.everMade.byId.get(parent);
			}
		}
		this.onChange(area && 'minX' in area ? toArea(area) : area);
	}

	protected areaOf(objects: readonly PageObject[]): Range2D | undefined {
		const boxes = this.withScenes(objects).flatMap(({ isGone, box }) => (box && !isGone ? [box] : []));
		return boxes.length ? boxes.reduce((whole, box) => whole.union(box)) : undefined;
	}
}

/** A copy has what is usual in the place of a field that is missing, but not of one that is there as undefined. */
const withoutUndefined = <Fields extends object>(fields: Fields): Fields =>
	Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as Fields;

function toArea({ minX, minY, maxX, maxY }: Range2D): Area {
	return { left: Math.floor(minX), top: Math.floor(minY), right: Math.ceil(maxX), bottom: Math.ceil(maxY) };
}

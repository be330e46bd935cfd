/**
 * The columns or the rows of a sheet. Each has an id, by which its cells are stored: others may be put in or taken out
 * before it. Those that were taken out keep their place among the others, so that they can come back to it.
 */

import type { DimensionReport } from '../../../src/geometry/sheet/SheetDimension';
import { type Edit, splitFinal } from '../../undo/edits';

/** Elements in a row, by the ids of the first and the last. Without one, they reach to that end of the sheet. */
export interface Span {
	first?: number;
	last?: number;
}

/** By indexes, the first and the last of each stretch. What isn't there is plain. */
export interface StoredAxis {
	sizes?: readonly (readonly [first: number, last: number, size: number])[];
	hidden?: readonly (readonly [first: number, last: number])[];
	groups?: readonly (readonly [first: number, last: number, isFolded: boolean])[];
}

export interface ElementLook {
	/** In print twips. */
	size: number;
	/** Somebody has chosen the size, or a file has it. */
	isChosen: boolean;
	isHidden: boolean;
}

/** By the ids of elements. Many may share one. */
export type ElementLooks = ReadonlyMap<number, Partial<ElementLook>>;

/** Elements that can be folded. */
export interface Group extends Span {
	isFolded: boolean;
}

/** A group where it lies now. Those that others hold have a deeper level. */
interface PlacedGroup {
	group: Group;
	start: number;
	end: number;
	level: number;
	/** One that holds it is folded. */
	isInFolded: boolean;
}

/** Where elements are, in some order. */
export interface Places {
	spanOf(start: number, end: number): Span;
	findSpan(span: Span): { start: number; end: number } | undefined;
}

/** In the place of the last element: there may always be more. */
export const END = Number.MAX_SAFE_INTEGER - 1;

/** The ids of elements in the order that they had once. */
export type Order = readonly number[];

export class Axis {
	/** In their order, as far as anything was ever done to one. Those behind them are plain and empty. */
	private ids: number[] = [];
	/** All ids in their order, also those of elements that were taken out. */
	private all: number[] = [];
	/** Those that aren't there, and how many edits want it so. */
	private readonly gone = new Map<number, number>();
	private nextId = 0;
	/** How many stand before each id; made anew after the order has changed. */
	private places?: number[];
	/** None was ever put in or taken out: ids are indexes. */
	isInOrder = true;
	/** Of those that aren't plain, in print twips. */
	private readonly sizes = new Map<number, number>();
	/** Those whose size somebody has chosen, or that a file has. */
	private readonly chosen = new Set<number>();
	private readonly hidden = new Set<number>();
	/** The looks that the file has, or that nobody can take back any more. Elements without one are plain. */
	private readonly finalLooks = new Map<number, Partial<ElementLook>>();
	/** What people have made of them since, in that order. An undo leaves what others have made of the rest. */
	private looks: { edit: Edit; looks: ElementLooks }[] = [];
	/** By a filter. Those may be hidden too, and stay so without it. */
	private filtered: ReadonlySet<number> = new Set();
	/** Also of elements that are gone. */
	groups: readonly Group[] = [];
	private known?: DimensionReport;

	constructor(
		readonly count: number,
		private readonly plainSize: number,
	) {}

	/** Nothing for one that is still plain and empty. */
	find(index: number): number | undefined {
		return this.ids[index];
	}

	idAt(index: number): number {
		while (this.ids.length <= index) {
			const id = this.nextId++;
			if (this.places) this.places[id] = this.ids.length;
			this.ids.push(id);
			this.all.push(id);
		}
		return this.ids[index];
	}

	/** Nothing when it has been taken out, or was moved beyond the end of the sheet. */
	indexOf(id: number): number | undefined {
		const index = this.countBefore(id);
		return this.gone.has(id) || index >= this.count ? undefined : index;
	}

	/** How many there are before one. Where it has been taken out, that is the index of what stands there now. */
	countBefore(id: number): number {
		if (this.isInOrder) return id;
		this.places ??= this.countPlaces();
		return this.places[id];
	}

	private countPlaces(): number[] {
		const places = new Array<number>(this.nextId);
		let before = 0;
		for (const id of this.all) places[id] = this.gone.has(id) ? before : before++;
		return places;
	}

	/** How many there are up to one, itself included. */
	countTo(id: number | undefined): number {
		if (id === undefined) return 0;
		return this.countBefore(id) + (this.gone.has(id) ? 0 : 1);
	}

	/** These elements, whatever is put in and taken out around them. What reaches to the end of the sheet stays so. */
	spanOf(start: number, end: number): Span {
		const isToEnd = end >= this.count - 1;
		return {
			first: isToEnd && start <= 0 ? undefined : this.idAt(start),
			last: isToEnd ? undefined : this.idAt(end),
		};
	}

	/** Where they are now, as far as they are there. */
	findSpan({ first, last }: Span): { start: number; end: number } | undefined {
		const start = first === undefined ? 0 : this.countBefore(first);
		const end = last === undefined ? this.count - 1 : Math.min(this.countTo(last), this.count) - 1;
		return start <= end ? { start, end } : undefined;
	}

	/** Whether these are where they have been from the start: their indexes are their ids. */
	areFirst(start: number, end: number): boolean {
		return (end >= this.count - 1 || this.idAt(end) === end) && this.idAt(start) === start;
	}

	/** Where elements are now for which that held once, with these indexes. */
	findFirst(start: number, end: number): { start: number; end: number } | undefined {
		const isToEnd = end >= this.count - 1;
		return this.findSpan({
			first: isToEnd && start <= 0 ? undefined : start,
			last: isToEnd ? undefined : end,
		});
	}

	/** Among all that there ever were: what was taken out may come back. Those that are there have other indexes than else. */
	get amongAll(): Places {
		const places = new Map(this.all.map((id, place) => [id, place]));
		return {
			findSpan: ({ first, last }) => ({
				start: first === undefined ? 0 : places.get(first)!,
				end: last === undefined ? END : places.get(last)!,
			}),
			spanOf: (start, end) => {
				while (this.all.length <= start) this.idAt(this.ids.length);
				return {
					first: end === END && start === 0 ? undefined : this.all[start],
					last: end === END ? undefined : this.all[end],
				};
			},
		};
	}

	/** The order of the elements: another object whenever some are put in or taken out. */
	get order(): Order {
		return this.ids;
	}

	/** Where an element is now that had an index in an earlier order; or what stands in its place. */
	indexSince(order: Order, index: number): number {
		if (order === this.ids) return index;
		// Those behind them have only been moved.
		const now =
			index < order.length
				? this.countBefore(order[index])
				: this.countTo(order.at(-1)) + index - order.length;
		return Math.min(now, this.count - 1);
	}

	/** Whether an element has been taken out that had an index in an earlier order. */
	isGoneSince(order: Order, index: number): boolean {
		return this.gone.has(order[index]);
	}

	/** Also of one that is hidden. */
	sizeOf(index: number): number {
		return this.sizes.get(this.find(index) ?? -1) ?? this.plainSize;
	}

	isHidden(index: number): boolean {
		return this.hidden.has(this.find(index) ?? -1);
	}

	get hasHidden(): boolean {
		return this.hidden.size > 0;
	}

	get hasFiltered(): boolean {
		return this.filtered.size > 0;
	}

	setFiltered(ids: ReadonlySet<number>): void {
		if (!ids.size && !this.filtered.size) return;
		this.filtered = ids;
		this.known = undefined;
	}

	isFiltered(index: number): boolean {
		return this.filtered.size > 0 && this.filtered.has(this.find(index) ?? -1);
	}

	/** The elements between two that no filter has taken out: whoever works on cells leaves the others alone. */
	unfiltered(first: number, last: number): number[] {
		const all = indexesBetween(first, last);
		return this.filtered.size ? all.filter((index) => !this.isFiltered(index)) : all;
	}

	/** How many there are from one to another, which doesn't count. */
	countUnfiltered(from: number, to: number): number {
		return to - from - this.filteredBetween(from, to - 1).length;
	}

	/** Those that are taken out, in their order. */
	filteredBetween(first: number, last: number): number[] {
		// Mostly only few cells are selected, however many rows there are.
		if (last - first < this.filtered.size) {
			return indexesBetween(first, last).filter((index) => this.isFiltered(index));
		}
		const indexes = Array.from(this.filtered, (id) => this.indexOf(id) ?? -1);
		return indexes.filter((index) => index >= first && index <= last).sort((a, b) => a - b);
	}

	/** As many of them, beginning with one. */
	unfilteredFrom(first: number, count: number): number[] {
		const found: number[] = [];
		for (let index = first; found.length < count; index++) if (!this.isFiltered(index)) found.push(index);
		return found;
	}

	isChosen(index: number): boolean {
		return this.chosen.has(this.find(index) ?? -1);
	}

	/** What an element is like from the start. */
	begin(index: number, look: Partial<ElementLook>): void {
		const id = this.idAt(index);
		this.setFinal(id, look);
		this.apply(id, look);
		this.known = undefined;
	}

	private setFinal(id: number, look: Partial<ElementLook>): void {
		const before = this.finalLooks.get(id);
		this.finalLooks.set(id, before ? { ...before, ...look } : look);
	}

	private apply(id: number, { size, isChosen, isHidden }: Partial<ElementLook>): void {
		if (size !== undefined) this.sizes.set(id, size);
		if (isChosen !== undefined) setIn(this.chosen, id, isChosen);
		if (isHidden !== undefined) setIn(this.hidden, id, isHidden);
	}

	/**
	 * Gives elements another look, once the change that it returns is made. Some may have been taken out, and come back
	 * like that.
	 */
	changeLooks(edit: Edit, looks: ElementLooks): { make(): void; takeBack(): void } {
		this.looks.push({ edit, looks });
		const settle = () => this.settle(looks);
		return { make: settle, takeBack: settle };
	}

	/** These look as the edits want it that count. */
	private settle(changed: ElementLooks): void {
		for (const id of changed.keys()) {
			this.sizes.delete(id);
			this.chosen.delete(id);
			this.hidden.delete(id);
			this.apply(id, this.finalLooks.get(id) ?? {});
		}
		for (const { edit, looks } of this.looks) {
			if (edit.undone) continue;
			for (const [id, look] of looks) if (changed.has(id)) this.apply(id, look);
		}
		this.known = undefined;
	}

	forgetFinal(): void {
		const [final, open] = splitFinal(this.looks);
		for (const { looks } of final) for (const [id, look] of looks) this.setFinal(id, look);
		this.looks = open;
	}

	setGroups(groups: readonly Group[]): void {
		this.groups = groups;
		this.known = undefined;
	}

	/** From the outside in, and in their order. */
	get placedGroups(): PlacedGroup[] {
		const places = this.groups.flatMap((group) => {
			const place = this.findSpan(group);
			return place ? { group, ...place } : [];
		});
		places.sort((a, b) => a.start - b.start || b.end - a.end);
		return places.map((place, at) => {
			const around = places.slice(0, at).filter(({ end }) => end >= place.end);
			return { ...place, level: around.length, isInFolded: around.some(({ group }) => group.isFolded) };
		});
	}

	/** Makes new elements that belong before an index. They are there once they aren't `gone` any more. */
	reserve(index: number, count: number): number[] {
		const at = this.all.indexOf(this.idAt(index));
		const ids = Array.from({ length: count }, () => this.nextId++);
		this.all = this.all.slice(0, at).concat(ids, this.all.slice(at));
		for (const id of ids) this.gone.set(id, 1);
		this.reorder();
		return ids;
	}

	/** The ids of elements in a row, and of those that were taken out between them. */
	allBetween(first: number, last: number): number[] {
		const [from, to] = [first, last].map((index) => this.all.indexOf(this.idAt(index)));
		return this.all.slice(from, to + 1);
	}

	/** Some ids in their order, also of elements that were taken out. */
	inOrder(ids: { has(id: number): boolean }): number[] {
		return this.all.filter((id) => ids.has(id));
	}

	/** Whether any that were taken out stand right before or behind some of these. */
	areBesideGone(ids: readonly number[]): boolean {
		const asked = new Set(ids);
		const { all, gone } = this;
		return all.some((id, at) => asked.has(id) && (gone.has(all[at - 1]) || gone.has(all[at + 1])));
	}

	/** Takes elements out, or puts them in again where they were. Those that were taken out twice need that twice, too. */
	setGone(ids: readonly number[], areGone: boolean): void {
		for (const id of ids) {
			const edits = (this.gone.get(id) ?? 0) + (areGone ? 1 : -1);
			if (edits > 0) this.gone.set(id, edits);
			else this.gone.delete(id);
		}
		this.ids = this.all.filter((id) => !this.gone.has(id)).slice(0, this.count);
		this.reorder();
	}

	/** Nothing when all is plain. */
	toStored(): StoredAxis | undefined {
		const sizes = this.stretches(this.sizes).filter(([, , size]) => size !== this.plainSize);
		const hidden = this.stretches(new Map(Array.from(this.hidden, (id) => [id, true])));
		const groups = this.placedGroups.map(({ start, end, group }) => [start, end, group.isFolded] as const);
		if (!sizes.length && !hidden.length && !groups.length) return undefined;
		return {
			...(sizes.length && { sizes }),
			...(hidden.length && { hidden: hidden.map(([first, last]) => [first, last] as const) }),
			...(groups.length && { groups }),
		};
	}

	/** Elements side by side with the same value, which the map has by their ids. */
	private stretches<Value>(values: ReadonlyMap<number, Value>): [first: number, last: number, Value][] {
		const placed = Array.from(values, ([id, value]) => [this.indexOf(id), value] as const)
			.filter((entry): entry is [number, Value] => entry[0] !== undefined)
			.sort(([a], [b]) => a - b);
		const stretches: [number, number, Value][] = [];
		for (const [index, value] of placed) {
			const before = stretches.at(-1);
			if (before?.[1] === index - 1 && before[2] === value) before[1] = index;
			else stretches.push([index, index, value]);
		}
		return stretches;
	}

	/** What a file has, as far as it makes sense. */
	read({ sizes = [], hidden = [], groups = [] }: StoredAxis): void {
		for (const [first, last, size] of this.withoutOverlaps(sizes)) {
			if (!(size > 0 && Number.isFinite(size))) continue;
			const look = { size, isChosen: true };
			for (let index = first; index <= last; index++) this.begin(index, look);
		}
		for (const [first, last] of this.withoutOverlaps(hidden)) {
			for (let index = first; index <= last; index++) this.begin(index, { isHidden: true });
		}
		const placed = groups.filter((group) => this.isStretch(group));
		this.setGroups(
			placed.map(([first, last, isFolded]) => ({
				...this.spanOf(first, last),
				isFolded: isFolded === true,
			})),
		);
	}

	/** A damaged file may have any number of stretches that lie over others. */
	private withoutOverlaps<Stretch extends readonly [number, number, ...unknown[]]>(
		all: readonly Stretch[],
	): Stretch[] {
		let end = -1;
		return all.filter((stretch) => {
			if (!this.isStretch(stretch) || stretch[0] <= end) return false;
			end = stretch[1];
			return true;
		});
	}

	private isStretch([first, last]: readonly [number, number, ...unknown[]]): boolean {
		const areIndexes = Number.isInteger(first) && Number.isInteger(last);
		return areIndexes && first >= 0 && first <= last && last < this.count;
	}

	private reorder(): void {
		this.isInOrder = false;
		this.places = undefined;
		this.known = undefined;
	}

	/** As the client is told. */
	get report(): DimensionReport {
		this.known ??= this.describe();
		return this.known;
	}

	private describe(): DimensionReport {
		const folded = new Set<number>();
		for (const { group, start, end } of this.placedGroups) {
			if (group.isFolded) for (let index = start; index <= end; index++) folded.add(this.idAt(index));
		}
		return {
			sizes: this.write(this.plainSize, (id) => this.sizes.get(id) ?? this.plainSize, true),
			hidden: this.write(0, (id) => Number(this.hidden.has(id) || folded.has(id))),
			filtered: this.write(0, (id) => Number(this.filtered.has(id))),
			groups: this.describeGroups(),
		};
	}

	/** Level by level, "start:size:folded:visible," for each group. */
	private describeGroups(): string {
		const levels: string[] = [];
		for (const { group, start, end, level, isInFolded } of this.placedGroups) {
			const fields = [start, end + 1 - start, Number(group.isFolded), Number(!isInFolded)];
			levels[level] = `${levels[level] ?? ''}${fields.join(':')},`;
		}
		return levels.map((level) => `${level} `).join('');
	}

	/** Spans of equal ones, each with its last index. Only sizes have their value in every span. */
	private write(plain: number, read: (id: number) => number, isNamed = false): string {
		const fields: string[] = [];
		let value = this.ids.length ? read(this.ids[0]) : plain;
		const end = (index: number) =>
			fields.push(isNamed || !fields.length ? `${value}:${index} ` : `${index} `);
		for (const [index, id] of this.ids.entries()) {
			const next = read(id);
			if (next !== value) end(index - 1);
			value = next;
		}
		if (value !== plain && this.ids.length < this.count) {
			end(this.ids.length - 1);
			value = plain;
		}
		end(this.count - 1);
		return fields.join('');
	}
}

const indexesBetween = (first: number, last: number): number[] =>
	Array.from({ length: Math.max(0, last + 1 - first) }, (_, i) => first + i);

function setIn(ids: Set<number>, id: number, isIn: boolean): void {
	if (isIn) ids.add(id);
	else ids.delete(id);
}

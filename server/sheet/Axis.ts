/**
 * The columns or the rows of a sheet. Each has an id, by which its cells are stored: others may be put in or taken out
 * before it.
 */

import type { DimensionReport } from '../../src/geometry/sheet/SheetDimension';

/** Elements that can be folded, by the ids of the first and the last. */
export interface Group {
	first: number;
	last: number;
	isFolded: boolean;
}

/** A group where it lies now. Those that others hold have a deeper level. */
export interface PlacedGroup {
	group: Group;
	start: number;
	end: number;
	level: number;
	/** One that holds it is folded. */
	isInFolded: boolean;
}

export class Axis {
	/** In their order, as far as anything was ever done to one. Those behind them are plain and empty. */
	private readonly ids: number[] = [];
	private nextId = 0;
	/** The index of each id; made anew after the order has changed. */
	private indexes?: Map<number, number>;
	private isInOrder = true;
	/** Of those that aren't plain, in print twips. */
	private readonly sizes = new Map<number, number>();
	private readonly hidden = new Set<number>();
	private groups: readonly Group[] = [];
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
		while (this.ids.length <= index) this.ids.push(this.nextId++);
		return this.ids[index];
	}

	/** Nothing when it has been taken out. */
	indexOf(id: number): number | undefined {
		if (this.isInOrder) return id;
		this.indexes ??= new Map(this.ids.map((id, index) => [id, index]));
		return this.indexes.get(id);
	}

	/** Also of one that is hidden. */
	sizeOf(index: number): number {
		return this.sizes.get(this.find(index) ?? -1) ?? this.plainSize;
	}

	isHidden(index: number): boolean {
		return this.hidden.has(this.find(index) ?? -1);
	}

	resize(index: number, size: number): void {
		this.sizes.set(this.idAt(index), size);
		this.known = undefined;
	}

	hide(index: number, isHidden: boolean): void {
		if (isHidden) this.hidden.add(this.idAt(index));
		else this.hidden.delete(this.idAt(index));
		this.known = undefined;
	}

	setGroups(groups: readonly Group[]): void {
		this.groups = groups;
		this.known = undefined;
	}

	/** From the outside in, and in their order. */
	get placedGroups(): PlacedGroup[] {
		const places = this.groups.flatMap((group) => {
			const [start, end] = [this.indexOf(group.first), this.indexOf(group.last)];
			return start === undefined || end === undefined ? [] : { group, start, end };
		});
		places.sort((a, b) => a.start - b.start || b.end - a.end);
		return places.map((place, at) => {
			const around = places.slice(0, at).filter(({ end }) => end >= place.end);
			return { ...place, level: around.length, isInFolded: around.some(({ group }) => group.isFolded) };
		});
	}

	/** Puts elements in before an index: new ones, or those that were taken out there. */
	insert(index: number, ids: readonly number[]): void {
		this.idAt(index);
		this.ids.splice(index, 0, ...ids);
		this.reorder();
	}

	newIds(count: number): number[] {
		return Array.from({ length: count }, () => this.nextId++);
	}

	/** Takes elements out, and gives their ids. */
	remove(index: number, count: number): number[] {
		this.idAt(index + count - 1);
		const ids = this.ids.splice(index, count);
		this.reorder();
		return ids;
	}

	/** Sizes, and what is hidden, of each element of another axis. */
	takeLook(other: Axis): void {
		for (const [index, id] of other.ids.entries()) {
			if (other.sizes.has(id)) this.resize(index, other.sizes.get(id)!);
			if (other.hidden.has(id)) this.hide(index, true);
		}
	}

	private reorder(): void {
		this.isInOrder = false;
		this.indexes = undefined;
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
			filtered: this.write(0, () => 0),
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

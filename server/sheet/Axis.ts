/**
 * The columns or the rows of a sheet. Each has an id, by which its cells are stored: others may be put in or taken out
 * before it.
 */

import type { DimensionReport } from '../../src/geometry/sheet/SheetDimension';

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
		this.known ??= {
			sizes: this.write(this.plainSize, (id) => this.sizes.get(id) ?? this.plainSize, true),
			hidden: this.write(0, (id) => Number(this.hidden.has(id))),
			filtered: this.write(0, () => 0),
			groups: '',
		};
		return this.known;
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

/**
 * Objects that this view has put on pages, or taken from them, ahead of the server. What the server says of them holds;
 * when it says nothing for too long, or refuses, the page is as it was.
 */

import type { VectorEntry } from '../../protocol/vectors/pages';
import type { VectorPartData } from './VectorPartData';

interface Added {
	page: string;
	entry: VectorEntry;
	timer: number;
	onEnd?: () => void;
}

interface Deleted {
	page: string;
	/** As the server has it, for the day that it comes back. */
	entry: VectorEntry;
	/** The paint order from which it was taken. */
	order: readonly number[];
	timer: number;
}

export class LocalObjects {
	private readonly added = new Map<number, Added>();
	private readonly deleted = new Map<number, Deleted>();

	constructor(
		private readonly pageOf: (key: string) => VectorPartData | undefined,
		private readonly onChange: () => void,
	) {}

	/** `wait` is in milliseconds. */
	add(page: string, entry: VectorEntry, wait: number, onEnd?: () => void): boolean {
		const data = this.pageOf(page);
		if (!data || !entry.id) return false;
		clearTimeout(this.added.get(entry.id)?.timer);
		const timer = window.setTimeout(() => this.end(entry.id), wait);
		this.added.set(entry.id, { page, entry, timer, onEnd });
		putIn(data, entry);
		this.onChange();
		return true;
	}

	/** The server won't make the object. What was written in it goes along. */
	refuse(id: number): void {
		for (const [of, { entry }] of [...this.added]) if (of === id || entry.parent === id) this.end(of);
	}

	private end(id: number): void {
		const { page, timer, onEnd } = this.added.get(id)!;
		clearTimeout(timer);
		const held = this.pageOf(page);
		if (held) takeOut(held, id);
		this.added.delete(id);
		onEnd?.();
		this.onChange();
	}

	delete(page: string, ids: readonly number[], wait: number): boolean {
		const data = this.pageOf(page);
		const present = ids.filter((id) => data?.objects.has(id));
		if (!data || !present.length) return false;
		const timer = window.setTimeout(() => this.bringBack(present), wait);
		const { order } = data;
		for (const id of present) {
			this.deleted.set(id, { page, entry: data.objects.get(id)!, order, timer });
			takeOut(data, id);
		}
		this.onChange();
		return true;
	}

	/** Without ids, all that wait for the server. */
	bringBack(ids: readonly number[] = [...this.deleted.keys()]): void {
		const present = ids.filter((id) => this.deleted.has(id));
		if (!present.length) return;
		for (const id of present) {
			const { page, entry, order } = this.deleted.get(id)!;
			const data = this.pageOf(page);
			if (data) putIn(data, entry, order);
			this.forgetDeleted(id);
		}
		this.onChange();
	}

	/** Before an answer is taken: the page is as the server has it. */
	takeBack(page: string, data: VectorPartData): void {
		for (const [id, added] of this.added) if (added.page === page) takeOut(data, id);
		for (const { page: its, entry, order } of this.deleted.values()) {
			if (its === page) putIn(data, entry, order);
		}
	}

	/** Lays on the page what its answer has said nothing about. */
	layAgain(page: string, data: VectorPartData): void {
		for (const [id, { page: its, entry, timer }] of this.added) {
			if (its !== page) continue;
			if (isToldOf(data, entry)) {
				clearTimeout(timer);
				this.added.delete(id);
			} else putIn(data, entry);
		}
		const { order } = data;
		for (const [id, deleted] of this.deleted) {
			if (deleted.page !== page) continue;
			const entry = data.objects.get(id);
			if (entry) {
				this.deleted.set(id, { ...deleted, entry, order });
				takeOut(data, id);
			} else this.forgetDeleted(id);
		}
	}

	/** The server won't tell of them under these ids: what they were made by goes to another session. */
	forgetAdded(): void {
		if (!this.added.size) return;
		for (const [id, { page, timer }] of this.added) {
			clearTimeout(timer);
			const data = this.pageOf(page);
			if (data) takeOut(data, id);
		}
		this.added.clear();
		this.onChange();
	}

	discard(): void {
		for (const { timer } of [...this.added.values(), ...this.deleted.values()]) clearTimeout(timer);
		this.added.clear();
		this.deleted.clear();
	}

	/** Those that were deleted at once share their timer. */
	private forgetDeleted(id: number): void {
		const { timer } = this.deleted.get(id)!;
		this.deleted.delete(id);
		if (![...this.deleted.values()].some((other) => other.timer === timer)) clearTimeout(timer);
	}
}

/** A text that this view writes in has an id of its own here. */
function isToldOf({ objects }: VectorPartData, { id, kind, viewId, parent }: VectorEntry): boolean {
	if (objects.has(id) || kind !== 'texteditoverlay') return objects.has(id);
	return [...objects.values()].some(
		(told) => told.kind === kind && told.viewId === viewId && told.parent === parent,
	);
}

/** In front of all others, or right before what it stood behind in the order given. */
function putIn(data: VectorPartData, entry: VectorEntry, before: readonly number[] = []): void {
	data.objects.set(entry.id, entry);
	if (data.order.includes(entry.id)) return;
	const inFront = before.slice(before.indexOf(entry.id) + 1);
	const next = before.length ? data.order.findIndex((id) => inFront.includes(id)) : -1;
	const place = next < 0 ? data.order.length : next;
	data.order = data.order.toSpliced(place, 0, entry.id);
}

function takeOut(data: VectorPartData, id: number): void {
	data.objects.delete(id);
	data.order = data.order.filter((other) => other !== id);
}

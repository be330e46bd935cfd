/**
 * Knows where text has changed on a slide since it was drawn. Only that is drawn again: a letter must not take longer for
 * all that is around it.
 */

import type { VectorPartData } from '../../../app/vector/VectorPartData';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import { type Extent, extentOf, isPlainText, linesIn, overlap, union } from './texts/entryExtents';

interface Drawn {
	entry: VectorEntry;
	/** Missing where nobody knows. */
	extent: Extent | undefined;
}

export class SlideChanges {
	private page?: VectorPartData;
	private order: readonly number[] = [];
	private drawn = new Map<number, Drawn>();
	/** As they were when the last change was told of. */
	private told = new Map<number, VectorEntry>();

	/** All of it has been drawn; nothing where that isn't a single page. */
	begin(page: VectorPartData | undefined): void {
		this.page = page;
		this.noteDrawn();
	}

	/** Something has changed. False where no object tells of it: a picture may have come that any of them shows. */
	isAboutObjects(): boolean {
		const { page, told } = this;
		if (!page) return false;
		this.told = new Map(page.objects);
		return page.order.some((id) => page.objects.get(id) !== told.get(id));
	}

	/** All that has changed since the last drawing lies there, in twips; nothing where more than texts may have. */
	take(): Extent[] | undefined {
		const { page, order, drawn: before } = this;
		this.noteDrawn();
		if (page?.order.length !== order.length || !page.order.every((id, at) => id === order[at]))
			return undefined;
		const extents: Extent[] = [];
		for (const id of order) {
			const [old, now] = [before.get(id), this.drawn.get(id)];
			if (!old || !now || old === now || looksTheSame(old.entry, now.entry)) continue;
			// Until the server has answered it, the box of an object that was changed here is only about right.
			if (now.entry.kind !== 'texteditoverlay' || !old.extent || !now.extent) return undefined;
			extents.push(old.extent, now.extent);
		}
		return extents;
	}

	/** Whether the object, of the page or its master, may draw so near to an area. */
	isNear(entry: VectorEntry, [left, top, right, bottom]: Extent, reach: number): boolean {
		const drawn = this.drawn.get(entry.id);
		const { extent } = drawn?.entry === entry ? drawn : this.look(entry);
		return !extent || overlap(extent, [left - reach, top - reach, right + reach, bottom + reach]);
	}

	private noteDrawn(): void {
		const { page, drawn: before } = this;
		this.order = page?.order ?? [];
		this.told = new Map(page?.objects);
		this.drawn = new Map();
		for (const [id, entry] of this.told) {
			const known = before.get(id);
			this.drawn.set(id, known?.entry === entry ? known : this.look(entry));
		}
	}

	private look(entry: VectorEntry): Drawn {
		const { page } = this;
		if (!page) return { entry, extent: undefined };
		// Its box is that of its object.
		const isTextAlone = entry.kind === 'texteditoverlay' && isPlainText(entry.primitives);
		const lines = isTextAlone ? linesIn(page, entry)?.map(withOverhang) : undefined;
		return { entry, extent: lines?.length ? lines.reduce(union) : extentOf(page, entry, true) };
	}
}

/**
 * Each answer brings the object again whose text is written. What is typed here goes into the same primitives as the letters
 * before, so they tell nothing.
 */
function looksTheSame(one: VectorEntry, other: VectorEntry): boolean {
	return one.primitives !== other.primitives && JSON.stringify(one) === JSON.stringify(other);
}

/** Letters may stand out of their line. */
function withOverhang([left, top, right, bottom]: Extent): Extent {
	const overhang = (bottom - top) / 2;
	return [left - overhang, top - overhang, right + overhang, bottom + overhang];
}

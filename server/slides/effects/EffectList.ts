/**
 * The effects on the objects of a slide, in the order in which they play. As with objects, each remembers the edits that made,
 * changed, moved and removed it, and what it is follows from those that count.
 */

import type { Edit } from '../../undo/edits';
import { byPlace, type InOrder, Place, putBetween } from '../../undo/order';
import type { StoredEffect } from './StoredEffect';

export type EffectFields = StoredEffect & { readonly object: number };

/** How an effect changes; what is undefined becomes as usual. */
export type EffectChange = Partial<Omit<StoredEffect, 'object'>>;

let lastId = 0;

export class PageEffect implements InOrder {
	/** As long as the server runs. */
	readonly id = ++lastId;
	readonly place: Place;
	readonly removed: Edit[] = [];
	readonly changes: { readonly edit: Edit; readonly fields: EffectChange }[] = [];

	constructor(
		private readonly inserted: Edit,
		private readonly stored: EffectFields,
		place = 0,
	) {
		this.place = new Place(place);
	}

	get object(): number {
		return this.stored.object;
	}

	get isGone(): boolean {
		return Boolean(this.inserted.undone) || this.removed.some((edit) => !edit.undone);
	}

	get fields(): EffectFields {
		const counting = this.changes.filter(({ edit }) => !edit.undone).map(({ fields }) => fields);
		return Object.assign({ ...this.stored }, ...counting);
	}

	isConcernedBy(edit: Edit): boolean {
		return (
			this.inserted === edit ||
			this.removed.includes(edit) ||
			this.place.isConcernedBy(edit) ||
			this.changes.some((change) => change.edit === edit)
		);
	}
}

export class EffectList {
	/** Those that were removed too: somebody may undo it. */
	private readonly all: PageEffect[];

	constructor(
		inserted: Edit,
		effects: readonly EffectFields[],
		/** Whether an object is on the slide. Its effects come and go with it. */
		private readonly has: (object: number) => boolean,
		/** Something is different with the effects of these objects. */
		private readonly onChange: (objects: readonly number[]) => void,
	) {
		this.all = effects.map((fields, i) => new PageEffect(inserted, fields, i));
	}

	get present(): PageEffect[] {
		return this.all.filter((effect) => !effect.isGone && this.has(effect.object));
	}

	of(object: number): PageEffect[] {
		return this.all.filter((effect) => effect.object === object && !effect.isGone);
	}

	/** The objects of which something becomes different when it is undone. */
	concernedBy(edit: Edit): Set<number> {
		return new Set(this.all.filter((effect) => effect.isConcernedBy(edit)).map(({ object }) => object));
	}

	/** After all others. */
	add(edit: Edit, effects: readonly EffectFields[]): PageEffect[] {
		const added = effects.map((fields) => new PageEffect(edit, fields));
		const last = this.all.at(-1);
		this.all.push(...added);
		putBetween(edit, added, last, undefined, this.all);
		this.note(added);
		return added;
	}

	change(edit: Edit, effect: PageEffect, fields: EffectChange): void {
		effect.changes.push({ edit, fields });
		this.note([effect]);
	}

	remove(edit: Edit, effects: readonly PageEffect[]): void {
		for (const effect of effects) effect.removed.push(edit);
		this.note(effects);
	}

	/** The paragraphs below the title of a text stand in another object now. */
	followText(edit: Edit, from: number, to: number): void {
		const moved = this.of(from).filter(({ fields: { paragraph } }) => paragraph === 'each' || paragraph);
		if (!moved.length) return;
		this.remove(edit, moved);
		this.add(
			edit,
			moved.map(({ fields }) => {
				const { paragraph } = fields;
				return {
					...fields,
					object: to,
					paragraph: typeof paragraph === 'number' ? paragraph - 1 : paragraph,
				};
			}),
		);
	}

	/** So many places up or down among those that are there. False where it can't go. */
	move(edit: Edit, effect: PageEffect, by: -1 | 1): boolean {
		const { present } = this;
		const at = present.indexOf(effect) + by;
		if (!present.includes(effect) || !present[at]) return false;
		const [before, after] = by < 0 ? [present[at - 1], present[at]] : [present[at], present[at + 1]];
		putBetween(edit, [effect], before, after, this.all);
		this.note([effect]);
		return true;
	}

	/** After an undo. */
	settle(): void {
		this.all.sort(byPlace);
	}

	private note(effects: readonly PageEffect[]): void {
		if (effects.length) this.onChange(effects.map(({ object }) => object));
	}
}

/** Effects of objects that were copied under other ids. What starts with a click on another object still does. */
export function follow(
	effects: readonly StoredEffect[],
	ids: ReadonlyMap<number | undefined, number>,
	ownText?: number,
): EffectFields[] {
	return effects.flatMap((effect) => {
		const object = effect.object === undefined ? ownText : ids.get(effect.object);
		if (object === undefined) return [];
		const { start } = effect;
		return { ...effect, object, ...(typeof start === 'number' && { start: ids.get(start) ?? start }) };
	});
}

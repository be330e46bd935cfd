/** Things that are left for somebody to fetch, under names that nobody can guess. */

import { randomUUID } from 'node:crypto';

/** Who hasn't come for a thing by the time that so many newer ones lie here won't come any more. */
const KEPT = 50;

export class Shelf<Thing> {
	private readonly things = new Map<string, Thing>();

	put(thing: Thing): string {
		const name = randomUUID();
		this.things.set(name, thing);
		if (this.things.size > KEPT) this.things.delete(this.things.keys().next().value!);
		return name;
	}

	get(name: string): Thing | undefined {
		return this.things.get(name);
	}
}

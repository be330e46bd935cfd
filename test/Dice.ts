/** Random choices that a seed repeats. */
export class Dice {
	constructor(private state: number) {}

	below(end: number): number {
		// With a whole state below 2 ** 32 the product stays under 2 ** 53, so nothing is rounded.
		this.state = (this.state * 1664525 + 1013904223) % 2 ** 32;
		return Math.floor((this.state / 2 ** 32) * end);
	}

	pick<Item>(items: readonly Item[]): Item {
		return items[this.below(items.length)];
	}
}

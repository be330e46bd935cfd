/** One keyframe or delta of a tile, compressed as it came; never changed after it is made. */
export class RawDelta {
	constructor(
		readonly delta: Uint8Array,
		/** Counts the tile's records: 1 for its first. */
		readonly id: number,
		readonly isKeyframe: boolean,
	) {}

	get length(): number {
		return this.delta.length;
	}
}

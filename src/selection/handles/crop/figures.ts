/** The outlines of the marks on a picture, around their middles, with its edges as axes. */

export type Corner = readonly [x: number, y: number];

/** An angle on a corner or a bar on an edge, which reaches into the picture. `place` is on its unit square. */
export function markAt(place: { x: number; y: number }, width: number, grown: number): Corner[] {
	const long = width + 2 * grown;
	const back = width / 2;
	const [near, far, thick] = [-back, long - back, long / 2 - back];
	const inward = { x: Math.sign(0.5 - place.x), y: Math.sign(0.5 - place.y) };
	if (inward.x && inward.y) {
		const angle = [
			[near, near],
			[far, near],
			[far, thick],
			[thick, thick],
			[thick, far],
			[near, far],
		];
		return angle.map(([x, y]) => [x * inward.x, y * inward.y]);
	}
	const bar = [
		[-long / 2, near],
		[long / 2, near],
		[long / 2, thick],
		[-long / 2, thick],
	];
	return bar.map(([along, into]) => (inward.x ? [into * inward.x, along] : [along, into * inward.y]));
}

/** Out from the middle, to each side. */
export function fourArrows(size: number): Corner[] {
	const [stem, head, neck] = [size * 0.14, size * 0.38, size * 0.58];
	const arm: readonly Corner[] = [
		[stem, -stem],
		[stem, -neck],
		[head, -neck],
		[0, -size],
		[-head, -neck],
		[-stem, -neck],
	];
	// Against the clock, a quarter turn each.
	return [
		...arm,
		...arm.map(([x, y]): Corner => [y, -x]),
		...arm.map(([x, y]): Corner => [-x, -y]),
		...arm.map(([x, y]): Corner => [-y, x]),
	];
}

/** Runs in the page: times two ways of doing the same work in turns, so that both meet the same conditions. */

export type Work = () => unknown;

/** A turn lasts at least this long, in ms: the page's clock only counts tenths. */
const SHORTEST_TURN = 20;
const ROUNDS = 60;

/** How many times as long as `bare` the `client` takes: the median of many rounds, with a turn of each. */
export async function ratio(client: Work, bare: Work): Promise<number> {
	// Also warms both up.
	await turn(client, 20);
	const repeats = Math.ceil(SHORTEST_TURN / Math.max(0.1, await turn(bare, 20)));
	const ratios: number[] = [];
	for (let round = 0; round < ROUNDS; round++) {
		ratios.push((await turn(client, repeats)) / (await turn(bare, repeats)));
	}
	return ratios.toSorted((a, b) => a - b)[ROUNDS >> 1];
}

/** The time of one repeat in ms. */
async function turn(work: Work, repeats: number): Promise<number> {
	const start = performance.now();
	for (let i = 0; i < repeats; i++) await work();
	return (performance.now() - start) / repeats;
}

/** The mean of the middle half: the page's clock only counts tenths of a millisecond, and a frame takes a few. */
export function middleOf(times: readonly number[]): number {
	const quarter = times.length >> 2;
	const middle = times.toSorted((a, b) => a - b).slice(quarter, -quarter);
	return middle.reduce((sum, time) => sum + time, 0) / middle.length;
}

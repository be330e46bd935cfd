/** Where the threads of a page stand beside it. Only numbers, so that a thousand of them cost next to nothing. */

export interface Standing {
	/** The height of what the thread is about. */
	anchor: number;
	height: number;
}

const GAP = 12;

/**
 * The tops of threads that follow each other. Each is at its words or below the one before. The selected one stands
 * at its words where it can, and the others make room. None leaves the page; where they need more than its height,
 * there is nothing.
 */
export function arrange(
	threads: readonly Standing[],
	selected: number,
	top: number,
	bottom: number,
): number[] | undefined {
	const tops = threads.map(({ anchor }) => anchor);
	for (let at = selected - 1; at >= 0; at--)
		tops[at] = Math.min(tops[at], tops[at + 1] - GAP - threads[at].height);
	let next = top;
	for (const [at, { height }] of threads.entries()) {
		tops[at] = Math.max(tops[at], next);
		next = tops[at] + height + GAP;
	}
	let limit = bottom;
	for (let at = threads.length - 1; at >= 0 && tops[at] + threads[at].height > limit; at--) {
		tops[at] = limit - threads[at].height;
		limit = tops[at] - GAP;
	}
	return tops[0] < top ? undefined : tops;
}

/** From the first thread's top down, one below the other. */
export function stack(threads: readonly Standing[]): number[] {
	let next = 0;
	return threads.map(({ height }) => {
		const top = next;
		next += height + GAP;
		return top;
	});
}

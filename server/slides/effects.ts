/** How a slide comes in a show, and the pictures of effects in galleries. */

export interface SlideEffects {
	/** See `transitions.ts`. */
	transition?: string;
	/** Its number among the ways that the transition has. */
	way?: string;
	/** Seconds that the transition takes. */
	duration?: string;
	/** Seconds after which the next slide comes by itself. Without them it waits for a click. */
	next?: string;
}

/** For a slide whose own give way to others. */
export const noEffects: SlideEffects = {
	transition: undefined,
	way: undefined,
	duration: undefined,
	next: undefined,
};

/** `animation` is how its text comes then, which is an effect like any other. */
export function readEffects(marks: string): { effects?: SlideEffects; animation?: string } {
	const found = [...marks.matchAll(/ (transition|way|duration|next|animation)=(\S+)/g)];
	const { animation, ...effects } = Object.fromEntries(found.map(([, name, value]) => [name, value]));
	return { animation, effects: Object.keys(effects).length ? effects : undefined };
}

/** As an address. Seen on the ground of a light or a dark page. */
export function pictureOfEffect({ path }: { path: string }): string {
	const svg =
		'<svg xmlns="http://www.w3.org/2000/svg" width="40" height="24" viewBox="-2 -2 40 24">' +
		`<path fill="#4c8bf0" d="${path}"/>` +
		'<rect x="-.5" y="-.5" width="37" height="21" rx="2" fill="none" stroke="#7d858f"/></svg>';
	return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

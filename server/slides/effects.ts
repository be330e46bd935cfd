/** How a slide comes in a show, and its text on it. */

export interface SlideEffects {
	/** See `transitions.ts`. */
	transition?: string;
	/** Its number among the ways that the transition has. */
	way?: string;
	/** Seconds that the transition takes. */
	duration?: string;
	animation?: string;
}

interface Effect {
	text: string;
	/** What its picture has beside the frame of the slide, which is 36 wide and 20 high. */
	path: string;
}

/** By their names in stored slides. "none" is the same as nothing. */
export const animations: Record<string, Effect> = {
	none: { text: 'None', path: '' },
	appear: { text: 'Appear', path: 'M8 8h20v4H8z' },
	fade: { text: 'Fade In', path: 'M8 8h8v4H8zM18 8h4v4h-4zM24 8h2v4h-2z' },
	fly: { text: 'Fly In', path: 'M8 4h20v4H8zM16 18v-4h-4l6-5 6 5h-4v4z' },
	wipe: { text: 'Wipe In', path: 'M8 8h12v4H8zM22 5l6 5-6 5z' },
	zoom: { text: 'Zoom In', path: 'M15 9h6v2h-6zM4 3h5v2H6v3H4zM32 17h-5v-2h3v-3h2z' },
};

export function readEffects(marks: string): SlideEffects | undefined {
	const found = [...marks.matchAll(/(transition|way|duration|animation)=([\w.]+)/g)];
	return found.length ? Object.fromEntries(found.map(([, name, value]) => [name, value])) : undefined;
}

/** As an address. Seen on the ground of a light or a dark page. */
export function pictureOfEffect({ path }: Pick<Effect, 'path'>): string {
	const svg =
		'<svg xmlns="http://www.w3.org/2000/svg" width="40" height="24" viewBox="-2 -2 40 24">' +
		`<path fill="#4c8bf0" d="${path}"/>` +
		'<rect x="-.5" y="-.5" width="37" height="21" rx="2" fill="none" stroke="#7d858f"/></svg>';
	return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

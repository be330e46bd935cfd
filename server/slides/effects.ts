/** How a slide comes in a show, and its text on it. */

export interface SlideEffects {
	transition?: string;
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
export const transitions: Record<string, Effect> = {
	none: { text: 'None', path: '' },
	fade: { text: 'Fade', path: 'M4 4h6v12H4zM14 4h4v12h-4zM22 4h2v12h-2zM28 4h1v12h-1z' },
	wipe: { text: 'Wipe', path: 'M0 0h18v20H0z' },
	push: { text: 'Push', path: 'M0 0h8v20H0zM14 8h8V4l8 6-8 6v-4h-8z' },
	split: { text: 'Split', path: 'M12 0h12v20H12z' },
	blinds: { text: 'Blinds', path: 'M0 2h36v3H0zM0 9h36v3H0zM0 16h36v3H0z' },
	circle: { text: 'Circle', path: 'M18 3a7 7 0 1 0 0 14a7 7 0 1 0 0-14z' },
	checkerboard: {
		text: 'Checkers',
		path: 'M0 0h9v10H0zM18 0h9v10h-9zM9 10h9v10H9zM27 10h9v10h-9z',
	},
};

export const animations: Record<string, Effect> = {
	none: { text: 'None', path: '' },
	appear: { text: 'Appear', path: 'M8 8h20v4H8z' },
	fade: { text: 'Fade In', path: 'M8 8h8v4H8zM18 8h4v4h-4zM24 8h2v4h-2z' },
	fly: { text: 'Fly In', path: 'M8 4h20v4H8zM16 18v-4h-4l6-5 6 5h-4v4z' },
	wipe: { text: 'Wipe In', path: 'M8 8h12v4H8zM22 5l6 5-6 5z' },
	zoom: { text: 'Zoom In', path: 'M15 9h6v2h-6zM4 3h5v2H6v3H4zM32 17h-5v-2h3v-3h2z' },
};

export function readEffects(marks: string): SlideEffects | undefined {
	const found = [...marks.matchAll(/(transition|duration|animation)=([\w.]+)/g)];
	return found.length ? Object.fromEntries(found.map(([, name, value]) => [name, value])) : undefined;
}

/** As an address. Seen on the ground of a light or a dark page. */
export function pictureOfEffect({ path }: Effect): string {
	const svg =
		'<svg xmlns="http://www.w3.org/2000/svg" width="40" height="24" viewBox="-2 -2 40 24">' +
		`<path fill="#4c8bf0" d="${path}"/>` +
		'<rect x="-.5" y="-.5" width="37" height="21" rx="2" fill="none" stroke="#7d858f"/></svg>';
	return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

/** All icons in one file, which comes with the bars. Each by itself, as before that, is a request of its own. */

import { console } from '../../core/console';

/** What the build writes into `images/icons.json`. */
export interface IconFile {
	/** The colour of the lines by folder: "images/" for the light theme, and behind it "images/dark/" for the other. */
	strokes: Record<string, string>;
	/** The drawings by file name, with "currentColor" for their lines. */
	icons: Record<string, string>;
}

/** Milliseconds. */
const LONGEST_WAIT = 10_000;

const icons = new Map<string, string>();
const strokes = new Map<string, string>();
const addresses = new Map<string, string>();

/** Never throws: what hasn't come is asked for icon by icon. */
export async function loadIconFile(url: string): Promise<void> {
	if (icons.size) return;
	try {
		// The bars wait for it, but not for a line that hangs.
		const answer = await fetch(url, { signal: AbortSignal.timeout(LONGEST_WAIT) });
		if (!answer.ok) throw new Error(`${answer.status} for ${url}`);
		const file: IconFile = await answer.json();
		for (const [folder, stroke] of Object.entries(file.strokes)) strokes.set(folder, stroke);
		for (const [name, icon] of Object.entries(file.icons)) icons.set(name, icon);
	} catch (error) {
		console.warn('The icons come one by one:', error);
	}
}

/** The icon's drawing, with "currentColor" for its lines, once the file is there. */
export const iconMarkup = (name: string): string | undefined => icons.get(name);

/** The icon as a data address, once the file is there; `path` is as in "images/dark/lc_bold.svg". */
export function drawnIcon(path: string): string | undefined {
	const known = addresses.get(path);
	if (known) return known;
	// Those with other letters have a folder for their language: "de/lc_bold.svg".
	const [folder, stroke] = [...strokes].findLast(([folder]) => path.startsWith(folder)) ?? [];
	const icon = folder && icons.get(path.slice(folder.length));
	if (!icon || !stroke) return undefined;
	const address = svgAddress(icon.replaceAll('currentColor', stroke));
	addresses.set(path, address);
	return address;
}

const SVG_ADDRESS = 'data:image/svg+xml;charset=utf-8,';

export const svgAddress = (svg: string): string => SVG_ADDRESS + encodeURIComponent(svg);

export const isSvgAddress = (url: string): boolean => url.startsWith(SVG_ADDRESS);

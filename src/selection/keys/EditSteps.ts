/** How far a key goes. Lengths are twips. */

const MILLIMETRE = 57;
const CENTIMETRE = 567;

/** Of selected objects and of their handles, by an arrow key. */
export function stepFor({ shiftKey }: KeyboardEvent): number {
	return shiftKey ? CENTIMETRE : MILLIMETRE;
}

/** Of the view, by an arrow key with nothing selected: a tenth of it, or nearly all with Ctrl. */
export function scrollStep({ ctrlKey, metaKey }: KeyboardEvent, width: number, height: number) {
	const share = ctrlKey || metaKey ? 0.9 : 0.1;
	return { x: width * share, y: height * share };
}

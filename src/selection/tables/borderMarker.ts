/** Drags a border of the selected table. The server moves it once the button comes up. */

import { HTMLObjectSection } from '../../canvas/sections/HTMLObjectSection';
import { app } from '../../core/app';
import { SimplePoint } from '../../geometry/SimplePoint';

/** CSS pixels: how far markers reach beyond the table, and the room between. */
export const THICKNESS = 12;
export const GAP = 4;
/** Of what takes hold of a border. */
const WIDTH = 8;

/** `at` is the column or row that ends there, `across` where the table begins and ends the other way. */
export function borderMarker(
	areColumns: boolean,
	at: number,
	borders: readonly number[],
	[start, end]: readonly [start: number, end: number],
): HTMLObjectSection {
	const pixel = app.dpiScale * app.pixelsToTwips;
	const border = borders[at + 1];
	const [along, away] = [border - (WIDTH / 2) * pixel, start - (THICKNESS + GAP) * pixel];
	const kind = areColumns ? 'column' : 'row';
	const section = new HTMLObjectSection(
		`table border ${kind} ${at}`,
		areColumns ? WIDTH : THICKNESS,
		areColumns ? THICKNESS : WIDTH,
		areColumns ? new SimplePoint(along, away) : new SimplePoint(away, along),
		`table-resize-marker table-resize-marker--${kind}`,
	);
	const element = section.getHTMLObject();
	let from: number | undefined;
	const placeOf = ({ clientX, clientY }: PointerEvent) => (areColumns ? clientX : clientY);
	const letGo = () => {
		from = undefined;
		element.classList.remove('is-dragged');
		element.style.translate = '';
	};
	// The keyboard stays in the document.
	element.addEventListener('mousedown', (event) => event.preventDefault());
	element.addEventListener('pointerdown', (event) => {
		if (event.button !== 0) return;
		event.stopPropagation();
		element.setPointerCapture(event.pointerId);
		from = placeOf(event);
		element.style.setProperty('--table-length', `${(end - start) / pixel + THICKNESS + GAP}px`);
		element.classList.add('is-dragged');
	});
	element.addEventListener('pointermove', (event) => {
		if (from === undefined) return;
		const way = placeOf(event) - from;
		element.style.translate = areColumns ? `${way}px 0` : `0 ${way}px`;
	});
	element.addEventListener('pointercancel', letGo);
	element.addEventListener('pointerup', (event) => {
		const way = from === undefined ? 0 : placeOf(event) - from;
		letGo();
		if (!way) return;
		const place = Math.round(border + way * pixel - borders[0]);
		app.map.sendVyxCommand('.vyx:MoveTableBorder', {
			OfColumn: { type: 'boolean', value: areColumns },
			Border: { type: 'long', value: at },
			Place: { type: 'long', value: place },
		});
		app.map.focus();
	});
	return section;
}

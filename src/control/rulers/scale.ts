/** Paints the scale of a ruler: the page and its margins, with a mark for each part of an inch or centimetre. */

import { themeColor } from '../../dom/themeColor';

/** How long it is in hundredths of a millimetre, and how many marks it has. */
export interface Unit {
	length: number;
	parts: number;
}

/** A page on the ruler. Lengths are hundredths of a millimetre. */
export interface PageOnRuler {
	/** Where it begins, and how long a hundredth of a millimetre is there, in CSS pixels. */
	start: number;
	pixels: number;
	length: number;
	/** The margins. The numbers count from the first. */
	before: number;
	after: number;
}

/** CSS pixels between two numbers, and between two marks. */
const NUMBER_ROOM = 24;
const MARK_ROOM = 5;
/** Between the scale and the ruler's edges. */
const EDGE = 4;

/** The ruler lies along x; one that goes down the page is turned. `size` is its length and width in CSS pixels. */
export function paintScale(
	context: CanvasRenderingContext2D,
	page: PageOnRuler,
	unit: Unit,
	[visible, width]: [number, number],
	isTurned: boolean,
): void {
	const { start, pixels, length, before, after } = page;
	const fill = (color: string, from: number, to: number) => {
		context.fillStyle = color;
		context.fillRect(start + from * pixels, EDGE, (to - from) * pixels, width - 2 * EDGE);
	};
	fill(themeColor('--color-background-dark'), 0, length);
	fill(themeColor('--color-background-lighter'), before, length - after);

	context.fillStyle = context.strokeStyle = themeColor('--color-text-light');
	context.font = '10px system-ui, sans-serif';
	context.textAlign = 'center';
	context.textBaseline = 'middle';
	const inUnits = unit.length * pixels;
	// Where units are short, only some have a number, and fewer marks stand between.
	const step = Math.ceil(NUMBER_ROOM / inUnits);
	const marks = step === 1 && inUnits / unit.parts >= MARK_ROOM ? unit.parts : 2;
	const distance = (unit.length * step) / marks;
	const first = Math.ceil(Math.max(0, -start / pixels) / distance - before / distance);
	const last = Math.floor(Math.min(length, (visible - start) / pixels) / distance - before / distance);
	context.beginPath();
	for (let mark = first; mark <= last; mark++) {
		const x = start + (before + mark * distance) * pixels;
		if (mark % marks) {
			const height = (2 * mark) % marks ? 3 : 6;
			context.moveTo(Math.round(x) + 0.5, (width - height) / 2);
			context.lineTo(Math.round(x) + 0.5, (width + height) / 2);
		} else if (mark) {
			context.save();
			context.translate(x, width / 2);
			if (isTurned) context.rotate(-Math.PI / 2);
			context.fillText(String(Math.abs(mark / marks) * step), 0, 0);
			context.restore();
		}
	}
	context.stroke();
}

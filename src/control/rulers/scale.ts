/** Draws the scale of a ruler: the page and its margins, with a mark for each part of an inch or centimetre. */

/** How long it is in hundredths of a millimetre, and how many marks it has. */
export interface Unit {
	length: number;
	parts: number;
}

/** Lengths are hundredths of a millimetre. */
export interface PageOnRuler {
	length: number;
	/** The margins. The numbers count from the first. */
	before: number;
	after: number;
}

/** CSS pixels between two numbers, and between two marks. */
const NUMBER_ROOM = 24;
const MARK_ROOM = 5;
/** The ruler's width, and what stays free at its edges. */
const WIDTH = 23;
const EDGE = 4;

/** `pixels` are those of a hundredth of a millimetre. */
export function drawScale(
	svg: SVGSVGElement,
	{ length, before, after }: PageOnRuler,
	pixels: number,
	unit: Unit,
	isDownwards: boolean,
): void {
	/** From a place along the ruler and one across it. */
	const point = (along: number, across: number) => (isDownwards ? [across, along] : [along, across]);
	const band = (kind: string, from: number, to: number) => {
		const [x, y] = point(from * pixels, EDGE);
		const [width, height] = point(Math.max(0, to - from) * pixels, WIDTH - 2 * EDGE);
		return element('rect', { class: kind, x, y, width, height });
	};

	const inUnits = unit.length * pixels;
	// Where units are short, only some have a number, and fewer marks stand between.
	const step = Math.ceil(NUMBER_ROOM / inUnits);
	const marks = step === 1 && inUnits / unit.parts >= MARK_ROOM ? unit.parts : 2;
	const distance = (unit.length * step) / marks;
	const numbers: SVGElement[] = [];
	let lines = '';
	for (let mark = Math.ceil(-before / distance); mark * distance <= length - before; mark++) {
		const along = (before + mark * distance) * pixels;
		if (mark % marks) {
			const reach = (2 * mark) % marks ? 1.5 : 3;
			const place = Math.round(along) + 0.5;
			lines += `M${point(place, WIDTH / 2 - reach)}L${point(place, WIDTH / 2 + reach)}`;
		} else if (mark) {
			const [x, y] = point(along, WIDTH / 2);
			const number = element('text', { x, y });
			number.textContent = String(Math.abs(mark / marks) * step);
			numbers.push(number);
		}
	}
	svg.replaceChildren(
		band('page', 0, length),
		band('text', before, length - after),
		element('path', { d: lines }),
		...numbers,
	);
}

function element(name: string, attributes: Record<string, string | number>): SVGElement {
	const created = document.createElementNS('http://www.w3.org/2000/svg', name);
	for (const [key, value] of Object.entries(attributes)) created.setAttribute(key, String(value));
	return created;
}

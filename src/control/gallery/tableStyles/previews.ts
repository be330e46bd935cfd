/**
 * Pictures of table styles, drawn from their colours alone: a header above four rows, with short lines for what stands
 * in the cells. Families of styles look different, and so do some of their numbers.
 */

import { getBodyContrastStroke, getContrastStroke, strengthenColor } from './colors';

/** Where a row begins and ends, and where its text stands. */
type Place = readonly [top: number, bottom: number, text: number];

/** The header and the four rows. */
type Rows = readonly [Place, Place, Place, Place, Place];

/**
 * The gap from 8.5 to 9 is just the width of the line below the header. Later rows begin a little
 * above the end of the one before and cover it, so they have to be drawn from top to bottom.
 */
const linedRows: Rows = [
	[3.5, 8.5, 6.18884],
	[9, 14, 11.0564],
	[13.5, 18.5, 15.8564],
	[18.4, 23.4, 20.7563],
	[23.3, 28.3, 25.8051],
];
/**
 * The last row ends at the outer edge of the frame, whose line covers 28.6 to 29.
 */
const columnRows: Rows = [
	[3.29999, 8.79999, 6.1438],
	[8.70001, 13.7, 11.0564],
	[13.5, 18.5, 15.8564],
	[18.4, 23.4, 20.7563],
	[23.3, 29.00001, 26.1909],
];
const framedRows: Rows = [
	[3.29999, 8.79999, 6.1438],
	[8.70001, 13.7, 11.0564],
	[13.6, 18.6, 15.9564],
	[18.4, 23.6, 20.8606],
	[23.3, 28.8, 25.4505],
];
/**
 * The gap below the header is for a line twice as thick, from 8 to 9.
 */
const darkRows: Rows = [
	[2.95, 7.95, 5.51251],
	[8.70001, 13.70001, 11.0564],
	[13.5, 18.5, 15.8564],
	[18.4, 23.4, 20.7563],
	[23.3, 28.3, 25.8051],
];
const customRows: Rows = [
	[3, 8.5, 5.8],
	[8.7, 13.7, 11.1],
	[13.5, 18.5, 15.9],
	[18.4, 23.4, 20.8],
	[23.3, 28.3, 25.8],
];

/**
 * Numbers 1 to 7 have lines only, 8 to 14 a frame and a filled header, and all others, 0 too, a
 * full grid. The header colour shows only in the second family.
 */
export function lightTableStyleSvg(
	headerColor: string,
	bodyColor: string,
	stripeColor: string,
	lightStyleIndex: number,
): string {
	const accent = strengthenColor(stripeColor, 0.25);
	const fills = [bodyColor, stripeColor, bodyColor, stripeColor, bodyColor];
	if (isBetween(1, lightStyleIndex, 7))
		return lined(bodyColor, accent, rows(linedRows, fills, accent, accent));
	if (isBetween(8, lightStyleIndex, 14)) {
		// Body rows shrink to a strip of 0.5 at their lower edge, as from 13.2 to 13.7 for the
		// first, while their text keeps its place. The last row needs no strip, as the frame
		// closes it.
		const [header, ...body] = columnRows;
		return picture(
			area(1.7, 3.2, 30.3, 28.8, 'white'),
			row(header, headerColor, 'white'),
			...body.slice(0, 3).map(([, bottom, text]) => row([bottom - 0.5, bottom, text], headerColor, 'black')),
			marks(25.8051, 'black'),
			frame(headerColor),
		);
	}
	// The grid comes after the rows, which would otherwise cover it.
	return picture(
		area(1.7, 3.2, 30.3, 28.8, bodyColor),
		...rows(columnRows, fills, 'black', 'black'),
		columns(accent),
		rule(1.7, 30.3, 8.75, accent),
		frame(accent),
	);
}

/**
 * Numbers outside 1 to 21, 0 among them, get the last picture, with column lines and a frame in
 * the accent.
 */
export function mediumTableStyleSvg(
	headerColor: string,
	bodyColor: string,
	stripeColor: string,
	mediumStyleIndex: number,
): string {
	const accent = strengthenColor(stripeColor, 0.45);
	const fills = [headerColor, stripeColor, bodyColor, stripeColor, bodyColor];
	const ground = area(1.7, 3.2, 30.3, 28.8, 'white');
	if (isBetween(1, mediumStyleIndex, 7)) {
		return picture(ground, ...rows(framedRows, fills, 'white', 'black'), frame(accent));
	}
	if (isBetween(8, mediumStyleIndex, 15)) {
		const table = rows(columnRows, fills, 'white', 'black');
		return picture(ground, ...table, columns('white'), rule(1.7, 30.3, 8.75, 'white'));
	}
	if (isBetween(16, mediumStyleIndex, 21)) {
		return lined('white', 'black', rows(linedRows, fills, 'white', 'black'));
	}
	return picture(ground, ...rows(columnRows, fills, 'black', 'black'), columns(accent), frame(accent));
}

/**
 * The two limits overlap: 1 to 7 have white text throughout, 8 to 11 only in the header, and the
 * others none. Number 9 so has a white header text, black text below and a line in the stripe's
 * colour.
 */
export function darkTableStyleSvg(
	headerColor: string,
	bodyColor: string,
	firstRowStripe: string,
	styleIndex: number,
): string {
	const fills = [headerColor, firstRowStripe, bodyColor, firstRowStripe, bodyColor];
	const headerText = isBetween(1, styleIndex, 11) ? 'white' : 'black';
	const isDarkest = isBetween(1, styleIndex, 7);
	return picture(
		area(1.5, 2.95, 30.5, 28.3, 'white'),
		...rows(darkRows, fills, headerText, isDarkest ? 'white' : 'black'),
		rule(1.5, 30.5, 8.5, isDarkest ? 'white' : firstRowStripe, 1),
	);
}

/** Of people's own styles. */
export function customTableStyleSvg(
	headerColor: string,
	firstRowStripe: string,
	secondRowStripe: string,
): string {
	const fills = [headerColor, firstRowStripe, secondRowStripe, firstRowStripe, secondRowStripe];
	// Both kinds of rows share one text colour, chosen by their average brightness.
	const text = getBodyContrastStroke(firstRowStripe, secondRowStripe);
	return picture(...rows(customRows, fills, getContrastStroke(headerColor), text));
}

/**
 * Both ends belong to the range, and the number tested stands in the middle.
 */
function isBetween(first: number, index: number, last: number): boolean {
	return first <= index && index <= last;
}

// --- What the pictures are made of

function picture(...shapes: string[]): string {
	// Shapes are painted in the order given, later ones on top. Without `fill="none"` the closed
	// path of a frame would be filled black and hide the table.
	return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32" fill="none">${shapes.join('')}</svg>`;
}

/** Lines above and below the table and its header. */
function lined(ground: string, color: string, [header, ...body]: string[]): string {
	// Takes the header off the other rows so that its line is painted between them.
	return picture(
		area(1.5, 3.35, 30.5, 28.45, ground),
		rule(1.5, 30.4942, 3.34998, color),
		header,
		rule(1.5, 30.5, 8.75, color),
		...body,
		rule(1.5, 30.4942, 28.45, color),
	);
}

/**
 * The fills go by place, so there must be five, the header's first.
 */
function rows(places: Rows, fills: string[], headerText: string, text: string): string[] {
	return places.map((place, at) => row(place, fills[at], at ? text : headerText));
}

function row([top, bottom, text]: Place, fill: string, textColor: string): string {
	return area(1.5, top, 30.5, bottom, fill) + marks(text, textColor);
}

function area(left: number, top: number, right: number, bottom: number, fill: string): string {
	return `<path fill="${fill}" d="M${left} ${top}H${right}V${bottom}H${left}z"/>`;
}

function marks(y: number, color: string): string {
	// The marks are 3 wide and stand in the middle of columns of 5.8: the first column goes from
	// 1.5 to 7.3, its mark from 2.9 to 5.9.
	const lines = [2.9, 8.7, 14.5, 20.3, 26.1].map((left) => `M${left} ${y}h3`);
	return stroke(lines.join(''), color);
}

function rule(left: number, right: number, y: number, color: string, width?: number): string {
	return stroke(`M${left} ${y}H${right}`, color, width);
}

function columns(color: string): string {
	return stroke([7.3, 13.1, 18.9, 24.7].map((x) => `M${x} 3.2V28.8`).join(''), color);
}

function frame(color: string): string {
	// A line of 0.4 around 1.7 covers 1.5 to 1.9, so its outer edge meets that of the rows.
	return stroke('M1.7 3.2H30.3V28.8H1.7z', color, 0.4);
}

function stroke(path: string, color: string, width = 0.5): string {
	return `<path stroke="${color}" stroke-width="${width}" d="${path}"/>`;
}

/**
 * The signs that show which part of all values a cell belongs to. Each is drawn in a square of one by one; what lies in two of
 * its outlines is left out.
 */

export type Point = readonly [x: number, y: number];
type Shape = readonly (readonly Point[])[];

const [GREEN, YELLOW, RED, BLUE, GREY] = ['#4CAF6D', '#F5C242', '#E05C4F', '#4A90D9', '#8A929C'];

const rectangle = (left: number, top: number, right: number, bottom: number): Point[] => [
	[left, top],
	[right, top],
	[right, bottom],
	[left, bottom],
];

/** A part of a circle from its top, clockwise. */
function disc(radius: number, part = 1): Point[] {
	const steps = 24 * part;
	const edge = Array.from({ length: steps + 1 }, (_, step): Point => {
		const angle = (step * Math.PI) / 12;
		return [0.5 + radius * Math.sin(angle), 0.5 - radius * Math.cos(angle)];
	});
	return part < 1 ? [...edge, [0.5, 0.5]] : edge;
}

const arrow: Point[] = [
	[0.5, 0],
	[1, 0.5],
	[0.68, 0.5],
	[0.68, 1],
	[0.32, 1],
	[0.32, 0.5],
	[0, 0.5],
];

function turned(degrees: number): Shape {
	const [sin, cos] = [Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180)];
	return [
		arrow.map(([x, y]): Point => {
			const [across, down] = [x - 0.5, y - 0.5];
			return [0.5 + across * cos - down * sin, 0.5 + across * sin + down * cos];
		}),
	];
}

const [up, rising, level, falling, down] = [0, 45, 90, 135, 180].map(turned);
const light: Shape = [disc(0.5)];
const flag: Shape = [
	[
		[0.1, 0],
		[0.95, 0.3],
		[0.25, 0.6],
		[0.25, 1],
		[0.1, 1],
	],
];
const triangle: Shape = [
	[
		[0.5, 0.05],
		[1, 0.95],
		[0, 0.95],
	],
];
const diamond: Shape = [
	[
		[0.5, 0],
		[1, 0.5],
		[0.5, 1],
		[0, 0.5],
	],
];
const tick: Shape = [
	[
		[0, 0.55],
		[0.15, 0.4],
		[0.38, 0.62],
		[0.85, 0.1],
		[1, 0.25],
		[0.38, 0.95],
	],
];
const exclamation: Shape = [rectangle(0.38, 0, 0.62, 0.65), rectangle(0.38, 0.77, 0.62, 1)];
const cross: Shape = [
	[
		[0.15, 0],
		[0.5, 0.35],
		[0.85, 0],
		[1, 0.15],
		[0.65, 0.5],
		[1, 0.85],
		[0.85, 1],
		[0.5, 0.65],
		[0.15, 1],
		[0, 0.85],
		[0.35, 0.5],
		[0, 0.15],
	],
];
/** So many of four columns are filled. */
const rating = (count: number): Shape =>
	[0, 1, 2, 3].map((at) => rectangle(at / 4, at < count ? 0.75 - at / 4 : 0.9, at / 4 + 0.19, 1));
const quarters = (count: number): Shape => [
	disc(0.5),
	...(count < 4 ? [disc(0.4)] : []),
	...(count && count < 4 ? [disc(0.4, count / 4)] : []),
];

/** In the order of the gallery, each from the greatest values to the least. */
export const setsOfSigns: readonly { shapes: readonly Shape[]; colours: readonly string[] }[] = [
	{ shapes: [up, level, down], colours: [GREEN, YELLOW, RED] },
	{ shapes: [up, level, down], colours: [GREY] },
	{ shapes: [flag, flag, flag], colours: [GREEN, YELLOW, RED] },
	{ shapes: [light, light, light], colours: [GREEN, YELLOW, RED] },
	{ shapes: [light, triangle, diamond], colours: [GREEN, YELLOW, RED] },
	{ shapes: [tick, exclamation, cross], colours: [GREEN, YELLOW, RED] },
	{ shapes: [up, rising, falling, down], colours: [GREEN, YELLOW, YELLOW, RED] },
	{ shapes: [up, rising, falling, down], colours: [GREY] },
	{ shapes: [light, light, light, light], colours: [GREEN, YELLOW, RED, GREY] },
	{ shapes: [4, 3, 2, 1].map(rating), colours: [BLUE] },
	{ shapes: [up, rising, level, falling, down], colours: [GREEN, YELLOW, YELLOW, YELLOW, RED] },
	{ shapes: [4, 3, 2, 1, 0].map(quarters), colours: [GREY] },
];

/**
 * A picture made of triangles, the nearest in front. The server has no graphics card, so each of its points is worked out
 * here.
 */

import { type Canvas, createCanvas } from '@napi-rs/canvas';

/** On the picture, from 0 to 1, with a depth and the fourth value of its perspective. */
export interface Corner {
	x: number;
	y: number;
	depth: number;
	w: number;
	/** Runs over the triangle, for its `Shade`. */
	value: number[];
}

/** The colour of a point, from 0 to 1, goes into `color`. */
export type Shade = (a: number, b: number, c: number, color: Float64Array) => void;

/** Larger pictures have one point for each pixel, smaller ones four. */
const MOST_SMOOTH_PIXELS = 1_500_000;

/** So many times the picture may be covered. Only what is larger than anybody could mean comes to that. */
const MOST_COVERS = 20;
/** Points that are always drawn: small pictures may have as many faces as large ones. */
const LEAST_POINTS = 10_000_000;
/** Points for which a row of a triangle counts, however short it is. */
const ROW = 8;

export class Raster {
	private readonly width: number;
	private readonly height: number;
	private readonly depths: Float32Array;
	/** Red, green, blue and opacity; colours are multiplied by it. */
	private readonly colors: Float32Array;
	private readonly color = new Float64Array(3);
	private pointsLeft: number;
	/** Of a triangle on one row: from where to where. */
	private readonly span = new Float64Array(2);

	constructor(
		private readonly pixelsAcross: number,
		private readonly pixelsDown: number,
	) {
		const perPixel = pixelsAcross * pixelsDown > MOST_SMOOTH_PIXELS ? 1 : 2;
		this.width = pixelsAcross * perPixel;
		this.height = pixelsDown * perPixel;
		this.pointsLeft = Math.max(LEAST_POINTS, MOST_COVERS * this.width * this.height);
		this.depths = new Float32Array(this.width * this.height).fill(Infinity);
		this.colors = new Float32Array(this.width * this.height * 4);
	}

	/** What can be seen through hides nothing. */
	draw(a: Corner, b: Corner, c: Corner, shade: Shade, opacity: number): void {
		const { width, height, depths, colors, color, span } = this;
		// In points of the picture, whose middles count.
		const [ax, bx, cx] = [a.x * width - 0.5, b.x * width - 0.5, c.x * width - 0.5];
		const [ay, by, cy] = [a.y * height - 0.5, b.y * height - 0.5, c.y * height - 0.5];
		const area = (bx - ax) * (cy - ay) - (by - ay) * (cx - ax);
		if (!area || !Number.isFinite(area)) return;
		const left = Math.max(0, Math.ceil(Math.min(ax, bx, cx)));
		const right = Math.min(width - 1, Math.floor(Math.max(ax, bx, cx)));
		const top = Math.max(0, Math.ceil(Math.min(ay, by, cy)));
		const bottom = Math.min(height - 1, Math.floor(Math.max(ay, by, cy)));
		const [a0, a1, a2] = a.value;
		const [b0, b1, b2] = b.value;
		const [c0, c1, c2] = c.value;
		// Millions of points go through here: nothing is made for any of them.
		for (let y = top; y <= bottom; y++) {
			// Of a long thin triangle, only a few of the points around it.
			span[0] = Infinity;
			span[1] = -Infinity;
			widen(span, y, ax, ay, bx, by);
			widen(span, y, bx, by, cx, cy);
			widen(span, y, cx, cy, ax, ay);
			const isOnACorner = span[0] > span[1];
			const first = isOnACorner ? left : Math.max(left, Math.floor(span[0]));
			const last = isOnACorner ? right : Math.min(right, Math.ceil(span[1]));
			this.pointsLeft -= ROW + Math.max(0, last - first);
			if (this.pointsLeft < 0) return;
			for (let x = first; x <= last; x++) {
				const ofA = ((bx - x) * (cy - y) - (by - y) * (cx - x)) / area;
				if (ofA < 0) continue;
				const ofB = ((cx - x) * (ay - y) - (cy - y) * (ax - x)) / area;
				if (ofB < 0) continue;
				const ofC = 1 - ofA - ofB;
				if (ofC < 0) continue;
				const at = y * width + x;
				const depth = ofA * a.depth + ofB * b.depth + ofC * c.depth;
				if (depth >= depths[at]) continue;
				const fromA = ofA / a.w;
				const fromB = ofB / b.w;
				const fromC = ofC / c.w;
				const sum = fromA + fromB + fromC;
				shade(
					(fromA * a0 + fromB * b0 + fromC * c0) / sum,
					(fromA * a1 + fromB * b1 + fromC * c1) / sum,
					(fromA * a2 + fromB * b2 + fromC * c2) / sum,
					color,
				);
				const of = 4 * at;
				const kept = 1 - opacity;
				colors[of] = color[0] * opacity + colors[of] * kept;
				colors[of + 1] = color[1] * opacity + colors[of + 1] * kept;
				colors[of + 2] = color[2] * opacity + colors[of + 2] * kept;
				colors[of + 3] = opacity + colors[of + 3] * kept;
				if (opacity === 1) depths[at] = depth;
			}
		}
	}

	toCanvas(): Canvas {
		const { width, height, colors } = this;
		const points = createCanvas(width, height);
		const context = points.getContext('2d');
		const image = context.createImageData(width, height);
		const { data } = image;
		for (let at = 0; at < colors.length; at += 4) {
			const opacity = colors[at + 3];
			if (!opacity) continue;
			for (let channel = at; channel < at + 3; channel++) data[channel] = (255 * colors[channel]) / opacity;
			data[at + 3] = 255 * opacity;
		}
		context.putImageData(image, 0, 0);
		const canvas = createCanvas(this.pixelsAcross, this.pixelsDown);
		canvas.getContext('2d').drawImage(points, 0, 0, this.pixelsAcross, this.pixelsDown);
		return canvas;
	}
}

/** By where the edge between two corners crosses the row. */
function widen(span: Float64Array, row: number, ax: number, ay: number, bx: number, by: number): void {
	if (ay <= row === by <= row) return;
	const x = ax + ((row - ay) / (by - ay)) * (bx - ax);
	span[0] = Math.min(span[0], x);
	span[1] = Math.max(span[1], x);
}

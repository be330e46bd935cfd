/**
 * Has the next picture of a slide drawn only where the clip of its state is open, and not where its videos lie. Both are
 * marked in the stencil buffer first.
 */

import type { ClipPiece, ObjectClip } from '../../app/vector/slides/drawStates';
import type { ReadonlyQuad } from '../../geometry/SimpleRectangle';
import type { Transform } from '../renderer/SlideQuadsGl';
import type { VectorSlideLayers } from './VectorSlideLayers';

/**
 * Each mark has a bit of its own, so that one can be written without touching the others and all
 * can be compared in a single test.
 */
const FRAME = 1;
/** Each triangle turns it: what lies in a piece has an odd number of them. */
const PIECES = 2;
/**
 * Never part of the reference value, so a pixel with this bit fails the test with or without a
 * clip.
 */
const HOLES = 4;
const ALL = 0xff;

/** Of a full circle. */
const CIRCLE_SEGMENTS = 64;
const TURN = 2 * Math.PI;

type ToPixels = (x: number, y: number) => readonly [x: number, y: number];

/** Places lie where the quads have the same ones. */
export const stencilVertexShader = `#version 300 es
in vec2 a_pixel;
uniform vec2 u_canvas;
uniform float u_yDirection;
void main() {
	vec2 place = 2.0 * a_pixel / u_canvas - 1.0;
	gl_Position = vec4(place.x, -u_yDirection * place.y, 0.0, 1.0);
}
`;

/**
 * Only the covered pixels matter: colours are masked off while the marks are drawn.
 */
export const stencilFragmentShader = `#version 300 es
precision mediump float;
out vec4 outColor;
void main() {
	outColor = vec4(0.0);
}
`;

export const stencil = {
	/** `stateTransform` is that of the picture. Afterwards `_stopStencil`. */
	_stencil(
		this: VectorSlideLayers,
		clip: ObjectClip | undefined,
		holes: readonly ReadonlyQuad[],
		stateTransform: Transform,
	): void {
		const { stencilProgram: program, canvasWidth, canvasHeight } = this;
		const gl = this.context.getGl()!;
		gl.enable(gl.STENCIL_TEST);
		// Clearing obeys the stencil mask, so it has to be open first, or marks of the picture
		// before would remain.
		gl.stencilMask(ALL);
		gl.clearStencil(0);
		gl.clear(gl.STENCIL_BUFFER_BIT);
		gl.colorMask(false, false, false, false);
		gl.useProgram(program);
		gl.bindVertexArray(this.stencilArray);
		gl.uniform2f(gl.getUniformLocation(program, 'u_canvas'), canvasWidth, canvasHeight);
		gl.uniform1f(gl.getUniformLocation(program, 'u_yDirection'), this.quads.yDirection);
		gl.bindBuffer(gl.ARRAY_BUFFER, this.stencilBuffer);
		let reference = 0;
		if (clip) {
			const toPixels = this._clipToPixels(clip.transform, stateTransform);
			this._mark(FRAME, gl.REPLACE, fan(cornersOf(clip.frame), toPixels));
			const pieces = clip.pieces.flatMap((piece) => pieceFan(piece, toPixels));
			if (pieces.length) this._mark(PIECES, gl.INVERT, pieces);
			// A pixel in the frame and in one piece holds 3, in the frame alone 1. So 3 shows the
			// pieces and 1 what they leave free. Without any pieces, an inverted clip shows the
			// whole frame and a plain one nothing.
			reference = clip.inverted ? FRAME : FRAME | PIECES;
		}
		if (holes.length) {
			// Holes are in pixels already and take just the picture's transform, while the clip is
			// in twips and is scaled as well.
			const toPixels = transformBy(stateTransform);
			const triangles = holes.flatMap((hole) => fan(cornersOf(hole), toPixels));
			this._mark(HOLES, gl.REPLACE, triangles);
		}
		gl.colorMask(true, true, true, true);
		// The picture must not change the marks it is tested against. The stencil's own program
		// and vertex array are still bound here, so the picture's have to be set after this.
		gl.stencilMask(0);
		gl.stencilOp(gl.KEEP, gl.KEEP, gl.KEEP);
		gl.stencilFunc(gl.EQUAL, reference, clip ? FRAME | PIECES | HOLES : HOLES);
	},

	_mark(this: VectorSlideLayers, bit: number, operation: number, triangles: readonly number[]): void {
		const gl = this.context.getGl()!;
		// Every pixel passes. REPLACE writes the reference and INVERT flips what is there, but the
		// mask lets only this bit through. The program and the buffer must be bound by then, as
		// `_stencil` does.
		gl.stencilFunc(gl.ALWAYS, bit, ALL);
		gl.stencilMask(bit);
		gl.stencilOp(gl.KEEP, gl.KEEP, operation);
		gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(triangles), gl.STREAM_DRAW);
		gl.drawArrays(gl.TRIANGLES, 0, triangles.length / 2);
	},

	_stopStencil(this: VectorSlideLayers): void {
		const gl = this.context.getGl()!;
		gl.disable(gl.STENCIL_TEST);
		// The mask was left at 0, and with that a later clear of the stencil would do nothing.
		gl.stencilMask(ALL);
	},

	/** The clip lies on the object, and goes with it. */
	_clipToPixels(
		this: VectorSlideLayers,
		[a, b, c, d, e, f]: ObjectClip['transform'],
		stateTransform: Transform,
	): ToPixels {
		const { scaleX, scaleY } = this;
		const move = transformBy(stateTransform);
		// The clip's own transform works in twips, then comes the scale to pixels, then the move
		// of the picture; the order matters, as the offsets have different units.
		return (x, y) => move((a * x + c * y + e) * scaleX, (b * x + d * y + f) * scaleY);
	},
};

function transformBy(m: Transform): ToPixels {
	// The matrix is stored by columns, so 6 and 7 hold the shift. Its last row is ignored, which
	// is right only without perspective.
	return (x, y) => [m[0] * x + m[3] * y + m[6], m[1] * x + m[4] * y + m[7]];
}

/**
 * In order around the outline; `fan` would not fill the rectangle if two corners were swapped.
 */
function cornersOf([x, y, width, height]: ReadonlyQuad): number[] {
	return [x, y, x + width, y, x + width, y + height, x, y + height];
}

/** Triangles from the first corner to each side. */
export function fan(corners: readonly number[], toPixels: ToPixels): number[] {
	const points: (readonly [number, number])[] = [];
	for (let i = 0; i + 1 < corners.length; i += 2) points.push(toPixels(corners[i], corners[i + 1]));
	// Four corners give two triangles, fewer than three give none. In a hollow polygon triangles
	// overlap, and INVERT cancels what lies outside; with REPLACE the shape has to be convex.
	return points.slice(1, -1).flatMap((point, i) => [...points[0], ...point, ...points[i + 2]]);
}

function pieceFan({ rectangle, polygon, ellipse, slice }: ClipPiece, toPixels: ToPixels): number[] {
	if (rectangle) return fan(cornersOf(rectangle), toPixels);
	if (polygon) return fan(polygon, toPixels);
	if (ellipse) {
		const [x, y, radiusX, radiusY] = ellipse;
		const angles = Array.from({ length: CIRCLE_SEGMENTS }, (_, k) => (TURN * k) / CIRCLE_SEGMENTS);
		const corners = angles.flatMap((angle) => [x + radiusX * Math.cos(angle), y + radiusY * Math.sin(angle)]);
		return fan(corners, toPixels);
	}
	if (!slice) return [];
	const [x, y, radius, start, end] = slice;
	// A quarter turn takes 16 steps and so 17 points on the arc. At least one step is needed, as
	// an empty slice would otherwise divide by zero. The end may also lie before the start.
	const steps = Math.max(1, Math.ceil((Math.abs(end - start) / TURN) * CIRCLE_SEGMENTS));
	const angles = Array.from({ length: steps + 1 }, (_, k) => start + ((end - start) * k) / steps);
	const corners = angles.flatMap((angle) => [x + radius * Math.cos(angle), y + radius * Math.sin(angle)]);
	return fan([x, y, ...corners], toPixels);
}

/** The last slide folds into a paper dart and flies away. */

import type { Place } from '../pieces';
import { flight } from './flight';
import { project, WorldTransition } from './WorldTransition';

type Point = readonly [x: number, y: number, z: number];
type Side = -1 | 1;
/**
 * Undefined means that the piece is gone and is not drawn.
 */
type Fold = (side: Side, time: number) => DOMMatrix | undefined;

/** Where the dart is pointed, and where its keel ends left and right of the middle of the lower edge. */
const APEX: Place = [0.5, 0];
/**
 * As a part of the width of the slide.
 */
const KEEL = 0.14;
const ATTRIBUTES = [
	['a_position', 3],
	['a_texCoord', 2],
	['a_light', 1],
] as const;
/** The darkest that paper gets. */
const SHADE = 0.45;

/**
 * The paper is folded here and not on the graphics card: each frame computes all corners anew,
 * with their light, and uploads them. The shaders only project and shade them.
 */
export class AirplaneTransition extends WorldTransition {
	override getVertexShader(): string {
		return `#version 300 es
precision highp float;
in vec3 a_position;
in vec2 a_texCoord;
in float a_light;
out vec2 v_texCoord;
out float v_light;
${project}
void main() {
	v_texCoord = a_texCoord;
	v_light = a_light;
	gl_Position = project(a_position);
}
`;
	}

	override getFragmentShader(): string {
		return `#version 300 es
precision mediump float;
uniform sampler2D slideTexture;
in vec2 v_texCoord;
in float v_light;
out vec4 outColor;
void main() {
	outColor = vec4(texture(slideTexture, v_texCoord).rgb * v_light, 1.0);
}
`;
	}

	override initBuffers(): void {
		// Without corners yet, this sets up the buffer and the layout of six numbers a corner. The
		// draw method later fills the same buffer, so the layout stays valid.
		this.uploadMesh(new Float32Array(), ATTRIBUTES);
	}

	protected override drawFlat(): void {
		const corners: Place[] = [
			[0, 0],
			[1, 0],
			[0, 1],
			[1, 0],
			[1, 1],
			[0, 1],
		];
		// The resting slide is fully lit.
		const mesh = corners.flatMap((corner) => [...this.toWorld(corner), ...corner, 1]);
		this.draw(mesh, this.enteringSlide);
	}

	protected override drawMoving(time: number): void {
		const dart = this.dartAt(time);
		const pieces = this.pieces().flatMap(({ corners, fold }) =>
			([-1, 1] as const).flatMap((side) => {
				const folded = fold(side, time);
				if (!folded) return [];
				// The fold acts first, on the flat sheet, and then the whole dart is moved.
				const matrix = dart.multiply(folded);
				const places = corners(side);
				const points = places.map((place) => transform(matrix, this.toWorld(place)));
				// One light for all three corners, so a piece is shaded evenly and the folds show
				// as edges.
				const light = lightOn(points);
				return points.flatMap((point, i) => [...point, ...places[i], light]);
			}),
		);
		this.draw(pieces, this.leavingSlide);
	}

	private draw(mesh: number[], texture: WebGLTexture | null | undefined): void {
		const { gl } = this;
		this.bindSlide(texture);
		// The vertex array doesn't remember this binding, so it is needed before each upload.
		gl.bindBuffer(gl.ARRAY_BUFFER, this.positionBuffer);
		gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(mesh), gl.STREAM_DRAW);
		gl.drawArrays(gl.TRIANGLES, 0, mesh.length / 6);
	}

	private toWorld([x, y]: Place): Point {
		// The height goes from -1 to 1 and the width from -aspect to aspect, so that turning a
		// piece doesn't distort it.
		return [(2 * x - 1) * this.aspect, 1 - 2 * y, 0];
	}

	/** The sheet has a keel in the middle, wings beside it, and flaps that fall off. */
	private pieces(): { corners: (side: Side) => Place[]; fold: Fold }[] {
		const apex = this.toWorld(APEX);
		const keelEnd = (side: Side): Place => [0.5 + KEEL * side, 1];
		const wingEnd = (side: Side): Place => [0.5 + 0.5 * side, 1];
		// Folding begins at 0.18, while the flaps are still falling until 0.26.
		const folded = (time: number) => phase(time, 0.18, 0.4);
		// Both halves of the keel come up to 88 degrees, so they nearly touch.
		const keel = (side: Side, time: number) =>
			aroundLine(apex, this.toWorld([0.5, 1]), side * 88 * folded(time));
		return [
			{ corners: (side) => [APEX, keelEnd(side), [0.5, 1]], fold: keel },
			{
				corners: (side) => [APEX, wingEnd(side), keelEnd(side)],
				// The wing first bends back about its edge with the keel, then goes along with the
				// keel's own turn. That keeps both joined, and leaves the wing about 13 degrees
				// from flat.
				fold: (side, time) =>
					keel(side, time).multiply(aroundLine(apex, this.toWorld(keelEnd(side)), -side * 75 * folded(time))),
			},
			{
				corners: (side) => [APEX, [0.5 + 0.5 * side, 0], wingEnd(side)],
				fold: (side, time) => this.flapAt(apex, this.toWorld(wingEnd(side)), side, phase(time, 0, 0.26)),
			},
		];
	}

	private flapAt(apex: Point, corner: Point, side: Side, done: number): DOMMatrix | undefined {
		if (done >= 1) return undefined;
		const [x, y] = [corner[0] - apex[0], corner[1] - apex[1]];
		const length = Math.hypot(x, y);
		// Of the two directions square to the edge, this picks the one away from the wing, on the
		// left as on the right.
		const outwards = side * Math.sign(y) || 1;
		// Divided by the length of the edge, so the flap moves by 1.5 times done squared whatever
		// the aspect. Half way it is 0.375 off to the side, 0.75 nearer and turned by 35 degrees.
		const push = (1.5 * done * done) / length;
		return new DOMMatrix()
			.translateSelf(y * outwards * push, -x * outwards * push, 1.5 * done)
			.multiplySelf(aroundLine(apex, corner, -side * 70 * done));
	}

	private dartAt(time: number): DOMMatrix {
		const { screenX, screenY, depth, yaw, pitch, roll } = flight(time);
		// What is nearer to the eye looks further from the middle. This factor makes up for it, so
		// the dart appears at its place on the screen at any depth: it is 1 at depth 0, and 0.5
		// half way to the eye.
		const nearness = (WorldTransition.eyeDistance - depth) / WorldTransition.eyeDistance;
		// Read from the end: the centre of the sheet without its flaps, a third below the middle,
		// moves to the origin. So roll, pitch and yaw turn the dart about its own centre before it
		// is put in place.
		return new DOMMatrix()
			.translateSelf((2 * screenX - 1) * this.aspect * nearness, (1 - 2 * screenY) * nearness, depth)
			.rotateAxisAngleSelf(0, 0, 1, yaw)
			.rotateAxisAngleSelf(1, 0, 0, pitch)
			.rotateAxisAngleSelf(0, 1, 0, roll)
			.translateSelf(0, 1 / 3, 0);
	}
}

function phase(time: number, start: number, end: number): number {
	// Held between 0 and 1 and then eased: from 0.18 to 0.4, time 0.235 is a quarter of the way
	// and gives about 0.16.
	const done = Math.max(0, Math.min((time - start) / (end - start), 1));
	return done * done * (3 - 2 * done);
}

function aroundLine(from: Point, to: Point, degrees: number): DOMMatrix {
	const [x, y, z] = from;
	return new DOMMatrix()
		.translateSelf(x, y, z)
		.rotateAxisAngleSelf(to[0] - x, to[1] - y, to[2] - z, degrees)
		.translateSelf(-x, -y, -z);
}

function transform(matrix: DOMMatrix, [x, y, z]: Point): Point {
	const point = matrix.transformPoint({ x, y, z });
	return [point.x, point.y, point.z];
}

/** From where one looks, on either side of the paper. */
function lightOn([a, b, c]: readonly Point[]): number {
	const [ux, uy, uz] = b.map((value, i) => value - a[i]);
	const [vx, vy, vz] = c.map((value, i) => value - a[i]);
	// Square to the face; its length doesn't matter, as it is divided out below.
	const normal = [uy * vz - uz * vy, uz * vx - ux * vz, ux * vy - uy * vx];
	// A face seen straight on gets 1, one tilted by 60 degrees 0.725, and one seen from its edge
	// 0.45. The 1 avoids dividing by zero when the corners lie on one line.
	return SHADE + ((1 - SHADE) * Math.abs(normal[2])) / (Math.hypot(...normal) || 1);
}

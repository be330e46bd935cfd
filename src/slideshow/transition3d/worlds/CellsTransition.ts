/** The slide breaks into many small cells, each of which turns over in its own time and shows the next slide. */

import type { TransitionParameters } from '../../transition/TransitionParameters';
import type { Place } from '../pieces';
import { Transition3d } from '../Transition3d';
import { permutation256 } from './noise';

/** Places are parts of the slide, from its top left. */
export interface Cell {
	middle: Place;
	corners: readonly Place[];
}

export interface Cells {
	cells: readonly Cell[];
	/** How much its distance from the middle of the slide, and not chance, says when a cell begins. */
	byDistance: number;
	/** GLSL: moves `offset`, a corner from the cell's middle, and `middle`, by `done`, which runs from 0 to 1. */
	motion: string;
	/** Its back is black, and shows neither slide. */
	hasBlackBack?: boolean;
}

/** Of the whole time. */
const SHARE_OF_ONE = 0.4;

export class CellsTransition extends Transition3d {
	private cornerCount = 0;

	constructor(
		parameters: TransitionParameters,
		private readonly look: Cells,
	) {
		super(parameters);
	}

	override getVertexShader(): string {
		return `#version 300 es
precision highp float;
in vec2 a_offset;
in vec2 a_middle;
in float a_order;
uniform mat4 camera;
uniform float time;
out vec2 v_texCoord;
out vec3 v_normal;
out float v_done;
const float PI = 3.141592653589793;
mat3 turn(vec3 axis, float angle) {
	float c = cos(angle), s = sin(angle);
	mat3 cross = mat3(0.0, axis.z, -axis.y, -axis.z, 0.0, axis.x, axis.y, -axis.x, 0.0);
	return c * mat3(1.0) + s * cross + (1.0 - c) * outerProduct(axis, axis);
}
void main() {
	float done = smoothstep(0.0, 1.0, (time - a_order * ${1 - SHARE_OF_ONE}) / ${SHARE_OF_ONE});
	vec3 offset = vec3(a_offset, 0.0);
	vec3 middle = vec3(a_middle, 0.0);
	mat3 turned = mat3(1.0);
	${this.look.motion}
	vec2 place = a_middle + a_offset;
	v_texCoord = vec2(place.x + 1.0, 1.0 - place.y) / 2.0;
	v_normal = turned * vec3(0.0, 0.0, 1.0);
	v_done = done;
	gl_Position = camera * vec4(middle + turned * offset, 1.0);
}
`;
	}

	override getFragmentShader(): string {
		const light = this.look.hasBlackBack ? 'max(v_normal.z, 0.0)' : 'abs(v_normal.z)';
		return `#version 300 es
precision highp float;
uniform sampler2D leavingSlideTexture;
uniform sampler2D enteringSlideTexture;
in vec2 v_texCoord;
in vec3 v_normal;
in float v_done;
out vec4 outColor;
void main() {
	vec4 color = v_done < 0.5 ? texture(leavingSlideTexture, v_texCoord) : texture(enteringSlideTexture, v_texCoord);
	outColor = vec4(color.rgb * ${light}, 1.0);
}
`;
	}

	override initBuffers(): void {
		const { cells, byDistance } = this.look;
		const toScene = ([x, y]: Place) => [2 * x - 1, 1 - 2 * y];
		const mesh = cells.flatMap(({ middle, corners }, i) => {
			const [x, y] = toScene(middle);
			const chance = permutation256[(i + permutation256[(i >> 8) & 255]) & 255] / 255;
			const order = byDistance * Math.min(Math.hypot(x, y) / Math.SQRT2, 1) + (1 - byDistance) * chance;
			const corner = (place: Place) => {
				const [cornerX, cornerY] = toScene(place);
				return [cornerX - x, cornerY - y, x, y, order];
			};
			return corners.flatMap((place, k) =>
				[middle, place, corners[(k + 1) % corners.length]].flatMap(corner),
			);
		});
		this.cornerCount = this.uploadMesh(new Float32Array(mesh), [
			['a_offset', 2],
			['a_middle', 2],
			['a_order', 1],
		]);
	}

	protected override setFlags(): void {
		super.setFlags();
		this.coverByDepth();
	}

	protected override displaySlides(): void {
		this.bindSlide(this.leavingSlide, 'leavingSlideTexture', 0);
		this.bindSlide(this.enteringSlide, 'enteringSlideTexture', 1);
		this.gl.drawArrays(this.gl.TRIANGLES, 0, this.cornerCount);
	}
}

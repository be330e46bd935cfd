/** One slide lies flat, and the other moves in front of it as a sheet of paper. Lengths are halves of the slide's height. */

import { Transition3d } from '../Transition3d';

/** From the slide. */
const EYE = 4;
const [NEAR, FAR] = [1, 14];

/** GLSL: where a point of that world shows. */
export const project = `
uniform float aspect;
vec4 project(vec3 place) {
	float distance = ${EYE}.0 - place.z;
	float depth = (${FAR + NEAR}.0 * distance - ${2 * FAR * NEAR}.0) / ${FAR - NEAR}.0;
	return vec4(place.x * ${EYE}.0 / aspect, place.y * ${EYE}.0, depth, distance);
}
`;

export abstract class WorldTransition extends Transition3d {
	static readonly eyeDistance = EYE;

	get aspect(): number {
		const { width, height } = this.context.canvas;
		return width / height;
	}

	protected override setFlags(): void {
		super.setFlags();
		this.coverByDepth();
	}

	protected override displaySlides(time: number): void {
		this.setNumber('aspect', this.aspect);
		// It never hides what moves.
		this.gl.depthMask(false);
		this.drawFlat(time);
		this.gl.depthMask(true);
		this.drawMoving(time);
	}

	protected abstract drawFlat(time: number): void;
	protected abstract drawMoving(time: number): void;
}

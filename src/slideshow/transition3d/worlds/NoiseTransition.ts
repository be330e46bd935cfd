/** The slides lie flat, and each point shows one of them, or noise. */

import { Transition2d } from '../../transition/Transition2d';
import type { TransitionParameters } from '../../transition/TransitionParameters';
import { createNoiseTexture } from './noise';

/**
 * The texture must be bound to this unit and the sampler set to the same number.
 */
const NOISE_UNIT = 2;

/** Streaks of noise break into the slide until there is nothing else, and leave the next one. */
export const staticNoise = `
	vec4 grey = vec4(vec3(noise(10.0 * v_texCoord + 0.07 * time)), 1.0);
	if (time > 0.9) return mix(grey, next(v_texCoord), (time - 0.9) / 0.1);
	if (time >= 0.5) return grey;
	float streak = noise(vec2(15.0 * time, 20.0 * v_texCoord.y));
	if (streak > 1.0 - time * time && noise(v_texCoord) < 2.0 * time + 0.1) return grey;
	return mix(last(v_texCoord), grey, clamp((time - 0.4) / 0.1, 0.0, 1.0));
`;

/** Grain by grain. */
export const fineDissolve = `
	return noise(10.0 * v_texCoord) < time || time >= 1.0 ? next(v_texCoord) : last(v_texCoord);
`;

/** The next slide opens in a circle that makes waves. */
export const ripple = `
	vec2 fromMiddle = v_texCoord - 0.5;
	float radius = length(fromMiddle);
	float edge = 0.7 * 1.41421356 * time;
	float outside = smoothstep(edge - 0.1, edge + 0.1, radius);
	vec2 wave = fromMiddle * (sin(64.0 * radius - 16.0 * time) + 0.5) / 32.0;
	vec2 place = v_texCoord + wave * (1.0 - time) * (1.0 - outside);
	return mix(next(place), last(place), outside);
`;

export class NoiseTransition extends Transition2d {
	private noise: WebGLTexture | null = null;

	/**
	 * `look` is the body of a GLSL function, so each path through it has to return a vec4. It can
	 * use time, v_texCoord, noise, last and next.
	 */
	constructor(
		parameters: TransitionParameters,
		/** What a point shows. */
		private readonly look: string,
	) {
		super(parameters);
	}

	/**
	 * Noise lies between 0 and 1: a byte of 51 reads as 0.2, so fineDissolve changes that grain
	 * once time passes 0.2. Places beyond 1 wrap around, as the noise texture keeps the default
	 * repeat mode; 10.0 * v_texCoord thus lays it ten times across the slide.
	 */
	override getFragmentShader(): string {
		return `#version 300 es
precision highp float;
uniform sampler2D leavingSlideTexture;
uniform sampler2D enteringSlideTexture;
uniform sampler2D permTexture;
uniform float time;
in vec2 v_texCoord;
out vec4 outColor;
float noise(vec2 place) { return texture(permTexture, place).r; }
vec4 last(vec2 place) { return texture(leavingSlideTexture, place); }
vec4 next(vec2 place) { return texture(enteringSlideTexture, place); }
vec4 look() {${this.look}}
void main() { outColor = look(); }
`;
	}

	override initBuffers(): void {
		super.initBuffers();
		// Throws if the context has no gl, and `noise` then stays null.
		this.noise = createNoiseTexture(this.context);
	}

	override renderUniformValue(): void {
		const { gl } = this;
		// The unit has to be chosen before binding, or the noise would replace the texture of
		// whichever unit was active.
		gl.activeTexture(gl.TEXTURE0 + NOISE_UNIT);
		gl.bindTexture(gl.TEXTURE_2D, this.noise);
		// A sampler takes the plain number 2, not the TEXTURE0 constant plus 2.
		gl.uniform1i(this.getUniformLocation('permTexture'), NOISE_UNIT);
	}

	override releaseResources(): void {
		if (this.noise) this.context.deleteTexture(this.noise);
		// Forgetting the texture makes a second call skip the deletion.
		this.noise = null;
		super.releaseResources();
	}
}

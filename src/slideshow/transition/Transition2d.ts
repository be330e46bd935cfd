/** A transition that is drawn flat: one slide over the other, or an object in its place. By itself it fades. */

import { app } from '../../core/app';
import type { XY } from '../../geometry/XY';
import type { RenderProperties } from '../layers/LayerRenderer';
import { LayerRendererGl } from '../layers/LayerRendererGl';
import { TransitionBase } from './TransitionBase';

/**
 * Whether there is a `leavingSlide` decides both the shader and the way `render` goes, so it has
 * to be settled before the program is made and stay so.
 */
export class Transition2d extends TransitionBase {
	private readonly uniformLocations = new Map<string, WebGLUniformLocation | null>();

	override getFragmentShader(): string {
		const isOfSlide = Boolean(this.leavingSlide);
		// With a time of 0.25, a slide shows a quarter of the entering one and three quarters of
		// the leaving one. An object with alpha 0.5 at time 0.5 has all four channels multiplied
		// by 0.25, as premultiplied colours need.
		return `#version 300 es
precision mediump float;
uniform sampler2D leavingSlideTexture;
uniform sampler2D enteringSlideTexture;
uniform float time;
uniform float alpha;
in vec2 v_texCoord;
out vec4 outColor;
void main() {
	vec4 entering = texture(enteringSlideTexture, v_texCoord);
	outColor = ${isOfSlide ? 'mix(texture(leavingSlideTexture, v_texCoord), entering, time)' : 'entering * alpha * time'};
}
`;
	}

	getUniformLocation(name: string): WebGLUniformLocation | null {
		const { program, gl, uniformLocations } = this;
		if (!program) return null;
		const known = uniformLocations.get(name);
		// Null is remembered too, for a name the program doesn't use; only undefined means it was
		// never asked for.
		if (known !== undefined) return known;
		const location = gl.getUniformLocation(program, name);
		uniformLocations.set(name, location);
		return location;
	}

	/** Where the object is: its corners at the bottom left, bottom right, top left and top right, as parts of the slide. */
	setPositionBuffer(bounds: readonly XY[] | undefined): void {
		// The corners set before stay in place.
		if (!bounds) return;
		const { gl } = this;
		const texture = [
			[0, 1],
			[1, 1],
			[0, 0],
			[1, 0],
		];
		// From parts of the slide, counted from the top left, to the range -1 to 1 with y upwards:
		// x 0.25, y 1 becomes -0.5, -1. The five numbers for each corner, and the order of
		// corners, match those in SimpleTextureRenderer.
		const corners = bounds.flatMap(({ x, y }, i) => [2 * x - 1, 1 - 2 * y, 0, ...texture[i]]);
		gl.bindBuffer(gl.ARRAY_BUFFER, this.positionBuffer);
		// Fills the same buffer anew, so the `vao` that reads from it needs no change.
		gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(corners), gl.STATIC_DRAW);
	}

	override render(time: number, properties?: RenderProperties): void {
		const { gl, context, leavingSlide, program } = this;
		if (context.isDisposed()) return;
		// An object is drawn over what is already there, so only a whole slide clears the canvas.
		if (leavingSlide) {
			gl.viewport(0, 0, context.canvas.width, context.canvas.height);
			gl.disable(gl.BLEND);
			gl.clearColor(0, 0, 0, 1);
			gl.clear(gl.COLOR_BUFFER_BIT);
		}
		if (!program) {
			app.console.error('Transition2d.render: no program');
			return;
		}
		// Uniforms go to the program in use, so this precedes all of them.
		gl.useProgram(program);
		gl.bindVertexArray(this.vao);
		gl.uniform1f(this.getUniformLocation('time'), time);
		if (leavingSlide) this.bindTexture(0, leavingSlide, 'leavingSlideTexture');
		else this.takeProperties(properties);
		this.bindTexture(1, this.enteringSlide ?? null, 'enteringSlideTexture');
		this.renderUniformValue();
		gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
		// An object is only part of a frame and isn't announced.
		if (leavingSlide) app.map.fire('newslideshowframe', { frame: context.canvas });
	}

	private bindTexture(unit: number, texture: WebGLTexture | null, sampler: string): void {
		const { gl } = this;
		gl.activeTexture(gl.TEXTURE0 + unit);
		gl.bindTexture(gl.TEXTURE_2D, texture);
		gl.uniform1i(this.getUniformLocation(sampler), unit);
	}

	private takeProperties(properties: RenderProperties | undefined): void {
		const { bounds, alpha, ...colors } = LayerRendererGl.computeColor(properties);
		this.setPositionBuffer(bounds);
		this.gl.uniform1f(this.getUniformLocation('alpha'), alpha);
		for (const [name, color] of Object.entries(colors)) {
			const location = this.getUniformLocation(name);
			// A shader without this colour has no place for it.
			if (location) this.gl.uniform4fv(location, color);
		}
	}
}

/** For what nobody has drawn another way for. */
export class NoTransition extends Transition2d {}

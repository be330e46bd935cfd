/** A program of the GPU, with the places of what it takes in. */

import { app } from '../../../core/app';
import type { Attribute } from '../../../geometry/scenes/madeGeometry';

const FLOAT = Float32Array.BYTES_PER_ELEMENT;

export class GpuProgram {
	private readonly uniforms = new Map<string, WebGLUniformLocation | null>();
	private readonly attributes = new Map<string, number>();

	private constructor(
		private readonly gl: WebGL2RenderingContext,
		private readonly program: WebGLProgram,
	) {
		const count = gl.getProgramParameter(program, gl.ACTIVE_ATTRIBUTES) as number;
		for (let at = 0; at < count; at++) {
			const { name } = gl.getActiveAttrib(program, at)!;
			const place = gl.getAttribLocation(program, name);
			if (place >= 0) this.attributes.set(name, place);
		}
	}

	/** Nothing when it doesn't build, with a line in the log. */
	static build(gl: WebGL2RenderingContext, vertex: string, fragment: string): GpuProgram | undefined {
		const program = gl.createProgram();
		for (const [type, text] of [
			[gl.VERTEX_SHADER, vertex],
			[gl.FRAGMENT_SHADER, fragment],
		] as const) {
			const shader = gl.createShader(type);
			if (!shader) return undefined;
			gl.shaderSource(shader, text);
			gl.compileShader(shader);
			if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return fail(gl.getShaderInfoLog(shader));
			gl.attachShader(program, shader);
			// It stays as long as the program.
			gl.deleteShader(shader);
		}
		gl.linkProgram(program);
		if (!gl.getProgramParameter(program, gl.LINK_STATUS)) return fail(gl.getProgramInfoLog(program));
		return new GpuProgram(gl, program);
	}

	use(): void {
		this.gl.useProgram(this.program);
	}

	/** Nothing for a name that the program doesn't use: what is set there is passed over. */
	uniform(name: string): WebGLUniformLocation | null {
		let place = this.uniforms.get(name);
		if (place === undefined) {
			place = this.gl.getUniformLocation(this.program, name);
			this.uniforms.set(name, place);
		}
		return place;
	}

	/** The attributes lie one behind another in the buffer, also those that the program doesn't use. */
	point(buffer: WebGLBuffer, attributes: readonly Attribute[], perInstance = false): void {
		const { gl } = this;
		gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
		const stride = attributes.reduce((sum, [, size]) => sum + size, 0) * FLOAT;
		let start = 0;
		for (const [name, size] of attributes) {
			const place = this.attributes.get(name);
			if (place !== undefined) {
				gl.enableVertexAttribArray(place);
				gl.vertexAttribPointer(place, size, gl.FLOAT, false, stride, start);
				gl.vertexAttribDivisor(place, perInstance ? 1 : 0);
			}
			start += size * FLOAT;
		}
	}

	/** They are read as 0 then. */
	disable(attributes: readonly Attribute[]): void {
		for (const [name] of attributes) this.disableAt(this.attributes.get(name));
	}

	disableAttributes(): void {
		for (const place of this.attributes.values()) this.disableAt(place);
	}

	private disableAt(place: number | undefined): void {
		if (place === undefined) return;
		this.gl.vertexAttribDivisor(place, 0);
		this.gl.disableVertexAttribArray(place);
	}
}

function fail(log: string | null): undefined {
	app.console.warn(`Scene3DPainter: ${log}`);
}

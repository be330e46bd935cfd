/** A transition in space: what it draws is seen by a camera, and lit from there. */

import { app } from '../../core/app';
import { TransitionBase } from '../transition/TransitionBase';

/** The slide at rest fills the canvas. The eye is ten units in front of it. */
export const camera = new DOMMatrix([10, 0, 0, 0, 0, 10, 0, 0, 0, 0, -1.5, -1, 0, 0, -12.5, 0]).translate(
	0,
	0,
	-10,
);

const vertexShader3d = `#version 300 es
precision highp float;
in vec3 a_position;
in vec2 a_texCoord;
uniform mat4 camera;
uniform mat4 placement;
out vec2 v_texCoord;
out vec3 v_normal;
void main() {
	gl_Position = camera * placement * vec4(a_position, 1.0);
	v_texCoord = a_texCoord;
	v_normal = normalize(mat3(transpose(inverse(placement))) * vec3(0.0, 0.0, 1.0));
}
`;

export abstract class Transition3d extends TransitionBase {
	override getVertexShader(): string {
		return vertexShader3d;
	}

	override getFragmentShader(): string {
		return `#version 300 es
precision mediump float;
uniform sampler2D slideTexture;
in vec2 v_texCoord;
in vec3 v_normal;
out vec4 outColor;
void main() {
	vec4 color = texture(slideTexture, v_texCoord);
	outColor = vec4(color.rgb * max(v_normal.z, 0.0), color.a);
}
`;
	}

	override initUniforms(): void {
		this.gl.useProgram(this.program);
		this.setMatrix('camera', camera);
	}

	protected setMatrix(name: string, matrix: DOMMatrix): void {
		const { gl, program } = this;
		gl.uniformMatrix4fv(gl.getUniformLocation(program!, name), false, matrix.toFloat32Array());
	}

	protected setNumber(name: string, value: number): void {
		this.gl.uniform1f(this.gl.getUniformLocation(this.program!, name), value);
	}

	/** What others draw between two frames leaves its own ways on the graphics card. */
	protected setFlags(): void {
		const { gl } = this;
		gl.disable(gl.DEPTH_TEST);
		gl.disable(gl.CULL_FACE);
		gl.enable(gl.BLEND);
		gl.blendFunc(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA);
	}

	/** What lies in front covers the rest, whatever is drawn first. */
	protected coverByDepth(): void {
		const { gl } = this;
		gl.disable(gl.BLEND);
		gl.enable(gl.DEPTH_TEST);
		gl.depthFunc(gl.LEQUAL);
	}

	override render(time: number): void {
		const { gl, context, program } = this;
		if (context.isDisposed() || !program) return;
		this.setFlags();
		gl.viewport(0, 0, context.canvas.width, context.canvas.height);
		gl.clearColor(0, 0, 0, 1);
		gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
		gl.useProgram(program);
		this.setNumber('time', time);
		gl.bindVertexArray(this.vao);
		this.displaySlides(time);
		gl.bindVertexArray(null);
		gl.disable(gl.DEPTH_TEST);
		gl.disable(gl.CULL_FACE);
		app.map.fire('newslideshowframe', { frame: context.canvas });
	}

	protected abstract displaySlides(time: number): void;

	protected bindSlide(texture: WebGLTexture | null | undefined, sampler = 'slideTexture', unit = 0): void {
		const { gl, program } = this;
		gl.activeTexture(gl.TEXTURE0 + unit);
		gl.bindTexture(gl.TEXTURE_2D, texture ?? null);
		gl.uniform1i(gl.getUniformLocation(program!, sampler), unit);
	}

	/** Takes the place of the flat canvas. Each attribute has its size in the vertices, in their order. */
	protected uploadMesh(
		mesh: Float32Array,
		attributes: readonly (readonly [name: string, size: number])[],
	): number {
		const { gl, program } = this;
		const stride = attributes.reduce((sum, [, size]) => sum + size, 0);
		this.vao = gl.createVertexArray();
		this.positionBuffer = gl.createBuffer();
		gl.bindVertexArray(this.vao);
		gl.bindBuffer(gl.ARRAY_BUFFER, this.positionBuffer);
		gl.bufferData(gl.ARRAY_BUFFER, mesh, gl.STATIC_DRAW);
		let offset = 0;
		for (const [name, size] of attributes) {
			const place = gl.getAttribLocation(program!, name);
			if (place >= 0) {
				gl.enableVertexAttribArray(place);
				gl.vertexAttribPointer(place, size, gl.FLOAT, false, stride * 4, offset * 4);
			}
			offset += size;
		}
		gl.bindVertexArray(null);
		return mesh.length / stride;
	}
}

/** What the graphics card draws over the whole canvas of a show: a loader, a text. */

import type { RenderContext } from '../context/RenderContext';
import { RenderContextGl } from '../context/RenderContextGl';

/** The whole canvas: bottom left, bottom right, top left, top right. */
const corners = new Float32Array([-1, -1, 1, -1, -1, 1, 1, 1]);

/** `v_texCoord` runs from the top left to the bottom right, as the rows of a picture do. */
const vertexShader = `#version 300 es
in vec4 a_position;
out vec2 v_texCoord;
void main() {
	gl_Position = a_position;
	v_texCoord = vec2(a_position.x + 1.0, 1.0 - a_position.y) / 2.0;
}
`;

export abstract class TextureAnimationBase {
	readonly context: RenderContextGl;
	readonly gl: WebGL2RenderingContext;
	program: WebGLProgram | null;
	vao: WebGLVertexArrayObject | null = null;

	/** Throws where there is no graphics card. The shaders are plain texts: subclasses may have no fields for them. */
	constructor(context: RenderContext) {
		if (!(context instanceof RenderContextGl)) throw new Error('Only a graphics card draws this');
		this.context = context;
		// On a disposed context nothing draws.
		this.gl = context.getGl()!;
		this.program = context.isDisposed()
			? null
			: context.createProgram(
					context.createVertexShader(this.getVertexShader())!,
					context.createFragmentShader(this.getFragmentShader())!,
				);
	}

	getVertexShader(): string {
		return vertexShader;
	}

	abstract getFragmentShader(): string;

	/** Makes `vao`, with which the program covers the canvas. */
	prepareTransition(): void {
		const { gl, program, context } = this;
		if (context.isDisposed() || !program) return;
		this.vao = gl.createVertexArray();
		gl.bindVertexArray(this.vao);
		gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
		gl.bufferData(gl.ARRAY_BUFFER, corners, gl.STATIC_DRAW);
		const place = gl.getAttribLocation(program, 'a_position');
		gl.enableVertexAttribArray(place);
		gl.vertexAttribPointer(place, 2, gl.FLOAT, false, 0, 0);
	}

	/** For what the program of a subclass has beside that. */
	renderUniformValue(): void {}

	drawTextureOverCanvas(texture: WebGLTexture | null, samplerName: string): void {
		const { gl, program, context } = this;
		if (context.isDisposed() || !program) return;
		this.beginFrame();
		gl.activeTexture(gl.TEXTURE0);
		gl.bindTexture(gl.TEXTURE_2D, texture);
		gl.uniform1i(gl.getUniformLocation(program, samplerName), 0);
		gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
	}

	/** On black, with what the subclass gives its program. */
	protected beginFrame(): void {
		const { gl, context } = this;
		gl.viewport(0, 0, context.canvas.width, context.canvas.height);
		gl.clearColor(0, 0, 0, 1);
		gl.clear(gl.COLOR_BUFFER_BIT);
		gl.useProgram(this.program);
		this.renderUniformValue();
		gl.bindVertexArray(this.vao);
	}
}

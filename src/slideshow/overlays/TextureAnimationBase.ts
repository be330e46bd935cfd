/** What the graphics card draws over the whole canvas of a show: a loader, a text. */

import type { RenderContext } from '../context/RenderContext';
import { SimpleTextureRenderer } from '../renderer/SimpleTextureRenderer';

export abstract class TextureAnimationBase extends SimpleTextureRenderer {
	/** The shaders are plain texts: subclasses may have no fields for them. */
	constructor(context: RenderContext) {
		super(context);
		this.createProgram();
	}

	/** For what the program of a subclass has beside the texture. */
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

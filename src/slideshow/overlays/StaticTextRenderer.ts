/** A line of white text in the middle of a black canvas. */

import { TextureAnimationBase } from './TextureAnimationBase';

const fragmentShader = `#version 300 es
precision highp float;
uniform sampler2D u_texture;
in vec2 v_texCoord;
out vec4 outColor;
void main() {
	outColor = texture(u_texture, v_texCoord);
}
`;

/**
 * display turns a text into a 2D canvas, that into a texture, and draws it two frames later.
 * PauseTimerGl takes the same steps singly, to swap the texture whenever its seconds change.
 */
export class StaticTextRenderer extends TextureAnimationBase {
	textTexture: WebGLTexture | null = null;

	override getFragmentShader(): string {
		return fragmentShader;
	}

	display(displayText: string): void {
		if (this.context.isDisposed()) return;
		this.textTexture = this.createTextTexture(displayText);
		this.prepareTransition();
		// In the next frame the last slide is still drawn.
		requestAnimationFrame(() => requestAnimationFrame(() => this.render()));
	}

	createTextTexture(displayText: string): WebGLTexture | null {
		const canvas = this.create2DCanvasWithText(displayText);
		return canvas && this.load2dCanvasToGlCanvas(canvas);
	}

	create2DCanvasWithText(displayText: string): HTMLCanvasElement | null {
		if (this.context.isDisposed()) return null;
		const canvas = document.createElement('canvas');
		// As large as the canvas of the show, so that the letters keep their 20 pixels when the
		// texture covers it.
		canvas.width = this.context.canvas.width;
		canvas.height = this.context.canvas.height;
		writeInMiddle(canvas, displayText);
		return canvas;
	}

	load2dCanvasToGlCanvas(canvas: HTMLCanvasElement): WebGLTexture | null {
		return this.context.loadTexture(canvas) as WebGLTexture | null;
	}

	render(): void {
		this.drawTextureOverCanvas(this.textTexture, 'u_texture');
	}

	override releaseResources(): void {
		super.releaseResources();
		if (this.textTexture) this.context.deleteTexture(this.textTexture);
		// Set to null so that a second release doesn't delete it again and nothing draws with a
		// deleted texture.
		this.textTexture = null;
	}
}

export function writeInMiddle(canvas: HTMLCanvasElement, text: string): void {
	const context = canvas.getContext('2d');
	if (!context) return;
	const { width, height } = canvas;
	context.fillStyle = 'black';
	// Covers what was written before: PauseTimerGl writes each new number on the same canvas.
	context.fillRect(0, 0, width, height);
	context.fillStyle = 'white';
	context.font = '20px sans-serif';
	context.textAlign = 'center';
	context.textBaseline = 'middle';
	// The alignments make this point the middle of the text: (200, 100) on a canvas of 400 × 200.
	context.fillText(text, width / 2, height / 2);
}

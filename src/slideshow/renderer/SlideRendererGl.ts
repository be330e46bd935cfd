/** Draws the slide of a show by the graphics card. */

import type { Picture, Texture } from '../context/RenderContext';
import { RenderContextGl } from '../context/RenderContextGl';
import { SimpleTextureRenderer } from './SimpleTextureRenderer';
import { type ShowOwner, SlideRenderer } from './SlideRenderer';

/**
 * Covers the canvas with one texture. Its program and buffers belong to the context it was made
 * with, so a new context needs a new one.
 */
class WholeCanvas extends SimpleTextureRenderer {
	constructor(context: RenderContextGl) {
		super(context);
		// The program comes first: without it `prepareTransition` returns and makes no `vao`.
		this.createProgram();
		this.prepareTransition();
	}

	override getFragmentShader(): string {
		return `#version 300 es
precision mediump float;
uniform sampler2D slideTexture;
in vec2 v_texCoord;
out vec4 outColor;
void main() {
	outColor = texture(slideTexture, v_texCoord);
}
`;
	}
}

/** Clips are cut by its stencil. */
const contextOf = (canvas: HTMLCanvasElement) => new RenderContextGl(canvas, { stencil: true });

/**
 * A frame takes one of two ways. Either the compositor draws straight onto the canvas, and
 * `_slideTexture` falls behind until a transition asks for it, or the compositor's picture is
 * uploaded into `_slideTexture` and that is drawn over the whole canvas.
 */
export class SlideRendererGl extends SlideRenderer {
	/**
	 * Only narrows the type. A real field here could be set to undefined after the base
	 * constructor has filled it.
	 */
	declare _context: RenderContextGl;
	private whole: WholeCanvas;
	/** The compositor has drawn on the canvas since. */
	private _slideTextureOutdated = false;

	/** Throws where there is no graphics card. */
	constructor(canvas: HTMLCanvasElement, presenter: ShowOwner) {
		super(canvas, contextOf(canvas), presenter);
		this.whole = new WholeCanvas(this._context);
	}

	/** The browser has taken the graphics card away, and given it back without anything that was there. What plays goes on. */
	renewContext(): void {
		this._context.clear();
		// Before `_context` is replaced, since a texture can only be deleted by the context that
		// made it.
		this.freeSlideTexture();
		this._context = contextOf(this._canvas);
		this.whole = new WholeCanvas(this._context);
		// The sets of what plays are untouched, so this one frame asks for the next ones. While
		// paused it does nothing, and `renderSlide` starts the frames again.
		this.requestRender();
	}

	private get gl(): WebGL2RenderingContext {
		return this._context.getGl()!;
	}

	protected override render(): void {
		const { gl, _canvas, _renderedSlideIndex: index, compositor } = this;
		if (index === undefined) return;
		if (compositor?.drawFrameInto(this._context, index)) {
			this._slideTextureOutdated = true;
			// All mirrors are asked first, and only then are the answers judged: `every` on its
			// own would stop at the first false and leave the others without the slide. It is also
			// true for an empty list, hence the check of the length.
			const mirrors = [...this.presenter.slideMirrors].map((mirror) => mirror.drawSlide(index));
			this.tellOfFrame(_canvas, mirrors.length > 0 && mirrors.every(Boolean));
			return;
		}
		// May be null when there is neither a picture nor a texture yet; the canvas is then black.
		const texture = this.getNextTexture();
		gl.viewport(0, 0, _canvas.width, _canvas.height);
		gl.disable(gl.BLEND);
		gl.clearColor(0, 0, 0, 1);
		gl.clear(gl.COLOR_BUFFER_BIT);
		gl.useProgram(this.whole.program);
		gl.activeTexture(gl.TEXTURE0);
		gl.bindTexture(gl.TEXTURE_2D, texture);
		gl.uniform1i(gl.getUniformLocation(this.whole.program!, 'slideTexture'), 0);
		gl.bindVertexArray(this.whole.vao);
		gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
	}

	/** With the slide as it looks now, if the compositor has a picture of it. */
	private getNextTexture(): Texture | null {
		const image = this.getAnimatedSlideImage();
		// Without a new picture the last texture is shown again.
		if (!image) return this._slideTexture;
		// Listeners have to use the picture during this call, because it is closed below.
		this.tellOfFrame(image);
		this._slideTexture ??= this.createTexture(image);
		this.updateTexture(this._slideTexture!, image);
		image.close();
		return this._slideTexture;
	}

	private updateTexture(texture: Texture, image: Picture): void {
		this.gl.bindTexture(this.gl.TEXTURE_2D, texture);
		RenderContextGl.uploadPicture(this.gl, image);
	}

	/**
	 * `renderSlide` comes through here, so the texture of one slide is deleted before the next
	 * takes its place. A second call finds null and deletes nothing.
	 */
	protected override freeSlideTexture(): void {
		if (this._slideTexture) this._context.deleteTexture(this._slideTexture);
		this._slideTexture = null;
		this._slideTextureOutdated = false;
	}

	// --- Textures

	override get drawsSlides(): boolean {
		return this.compositor?.drawsFrames() ?? false;
	}

	/**
	 * Brings the texture up to date only when asked. After any number of frames on the canvas, the
	 * first call draws the slide into it once, and further calls return it as it is until the next
	 * such frame. If none could be made, the next call tries again.
	 */
	override getSlideTexture(): Texture | null {
		const { _slideTexture: texture, _renderedSlideIndex: index } = this;
		if (!texture && index !== undefined && this.drawsSlides) {
			this._slideTextureOutdated = false;
			this._slideTexture = this.createSlideTexture(index);
			return this._slideTexture;
		}
		if (!this._slideTextureOutdated || !texture || index === undefined) return texture;
		this._slideTextureOutdated = false;
		// When the compositor can't draw it, its picture is uploaded instead.
		return this.compositor?.drawFrameInto(this._context, index, texture) ? texture : this.getNextTexture();
	}

	override createTexture(image: Picture, isMipMapsEnable = false): Texture | null {
		return this._context.loadTexture(image, isMipMapsEnable);
	}

	override createEmptyTexture(): Texture | null {
		return this._context.createEmptySlide();
	}

	override createSlideTexture(slideIndex: number, isMipMapEnable = false): Texture | null {
		const { _context: context, compositor } = this;
		if (context.isDisposed() || !compositor?.drawsFrames()) return null;
		const { gl } = this;
		const texture = RenderContextGl.bindNewTexture(gl);
		if (isMipMapEnable) {
			gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR_MIPMAP_LINEAR);
			// Marked before the drawing, since SlideQuadsGl makes the mipmaps at the end of a
			// frame. With this filter and no mipmaps the texture would show black.
			context.markMipMapped(texture);
		}
		if (compositor.drawFrameInto(context, slideIndex, texture)) return texture;
		// Nobody else knows of this texture yet, so it has to be deleted here.
		context.deleteTexture(texture);
		return null;
	}

	override refreshSlideTexture(texture: Texture, slideIndex: number, isMipMapEnable = false): void {
		const { _context: context, compositor } = this;
		if (context.isDisposed() || compositor?.drawFrameInto(context, slideIndex, texture)) return;
		const image = compositor?.getAnimatedSlide(slideIndex);
		// The texture then keeps what it had.
		if (!image) return;
		this.updateTexture(texture, image);
		image.close();
		// Works on the texture that `updateTexture` has bound.
		if (isMipMapEnable) this.gl.generateMipmap(this.gl.TEXTURE_2D);
	}

	/** Browsers end the oldest contexts of a page that has many: this one ends by itself. */
	override deleteResources(): void {
		super.deleteResources();
		if (this.isDisposed()) return;
		this.freeSlideTexture();
		// Before `clear`, while the context can still be reached. A second call of this method
		// returns above.
		this.gl.getExtension('WEBGL_lose_context')?.loseContext();
		this._context.clear();
	}
}

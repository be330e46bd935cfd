/**
 * The owner of one canvas of a show and of what draws on it: the graphics card, or else the plain canvas. All that
 * draws there asks `is2dGl` which of the two it is. What is kept for a context goes once the context says that it is
 * disposed.
 */

export type ShowCanvas = HTMLCanvasElement | OffscreenCanvas;
export type Context2d = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;
export type Picture =
	ImageBitmap | HTMLImageElement | HTMLCanvasElement | HTMLVideoElement | OffscreenCanvas | VideoFrame;
/** On a plain canvas it is the picture itself. Whoever holds one gives it back to the context that made it. */
export type Texture = WebGLTexture | Picture;

export abstract class RenderContext<
	Drawing extends WebGL2RenderingContext | Context2d = WebGL2RenderingContext | Context2d,
> {
	/** None once the context is cleared. */
	gl: Drawing | undefined;
	disposed = false;
	/** To ask the graphics card for it would wait until it has drawn everything. */
	protected readonly mipMappedTextures = new WeakSet<Texture>();

	constructor(
		readonly canvas: ShowCanvas,
		gl: Drawing,
	) {
		this.gl = gl;
	}

	/** The texture is drawn smaller from smaller copies of itself. Who draws into it makes these anew. */
	markMipMapped(texture: Texture): void {
		this.mipMappedTextures.add(texture);
	}

	isMipMapped(texture: Texture): boolean {
		return this.mipMappedTextures.has(texture);
	}

	getGl(): Drawing | undefined {
		return this.gl;
	}

	get2dGl(): CanvasRenderingContext2D | null {
		return isOfClass<CanvasRenderingContext2D>(this.gl, 'CanvasRenderingContext2D') ? this.gl : null;
	}

	get2dOffscreen(): OffscreenCanvasRenderingContext2D | null {
		const name = 'OffscreenCanvasRenderingContext2D';
		return isOfClass<OffscreenCanvasRenderingContext2D>(this.gl, name) ? this.gl : null;
	}

	isDisposed(): boolean {
		return this.disposed;
	}

	/** What it has made goes with it. */
	clear(): void {
		this.disposed = true;
		this.gl = undefined;
	}

	/** Four bytes: red, green, blue, alpha. */
	createTextureWithColor(_color: Uint8Array): WebGLTexture | null {
		return null;
	}

	/** Black, as before the first slide. */
	createEmptySlide(): WebGLTexture | null {
		return null;
	}

	createTransparentTexture(): WebGLTexture | null {
		return null;
	}

	abstract is2dGl(): boolean;
	abstract loadTexture(
		image: Picture | null | undefined,
		isMipMapEnable?: boolean,
		nearestFiltering?: boolean,
	): Texture | null;
	abstract deleteTexture(texture: Texture): void;
	abstract deleteVertexArray(vao: WebGLVertexArrayObject): void;
	abstract createVertexShader(source: string): WebGLShader | null;
	abstract createFragmentShader(source: string): WebGLShader | null;
	abstract createShader(type: number, source: string): WebGLShader | null;
	abstract createProgram(vertexShader: WebGLShader, fragmentShader: WebGLShader): WebGLProgram | null;
}

/** A show may draw in a window of its own, which has classes of its own. */
function isOfClass<Drawing>(context: unknown, name: string): context is Drawing {
	return Object.prototype.toString.call(context) === `[object ${name}]`;
}

/** Draws by the graphics card. */

import { console } from '../../core/console';
import { type Picture, RenderContext, type ShowCanvas } from './RenderContext';

const NOT_SUPPORTED = 'WebGL2 not supported';

/**
 * The methods that make or delete things read the context from the base class at each call. After
 * `clear` they therefore answer null or do nothing, while a live context that fails to make a
 * texture, shader or program throws. Callers have to reckon with both.
 */
export class RenderContextGl extends RenderContext<WebGL2RenderingContext> {
	/** Throws where there is no graphics card, or only an imitation that is slower than a plain canvas. */
	constructor(canvas: ShowCanvas, attributes?: WebGLContextAttributes) {
		// The caller's attributes come last, so they can lift the ban on slow imitations. A canvas
		// that already has a context of another kind gives null here too.
		const gl = (canvas as HTMLCanvasElement).getContext('webgl2', {
			failIfMajorPerformanceCaveat: true,
			...attributes,
		});
		if (!gl) {
			console.error(NOT_SUPPORTED);
			throw new Error(NOT_SUPPORTED);
		}
		super(canvas, gl);
	}

	/**
	 * Into the texture that is bound. Some browsers refuse the pictures of some videos, which they take for those of
	 * another site; it then answers false.
	 */
	static uploadPicture(gl: WebGL2RenderingContext, source: Picture): boolean {
		// The browser throws when it refuses a picture. As that is caught here, the caller can go
		// on, but only the answer says that nothing new was uploaded.
		try {
			gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, source);
			return true;
		} catch (error) {
			console.warn(`slideshow: picture refused: ${(error as Error).message}`);
			return false;
		}
	}

	/** For a picture that doesn't repeat. */
	static bindNewTexture(gl: WebGL2RenderingContext, filter: number = gl.LINEAR): WebGLTexture {
		const texture = gl.createTexture();
		gl.bindTexture(gl.TEXTURE_2D, texture);
		// Textures repeat by default. With linear filtering the outermost pixels would then mix
		// with those of the opposite edge.
		gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
		gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
		// The default filter for drawing smaller needs mipmaps. Without this line a texture that
		// has none would count as incomplete and be sampled as black.
		gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, filter);
		gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, filter);
		return texture;
	}

	override is2dGl(): boolean {
		return false;
	}

	/** The texture stays bound. The upload goes by what is set on the context, such as how alpha is stored. */
	override loadTexture(
		image: Picture | null | undefined,
		isMipMapEnable = false,
		nearestFiltering = false,
	): WebGLTexture | null {
		const { gl } = this;
		// Asked before the picture is looked at, so that a cleared context answers null without
		// logging an error.
		if (!gl) return null;
		if (!image) {
			console.error('RenderContextGl.loadTexture: Invalid image provided');
			return null;
		}
		const filter = nearestFiltering ? gl.NEAREST : gl.LINEAR;
		const texture = bindCheckedTexture(gl, filter);
		gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, image);
		if (isMipMapEnable) {
			gl.generateMipmap(gl.TEXTURE_2D);
			// Replaces only the filter for drawing smaller, once the smaller copies exist. With
			// both flags set, a texture is thus smooth when drawn smaller and keeps hard pixels
			// when drawn larger.
			gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR_MIPMAP_LINEAR);
			this.markMipMapped(texture);
		}
		if (image instanceof HTMLImageElement) console.debug('Texture loaded successfully');
		return texture;
	}

	override createTextureWithColor(color: Uint8Array): WebGLTexture | null {
		const { gl } = this;
		if (!gl) return null;
		const texture = bindCheckedTexture(gl, gl.LINEAR);
		// One pixel is enough, as clamping spreads it over whatever is drawn with it. The array
		// has to hold at least four bytes, or the upload fails.
		gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, 1, 1, 0, gl.RGBA, gl.UNSIGNED_BYTE, color);
		return texture;
	}

	override createEmptySlide(): WebGLTexture | null {
		return this.createTextureWithColor(new Uint8Array([0, 0, 0, 255]));
	}

	override createTransparentTexture(): WebGLTexture | null {
		return this.createTextureWithColor(new Uint8Array(4));
	}

	override deleteTexture(texture: WebGLTexture): void {
		this.gl?.deleteTexture(texture);
	}

	override deleteVertexArray(vao: WebGLVertexArrayObject): void {
		this.gl?.deleteVertexArray(vao);
	}

	override createVertexShader(source: string): WebGLShader | null {
		// The constant comes from the class and not from `this.gl`, which is undefined once the
		// context is cleared; `createShader` then answers null.
		return this.createShader(WebGL2RenderingContext.VERTEX_SHADER, source);
	}

	override createFragmentShader(source: string): WebGLShader | null {
		return this.createShader(WebGL2RenderingContext.FRAGMENT_SHADER, source);
	}

	override createShader(type: number, source: string): WebGLShader | null {
		const { gl } = this;
		if (!gl) return null;
		const shader = gl.createShader(type);
		if (!shader) throw new Error('Failed to create shader');
		gl.shaderSource(shader, source);
		gl.compileShader(shader);
		if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS)) {
			// The log has to be read while the shader still exists. The shader is deleted here
			// because the caller, who gets an error instead, has no handle to do it.
			const log = gl.getShaderInfoLog(shader);
			gl.deleteShader(shader);
			throw new Error(`Could not compile shader: ${log}`);
		}
		console.debug('Shader compiled successfully:', type === gl.VERTEX_SHADER ? 'VERTEX' : 'FRAGMENT');
		return shader;
	}

	/** The shaders stay the caller's. */
	override createProgram(vertexShader: WebGLShader, fragmentShader: WebGLShader): WebGLProgram | null {
		const { gl } = this;
		if (!gl) return null;
		const program = gl.createProgram();
		if (!program) throw new Error('Failed to create program');
		// The shaders stay attached after linking. If the caller deletes one, it is kept until the
		// program goes too, so the program still works.
		gl.attachShader(program, vertexShader);
		gl.attachShader(program, fragmentShader);
		gl.linkProgram(program);
		if (!gl.getProgramParameter(program, gl.LINK_STATUS)) {
			const log = gl.getProgramInfoLog(program);
			gl.deleteProgram(program);
			throw new Error(`Could not link program: ${log}`);
		}
		console.debug('Program linked successfully');
		return program;
	}
}

function bindCheckedTexture(gl: WebGL2RenderingContext, filter: number): WebGLTexture {
	const texture = RenderContextGl.bindNewTexture(gl, filter);
	if (!texture) throw new Error('Failed to create texture');
	return texture;
}

/** The one GPU context of the page that draws 3D scenes, on a surface that nobody sees, and all that lives in it. */

import { boxCorners } from '../../../geometry/scenes/madeGeometry';
import type { BitmapLookup } from '../../../vector/VectorPrimitiveRenderer';
import { GeometryStore } from './GeometryStore';
import { GpuProgram } from './GpuProgram';
import { fragmentShader, vertexShader } from './programs/faces';
import { tubeFragmentShader, tubeVertexShader } from './programs/tubes';

const MOST_ANISOTROPY = 8;

export class SceneGpu {
	readonly geometry: GeometryStore;
	/** By checksum. */
	private readonly textures = new Map<number, WebGLTexture>();
	private box?: WebGLBuffer;

	private constructor(
		readonly surface: OffscreenCanvas,
		readonly gl: WebGL2RenderingContext,
		readonly faces: GpuProgram,
		readonly tubes: GpuProgram,
	) {
		this.geometry = new GeometryStore(gl);
		// A program that may read a picture wants to have one, whether it does or not.
		const texture = gl.createTexture();
		gl.bindTexture(gl.TEXTURE_2D, texture);
		gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, 1, 1, 0, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
	}

	/** Nothing where the browser has none. */
	static make(): SceneGpu | undefined {
		if (typeof OffscreenCanvas === 'undefined') return undefined;
		const surface = new OffscreenCanvas(1, 1);
		const gl = surface.getContext('webgl2', { antialias: true, premultipliedAlpha: true });
		const faces = gl && GpuProgram.build(gl, vertexShader, fragmentShader);
		const tubes = faces && GpuProgram.build(gl, tubeVertexShader, tubeFragmentShader);
		return tubes ? new SceneGpu(surface, gl, faces, tubes) : undefined;
	}

	get isLost(): boolean {
		return this.gl.isContextLost();
	}

	/** Makes the canvas at least this large. It never gets smaller: the next drawing may need all of it again. */
	grow(width: number, height: number): void {
		const { surface } = this;
		if (surface.width < width) surface.width = width;
		if (surface.height < height) surface.height = height;
	}

	get boxBuffer(): WebGLBuffer {
		if (!this.box) {
			const { gl } = this;
			this.box = gl.createBuffer();
			gl.bindBuffer(gl.ARRAY_BUFFER, this.box);
			gl.bufferData(gl.ARRAY_BUFFER, boxCorners, gl.STATIC_DRAW);
		}
		return this.box;
	}

	/** Nothing while the picture isn't there. */
	pictureTexture(checksum: number | undefined, pictures?: BitmapLookup): WebGLTexture | undefined {
		if (checksum === undefined) return undefined;
		const known = this.textures.get(checksum);
		const picture = known ? undefined : pictures?.(checksum);
		if (known || !picture?.complete || !picture.naturalWidth) return known;
		const { gl } = this;
		const texture = gl.createTexture();
		gl.bindTexture(gl.TEXTURE_2D, texture);
		gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
		gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, gl.RGBA, gl.UNSIGNED_BYTE, picture as TexImageSource);
		gl.generateMipmap(gl.TEXTURE_2D);
		const anisotropy = gl.getExtension('EXT_texture_filter_anisotropic');
		if (anisotropy) {
			const most = gl.getParameter(anisotropy.MAX_TEXTURE_MAX_ANISOTROPY_EXT) as number;
			const wanted = Math.min(MOST_ANISOTROPY, most);
			gl.texParameterf(gl.TEXTURE_2D, anisotropy.TEXTURE_MAX_ANISOTROPY_EXT, wanted);
		}
		gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR_MIPMAP_LINEAR);
		gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
		gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
		this.textures.set(checksum, texture);
		return texture;
	}
}

/**
 * Draws layers by the graphics card, and objects that an effect is at work on where they are now, faded and in other
 * colours. What it sets on its context holds as long as it lives: pictures are premultiplied as they are uploaded,
 * and blended as such. Players that draw there rely on it.
 */

import { app } from '../../core/app';
import type { XY } from '../../geometry/XY';
import type { SlideInfo } from '../../protocol/slides/show';
import { GlHelpers } from '../context/GlHelpers';
import { RenderContextGl } from '../context/RenderContextGl';
import type { LayerImageInfo, LayerRenderer, RenderProperties } from './LayerRenderer';

const vertexShader = `
attribute vec2 a_position;
attribute vec2 a_texCoord;
varying vec2 v_texCoord;
void main() {
	gl_Position = vec4(a_position, 0.0, 1.0);
	v_texCoord = a_texCoord;
}
`;

const fragmentShader = `
precision mediump float;
uniform vec4 fromFillColor;
uniform vec4 toFillColor;
uniform vec4 fromLineColor;
uniform vec4 toLineColor;
uniform float alpha;
uniform sampler2D u_sampler;
varying vec2 v_texCoord;
${GlHelpers.nearestPointOnSegment}${GlHelpers.computeColor}
void main() {
	gl_FragColor = computeColor(texture2D(u_sampler, v_texCoord)) * alpha;
}
`;

/** The first row of a picture is its upper one. */
const texturePoints = new Float32Array([0, 1, 1, 1, 0, 0, 1, 0]);

/** At full size each takes some 8 MB of the graphics card. More than these stay only while slides in use need them. */
const MANY_TEXTURES = 32;
/** A transition draws two slides in turns. */
const RECENT_SLIDES = 4;

export class LayerRendererGl implements LayerRenderer {
	/** The whole canvas: bottom left, bottom right, top left, top right. */
	static readonly DefaultVertices = new Float32Array([-1, -1, 1, -1, -1, 1, 1, 1]);
	static readonly DefaultFromColor = new Float32Array(4);
	static readonly DefaultToColor = new Float32Array(4);

	private readonly glContext: RenderContextGl;
	private gl?: WebGL2RenderingContext;
	private readonly program: WebGLProgram;
	private readonly vao: WebGLVertexArrayObject;
	private readonly positions: WebGLBuffer;
	/** By what their pictures show, each with the count of slides at its last use; the one drawn last comes last. */
	private readonly textureCache = new Map<string, { texture: WebGLTexture; slide: number }>();
	private slidesBegun = 0;
	private readonly imageBitmapIdMap = new WeakMap<ImageBitmap, number>();
	private imageBitmapIdCounter = 0;
	private disposed = false;

	constructor(offscreenCanvas: OffscreenCanvas) {
		this.glContext = new RenderContextGl(offscreenCanvas);
		const gl = this.glContext.getGl()!;
		this.gl = gl;
		const { glContext } = this;
		this.program = glContext.createProgram(
			glContext.createVertexShader(vertexShader)!,
			glContext.createFragmentShader(fragmentShader)!,
		)!;
		this.vao = gl.createVertexArray();
		gl.bindVertexArray(this.vao);
		const bufferFor = (name: string) => {
			const buffer = gl.createBuffer();
			const place = gl.getAttribLocation(this.program, name);
			gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
			gl.enableVertexAttribArray(place);
			gl.vertexAttribPointer(place, 2, gl.FLOAT, false, 0, 0);
			return buffer;
		};
		this.positions = bufferFor('a_position');
		bufferFor('a_texCoord');
		gl.bufferData(gl.ARRAY_BUFFER, texturePoints, gl.STATIC_DRAW);

		gl.enable(gl.BLEND);
		gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
		gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true);
		gl.disable(gl.DEPTH_TEST);
	}

	/** What the properties of an object come to, for programs that draw it. */
	static computeColor(properties?: RenderProperties) {
		const { fromFillColor, toFillColor, fromLineColor, toLineColor } = properties?.colorMap ?? {};
		const { DefaultFromColor, DefaultToColor } = LayerRendererGl;
		const hasFill = fromFillColor && toFillColor;
		const hasLine = fromLineColor && toLineColor;
		return {
			bounds: properties?.bounds,
			alpha: properties?.alpha ?? 1,
			fromFillColor: hasFill ? fromFillColor.toFloat32Array() : DefaultFromColor,
			toFillColor: hasFill ? toFillColor.toFloat32Array() : DefaultToColor,
			fromLineColor: hasLine ? fromLineColor.toFloat32Array() : DefaultFromColor,
			toLineColor: hasLine ? toLineColor.toFloat32Array() : DefaultToColor,
		};
	}

	isDisposed(): boolean {
		return this.disposed;
	}

	getRenderContext(): RenderContextGl {
		return this.glContext;
	}

	clearCanvas(): void {
		this.clearTo([1, 1, 1, 1]);
	}

	fillColor({ background }: Pick<SlideInfo, 'background'>): boolean {
		if (this.disposed) return true;
		this.slidesBegun++;
		this.dropOldTextures();
		const color = background?.fillColor ? this.hexToRgba(background.fillColor) : undefined;
		if (color) this.clearTo([color.r, color.g, color.b, color.a].map((channel) => channel / 255));
		else this.clearCanvas();
		return !background;
	}

	private clearTo([red, green, blue, alpha]: number[]): void {
		const { gl } = this;
		gl?.clearColor(red, green, blue, alpha);
		gl?.clear(gl.COLOR_BUFFER_BIT);
	}

	/** Nothing when it is no colour. */
	hexToRgba(hex: string): { r: number; g: number; b: number; a: number } | undefined {
		const digits = hex.replace(/^#/, '');
		if (!/^(?:[\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i.test(digits)) return undefined;
		const pairs = digits.length < 6 ? [...digits].map((digit) => digit + digit) : digits.match(/../g)!;
		const [r, g, b, a = 255] = pairs.map((pair) => Number.parseInt(pair, 16));
		return { r, g, b, a };
	}

	drawBitmap(picture: LayerImageInfo | ImageBitmap | undefined, properties?: RenderProperties): void {
		const { gl, program } = this;
		if (!gl) {
			app.console.log('LayerRenderer is disposed');
			return;
		}
		if (!picture) {
			app.console.log('LayerRenderer.drawBitmap: no image');
			return;
		}
		const texture = this.textureOf(picture);
		if (!texture) return;
		const { bounds, alpha, ...colors } = LayerRendererGl.computeColor(properties);
		gl.useProgram(program);
		gl.bindVertexArray(this.vao);
		gl.bindBuffer(gl.ARRAY_BUFFER, this.positions);
		const corners = bounds ? toClipSpace(bounds) : LayerRendererGl.DefaultVertices;
		gl.bufferData(gl.ARRAY_BUFFER, corners, gl.STATIC_DRAW);
		gl.uniform1f(gl.getUniformLocation(program, 'alpha'), alpha);
		for (const [name, color] of Object.entries(colors)) {
			gl.uniform4fv(gl.getUniformLocation(program, name), color);
		}
		gl.activeTexture(gl.TEXTURE0);
		gl.bindTexture(gl.TEXTURE_2D, texture);
		gl.uniform1i(gl.getUniformLocation(program, 'u_sampler'), 0);
		gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
	}

	private textureOf(picture: LayerImageInfo | ImageBitmap): WebGLTexture | null {
		const isBitmap = picture instanceof ImageBitmap;
		const key = isBitmap ? `imageBitmap_${this.numberOf(picture)}` : picture.checksum;
		const texture =
			this.textureCache.get(key)?.texture ??
			this.glContext.loadTexture(isBitmap ? picture : picture.data, false, true);
		if (!texture) return null;
		this.textureCache.delete(key);
		this.textureCache.set(key, { texture, slide: this.slidesBegun });
		return texture;
	}

	private dropOldTextures(): void {
		for (const [key, { texture, slide }] of this.textureCache) {
			const isNeeded = slide > this.slidesBegun - RECENT_SLIDES;
			if (isNeeded || this.textureCache.size <= MANY_TEXTURES) return;
			this.textureCache.delete(key);
			this.glContext.deleteTexture(texture);
		}
	}

	private numberOf(bitmap: ImageBitmap): number {
		const number = this.imageBitmapIdMap.get(bitmap) ?? this.imageBitmapIdCounter++;
		this.imageBitmapIdMap.set(bitmap, number);
		return number;
	}

	/** The graphics card gets its room back at once: browsers end the oldest contexts of a page that has many. */
	dispose(): void {
		this.gl?.getExtension('WEBGL_lose_context')?.loseContext();
		this.disposed = true;
		this.gl = undefined;
	}
}

function toClipSpace(points: readonly XY[]): Float32Array {
	return new Float32Array(points.flatMap(({ x, y }) => [2 * x - 1, 1 - 2 * y]));
}

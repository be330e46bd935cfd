/**
 * Draws the frames of a slide by the graphics card as rectangles with pictures on them: onto the canvas, or into a
 * texture, with a stencil for clips in both. Videos get their pictures into textures here, too. A frame is `begin`, any
 * number of rectangles, `end`; each `begin` sets all that it needs on the context.
 */

import type { Picture } from '../context/RenderContext';
import { RenderContextGl } from '../context/RenderContextGl';
import type { Edges } from '../players/AnimatedContentRenderInfo';

/** Pixels of the frame, from its top left. Negative sizes show the picture flipped over the same area. */
export type Rectangle = [x: number, y: number, width: number, height: number];

/** Three by three, column by column. */
export type Transform = readonly number[];

interface DrawTarget {
	framebuffer: WebGLFramebuffer;
	stencil: WebGLRenderbuffer;
}

const vertexShader = `#version 300 es
in vec2 a_unit;
uniform vec4 u_rect;
uniform mat3 u_transform;
uniform vec2 u_canvas;
uniform float u_yDirection;
out vec2 v_texCoord;
void main() {
	vec2 place = (u_transform * vec3(u_rect.xy + a_unit * u_rect.zw, 1.0)).xy;
	vec2 part = place / u_canvas;
	gl_Position = vec4(2.0 * part.x - 1.0, u_yDirection * (1.0 - 2.0 * part.y), 0.0, 1.0);
	v_texCoord = a_unit;
}
`;

/** All textures hold premultiplied colours. On phones, less precision can't tell the pixels of a large one apart. */
const fragmentShader = `#version 300 es
precision highp float;
uniform sampler2D u_texture;
uniform float u_alpha;
in vec2 v_texCoord;
out vec4 color;
void main() {
	color = texture(u_texture, v_texCoord) * u_alpha;
}
`;

const corners = new Float32Array([0, 0, 1, 0, 0, 1, 1, 1]);

export class SlideQuadsGl {
	static readonly identity: Transform = [1, 0, 0, 0, 1, 0, 0, 0, 1];

	private width = 0;
	private height = 0;
	/** Upwards on the canvas; a texture has its top row first. */
	private direction: 1 | -1 = 1;
	private texture: WebGLTexture | null = null;
	private target: DrawTarget | null = null;
	/** Asked once: the card has to finish all its work before it answers. */
	private targetsComplete?: boolean;
	private readonly frameTextures = new Map<unknown, WebGLTexture>();
	private readonly refusedSources = new WeakSet<Picture>();
	private readonly quadProgram: WebGLProgram | null;
	private readonly quadArray: WebGLVertexArrayObject | null = null;
	private readonly quadBuffer: WebGLBuffer | null = null;
	private readonly uniforms = new Map<string, WebGLUniformLocation | null>();

	constructor(readonly context: RenderContextGl) {
		this.quadProgram = this.createProgram();
		const { gl, quadProgram } = this;
		if (!gl || !quadProgram) return;
		this.quadArray = gl.createVertexArray();
		this.quadBuffer = gl.createBuffer();
		gl.bindVertexArray(this.quadArray);
		gl.bindBuffer(gl.ARRAY_BUFFER, this.quadBuffer);
		gl.bufferData(gl.ARRAY_BUFFER, corners, gl.STATIC_DRAW);
		const unit = gl.getAttribLocation(quadProgram, 'a_unit');
		gl.enableVertexAttribArray(unit);
		gl.vertexAttribPointer(unit, 2, gl.FLOAT, false, 0, 0);
		gl.bindVertexArray(null);
		for (const name of ['u_rect', 'u_transform', 'u_canvas', 'u_yDirection', 'u_texture', 'u_alpha']) {
			this.uniforms.set(name, gl.getUniformLocation(quadProgram, name));
		}
	}

	private createProgram(): WebGLProgram | null {
		const { context } = this;
		if (context.isDisposed()) return null;
		const shaders = [
			context.createVertexShader(vertexShader)!,
			context.createFragmentShader(fragmentShader)!,
		] as const;
		const program = context.createProgram(...shaders);
		// They go with the program.
		for (const shader of shaders) this.gl?.deleteShader(shader);
		return program;
	}

	private get gl(): WebGL2RenderingContext | undefined {
		return this.context.getGl();
	}

	get frameWidth(): number {
		return this.width;
	}

	get frameHeight(): number {
		return this.height;
	}

	get yDirection(): 1 | -1 {
		return this.direction;
	}

	// --- Frames

	/** In pixels. A texture always starts empty. False when nothing can be drawn; no `end` then. */
	begin(width: number, height: number, texture?: WebGLTexture | null, clear = true): boolean {
		const { gl } = this;
		if (!gl) return false;
		this.width = width;
		this.height = height;
		const target = texture ? this._targetTexture(texture) : null;
		if (texture && !target) return false;
		this.texture = texture ?? null;
		this.target = target;
		this.direction = target ? -1 : 1;
		gl.viewport(0, 0, width, height);
		if (clear) {
			gl.clearColor(0, 0, 0, 1);
			gl.clear(gl.COLOR_BUFFER_BIT);
		}
		// Pictures overlap as they are drawn, and one that is flipped shows its back.
		gl.disable(gl.DEPTH_TEST);
		gl.disable(gl.CULL_FACE);
		gl.enable(gl.BLEND);
		gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
		return true;
	}

	private _targetTexture(texture: WebGLTexture): DrawTarget | null {
		if (this.targetsComplete === false) return null;
		const { width, height } = this;
		const gl = this.gl!;
		gl.bindTexture(gl.TEXTURE_2D, texture);
		gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, null);
		const target = { framebuffer: gl.createFramebuffer(), stencil: gl.createRenderbuffer() };
		gl.bindRenderbuffer(gl.RENDERBUFFER, target.stencil);
		gl.renderbufferStorage(gl.RENDERBUFFER, gl.STENCIL_INDEX8, width, height);
		gl.bindFramebuffer(gl.FRAMEBUFFER, target.framebuffer);
		gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
		gl.framebufferRenderbuffer(gl.FRAMEBUFFER, gl.STENCIL_ATTACHMENT, gl.RENDERBUFFER, target.stencil);
		this.targetsComplete ??= gl.checkFramebufferStatus(gl.FRAMEBUFFER) === gl.FRAMEBUFFER_COMPLETE;
		if (this.targetsComplete) return target;
		this._releaseTarget(null, target);
		return null;
	}

	/** What is drawn from here on goes to the canvas. */
	end(): void {
		const { gl, texture, target } = this;
		this.texture = this.target = null;
		if (!gl) return;
		gl.disable(gl.BLEND);
		gl.bindVertexArray(null);
		if (target) this._releaseTarget(texture, target);
	}

	private _releaseTarget(texture: WebGLTexture | null, { framebuffer, stencil }: DrawTarget): void {
		const { context } = this;
		const gl = this.gl!;
		gl.bindFramebuffer(gl.FRAMEBUFFER, null);
		gl.deleteFramebuffer(framebuffer);
		gl.deleteRenderbuffer(stencil);
		gl.viewport(0, 0, context.canvas.width, context.canvas.height);
		this.direction = 1;
		if (!texture || !context.isMipMapped(texture)) return;
		gl.bindTexture(gl.TEXTURE_2D, texture);
		gl.generateMipmap(gl.TEXTURE_2D);
	}

	drawQuad(
		texture: WebGLTexture,
		rectangle: Readonly<Rectangle>,
		alpha = 1,
		transform: Transform = SlideQuadsGl.identity,
	): void {
		const { gl, uniforms, width, height } = this;
		if (!gl) return;
		const at = (name: string) => uniforms.get(name)!;
		gl.useProgram(this.quadProgram);
		gl.bindVertexArray(this.quadArray);
		gl.activeTexture(gl.TEXTURE0);
		gl.bindTexture(gl.TEXTURE_2D, texture);
		gl.uniform1i(at('u_texture'), 0);
		gl.uniform1f(at('u_alpha'), alpha);
		gl.uniform4f(at('u_rect'), ...rectangle);
		gl.uniformMatrix3fv(at('u_transform'), false, transform);
		gl.uniform2f(at('u_canvas'), width, height);
		gl.uniform1f(at('u_yDirection'), this.direction);
		gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
	}

	// --- Videos

	frameRectangle({ edges, mirror }: { edges: Edges; mirror: number }): Rectangle {
		const [left, right, top, bottom] = edges;
		const [x, y] = [left * this.width, top * this.height];
		const [width, height] = [(right - left) * this.width, (bottom - top) * this.height];
		const [isFlippedAcross, isFlippedDown] = [mirror & 1, mirror & 2];
		return [
			isFlippedAcross ? x + width : x,
			isFlippedDown ? y + height : y,
			isFlippedAcross ? -width : width,
			isFlippedDown ? -height : height,
		];
	}

	/** With what the source shows now. The key is whatever its owner tells its sources apart by. */
	frameTexture(key: unknown, source: Picture): WebGLTexture | null {
		const { gl, frameTextures, refusedSources } = this;
		if (!gl || refusedSources.has(source)) return null;
		// One that begins again has none for a moment: the last one stays.
		if (source instanceof HTMLVideoElement && !hasPicture(source)) return frameTextures.get(key) ?? null;
		const texture = frameTextures.get(key) ?? RenderContextGl.bindNewTexture(gl);
		frameTextures.set(key, texture);
		gl.activeTexture(gl.TEXTURE0);
		gl.bindTexture(gl.TEXTURE_2D, texture);
		if (RenderContextGl.uploadPicture(gl, source)) return texture;
		refusedSources.add(source);
		return null;
	}

	clearFrames(): void {
		for (const texture of this.frameTextures.values()) this.context.deleteTexture(texture);
		this.frameTextures.clear();
	}

	dispose(): void {
		this.clearFrames();
		const { gl } = this;
		gl?.deleteProgram(this.quadProgram);
		gl?.deleteVertexArray(this.quadArray);
		gl?.deleteBuffer(this.quadBuffer);
	}
}

const hasPicture = ({ readyState }: HTMLVideoElement) => readyState >= HTMLMediaElement.HAVE_CURRENT_DATA;

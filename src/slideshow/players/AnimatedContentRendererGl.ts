/**
 * Draws media by the graphics card. It relies on what `LayerRendererGl` has set on the context, and leaves that as it
 * was. Each player has a program of its own, so that one that ends takes nothing from the others.
 */

import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { MediaInfo } from '../../protocol/slides/show';
import { RenderContextGl } from '../context/RenderContextGl';
import type { Look } from '../presentation/DrawState';
import { AnimatedContentRenderer } from './AnimatedContentRenderer';
import type { AnimatedContentRenderInfo } from './AnimatedContentRenderInfo';

const vertexShader = `#version 300 es
in vec4 a_position;
in vec2 a_texCoord;
uniform mat3 u_transform;
out vec2 v_texCoord;
void main() {
	gl_Position = vec4((u_transform * vec3(a_position.xy, 1.0)).xy, a_position.z, 1.0);
	v_texCoord = a_texCoord;
}
`;

const fragmentShader = `#version 300 es
precision mediump float;
in vec2 v_texCoord;
uniform sampler2D slideTexture;
uniform float u_alpha;
out vec4 color;
void main() {
	color = texture(slideTexture, v_texCoord) * u_alpha;
}
`;

const UNCHANGED = [1, 0, 0, 0, 1, 0, 0, 0, 1];
/** x, y and z of a corner, and where it lies on the picture. */
const BYTES_OF_A_CORNER = 5 * 4;

export abstract class AnimatedContentRendererGl<
	Info extends AnimatedContentRenderInfo = AnimatedContentRenderInfo,
> extends AnimatedContentRenderer<Info> {
	protected _program: WebGLProgram | null = null;
	/** The browser doesn't give out the media's pictures: nothing more is drawn. */
	isRefused = false;

	static getVertexShader(): string {
		return vertexShader;
	}

	static getFragmentShader(): string {
		return fragmentShader;
	}

	/** Red, green, blue and alpha of what the texture shows before the first picture. */
	abstract placeholderPixel(): readonly [number, number, number, number];

	ensureProgram(): void {
		const { _context: context } = this;
		if (this._program || context.is2dGl() || this.isDisposed()) return;
		const shaders = [
			context.createVertexShader(AnimatedContentRendererGl.getVertexShader())!,
			context.createFragmentShader(AnimatedContentRendererGl.getFragmentShader())!,
		] as const;
		this._program = context.createProgram(...shaders);
		// They go with the program.
		for (const shader of shaders) this.gl?.deleteShader(shader);
	}

	deleteProgram(): void {
		if (this._program) this.gl?.deleteProgram(this._program);
		this._program = null;
	}

	override deleteResources(): void {
		super.deleteResources();
		this.deleteProgram();
	}

	initTexture(): WebGLTexture | null {
		return this._context.createTextureWithColor(new Uint8Array(this.placeholderPixel()));
	}

	/** From -1 to 1 across the slide, and down it. */
	setupPositions(
		xMin: number,
		xMax: number,
		yMin: number,
		yMax: number,
		mirror = 0,
	): WebGLVertexArrayObject | null {
		const { gl } = this;
		if (!gl) return null;
		const [left, right] = mirror & 1 ? [1, 0] : [0, 1];
		const [top, bottom] = mirror & 2 ? [0, 1] : [1, 0];
		const corners = new Float32Array([
			...[xMin, -yMin, 0, left, top],
			...[xMax, -yMin, 0, right, top],
			...[xMin, -yMax, 0, left, bottom],
			...[xMax, -yMax, 0, right, bottom],
		]);
		gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
		gl.bufferData(gl.ARRAY_BUFFER, corners, gl.STATIC_DRAW);
		const vao = gl.createVertexArray();
		gl.bindVertexArray(vao);
		this.ensureProgram();
		const program = this.programToUse();
		if (!program) return null;
		const readFrom = (name: string, count: number, start: number) => {
			const place = gl.getAttribLocation(program, name);
			gl.enableVertexAttribArray(place);
			gl.vertexAttribPointer(place, count, gl.FLOAT, false, BYTES_OF_A_CORNER, start);
		};
		readFrom('a_position', 3, 0);
		readFrom('a_texCoord', 2, 3 * 4);
		return vao;
	}

	setupRectangleInDocumentPositions(
		{ x, y, width, height }: Pick<MediaInfo, 'x' | 'y' | 'width' | 'height'>,
		docWidth: number,
		docHeight: number,
		mirror = 0,
	): WebGLVertexArrayObject | null {
		const edges = this.getDocumentPositions(x, y, width, height, docWidth, docHeight);
		const [xMin, xMax, yMin, yMax] = edges.map((edge) => 2 * edge - 1);
		return this.setupPositions(xMin, xMax, yMin, yMax, mirror);
	}

	/** Whole, even where an effect shows only a piece of it. */
	override render(look?: Look): void {
		const { gl, info } = this;
		if (!gl || !info || look?.state.hidden || this.isRefused) return;
		const program = this.programToUse();
		const picture = program && this.getDrawable();
		if (!picture) return;
		gl.useProgram(program);
		gl.activeTexture(gl.TEXTURE0);
		gl.bindVertexArray(info.getVao());
		gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, true);
		gl.bindTexture(gl.TEXTURE_2D, info.getTexture());
		this.isRefused = !RenderContextGl.uploadPicture(gl, picture);
		gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false);
		if (this.isRefused) return;
		gl.uniform1f(gl.getUniformLocation(program, 'u_alpha'), look?.state.alpha ?? 1);
		const transform = AnimatedContentRendererGl.clipSpaceTransform(look);
		gl.uniformMatrix3fv(gl.getUniformLocation(program, 'u_transform'), false, transform);
		gl.uniform1i(gl.getUniformLocation(program, 'slideTexture'), 0);
		gl.enable(gl.BLEND);
		gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
		gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
	}

	/** What an effect does to the object on the slide, as the card counts: from -1 to 1, and upwards. Column by column. */
	static clipSpaceTransform(look?: Look): number[] {
		const transform = Matrix2D.fromArray(look?.state.transform);
		if (!look || !transform) return UNCHANGED;
		const toClip = Matrix2D.IDENTITY.scale(2 / look.slideWidth, -2 / look.slideHeight).translate(-1, 1);
		const { a, b, c, d, e, f } = toClip.invert()!.then(transform).then(toClip);
		return [a, b, 0, c, d, 0, e, f, 1];
	}

	private get gl(): WebGL2RenderingContext | undefined {
		const isUsable = !this.isDisposed() && !this._context.is2dGl();
		return isUsable ? (this._context.getGl() as WebGL2RenderingContext | undefined) : undefined;
	}

	private programToUse(): WebGLProgram | null {
		if (!this._program) app.console.error('AnimatedContentRenderer: program is not valid');
		return this._program;
	}
}

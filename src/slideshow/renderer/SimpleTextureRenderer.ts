/** Draws textures over the canvas of a show by the graphics card. All transitions and overlays do it this way. */

import type { RenderContext } from '../context/RenderContext';
import { RenderContextGl } from '../context/RenderContextGl';

/** Of each corner the place on the canvas and in the texture: bottom left, bottom right, top left, top right. */
const corners = [
	[-1, -1, 0, 0, 1],
	[1, -1, 0, 1, 1],
	[-1, 1, 0, 0, 0],
	[1, 1, 0, 1, 0],
];
const FLOAT = 4;

/** `v_texCoord` runs from the top left to the bottom right, as the rows of a picture do. */
const vertexShader = `#version 300 es
in vec4 a_position;
in vec2 a_texCoord;
out vec2 v_texCoord;
void main() {
	gl_Position = a_position;
	v_texCoord = a_texCoord;
}
`;

export abstract class SimpleTextureRenderer {
	readonly context: RenderContextGl;
	/** On a disposed context nothing draws. */
	readonly gl: WebGL2RenderingContext;
	program: WebGLProgram | null = null;
	vao: WebGLVertexArrayObject | null = null;
	positionBuffer: WebGLBuffer | null = null;

	/** Throws where there is no graphics card. */
	constructor(context: RenderContext) {
		if (!(context instanceof RenderContextGl)) throw new Error('Only a graphics card draws this');
		this.context = context;
		this.gl = context.getGl()!;
	}

	getVertexShader(): string {
		return vertexShader;
	}

	abstract getFragmentShader(): string;

	/** Throws when a shader is refused. */
	createProgram(): void {
		const { context, gl } = this;
		if (context.isDisposed()) return;
		const shaders = [
			context.createVertexShader(this.getVertexShader())!,
			context.createFragmentShader(this.getFragmentShader())!,
		];
		this.program = context.createProgram(shaders[0], shaders[1]);
		// They go with the program.
		for (const shader of shaders) gl.deleteShader(shader);
	}

	/** Makes `vao`, with which the program covers the canvas. */
	prepareTransition(): void {
		if (this.context.isDisposed() || !this.program) return;
		this.initBuffers();
		this.initUniforms();
	}

	initBuffers(): void {
		const { gl } = this;
		this.vao = gl.createVertexArray();
		this.positionBuffer = gl.createBuffer();
		gl.bindVertexArray(this.vao);
		gl.bindBuffer(gl.ARRAY_BUFFER, this.positionBuffer);
		gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(corners.flat()), gl.STATIC_DRAW);
		this.readCorners('a_position', 3, 0);
		this.readCorners('a_texCoord', 2, 3);
	}

	private readCorners(name: string, size: number, offset: number): void {
		const { gl, program } = this;
		const place = gl.getAttribLocation(program!, name);
		if (place < 0) return;
		gl.enableVertexAttribArray(place);
		gl.vertexAttribPointer(place, size, gl.FLOAT, false, corners[0].length * FLOAT, offset * FLOAT);
	}

	/** For what stays the same in all frames. */
	initUniforms(): void {}

	/** The textures belong to others. */
	releaseResources(): void {
		const { context, gl } = this;
		if (!context.isDisposed()) {
			gl.bindVertexArray(null);
			gl.deleteVertexArray(this.vao);
			gl.deleteBuffer(this.positionBuffer);
			gl.deleteProgram(this.program);
		}
		this.vao = this.positionBuffer = this.program = null;
	}
}

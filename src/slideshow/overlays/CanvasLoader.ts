/** What a show looks like until its first slide is there: a part of a ring that turns. */

import { TextureAnimationBase } from './TextureAnimationBase';

/**
 * The position goes through as it is and no texture coordinates are handed on, as the fragment
 * shader finds its place from gl_FragCoord alone.
 */
const vertexShader = `#version 300 es
in vec4 a_position;
void main() {
	gl_Position = a_position;
}
`;

/** Lengths are parts of the canvas's height. */
const fragmentShader = `#version 300 es
precision highp float;
uniform vec2 u_resolution;
uniform float u_time;
out vec4 outColor;

const float outerRadius = 0.04;
const float innerRadius = outerRadius - outerRadius * 0.2;

void main() {
	vec2 p = (gl_FragCoord.xy / u_resolution - 0.5) * vec2(u_resolution.x / u_resolution.y, 1.0);
	float r = length(p);
	if (r > outerRadius || r < innerRadius) discard;
	float angle = atan(p.y, p.x) + u_time * 5.0;
	if (mod(angle, 6.28318) > 3.14159 * 0.5) discard;
	outColor = vec4(vec3(0.8), 1.0);
}
`;

/**
 * The constructor readies the program, startLoader begins a loop in which turn draws and asks for
 * the next frame, and stopLoader ends it and deletes the program, so an instance serves for one
 * run.
 */
export class CanvasLoaderGl extends TextureAnimationBase {
	/** While it turns. */
	private animationId: number | null = null;
	private startTime: number | null = null;
	/** Seconds. */
	private time = 0;
	private uResolutionLoc: WebGLUniformLocation | null = null;
	private uTimeLoc: WebGLUniformLocation | null = null;

	constructor(...canvasContext: ConstructorParameters<typeof TextureAnimationBase>) {
		super(...canvasContext);
		this.prepareTransition();
		if (!this.program) return;
		// Looked up only after super(), as the initialisers of the fields run then and would set
		// the locations back to null.
		this.uResolutionLoc = this.gl.getUniformLocation(this.program, 'u_resolution');
		this.uTimeLoc = this.gl.getUniformLocation(this.program, 'u_time');
	}

	override getVertexShader(): string {
		return vertexShader;
	}

	override getFragmentShader(): string {
		return fragmentShader;
	}

	startLoader(): void {
		// A second loop would overwrite animationId, and the first could no longer be cancelled.
		if (this.context.isDisposed() || this.animationId !== null) return;
		this.startTime = performance.now();
		this.turn();
	}

	private readonly turn = () => {
		const now = performance.now();
		this.startTime ??= now;
		// Taken from the clock, so the speed doesn't depend on the frame rate: at 5 radians a
		// second a turn takes about 1.26 s.
		this.time = (now - this.startTime) / 1000;
		this.render();
		this.animationId = requestAnimationFrame(this.turn);
	};

	/** Ends the sign for good that something loads: the next show has one of its own. */
	stopLoader(): void {
		if (this.animationId === null) return;
		cancelAnimationFrame(this.animationId);
		this.animationId = this.startTime = null;
		// The frame is cancelled before this check, since turn asks for further frames even when
		// the context is disposed.
		if (this.context.isDisposed()) return;
		const { gl } = this;
		gl.clear(gl.COLOR_BUFFER_BIT);
		gl.deleteVertexArray(this.vao);
		gl.deleteProgram(this.program);
		this.vao = this.program = null;
		gl.bindBuffer(gl.ARRAY_BUFFER, null);
		gl.bindVertexArray(null);
		gl.useProgram(null);
		gl.flush();
	}

	render(): void {
		if (this.context.isDisposed()) return;
		this.beginFrame();
		this.gl.drawArrays(this.gl.TRIANGLE_STRIP, 0, 4);
	}

	override renderUniformValue(): void {
		const { width, height } = this.context.canvas;
		this.gl.uniform2f(this.uResolutionLoc, width, height);
		this.gl.uniform1f(this.uTimeLoc, this.time);
	}
}

/** Without a graphics card nothing turns. */
export class CanvasLoader2d {
	startLoader(): void {}

	stopLoader(): void {}
}

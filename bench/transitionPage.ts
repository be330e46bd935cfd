/** The page's side of the measurement of transitions: those of the client, with two slides as pictures. */

import { BareGpu, finish, flatVertexShader, wholeCanvas } from './bareGpu';
import { ratio } from './rounds';

const [WIDTH, HEIGHT] = [1920, 1080];
const FRAMES = 16;

/**
 * At time 0 only the leaving picture shows, at 1 only the entering one; 0.25 takes three quarters
 * of the first and one of the second.
 */
const fadeShader = `#version 300 es
precision highp float;
uniform sampler2D leaving;
uniform sampler2D entering;
uniform float time;
in vec2 place;
out vec4 color;
void main() {
	color = mix(texture(leaving, place), texture(entering, place), time);
}`;

const cubeVertexShader = `#version 300 es
in vec4 a_position;
in vec2 a_texCoord;
uniform mat4 placement;
out vec2 place;
void main() {
	gl_Position = placement * a_position;
	place = a_texCoord;
}`;

/**
 * Draws either side of the cube, whichever texture is bound to the sampler's unit. The light
 * scales the colour but not the alpha, so 1 leaves the picture as it is.
 */
const cubeShader = `#version 300 es
precision highp float;
uniform sampler2D leaving;
uniform float light;
in vec2 place;
out vec4 color;
void main() {
	vec4 seen = texture(leaving, place);
	color = vec4(seen.rgb * light, seen.a);
}`;

export async function measure(): Promise<number> {
	const { app } = await import('../src/core/app');
	// Has to be there before the modules below are loaded and used: a map whose events go nowhere.
	Object.assign(app, { map: { fire() {} } });
	const { RenderContextGl } = await import('../src/slideshow/context/RenderContextGl');
	const { createTransition } = await import('../src/slideshow/transition/createTransition');
	const { TransitionFilterInfo } = await import('../src/slideshow/transition/TransitionFilterInfo');
	const { TransitionType, TransitionSubType } = await import('../src/slideshow/transition/types');
	const { matrixAt } = await import('../src/slideshow/transition3d/operations');
	const { cornersOf } = await import('../src/slideshow/transition3d/pieces');
	const { cube } = await import('../src/slideshow/transition3d/meshes/wholeSlides');
	const { camera } = await import('../src/slideshow/transition3d/Transition3d');

	const pictures = ['#3060a0', '#f0e0c0'].map(pictureOf);
	const canvas = document.createElement('canvas');
	Object.assign(canvas, { width: WIDTH, height: HEIGHT });
	// Without the caveat flag, a browser that only has slow software rendering still gives a
	// context.
	const context = new RenderContextGl(canvas, { stencil: true, failIfMajorPerformanceCaveat: false });
	const [current, next] = pictures.map((picture) => context.loadTexture(picture)!);
	const transitions = (
		[
			[TransitionType.FADE, TransitionSubType.CROSSFADE],
			[TransitionType.MISCSHAPEWIPE, TransitionSubType.CORNERSOUT],
		] as const
	).map(([type, subtype]) => {
		const transitionFilterInfo = new TransitionFilterInfo(type, subtype, true, true);
		return createTransition({ context, transitionFilterInfo, current, next }, true)!;
	});
	// Takes the middle of each of the 16 steps: frame 0 gives 0.03125, frame 15 gives 0.96875, and
	// frame 16 starts over. The ends 0 and 1, where a transition stands still, are never drawn.
	const timeOf = (frame: number) => ((frame % FRAMES) + 0.5) / FRAMES;
	let frame = 0;
	const drawWithClient = () => {
		const time = timeOf(frame++);
		for (const transition of transitions) transition.perform(time);
		finish(context.getGl()!);
	};

	const gpu = new BareGpu(WIDTH, HEIGHT);
	const { gl } = gpu;
	const textures = pictures.map((picture) => gpu.texture(picture));
	const { leaving, entering, all = [] } = cube(true);
	const pieces = [leaving[0], entering[0]];
	// The corners of both pieces lie in one buffer, six for each, which is what the offsets in
	// drawBare count on.
	const turning = gpu.program(cubeVertexShader, cubeShader, cornersOf(pieces));
	const [placement, light] = [turning.at('placement'), turning.at('light')];
	// Worked out ahead for every frame, so that drawBare only uploads matrices. A corner goes
	// through its piece's own operations first, then those shared by all pieces, then the camera.
	const placements = Array.from({ length: FRAMES }, (_, at) =>
		pieces.map(({ operations }) => {
			const place = matrixAt(all, timeOf(at)).multiply(matrixAt(operations, timeOf(at)));
			return camera.multiply(place).toFloat32Array();
		}),
	);
	const fading = gpu.program(flatVertexShader, fadeShader, wholeCanvas);
	// A uniform goes to the program in use, so this follows directly on the making of the fade's
	// program.
	gl.uniform1i(fading.at('entering'), 1);
	const time = fading.at('time');
	// Counts apart from the client's frames, so the nth call on either side draws the same time.
	let bareFrame = 0;
	const begin = ({ program, array }: typeof fading) => {
		// Both pictures of a frame go onto the same canvas. Clearing the depth as well keeps the
		// cube from being tested against what an earlier frame left.
		gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
		gl.useProgram(program);
		gl.bindVertexArray(array);
	};
	const drawBare = () => {
		const at = bareFrame++ % FRAMES;
		begin(fading);
		for (const [unit, texture] of textures.entries()) {
			gl.activeTexture(gl.TEXTURE0 + unit);
			gl.bindTexture(gl.TEXTURE_2D, texture);
		}
		gl.uniform1f(time, timeOf(at));
		gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);

		begin(turning);
		gl.enable(gl.DEPTH_TEST);
		gl.enable(gl.CULL_FACE);
		// The loop above leaves unit 1 active. Without this, the cube's textures would be bound
		// there, while its sampler reads unit 0.
		gl.activeTexture(gl.TEXTURE0);
		gl.uniform1f(light, 1);
		for (const [piece, texture] of textures.entries()) {
			gl.bindTexture(gl.TEXTURE_2D, texture);
			gl.uniformMatrix4fv(placement, false, placements[at][piece]);
			// Piece 0 takes corners 0 to 5 with the leaving picture, piece 1 takes 6 to 11 with
			// the entering one.
			gl.drawArrays(gl.TRIANGLES, piece * 6, 6);
		}
		// This state outlives the frame, and the next fade is to be drawn without depth test or
		// culling.
		gl.disable(gl.DEPTH_TEST);
		gl.disable(gl.CULL_FACE);
		finish(gl);
	};
	return ratio(drawWithClient, drawBare);
}

function pictureOf(color: string): HTMLCanvasElement {
	const canvas = document.createElement('canvas');
	Object.assign(canvas, { width: WIDTH, height: HEIGHT });
	const context = canvas.getContext('2d')!;
	context.fillStyle = color;
	context.fillRect(0, 0, WIDTH, HEIGHT);
	return canvas;
}

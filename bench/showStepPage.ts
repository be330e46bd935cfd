/** The page's side of the measurement of a step: a show in the client that runs there, between its first two slides. */

import type { VectorCompositor } from '../src/slideshow/vector/VectorCompositor';
import { BareGpu, finish, flatVertexShader, pictureShader, wholeCanvas } from './bareGpu';
import { ratio } from './rounds';
import { beginShow, type Client, until } from './shownSlide';

export async function measure(): Promise<number> {
	const presenter = await beginShow(window as unknown as Client);
	const { _slideShowNavigator: navigator } = presenter;
	const compositor = presenter._slideCompositor as VectorCompositor;
	// Both slides must be painted completely before the timing starts. Otherwise the first steps
	// would include that painting, and the textures below would be taken from unfinished pictures.
	await until(() => {
		const sets = [...compositor.layers.values()].flat();
		return sets.length === 2 && sets.every(({ layers, unpainted }) => layers.length && !unpainted.length);
	});
	const { gl } = presenter._slideRenderer!._context as { gl: WebGL2RenderingContext };
	const step = () => {
		// Goes to and fro between slides 0 and 1, so any number of repeats works without reaching
		// the show's end.
		navigator.displaySlide(1 - navigator.currentSlideIndex!, true);
		presenter._slideRenderer!.renderPendingFrame();
		finish(gl);
	};

	const [width, height] = compositor.getCanvasSize();
	const gpu = new BareGpu(width, height);
	const bare = gpu.gl;
	// Uploaded once, outside the timed work: a bare step only binds a texture and draws.
	const textures = [0, 1].map((index) => gpu.texture(compositor.getSlide(index)!));
	gpu.program(flatVertexShader, pictureShader, wholeCanvas);
	let shown = 0;
	const drawBare = () => {
		shown = 1 - shown;
		bare.clear(bare.COLOR_BUFFER_BIT);
		bare.bindTexture(bare.TEXTURE_2D, textures[shown]);
		// Four corners in a strip make the two triangles that carry the picture.
		bare.drawArrays(bare.TRIANGLE_STRIP, 0, 4);
		finish(bare);
	};
	return ratio(step, drawBare);
}

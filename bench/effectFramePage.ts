/** The page's side of the measurement of frames with effects: a show in the client that runs there, on its first slide. */

import type { VectorCompositor } from '../src/slideshow/vector/VectorCompositor';
import { BareGpu, finish, pictureShader } from './bareGpu';
import { ratio } from './rounds';
import { beginShow, type Client, until } from './shownSlide';

/**
 * One square serves for all pictures: its corners are the texture coordinates from 0 to 1, which
 * `area` moves by its first two numbers and stretches by its last two.
 */
const vertexShader = `#version 300 es
in vec4 a_position;
in vec2 a_texCoord;
uniform vec4 area;
out vec2 place;
void main() {
	gl_Position = vec4(area.xy + a_texCoord * area.zw, 0.0, 1.0);
	place = a_texCoord;
}`;

/**
 * Five numbers a corner, as BareGpu.program expects them: an empty position, then the corners (0,
 * 0), (0, 1), (1, 0) and (1, 1), in the order of a triangle strip.
 */
const unitSquare = new Float32Array([0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 1, 1]);

export async function measure(): Promise<number> {
	const presenter = await beginShow(window as unknown as Client);
	const { clock } = presenter._slideShowHandler;
	const renderer = presenter._slideRenderer!;
	const compositor = presenter._slideCompositor as VectorCompositor;
	// Layers are painted bit by bit. Frames only compare once a set has more than 100 of them and
	// none is left to paint.
	const { layers } = await until(() =>
		[...compositor.layers.values()].flat().find((set) => set.layers.length > 100 && !set.unpainted.length),
	);
	const { gl } = renderer._context as { gl: WebGL2RenderingContext };
	const drawWithClient = () => {
		clock.update();
		finish(gl);
	};

	const [width, height] = compositor.getCanvasSize();
	const gpu = new BareGpu(width, height);
	const bare = gpu.gl;
	// The first two of `pixels` are used as the place, the last two as the size, so each bare
	// texture is as large as the client's layer.
	const pictures = layers.map(({ pixels }) => ({
		pixels,
		texture: gpu.texture(pictureOf(pixels[2], pixels[3])),
	}));
	const area = gpu.program(vertexShader, pictureShader, unitSquare).at('area');
	bare.enable(bare.BLEND);
	bare.blendFunc(bare.ONE, bare.ONE_MINUS_SRC_ALPHA);
	let moved = 0;
	const drawBare = () => {
		// One pixel further to the right with each frame, and back to the start after 100, so that
		// the bare pictures move too.
		moved = (moved + 1) % 100;
		bare.clear(bare.COLOR_BUFFER_BIT);
		for (const { pixels, texture } of pictures) {
			const [x, y, across, down] = pixels;
			bare.bindTexture(bare.TEXTURE_2D, texture);
			// From pixels to the range of -1 to 1. On a canvas of 1920 by 1080, the point (480,
			// 270) becomes (-0.5, 0.5). The height is negative because the card counts upwards and
			// the page downwards.
			bare.uniform4f(
				area,
				(2 * (x + moved)) / width - 1,
				1 - (2 * y) / height,
				(2 * across) / width,
				(-2 * down) / height,
			);
			bare.drawArrays(bare.TRIANGLE_STRIP, 0, 4);
		}
		finish(bare);
	};
	return ratio(drawWithClient, drawBare);
}

/**
 * An ellipse that touches all four edges and leaves the corners transparent, like the shapes of
 * the moving deck.
 */
function pictureOf(width: number, height: number): OffscreenCanvas {
	const canvas = new OffscreenCanvas(width, height);
	const context = canvas.getContext('2d')!;
	context.fillStyle = '#1a73e8';
	context.ellipse(width / 2, height / 2, width / 2, height / 2, 0, 0, 2 * Math.PI);
	context.fill();
	return canvas;
}

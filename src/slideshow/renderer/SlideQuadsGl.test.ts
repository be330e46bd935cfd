/*
 * Draws with SlideQuadsGl on a WebGL context over an offscreen canvas and reads the pixels back to
 * see what came out. Each test calls `setUp` for a context of its own. The first draws on the
 * canvas, then into a texture, and lays that texture over the canvas. The second lets mocked calls
 * refuse, and counts how often they are asked. Pixels are read after `end`, when the canvas is the
 * target again.
 */
import { expect, test, vi } from 'vitest';
import { RenderContextGl } from '../context/RenderContextGl';
import { SlideQuadsGl } from './SlideQuadsGl';

const [RED, GREEN, BLUE, YELLOW] = ['#ff0000', '#00ff00', '#0000ff', '#ffff00'];

/** A colour in each quarter: red, green, and below them blue, yellow. */
function fourColors(): OffscreenCanvas {
	const canvas = new OffscreenCanvas(8, 8);
	const context = canvas.getContext('2d')!;
	for (const [i, color] of [RED, GREEN, BLUE, YELLOW].entries()) {
		context.fillStyle = color;
		context.fillRect((i % 2) * 4, Math.floor(i / 2) * 4, 4, 4);
	}
	return canvas;
}

function setUp() {
	const canvas = new OffscreenCanvas(16, 8);
	const context = new RenderContextGl(canvas, { stencil: true, failIfMajorPerformanceCaveat: false });
	const quads = new SlideQuadsGl(context);
	const gl = context.getGl()!;
	/** Of the frame, from the top left of the canvas. */
	const colorAt = (x: number, y: number) => {
		const pixel = new Uint8Array(4);
		// Rows count from the bottom here: y = 2 on a canvas 8 high is row 5.
		gl.readPixels(x, canvas.height - 1 - y, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
		return `#${[...pixel.subarray(0, 3)].map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
	};
	const quarters = (x = 0) => [colorAt(x + 2, 2), colorAt(x + 6, 2), colorAt(x + 2, 6), colorAt(x + 6, 6)];
	return { canvas, context, quads, gl, colorAt, quarters };
}

test('pictures stand upright, flip and move, on the canvas as in a texture', () => {
	const { context, quads, gl, quarters, colorAt } = setUp();
	const picture = quads.frameTexture('video', fourColors())!;
	expect(quads.begin(16, 8)).toBe(true);
	quads.drawQuad(picture, quads.frameRectangle({ edges: [0, 0.5, 0, 1], mirror: 0 }));
	// Mirror 3 sets both bits, so the rectangle is [16, 8, -8, -8]: half a turn.
	quads.drawQuad(picture, quads.frameRectangle({ edges: [0.5, 1, 0, 1], mirror: 3 }));
	quads.end();
	expect([quarters(), quarters(8)]).toEqual([
		[RED, GREEN, BLUE, YELLOW],
		[YELLOW, BLUE, GREEN, RED],
	]);

	const frame = gl.createTexture();
	// Only for a marked texture does `end` make mipmaps.
	context.markMipMapped(frame);
	const generateMipmap = vi.spyOn(gl, 'generateMipmap');
	expect(quads.begin(16, 8, frame)).toBe(true);
	// The 8 in the third column moves the picture from the left half to the right.
	quads.drawQuad(picture, [0, 0, 8, 8], 1, [1, 0, 0, 0, 1, 0, 8, 0, 1]);
	quads.end();
	expect(generateMipmap).toHaveBeenCalledOnce();
	gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.NEAREST);
	// Over what is there.
	quads.begin(16, 8, null, false);
	// At x = 10, half of red over yellow: red 0.5 + 0.5, green 0 + 0.5, hence #ff8000. At x = 2
	// the frame is opaque black, which halves the red below.
	quads.drawQuad(frame, [0, 0, 16, 8], 0.5);
	quads.end();
	expect([colorAt(2, 2), colorAt(10, 2)]).toEqual([expect.stringMatching(/^#(7f|80)0000$/), '#ff8000']);
	quads.dispose();
});

test('what a graphics card refuses is asked of it once', () => {
	const { context, quads, gl } = setUp();
	vi.spyOn(gl, 'checkFramebufferStatus').mockReturnValue(gl.FRAMEBUFFER_UNSUPPORTED);
	const createFramebuffer = vi.spyOn(gl, 'createFramebuffer');
	// The first answer is remembered, so the second `begin` returns before it makes a framebuffer.
	expect([1, 2].map(() => quads.begin(16, 8, gl.createTexture()))).toEqual([false, false]);
	expect(createFramebuffer).toHaveBeenCalledOnce();
	expect(quads.begin(16, 8)).toBe(true);
	quads.end();

	const upload = vi.spyOn(RenderContextGl, 'uploadPicture').mockReturnValue(false);
	const source = fourColors();
	// Refusals are kept by source and not by key: the second key gets null without an upload.
	expect(['one', 'other'].map((key) => quads.frameTexture(key, source))).toEqual([null, null]);
	expect(upload).toHaveBeenCalledOnce();
	upload.mockRestore();

	context.clear();
	expect(quads.begin(16, 8)).toBe(false);
	quads.dispose();
});

/*
 * Draws tiny pictures with the WebGL and the 2D renderer and compares the pixels that come out.
 * `picture` makes the source, and `drawnBy` draws it on a fresh canvas of the same size and gives
 * back rounded colours as strings. Placing and fading are tried on both renderers, changes of
 * colour on the WebGL one alone, through the outer `drawn`. The last test fills whole slides and
 * reads hex colours.
 */
import { expect, test } from 'vitest';
import type { ColorMap, RenderProperties } from './LayerRenderer';
import { LayerRenderer2d } from './LayerRenderer2d';
import { LayerRendererGl } from './LayerRendererGl';

/**
 * Channels run from 0 to 1, and the fourth number is an alpha of one.
 */
const color = (...rgb: number[]) => ({ toFloat32Array: () => new Float32Array([...rgb, 1]) });
const [black, red, green, blue] = [color(0, 0, 0), color(1, 0, 0), color(0, 1, 0), color(0, 0, 1)];

/** 8 by 8 pixels: the upper half opaque, the lower one half transparent, the last column clear. */
async function picture(fill = '#000000'): Promise<ImageBitmap> {
	const canvas = new OffscreenCanvas(8, 8);
	const context = canvas.getContext('2d')!;
	context.fillStyle = fill;
	context.fillRect(0, 0, 7, 4);
	context.globalAlpha = 0.5;
	context.fillRect(0, 4, 7, 4);
	return createImageBitmap(canvas);
}

/** On white; the colours of the pixels at these places. */
function drawnBy(
	Renderer: typeof LayerRendererGl | typeof LayerRenderer2d,
	image: ImageBitmap,
	properties: RenderProperties | undefined,
	...places: [x: number, y: number][]
) {
	const canvas = new OffscreenCanvas(8, 8);
	const renderer = new Renderer(canvas);
	renderer.clearCanvas();
	renderer.drawBitmap(image, properties);
	const context = new OffscreenCanvas(8, 8).getContext('2d')!;
	// A canvas that has a WebGL context gives out no 2D one, so its picture moves to a second
	// canvas, where `getImageData` works for both renderers.
	context.drawImage(canvas.transferToImageBitmap(), 0, 0);
	renderer.dispose();
	// A half may be rounded up or down.
	return places.map(([x, y]) =>
		[...context.getImageData(x, y, 1, 1).data.subarray(0, 3)]
			.map((value) => Math.round(value / 4) * 4)
			.join(),
	);
}

const drawn = drawnBy.bind(null, LayerRendererGl);

test.each([LayerRendererGl, LayerRenderer2d])(
	'an object is drawn upright where an effect has put it, and faded: %o',
	async (Renderer) => {
		const drawn = drawnBy.bind(null, Renderer);
		const image = await picture();
		const bounds = [
			{ x: 0.25, y: 0.75 },
			{ x: 0.75, y: 0.75 },
			{ x: 0.25, y: 0.25 },
			{ x: 0.75, y: 0.25 },
		];
		// White reads as 256 because of the rounding to fours: 255 / 4 is 63.75, which becomes 64,
		// and 64 * 4 is 256. Both 127 and 128 become 128.
		expect(drawn(image, undefined, [0, 0], [0, 7], [7, 0])).toEqual(['0,0,0', '128,128,128', '256,256,256']);
		const places: [number, number][] = [
			[1, 1],
			[2, 2],
			[2, 5],
			[6, 6],
		];
		// A quarter to three quarters of 8 pixels is 2 to 5. The picture shrinks to 4 by 4 there,
		// so rows 2 and 3 are opaque and rows 4 and 5 half transparent; upside down, the two
		// middle values would change places.
		expect(drawn(image, { bounds, alpha: 1 }, ...places)).toEqual([
			'256,256,256',
			'0,0,0',
			'128,128,128',
			'256,256,256',
		]);
		// The two alphas multiply: 0.5 * 0.5 leaves a quarter of black on white, 255 * 0.75 = 191,
		// rounded to 192.
		expect(drawn(image, { alpha: 0.5 }, [0, 0], [0, 7])).toEqual(['128,128,128', '192,192,192']);
	},
);

test.each<[string, string, ColorMap, string[]]>([
	[
		'letters',
		'#000000',
		{ fromFillColor: black, toFillColor: red },
		['256,0,0', '256,128,128', '256,256,256'],
	],
	[
		'a fill',
		'#ff0000',
		{ fromFillColor: red, toFillColor: green, fromLineColor: blue, toLineColor: black },
		// What is mixed with nothing isn't the colour that changes.
		['0,256,0', '256,128,128', '256,256,256'],
	],
	[
		'a fill like its line',
		'#ff0000',
		{ fromFillColor: red, toFillColor: green, fromLineColor: red, toLineColor: blue },
		['0,256,0', '128,256,128', '256,256,256'],
	],
	['half a pair', '#ff0000', { toFillColor: green }, ['256,0,0', '256,128,128', '256,256,256']],
])('the colour of %s changes', async (_what, fill, colorMap, expected) => {
	// An opaque, a half transparent and a clear pixel, in this order. Half of red on white is
	// 255,128,128, so that value means red is still there in the second case, but has replaced
	// black in the first.
	expect(drawn(await picture(fill), { alpha: 1, colorMap }, [0, 0], [0, 7], [7, 0])).toEqual(expected);
});

test('a slide begins with its colour, or with white', () => {
	const onGpu = new LayerRendererGl(new OffscreenCanvas(8, 8));
	const plain = new LayerRenderer2d(new OffscreenCanvas(8, 8));
	const red = { background: { isCustom: true, fillColor: 'f00' } };
	expect([onGpu.fillColor({}), plain.fillColor({})]).toEqual([true, true]);
	// The answers differ for a custom colour though both canvases turn red, as the pixels below
	// show.
	expect([onGpu.fillColor(red), plain.fillColor(red)]).toEqual([false, true]);
	const gl = onGpu.getRenderContext().getGl()!;
	const pixel = new Uint8Array(4);
	gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
	expect([...pixel]).toEqual([255, 0, 0, 255]);
	// For the 2D renderer `getGl` gives a 2D context, hence `getImageData` and not `readPixels`.
	expect([...plain.getRenderContext().getGl()!.getImageData(0, 0, 1, 1).data]).toEqual([255, 0, 0, 255]);
	// Each digit of a short form is doubled: the last 8 becomes 0x88, which is 136.
	expect(onGpu.hexToRgba('#0f08')).toEqual({ r: 0, g: 255, b: 0, a: 136 });
	expect(onGpu.hexToRgba('12345')).toBeUndefined();
});

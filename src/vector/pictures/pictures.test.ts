/*
 * Draws primitives with a real renderer onto browser canvases and compares single pixels, read
 * back as text such as '255,0,0,255'. In many of the tests a small picture of four colours reaches
 * the renderer through its lookup, `drawn` renders one primitive and returns a reader for that
 * canvas, and the colour in each quarter tells how the picture was placed or turned. Other tests
 * compare canvas filters with changes made pixel by pixel, and check when changed copies and the
 * last pictures of scenes are kept or dropped.
 */
import { expect, onTestFinished, test } from 'vitest';
import type { ColorModifier, Primitive } from '../../protocol/vectors/primitives';
import { type Context, canvases } from '../canvases';
import { type Bitmap, VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { applyToPixels } from './VectorColorModifiers';
import { VectorModifiedImages } from './VectorModifiedImages';

const [RED, GREEN, BLUE, WHITE] = ['255,0,0,255', '0,255,0,255', '0,0,255,255', '255,255,255,255'];
const NONE = '0,0,0,0';

/**
 * The image is returned even when decoding fails, so a test can hand a damaged picture to the
 * renderer. Without the wait it would have no size yet, and the renderer would pass it over.
 */
async function load(src: string): Promise<Bitmap> {
	const image = new Image();
	image.src = src;
	await image.decode().catch(() => {});
	return image;
}

/** Red and green above blue and white, each 10 by 10 pixels. */
function quarters(): Promise<Bitmap> {
	const context = canvases.make(20, 20).getContext('2d')!;
	// The remainder gives the column and `at > 1` the row: 1 is green at (10, 0), 2 is blue at (0,
	// 10).
	for (const [at, color] of ['#F00', '#0F0', '#00F', '#FFF'].entries()) {
		context.fillStyle = color;
		context.fillRect((at % 2) * 10, at > 1 ? 10 : 0, 10, 10);
	}
	return load(context.canvas.toDataURL());
}

/** As in Safari, which has no filters. */
function withoutFilters(context: Context): Context {
	// An own property hides the accessor of the prototype for this one context. It is not writable
	// either, so module code that still sets a filter here throws.
	Object.defineProperty(context, 'filter', { value: undefined });
	return context;
}

function drawn(
	renderer: VectorPrimitiveRenderer,
	primitive: object,
	context = canvases.make(100, 100).getContext('2d')!,
) {
	renderer.renderPrimitive(context, primitive as Primitive);
	// The reader looks at the canvas when it is called, so whatever is drawn later on the same
	// context shows in it too.
	return (x: number, y: number) => context.getImageData(x, y, 1, 1).data.join();
}

/** What lies in the middle of each quarter of the canvas. */
const quartersOf = (at: (x: number, y: number) => string) => [at(25, 25), at(75, 25), at(25, 75), at(75, 75)];

/**
 * Takes the unit square to the whole canvas of 100 by 100, so each quarter of the small picture
 * covers 50 by 50.
 */
const matrix = [100, 0, 0, 100, 0, 0];

test('pictures are mirrored, then turned, cropped, and let through what is behind', async () => {
	const image = await quarters();
	const renderer = new VectorPrimitiveRenderer(() => image);
	const graphic = (more: object) => drawn(renderer, { type: 'graphic', matrix, checksum: 1, ...more });
	expect(quartersOf(graphic({}))).toEqual([RED, GREEN, BLUE, WHITE]);
	expect(quartersOf(graphic({ mirror: 1 }))).toEqual([GREEN, RED, WHITE, BLUE]);
	expect(quartersOf(graphic({ mirror: 2 }))).toEqual([BLUE, WHITE, RED, GREEN]);
	// Tenths of a degree: 900 is a quarter turn clockwise, which brings blue from the bottom left
	// to the top left.
	expect(quartersOf(graphic({ rotation: 900 }))).toEqual([BLUE, RED, WHITE, GREEN]);
	// The turned picture is what gets mirrored on the canvas: blue, red, white, green becomes red,
	// blue, green, white.
	expect(quartersOf(graphic({ mirror: 1, rotation: 900 }))).toEqual([RED, BLUE, GREEN, WHITE]);
	// The picture spans -1 to 1 across, so its left half is clipped away and its right half fills
	// the width.
	const cropped = graphic({ imageRect: { x: -1, y: 0, width: 2, height: 1 } });
	expect(quartersOf(cropped)).toEqual([GREEN, GREEN, WHITE, WHITE]);
	// Here opacity runs from 0 to 255, while the next primitive gives transparency from 0 to 1: 51
	// / 255 and 1 - 0.8 are both 0.2.
	expect(graphic({ alpha: 51 })(25, 25)).toBe('255,0,0,51');
	expect(drawn(renderer, { type: 'bitmapAlpha', matrix, checksum: 1, transparency: 0.8 })(25, 25)).toBe(
		'255,0,0,51',
	);
});

test('a damaged picture draws nothing, wherever it is used', async () => {
	const image = await load('data:image/png;base64,AAAA');
	// Being complete says nothing about whether there is anything to draw, which is why the
	// renderer also asks for a natural width.
	expect(image.complete).toBe(true);
	const renderer = new VectorPrimitiveRenderer(() => image);
	const fillGraphic = { checksum: 1, tiling: true };
	// The first two go through `_drawRaster`, the last two through the fill graphics, and neither
	// way may throw or paint.
	for (const primitive of [
		{ type: 'bitmap', matrix, checksum: 1 },
		{ type: 'graphic', matrix, checksum: 1, colorModifiers: [{ modifier: 'gray' }] },
		{ type: 'fillGraphic', matrix, fillGraphic },
		{ type: 'polyPolygonGraphic', path: 'M0 0H100V100H0Z', bounds: [0, 0, 100, 100], fillGraphic },
	]) {
		expect(drawn(renderer, primitive)(25, 25)).toBe(NONE);
	}
});

test('vector pictures keep their colours on a dark view', () => {
	const renderer = new VectorPrimitiveRenderer();
	renderer.setDocumentBackground('#1E1E1E');
	const children = [{ type: 'polyPolygonColor', path: 'M0 0H100V100H0Z', color: '#FFFFFF' }];
	expect(drawn(renderer, { type: 'graphic', vector: true, children })(50, 50)).toBe(WHITE);
	// Without the flag the graphic counts as a bitmap. It has no checksum, so nothing is looked
	// up, and its children are not drawn.
	expect(drawn(renderer, { type: 'graphic', matrix, children })(50, 50)).toBe(NONE);
});

test('a picture is laid as tiles over the area that it was made for', async () => {
	const image = await quarters();
	const renderer = new VectorPrimitiveRenderer(() => image);
	// The inner square of the path is a hole from 40 to 60, which must stay empty whatever fills
	// the rest.
	const area = (fillGraphic: object, more: object = {}) =>
		drawn(renderer, {
			type: 'polyPolygonGraphic',
			path: 'M0 0H100V100H0ZM40 40H60V60H40Z',
			bounds: [0, 0, 100, 100],
			fillGraphic: { checksum: 1, ...fillGraphic },
			...more,
		});
	// Left, top, right and bottom as shares of the area: the first tile lies from 20 to 40 both
	// ways, and each colour in it takes 10 pixels.
	const graphicRange = [0.2, 0.2, 0.4, 0.4];
	expect(quartersOf(area({}))).toEqual([RED, GREEN, BLUE, WHITE]);
	expect(area({})(50, 50)).toBe(NONE);
	const tiles = area({ tiling: true, graphicRange });
	// Tiles repeat every 20 pixels in both directions, also before the first one: (5, 85) is 5
	// pixels into its tile both ways, hence red, and (95, 95) is 15, hence white.
	expect([tiles(25, 25), tiles(35, 25), tiles(5, 85), tiles(95, 95)]).toEqual([RED, GREEN, RED, WHITE]);
	// Every second row moves by half a tile. The row above the first tile is shifted by 10 pixels,
	// so green stands over red, and two rows down red is back.
	const rows = area({ tiling: true, graphicRange, offsetX: 0.5 });
	expect([rows(25, 25), rows(25, 5), rows(25, 65)]).toEqual([RED, GREEN, RED]);
	// Now every second column moves by half a tile, so blue lies to the left of red. The three
	// points share the first tile's row, where a shift of rows wouldn't show.
	const columns = area({ tiling: true, graphicRange, offsetX: 0.25, offsetY: 0.5 });
	expect([columns(25, 25), columns(5, 25), columns(65, 25)]).toEqual([RED, BLUE, RED]);
	// The picture is laid over a width of 200, of which the path shows the left half: red above
	// blue.
	const moved = area({}, { definitionRange: [0, 0, 200, 100] });
	expect(quartersOf(moved)).toEqual([RED, RED, BLUE, BLUE]);
	// Such a tile would be 0.4 pixels wide, and the area is left empty.
	expect(area({ tiling: true, graphicRange: [0, 0, 0.004, 0.5] })(5, 5)).toBe(NONE);
});

test('tiles that are larger than the canvas are drawn one by one', async () => {
	const image = await quarters();
	const context = canvases.make(40, 40).getContext('2d')!;
	// The canvas shows 80 to 120 of the page, where two tiles of 100 pixels meet: 90 is in the
	// right half of the first, 110 in the left half of the second.
	context.translate(-80, 0);
	const fillGraphic = { checksum: 1, tiling: true, graphicRange: [0, 0, 0.5, 0.5] };
	const place = [200, 0, 0, 200, 0, 0];
	const at = drawn(
		new VectorPrimitiveRenderer(() => image),
		{ type: 'fillGraphic', matrix: place, fillGraphic },
		context,
	);
	expect([at(10, 10), at(30, 10)]).toEqual([GREEN, RED]);
});

test('a strip of tiles is as visible as any other area', async () => {
	const image = await quarters();
	// Over an area of 5 by 100 pixels this makes tiles of 5 by 5, small but still to be seen.
	const fillGraphic = { checksum: 1, tiling: true, graphicRange: [0, 0, 1, 0.05] };
	const strip = { type: 'fillGraphic', matrix: [5, 0, 0, 100, 0, 0], fillGraphic };
	expect(drawn(new VectorPrimitiveRenderer(() => image), strip)(2, 50)).not.toBe(NONE);
});

/**
 * An entry is one modifier or a chain of them. The chains have factors such as 2 and -1, which
 * take channels out of their range between the steps.
 */
const modifiers: (ColorModifier | ColorModifier[])[] = [
	{ modifier: 'gray' },
	{ modifier: 'invert' },
	{ modifier: 'luminance_to_alpha' },
	{ modifier: 'replace', color: '#204060' },
	{ modifier: 'interpolate', color: '#FF0000', value: 0.25 },
	{ modifier: 'black_and_white', value: 0.3 },
	{ modifier: 'gamma', value: 2 },
	{ modifier: 'RGBLuminanceContrast', red: 0.1, luminance: -0.2, contrast: 0.5 },
	{ modifier: 'hueRotate', matrix: [0, 1, 0, 0, 0, 1, 1, 0, 0] },
	{ modifier: 'matrix', matrix: [1, 0, 0, 0.2, 0, 0, 0.5, 0, 0, 0, 0, 0, 1, 0, 0.1, 0, 0, 0, 1, 0] },
	[
		{ modifier: 'saturate', matrix: [2, 0, 0, 0, 2, 0, -1, 0, 2] },
		{ modifier: 'interpolate', value: 0.5 },
		{ modifier: 'invert' },
	],
	[
		{ modifier: 'saturate', matrix: [-1, 0, 0, 0, 2, 0, 0, 0, 1] },
		{ modifier: 'gamma', value: 2 },
		{ modifier: 'invert' },
	],
];

// Flattening turns a lone modifier into a list of one, so both kinds of entry run through the same
// test.
test.each(modifiers.map((list) => [JSON.stringify(list), [list].flat()] as const))(
	'filters and pixels agree: %s',
	async (_, colorModifiers) => {
		// Many colours, a pixel each.
		const size = 16;
		const context = canvases.make(size, size).getContext('2d')!;
		const colors = context.createImageData(size, size);
		// The three factors are odd, so over 256 pixels each channel takes every value from 0 to
		// 255 once. Full opacity keeps the colours exact on their way through the canvas.
		for (let at = 0; at < size * size; at++) {
			colors.data.set([(at * 37) % 256, (at * 91) % 256, (at * 53) % 256, 255], at * 4);
		}
		context.putImageData(colors, 0, 0);
		const image = await load(context.canvas.toDataURL());
		const renderer = new VectorPrimitiveRenderer(() => image);
		// One pixel of the picture falls on one of the canvas, so no smoothing blurs the
		// comparison.
		const graphic = { type: 'graphic', matrix: [size, 0, 0, size, 0, 0], checksum: 1, colorModifiers };
		const target = () => canvases.make(size, size).getContext('2d')!;
		const [filtered, changed] = [target(), withoutFilters(target())];
		for (const each of [filtered, changed]) drawn(renderer, graphic, each);
		const [a, b] = [filtered, changed].map((each) => each.getImageData(0, 0, size, size).data);
		// Changes the array in place. The picture was made from it before, and so still has the
		// old colours when it is drawn.
		applyToPixels(colors.data, colorModifiers);
		expect([...b]).toEqual([...colors.data]);
		// Filters may round differently by one step; the pixel way above has to match exactly.
		const apart = a.filter((value, at) => Math.abs(value - b[at]) > 1);
		expect(apart.length).toBe(0);
		renderer.releaseColorChangedImages();
	},
);

test('renderers on one page keep their colours apart', async () => {
	const image = await quarters();
	const seen = ['#0000FF', '#00FF00'].map((color) => {
		const colorModifiers = [{ modifier: 'replace', color }];
		const renderer = new VectorPrimitiveRenderer(() => image);
		// Releasing waits for the end of the test, so the first renderer's colours still exist
		// while the second one draws. Otherwise a clash between them could go unseen.
		onTestFinished(() => renderer.releaseColorChangedImages());
		return drawn(renderer, { type: 'graphic', matrix, checksum: 1, colorModifiers })(25, 25);
	});
	expect(seen).toEqual([BLUE, GREEN]);
});

test('black and white part at the threshold, and clear pixels stay', () => {
	// Three pixels: 128 turns white, 127 turns black with its alpha of 9 kept, and the last, fully
	// clear, keeps even its colour.
	const pixels = new Uint8ClampedArray([128, 128, 128, 255, 127, 127, 127, 9, 50, 60, 70, 0]);
	applyToPixels(pixels, [{ modifier: 'black_and_white' }]);
	expect([...pixels]).toEqual([255, 255, 255, 255, 0, 0, 0, 9, 50, 60, 70, 0]);
});

test.each([true, false])('all that is drawn changes its colours, with filters: %s', (filters) => {
	const renderer = new VectorPrimitiveRenderer();
	// Opaque red on the left and half transparent red on the right. Both reach down to 100, but
	// the bounds below end at 50, so the third point shows whether the drawing is cut there.
	const inside = [
		{ type: 'polyPolygonColor', path: 'M0 0H50V100H0Z', color: '#FF0000' },
		{ type: 'polyPolygonColor', path: 'M50 0H100V100H50Z', color: '#FF0000', transparency: 0.5 },
	];
	const seen = (modifier: object, children: object[] = inside) => {
		const context = canvases.make(100, 100).getContext('2d')!;
		const primitive = { type: 'modifiedColor', bounds: [0, 0, 100, 50], children, ...modifier };
		const at = drawn(renderer, primitive, filters ? context : withoutFilters(context));
		return [at(25, 25), at(75, 25), at(25, 75)];
	};
	expect(seen({ modifier: 'gray' })).toEqual(['76,76,76,255', '76,76,76,128', NONE]);
	expect(seen({ modifier: 'invert' })).toEqual(['0,255,255,255', '0,255,255,128', NONE]);
	expect(seen({ modifier: 'replace', color: '#0000FF' })).toEqual([BLUE, '0,0,255,128', NONE]);
	// The value is the share of the old colour that stays: 0.2 of red is 51, and 0.8 of blue is
	// 204.
	expect(seen({ modifier: 'interpolate', color: '#0000FF', value: 0.2 })[0]).toBe('51,0,204,255');
	// The result lands in the colour channels, and the alpha stays as it was.
	expect(seen({ modifier: 'luminance_to_alpha' })).toEqual(['201,201,201,255', '201,201,201,128', NONE]);
	// A modifier that isn't known leaves the children as they are, without cutting them at the
	// bounds.
	expect(seen({ modifier: 'randomize' })[2]).toBe(RED);
	// The inner change comes first: red becomes green, and the outer one inverts that to magenta.
	const nested = [{ type: 'modifiedColor', modifier: 'replace', color: '#00FF00', children: inside }];
	expect(seen({ modifier: 'invert' }, nested)[0]).toBe('255,0,255,255');
});

test('copies of pictures are made to fit, and go when there is no more room', async () => {
	const svg = await load(
		`data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="10" height="10"/>')}`,
	);
	const png = await quarters();
	const gray = [{ modifier: 'gray' }];
	const images = new VectorModifiedImages(1000 * 4 * 4);
	const get = (image: Bitmap, size: number, list = gray) =>
		images.get(image, list, size, 1) as HTMLCanvasElement;
	// A bitmap gains nothing from a copy larger than itself, so 20 is enough.
	expect(get(png, 500).width).toBe(20);
	const copy = get(svg, 1000);
	// An SVG can be drawn at any size, and its copy gets a quarter more than was asked: 1000
	// becomes 1250. A somewhat larger view can then use it again.
	expect(copy.width).toBe(1250);
	expect(get(svg, 800)).toBe(copy);
	// 1300 no longer fits into 1250, so a new copy is made and the old canvas is emptied. The
	// order in the array matters: the old width is read after the call.
	expect([get(svg, 1300).width, copy.width]).toEqual([1625, 0]);
	expect(get(svg, 9000).width).toBe(4096);

	// Room for two of the copies made here, so a third has to push one out.
	const small = new VectorModifiedImages(20 * 2 * 4 * 2);
	const [a, b, c] = ['gray', 'invert', 'replace'].map((modifier) => [{ modifier }]);
	const of = (list: ColorModifier[]) => small.get(png, list, 20, 1) as HTMLCanvasElement;
	const [first, second] = [of(a), of(b)];
	// Using the first copy again makes the second the one that was used longest ago, and that one
	// goes.
	of(a);
	of(c);
	expect([first.width, second.width]).toEqual([20, 0]);
});

test('a scene shows its last picture until the next has come, below sharper pieces', async () => {
	const image = await quarters();
	// Checksum 2 is never found, like a picture that is still on its way.
	const images = new Map([[1, image]]);
	const renderer = new VectorPrimitiveRenderer((checksum) => images.get(checksum));
	const scene = (checksum: number) => ({
		type: 'scene',
		picture: 'key',
		children: [{ type: 'bitmap', matrix, checksum, width: 20, height: 20 }],
	});
	// The last picture is remembered by object, so without an object there would be none to fall
	// back on.
	renderer.noteObject(7);
	expect(drawn(renderer, scene(1))(25, 25)).toBe(RED);
	expect(drawn(renderer, scene(2))(25, 25)).toBe(RED);
	// The piece covers the top right quarter with the whole picture, so red lies at (60, 10),
	// where the picture below it would show green.
	const piece = { image, place: [0.5, 0, 1, 0.5] };
	renderer.setScenePictures((key, { twipsWidth, deviceWidth }) => {
		expect([key, twipsWidth, deviceWidth]).toEqual(['key', 100, 100]);
		return [piece];
	});
	const withPiece = drawn(renderer, scene(2));
	expect([withPiece(25, 25), withPiece(60, 10)]).toEqual([RED, RED]);
	// One can see through both, and only the sharper one shows.
	const veil = canvases.make(20, 20);
	const onVeil = veil.getContext('2d')!;
	onVeil.fillStyle = 'rgb(255 0 0 / 50%)';
	onVeil.fillRect(0, 0, 20, 20);
	// At (25, 25) both veils lie, at (75, 75) just the first. Equal colours show that a piece
	// clears its place before it is drawn instead of blending.
	renderer.setScenePictures(() => [
		{ image: veil, place: [0, 0, 1, 1], whole: true },
		{ image: veil, place: [0, 0, 0.5, 1] },
	]);
	const veiled = drawn(renderer, scene(2));
	expect(veiled(25, 25)).toBe(veiled(75, 75));
	// A first piece that claims to show the whole scene has nothing laid below it, so the rest
	// stays empty.
	renderer.setScenePictures(() => [{ ...piece, whole: true }]);
	expect(drawn(renderer, scene(2))(25, 25)).toBe(NONE);
	// With no bitmap among its children, the scene says itself where the picture lies.
	expect(drawn(renderer, { type: 'scene', picture: 'key', pictureArea: matrix })(60, 10)).toBe(RED);
	renderer.setScenePictures(null);
	// With neither pieces nor an object, the missing bitmap is drawn as itself, which leaves
	// nothing.
	renderer.noteObject(null);
	expect(drawn(renderer, scene(2))(25, 25)).toBe(NONE);
});

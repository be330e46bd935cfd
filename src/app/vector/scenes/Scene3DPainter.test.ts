/*
 * Draws small scenes with `Scene3DPainter` into a canvas of 100 pixels and compares single pixels
 * with the colours that must be there. `drawn` makes a fresh canvas for each scene, and its `at`
 * reads a pixel by the coordinates of the scene, so the tests can speak of places and not of
 * pixels. The painter itself is shared by all tests, with its graphics context and its switch,
 * which the last test turns on, loses and gets back.
 */
import { expect, test, vi } from 'vitest';
import { app } from '../../../core/app';
import { Matrix2D } from '../../../geometry/Matrix2D';
import { Matrix3D } from '../../../geometry/Matrix3D';
import { fill, SCENE, scenePage, solid, view } from '../../../geometry/scenes/scenePage.fixture';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import type { SceneView, SolidPrimitive } from '../../../protocol/vectors/scenes';
import type { Bitmap } from '../../../vector/VectorPrimitiveRenderer';
import { ShadeMode } from './programs/lightModel';
import { Scene3DPainter } from './Scene3DPainter';

/**
 * Written as `at` answers them: red, green, blue and alpha, joined by commas.
 */
const [RED, GREEN, BLUE, WHITE, NONE] = [
	'255,0,0,255',
	'0,255,0,255',
	'0,0,255,255',
	'255,255,255,255',
	'0,0,0,0',
];
const lights = [{ direction: [0, 0, 1], color: '#ffffff' }];
const scene: SceneView = { ...view, lights, shadeMode: ShadeMode.Flat };

/** The scene, which shows x and y from 0 to 4 with y up, fills a canvas of 100 pixels. */
const onThePage = new Matrix2D(1 / 40, 0, 0, 1 / 40, -25, -50);

function drawn(entries: readonly VectorEntry[], sceneView = scene, pictures?: () => Bitmap) {
	const context = new OffscreenCanvas(100, 100).getContext('2d') as unknown as CanvasRenderingContext2D;
	const isDrawn = Scene3DPainter.drawInto(context, scenePage(entries, sceneView), SCENE, onThePage, pictures);
	return {
		isDrawn,
		// A unit is 25 pixels, and rows count from the top while y goes up: (2, 1) is the pixel at
		// 50, 75. Fractions are cut off, so (1.5, 1.5) reads 37, 62.
		at: (x: number, y: number) => context.getImageData(25 * x, 100 - 25 * y, 1, 1).data.join(),
	};
}

/**
 * Scaled first and moved afterwards, so `x`, `y` and `z` are the lowest corner in units of the
 * scene, whatever the side: at [1, 1, 0] with side 2 it reaches from 1 to 3 in x and y.
 */
const cube = (id: number, [x, y, z]: number[], more: Partial<SolidPrimitive> = {}, side = 2) =>
	solid(
		id,
		{ type: 'cube', ...more },
		Matrix3D.scaling(side, side, side).then(Matrix3D.translation(x, y, z)),
	);

/** One square, seen from the front. */
const square = (more: Partial<SolidPrimitive>) =>
	solid(11, {
		type: 'polyPolygon',
		polygons: [
			{ points: [0, 0, 1, 0, 4, 1, 4, 4, 1, 4, 0, 1], textureCoordinates: [0, 1, 0, 0, 1, 0, 1, 1] },
		],
		surface: { doubleSided: true },
		...more,
	});

test('the nearest object hides the others, unless one can see through it', () => {
	const far = cube(11, [1, 1, 0]);
	// The blue cube ends at z 3 and the red one at z 2, and the greater z is nearer. Blue is
	// handed over first, so it would be painted over if the order of the entries decided.
	expect(drawn([cube(12, [0, 0, 1], { fill: { color: '#0000ff' } }), far]).at(1.5, 1.5)).toBe(BLUE);
	const veil = { fill: { color: '#0000ff', transparence: 0.5 } };
	const { at } = drawn([cube(12, [0, 0, 1.9], veil), far, cube(13, [0, 0, 2], veil, 1)]);
	expect([at(2.5, 2.5), at(3.5, 0.5)]).toEqual([RED, NONE]);
	// Half of blue over red gives 127.5 in both channels, which may be rounded either way.
	expect(at(1.5, 1.5)).toMatch(/^12[78],0,12[78],255$/);
	// Nothing lies behind the veil here. The canvas gives colours back without their alpha, so
	// blue stays 255 and only the alpha is halved.
	expect(at(0.3, 1.5)).toMatch(/^0,0,255,12[78]$/);
});

test.each<[string, Partial<SolidPrimitive>, [top: string, bottom: string]]>([
	['a colour', {}, [RED, RED]],
	[
		'a gradient in flat bands',
		{
			textureSize: [100, 100],
			fill: {
				gradient: {
					steps: 2,
					colorStops: [
						{ offset: 0, color: '#0000ff' },
						{ offset: 1, color: '#00ff00' },
					],
				},
			},
		},
		[BLUE, GREEN],
	],
	[
		'a hatch over the colour, whose lines are closer than the pixels',
		{
			textureSize: [100, 100],
			fill: { ...fill, hatch: { distance: 0.01, color: '#00ff00', fillBackground: true } },
		},
		[GREEN, GREEN],
	],
	['a picture', { textureSize: [100, 100], fill: { ...fill, fillGraphic: { checksum: 1 } } }, [WHITE, BLUE]],
	[
		'a picture once in each corner',
		{
			textureSize: [100, 100],
			fill: { fillGraphic: { checksum: 1, tiling: true, graphicRange: [0, 0, 0.5, 0.5] } },
		},
		[BLUE, WHITE],
	],
])('a face shows %s', (_, more, [top, bottom]) => {
	// White above, blue below. The square is read at heights 2.7 and 1.6 of 4, which are 0.325 and
	// 0.6 down the texture: white, then blue. With tiles of half the size these are 0.65 and 0.2
	// down a tile, so the colours change places.
	const picture = new OffscreenCanvas(8, 8);
	const context = picture.getContext('2d')!;
	context.fillStyle = '#ffffff';
	context.fillRect(0, 0, 8, 4);
	context.fillStyle = '#0000ff';
	context.fillRect(0, 4, 8, 4);
	// A canvas with these two properties passes for an image that has finished loading.
	const image = Object.assign(picture, { complete: true, naturalWidth: 8 }) as unknown as Bitmap;
	const { at } = drawn([square({ fill, ...more })], scene, () => image);
	expect([at(1.5, 2.7), at(1.5, 1.6)]).toEqual([top, bottom]);
});

test('light falls by the shade mode', () => {
	const sphere = solid(11, { type: 'sphere', fill: { color: '#ffffff' } }, Matrix3D.scaling(4, 4, 4));
	const greyAt = (shadeMode: number, x: number) =>
		Number(
			drawn([sphere], { ...scene, shadeMode })
				.at(x, 2)
				.split(',')[0],
		);
	// Draft takes no light into account: even close to the rim the sphere is fully white.
	expect(greyAt(ShadeMode.Draft, 0.2)).toBe(255);
	for (const mode of [ShadeMode.Flat, ShadeMode.Phong, ShadeMode.Smooth]) {
		expect(greyAt(mode, 2)).toBeGreaterThan(240);
		// The sphere has its middle at 2 and a radius of 2, so 0.3 lies 0.85 of the radius out.
		// The cosine towards the light is about 0.53 there, which makes some 134 of 255.
		expect(greyAt(mode, 0.3)).toBeLessThan(170);
	}
	// A sphere of 24 pieces around is nearly round.
	expect(Math.abs(greyAt(ShadeMode.Phong, 0.3) / 255 - Math.sqrt(1 - 0.84 ** 2))).toBeLessThan(0.04);
});

test('lines have their width, and a border that is laid over once', () => {
	// Units are hundredths of a millimetre: the line is one of them wide.
	const line = { color: '#0000ff', width: 1440 / 2540 };
	const path = {
		type: 'polyPolygon',
		fill: undefined,
		polygons: [{ points: [1, 2.01, 3, 3, 2.01, 3], closed: false }],
	};
	const { at } = drawn([solid(11, { ...path, line })], { ...scene, shadeMode: ShadeMode.Draft });
	expect([at(2, 2), at(2, 2.3), at(2, 2.7), at(0.8, 2)]).toEqual([BLUE, BLUE, NONE, NONE]);
	// Three neighbouring rows: one full, one partly covered, one empty. The filter drops alphas of
	// 0 and 255, so only the border is left.
	const border = [2.48, 2.52, 2.56].map((y) => Number(at(2, y).split(',')[3])).filter((alpha) => alpha % 255);
	expect(border).toHaveLength(1);
	// From 50.25 pixels up, 12.5 of them: three quarters of the last pixel.
	expect(border[0]).toBeGreaterThan(175);
	// Three quarters are about 191. Laid over twice, the border would come to some 239.
	expect(border[0]).toBeLessThan(205);

	// A line without a width must show as well. The edge lies at pixel 25.5, and the five places
	// read pixels 23 to 27, as which of them it takes isn't laid down.
	const hairline = drawn([cube(11, [1.02, 1, 1], { line: { color: '#0000ff' } })]);
	expect(Array.from({ length: 5 }, (_, at) => hairline.at(0.92 + at / 25, 2))).toContain(BLUE);
});

test('what is malformed is told once, and the picture of the server shows', () => {
	const warn = vi.spyOn(app.console, 'warn').mockReturnValue();
	const cases: [VectorEntry[], SceneView][] = [
		[[solid(11, { type: 'polyPolygon', polygons: 'none' as never })], scene],
		[[cube(11, [1, 1, 1])], { ...scene, placement: ['a'] as never }],
	];
	// Four drawings fail, two of each scene, and together they may give a single warning.
	for (const [entries, sceneView] of cases) {
		expect([drawn(entries, sceneView).isDrawn, drawn(entries, sceneView).isDrawn]).toEqual([false, false]);
	}
	expect(warn).toHaveBeenCalledOnce();
	warn.mockRestore();
	// A type that the painter doesn't draw is refused in the same way.
	expect(drawn([solid(11, { type: 'torus' })]).isDrawn).toBe(false);
});

test('a lost context comes back', async () => {
	const entries = [cube(11, [1, 1, 1])];
	const getContext = vi.spyOn(OffscreenCanvas.prototype, 'getContext');
	const heard: boolean[] = [];
	Scene3DPainter.beforeSwitch((on) => heard.push(on));
	Scene3DPainter.setOn(true);
	expect(drawn(entries).at(2, 2)).toBe(RED);
	// Read after a drawing, so that the painter has its context by now.
	const gl = (Scene3DPainter as unknown as { gpu: { gl: WebGL2RenderingContext } }).gpu.gl;
	const card = gl.getExtension('WEBGL_lose_context')!;
	const version = Scene3DPainter.version();
	card.loseContext();
	// The browser tells of the loss in an event that comes later, so the version is polled. It
	// goes up once for the loss and once more for the return.
	await expect.poll(() => Scene3DPainter.version()).toBe(version + 1);
	expect([Scene3DPainter.isOn(), drawn(entries).isDrawn]).toEqual([false, false]);
	card.restoreContext();
	await expect.poll(() => Scene3DPainter.version()).toBe(version + 2);
	expect([Scene3DPainter.isOn(), drawn(entries).at(2, 2)]).toEqual([true, RED]);
	// Switched on by the test, off by the loss, and on again without another call of `setOn`.
	expect(heard).toEqual([true, false, true]);
	getContext.mockRestore();
});

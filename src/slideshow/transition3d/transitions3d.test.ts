/*
 * Draws single frames of the transitions on a small WebGL canvas and tells by colour which slide
 * shows. The slide that leaves is red and the next one blue, so counting pixels by channel gives
 * the share of each. Every measurement builds a context and a transition of its own, and runs it
 * from start to end around one frame. The tests compare these shares near the beginning, at the
 * end, and at two moments in between.
 */
import { expect, test } from 'vitest';
import { createTestMap } from '../../../test/testMap';
import { RenderContextGl } from '../context/RenderContextGl';
import { createTransition } from '../transition/createTransition';
import { TransitionFilterInfo } from '../transition/TransitionFilterInfo';
import { TransitionSubType as Sub, TransitionType as Type } from '../transition/types';

const [WIDTH, HEIGHT] = [96, 54];

/** The share of the canvas, in per cent, where the slide that leaves shows, and where the next one does. */
function shares(type: keyof typeof Type, subtype: keyof typeof Sub, time: number): [number, number] {
	createTestMap();
	const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT });
	const context = new RenderContextGl(canvas, {
		preserveDrawingBuffer: true,
		failIfMajorPerformanceCaveat: false,
	});
	const slide = (...color: number[]) => context.createTextureWithColor(new Uint8Array([...color, 255]))!;
	const transition = createTransition(
		{
			context,
			transitionFilterInfo: new TransitionFilterInfo(Type[type], Sub[subtype], true, true),
			current: slide(255, 0, 0),
			next: slide(0, 0, 255),
		},
		true,
	)!;
	transition.start();
	transition.perform(time);
	const gl = context.getGl()!;
	const pixels = new Uint8Array(WIDTH * HEIGHT * 4);
	gl.readPixels(0, 0, WIDTH, HEIGHT, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
	transition.end();
	// Browsers keep only a limited number of WebGL contexts alive, and the tests make two for each
	// subtype.
	gl.getExtension('WEBGL_lose_context')?.loseContext();
	const count = (channel: number) => {
		let found = 0;
		// The limit is low, so that faces darkened by their slant still count. A pixel with both
		// red and blue counts for both slides, so the shares can add up to more than 100.
		for (let i = channel; i < pixels.length; i += 4) if (pixels[i] > 25) found++;
		return Math.round((100 * found) / WIDTH / HEIGHT);
	};
	return [count(0), count(2)];
}

const subtypes = [
	...([
		'CORNERSOUT',
		'CORNERSIN',
		'LEFTTORIGHT',
		'TOPTOBOTTOM',
		'TOPRIGHT',
		'BOTTOMRIGHT',
		'BOTTOMLEFT',
	] as const),
	...([
		'TOPCENTER',
		'FANOUTHORIZONTAL',
		'ACROSS',
		'CIRCLE',
		'TOPLEFT',
		'RIGHTCENTER',
		'BOTTOMCENTER',
	] as const),
	...(['HORIZONTAL', 'DIAMOND', 'HEART', 'VERTICAL', 'AIRPLANE', 'DRAPE'] as const),
];

test.each(subtypes)('%s begins with the slide that leaves and ends with the next one', (subtype) => {
	const [left, come] = [shares('MISCSHAPEWIPE', subtype, 0.001), shares('MISCSHAPEWIPE', subtype, 1)];
	expect(left[0]).toBeGreaterThan(95);
	expect(left[1]).toBeLessThan(5);
	expect(come[1]).toBeGreaterThan(95);
	expect(come[0]).toBeLessThan(5);
});

test('tiles turn over from the top left, and the iris closes over both slides', () => {
	// By then the tile at the top left has turned by about 123 degrees and shows its back, while
	// the one at the bottom right starts only at about 0.36.
	const [left, come] = shares('MISCSHAPEWIPE', 'ACROSS', 0.35);
	expect(Math.min(left, come)).toBeGreaterThan(15);
	// Just before the slides change. Grey has red and blue alike, so blades that cover everything
	// give 100 twice.
	expect(shares('MISCSHAPEWIPE', 'TOPLEFT', 0.499)).toEqual([100, 100]);
});

/*
 * Draws one small slide through the layers on the graphics card and checks the pixels that come
 * out. Each case of the first test paints the same states with the vector manager on a plain
 * canvas and compares the two. The second lays a media frame over an object and samples single
 * pixels, and the last checks only how objects are divided into runs, without drawing.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { RenderManager } from '../../app/tiles/RenderManager';
import { SlidraVectorManager } from '../../app/vector/SlidraVectorManager';
import type { DrawState, ObjectClip } from '../../app/vector/slides/drawStates';
import { readPart } from '../../app/vector/VectorPartData';
import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive } from '../../protocol/vectors/primitives';
import type { Context } from '../../vector/canvases';
import { RenderContextGl } from '../context/RenderContextGl';
import { paintRuns, splitAtMasterVideos } from './paintRuns';
import { type MediaFrames, VectorSlideLayers } from './VectorSlideLayers';

const [WIDTH, HEIGHT] = [160, 90];
const SCALE = 10;

/**
 * Takes x in pixels of the canvas and stores slide units, ten to a pixel: with x = 90 the square
 * covers 900 to 1300 across and 200 to 600 down.
 */
const object = (id: number, color: string, x: number, more: Partial<VectorEntry> = {}): VectorEntry => {
	const [left, top, width, height] = [x * SCALE, 20 * SCALE, 40 * SCALE, 40 * SCALE];
	const path = `M${left} ${top}h${width}v${height}h-${width}Z`;
	const primitives = [{ type: 'polyPolygonColor', path, color } as Primitive];
	return { id, x: left, y: top, width, height, primitives, ...more };
};
/**
 * Objects 2 and 3 overlap between pixels 30 and 50, so their order shows; 4 stands apart. Object 3
 * names a parent, 5, that has no entry of its own.
 */
const data = readPart({
	...{ type: 'vectorprimitives', partId: 'a', mode: 0, epoch: 1, version: 1 },
	...{ slideWidth: WIDTH * SCALE, slideHeight: HEIGHT * SCALE },
	objects: [
		{ id: 1, kind: 'page', primitives: [{ type: 'backgroundColor', color: '#FFF0D0' } as Primitive] },
		object(2, '#3060A0', 10),
		object(3, '#C02050', 30, { parent: 5 }),
		object(4, '#208040', 90),
	],
});

const manager = new SlidraVectorManager(() => {
	throw new Error('There is no document here.');
});

// Whatever draws through RenderManager ends up at the manager above, so both sides of a comparison
// share one source.
beforeAll(() => {
	Object.assign(app, { map: { _docLayer: { _viewId: 0 } } });
	vi.spyOn(RenderManager, 'renderInto').mockImplementation((...asked) => manager.renderInto(...asked));
});

function makeLayers(targets: readonly number[]) {
	const context = new RenderContextGl(new OffscreenCanvas(WIDTH, HEIGHT), { stencil: true });
	const layers = new VectorSlideLayers(context);
	layers.build('h', data, new Map(targets.map((id) => [id, []])), WIDTH, HEIGHT);
	return layers;
}

const emptyCanvas = () => new OffscreenCanvas(WIDTH, HEIGHT).getContext('2d')!;
const pixelsOf = (context: OffscreenCanvasRenderingContext2D) =>
	context.getImageData(0, 0, WIDTH, HEIGHT).data;

/**
 * A canvas that has a WebGL context gives out no 2D one, so its picture is copied before the
 * pixels are read.
 */
function shownOn(layers: VectorSlideLayers): Uint8ClampedArray {
	const copy = emptyCanvas();
	copy.drawImage(layers.context.canvas, 0, 0);
	return pixelsOf(copy);
}

/**
 * Pieces are given in a unit square, which the transform lays over object 4: the point 0.5, 0.5
 * lands at 1100, 400, its centre.
 */
const clip = (piece: ObjectClip['pieces'][number], inverted = false): ObjectClip => ({
	...{ transform: [400, 0, 0, 400, 900, 200], frame: [0, 0, 1, 1] },
	...{ pieces: [piece], inverted },
});

test.each<[string, DrawState]>([
	['at rest', {}],
	['gone', { hidden: true }],
	['faded', { alpha: 0.4 }],
	['turned', { transform: Matrix2D.IDENTITY.rotateAround(1100, 400, 0.6).translate(-200, 100) }],
	['in another colour', { colorOverride: { fill: '#00FFFF' } }],
	['through an ellipse', { clip: clip({ ellipse: [0.5, 0.5, 0.4, 0.3] }) }],
	['through all but a slice', { clip: clip({ slice: [0.5, 0.5, 0.4, -1, 2] }, true) }],
	[
		'cut and moved',
		{
			clip: clip({ polygon: [0, 0, 1, 0, 0.5, 1] }),
			transform: Matrix2D.IDENTITY.translate(-300, 0),
			alpha: 0.5,
		},
	],
])('the graphics card draws an object as a plain canvas does: %s', (_name, state) => {
	const states = new Map([[4, state]]);
	// Target 5 moves object 3, its child, into a run of its own, though only 4 is given a state.
	const layers = makeLayers([4, 5]);
	expect(layers.draw(states)).toBe(true);
	const own = emptyCanvas();
	own.scale(1 / SCALE, 1 / SCALE);
	manager.renderInto(own as unknown as Context, data, { authoredColors: true, states });
	const [shown, expected] = [shownOn(layers), pixelsOf(own)];
	// Counts channels, not pixels: one that is off in a single channel adds a quarter. The limit
	// of 60 thus allows fewer than 240 of the 57600 values to differ.
	const different = shown.filter((value, at) => Math.abs(value - expected[at]) > 40).length / 4;
	// Their edges.
	expect(different).toBeLessThan(60);
	layers.dispose();
	expect(layers.textureMemory).toBe(0);
});

test('what plays takes the place of its still picture, also where that would show through', () => {
	const source = emptyCanvas();
	// Only the left half is painted; the right one stays clear, to let through what lies below.
	source.fillStyle = '#000000';
	source.fillRect(0, 0, WIDTH / 2, HEIGHT);
	const edges: [number, number, number, number] = [90 / WIDTH, 130 / WIDTH, 20 / HEIGHT, 60 / HEIGHT];
	const frame = { source: source.canvas, edges, mirror: 0 };
	const layers = makeLayers([4]);
	// Both samples lie in row 40 inside object 4, which spans columns 90 to 130: 95 under the
	// black half of the frame, 125 under the clear one.
	const drawn = (frames: MediaFrames, alpha: number) => {
		layers.draw(new Map([[4, { alpha }]]), undefined, frames);
		const pixels = shownOn(layers);
		return [95, 125].map((x) => [...pixels.slice((40 * WIDTH + x) * 4, (40 * WIDTH + x) * 4 + 3)]);
	};
	const [green, paper, black] = [
		[32, 128, 64],
		[255, 240, 208],
		[0, 0, 0],
	];
	expect(drawn(new Map([[4, frame]]), 1)).toEqual([black, green]);
	expect(drawn(new Map([[4, { ...frame, isWhole: true }]]), 1)).toEqual([black, paper]);
	// A still picture left below at half strength would tint the paper, with red near 144 instead
	// of 255.
	expect(drawn(new Map([[4, frame]]), 0.5)[1]).toEqual(paper);
	layers.dispose();
});

test('what moves together is one run, and videos of the master page lie between its objects', () => {
	// Start and end are positions in the drawing order, not ids, and the end is exclusive:
	// position 2 holds object 3.
	const runs = paintRuns(data, new Set([5]));
	expect(runs).toEqual([
		{ start: 0, end: 2, owner: undefined },
		{ start: 2, end: 3, owner: 5 },
		{ start: 3, end: 4, owner: undefined },
	]);
	const master = { order: [10, 11, 12, 13], objects: new Map() };
	// Video 11 is at position 1 of the master, so the first part ends at 2, right behind it, and
	// the rest of the master goes with the slide's own first run.
	expect(splitAtMasterVideos(runs, master, new Set([11]))).toEqual([
		{ start: 0, end: 1, master: { start: 0, end: 2 } },
		{ ...runs[0], master: { start: 2, end: 4 } },
		...runs.slice(1),
	]);
});

/** The page's side of the measurement of a 3D scene: the client's own manager, with a page as the server sends it. */

import { Matrix3D } from '../src/geometry/Matrix3D';
import type { VectorEntry } from '../src/protocol/vectors/pages';
import { bareSlide, finish, HEIGHT, WIDTH } from './bareSlide';
import { ratio } from './rounds';

/**
 * Objects stand in rows of eight, so 40 of them fill five rows.
 */
const COUNT = 40;
/** Pixels a twip. */
const SCALE = 0.05;
/**
 * The id of the scene's own entry. Its objects take the ids that follow, 3 to 42, and name this
 * one as their parent.
 */
const SCENE = 2;

/**
 * Device coordinates run from -1 to 1 with y upwards, the slide's from 0 to 1 with y downwards:
 * device y 1 becomes 1 * -0.5 + 0.5 = 0, the top edge.
 */
const view = {
	orientation: Matrix3D.translation(0, 0, -10).toArray(),
	projection: Matrix3D.ortho(-5, 5, -5, 5, 0, 20).toArray(),
	deviceToView: Matrix3D.scaling(0.5, -0.5, 0.5)
		.then(Matrix3D.translation(0.5, 0.5, 0.5))
		.toArray(),
	placement: [WIDTH, 0, 0, HEIGHT, 0, 0],
	shadeMode: 1,
	lights: [{ direction: [1, 1, 1], color: '#ffffff', specular: true }],
	ambientLight: '#404040',
};

export async function measure(): Promise<number> {
	// Set before the dynamic imports, so that modules which read these globals while loading find
	// them. Static imports would run too early for that.
	Object.assign(window, { vexa: {}, vexaParams: { get: () => 'true' } });
	const { SlidraVectorManager } = await import('../src/app/vector/SlidraVectorManager');
	const { readPart } = await import('../src/app/vector/VectorPartData');
	const { Scene3DPainter } = await import('../src/app/vector/scenes/feature');
	const { SceneGpu } = await import('../src/app/vector/scenes/SceneGpu');
	const { drawingOf } = await import('../src/app/vector/scenes/SceneDrawing');
	const { paint } = await import('../src/app/vector/scenes/paint');
	const { app } = await import('../src/core/app');
	Object.assign(app, { map: { _docLayer: { _viewId: 0 } } });
	if (!Scene3DPainter.isOn()) throw new Error('There is no GPU context here.');
	const manager = new SlidraVectorManager(() => {
		throw new Error('There is no document here.');
	});

	let turn = 0;
	// Made anew for each frame, as the angle is baked into the transformation.
	const sceneEntry = (): VectorEntry => ({
		...{ id: SCENE, objectKind: 202, primitives: [{ type: 'scene', children: [{ type: 'group' }] }] },
		scene3D: { ...view, transformation: Matrix3D.turnAboutY(turn).toArray() },
	});
	const data = readPart({
		...{ type: 'vectorprimitives', partId: 'a', mode: 0, epoch: 1, version: 1 },
		...{ slideWidth: WIDTH, slideHeight: HEIGHT },
		objects: [
			sceneEntry(),
			...Array.from({ length: COUNT }, (_, at): VectorEntry => {
				// Object 13, for example, gets x = 5 - 4 = 1, y = 1 - 2 = -1 and z = 1 - 1 = 0.
				const place = Matrix3D.translation((at % 8) - 4, Math.floor(at / 8) - 2, (at % 3) - 1);
				// Even the last sum, 0x4080c0 + 39,000 = 0x411918, has six digits, so the colour
				// needs no padding.
				const color = `#${(0x4080c0 + at * 1000).toString(16)}`;
				const type = at % 2 ? 'sphere' : 'cube';
				const primitives3D = [{ type, fill: { color } }];
				return { id: SCENE + 1 + at, parent: SCENE, transform3D: place.toArray(), primitives3D };
			}),
		],
	});
	const context = bareSlide(SCALE);
	const drawWithClient = () => {
		turn += 0.01;
		// Only the scene's entry is replaced; its 40 children stay the same objects from frame to
		// frame.
		data.objects.set(SCENE, sceneEntry());
		context.clearRect(0, 0, WIDTH, HEIGHT);
		manager.renderInto(context, data, { editView: true });
		finish(context);
	};
	// Loads what draws scenes.
	drawWithClient();
	// Loading goes on after the call returns. Without this pause it could fall into the timed
	// turns.
	await new Promise((later) => setTimeout(later, 500));

	// The first drawing sets all that stays the same from frame to frame.
	const gpu = SceneGpu.make()!;
	const { gl, faces, surface } = gpu;
	const drawing = drawingOf(gpu.geometry, data, SCENE)!;
	const bare = bareSlide(SCALE);
	const [width, height] = [WIDTH * SCALE, HEIGHT * SCALE].map(Math.round);
	paint(gpu, drawing, { left: 0, top: 0, right: 1, bottom: 1 }, width, height);
	faces.use();
	gl.enable(gl.CULL_FACE);
	// One matrix for each batch, from object to eye. The bare drawing turns them further itself.
	const ways = drawing.batches.map(({ object }) => object.toTheEye);
	const drawBare = () => {
		// In eye space the scene's centre lies at z = -10, so it is moved to the origin, turned
		// and moved back. The angle is the 0.01 that the client adds per frame.
		const turned = Matrix3D.translation(0, 0, 10)
			.then(Matrix3D.turnAboutY(0.01))
			.then(Matrix3D.translation(0, 0, -10));
		bare.clearRect(0, 0, WIDTH, HEIGHT);
		gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
		for (const [at, { kept }] of drawing.batches.entries()) {
			ways[at] = ways[at].then(turned);
			gl.uniformMatrix4fv(faces.uniform('objectToEye'), false, ways[at].columns);
			faces.point(kept.buffer!, [
				['position', 3],
				['normal', 3],
				['textureCoordinate', 2],
			]);
			gl.drawArrays(gl.TRIANGLES, 0, kept.count);
		}
		// The client's scene also ends up on a 2D canvas, so the bare way pays for this copy too.
		bare.drawImage(surface, 0, 0, width, height, 0, 0, WIDTH, HEIGHT);
		finish(bare);
	};
	return ratio(drawWithClient, drawBare);
}

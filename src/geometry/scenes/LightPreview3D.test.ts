/*
 * Drives a drag without a view: `begin` finds in the scene what the state selects, each
 * `sceneAfter` gives a new scene for the way from the press, and `position` tells where the last
 * one led. The tests of a drag share one small scene and one state, and spread other fields over
 * them where a case needs it. Changed matrices went through sines and cosines, so they are
 * compared within a tolerance.
 */
import { expect, test } from 'vitest';
import type { LightControl } from '../../protocol/dialogs/drawingAreas';
import type { Scene } from '../../protocol/vectors/primitives';
import { Matrix3D } from '../Matrix3D';
import { LightPreview3D } from './LightPreview3D';

const at = (x: number, y: number, z: number) => Matrix3D.translation(x, y, z).toArray();
const fill = { color: '#FFFFFF' };

/** An object in its frame, two lights 100 out, and the lamp of the second. */
const scene: Scene = {
	type: 'scene',
	scene3D: { lights: [{ direction: [1, 0, 0] }, { direction: [0, 0, 1], color: '#FFFF00' }] },
	primitives3D: [
		{ type: 'cube', toScene: at(0, 0, 0) },
		{ type: 'sphere', fill },
		{ type: 'sphere', fill, toScene: at(100, 0, 0) },
		{ type: 'sphere', fill, toScene: at(0, 0, 100) },
		{ type: 'polyPolygon' },
		{ type: 'polyPolygon' },
	],
};
/**
 * Numbers and flags may come as text: 4 has to find the light '4', and 'false', a truthy string,
 * must not select the object. The direction (0, 0, 2) is brought to length 1, so the radius 100
 * leads to (0, 0, 100), where the fourth solid stands.
 */
const state: LightControl = {
	lights: [
		{ number: 1, direction: [1, 0, 0] },
		{ number: '4', direction: ['0', '0', '2'] },
	],
	selectedLight: 4,
	geometrySelected: 'false',
	rotation: [0.5, 1, 0.25],
	lampRadius: '100',
	startDistance: 16,
};
const near = (values: readonly number[]) => values.map((value) => expect.closeTo(value));

test('a drag of a light takes its sphere along, and turns the lamp towards it', () => {
	const drag = LightPreview3D.begin(scene, state);
	expect(drag?.position()).toEqual({ horizontal: 0, vertical: 0 });
	// `startDistance` is held against the square of the way: 4 · 4 = 16 doesn't exceed 16, so
	// nothing has begun.
	expect([drag?.sceneAfter(4, 0), drag?.hasStarted()]).toEqual([undefined, false]);
	const moved = drag?.sceneAfter(90, 0);
	expect(moved?.scene3D?.lights).toEqual([
		{ direction: [1, 0, 0] },
		{ direction: near([1, 0, 0]), color: '#FFFF00' },
	]);
	expect(moved?.primitives3D?.slice(0, 3)).toEqual(scene.primitives3D?.slice(0, 3));
	expect(moved?.primitives3D?.[3].toScene).toEqual(near(at(100, 0, 0)));
	expect(moved?.primitives3D?.[5].toScene).toEqual(near(Matrix3D.IDENTITY.toArray()));
	// Once it has begun, it also leads back.
	const back = drag?.sceneAfter(0, 0)?.primitives3D;
	expect(back?.[5].toScene).toEqual(near(Matrix3D.turnAboutY(-Math.PI / 2).toArray()));
	// The way counts from the press, not from the call before. 200 up stops at 90 degrees;
	// straight up there is no angle around, so the shaft gets 0.
	expect(drag?.sceneAfter(30, -200)?.primitives3D?.[5].toScene).toEqual(near(Matrix3D.IDENTITY.toArray()));
	expect(drag?.position()).toEqual({ horizontal: 30, vertical: 90 });
	// 0 - 20 wraps round to 340, and 95 down stops at -90.
	drag?.sceneAfter(-20, 95);
	expect(drag?.position()).toEqual({ horizontal: 340, vertical: -90 });
});

test('a drag of the object turns it', () => {
	// This picks the second solid, since the cube at the same place has no fill.
	const drag = LightPreview3D.begin(scene, { ...state, geometrySelected: true });
	const degree = Math.PI / 180;
	const turned = drag?.sceneAfter(10, 20)?.primitives3D;
	expect(turned?.[1].toScene).toEqual(
		near(Matrix3D.IDENTITY.turned(0.5 - 20 * degree, 1 + 10 * degree, 0.25).toArray()),
	);
	expect(turned?.toSpliced(1, 1)).toEqual(scene.primitives3D?.toSpliced(1, 1));
});

// Each case breaks one condition of `begin`. With the radius 98 the sphere stands 2 away from
// where it is sought, and less than 1 is allowed.
test.each<[string, Partial<Scene>, LightControl]>([
	['no scene', { scene3D: undefined }, state],
	['no lights', {}, { ...state, lights: undefined }],
	['a light that is off', {}, { ...state, selectedLight: 3 }],
	['more lights than in the scene', { scene3D: { lights: [{}] } }, state],
	['no sphere where the light is', {}, { ...state, lampRadius: 98 }],
	['half a lamp', { primitives3D: scene.primitives3D?.slice(0, 5) }, state],
	[
		'no object in the middle',
		{ primitives3D: scene.primitives3D?.toSpliced(1, 1) },
		{ ...state, geometrySelected: true },
	],
])('with %s there is nothing to drag', (_, fields, control) => {
	expect(LightPreview3D.begin({ ...scene, ...fields }, control)).toBeUndefined();
});

test('sliders count from straight up', () => {
	const sliders = LightPreview3D.slidersOf({ horizontal: 123.456, vertical: 45.678 });
	// Fractions are cut, not rounded: 12345.6 becomes 12345, and 13567.8 becomes 13567, which
	// leaves 18000 - 13567 = 4433.
	expect(sliders).toEqual({ horizontal: 12345, vertical: 4433 });
	expect(LightPreview3D.positionOf(sliders)).toEqual({ horizontal: 123.45, vertical: 45.67 });
});

/** Answers what people do in the preview of a 3D object's light: they drag the light around it, or turn the object. */

import { Matrix3D } from '../../src/geometry/Matrix3D';
import { LightPreview3D } from '../../src/geometry/scenes/LightPreview3D';
import { sceneKind } from '../../src/geometry/scenes/scenes';
import type { DrawingAreaJSON, LightControl } from '../../src/protocol/dialogs/drawingAreas';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { Scene } from '../../src/protocol/vectors/primitives';
import type { PlacedSolid } from '../../src/protocol/vectors/scenes';
import { noteScene, pictureOfScene } from '../objects/scenes/pictures';
import type { Page } from './ListAnswers';

/**
 * The side of the picture in pixels; `REACH` is in units of the scene.
 */
const SIDE = 200;
const REACH = 4000;
/** Somewhat more than the lamp reaches. */
const VIEW = REACH * 1.2;

/**
 * Moves the middle of a unit cube to the origin before scaling it. With a side of 700, the corners
 * 0 and 1 come to lie at -350 and 350.
 */
const sized = (side: number) =>
	Matrix3D.translation(-0.5, -0.5, -0.5)
		.then(Matrix3D.scaling(side, side, side))
		.toArray();

/** Around the middle, from one angle to another. */
function arc(from: number, to: number, pointAt: (cos: number, sin: number) => number[]): PlacedSolid {
	// 25 points make 24 equal steps, 15 degrees each in a full circle. Both ends are included, so
	// a full circle meets itself although the polygon isn't closed.
	const steps = Array.from({ length: 25 }, (_, at) => from + ((to - from) * at) / 24);
	const points = steps.flatMap((angle) => pointAt(REACH * Math.cos(angle), REACH * Math.sin(angle)));
	return {
		type: 'polyPolygon',
		polygons: [{ points, closed: false }],
		line: { color: '#808080', width: 60 },
	};
}

/**
 * Shared by the lights of the scene, the spheres that stand for them and the control, which are
 * matched by their place here.
 */
const directions = [
	[0.6, 0.5, 0.62],
	[-0.8, 0, 0.6],
];
/**
 * The projection maps -4800 to 4800 onto -1 to 1; `deviceToView` turns that into 0 to 1 with y
 * pointing down. A point at x = 4000 comes to 0.83, then 0.92, which is about pixel 183 of 200.
 */
const scenePrimitive: Scene = {
	type: 'scene',
	scene3D: {
		transformation: Matrix3D.IDENTITY.toArray(),
		orientation: Matrix3D.turnAboutX(0.3).toArray(),
		projection: Matrix3D.ortho(-VIEW, VIEW, -VIEW, VIEW, -2 * VIEW, 2 * VIEW).toArray(),
		deviceToView: Matrix3D.scaling(0.5, -0.5, 0.5)
			.then(Matrix3D.translation(0.5, 0.5, 0.5))
			.toArray(),
		placement: [SIDE, 0, 0, SIDE, 0, 0],
		shadeMode: 1,
		lights: [
			{ direction: directions[0], color: '#ffffff', specular: true },
			{ direction: directions[1], color: '#204080' },
		],
		ambientLight: '#303030',
	},
	primitives3D: [
		{ type: 'cube', transform: sized(REACH), fill: { color: '#CC4125' }, surface: { normalsKind: 1 } },
		...directions.map((direction): PlacedSolid => {
			// Stretches the direction to the length `REACH`, whatever its own length: [-0.8, 0,
			// 0.6] becomes (-3200, 0, 2400).
			const [x, y, z] = direction.map((value) => (value * REACH) / Math.hypot(...direction));
			const surface = { material: { color: '#FFD966', emission: '#806C33' } };
			const place = Matrix3D.translation(x, y, z).toArray();
			return { type: 'sphere', transform: sized(700), fill: { color: '#FFD966' }, surface, toScene: place };
		}),
		// The foot of the lamp, and its shaft.
		arc(0, 2 * Math.PI, (x, z) => [x, 0, z]),
		{
			...arc(-Math.PI / 2, Math.PI / 2, (x, y) => [x, y, 0]),
			toScene: Matrix3D.turnAboutY(Math.atan2(-directions[0][2], directions[0][0])).toArray(),
		},
	],
};
const lightControl: LightControl = {
	lights: directions.map((direction, at) => ({ number: at + 1, direction })),
	...{ selectedLight: 1, geometrySelected: false, rotation: [0, 0, 0], lampRadius: REACH, startDistance: 9 },
};

/**
 * Drawn once while the module loads, so the constants it uses, directly or through `withPicture`,
 * must be declared above it.
 */
export const lightSample: DrawingAreaJSON = withPicture({
	type: 'drawingarea',
	id: 'light-3d',
	aria: { label: 'Light of a 3D object' },
	...{ imagewidth: SIDE, imageheight: SIDE, scenePrimitive, lightControl },
});

/** For clients that can't draw the scene themselves. */
function withPicture(area: DrawingAreaJSON): DrawingAreaJSON {
	const { scene3D, primitives3D = [] } = area.scenePrimitive!;
	// The scene becomes a flat list of objects: the scene itself is 1, and the solids follow from
	// 2 on with 1 as their parent. The cube is 2, the spheres are 3 and 4.
	const key = noteScene([
		{ id: 1, objectKind: sceneKind, scene3D },
		...primitives3D.map((solid, at) => {
			return { id: at + 2, parent: 1, transform3D: solid.toScene, primitives3D: [solid] };
		}),
	]);
	return { ...area, image: pictureOfScene(key, [0, 0, 1, 1], SIDE, SIDE)?.toDataURL('image/png') };
}

export class LightAnswers {
	/**
	 * Replaced, not altered, by `show`, so the shared sample stays as it is for other instances.
	 */
	private area = lightSample;
	private drag?: { preview: LightPreview3D; x: number; y: number };

	constructor(private readonly page: Page) {}

	take({ id, cmd, data }: WidgetEvent): void {
		if (id !== lightSample.id) return;
		// The position comes as parts of the side: "0.5;0.25" gives 100 and 50.
		const [x, y] = data.split(';').map((part) => Math.trunc(Number(part) * SIDE));
		const { scenePrimitive, lightControl: control } = this.area;
		if (cmd === 'click') {
			// The light and the object take turns at being selected.
			this.show({ lightControl: { ...control, geometrySelected: !control?.geometrySelected } });
		} else if (cmd === 'mousedown') {
			const preview = LightPreview3D.begin(scenePrimitive, control);
			// Without a preview there is no drag, and the moves that follow are ignored.
			this.drag = preview && { preview, x, y };
		} else if (cmd === 'mousemove' && this.drag) {
			const { preview, x: startX, y: startY } = this.drag;
			// Takes the whole way since the button went down, not since the last move: from 100 to
			// 130 and on to 150 passes 30, then 50.
			const scene = preview.sceneAfter(x - startX, y - startY);
			if (!scene) return;
			const { horizontal, vertical } = preview.position();
			// Degrees become radians, with the vertical angle first; 90 gives about 1.57.
			const rotation = [vertical, horizontal, 0].map((degrees) => (degrees * Math.PI) / 180);
			// Only the direction comes from the new scene, by place; number and other properties
			// stay.
			const lights = control?.lights?.map((light, at) => {
				return { ...light, direction: scene.scene3D?.lights?.[at].direction };
			});
			// A drag changes either the rotation or the lights in the control, depending on what
			// is selected.
			const moved = control?.geometrySelected ? { rotation } : { lights };
			this.show({ scenePrimitive: scene, lightControl: { ...control, ...moved } });
		} else if (cmd === 'mouseup') this.drag = undefined;
	}

	private show(changes: Partial<DrawingAreaJSON>): void {
		// Kept before it is sent, so that the next event builds on it. The picture is drawn anew
		// for each change, even one of the selection alone.
		this.area = withPicture({ ...this.area, ...changes });
		this.page.update(this.area);
	}
}

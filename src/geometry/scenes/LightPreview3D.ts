/**
 * A drag in the preview of a 3D object's light: it moves the selected light around the object, or turns the object. The
 * arithmetic is the engine's, which hears of the drag only at its end and then has to come to the same scene.
 */

import type { LightControl } from '../../protocol/dialogs/drawingAreas';
import type { Scene } from '../../protocol/vectors/primitives';
import type { PlacedSolid } from '../../protocol/vectors/scenes';
import { Matrix3D } from '../Matrix3D';
import { Point3D } from '../Point3D';
import { unit } from './normals';

/** Degrees. A light's way around the object, and its height above the level; or the object's turns about y and x. */
export interface LightPosition {
	readonly horizontal: number;
	readonly vertical: number;
}

/** What is dragged, by its places in the lists of the scene. */
type Dragged =
	{ readonly object: number } | { readonly light: number; readonly sphere: number; readonly shaft: number };

const DEGREE = Math.PI / 180;
const MIDDLE = new Point3D(0, 0, 0);

export class LightPreview3D {
	private _hasStarted = false;
	private _now: LightPosition;

	private constructor(
		private readonly _scene: Scene,
		private readonly _state: LightControl,
		private readonly _dragged: Dragged,
		private readonly _start: LightPosition,
	) {
		this._now = _start;
	}

	/** Nothing where a press drags nothing, or the scene isn't the one that the state tells of. */
	static begin(scene: Scene | undefined, state: LightControl | undefined): LightPreview3D | undefined {
		const { scene3D, primitives3D: solids } = scene ?? {};
		if (!scene || !scene3D || !solids?.length || !state?.lights) return undefined;

		if (String(state.geometrySelected) === 'true') {
			// The frame around it has no fill, and the spheres of the lights stand further out.
			const object = solids.findIndex(
				(solid) => ['sphere', 'cube'].includes(solid.type) && solid.fill && standsAt(solid, MIDDLE),
			);
			if (object < 0) return undefined;
			const [x, y] = numbers(state.rotation);
			return new LightPreview3D(scene, state, { object }, { horizontal: y / DEGREE, vertical: x / DEGREE });
		}

		const light = state.lights.findIndex(({ number }) => Number(number) === Number(state.selectedLight));
		if (light < 0 || scene3D.lights?.length !== state.lights.length) return undefined;
		const direction = unit(new Point3D(...numbers(state.lights[light].direction)));
		const place = direction.times(Number(state.lampRadius));
		const sphere = solids.findIndex((solid) => solid.type === 'sphere' && standsAt(solid, place));
		const lamp = solids.filter(({ type }) => type === 'polyPolygon');
		if (sphere < 0 || lamp.length !== 2) return undefined;
		// Below it is its foot.
		const shaft = solids.indexOf(lamp[1]);
		return new LightPreview3D(scene, state, { light, sphere, shaft }, positionOfLight(direction));
	}

	/** The scene after a drag by so many pixels, a degree for each. Nothing until the drag has left its start. */
	sceneAfter(dx: number, dy: number): Scene | undefined {
		if (!this._hasStarted && dx * dx + dy * dy <= Number(this._state.startDistance ?? 0)) return undefined;
		this._hasStarted = true;
		const { horizontal, vertical } = this._start;
		return this.sceneAt({
			horizontal: (((horizontal + dx) % 360) + 360) % 360,
			vertical: Math.min(Math.max(vertical - dy, -90), 90),
		});
	}

	sceneAt(position: LightPosition): Scene {
		this._now = position;
		const [around, up] = [position.horizontal * DEGREE, position.vertical * DEGREE];
		const dragged = this._dragged;
		if ('object' in dragged) {
			const turned = Matrix3D.IDENTITY.turned(up, around, numbers(this._state.rotation)[2]);
			return this._with([[dragged.object, turned]]);
		}

		const direction = unit(
			new Point3D(Math.cos(up) * Math.sin(around), Math.sin(up), Math.cos(up) * Math.cos(around)),
		);
		const { x, y, z } = direction;
		const place = direction.times(Number(this._state.lampRadius));
		const isUpright = Math.max(Math.abs(x), Math.abs(z)) < 1e-9;
		const scene = this._with([
			[dragged.sphere, Matrix3D.translation(place.x, place.y, place.z)],
			[dragged.shaft, Matrix3D.turnAboutY(isUpright ? 0 : Math.atan2(-z, x))],
		]);
		const lights = scene.scene3D?.lights?.map((light, at) =>
			at === dragged.light ? { ...light, direction: [x, y, z] } : light,
		);
		return { ...scene, scene3D: { ...scene.scene3D, lights } };
	}

	private _with(places: [at: number, place: Matrix3D][]): Scene {
		const solids = [...(this._scene.primitives3D ?? [])];
		for (const [at, place] of places) solids[at] = { ...solids[at], toScene: place.toArray() };
		return { ...this._scene, primitives3D: solids };
	}

	hasStarted(): boolean {
		return this._hasStarted;
	}

	position(): LightPosition {
		return this._now;
	}

	// The sliders beside the preview count hundredths of a degree, the upright one from the top.

	static slidersOf({ horizontal, vertical }: LightPosition): LightPosition {
		return {
			horizontal: Math.trunc(horizontal * 100),
			vertical: 18000 - Math.trunc((vertical + 90) * 100),
		};
	}

	static positionOf({ horizontal, vertical }: LightPosition): LightPosition {
		return { horizontal: horizontal / 100, vertical: (9000 - vertical) / 100 };
	}
}

function positionOfLight({ x, y, z }: Point3D): LightPosition {
	return {
		horizontal: Math.atan2(-x, -z) / DEGREE + 180,
		vertical: Math.atan2(y, Math.hypot(x, z)) / DEGREE,
	};
}

function standsAt({ toScene }: PlacedSolid, place: Point3D): boolean {
	const { x, y, z } = (Matrix3D.fromArray(toScene) ?? Matrix3D.IDENTITY).apply(MIDDLE).minus(place);
	return Math.max(Math.abs(x), Math.abs(y), Math.abs(z)) < 1;
}

function numbers(values: readonly (number | string)[] = []): [x: number, y: number, z: number] {
	const [x = 0, y = 0, z = 0] = values.map(Number);
	return [x, y, z];
}

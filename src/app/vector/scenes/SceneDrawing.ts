/** All that one drawing of a scene draws, in its order, with its geometry on the GPU. */

import type { Matrix3D } from '../../../geometry/Matrix3D';
import { type ObjectInTheEye, objectsInTheEye } from '../../../geometry/scenes/litFaces';
import { facesOf, linesOf } from '../../../geometry/scenes/madeGeometry';
import { eyeToView, liesIn, type ScenePage, scaleOf } from '../../../geometry/scenes/scenes';
import { hasTexture } from '../../../geometry/scenes/textures';
import type { SceneView, SolidPrimitive } from '../../../protocol/vectors/scenes';
import type { GeometryStore, KeptGeometry } from './GeometryStore';
import { ShadeMode } from './programs/lightModel';

export interface SceneDrawing {
	scene: SceneView;
	/** What the camera sees onto the unit square, with a depth. */
	eyeToView: Matrix3D;
	/** Of those depths. */
	nearest: number;
	farthest: number;
	/** Faces and hairlines: what is opaque first, then what can be seen through, the farthest first. */
	batches: DrawnBatch[];
	tubes: DrawnBatch[];
}

export interface DrawnBatch {
	object: ObjectInTheEye;
	kept: KeptGeometry;
	lines: boolean;
	/** It hides nothing of what lies behind it. */
	seeThrough: boolean;
	/** Of a picture, 1: only what is opaque. 2: only the rest. */
	pictureCut: number;
	depth: number;
}

/** Radii from a tube to the corners of the box that is drawn around it: beyond the depths it would be cut away. */
const BOX_REACH = 1.5 * Math.sqrt(3);

/** Nothing where the scene has no complete view. */
export function drawingOf(
	store: GeometryStore,
	page: ScenePage,
	sceneId: number,
	only?: readonly number[],
): SceneDrawing | undefined {
	const scene = page.objects.get(sceneId)?.scene3D;
	const toView = eyeToView(page, sceneId);
	const all = objectsInTheEye(page, sceneId);
	if (!scene || !toView || !all) return undefined;
	const objects = only ? all.filter(({ id }) => only.some((holder) => liesIn(page, id, holder))) : all;
	const now = performance.now();
	store.forgetUnused(now);

	const depths = new Depths(toView);
	const [opaque, hairlines, seeThrough, tubes]: DrawnBatch[][] = [[], [], [], []];
	for (const object of objects) {
		const { primitive, toTheEye } = object;
		const keys = keysFor(primitive);
		if (primitive.fill) {
			const { shadeMode } = scene;
			const [isFlat, isSmooth] = [shadeMode === ShadeMode.Flat, shadeMode === ShadeMode.Smooth];
			const kept = store.take(`${isFlat ? 'flat ' : isSmooth ? 'smooth ' : ''}faces ${keys.faces}`, now, () =>
				facesOf(primitive, isFlat, isSmooth),
			);
			if (kept.buffer) {
				depths.add(kept, toTheEye);
				const depth = depths.of(toTheEye.apply(kept.box.middle()));
				const faces = { object, kept, lines: false, depth };
				if (isSeeThrough(primitive)) seeThrough.push({ ...faces, seeThrough: true, pictureCut: 0 });
				else if (primitive.fill.fillGraphic) {
					opaque.push({ ...faces, seeThrough: false, pictureCut: 1 });
					seeThrough.push({ ...faces, seeThrough: true, pictureCut: 2 });
				} else opaque.push({ ...faces, seeThrough: false, pictureCut: 0 });
			}
		}
		if (primitive.line) {
			const kept = store.take(`lines ${keys.lines}`, now, () => linesOf(primitive));
			if (!kept.buffer) continue;
			depths.add(kept, toTheEye, kept.tubes ? kept.radius * scaleOf(toTheEye) * BOX_REACH : 0);
			const lines = { object, kept, lines: true, seeThrough: false, pictureCut: 0, depth: 0 };
			(kept.tubes ? tubes : hairlines).push(lines);
		}
	}
	store.keepWithinLimit(now);
	seeThrough.sort((one, other) => other.depth - one.depth);
	const { nearest, farthest } = depths;
	return {
		scene,
		eyeToView: toView,
		nearest,
		farthest,
		batches: [...opaque, ...hairlines, ...seeThrough],
		tubes,
	};
}

class Depths {
	nearest = Infinity;
	farthest = -Infinity;

	constructor(private readonly toView: Matrix3D) {}

	of(inTheEye: { x: number; y: number; z: number }): number {
		return this.toView.apply(inTheEye).z;
	}

	/** `reach`: how far around the lines something is drawn. */
	add({ box }: KeptGeometry, toTheEye: Matrix3D, reach = 0): void {
		for (const x of [box.minX, box.maxX])
			for (const y of [box.minY, box.maxY])
				for (const z of [box.minZ, box.maxZ]) {
					const corner = toTheEye.apply({ x, y, z });
					for (const away of reach ? [-reach, reach] : [0]) {
						const depth = this.of({ ...corner, z: corner.z + away });
						this.nearest = Math.min(this.nearest, depth);
						this.farthest = Math.max(this.farthest, depth);
					}
				}
	}
}

export function isSeeThrough({ fill }: SolidPrimitive): boolean {
	const { transparence = 0, alphaGradient, hatch } = fill ?? {};
	return transparence > 0 || !!alphaGradient || (!!hatch && hatch.fillBackground !== true);
}

interface GeometryKeys {
	faces: string;
	lines: string;
}

const knownKeys = new WeakMap<SolidPrimitive, GeometryKeys>();

/** All that an object's geometry depends on, and nothing else: a new colour needs no new one. */
function keysFor(primitive: SolidPrimitive): GeometryKeys {
	let keys = knownKeys.get(primitive);
	if (!keys) {
		const { transform, line, ...ofFaces } = primitive;
		const { fill, surface, textureSize, ...ofLines } = primitive;
		const faces = { ...ofFaces, fill: hasTexture(primitive) ? 'texture' : 'colour' };
		keys = { faces: JSON.stringify(faces), lines: JSON.stringify(ofLines) };
		knownKeys.set(primitive, keys);
	}
	return keys;
}

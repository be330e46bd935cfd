/**
 * What a painter of 3D scenes needs: the objects as the camera sees them, and their faces with normals and places on a
 * texture. And the faces as they lie on the page.
 */

import type { SolidPrimitive } from '../../protocol/vectors/scenes';
import { Matrix2D } from '../Matrix2D';
import { Matrix3D } from '../Matrix3D';
import type { Point3D } from '../Point3D';
import type { Polygon2D } from '../polygons/Polygon2D';
import type { PolyPolygon3D } from '../polygons/polyPolygons';
import { forEachFace } from './faces';
import { givenNormals, unit } from './normals';
import { isSeen, liesIn, membersOf, type ScenePage, sceneOf, takes } from './scenes';
import { planesFromSlices } from './sliceFaces';
import { extrudeSlices, latheSlices, turnsAllRound } from './slices';
import {
	boxOf,
	extrudeTextureTransform,
	hasTexture,
	latheTextureTransform,
	type TexturePoint,
	withTextures,
} from './textures';

/** In the space of its object. */
export interface LitFace {
	face: PolyPolygon3D;
	/** One for each point of each polygon. A face without them is lit by its plane. */
	normals?: readonly (readonly Point3D[])[];
	/** One for each point of each polygon, where a texture lies on the object. */
	textures?: readonly (readonly TexturePoint[])[];
}

export interface ObjectInTheEye {
	id: number;
	primitive: SolidPrimitive;
	/** From the object's space to that of the camera. */
	toTheEye: Matrix3D;
}

/** From back to front. Nothing where the scene has no complete view. */
export function objectsInTheEye(page: ScenePage, sceneId: number): ObjectInTheEye[] | undefined {
	const orientation = Matrix3D.fromArray(page.objects.get(sceneId)?.scene3D?.orientation);
	if (!orientation) return undefined;
	return membersOf(page, sceneId)
		?.filter(isSeen)
		.map(({ id, primitive, toScene }) => ({ id, primitive, toTheEye: toScene.then(orientation) }));
}

/** How normals are made: an object's own way, or from its middle. All else leaves each face flat. */
const OWN = 0;
const FROM_THE_MIDDLE = 2;

export function litFacesOf(primitive: SolidPrimitive): LitFace[] {
	const { type, surface } = primitive;
	const kind = surface?.normalsKind ?? OWN;
	let faces =
		type === 'extrude' || type === 'lathe' ? bodyFaces(primitive, kind) : plainFaces(primitive, kind);
	if (kind === FROM_THE_MIDDLE || (kind === OWN && (type === 'cube' || type === 'sphere'))) {
		const middle = boxOf(faces.flatMap(({ face }) => face.polygons)).middle();
		faces = faces.map((lit) => ({
			...lit,
			normals: lit.face.polygons.map(({ points }) => points.map((point) => unit(point.minus(middle)))),
		}));
	}
	if (surface?.normalsInvert) {
		faces = faces.map((lit) => ({
			...lit,
			normals: lit.normals?.map((normals) => normals.map((normal) => normal.times(-1))),
		}));
	}
	return hasTexture(primitive) ? withTextures(primitive, faces) : faces;
}

function plainFaces(primitive: SolidPrimitive, kind: number): LitFace[] {
	const normals = primitive.type === 'polyPolygon' && kind === OWN ? givenNormals(primitive) : undefined;
	const faces: LitFace[] = [];
	forEachFace(primitive, (face) => faces.push({ face, normals }) > 0);
	return faces;
}

function bodyFaces(primitive: SolidPrimitive, kind: number): LitFace[] {
	const { surface, smoothNormals, smoothLids } = primitive;
	const isTurned = primitive.type === 'lathe';
	const hasOwnTexture = hasTexture(primitive) && !(surface?.textureProjectionX && surface.textureProjectionY);
	return planesFromSlices(
		isTurned ? latheSlices(primitive) : extrudeSlices(primitive),
		isTurned && turnsAllRound(primitive),
		{
			createNormals: kind === OWN,
			smoothNormals: smoothNormals === true,
			smoothLids: smoothLids === true,
			smoothNormalsMix: isTurned ? 0.85 : 0.5,
			smoothLidsMix: 0.6,
			textureTransform: hasOwnTexture
				? isTurned
					? latheTextureTransform
					: extrudeTextureTransform(primitive)
				: undefined,
		},
	);
}

/** The outlines of an object's faces, or of all that lies in it, in twips. Nothing for what isn't made here. */
export function facesOnThePage(page: ScenePage, id: number): Polygon2D[] | undefined {
	const scene = sceneOf(page, id);
	if (scene === undefined || !takes(page, scene)) return undefined;
	const placement = Matrix2D.fromArray(page.objects.get(scene)?.scene3D?.placement);
	if (!placement) return undefined;
	const found: Polygon2D[] = [];
	for (const { id: memberId, primitive, toView } of membersOf(page, scene) ?? []) {
		if (!liesIn(page, memberId, id)) continue;
		forEachFace(
			primitive,
			({ polygons: [outline] }) =>
				found.push(outline.transformed(toView).flattened().transformed(placement)) > 0,
		);
	}
	return found;
}

/**
 * Paints a 3D scene, from the same faces and lines as the page does. Gradients, hatches and pictures on its objects are
 * left to pages that draw scenes themselves: here they are one colour.
 */

import type { Canvas } from '@napi-rs/canvas';
import { LineLook } from '../../../src/geometry/curves/LineLook';
import type { Matrix3D } from '../../../src/geometry/Matrix3D';
import { Point3D } from '../../../src/geometry/Point3D';
import { objectsInTheEye } from '../../../src/geometry/scenes/litFaces';
import { cornerSize, facesOf, linesOf, pieceSize } from '../../../src/geometry/scenes/madeGeometry';
import { unit } from '../../../src/geometry/scenes/normals';
import { eyeToView, type ScenePage, scaleOf } from '../../../src/geometry/scenes/scenes';
import type { SeenPart } from '../../../src/geometry/scenes/seenPart';
import type { SceneView, SolidFill, SolidMaterial } from '../../../src/protocol/vectors/scenes';
import { rgb } from '../../../src/vector/fills/Scene3DTexture';
import { type Corner, Raster, type Shade } from './Raster';

/**
 * With any other mode, light is worked out at the corners as for flat, but `facesOf` isn't asked
 * for flat faces.
 */
const Shading = { flat: 0, phong: 1, draft: 3 };
/** Half the width of a line that has none, in pixels. */
const HAIRLINE = 0.5;
/** Of what stands for a round line. */
const SIDES = 12;

/** As the camera sees it. */
interface LitPoint {
	place: Point3D;
	/**
	 * Goes through the object's matrix, so its length may differ from 1; `shadeOf` divides by it.
	 */
	normal: Point3D;
}

/** Nothing where the scene has no complete view. */
export function paintScene(
	page: ScenePage,
	sceneId: number,
	{ left, top, right, bottom }: SeenPart,
	width: number,
	height: number,
): Canvas | undefined {
	const scene = page.objects.get(sceneId)?.scene3D;
	const toView = eyeToView(page, sceneId);
	const objects = objectsInTheEye(page, sceneId);
	if (!scene || !toView || !objects) return undefined;
	const raster = new Raster(width, height);
	const { shadeMode = Shading.flat } = scene;

	const isLitForEachPoint = shadeMode === Shading.phong;
	// The seen part becomes 0 to 1: from 0.25 to 0.75, a point at 0.5 lands on 0.5. `w` comes from
	// the last row of the matrix, because `Raster` divides by it to spread values over a triangle
	// in perspective.
	const cornerOf = ({ x, y, z }: Point3D): Corner => {
		const { x: across, y: down, z: depth } = toView.apply({ x, y, z });
		const w = toView.get(3, 0) * x + toView.get(3, 1) * y + toView.get(3, 2) * z + toView.get(3, 3);
		return { x: (across - left) / (right - left), y: (down - top) / (bottom - top), depth, w, value: [] };
	};
	const draw = (points: readonly LitPoint[], shade: Shade, opacity: number, bothSides: boolean) => {
		for (let at = 0; at + 2 < points.length; at += 3) {
			const corners = points.slice(at, at + 3).map(({ place }) => cornerOf(place));
			const [a, b, c] = corners;
			// With y running down, corners that go round clockwise show the front: (0, 0), (1, 0),
			// (1, 1) gives 1 > 0.
			const isFront = (b.x - a.x) * (c.y - a.y) > (b.y - a.y) * (c.x - a.x);
			if (!isFront && !bothSides) continue;
			const side = scene.twoSidedLighting && !isFront ? -1 : 1;
			for (const [corner, { value }] of corners.entries()) {
				const { x, y, z } = points[at + corner].normal;
				const towards = [side * x, side * y, side * z] as const;
				// `Raster` blends these three numbers across the triangle: either the normal,
				// which is lit at each point, or a colour lit here, which `asGiven` just hands on.
				value.push(...(isLitForEachPoint ? towards : colorAt(shade, ...towards)));
			}
			raster.draw(a, b, c, isLitForEachPoint ? shade : asGiven, opacity);
		}
	};

	// What can be seen through waits until faces and lines that hide others are drawn. It blends
	// with the colours below it and leaves no depth behind, so something solid drawn later would
	// cover it even from further back.
	const seenThrough: { depth: number; draw: () => void }[] = [];
	for (const { primitive, toTheEye } of objects) {
		const { fill, line, surface: { material, doubleSided = false } = {} } = primitive;
		if (fill) {
			const { values, box } = facesOf(primitive, shadeMode === Shading.flat, false);
			const points = pointsOf(values, toTheEye);
			const shade = shadeOf(scene, material?.color ?? colorOf(fill), material);
			const opacity = 1 - (fill.transparence ?? 0);
			const drawFaces = () => draw(points, shade, opacity, doubleSided);
			if (opacity === 1) drawFaces();
			else if (points.length) {
				// One depth for the whole object, from the middle of its box: its triangles aren't
				// sorted among themselves.
				seenThrough.push({ depth: toView.apply(toTheEye.apply(box.middle())).z, draw: drawFaces });
			}
		}
		if (!line) continue;
		const { values, tubes, radius } = linesOf(primitive);
		// The length of a pixel in units of the eye. If a seen width of 1 falls on 500 pixels and
		// the row has length 0.01, that is 0.002 / 0.01 = 0.2, and a hairline reaches 0.1 to each
		// side.
		const pixel = (right - left) / width / Math.hypot(toView.get(0, 0), toView.get(0, 1), toView.get(0, 2));
		const pieces = tubes ? piecesOfTubes(values) : piecesOfHairlines(values);
		const reach = tubes ? radius * scaleOf(toTheEye) : HAIRLINE * pixel;
		// Hairlines keep their plain colour in every mode. The mode is set on a copy, as the scene
		// still serves the other objects.
		const shade = shadeOf(
			tubes ? scene : { ...scene, shadeMode: Shading.draft },
			new LineLook(line).color,
			material,
		);
		for (const [from, to, isFlat] of pieces) {
			draw(tubeAround(toTheEye.apply(from), toTheEye.apply(to), reach, isFlat), shade, 1, false);
		}
	}
	// Farthest first, so that nearer ones blend over them: depth 0.8 comes before 0.3.
	for (const object of seenThrough.sort((one, other) => other.depth - one.depth)) object.draw();
	return raster.toCanvas();
}

function pointsOf(values: Float32Array, toTheEye: Matrix3D): LitPoint[] {
	// Where the origin goes. Taking it off the normals removes the move and leaves the turn and
	// scale: moved by (5, 0, 0), the normal (0, 0, 1) becomes (5, 0, 1) and then (0, 0, 1) again.
	const start = toTheEye.apply({ x: 0, y: 0, z: 0 });
	return Array.from({ length: values.length / cornerSize }, (_, at) => {
		const [x, y, z, a, b, c] = values.subarray(at * cornerSize);
		return { place: toTheEye.apply({ x, y, z }), normal: toTheEye.apply({ x: a, y: b, z: c }).minus(start) };
	});
}

function colorOf({ color, gradient }: SolidFill): string | undefined {
	const stops = gradient?.colorStops ?? [];
	// The middle stop stands for the gradient: the second of three, and also the second of two.
	// Without stops, the fill's own colour is taken.
	return stops[Math.floor(stops.length / 2)]?.color ?? color;
}

const asGiven: Shade = (red, green, blue, color) => {
	color[0] = red;
	color[1] = green;
	color[2] = blue;
};

function colorAt(shade: Shade, x: number, y: number, z: number): number[] {
	const color = new Float64Array(3);
	shade(x, y, z, color);
	return [...color];
}

/** What light makes of a colour, by the normal. */
function shadeOf(scene: SceneView, color: string | undefined, material: SolidMaterial = {}): Shade {
	const own = rgb(color);
	if (scene.shadeMode === Shading.draft) return (_x, _y, _z, shown) => asGiven(...own, shown);
	const [ambient, emission, gloss] = [scene.ambientLight, material.emission, material.specular].map(rgb);
	const { specularIntensity = 15 } = material;
	const lights = (scene.lights ?? []).map(({ direction = [], color, specular }) => {
		const [x = 0, y = 0, z = 0] = direction;
		const towards = unit(new Point3D(x, y, z));
		// `half` lies midway between the light and the viewer, who is taken to be along z for all
		// points. A normal that points there shines most.
		return { towards, half: unit(towards.plus(new Point3D(0, 0, 1))), color: rgb(color), specular };
	});
	return (x, y, z, shown) => {
		const length = Math.hypot(x, y, z) || 1;
		for (let at = 0; at < 3; at++) shown[at] = emission[at] + ambient[at] * own[at];
		for (const { towards, half, color, specular } of lights) {
			const facing = (towards.x * x + towards.y * y + towards.z * z) / length;
			// A light behind the face adds neither colour nor shine.
			if (facing <= 0) continue;
			const glancing = specular ? Math.max(0, half.x * x + half.y * y + half.z * z) / length : 0;
			// The check keeps 0 at 0 even for an intensity of 0, where the power would be 1. With
			// 15, a glancing of 0.9 leaves about 0.21.
			const shine = glancing && glancing ** specularIntensity;
			for (let at = 0; at < 3; at++) shown[at] += color[at] * own[at] * facing + gloss[at] * shine;
		}
		// Several lights may add up to more than 1, which is the most a `Shade` may give.
		for (let at = 0; at < 3; at++) shown[at] = Math.min(1, shown[at]);
	};
}

type Piece = [from: Point3D, to: Point3D, isFlat: readonly [boolean, boolean]];

function piecesOfTubes(values: Float32Array): Piece[] {
	return Array.from({ length: values.length / pieceSize }, (_, at) => {
		// The seventh number isn't needed here; the two after it tell whether the ends are flat.
		const [a, b, c, d, e, f, , start, end] = values.subarray(at * pieceSize);
		return [new Point3D(a, b, c), new Point3D(d, e, f), [start === 1, end === 1]];
	});
}

function piecesOfHairlines(values: Float32Array): Piece[] {
	const pointAt = (at: number) => {
		const [x, y, z] = values.subarray(at * cornerSize);
		return new Point3D(x, y, z);
	};
	// Two corners make one line, so the count is halved.
	return Array.from({ length: values.length / cornerSize / 2 }, (_, at) => [
		pointAt(2 * at),
		pointAt(2 * at + 1),
		[true, true],
	]);
}

/** As triangles: rings around the piece, which get smaller towards a round end. */
function tubeAround(from: Point3D, to: Point3D, radius: number, isFlat: readonly boolean[]): LitPoint[] {
	const along = unit(to.minus(from));
	// The helper axis must not run along the piece, or the cross product would come close to zero:
	// from 0.9 on, y takes the place of x.
	const across = unit(along.cross(Math.abs(along.x) < 0.9 ? new Point3D(1, 0, 0) : new Point3D(0, 1, 0)));
	const up = along.cross(across);
	// The last point repeats the first, which closes the ring without a special case. `height` is
	// an angle: 0 is the full ring, a quarter turn shrinks it to the tip of a round end.
	const ring = (centre: Point3D, height: number) =>
		Array.from({ length: SIDES + 1 }, (_, side): LitPoint => {
			const turn = (2 * Math.PI * side) / SIDES;
			const outwards = across.times(Math.cos(turn)).plus(up.times(Math.sin(turn)));
			const normal = outwards.times(Math.cos(height)).plus(along.times(Math.sin(height)));
			return { place: centre.plus(normal.times(radius)), normal };
		});
	const lid = (centre: Point3D, isAtEnd: boolean) => {
		const normal = along.times(isAtEnd ? 1 : -1);
		const places = ring(centre, 0).map(({ place }) => place);
		const [first, second] = isAtEnd ? [1, 0] : [0, 1];
		const corners = places
			.slice(1)
			.flatMap((_, side) => [centre, places[side + first], places[side + second]]);
		return corners.map((place): LitPoint => ({ place, normal }));
	};
	const quarter = [3, 2, 1].map((step) => (step * Math.PI) / 6);
	// The rings must run from one end to the other, as neighbours are joined below: -90, -60, -30
	// and 0 degrees, then 0, 30, 60 and 90. `reverse` changes `quarter` itself, so the start has
	// to be made before it.
	const rings = [
		...(isFlat[0] ? [] : quarter.map((height) => ring(from, -height))),
		ring(from, 0),
		ring(to, 0),
		...(isFlat[1] ? [] : quarter.reverse().map((height) => ring(to, height))),
	];
	const round = rings.slice(1).flatMap((next, at) =>
		rings[at].slice(1).flatMap((_, side) => {
			// Two triangles for each side, both clockwise from outside, since `draw` drops the
			// backs of tubes. With two flat ends there are 12 × 6 = 72 points here and 36 more for
			// each lid.
			const [a, b, c, d] = [rings[at][side], rings[at][side + 1], next[side + 1], next[side]];
			return [a, c, b, a, d, c];
		}),
	);
	// Lids have points of their own, whose normals run along the piece, so the rim stays a sharp
	// edge.
	const lids = [...(isFlat[0] ? lid(from, false) : []), ...(isFlat[1] ? lid(to, true) : [])];
	return [...round, ...lids];
}

/**
 * Paints what a drawing of a scene holds onto the GPU's surface: what is opaque, then hairlines, then what can be seen
 * through, and lines with a width last.
 */

import { LineLook } from '../../../geometry/curves/LineLook';
import { Matrix3D } from '../../../geometry/Matrix3D';
import {
	cornerAttributes,
	pieceAttributes,
	wholeFaceAttributes,
	wholeFaceCornerSize,
} from '../../../geometry/scenes/madeGeometry';
import { scaleOf } from '../../../geometry/scenes/scenes';
import type { SeenPart } from '../../../geometry/scenes/seenPart';
import type { SceneView, SolidPrimitive } from '../../../protocol/vectors/scenes';
import { rgb } from '../../../vector/fills/Scene3DTexture';
import type { BitmapLookup } from '../../../vector/VectorPrimitiveRenderer';
import { useFill } from './fills';
import type { GpuProgram } from './GpuProgram';
import { maximumLights, ShadeMode } from './programs/lightModel';
import type { SceneDrawing } from './SceneDrawing';
import type { SceneGpu } from './SceneGpu';

/** A hairline comes that much towards the eye, or the faces whose edge it is would hide half of it. */
const hairlineForward = 1e-3;
/** Pixels beside the picture, which a smooth copy of it takes in. */
const MARGIN = 2;
const BOX_CORNERS = 36;

/** The picture is then in the surface's top left corner. False while a picture in it is still to come. */
export function paint(
	gpu: SceneGpu,
	drawing: SceneDrawing,
	part: SeenPart,
	width: number,
	height: number,
	pictures?: BitmapLookup,
): boolean {
	const { gl } = gpu;
	gpu.grow(width + MARGIN, height + MARGIN);
	const bottom = gpu.surface.height - height;
	gl.viewport(0, bottom, width, height);
	gl.enable(gl.SCISSOR_TEST);
	gl.scissor(0, bottom - MARGIN, width + MARGIN, height + MARGIN);
	gl.clearColor(0, 0, 0, 0);
	gl.clearDepth(1);
	gl.depthMask(true);
	gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
	gl.scissor(0, bottom, width, height);
	gl.enable(gl.DEPTH_TEST);
	gl.depthFunc(gl.LESS);
	gl.frontFace(gl.CW);
	gl.cullFace(gl.BACK);
	// Colours come multiplied by their opacity.
	gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);

	const toClip = eyeToClip(drawing.eyeToView, part, drawing.nearest, drawing.farthest);
	const isComplete = paintFaces(gpu, drawing, toClip, pictures);
	if (drawing.tubes.length) paintTubes(gpu, drawing, toClip);
	gl.disable(gl.SCISSOR_TEST);
	return isComplete;
}

/** The part fills the picture, and the depths lie well within those that are drawn. Column by column. */
export function eyeToClip(
	eyeToView: Matrix3D,
	{ left, top, right, bottom }: SeenPart,
	nearest: number,
	farthest: number,
): readonly number[] {
	const [width, height, span] = [right - left, bottom - top, farthest - nearest || 1];
	const ontoThePicture = Matrix3D.scaling(2 / width, -2 / height, 1.8 / span).then(
		Matrix3D.translation((-2 * left) / width - 1, 1 + (2 * top) / height, (-1.8 * nearest) / span - 0.9),
	);
	return eyeToView.then(ontoThePicture).columns;
}

function paintFaces(
	gpu: SceneGpu,
	{ scene, batches }: SceneDrawing,
	toClip: readonly number[],
	pictures?: BitmapLookup,
): boolean {
	const { gl, faces } = gpu;
	const { shadeMode = ShadeMode.Flat } = scene;
	let isComplete = true;
	useLit(gl, faces, scene, toClip);
	for (const { object, kept, lines, seeThrough, pictureCut } of batches) {
		const { primitive, toTheEye } = object;
		if (!kept.buffer) continue;
		gl.uniformMatrix4fv(faces.uniform('objectToEye'), false, toTheEye.columns);
		if (lines) useMaterial(gl, faces, primitive, new LineLook(primitive.line).color, ShadeMode.Draft);
		else {
			const color = primitive.surface?.material?.color ?? primitive.fill?.color;
			useMaterial(gl, faces, primitive, color, shadeMode);
		}
		if (!useFill(gpu, lines ? undefined : primitive, pictures)) isComplete = false;
		gl.uniform1i(faces.uniform('pictureCut'), pictureCut);
		gl.uniform1f(faces.uniform('towardsTheEye'), lines ? hairlineForward : 0);
		setOn(gl, gl.CULL_FACE, !lines && !primitive.surface?.doubleSided);
		setOn(gl, gl.BLEND, seeThrough);
		gl.depthMask(!seeThrough);
		if (kept.size === wholeFaceCornerSize) {
			faces.point(kept.buffer, [...cornerAttributes, ...wholeFaceAttributes]);
		} else {
			faces.disable(wholeFaceAttributes);
			faces.point(kept.buffer, cornerAttributes);
		}
		gl.drawArrays(lines ? gl.LINES : gl.TRIANGLES, 0, kept.count);
	}
	gl.disable(gl.CULL_FACE);
	gl.disable(gl.BLEND);
	gl.depthMask(true);
	faces.disableAttributes();
	return isComplete;
}

function paintTubes(gpu: SceneGpu, { scene, tubes }: SceneDrawing, toClip: readonly number[]): void {
	const { gl, tubes: program, boxBuffer } = gpu;
	useLit(gl, program, scene, toClip);
	gl.uniform1i(program.uniform('perspective'), Number(scene.perspective === true));
	for (const isFringe of [false, true]) {
		gl.uniform1i(program.uniform('fringe'), Number(isFringe));
		// The near and the far sides of a box show the same, and the border must be laid over only once. The far ones
		// are there also for an eye inside the box.
		setOn(gl, gl.CULL_FACE, isFringe);
		setOn(gl, gl.BLEND, isFringe);
		gl.depthMask(!isFringe);
		for (const { object, kept } of tubes) {
			const { primitive, toTheEye } = object;
			if (!kept.buffer) continue;
			gl.uniformMatrix4fv(program.uniform('objectToEye'), false, toTheEye.columns);
			gl.uniform1f(program.uniform('radiusScale'), scaleOf(toTheEye));
			const { color } = new LineLook(primitive.line);
			useMaterial(gl, program, primitive, color, scene.shadeMode ?? ShadeMode.Flat);
			program.point(boxBuffer, [['corner', 3]]);
			program.point(kept.buffer, pieceAttributes, true);
			gl.drawArraysInstanced(gl.TRIANGLES, 0, BOX_CORNERS, kept.count);
		}
	}
	program.disableAttributes();
	gl.disable(gl.CULL_FACE);
	gl.disable(gl.BLEND);
	gl.depthMask(true);
}

function setOn(gl: WebGL2RenderingContext, state: number, isOn: boolean): void {
	if (isOn) gl.enable(state);
	else gl.disable(state);
}

function useLit(
	gl: WebGL2RenderingContext,
	program: GpuProgram,
	scene: SceneView,
	toClip: readonly number[],
): void {
	const lights = (scene.lights ?? []).slice(0, maximumLights);
	program.use();
	gl.uniformMatrix4fv(program.uniform('eyeToClip'), false, toClip);
	gl.uniform1i(program.uniform('twoSidedLighting'), Number(scene.twoSidedLighting === true));
	gl.uniform3fv(program.uniform('ambient'), rgb(scene.ambientLight));
	gl.uniform1i(program.uniform('lightCount'), lights.length);
	for (const [at, { direction = [], color, specular }] of lights.entries()) {
		const [x = 0, y = 0, z = 0] = direction;
		const length = Math.hypot(x, y, z) || 1;
		gl.uniform3f(program.uniform(`lightDirection[${at}]`), x / length, y / length, z / length);
		gl.uniform3fv(program.uniform(`lightColor[${at}]`), rgb(color));
		gl.uniform1i(program.uniform(`lightSpecular[${at}]`), Number(specular === true));
	}
}

function useMaterial(
	gl: WebGL2RenderingContext,
	program: GpuProgram,
	{ surface }: SolidPrimitive,
	color: string | undefined,
	shadeMode: number,
): void {
	const { specular, emission, specularIntensity = 15 } = surface?.material ?? {};
	gl.uniform1i(program.uniform('shadeMode'), shadeMode);
	gl.uniform3fv(program.uniform('materialColor'), rgb(color));
	gl.uniform3fv(program.uniform('materialSpecular'), rgb(specular));
	gl.uniform3fv(program.uniform('materialEmission'), rgb(emission));
	gl.uniform1f(program.uniform('specularIntensity'), specularIntensity);
}

/**
 * 3D scenes for whoever draws pages. What draws them is loaded with the first one; until it is there, and wherever it
 * can't, the pictures show that the server has sent.
 */

import { app } from '../../../core/app';
import type { VectorEntry, VectorGraphics } from '../../../protocol/vectors/pages';
import { matrixOf } from '../../../vector/effects/scratch';
import type { ScenePictureLookup } from '../../../vector/pictures/scenePictures';
import { scenePainter } from '../../../vector/shapes/scenes';
import type { BitmapLookup, SceneDrawer } from '../../../vector/VectorPrimitiveRenderer';
import { loadPart } from '../../loadPart';
import { vectorChanges } from '../VectorChangeListeners';
import type { VectorPartData } from '../VectorPartData';
import type { Scene3DPainter } from './Scene3DPainter';

let feature: typeof import('./feature') | undefined;
let isAskedFor = false;

function loaded(): typeof feature {
	if (!isAskedFor) {
		isAskedFor = true;
		loadPart(() => import('./feature')).then((module) => {
			feature = module;
			vectorChanges.fire([]);
		}, app.console.error);
	}
	return feature;
}

scenePainter.paint = (context, scene, bitmaps) =>
	loaded()?.Scene3DPainter.drawPrimitive(context, scene, bitmaps) ?? false;

/** For an entry that is a scene, whose objects are entries of the same page; null for all others. */
export function sceneDrawerOf(
	context: CanvasRenderingContext2D,
	data: VectorPartData,
	{ id, scene3D }: VectorEntry,
	bitmaps: BitmapLookup,
): SceneDrawer | null {
	if (!scene3D) return null;
	const onThePage = matrixOf(context.getTransform());
	return (target, toTheTarget) => {
		const painter = loaded()?.Scene3DPainter;
		const onTheTarget = toTheTarget ? onThePage.then(toTheTarget) : onThePage;
		return painter?.isOn() ? painter.drawInto(target, data, id, onTheTarget, bitmaps) : false;
	};
}

/** What is dragged in a scene, where that is drawn here. The context's unit is a twip of the page. */
export function drawTurnedScene(...drawing: Parameters<typeof Scene3DPainter.drawTurned>): boolean {
	return feature?.Scene3DPainter.drawTurned(...drawing) ?? false;
}

export const scenePieces: ScenePictureLookup = (key, placement) =>
	loaded()?.scenePictures.piecesFor(key, placement) ?? [];

export function takeScenePicture(header: VectorGraphics, bytes?: Uint8Array): void {
	void feature?.scenePictures.handle({ ...header, bytes });
}

/** Somebody may look at the page next. */
export function pageArrived(data: VectorPartData): void {
	if (!drawsScenes()) feature?.scenesAhead.add(data);
}

/** Nothing was heard for a while. */
export function forgetSceneRequests(): void {
	feature?.scenePictures.forgetRequests();
}

export function dropScenePictures(): void {
	feature?.scenesAhead.drop();
	feature?.scenePictures.drop();
}

/** Pages that are asked for from then on come with what that needs. */
export async function switchScenes(isWanted: boolean): Promise<void> {
	feature ??= await loadPart(() => import('./feature'));
	feature.Scene3DPainter.setOn(isWanted);
}

/** Whether the server has to describe scenes, and not only to draw them. */
export function drawsScenes(): boolean {
	return feature ? feature.Scene3DPainter.isOn() : app.map._debug.webGLOn;
}

/**
 * The objects of the page that is shown, as the client holds them at the moment. Nothing is kept here. While the page
 * isn't there, each question has an empty answer.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import { ObjectKind, type VectorEntry } from '../../protocol/vectors/pages';
import { selection } from '../selection';

/** No page nests deeper. Parents that lead in a circle end there, too. */
export const MOST_LEVELS = 100;

export function currentPart(): VectorPartData | undefined {
	const layer = app.map?._docLayer;
	if (!layer || !app.activeDocument || app.file.fileBasedView) return undefined;
	return RenderManager.requestPart(layer._selectedPart, app.activeDocument.activeModes[0]);
}

export function objectOf(objectId: number): VectorEntry | undefined {
	return currentPart()?.objects.get(objectId);
}

/** The unit square onto the object. */
export function transformOf(objectId: number): Matrix2D | undefined {
	return Matrix2D.fromArray(objectOf(objectId)?.transform);
}

/** 0 for an object that lies on the page itself, nothing for one that the page doesn't hold. */
export function parentOf(objectId: number): number | undefined {
	const object = objectOf(objectId);
	return object && (object.parent ?? 0);
}

/** A text that somebody writes in names its object as parent, and is no member of it. */
export const isMember = ({ kind, parent }: VectorEntry) => Boolean(parent) && kind !== 'texteditoverlay';

/** From back to front. A 3D scene counts as one object. */
export function heldBy(objectId: number): number[] {
	const data = currentPart();
	if (!data || data.objects.get(objectId)?.objectKind === ObjectKind.scene) return [];
	return entriesOf(data).flatMap((entry) => (entry.parent === objectId && isMember(entry) ? [entry.id] : []));
}

/** The objects outside any group, without what people can't select. */
export function heldByThePage(): number[] {
	const data = currentPart();
	if (!data) return [];
	return entriesOf(data).flatMap((entry) => (!entry.parent && isOwnObject(entry) ? [entry.id] : []));
}

/** A chart has its parts only while it is open in its place, whatever names it as parent. */
export function holdsObjects(objectId: number): boolean {
	const isClosed =
		objectOf(objectId)?.objectKind === ObjectKind.chart && selection.inPlaceObject !== objectId;
	return !isClosed && heldBy(objectId).length > 0;
}

/** No page entry, no running text, nothing of the master page, and not hidden. */
export function isOwnObject({ kind, masterContent, layer }: VectorEntry): boolean {
	return !kind && !masterContent && (layer === undefined || RenderManager.isLayerVisible(String(layer)));
}

export function isFormControl(objectId: number): boolean {
	return objectOf(objectId)?.objectKind === ObjectKind.control;
}

/** Outside design mode, controls of forms are used and not selected. */
export function theSelectable(objectIds: readonly number[]): number[] {
	const areObjects = app.map.areFormControlsObjects();
	return objectIds.filter((id) => areObjects || !isFormControl(id));
}

/** In paint order. */
export function entriesOf({ order, objects }: VectorPartData): VectorEntry[] {
	return order.flatMap((id) => objects.get(id) ?? []);
}

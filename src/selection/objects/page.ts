/**
 * The objects of the page that is shown, as the client holds them at the moment. Only the groups are kept. While the page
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
export const heldBy = (objectId: number): readonly number[] => membersByGroup().get(objectId) ?? [];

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

interface Nesting {
	page: VectorPartData;
	order: readonly number[];
	version: number;
	members: ReadonlyMap<number, readonly number[]>;
}

/** Of the page that was asked about last: each frame of a drag asks several times. */
let known: Nesting | undefined;

/** From back to front. What lies in a 3D scene belongs to its picture. */
export function membersByGroup(): Nesting['members'] {
	const page = currentPart();
	if (!page) return new Map();
	const { order, version } = page;
	// What this view changes itself ahead of the server stays in its group, unless it comes or goes.
	if (known?.page === page && known.order === order && known.version === version) return known.members;
	const members = new Map<number, number[]>();
	for (const entry of entriesOf(page)) {
		const { id, parent } = entry;
		if (!parent || !isMember(entry) || page.objects.get(parent)?.objectKind === ObjectKind.scene) continue;
		const others = members.get(parent);
		if (others) others.push(id);
		else members.set(parent, [id]);
	}
	known = { page, order, version, members };
	return members;
}

/** This view's text in an object that it has just made: people write there before the server has the object. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive, RunPrimitive } from '../../protocol/vectors/primitives';
import { selection } from '../selection';

/** Milliseconds; as long as the object itself. */
const PATIENCE = 30_000;

const LOCAL = -1_000_000;

/**
 * The entry of a text elsewhere, with more room in its lines. They begin where they did in it, unless `alignsAgain` has
 * them keep to the middle or the right of their room.
 */
export function moved(
	edit: VectorEntry,
	dx: number,
	dy: number,
	widen: number,
	alignsAgain = true,
): VectorEntry {
	const widened = (primitive: Primitive): Primitive => {
		const children = primitive.children?.map(widened);
		const { textAreaWidth, lineWidth, matrix, align = 'left' } = primitive as RunPrimitive;
		if (textAreaWidth === undefined) return children ? { ...primitive, children } : primitive;
		const share = alignsAgain ? { left: 0, justify: 0, center: 0.5, right: 1 }[align] : 0;
		const run: RunPrimitive = { ...primitive, children, textAreaWidth: textAreaWidth + widen };
		if (lineWidth !== undefined) run.lineWidth = lineWidth + widen;
		if (matrix) run.matrix = matrix.with(4, matrix[4] + share * widen) as unknown as typeof matrix;
		return run;
	};
	const shift = { type: 'transform', matrix: [1, 0, 0, 1, dx, dy], children: edit.primitives?.map(widened) };
	return {
		...edit,
		...(edit.x !== undefined && { x: edit.x + dx }),
		...(edit.y !== undefined && { y: edit.y + dy }),
		...(edit.width !== undefined && { width: edit.width + widen }),
		primitives: [shift],
	};
}

/** True when what is typed next shows in the object. */
export function beginTheEdit(partId: string, objectId: number, edit: VectorEntry): boolean {
	const { _docLayer: layer } = app.map;
	const { _viewId: viewId } = layer;
	const page = RenderManager.requestPartById(partId, app.activeDocument.activeModes[0]);
	if (viewId === undefined || !page) return false;
	selection.textBegins(1);
	// The page may still have the text in which this view was writing, by the id that the server gives to both.
	const entry = { ...edit, id: LOCAL - viewId, viewId, parent: objectId };
	if (!RenderManager.addProvisionalObject(partId, entry, PATIENCE)) return false;
	layer._onCursorVisibleMsg(true);
	RenderManager.openTextOf(page, objectId);
	return true;
}

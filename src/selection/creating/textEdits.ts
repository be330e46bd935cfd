/** This view's text in an object that it has just made: people write there before the server has the object. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive, TextRun } from '../../protocol/vectors/primitives';

/** Milliseconds; as long as the object itself. */
const PATIENCE = 30_000;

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
		const { textAreaWidth, lineWidth, matrix, align = 'left' } = primitive as TextRun;
		if (textAreaWidth === undefined) return children ? { ...primitive, children } : primitive;
		const share = alignsAgain ? { left: 0, justify: 0, center: 0.5, right: 1 }[align] : 0;
		const run: TextRun = { ...primitive, children, textAreaWidth: textAreaWidth + widen };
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
	const { _viewId: viewId } = app.map._docLayer;
	const page = RenderManager.requestPartById(partId, app.activeDocument.activeModes[0]);
	if (viewId === undefined || !page) return false;
	const entry = { ...edit, id: -2 - viewId, viewId, parent: objectId };
	if (!RenderManager.addProvisionalObject(partId, entry, PATIENCE)) return false;
	RenderManager.openTextOf(page, objectId);
	return true;
}

/*
 * Loads the shape gallery when `insertshape` is called, then opens it.
 */
import type { ActionRow } from '../../app/actionTable';
import { loadPart } from '../../app/loadPart';

export const shapeActions: ActionRow[] = [
	['insertshape', async () => (await loadPart(() => import('./openShapes'))).openShapes()],
];

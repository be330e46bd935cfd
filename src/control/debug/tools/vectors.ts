/** Has the open document drawn in another way. */

import { loadPart } from '../../../app/loadPart';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import type { DocumentType } from '../../../protocol/session';
import type { DebugManager } from '../DebugManager';

const loadSlides = () => import('../../../canvas/sections/vector/slides');

/** A page that has begun with tiles doesn't have them yet. */
const renderers: Record<DocumentType, () => Promise<unknown>> = {
	text: () => import('../../../canvas/sections/vector/texts/feature'),
	spreadsheet: () => import('../../../canvas/sections/vector/sheets/feature'),
	presentation: loadSlides,
	drawing: loadSlides,
};

/**
 * Records the wish, loads the renderer if needed, switches, and then asks for new tiles. The order
 * matters: the renderer must be there before the switch.
 */
export async function drawFromVectors(debug: DebugManager, isWanted: boolean): Promise<void> {
	const { _docLayer: layer } = debug._map;
	debug.vectorSwitched = true;
	window.startsDrawnFromVectors = () => isWanted;
	// Only switching on needs the import. If it fails, the promise rejects and the switch below
	// isn't reached.
	if (isWanted) await loadPart(renderers[layer._docType]);
	// When nothing was switched, the selection and the tiles stay as they are.
	if (!RenderManager.switchRenderer(layer._docType)) return;
	app.definitions.objects?.selection.drawingSwitched();
	layer._requestNewTiles();
}

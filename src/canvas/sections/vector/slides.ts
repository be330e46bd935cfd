/** Has presentations and drawings drawn from their objects. `documentLayers` loads it where the page wants that. */

import '../../../app/vector/feature';
import { addMessages, on } from '../../../app/connection/messageTable';
import { addRenderer } from '../../../app/tiles/Renderer';
import { SlidraVectorManager } from '../../../app/vector/SlidraVectorManager';
import { vectorGraphics } from '../../../protocol/vectors/pages';
import { VectorContentSection } from './VectorContentSection';

let manager: SlidraVectorManager | undefined;

for (const docType of ['presentation', 'drawing'] as const) {
	addRenderer(docType, () => {
		manager = new SlidraVectorManager((manager) => new VectorContentSection(manager));
		return manager;
	});
}

addMessages([
	on(vectorGraphics, (_layer, header, _textMsg, bytes) => manager?.resources.take(header, bytes)),
]);

/** Has presentations and drawings drawn from their objects. `documentLayers` loads it where the page wants that. */

import '../../../app/vector/feature';
import { addRenderer } from '../../../app/tiles/Renderer';
import { SlidraVectorManager } from '../../../app/vector/SlidraVectorManager';
import { VectorContentSection } from './VectorContentSection';

for (const docType of ['presentation', 'drawing'] as const) {
	addRenderer(docType, () => new SlidraVectorManager((manager) => new VectorContentSection(manager)));
}

/**
 * What comes with the first document that is drawn from its objects: their pictures and fonts are heard from here on,
 * and embedding code finds the classes in `vexa`.
 */

import { app } from '../../core/app';
import { VectorMode, vectorPrimitivesRequest } from '../../protocol/vectors/pages';
import { view } from '../../vector/colors/VectorColors';
import { GraphicResource } from './GraphicResource';
import { SlidraVectorManager } from './SlidraVectorManager';
import { VectorChangeListeners } from './VectorChangeListeners';
import { vectorIndexKey } from './VectorPartData';
import { VectorPartManagerBase } from './VectorPartManagerBase';
import { VectorResourceWalker } from './VectorResourceWalker';

view.background = () => app.sectionContainer?.getDocumentBackgroundColor();

Object.assign((window as unknown as { vexa: object }).vexa, {
	GraphicResource,
	SlidraVectorManager,
	VectorChangeListeners,
	VectorMode,
	VectorPartManagerBase,
	VectorResourceWalker,
	vectorIndexKey,
	vectorPrimitivesRequest,
});

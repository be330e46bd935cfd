/**
 * What comes with the first document that is drawn from its objects: their pictures and fonts are heard from here on,
 * and embedding code finds the classes in `vexa`.
 */

import { app } from '../../core/app';
import { CubicBezier } from '../../geometry/curves/CubicBezier';
import { CubicBezierHelper } from '../../geometry/curves/CubicBezierHelper';
import { CurvePolygon2D } from '../../geometry/curves/CurvePolygon2D';
import * as FloatTools from '../../geometry/curves/FloatTools';
import * as LineGeometry from '../../geometry/curves/LineGeometry';
import { applyLineDashing } from '../../geometry/curves/lineDashing';
import { VectorMode, vectorPrimitivesRequest } from '../../protocol/vectors/pages';
import { view } from '../../vector/colors/VectorColors';
import * as ConnectorLine from '../../vector/previews/ConnectorLine';
import { LineLook } from '../../vector/previews/LineLook';
import { ShadowLook } from '../../vector/previews/ShadowLook';
import { GraphicResource } from './GraphicResource';
import { SlidraVectorManager } from './SlidraVectorManager';
import { VectorChangeListeners } from './VectorChangeListeners';
import { vectorIndexKey } from './VectorPartData';
import { VectorPartManagerBase } from './VectorPartManagerBase';
import { VectorResourceWalker } from './VectorResourceWalker';

view.background = () => app.sectionContainer?.getDocumentBackgroundColor();

Object.assign((window as unknown as { vexa: object }).vexa, {
	ConnectorLine,
	CubicBezier,
	CubicBezierHelper,
	CurvePolygon2D,
	FloatTools,
	GraphicResource,
	LineGeometry,
	LineLook,
	ShadowLook,
	SlidraVectorManager,
	VectorChangeListeners,
	VectorMode,
	VectorPartManagerBase,
	VectorResourceWalker,
	applyLineDashing,
	vectorIndexKey,
	vectorPrimitivesRequest,
});

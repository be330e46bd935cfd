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
import { LineLook } from '../../geometry/curves/LineLook';
import { applyLineDashing } from '../../geometry/curves/lineDashing';
import { Matrix3D } from '../../geometry/Matrix3D';
import { Polygon2D } from '../../geometry/polygons/Polygon2D';
import { Polygon3D } from '../../geometry/polygons/Polygon3D';
import { PolyPolygon2D, PolyPolygon3D } from '../../geometry/polygons/polyPolygons';
import { VectorMode, vectorPrimitivesRequest } from '../../protocol/vectors/pages';
import { view } from '../../vector/colors/VectorColors';
import { VectorColorFilters } from '../../vector/pictures/VectorColorFilters';
import * as VectorColorModifiers from '../../vector/pictures/VectorColorModifiers';
import { VectorFillGraphicPrimitiveRenderer } from '../../vector/pictures/VectorFillGraphicPrimitiveRenderer';
import { VectorModifiedImages } from '../../vector/pictures/VectorModifiedImages';
import * as ConnectorLine from '../../vector/previews/ConnectorLine';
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
	Matrix3D,
	PolyPolygon2D,
	PolyPolygon3D,
	Polygon2D,
	Polygon3D,
	ShadowLook,
	SlidraVectorManager,
	VectorChangeListeners,
	VectorColorFilters,
	VectorColorModifiers,
	VectorFillGraphicPrimitiveRenderer,
	VectorMode,
	VectorModifiedImages,
	VectorPartManagerBase,
	VectorResourceWalker,
	applyLineDashing,
	vectorIndexKey,
	vectorPrimitivesRequest,
});

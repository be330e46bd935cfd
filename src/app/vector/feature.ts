/**
 * What comes with the first document that is drawn from its objects. Embedding code finds the classes in `vexa` from
 * here on.
 */

import { app } from '../../core/app';
import { publishIn } from '../../core/publishIn';
import { CubicBezier } from '../../geometry/curves/CubicBezier';
import { CubicBezierHelper } from '../../geometry/curves/CubicBezierHelper';
import { CurvePolygon2D } from '../../geometry/curves/CurvePolygon2D';
import * as LineGeometry from '../../geometry/curves/LineGeometry';
import { LineLook } from '../../geometry/curves/LineLook';
import { applyLineDashing } from '../../geometry/curves/lineDashing';
import { Matrix3D } from '../../geometry/Matrix3D';
import * as PathGeometry from '../../geometry/paths/PathGeometry';
import * as SvgPathReader from '../../geometry/paths/SvgPathReader';
import { Polygon2D } from '../../geometry/polygons/Polygon2D';
import { Polygon3D } from '../../geometry/polygons/Polygon3D';
import { PolyPolygon2D, PolyPolygon3D } from '../../geometry/polygons/polyPolygons';
import { VectorMode, vectorGraphics, vectorPrimitivesRequest } from '../../protocol/vectors/pages';
import * as VectorColors from '../../vector/colors/VectorColors';
import { VectorImageBlur } from '../../vector/effects/VectorImageBlur';
import { VectorScratchCanvases } from '../../vector/effects/VectorScratchCanvases';
import { VectorGradientFrame } from '../../vector/fills/VectorGradientFrame';
import { VectorGradientPrimitiveRenderer } from '../../vector/fills/VectorGradientPrimitiveRenderer';
import * as VectorHitTest from '../../vector/hits/VectorHitTest';
import * as VectorLineGeometryExtractor from '../../vector/hits/VectorLineGeometryExtractor';
import * as VectorOutline from '../../vector/hits/VectorOutline';
import { typeModules } from '../../vector/kinds';
import { VectorColorFilters } from '../../vector/pictures/VectorColorFilters';
import * as VectorColorModifiers from '../../vector/pictures/VectorColorModifiers';
import { VectorFillGraphicPrimitiveRenderer } from '../../vector/pictures/VectorFillGraphicPrimitiveRenderer';
import { VectorModifiedImages } from '../../vector/pictures/VectorModifiedImages';
import * as CaptionTail from '../../vector/previews/CaptionTail';
import * as ConnectorLine from '../../vector/previews/ConnectorLine';
import * as MotionPaths from '../../vector/previews/MotionPaths';
import { ShadowLook } from '../../vector/previews/ShadowLook';
import { cssFont, resolveFontFamily } from '../../vector/text/fonts';
import { VectorWrongSpellPrimitiveRenderer } from '../../vector/text/VectorWrongSpellPrimitiveRenderer';
import * as carets from '../../vector/typing/CaretPosition';
import * as edits from '../../vector/typing/edits';
import * as letters from '../../vector/typing/letters';
import * as wrapping from '../../vector/typing/Paragraph';
import * as trees from '../../vector/typing/PredictionTree';
import * as paragraphs from '../../vector/typing/paragraphText';
import * as measures from '../../vector/typing/TextMeasurer';
import * as predictions from '../../vector/typing/TextPrediction';
import * as runs from '../../vector/typing/TextRun';
import { VectorPrimitiveRenderer } from '../../vector/VectorPrimitiveRenderer';
import { addMessages, on } from '../connection/messageTable';
import { loadPart } from '../loadPart';
import { RenderManager } from '../tiles/RenderManager';
import { ObjectText } from './carets/ObjectText';
import * as textSteps from './carets/textSteps';
import { GraphicResource } from './GraphicResource';
import { SlidraVectorManager } from './SlidraVectorManager';
import { DrawnElsewhere } from './slides/DrawnElsewhere';
import { clipTo, stateOf } from './slides/drawStates';
import { VectorChangeListeners } from './VectorChangeListeners';
import { vectorIndexKey } from './VectorPartData';
import { VectorPartManagerBase } from './VectorPartManagerBase';
import { VectorResourceWalker } from './VectorResourceWalker';

// A function and not a value, so the colour is looked up at each call. Before there is a section
// container it answers undefined instead of failing.
VectorColors.view.background = () => app.sectionContainer?.getDocumentBackgroundColor();

// The spread modules put each of their exports into `vexa` under its own name, while modules such
// as `PathGeometry` or `VectorHitTest` stay together under one. All the spreads share one object:
// of two exports with the same name the later one wins, so a new export in `textSteps` can replace
// one from `typeModules()` without a word. `Object.assign` answers the class it was given, so
// `clipTo`, `stateOf`, `cssFont` and `resolveFontFamily` are set on the very classes that our own
// code imports, not on copies.
publishIn('vexa', {
	...typeModules(),
	// What shows letters before the server has answered.
	...carets,
	...edits,
	...letters,
	...wrapping,
	...trees,
	...paragraphs,
	...measures,
	...predictions,
	...runs,
	...textSteps,
	applyLineDashing,
	CaptionTail,
	ConnectorLine,
	CubicBezier,
	CubicBezierHelper,
	CurvePolygon2D,
	DrawnElsewhere,
	GraphicResource,
	LineGeometry,
	LineLook,
	Matrix3D,
	MotionPaths,
	ObjectText,
	PathGeometry,
	Polygon2D,
	Polygon3D,
	PolyPolygon2D,
	PolyPolygon3D,
	ShadowLook,
	SlidraVectorManager: Object.assign(SlidraVectorManager, { clipTo, stateOf }),
	SvgPathReader,
	VectorChangeListeners,
	VectorColorFilters,
	VectorColorModifiers,
	VectorColors,
	VectorFillGraphicPrimitiveRenderer,
	VectorGradientFrame,
	VectorGradientPrimitiveRenderer,
	VectorHitTest,
	VectorImageBlur,
	VectorLineGeometryExtractor,
	VectorMode,
	VectorModifiedImages,
	VectorOutline,
	VectorPartManagerBase,
	VectorPrimitiveRenderer: Object.assign(VectorPrimitiveRenderer, { cssFont, resolveFontFamily }),
	VectorResourceWalker,
	VectorScratchCanvases,
	VectorWrongSpellPrimitiveRenderer,
	vectorIndexKey,
	vectorPrimitivesRequest,
});

// Fonts and graphics come by the same message and take the same way; only the count tells them
// apart, by whether the header has a `fontId`. The layer that the table hands over isn't needed
// here.
addMessages([
	on(vectorGraphics, (_layer, header, { length }, bytes) => {
		// Counted before the answer is worked on, so one whose handling throws is in the numbers,
		// too. An answer without bytes adds 0 to the first number, while `length` of the message
		// is handed on as it is.
		app.map._debug.vectorData.add(header.fontId ? 'font' : 'graphics', bytes?.length ?? 0, length);
		// The bytes may be undefined here: they are passed on without a check, so the handler has
		// to cope with a header alone.
		RenderManager.handleVectorRenderingGraphicsResponse(header, bytes);
	}),
]);

// Few pages have connectors: what works them out comes behind the first picture.
app.map.on('statusindicator', ({ statusType }) => {
	// The event tells of other statuses as well, and those pass without effect.
	if (statusType === 'initializationcomplete') {
		// The import is made at this point and not at the top, as a static one would load the
		// connectors along with this module. A module is evaluated once, so a second status of
		// this type doesn't run it again. When loading fails, the failure ends in the console, and
		// what is set up above goes on working without `ConnectorRouter`.
		loadPart(() => import('./connectors')).catch(app.console.error);
	}
});

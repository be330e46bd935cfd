/**
 * The drawing primitives of which objects are made, as the engine writes them. The text field by field is untrusted:
 * any field may be missing, and who draws a primitive without what it needs draws nothing of it.
 *
 * Lengths are twips of the page. A matrix has six numbers in the order of a canvas, a range four: left, top, right and
 * bottom. A transparency runs from 0, opaque, to 1. Colours are "#RRGGBB".
 */

import type { PlacedSolid, SceneView } from './scenes';

export type MatrixValues = readonly number[];
export type RangeValues = readonly number[];
/** The data of an SVG path. */
export type PathData = string;

export interface Primitive {
	readonly type: string;
	/** From back to front. */
	readonly children?: readonly Primitive[];
}

// --- Shapes, lines, backgrounds

export interface BackgroundColor extends Primitive {
	/** Without one it is the document's background in this view. */
	color?: string;
	transparency?: number;
}

/** "polyPolygonColor" and "polyPolygonRGBA" */
export interface ColoredArea extends Primitive {
	path?: PathData;
	color?: string;
	transparency?: number;
	/** "evenodd" when missing. */
	fillRule?: CanvasFillRule;
}

export interface LineEndValues {
	/** The head's outline, at the origin. */
	path?: PathData;
	/** The length of the line that it covers. */
	consumed?: number;
	width?: number;
}

export interface LineValues {
	color?: string;
	/** 0 is a hairline: a device pixel at each zoom. */
	width?: number;
	transparence?: number;
	linejoin?: string;
	linecap?: string;
	stroke?: DashValues;
	lineStart?: LineEndValues;
	lineEnd?: LineEndValues;
}

export interface DashValues {
	/** Dashes and gaps in turn. */
	dotDashArray?: readonly number[];
	fullDotDashLen?: number;
}

/** "polygonStroke" and "polyPolygonStroke" */
export interface Stroke extends Primitive {
	path?: PathData;
	line?: LineValues;
	stroke?: DashValues;
}

export interface Hairline extends Primitive {
	path?: PathData;
	color?: string;
}

/** "filledRectangle" and "lineRectangle" */
export interface ColoredRectangle extends Primitive {
	bounds?: RangeValues;
	color?: string;
}

export interface SingleLine extends Primitive {
	startX?: number;
	startY?: number;
	endX?: number;
	endY?: number;
	color?: string;
}

export interface PointArray extends Primitive {
	points?: readonly { x: number; y: number }[];
	color?: string;
}

export interface Transform extends Primitive {
	matrix?: MatrixValues;
}

/** A shape that shows the fill of the page under its outline. */
export interface SlideBackgroundFill extends Primitive {
	path?: PathData;
}

/** What a page shows behind its objects, for the colours of text on it. */
export interface Backdrop {
	backdrop?: string;
	backdropTransparency?: number;
}

export interface PagePreview extends Primitive, Backdrop {}

// --- Fills

export interface ColorStop {
	/** 0 to 1, ascending. */
	offset: number;
	color: string;
	opacity?: number;
}

export interface Gradient {
	style?: string;
	/** Degrees. */
	angle?: number;
	border?: number;
	offsetX?: number;
	offsetY?: number;
	/** Flat bands between two stops; 0 is smooth. */
	steps?: number;
	colorStops?: readonly ColorStop[];
}

export interface FillGradient extends Primitive {
	gradient?: Gradient;
	alphaGradient?: Gradient;
	outputRange?: RangeValues;
	definitionRange?: RangeValues;
	transparency?: number;
}

/** "polyPolygonGradient", and "polyPolygonAlphaGradient", which has one `color` */
export interface GradientArea extends Primitive {
	gradient?: Gradient;
	alphaGradient?: Gradient;
	path?: PathData;
	color?: string;
	definitionRange?: RangeValues;
	bounds?: RangeValues;
	transparency?: number;
}

/** "svgLinearGradient" and "svgRadialGradient" */
export interface SvgGradient extends Primitive {
	path?: PathData;
	colorStops?: readonly ColorStop[];
	unitToObject?: MatrixValues;
	bounds?: RangeValues;
	spreadMethod?: string;
	focalStep?: readonly number[];
}

export interface Hatch {
	/** "double" and "triple" have more sets of lines. */
	style?: string;
	distance?: number;
	/** Radians, counter-clockwise. */
	angle?: number;
	color?: string;
	fillBackground?: boolean;
}

/** "fillHatch" and "polyPolygonHatch" */
export interface HatchArea extends Primitive {
	hatch?: Hatch;
	path?: PathData;
	bounds?: RangeValues;
	outputRange?: RangeValues;
	definitionRange?: RangeValues;
	backgroundColor?: string;
}

/** Its children are one tile, in the tile's unit square. */
export interface PatternFill extends Primitive {
	path?: PathData;
	bounds?: RangeValues;
	referenceRange?: RangeValues;
}

export interface GraphicFill {
	checksum?: number;
	/** Where one copy lies in the unit square. */
	graphicRange?: RangeValues;
	tiling?: boolean;
	offsetX?: number;
	offsetY?: number;
}

/** "fillGraphic", which has a `matrix`, and "polyPolygonGraphic" */
export interface GraphicArea extends Primitive {
	fillGraphic?: GraphicFill;
	matrix?: MatrixValues;
	path?: PathData;
	bounds?: RangeValues;
	definitionRange?: RangeValues;
	transparency?: number;
}

// --- Pictures

/** "bitmap" and "bitmapAlpha": the unit square, placed by the matrix. */
export interface Bitmap extends Primitive {
	matrix?: MatrixValues;
	checksum?: number;
	transparency?: number;
	width?: number;
	height?: number;
}

export interface ColorModifier {
	modifier?: string;
	color?: string;
	value?: number;
	matrix?: readonly number[];
	red?: number;
	green?: number;
	blue?: number;
	luminance?: number;
	contrast?: number;
}

export interface Graphic extends Primitive {
	/** Its children are the picture. */
	vector?: boolean;
	matrix?: MatrixValues;
	checksum?: number;
	/** Where the whole picture lies in the unit square, of which only what is inside shows. */
	imageRect?: { x: number; y: number; width: number; height: number };
	/** Tenths of a degree. */
	rotation?: number;
	/** A byte: 255 is opaque. */
	alpha?: number;
	/** 1 for left and right, 2 for top and bottom, 3 for both. */
	mirror?: number;
	colorModifiers?: readonly ColorModifier[];
}

export interface ModifiedColor extends Primitive, ColorModifier {
	bounds?: RangeValues;
}

/** A scene in space: its children are its shadow, and last a picture of it unless there is a `pictureArea`. */
export interface Scene extends Primitive {
	pictureArea?: MatrixValues;
	/** Under which the server makes sharper ones. */
	picture?: string | number;
	/** What is in it, where its objects have no entries of their own. */
	scene3D?: SceneView;
	primitives3D?: readonly PlacedSolid[];
}

// --- Effects

export interface UnifiedTransparence extends Primitive {
	transparence?: number;
	bounds?: RangeValues;
}

export interface Transparence extends Primitive {
	/** What is bright in it is invisible in the children. */
	transparence?: readonly Primitive[];
	bounds?: RangeValues;
}

export interface Mask extends Primitive {
	clip?: PathData;
}

export interface Shadow extends Primitive {
	color?: string;
	blur?: number;
	matrix?: MatrixValues;
	bounds?: RangeValues;
}

export interface Glow extends Primitive {
	color?: string;
	radius?: number;
	transparency?: number;
	bounds?: RangeValues;
}

export interface SoftEdge extends Primitive {
	radius?: number;
	bounds?: RangeValues;
}

export interface Reflection extends Primitive {
	range?: RangeValues;
	blur?: number;
	matrix?: MatrixValues;
	bounds?: RangeValues;
	startPosition?: number;
	endPosition?: number;
	startTransparency?: number;
	endTransparency?: number;
}

export interface Invert extends Primitive {
	bounds?: RangeValues;
}

// --- Text

/** "textSimplePortion", and "textDecoratedPortion" with its lines */
export interface RunPrimitive extends Primitive, Backdrop {
	/** The paragraph, of which the run shows a piece. */
	text?: string;
	textPosition?: number;
	textLength?: number;
	fontSize?: number;
	/** Maps letters one unit high onto the page. */
	matrix?: MatrixValues;
	fontId?: string;
	familyname?: string;
	italic?: boolean;
	/** 0 to 10. */
	weight?: number;
	syntheticItalic?: boolean;
	syntheticBold?: boolean;
	/** Of each UTF-16 unit, in the order of the text. */
	advances?: readonly number[];
	rtl?: boolean;
	upright?: readonly (readonly [from: number, to: number])[];
	/** "auto": black or white, as the ground asks for. */
	fontcolor?: string;
	/** Highlights the letters. */
	fillcolor?: string;
	highlight?: { path?: PathData };
	relief?: number;
	shadow?: boolean;
	outline?: boolean;

	decorations?: readonly Primitive[];
	decorationsInTextColor?: readonly Primitive[];
	underline?: unknown;
	overline?: unknown;
	strikeout?: unknown;
	underlineAbove?: boolean;
	underlineColor?: string;
	overlineColor?: string;

	// What typing needs that shows ahead of the server. Lengths are those of the run's own space.

	/** The number of the paragraph in the text of its object. */
	paragraph?: number;
	/** It fills a place that has no text. */
	fillerBlanks?: boolean;
	/** Of the line: from its top to the baseline, and to the next line. */
	lineAscent?: number;
	lineHeight?: number;
	/** Of all the text; where the line begins in it, and how much room it has there. */
	textAreaWidth?: number;
	lineIndent?: number;
	lineWidth?: number;
	/** "left" when missing. */
	align?: 'left' | 'right' | 'center' | 'justify';
}

export interface TextParagraph extends Primitive {
	bounds?: RangeValues;
}

export interface TextField extends Primitive {
	/** "url" for links. */
	fieldType?: string;
}

/** Under a misspelt word. */
export interface SpellingWave extends Primitive {
	startX?: number;
	startY?: number;
	endX?: number;
	endY?: number;
	fontHeight?: number;
	color?: string;
}

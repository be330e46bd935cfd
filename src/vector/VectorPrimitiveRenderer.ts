/**
 * Draws the primitives of which the engine's objects are made, on a canvas whose unit is a twip of the page. The page
 * draws slides, texts and sheets with it, and the document server their tiles. Its topics draw the kinds; here is what
 * holds for one drawing, and the way down a tree.
 *
 * Who draws a page sets first what holds for it, then draws each object by itself: what throws costs that object only.
 */

import { console } from '../core/console';
import { addTopics, joinTopics } from '../core/joinTopics';
import type { Matrix2D } from '../geometry/Matrix2D';
import type { Primitive, RunPrimitive } from '../protocol/vectors/primitives';
import type { Context } from './canvases';
import { colorRules } from './colors/colorRules';
import { DEFAULT_DOCUMENT_BACKGROUND, isDark } from './colors/VectorColors';
import { inverts } from './effects/inverts';
import { reflections } from './effects/reflections';
import { scratch } from './effects/scratch';
import { silhouettes } from './effects/silhouettes';
import { softEdges } from './effects/softEdges';
import { transparences } from './effects/transparences';
import { VectorScratchCanvases } from './effects/VectorScratchCanvases';
import { hatches } from './fills/hatches';
import { patterns } from './fills/patterns';
import { VectorGradientPrimitiveRenderer } from './fills/VectorGradientPrimitiveRenderer';
import { kinds } from './kinds';
import { modifiedColors } from './pictures/modifiedColors';
import { pictures } from './pictures/pictures';
import { type ScenePictureLookup, scenePictures } from './pictures/scenePictures';
import { VectorColorFilters } from './pictures/VectorColorFilters';
import { VectorFillGraphicPrimitiveRenderer } from './pictures/VectorFillGraphicPrimitiveRenderer';
import { VectorModifiedImages } from './pictures/VectorModifiedImages';
import { movedObjects } from './previews/movedObjects';
import { page } from './shapes/page';
import { scenes } from './shapes/scenes';
import { shapes } from './shapes/shapes';
import { decorations } from './text/decorations';
import { type FormControlDrawer, formControls } from './text/formControls';
import { measures, type RunFit } from './text/measures';
import { paragraphs } from './text/paragraphs';
import { runs } from './text/runs';
import { textEffects } from './text/textEffects';

const topics = joinTopics(
	colorRules,
	decorations,
	formControls,
	hatches,
	inverts,
	measures,
	modifiedColors,
	movedObjects,
	page,
	paragraphs,
	patterns,
	pictures,
	reflections,
	runs,
	scenePictures,
	scenes,
	scratch,
	shapes,
	silhouettes,
	softEdges,
	textEffects,
	transparences,
);
type Topics = typeof topics;

export interface VectorPrimitiveRenderer extends Topics {}

/** In place of the primitives' own colours. */
export interface ColorOverride {
	fill?: string;
	stroke?: string;
	text?: string;
}

/** In place of the look that the text has. */
export interface TextOverride {
	family?: string;
	italic?: boolean;
	weight?: number;
	underline?: boolean;
	sizeScale?: number;
}

/** Paragraphs of an object's text, counted from 0. */
export interface ParagraphFilter {
	only?: number;
	skip?: readonly number[];
}

/** From pixels of one canvas to those of another; worked out only when it is called. */
export type DeviceMapping = () => Matrix2D;

/** Draws the scene in space of the current object, and says whether it could. */
export type SceneDrawer = (context: Context, toTheTarget: Matrix2D | null) => boolean;

/** The decoded picture of a checksum, if it is there. */
export type BitmapLookup = (checksum: number) => Bitmap | undefined;

/** An image of the page, or the server's, which has no element. */
export type Bitmap = Pick<HTMLImageElement, 'complete' | 'naturalWidth' | 'naturalHeight' | 'src'> &
	CanvasImageSource;

/** All renderers share it: each type is worth one line in the log. */
const reportedTypes = new Set<string>();

export class VectorPrimitiveRenderer {
	_slideWidth = 0;
	_slideHeight = 0;
	/** What only editors see, such as the prompt of an empty text. */
	_editViewContentVisible = false;
	/** Fills and lines keep the document's colours on a dark view, too. */
	_authoredColors = false;

	_documentBackground = DEFAULT_DOCUMENT_BACKGROUND;
	_documentBackgroundIsDark = false;
	_pageBackdrop?: string;
	_pageBackdropTransparency = 0;
	_pageFills: readonly Primitive[] = [];
	/** Where the page lies on the canvas, while it is drawn. */
	_pageTransform?: DOMMatrix;

	/** How many pictures enclose what is drawn: in them, colours are as given. */
	_pictureDepth = 0;
	/** The heads of a line are areas. They keep its colour. */
	_isInLine = false;
	_colorOverride?: ColorOverride;
	_textOverride?: TextOverride;
	_paragraphFilter?: ParagraphFilter;
	/** The number of the next paragraph in the current text. */
	_paragraphIndex = 0;
	/** How many texts enclose what is drawn. */
	_textBlockDepth = 0;
	/** Where a text is being drawn: the canvas's state is ready for its runs. */
	_textContext?: Context;
	/** The font that is set there. */
	_textFont = { font: '', restored: 0 };

	/** The width of the thinnest lines in pixels of the canvas: those of a page in print are too fine to be seen. */
	_thinnest = 1;

	/** By the canvas's font. */
	readonly _lineMiddles = new Map<string, number>();
	/** By font and text. */
	readonly _measuredWidths = new Map<string, number>();
	_runFits = new WeakMap<RunPrimitive, RunFit>();
	/** By their colour. They go with the lists that they were made from. */
	readonly _recoloredDecorations = new WeakMap<readonly Primitive[], Map<string, readonly Primitive[]>>();
	_formControls?: FormControlDrawer;

	readonly _colorFilters = new VectorColorFilters();
	readonly _modifiedImages = new VectorModifiedImages();
	readonly _fillGraphics: VectorFillGraphicPrimitiveRenderer;

	_sceneDrawer?: SceneDrawer;
	_scenePictures?: ScenePictureLookup;
	/** By object. */
	readonly _latestScenePictures = new Map<number, Bitmap>();
	_objectId?: number;
	/** While an effect is drawn apart: from the canvas on which the drawing began. */
	_toTheTarget?: DeviceMapping;
	readonly _scratch = new VectorScratchCanvases();
	readonly _gradients = new VectorGradientPrimitiveRenderer(this._scratch, (color) => this._fillColor(color));

	constructor(
		readonly _bitmapLookup: BitmapLookup = () => undefined,
		readonly _fontLoaded: (fontId: string) => boolean = () => false,
		/** A picture that was still being made is there: the page is worth drawing again. */
		readonly _onPictureReady: () => void = () => {},
	) {
		this._fillGraphics = new VectorFillGraphicPrimitiveRenderer(_bitmapLookup);
	}

	// --- What holds for one drawing

	setSlideBounds(width: number, height: number): void {
		this._slideWidth = width;
		this._slideHeight = height;
	}

	setEditViewContentVisible(visible: boolean): void {
		this._editViewContentVisible = visible;
	}

	setAuthoredColors(authored: boolean): void {
		this._authoredColors = authored;
	}

	setDocumentBackground(color: string): void {
		this._documentBackground = color;
		this._documentBackgroundIsDark = isDark(color);
	}

	setPageBackdrop(color: string | undefined, transparency = 0): void {
		this._pageBackdrop = color;
		this._pageBackdropTransparency = transparency;
	}

	/**
	 * The context's transform now is where the page lies; null when the page is drawn. Until then the context is set up
	 * for text, and the caller puts its state back.
	 */
	notePage(context: Context | null): void {
		this._pageTransform = context?.getTransform();
		this._textContext = context ?? undefined;
		if (context) this._setupTextState(context);
	}

	setColorOverride(colors: ColorOverride | null): void {
		this._colorOverride = colors ?? undefined;
	}

	setTextOverride(look: TextOverride | null): void {
		this._textOverride = look ?? undefined;
	}

	setParagraphFilter(filter: ParagraphFilter | null): void {
		this._paragraphFilter = filter ?? undefined;
		this._paragraphIndex = 0;
	}

	noteObject(id: number | null): void {
		this._objectId = id ?? undefined;
	}

	noteScene(draw: SceneDrawer | null): void {
		this._sceneDrawer = draw ?? undefined;
	}

	releaseScratchCanvases(): void {
		this._scratch.release();
	}

	// --- Drawing

	renderPrimitive(context: Context, primitive: Primitive | undefined): void {
		if (!primitive?.type) return;
		const kind = kinds.get(primitive.type);
		if (kind) {
			if (kind.isHidden || (kind.isForEditing && !this._editViewContentVisible)) return;
			if (kind.isObjectDrawing && this._drawsOneParagraph()) return;
			if (kind.draw?.(this, context, primitive) || kind.ownsChildren) return;
		} else {
			this._reportType(primitive.type);
		}
		this._renderChildren(context, primitive);
	}

	_renderChildren(context: Context, { children }: Primitive): void {
		if (children) for (const child of children) this.renderPrimitive(context, child);
	}

	/** Draws in the document's own colours, whatever the view's theme and what is set in their place. */
	_withColorsAsGiven(draw: () => void): void {
		const override = this._colorOverride;
		this._colorOverride = undefined;
		this._pictureDepth++;
		try {
			draw();
		} finally {
			this._pictureDepth--;
			this._colorOverride = override;
		}
	}

	/** One paragraph by itself: what its object draws around the text stays away. */
	private _drawsOneParagraph(): boolean {
		return this._paragraphFilter?.only !== undefined && this._textBlockDepth === 0;
	}

	_reportType(type: string): void {
		if (type.includes(':') || reportedTypes.has(type)) return;
		reportedTypes.add(type);
		console.warn(
			`VectorPrimitiveRenderer: no drawing for primitive type "${type}", only its children are drawn`,
		);
	}

	static {
		addTopics(VectorPrimitiveRenderer, topics);
	}
}

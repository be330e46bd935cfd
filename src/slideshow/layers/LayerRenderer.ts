/**
 * Draws the pictures of which the server makes a slide, one above the other, on the canvas where it is put together.
 * There are two, with the graphics card and without.
 */

import type { XY } from '../../geometry/XY';
import type { LayerPicture, SlideInfo } from '../../protocol/slides/show';
import type { Picture, RenderContext } from '../context/RenderContext';

/** As the server tells of it, with what it looks like. */
export interface LayerImageInfo extends LayerPicture {
	data?: Picture;
}

interface Color {
	/** Red, green and blue, with an alpha of 1. */
	toFloat32Array(): Float32Array;
}

/** A pair counts when both of its colours are there. */
export interface ColorMap {
	fromFillColor?: Color;
	toFillColor?: Color;
	fromLineColor?: Color;
	toLineColor?: Color;
}

/** How an object looks that an effect is at work on. */
export interface RenderProperties {
	/** Bottom left, bottom right, top left, top right, as parts of the slide from its top left. */
	bounds?: readonly XY[];
	/** 0 to 1. */
	alpha: number;
	colorMap?: ColorMap;
}

export interface LayerRenderer {
	isDisposed(): boolean;
	/** Players draw there too, between the pictures. */
	getRenderContext(): RenderContext;
	/** White. */
	clearCanvas(): void;
	/** Begins a slide with its colour. False when the picture of its background goes over that. */
	fillColor(slideInfo: Pick<SlideInfo, 'background'>): boolean;
	drawBitmap(picture: LayerImageInfo | ImageBitmap | undefined, properties?: RenderProperties): void;
	dispose(): void;
}

/** What an effect moves, as those see it who put slides together. */

import type { ObjectClip } from '../../app/vector/slides/drawStates';
import type { LayerOfTarget } from '../../protocol/slides/show';
import type { ColorOverride, TextOverride } from '../../vector/VectorPrimitiveRenderer';
import type { LayerRenderer } from '../layers/LayerRenderer';

/** How an object looks now. Lengths are those of the slide. */
export interface DrawState {
	hidden?: boolean;
	/** 0 to 1. */
	alpha?: number;
	/** An affine matrix. */
	transform?: readonly number[];
	clip?: ObjectClip;
	colorOverride?: ColorOverride;
	textOverride?: TextOverride;
}

/** What else is drawn in the place of the object follows it: a video, a picture that moves. */
export interface Look {
	state: DrawState;
	slideWidth: number;
	slideHeight: number;
}

export interface AnimatedElement {
	/** It has its picture, and can be drawn. */
	isValid(): boolean;
	getDrawState(): DrawState;
	/** The server has drawn its target. */
	updateAnimationInfo(layer: LayerOfTarget): void;
	renderLayer(layerRenderer: LayerRenderer): void;
	/** What it is about has changed on the slide. */
	refreshContent?(): void;
}

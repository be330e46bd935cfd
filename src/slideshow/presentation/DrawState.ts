/** How an object that effects change looks now, for those who put slides together. */

import type { ObjectClip } from '../../app/vector/slides/drawStates';
import type { ColorOverride, TextOverride } from '../../vector/VectorPrimitiveRenderer';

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

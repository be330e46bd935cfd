import type { RenderContext, Texture } from '../context/RenderContext';
import type { TransitionFilterInfo } from './TransitionFilterInfo';

/** What a transition is made from. The textures stay those of who made them. */
export interface TransitionParameters {
	context: RenderContext;
	transitionFilterInfo: TransitionFilterInfo;
	/** The slide that leaves. An object that comes or goes has none, nor has a morph drawn from the objects. */
	current?: Texture | null;
	/** The slide, or the object, that comes in. */
	next?: Texture | null;
	/** Puts what moves on both slides into their textures. */
	refreshSlides?: () => void;
	/** Draws the morph at a time from 0 to 1. False where it can't. */
	drawMorph?: (time: number) => boolean;
	/** Draws the slide that comes in, for a morph without textures. */
	drawEnteringSlide?: () => boolean;
}

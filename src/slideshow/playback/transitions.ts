/** What the way from slide to slide is made from. */

import { app } from '../../core/app';
import type { Texture } from '../context/RenderContext';
import { TransitionFilterInfo } from '../transition/TransitionFilterInfo';
import type { TransitionParameters } from '../transition/TransitionParameters';
import { TransitionSubType, TransitionType } from '../transition/types';
import type { SlideShowHandler } from './SlideShowHandler';

const { MISCSHAPEWIPE } = TransitionType;
const {
	ACROSS,
	AIRPLANE,
	BOTTOMLEFT,
	BOTTOMRIGHT,
	CIRCLE,
	CORNERSIN,
	CORNERSOUT,
	DIAMOND,
	DRAPE,
	FANOUTHORIZONTAL,
	HEART,
	LEFTTORIGHT,
	TOPCENTER,
	TOPLEFT,
	TOPTOBOTTOM,
} = TransitionSubType;

/** These show slides small, or from the side. */
const transitionsWithMipMapEnabled = new Set<TransitionSubType>([
	...[CORNERSOUT, TOPTOBOTTOM, LEFTTORIGHT, BOTTOMRIGHT, BOTTOMLEFT, TOPCENTER, CORNERSIN, TOPLEFT],
	...[CIRCLE, FANOUTHORIZONTAL, ACROSS, DIAMOND, HEART, AIRPLANE, DRAPE],
]);

export const transitions = {
	// A morph that can be prepared draws its own frames, so it returns before any texture is made.
	// In the other cases both slides become textures.
	createTransitionParameters(
		this: SlideShowHandler,
		newSlide: number,
		oldSlide: number | undefined,
	): TransitionParameters {
		const { _slideRenderer, _slideCompositor: compositor } = this.presenter;
		const renderer = _slideRenderer!;
		const { _context: context } = renderer;
		const info = TransitionFilterInfo.fromSlideInfo(this.theMetaPres!.getSlideInfoByIndex(newSlide));
		const parameters: TransitionParameters = { context, transitionFilterInfo: info };
		// Compared with undefined because slide 0 is a real old slide.
		if (oldSlide !== undefined && info.isMorph() && compositor!.drawsFrames()) {
			parameters.drawMorph = (time) => compositor!.drawMorphFrame(context, oldSlide, newSlide, time);
			// When this gives false, `drawMorph` stays set and the textures below are made as
			// well.
			if (compositor!.prepareMorph(context, oldSlide, newSlide)) {
				parameters.drawEnteringSlide = () => compositor!.drawFrameInto(context, newSlide);
				return parameters;
			}
		}
		if (oldSlide === undefined) parameters.current = renderer.createEmptyTexture();
		else {
			// The renderer's texture holds the old slide only if that was the last one rendered;
			// otherwise, or if there is none, the slide is drawn again.
			const isShown = renderer.lastRenderedSlideIndex === oldSlide;
			parameters.current = (isShown && renderer.getSlideTexture()) || this.getTexture(oldSlide, info);
		}
		parameters.next = this.getTexture(newSlide, info);
		// Comes after both textures are set, since `refresherOf` reads them from the parameters at
		// once.
		parameters.refreshSlides = this.refresherOf(parameters, newSlide, oldSlide);
		return parameters;
	},

	/** Videos of master pages go on playing on both slides. */
	refresherOf(
		this: SlideShowHandler,
		{ current, next, transitionFilterInfo }: TransitionParameters,
		newSlide: number,
		oldSlide: number | undefined,
	): (() => void) | undefined {
		const compositor = this.presenter._slideCompositor!;
		const hasMipMaps = this.isMipMapsEnable(transitionFilterInfo);
		// -1 equals no count of frames, so the first call draws each side that is left. Sides
		// without a slide, a texture or master videos drop out.
		const sides = [
			{ texture: current, index: oldSlide, drawn: -1 },
			{ texture: next, index: newSlide, drawn: -1 },
		].filter(({ index, texture }) => index !== undefined && texture && compositor.hasMasterVideos(index));
		if (!sides.length) return undefined;
		return () => {
			for (const side of sides) {
				const frames = compositor.getMasterVideoFrames(side.index!);
				// A side is drawn again only when its count has changed: after 12, another 12 is
				// skipped and 13 is drawn.
				if (frames === side.drawn) continue;
				side.drawn = frames;
				this.presenter._slideRenderer!.refreshSlideTexture(side.texture!, side.index!, hasMipMaps);
			}
		};
	},

	getTexture(this: SlideShowHandler, index: number, info?: TransitionFilterInfo): Texture | null {
		const renderer = this.presenter._slideRenderer!;
		// Without transition info the texture gets no mipmaps.
		const hasMipMaps = info !== undefined && this.isMipMapsEnable(info);
		const drawn = renderer.createSlideTexture(index, hasMipMaps);
		if (drawn) return drawn;
		// The compositor's image is the second choice, for when the renderer makes no texture
		// itself. If both fail, the caller gets null and has to cope with it.
		const image = this.presenter._slideCompositor!.getSlide(index);
		if (image) return renderer.createTexture(image, hasMipMaps);
		app.console.error('SlideShowHandler: cannot get texture');
		return null;
	},

	isMipMapsEnable({ transitionType, transitionSubtype }: TransitionFilterInfo): boolean {
		// The subtype alone is not enough: one from the set under another transition type gets no
		// mipmaps.
		return transitionType === MISCSHAPEWIPE && transitionsWithMipMapEnabled.has(transitionSubtype);
	},
};

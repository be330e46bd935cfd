/** What effects change on a slide that the server has drawn: a piece cut from the picture of its layer, put where it is now. */

import type { LayerOfTarget } from '../../protocol/slides/show';
import type { Texture } from '../context/RenderContext';
import { AnimatedElement, type Box, type ElementPlace } from '../engine/elements/AnimatedElement';
import type { ShapeTransition } from '../engine/elements/ShapeTransition';
import type { SlideShowContext } from '../engine/SlideShowContext';
import { createTransition } from '../transition/createTransition';
import { ShapeTransitionMask } from '../transition/masks/ShapeTransitionMask';
import type { TransitionBase } from '../transition/TransitionBase';
import type { AnimatedLayerInfo } from './arrivals';
import type { LayerRenderer, RenderProperties } from './LayerRenderer';
import type { LayersCompositor } from './LayersCompositor';

/**
 * Cuts an object's piece out of the picture of its layer and draws it on each frame, moved, faded
 * or under a transition. New content goes through `updateAnimationInfo`, which replaces the piece
 * and its box together; `renderLayer` then reads both with the current state. A transition's
 * texture and program are kept between frames in `running`, and go when the transition, the
 * renderer or the piece changes.
 */
interface RunningTransition {
	info: ShapeTransition['info'];
	renderer: LayerRenderer;
	texture: Texture | null;
	drawing?: TransitionBase;
}

export class AnimatedElementBitmap extends AnimatedElement {
	/**
	 * Owned here: closed when new content replaces it. Undefined while there is nothing to draw.
	 */
	private piece?: ImageBitmap;
	/** Whole pixels, so that it doesn't jump when it begins to move. In twips. */
	private pieceBox?: Box;
	private running?: RunningTransition;

	constructor(
		place: ElementPlace,
		context: SlideShowContext,
		private readonly compositor: LayersCompositor,
	) {
		super(place, context);
	}

	/**
	 * When the compositor has no such layer, the former piece stays.
	 */
	override refreshContent(): void {
		const layer = this.compositor.getAnimatedLayerInfo(this.place.slideHash, this.place.id);
		if (layer) this.updateAnimationInfo(layer);
	}

	override updateAnimationInfo({ bounds, colors, content }: LayerOfTarget): void {
		const picture = (content as AnimatedLayerInfo['content']).data;
		// Without a picture that has a size, the former piece and its box stay as they are.
		if (!picture || !('width' in picture)) return;
		const [scaleX, scaleY] = [picture.width / this.place.slideWidth, picture.height / this.place.slideHeight];
		// Rounded outwards, with one pixel more at the right and bottom, then kept within the
		// picture. At 0.1 pixels per twip, an x of 1005 and a width of 500 give left 100 and right
		// 152, so the box begins at 1000 twips and is 520 wide.
		const left = Math.max(0, Math.floor(bounds.x * scaleX));
		const top = Math.max(0, Math.floor(bounds.y * scaleY));
		const right = Math.min(picture.width, Math.ceil((bounds.x + bounds.width) * scaleX) + 1);
		const bottom = Math.min(picture.height, Math.ceil((bounds.y + bounds.height) * scaleY) + 1);
		this.lookLike(bounds, colors);
		this.piece?.close();
		this.piece = undefined;
		// Its texture shows the old piece; the next frame makes another.
		this.endTransition();
		if (right <= left || bottom <= top) return;
		const canvas = new OffscreenCanvas(right - left, bottom - top);
		canvas.getContext('2d')!.drawImage(picture, -left, -top);
		this.piece = canvas.transferToImageBitmap();
		const [width, height] = [(right - left) / scaleX, (bottom - top) / scaleY];
		this.pieceBox = { x: left / scaleX, y: top / scaleY, width, height };
	}

	override renderLayer(renderer: LayerRenderer): void {
		const { isVisible, transition } = this.state;
		// Comes before the early return, so that a hidden object gives up its texture too.
		if (this.running && this.running.info !== transition?.info) this.endTransition();
		if (!isVisible || !this.piece) return;
		const properties = this.getRenderProperties(this.pieceBox);
		const mask = transition && new ShapeTransitionMask(transition.info);
		if (mask?.hasArea() && !renderer.getRenderContext().is2dGl()) {
			this.renderTransition(renderer, transition!, properties);
			return;
		}
		// Without an area to mask, or without the graphics card, the transition becomes a fade, on
		// top of the alpha that the object already has.
		if (mask) properties.alpha *= mask.fadeAt(transition!.time);
		renderer.drawBitmap(this.piece, properties);
	}

	private renderTransition(
		renderer: LayerRenderer,
		{ info, time }: ShapeTransition,
		properties: RenderProperties,
	): void {
		// Textures belong to the context of one renderer, so another renderer needs its own. Later
		// frames with the same one only draw.
		if (this.running?.renderer !== renderer) {
			const context = renderer.getRenderContext();
			const texture = context.loadTexture(this.piece, false, true);
			const parameters = { context, transitionFilterInfo: info, next: texture };
			this.running = { info, renderer, texture, drawing: createTransition(parameters, false) };
		}
		this.running.drawing?.renderFrame(time, properties);
	}

	private endTransition(): void {
		const { drawing, renderer, texture } = this.running ?? {};
		this.running = undefined;
		// After the renderer is disposed its context takes no more calls, so only the reference is
		// dropped.
		if (!renderer || renderer.isDisposed()) return;
		drawing?.end();
		if (texture) renderer.getRenderContext().deleteTexture(texture);
	}
}

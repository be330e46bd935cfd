import { AnimatedElement, type ElementPlace } from '../engine/elements/AnimatedElement';
import type { SlideShowContext } from '../engine/SlideShowContext';
import type { VectorCompositor } from './VectorCompositor';

/** What effects change on a slide that is drawn from its objects. The compositor draws the object in its state. */
export class AnimatedElementVector extends AnimatedElement {
	constructor(
		place: ElementPlace,
		context: SlideShowContext,
		private readonly compositor: VectorCompositor,
	) {
		super(place, context);
	}

	override refreshContent(): void {
		const { slideHash, id } = this.place;
		const box = this.compositor.getLayerBounds(slideHash, id);
		if (box) this.lookLike(box, this.compositor.getTargetColors(slideHash, id));
	}
}

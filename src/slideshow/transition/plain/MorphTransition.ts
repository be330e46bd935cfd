/** What two slides have in common moves to its new place. The compositor draws that; where it can't, the slides fade. */

import { app } from '../../../core/app';
import { FadeTransition } from './FadeTransition';

export class MorphTransition extends FadeTransition {
	/** Known from the first frame on. */
	private isMorphing?: boolean;

	/** Without textures there is nothing to fade. */
	override prepare(): void {
		if (this.enteringSlide) super.prepare();
	}

	override render(time: number): void {
		const { context, transitionParameters: parameters } = this;
		if (context.isDisposed()) return;
		const eased = time * time * (3 - 2 * time);
		if (this.isMorphing === undefined) {
			this.isMorphing = parameters.drawMorph?.(eased) ?? false;
			// It draws the slides as they are by itself.
			if (this.isMorphing) parameters.refreshSlides = undefined;
		} else if (this.isMorphing) {
			parameters.drawMorph!(eased);
		}
		if (!this.isMorphing && this.enteringSlide) super.render(time);
		else if (this.isMorphing || parameters.drawEnteringSlide?.()) {
			app.map.fire('newslideshowframe', { frame: context.canvas });
		}
	}
}

/** Objects on a slide that do something when they are clicked: one begins an effect, another is a link. */

import { sanitizeUrl } from '@braintree/sanitize-url';
import { app } from '../../core/app';
import type { SlideShowNavigator } from './SlideShowNavigator';

export const interactions = {
	/** In twips. False when a click there means nothing of its own. */
	tryExecuteInteractionAt(this: SlideShowNavigator, x: number, y: number): boolean {
		const { slideShowHandler: handler, presenter } = this;
		const slide = presenter.getSlideInfo(this.currentSlideIndex ?? -1);
		if (!slide || this.isBehindSlides || handler.isTransitionPlaying()) return false;
		const point = { x, y };
		if (handler.animations?.handleClick(point)) {
			handler.clock.update();
			return true;
		}
		const isHit = ({ id, ...box }: NonNullable<typeof slide.interactions>[number]): boolean =>
			handler.animations?.covers(id, box, point) ??
			(x >= box.x && x <= box.x + box.width && y >= box.y && y <= box.y + box.height);
		const link = slide.interactions?.findLast((interaction) => interaction.link && isHit(interaction))?.link;
		if (link) this.followLink(link);
		return link !== undefined;
	},

	/** To a slide, or to a page of the web. Documents come from anywhere, and so do their links. */
	followLink(this: SlideShowNavigator, link: string): void {
		const { presenter } = this;
		if (link.startsWith('#')) {
			const index = presenter._presentationInfo!.slides.findIndex(({ hash }) => hash === link.slice(1));
			const isForward = index > this.currentSlideIndex!;
			if (index >= 0 && index <= presenter.getLastOpenSlide() && presenter.takeOwnStep(isForward)) {
				this.goTo(index, !isForward);
			}
			return;
		}
		const address = sanitizeUrl(link);
		if (/^https?:/i.test(address)) window.open(address, '_blank', 'noopener');
		else app.console.warn('A link on a slide leads to no page:', link);
	},
};

/** Objects on a slide that do something when they are clicked: one begins an effect, another is a link. */

import { sanitizeUrl } from '@braintree/sanitize-url';
import { app } from '../../core/app';
import type { XY } from '../../geometry/XY';
import { type Box, isIn } from '../engine/elements/AnimatedElement';
import type { SlideShowNavigator } from './SlideShowNavigator';

export const interactions = {
	/** In twips. False when a click there means nothing of its own. */
	tryExecuteInteractionAt(this: SlideShowNavigator, x: number, y: number): boolean {
		const interaction = this.interactionAt({ x, y });
		interaction?.();
		return interaction !== undefined;
	},

	/** What a click there does. An object that waits for one comes before links, also where it lies below. */
	interactionAt(this: SlideShowNavigator, point: XY): (() => void) | undefined {
		if (!this.takesClicksOnObjects()) return undefined;
		const source = this.slideShowHandler.animations?.clickSourceAt(point);
		if (source) return () => this.clickSource(source.id);
		const slide = this.presenter.getSlideInfo(this.currentSlideIndex!);
		const link = slide?.interactions?.findLast(
			({ id, link, ...box }) => link && this.isObjectAt(id, box, point),
		)?.link;
		return link ? () => this.followLink(link) : undefined;
	},

	clickSource(this: SlideShowNavigator, id: string): void {
		if (!this.presenter.takeOwnStep(true)) return;
		this.slideShowHandler.clickObject(id);
		this.tellOfEffect();
	},

	takesClicksOnObjects(this: SlideShowNavigator): boolean {
		const isThere = this.currentSlideIndex !== undefined && !this.isBehindSlides && !this.blankScreen;
		return isThere && !this.slideShowHandler.isTransitionPlaying();
	},

	/** Where it shows now, with what effects have made of it. */
	isObjectAt(this: SlideShowNavigator, id: string, box: Box, point: XY): boolean {
		return this.slideShowHandler.animations?.covers(id, box, point) ?? isIn(box, point);
	},

	/** To a slide, or to a page or an address for mails. Documents come from anywhere, and so do their links. */
	followLink(this: SlideShowNavigator, link: string): void {
		if (link.startsWith('#')) {
			const { slides } = this.presenter._presentationInfo!;
			this.jumpTo(slides.findIndex(({ hash }) => hash === link.slice(1)));
			return;
		}
		const address = sanitizeUrl(link);
		if (/^(https?|mailto):/i.test(address)) window.open(address, '_blank', 'noopener');
		else app.console.warn('A link on a slide leads to no page:', link);
	},
};

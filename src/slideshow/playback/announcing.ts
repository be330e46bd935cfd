/** Says what happens in a show to who can't see it: it stands in the canvas, one thing at a time. */

import { _ } from '../../core/translate';
import type { BaseNode } from '../engine/timing/BaseNode';
import type { SlideShowHandler } from './SlideShowHandler';

/** Milliseconds after which it is said, so that the steps before it are heard. */
const A11Y_TRANSITION_DELAY = 1000;
const A11Y_SLIDE_CONTENT_DELAY = 2000;
const EFFECT_DELAY = 500;

export const announcing = {
	/** Now. What was to be said before is out of date; what the slide has can wait. */
	addA11yString(this: SlideShowHandler, text: string): void {
		this.clearPendingA11yStrings();
		this.writeA11yString(text);
	},

	addA11yStringDelayed(this: SlideShowHandler, text: string, delay: number): void {
		const timeout = setTimeout(() => {
			this.pendingA11yTimeouts.delete(timeout);
			this.writeA11yString(text);
		}, delay);
		this.pendingA11yTimeouts.add(timeout);
	},

	clearPendingA11yStrings(this: SlideShowHandler): void {
		for (const timeout of this.pendingA11yTimeouts) clearTimeout(timeout);
		this.pendingA11yTimeouts.clear();
		if (this.pendingA11ySlideContent !== undefined) this.addA11ySlideContent(this.pendingA11ySlideContent);
	},

	/** Has the text of a slide read out. It comes as markup, with headings and lists. */
	addA11ySlideContent(this: SlideShowHandler, text: string): void {
		this.clearPendingA11ySlideContent();
		this.pendingA11ySlideContent = text;
		this.pendingA11ySlideContentTimeout = setTimeout(() => {
			this.clearPendingA11ySlideContent();
			this.writeA11yString(textOfMarkup(text));
		}, A11Y_SLIDE_CONTENT_DELAY);
	},

	clearPendingA11ySlideContent(this: SlideShowHandler): void {
		clearTimeout(this.pendingA11ySlideContentTimeout);
		this.pendingA11ySlideContent = undefined;
	},

	writeA11yString(this: SlideShowHandler, text: string): void {
		const canvas = this.presenter.getCanvas();
		if (!canvas) return;
		const said = canvas.ownerDocument.createElement('div');
		said.textContent = text;
		canvas.replaceChildren(said);
	},

	announceSlide(this: SlideShowHandler, newSlide: number, oldSlide: number | undefined): void {
		this.clearPendingA11ySlideContent();
		this.clearPendingA11yStrings();
		const hash = this.theMetaPres?.getSlideHash(newSlide) ?? '';
		if (this.theMetaPres?.isLastSlide(hash)) this.addA11yString(_('Last Slide'));
		else if (newSlide === 0) this.addA11yString(_('First Slide'));
		else if (newSlide - 1 === oldSlide) this.addA11yString(_('Next Slide'));
		else if (newSlide + 1 === oldSlide) this.addA11yString(_('Previous Slide'));
	},

	announceTransition(this: SlideShowHandler, label: string | undefined): void {
		if (!label) return;
		this.addA11yStringDelayed(
			_('Transition: {0}').replace('{0}', () => label),
			A11Y_TRANSITION_DELAY,
		);
	},

	/** By the name that it has in the ribbon, and the object that it changes. */
	announceEffect(this: SlideShowHandler, effect: BaseNode): void {
		const label = effect.info.presetLabel ?? '';
		const title = effect.getTargetAnimatedElement()?.place.title ?? '';
		const names = [label, title].filter(Boolean);
		const text = [_('Animation'), _('Animation: {0}'), _('Animation: {0}, {1}')][names.length];
		this.addA11yStringDelayed(
			text.replace(/\{([01])\}/g, (_part, i) => names[Number(i)]),
			EFFECT_DELAY,
		);
	},
};

/** With a stop behind each heading and paragraph. */
function textOfMarkup(markup: string): string {
	const { body } = new DOMParser().parseFromString(markup, 'text/html');
	const parts = [...body.querySelectorAll('h1, h2, p, li')].map((part) => part.textContent.trim());
	return parts.filter(Boolean).join('. ') || body.textContent;
}

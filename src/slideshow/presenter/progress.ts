/** A line below the slide says that another one is on its way. */

import { progressbar } from '../../control/jsdialog/basic/basicWidgets';
import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import type { MapEvents } from '../../map/events';
import type { SlideShowPresenter } from './SlideShowPresenter';

export const progress = {
	_createProgressBar(this: SlideShowPresenter, container: HTMLElement): void {
		const holder = DomUtil.create('div', 'slideshow-progress-container', container);
		// The holder starts hidden and stays in the container for the whole show, so that
		// handleSlideShowProgressBar only has to switch this flag.
		holder.hidden = true;
		const line = {
			id: 'slideshow-progress-bar',
			type: 'progressbar',
			value: 0,
			maxValue: 100,
			infinite: true,
			aria: { label: _('Loading the slide') },
		};
		progressbar(holder, line, { options: { cssClass: 'slideshow-progress' } });
		this._progressBarContainer = holder;
	},

	handleSlideShowProgressBar(
		this: SlideShowPresenter,
		{ isVisible }: MapEvents['handleslideshowprogressbar'],
	): void {
		// The event may come when no screen stands. _removeScreen has then set the field to null,
		// and nothing happens until _createProgressBar fills it again for the next show.
		if (this._progressBarContainer) this._progressBarContainer.hidden = !isVisible;
	},
};

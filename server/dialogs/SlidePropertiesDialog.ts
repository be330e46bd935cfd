/** What the slide that is shown is called, and what it has from its master page. */

import type { SlidesView } from '../slides/SlidesView';
import { slideOf } from '../slides/wholeSlides';
import { choice, type Field, FormDialog, words } from './FormDialog';

/**
 * Each field pairs the present value with what to do for a new one, and each has its own name in
 * the history.
 */
export class SlidePropertiesDialog extends FormDialog<SlidesView> {
	protected override readonly name = 'SlidePropertiesDialog';
	protected override readonly title =
		this.view.document.type === 'presentation' ? 'Slide Properties' : 'Page Properties';

	protected override fields(): Field[] {
		const { document, history } = this.view;
		const slide = slideOf(this.view);
		// Without a slide there is nothing to read the values from, so the form is empty.
		if (!slide) return [];
		// The place is that in the list of choices: 0 is 'Shown', 1 is 'Hidden'.
		// Number(hidesMaster) below gives the same places the other way round.
		const hide = (place: number) =>
			document.setMasterParts(history.edit('master objects'), slide, { hidesMaster: place === 1 });
		return [
			words('Name', slide.name.value, (name) => document.setName(history.edit('slide name'), slide, name)),
			choice('Objects of the master', ['Shown', 'Hidden'], Number(slide.hidesMaster), hide),
		];
	}
}

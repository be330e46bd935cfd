/** What is done with slides as a whole. */

import type { Edit } from '../undo/edits';
import type { View } from '../View';
import type { Slide } from './Slide';
import type { SlidesView } from './SlidesView';

/** There is none while the view shows the master page. */
export function slideOf(view: SlidesView): Slide | undefined {
	return view.document.slides.find(({ id }) => id === view.part);
}

/** Does it to the slides that are selected together, or to the one that is shown. False when one of them stays. */
export function changeSlides(view: SlidesView, change: (edit: Edit, slide: Slide) => unknown): boolean {
	const slides = selectedSlides(view);
	const edit = editOf(view);
	return slides.length > 0 && slides.every((slide) => change(edit, slide) !== false);
}

/** In their order. None on the master page. */
export function selectedSlides(view: SlidesView): Slide[] {
	const shown = slideOf(view);
	if (!shown) return [];
	const selected = view.document.slides.filter(({ id }) => view.selected.has(id));
	return selected.length ? selected : [shown];
}

/** Each of these is an edit of its own. */
export function editOf({ history }: Pick<View, 'history'>, kind = 'slides'): Edit {
	history.close();
	const edit = history.edit(kind);
	history.close();
	return edit;
}

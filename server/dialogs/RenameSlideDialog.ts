/** Gives the slide that is shown a name. */

import type { SlidesView } from '../slides/SlidesView';
import { slideOf } from '../slides/wholeSlides';
import { type Field, FormDialog, words } from './FormDialog';

export class RenameSlideDialog extends FormDialog<SlidesView> {
	protected override readonly name = 'RenameSlideDialog';
	protected override readonly title =
		this.view.document.type === 'presentation' ? 'Rename Slide' : 'Rename Page';

	protected override fields(): Field[] {
		const { view } = this;
		const slide = slideOf(view);
		if (!slide) return [];
		// Letters that are typed in a row are one step for Undo.
		const write = (name: string) => view.document.setName(view.history.edit('slide name'), slide, name);
		return [words('Name', slide.name.value, write)];
	}
}

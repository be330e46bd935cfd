/** The text at the foot of the selected slides. */

import type { SlidesView } from '../slides/SlidesView';
import { selectedSlides } from '../slides/wholeSlides';
import { type Field, FormDialog, words } from './FormDialog';

export class FooterDialog extends FormDialog<SlidesView> {
	protected override readonly name = 'FooterDialog';
	protected override readonly title = 'Footer';

	protected override fields(): Field[] {
		const { view } = this;
		const { document, history } = view;
		const slides = selectedSlides(view);
		if (!slides.length) return [];
		// Letters that are typed in a row are one step for Undo.
		const write = (footer: string) => {
			const edit = history.edit('footer');
			for (const slide of slides) document.setMasterParts(edit, slide, { footer });
		};
		return [words('Text', slides[0].footer, write)];
	}
}

/** How large the selected picture of a text is. Where it lies follows from the text. */

import { sizePicture } from '../text/pictures/placingPictures';
import { distance, type Field, FormDialog } from './FormDialog';
import { TWIPS_PER_INCH } from './ownUnit';

export class PictureSizeDialog extends FormDialog {
	protected override readonly name = 'TransformDialog';
	protected override readonly title = 'Position and Size';

	protected override fields(): Field[] {
		const { pictures } = this.view;
		const { picture } = pictures ?? {};
		const field = (label: string, side: 'width' | 'height') => {
			const twips = picture?.[side] ?? 0;
			// The other side goes along: a photo that is only made smaller isn't to be squeezed.
			const set = (length: number) => {
				if (!pictures || !picture) return;
				const scale = length / twips;
				sizePicture(pictures, { width: picture.width * scale, height: picture.height * scale });
			};
			return distance(this.view, TWIPS_PER_INCH, label, twips, set, TWIPS_PER_INCH / 100);
		};
		return [field('~Width', 'width'), field('~Height', 'height')];
	}

	override onDocumentChange(): void {
		if (this.view.pictures?.picture) super.onDocumentChange();
		else this.close();
	}
}

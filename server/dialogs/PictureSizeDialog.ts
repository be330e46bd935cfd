/** How large the selected picture of a text is. Where it lies follows from the text. */

import { hasInches } from '../../src/protocol/lengths';
import { sizePicture } from '../text/placingPictures';
import { type Field, FormDialog, length } from './FormDialog';

const TWIPS_PER_INCH = 1440;

export class PictureSizeDialog extends FormDialog {
	protected override readonly name = 'TransformDialog';
	protected override readonly title = 'Position and Size';

	protected override fields(): Field[] {
		const { pictures } = this.view;
		const { picture } = pictures ?? {};
		const [unit, twipsPerUnit] = hasInches(this.view.language)
			? (['inch', TWIPS_PER_INCH] as const)
			: (['cm', TWIPS_PER_INCH / 2.54] as const);
		const field = (label: string, side: 'width' | 'height') => {
			const twips = picture?.[side] ?? 0;
			const value = Math.round((twips / twipsPerUnit) * 100) / 100;
			// The other side goes along: a photo that is only made smaller isn't to be squeezed.
			const set = (length: number) => {
				if (!pictures || !picture) return;
				const scale = (length * twipsPerUnit) / twips;
				sizePicture(pictures, { width: picture.width * scale, height: picture.height * scale });
			};
			return length(label, unit, value, set, 0.01);
		};
		return [field('~Width', 'width'), field('~Height', 'height')];
	}

	override onDocumentChange(): void {
		if (this.view.pictures?.picture) super.onDocumentChange();
		else this.close();
	}
}

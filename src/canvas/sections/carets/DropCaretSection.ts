/** Where the selected text would land that is dragged over the document. */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

export class DropCaretSection extends CanvasSectionObject {
	private static current?: DropCaretSection;

	override documentObject = true;
	override interactable = false;

	/** The rectangle is that of a caret, in twips. */
	static showAt(rectangle: SimpleRectangle): void {
		if (!DropCaretSection.current) {
			DropCaretSection.current = new DropCaretSection('drop caret', CSections.DefaultForDocumentObjects);
			app.sectionContainer.addSection(DropCaretSection.current);
		}
		DropCaretSection.current.setPositionAndSizeFromTwipRectangles([rectangle.toArray()]);
		app.sectionContainer.requestReDraw();
	}

	static hide(): void {
		if (DropCaretSection.current) app.sectionContainer.removeSection(DropCaretSection.current.name);
	}

	override onRemove(): void {
		DropCaretSection.current = undefined;
	}

	/** Thicker than the caret, and in another colour. */
	override onDraw(): void {
		const width = 3 * this.getLineWidth();
		this.context.fillStyle = themeColor('--color-selection');
		this.context.fillRect(-Math.floor(width / 2), 0, width, this.size[1]);
	}
}

/** Says above the first pages which side of a comparison is which. */

import { TileMode, ViewLayoutCompareChanges } from '../../../app/view/ViewLayoutCompareChanges';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { themeColor } from '../../../dom/themeColor';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/** CSS pixels. */
const FONT_SIZE = 12;

export class CompareChangesLabelSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	constructor() {
		super(CSections.CompareChangesLabel.name, CSections.CompareChangesLabel);
	}

	override onDraw(): void {
		const layout = app.activeDocument.activeLayout;
		if (!(layout instanceof ViewLayoutCompareChanges) || app.sectionContainer.isInZoomAnimation()) return;
		const { context, myTopLeft } = this;
		context.font = `${Math.round(FONT_SIZE * app.dpiScale)}px sans-serif`;
		context.fillStyle = themeColor('--color-text-light');
		context.textAlign = 'center';
		context.textBaseline = 'middle';
		for (const { area, origin, mode } of layout.getPanes()) {
			const label = mode === TileMode.LeftSide ? _('Before the changes') : _('With the changes');
			const middle = origin[0] + (area.min.x + area.max.x) / 2 - myTopLeft[0];
			context.fillText(label, middle, origin[1] - layout.yStart / 2 - myTopLeft[1]);
		}
	}
}

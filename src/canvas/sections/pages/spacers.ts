/** Sections without content, which keep room free at an edge of the canvas: the tiles end there. */

import { app } from '../../../core/app';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/** Beside or below a sheet. Its owner gives it a size. */
export class SpacerSection extends CanvasSectionObject {
	override interactable = false;

	constructor(side: 'right' | 'bottom') {
		const kind = side === 'right' ? CSections.RightSpacer : CSections.BottomSpacer;
		super(kind.name, kind);
		this.anchor = side === 'right' ? ['top', 'right'] : ['bottom', 'left'];
	}
}

/** Under the ruler of a text, which is a page element. It is there as long as the ruler shows. */
export class RulerSpacerSection extends CanvasSectionObject {
	override interactable = false;
	override expand = ['right'] as const;

	constructor() {
		super(CSections.RulerSpacer.name, CSections.RulerSpacer);
		const height = getComputedStyle(document.documentElement).getPropertyValue('--ruler-height');
		this.size = [0, Math.round((Number.parseFloat(height) || 0) * app.dpiScale)];
	}
}

/** A drag from an empty place of the page that marks what is to be selected. Places are twips of the page. */

import type { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import type { LocalDrag } from '../../canvas/sections/pointer/presses';
import { app } from '../../core/app';
import { Point } from '../../geometry/Point';
import { RenderGeometrySection } from '../objects/RenderGeometrySection';
import { selection } from '../selection';

export abstract class DragSelection implements LocalDrag {
	readonly scrolls = true;

	/** `extending`: each object that is marked changes its state, and all others keep theirs. */
	constructor(protected readonly extending: boolean) {}

	abstract dragTo(at: Point): void;

	/** The objects to select. Nothing where the selection stays as it is. */
	abstract selects(): number[] | undefined;

	abstract draw(section: CanvasSectionObject): void;

	moveTo({ x, y }: { x: number; y: number }): this {
		// Beside the page there is no place.
		if (!Number.isNaN(x + y)) this.dragTo(new Point(x, y));
		RenderGeometrySection.dragSelect = this;
		app.sectionContainer.requestReDraw();
		return this;
	}

	end(place?: { x: number; y: number }): void {
		if (place) this.moveTo(place);
		RenderGeometrySection.dragSelect = undefined;
		app.sectionContainer.requestReDraw();
		const wanted = place && this.selects();
		if (!wanted) return;
		selection.selectObjects(wanted);
		selection.updateSelectionSection();
	}
}

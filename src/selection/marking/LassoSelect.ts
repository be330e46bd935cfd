/** A line drawn by hand around what is to be selected. Ctrl or Cmd is held as it begins. */

import { iconAddresses } from '../../app/icons/iconAddresses';
import { RenderManager } from '../../app/tiles/RenderManager';
import type { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { drawInTwips } from '../../canvas/drawInTwips';
import { app } from '../../core/app';
import type { Point } from '../../geometry/Point';
import { VYXModifier } from '../../protocol/modifiers';
import { Interaction } from '../Interaction';
import { objectIdAt } from '../objects/hits';
import { RenderGeometrySection } from '../objects/RenderGeometrySection';
import { SelectionSection } from '../section/SelectionSection';
import { selection } from '../selection';
import { DragSelection } from './DragSelection';

/** Whether the place is empty, and objects can be marked around it. */
export function mayMarkFrom({ x, y }: { x: number; y: number }): boolean {
	return (
		RenderGeometrySection.answersPointer() &&
		RenderManager.drawsSlidesFromVectors() &&
		!selection.textIsBeingEdited() &&
		!Interaction.modeOn() &&
		objectIdAt(x, y) === undefined &&
		Interaction.context().lassoSelects(undefined, false) !== undefined
	);
}

export class LassoSelect extends DragSelection {
	/** CSS pixels from one place to the next, at least. */
	static readonly step = 2;
	static readonly pointerImage = 'images/cursors/lasso.svg';

	/** The press first. */
	readonly places: Point[];

	constructor(press: Point, extending: boolean) {
		super(extending);
		this.places = [press];
	}

	static drawnWith(modifier: number): boolean {
		const others = modifier & ~VYXModifier.SHIFT;
		return others !== 0 && (others & ~(VYXModifier.CTRL | VYXModifier.CTRLMAC)) === 0;
	}

	static begins(press: Point, modifier: number): LassoSelect | undefined {
		if (!LassoSelect.drawnWith(modifier) || !mayMarkFrom(press)) return undefined;
		return new LassoSelect(press, Boolean(modifier & VYXModifier.SHIFT));
	}

	static pointer(): string {
		return `url(${iconAddresses.getURL(LassoSelect.pointerImage)}) 3 21, crosshair`;
	}

	dragTo(at: Point): void {
		const step = LassoSelect.step * app.dpiScale * app.pixelsToTwips;
		if (this.places.at(-1)!.distanceTo(at) >= step) this.places.push(at);
	}

	selects(): number[] | undefined {
		return Interaction.context().lassoSelects(this.places, this.extending);
	}

	/** As its places, which lie closer together than any curve through them would show. */
	draw(section: CanvasSectionObject): void {
		const { hoverColor, hoverDashes } = RenderGeometrySection;
		const outline = { closed: true, points: this.places };
		drawInTwips(section, (context) =>
			SelectionSection.strokeOutline(context, [outline], hoverColor(), hoverDashes),
		);
	}
}

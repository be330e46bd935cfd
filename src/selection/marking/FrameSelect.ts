/** A frame from the place that was pressed to the mouse. */

import type { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { drawInTwips } from '../../canvas/drawInTwips';
import type { Point } from '../../geometry/Point';
import { outlineOf } from '../../geometry/paths/PathGeometry';
import { Range2D } from '../../geometry/Range2D';
import { VYXModifier } from '../../protocol/modifiers';
import { Interaction } from '../Interaction';
import { RenderGeometrySection } from '../objects/RenderGeometrySection';
import { SelectionSection } from '../section/SelectionSection';
import { DragSelection } from './DragSelection';
import { mayMarkFrom } from './LassoSelect';

/**
 * `moveTo` of the base class feeds `dragTo`, and `end` asks `selects` once the last place is in.
 * Only two corners are kept, so the frame is worked out anew each time.
 */
export class FrameSelect extends DragSelection {
	private to: Point;

	constructor(
		private readonly press: Point,
		extending: boolean,
	) {
		super(extending);
		// Until the first move both corners coincide, so the frame has no size.
		this.to = press;
	}

	static begins(press: Point, modifier: number): FrameSelect | undefined {
		const isExtending = modifier === VYXModifier.SHIFT;
		// Shift alone or no modifier begins a frame. With any other the caller goes on to try the
		// lasso.
		if ((modifier && !isExtending) || !mayMarkFrom(press)) return undefined;
		return new FrameSelect(press, isExtending);
	}

	dragTo(at: Point): void {
		this.to = at;
	}

	selects(): number[] | undefined {
		const { minX: x, minY: y, width, height } = this.frame();
		return Interaction.context().frameSelects({ x, y, width, height }, this.extending);
	}

	draw(section: CanvasSectionObject): void {
		const { hoverColor, hoverDashes } = RenderGeometrySection;
		drawInTwips(section, (context) =>
			SelectionSection.strokeOutline(context, [outlineOf(this.frame())], hoverColor(), hoverDashes),
		);
	}

	private frame(): Range2D {
		// The corners may come in any order: a press at (500, 400) dragged to (200, 100) gives
		// minX 200, minY 100 and 300 each way.
		return Range2D.fromPoints([this.press, this.to]);
	}
}

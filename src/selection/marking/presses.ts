/** Drags from an empty place of the page select all objects in a frame or in a lasso. */

import type { PressTaker } from '../../canvas/sections/pointer/presses';
import { app } from '../../core/app';
import { Point } from '../../geometry/Point';
import { RenderGeometrySection } from '../objects/RenderGeometrySection';
import { FrameSelect } from './FrameSelect';
import { LassoSelect } from './LassoSelect';

export const markingPresses: PressTaker = {
	select({ place, modifier }) {
		const press = new Point(place.x, place.y);
		return FrameSelect.begins(press, modifier) ?? LassoSelect.begins(press, modifier);
	},

	pointer({ place, modifier }) {
		const { dragSelect } = RenderGeometrySection;
		if (dragSelect) return dragSelect instanceof LassoSelect ? LassoSelect.pointer() : undefined;
		const isFree = !app.sectionContainer.isDraggingSomething();
		return isFree && LassoSelect.drawnWith(modifier) && LassoSelect.mayBeginAt(place)
			? LassoSelect.pointer()
			: undefined;
	},
};

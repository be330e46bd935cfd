/** Drags from an empty place of the page select all objects in a frame or in a lasso. */

import type { PressTaker } from '../../canvas/sections/pointer/presses';
import { app } from '../../core/app';
import { Point } from '../../geometry/Point';
import { RenderGeometrySection } from '../objects/RenderGeometrySection';
import { isOnTheSelection } from '../presses';
import { FrameSelect } from './FrameSelect';
import { LassoSelect, mayMarkFrom } from './LassoSelect';

export const markingPresses: PressTaker = {
	select({ place, modifier }) {
		const press = new Point(place.x, place.y);
		return FrameSelect.begins(press, modifier) ?? LassoSelect.begins(press, modifier);
	},

	pointer({ place, modifier }) {
		const { dragSelect } = RenderGeometrySection;
		if (dragSelect) return dragSelect instanceof LassoSelect ? LassoSelect.pointer() : undefined;
		if (!LassoSelect.drawnWith(modifier) || app.sectionContainer.isDraggingSomething()) return undefined;
		// In the empty parts of the selection, the mouse carries that.
		const isFree = mayMarkFrom(place) && !isOnTheSelection(place, undefined);
		return isFree ? LassoSelect.pointer() : undefined;
	},
};

/*
 * Makes the handlers that show and hide one canvas section, known by its name, and asks for a
 * redraw after each.
 */
import type { CanvasSectionObject } from '../../../canvas/CanvasSectionObject';
import { app } from '../../../core/app';

/** For a tool that draws on the canvas. */
export function sectionTool(name: string, make: () => CanvasSectionObject) {
	return {
		onAdd() {
			// The check keeps a repeated call from adding the section twice.
			if (!app.sectionContainer.getSectionWithName(name)) app.sectionContainer.addSection(make());
			app.sectionContainer.requestReDraw();
		},
		onRemove() {
			app.sectionContainer.removeSection(name);
			app.sectionContainer.requestReDraw();
		},
	};
}

import { app } from '../core/app';
import type { CanvasSectionObject } from './CanvasSectionObject';

/**
 * Draws over the document, in each pane that shows some of it. For `draw`, the context's unit is a twip of the page, and
 * its origin the page's corner. Called while the section is painted.
 */
export function drawInTwips(
	section: CanvasSectionObject,
	draw: (context: CanvasRenderingContext2D) => void,
): void {
	const { context, myTopLeft } = section;
	for (const { area, origin } of app.activeDocument.activeLayout.getPanes()) {
		context.save();
		section.mirrorOnRTLSheet();
		context.translate(origin[0] - myTopLeft[0], origin[1] - myTopLeft[1]);
		context.beginPath();
		context.rect(...area.toRectangle());
		context.clip();
		context.scale(app.twipsToPixels, app.twipsToPixels);
		draw(context);
		context.restore();
	}
}

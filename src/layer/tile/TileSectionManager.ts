/**
 * The painter: tells the sections that draw the document how far a running zoom has come. It draws nothing
 * itself. The map hands it out as `getTileSectionMgr()`.
 */

import { app } from '../../core/app';
import { Class } from '../../core/Class';

export class TileSectionManager extends Class {
	/** While a frame of an animated zoom is painted: its scale, relative to the level that is set. */
	zoomFrameScale(): number | undefined {
		const zoom = app.activeDocument.activeLayout._runningZoom;
		return zoom?.view && zoom.scale;
	}

	update(): void {
		app.sectionContainer.requestReDraw();
	}
}

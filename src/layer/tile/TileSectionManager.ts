/**
 * The painter: tells the sections that draw the document which part of it the canvas shows. It draws nothing
 * itself. The map hands it out as `getTileSectionMgr()`.
 */

import { app } from '../../core/app';
import { Class } from '../../core/Class';
import type { Bounds } from '../../geometry/Bounds';

export interface PaintContext {
	/** What the canvas shows, in core pixels of the document. */
	viewBounds: Bounds;
}

export class TileSectionManager extends Class {
	_paintContext(): PaintContext {
		return { viewBounds: app.activeDocument.activeLayout.viewedBounds };
	}

	/** While a frame of an animated zoom is painted: its scale, relative to the level that is set. */
	zoomFrameScale(): number | undefined {
		const zoom = app.activeDocument.activeLayout._runningZoom;
		return zoom?.view && zoom.scale;
	}

	update(): void {
		app.sectionContainer.requestReDraw();
	}
}

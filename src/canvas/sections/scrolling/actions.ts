/*
 * Maps command names to scrolling by one frame height and to zooming. Zoom steps count from the
 * level the view is heading for, so quick repeats add up instead of starting from the scale in
 * sight.
 */
import type { ActionRow } from '../../../app/actionTable';
import { app } from '../../../core/app';

export const scrollingActions: ActionRow[] = [
	['scrollpageup', () => app.map.fire('scrollby', { x: 0, y: -pageHeight() })],
	['scrollpagedown', () => app.map.fire('scrollby', { x: 0, y: pageHeight() })],

	['zoomin', () => zoomTo(app.zoomControl.level + 1)],
	['zoomout', () => zoomTo(app.zoomControl.level - 1)],
	['zoomreset', () => zoomTo(app.map.options.zoom)],
	['fitwidthzoom', () => app.activeDocument.activeLayout.adjustViewZoomLevel()],
];

const pageHeight = () => app.activeDocument.activeLayout.frameSize.pY;
const zoomTo = (level: number) => app.zoomControl.zoomTo(level, null, true);

/** Controls that the server paints. The window answers what people do in them (`DrawingAnswers.ts`). */

import type { DrawingAreaJSON, DrawnBorder } from '../../../src/protocol/dialogs/drawingAreas';
import { drawFrame, drawLight } from '../DrawingAnswers';
import { lightSample } from '../LightAnswers';

/**
 * Builds drawing areas whose pictures are drawn by the functions that are imported from the
 * answering side. A small helper fills in what they share, and what is passed last overrides it.
 */
const area = (id: string, label: string, more: Partial<DrawingAreaJSON>): DrawingAreaJSON => ({
	type: 'drawingarea',
	id,
	aria: { label },
	...more,
});

/**
 * The same array is described to the page and drawn into the picture, so the two agree.
 */
const borders: DrawnBorder[] = [
	{ type: 'left', name: 'Left', show: true, selected: true },
	{ type: 'right', name: 'Right', show: true },
	{ type: 'top', name: 'Top', dontcare: true },
	{ type: 'bottom', name: 'Bottom' },
];

/**
 * Drawn once, when the module loads, and used by both the enabled and the disabled area.
 */
const light = { image: drawLight({ x: 0.5, y: 0.5 }), imagewidth: 240, imageheight: 120 };

export const drawingSamples = [
	area('light', 'Light', light),
	area('frame', 'Borders', { borders, image: drawFrame(borders), imagewidth: 120, imageheight: 120 }),
	lightSample,
	area('light-off', 'Light that is disabled', { ...light, enabled: false }),
];

/**
 * How the document lies on the canvas. Most layouts show one area of it in one pane; others show several, each
 * at a place of its own: pages in a grid, slides in a stack, two versions side by side.
 */

import { app } from '../../core/app';
import type { Bounds } from '../../geometry/Bounds';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import type { ViewLayoutBase } from './ViewLayoutBase';

export interface Pane {
	/** What is shown, in core pixels of the part. */
	area: Bounds;
	/** Where the part's corner lies on the canvas, in core pixels; mostly out of sight. */
	origin: Pair;
	part: string;
	mode: number;
}

export const panes = {
	/** How much at the start of the frame can't show a place, in core pixels, as something there doesn't scroll. */
	coveredBefore(this: ViewLayoutBase, _point: SimplePoint): Pair {
		return [0, 0];
	},

	/** The panes in sight. What lies outside a pane's area isn't drawn through it. */
	getPanes(this: ViewLayoutBase): Pane[] {
		const corner = new SimplePoint(0, 0);
		return [
			{
				area: this.viewedBounds,
				origin: [this.documentToViewX(corner), this.documentToViewY(corner)],
				part: app.map._docLayer.getSelectedPart(),
				mode: app.activeDocument.activeModes[0] ?? 0,
			},
		];
	},
};

/** The selected drawing objects. There are none yet. */

import type { SimpleRectangle } from '../geometry/SimpleRectangle';

export class GraphicSelection {
	/** Draws what is selected, and has the handles of the path whose points are edited. */
	static readonly selectionSection?: { readonly pathGroup?: { canBeClosedOrOpened(): boolean } };

	/** The object that is open in its place is a spreadsheet. */
	static readonly inPlaceTavlo: boolean = false;

	/** Around all of them, in twips. */
	static readonly rectangle?: SimpleRectangle;

	static hasActiveSelection(): boolean {
		return false;
	}

	/** Lays out anew what is dark around an object that is open in its place. */
	static refreshDarkOverlay(): void {}
}

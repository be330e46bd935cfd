/** The selected drawing objects. There are none yet. */

import type { Point } from '../geometry/Point';
import type { SimpleRectangle } from '../geometry/SimpleRectangle';
import type { SelectionSection, ShapeHandlesSection } from './ObjectClasses';

export class GraphicSelection {
	/** Where the mouse was pressed last, in twips. */
	static pressedAt?: Point;
	/** What the server says of them besides their place. */
	static readonly extraInfo?: { isDraggable?: boolean };
	/** Around them, where the server draws them, and where the client does. */
	static readonly handlesSection?: ShapeHandlesSection;
	static readonly selectionSection?: SelectionSection;

	/** The object that is open in its place is a spreadsheet. */
	static readonly inPlaceTavlo: boolean = false;

	/** Around all of them, in twips. */
	static readonly rectangle?: SimpleRectangle;

	static hasActiveSelection(): boolean {
		return false;
	}

	static selectObjects(_ids: number[]): void {}
	/** Shows the selection at once. */
	static updateSelectionSection(): void {}

	/** Lays out anew what is dark around an object that is open in its place. */
	static refreshDarkOverlay(): void {}
}

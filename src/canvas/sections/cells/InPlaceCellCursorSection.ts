/** The cell cursor of a spreadsheet that is open in its place on a slide or a page. */

import { app } from '../../../core/app';
import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { CellCursorSection } from './CellCursorSection';

export class InPlaceCellCursorSection extends CellCursorSection {
	override shownRectangle(): SimpleRectangle | undefined {
		return app.definitions.graphicSelection.inPlaceTavlo ? this.rectangle?.clone() : undefined;
	}
}

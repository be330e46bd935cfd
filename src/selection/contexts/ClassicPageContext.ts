import { app } from '../../core/app';
import type { XY } from '../../geometry/XY';
import { scrollStep } from '../keys/EditSteps';
import { selection } from '../selection';
import { ClassicContext } from './ClassicContext';

/** What is selected lies on the page itself, or nothing is. */
export class ClassicPageContext extends ClassicContext {
	/** There is nothing further out. */
	override escape(): boolean {
		if (!selection.selectedObjectIDs.length) return false;
		selection.selectAndShow([]);
		return true;
	}

	/** With nothing selected the view scrolls; where all of the page is in sight, and for who only reads, the key turns it. */
	override arrowKey(towards: XY, event: KeyboardEvent): boolean {
		if (selection.selectedObjectIDs.length) return super.arrowKey(towards, event);
		if (!app.map.isEditMode()) return false;
		const { activeLayout } = app.activeDocument;
		const { width, height } = activeLayout.viewedRectangle;
		const step = scrollStep(event, width, height);
		const [pX, pY] = [towards.x * step.x, towards.y * step.y].map((way) => way * app.twipsToPixels);
		return activeLayout.scroll(Math.round(pX), Math.round(pY), true);
	}
}

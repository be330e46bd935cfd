/*
 * Outlines a selection of several objects: one box around them all, and one around each.
 */
import { outlineOf, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { boxOfAll } from '../objects/boxes';
import { theOnesThatDraw } from '../objects/nesting';
import { SelectionSection } from './SelectionSection';

/** Around several objects, which one upright frame holds. */
export class MultiSelectionSection extends SelectionSection {
	static readonly sectionName = 'selection of several objects';

	constructor(objectIds: readonly number[]) {
		super(MultiSelectionSection.sectionName, objectIds);
	}

	protected override outlines(): PathPolygon[] {
		// The list of all ids comes first, then a list for each id. Lists without a box give no
		// outline, so three objects have at most four.
		const boxes = [this.objectIds, ...this.objectIds.map((id) => [id])].map((ids) =>
			boxOfAll(theOnesThatDraw(ids)),
		);
		return boxes.flatMap((box) => (box ? [outlineOf(box)] : []));
	}
}

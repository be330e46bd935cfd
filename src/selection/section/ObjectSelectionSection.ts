/*
 * Gives the outlines for a selection of a single object, which the base class strokes as the
 * frame. They are worked out again at each draw, so they follow the object.
 */
import { mapped, outlineOf, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { Range2D } from '../../geometry/Range2D';
import { framingMapping } from '../handles/framing';
import { boxOfAll } from '../objects/boxes';
import { theOnesThatDraw } from '../objects/nesting';
import { SelectionSection } from './SelectionSection';

/** Around one object; the frame is turned with it. */
export class ObjectSelectionSection extends SelectionSection {
	static nameFor(objectId: number): string {
		return `selection of object ${objectId}`;
	}

	constructor(objectId: number) {
		super(ObjectSelectionSection.nameFor(objectId), [objectId]);
	}

	protected override outlines(): PathPolygon[] {
		// Read from the field, as setObjects may have replaced the id that the constructor got.
		const [objectId] = this.objectIds;
		const square = framingMapping(this.objectIds);
		if (square) return [mapped(outlineOf(new Range2D(0, 0, 1, 1)), square)];
		// Without a mapping the frame is an upright box, or nothing where no box is found.
		const box = boxOfAll(theOnesThatDraw([objectId]));
		return box ? [outlineOf(box)] : [];
	}
}

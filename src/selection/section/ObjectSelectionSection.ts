import { mapped, type PathPolygon } from '../../geometry/paths/PathGeometry';
import { Range2D } from '../../geometry/Range2D';
import { boxOfAll } from '../objects/boxes';
import { theOnesThatDraw } from '../objects/nesting';
import { transformOf } from '../objects/page';
import { outlineOf, SelectionSection } from './SelectionSection';

/** Around one object; the frame is turned with it. */
export class ObjectSelectionSection extends SelectionSection {
	static nameFor(objectId: number): string {
		return `selection of object ${objectId}`;
	}

	constructor(objectId: number) {
		super(ObjectSelectionSection.nameFor(objectId), [objectId]);
	}

	protected override outlines(): PathPolygon[] {
		const [objectId] = this.objectIds;
		const transform = transformOf(objectId);
		if (transform) return [mapped(outlineOf(new Range2D(0, 0, 1, 1)), transform)];
		const box = boxOfAll(theOnesThatDraw([objectId]));
		return box ? [outlineOf(box)] : [];
	}
}

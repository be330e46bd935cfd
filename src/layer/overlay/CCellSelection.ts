/**
 * The cells that one view has selected: a border in the view's colour, inside it a line in that of the paper,
 * which sets it off from what the cells hold, and a tint.
 */

import { app } from '../../core/app';
import { PathGroupType, type PathOptions } from './CPath';
import { CPathGroup } from './CPathGroup';
import { CSelectedArea } from './CSelectedArea';

export class CCellSelection extends CPathGroup<CSelectedArea> {
	/** `weight` is the border's width in whole core pixels. */
	constructor({ weight, ...options }: PathOptions & { weight: number }) {
		const line = (weight: number, more?: PathOptions) =>
			new CSelectedArea({
				...options,
				groupType: PathGroupType.CellSelection,
				weight,
				opacity: 1,
				lineJoin: 'miter',
				// The outermost pixel of the border covers the grid's line, which is the last one of a cell.
				shift: -0.5,
				...more,
			});
		super([
			line(weight + 0.5, { lineInside: true, color: paperColor(), fill: true }),
			line(weight - 0.5, { lineInside: true }),
			line(1),
		]);
	}

	override setStyle(options: PathOptions): void {
		super.setStyle(options);
		this.paths[0].setStyle({ color: paperColor() });
	}
}

const paperColor = () => app.sectionContainer.getDocumentBackgroundColor();

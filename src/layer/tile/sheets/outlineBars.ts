/** The bars of groups are there only while their axis has any, and as thick as its levels need. */

import type { CanvasSectionObject } from '../../../canvas/CanvasSectionObject';
import { CSections } from '../../../canvas/CSections';
import { ColumnGroup } from '../../../canvas/sections/outlines/ColumnGroup';
import { CornerGroup } from '../../../canvas/sections/outlines/CornerGroup';
import { GroupBase } from '../../../canvas/sections/outlines/GroupBase';
import { RowGroup } from '../../../canvas/sections/outlines/RowGroup';
import { app } from '../../../core/app';
import type { Pair } from '../../../geometry/SimplePoint';
import type { TavloTileLayer } from './TavloTileLayer';

export const outlineBars = {
	/** After each report of the sheet's geometry, and when the window has another pixel ratio. */
	_showOutlineBars(this: TavloTileLayer): void {
		const geometry = this.sheetGeometry!;
		const [width, height] = [geometry.getRowsGeometry(), geometry.getColumnsGeometry()].map((axis) =>
			axis.getGroupLevels() ? GroupBase.thicknessFor(axis.getGroupLevels()) : 0,
		);
		const changes = [
			keepBar(CSections.CornerGroup.name, () => new CornerGroup(), [width, height], width > 0 && height > 0),
			keepBar(CSections.RowGroup.name, () => new RowGroup(), [width, 0], width > 0),
			keepBar(CSections.ColumnGroup.name, () => new ColumnGroup(), [0, height], height > 0),
		];
		if (changes.includes(true)) app.events.fire('resize');
	},
};

/** True when the others have to make room. */
function keepBar(name: string, make: () => CanvasSectionObject, size: Pair, isWanted: boolean): boolean {
	const { sectionContainer } = app;
	const there = sectionContainer.getSectionWithName(name);
	if (!isWanted) {
		sectionContainer.removeSection(name);
		return there !== undefined;
	}
	const bar = there ?? make();
	// The bars grow along the canvas.
	const isSame = size.every((side, axis) => !side || side === bar.size[axis]);
	if (!isSame) bar.size = size;
	if (!there) sectionContainer.addSection(bar);
	return !there || !isSame;
}

/** The cells that the formula refers to which is being written, each marked in the colour that it has there. */

import { CellSelectionMarkers } from '../../../canvas/sections/cells/CellSelectionMarkers';
import { app } from '../../../core/app';
import { Bounds } from '../../../geometry/Bounds';
import { CPolyUtil } from '../../../geometry/outline';
import { Point } from '../../../geometry/Point';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { coreToTwips, twipsToCore } from '../../../geometry/units';
import type { ReferenceMark } from '../../../protocol/cells';
import type { RawRectangle } from '../../../protocol/rectangles';
import { CPolygon } from '../../overlay/CPolygon';
import { TextSelections } from '../../TextSelections';
import type { TavloTileLayer } from './TavloTileLayer';

export interface Reference {
	mark: CPolygon;
	/** The index of its sheet. */
	part: number;
	/** The first of its ranges. */
	rectangle: SimpleRectangle;
	/** Where it stands in the formula, while the formula is open: "start;end;startPara;endPara". */
	selection?: string;
	/** The caret of the formula is on it. */
	active: boolean;
	/** The user is choosing its cells. */
	picked: boolean;
	/** It names a column of a table, and has no corner that could be dragged. */
	structured: boolean;
}

export const references = {
	/** "referencemarks:" tells of all sheets. */
	_onReferencesMsg(this: TavloTileLayer, marks: ReferenceMark[]): void {
		const before = this._pickedCells();
		this._referenceMarks = marks;
		this._placeReferences();
		this._followPick(before);
		this._map.formulabar?.setReferenceMarks(marks);
	},

	/** Their cells may lie elsewhere now, or have another scale. */
	_placeReferences(this: TavloTileLayer): void {
		this._referencesAll = this._marksToReferences(this._referenceMarks);
		this._updateReferenceMarks();
		refreshHandles();
	},

	_marksToReferences(this: TavloTileLayer, marks: ReferenceMark[]): Reference[] {
		return marks.flatMap((mark) => {
			const numbers = mark.rectangle.match(/-?\d+/g)?.map(Number) ?? [];
			const ranges = Array.from({ length: Math.floor(numbers.length / 4) }, (_, at) =>
				this._placeOfCells(numbers.slice(at * 4, at * 4 + 4) as RawRectangle),
			);
			if (!ranges.length) return [];
			const corners = ranges.map(({ x1, y1, x2, y2 }) => new Bounds([x1, y1], [x2, y2]).getPointArray());
			const outline = CPolyUtil.rectanglesToPointSet(
				corners,
				({ x, y }) => new Point(twipsToCore(x), twipsToCore(y)),
			);
			const color = `#${mark.color}`;
			return {
				mark: new CPolygon(outline, {
					color,
					fillColor: color,
					fillOpacity: 0.25,
					weight: 2 * app.dpiScale,
					lineInside: true,
					// A faint line would be lost on the grid.
					opacity: 0.75,
				}),
				part: mark.part,
				rectangle: ranges[0],
				selection: mark.selection,
				active: mark.active === 'true',
				picked: mark.picked === 'true',
				structured: mark.structured === 'true',
			};
		});
	},

	/** Another sheet may be shown, or there are others. The same cells are marked once. */
	_updateReferenceMarks(this: TavloTileLayer): void {
		this._references.clear();
		for (const { part, mark } of this._referencesAll) {
			if (part === this._selectedPart && !this._references.hasMark(mark)) this._references.addMark(mark);
		}
	},

	/** The mark of the cell in focus is none of a formula: without it, the others stay. */
	_resetReferencesMarks(this: TavloTileLayer, type?: 'focuscell'): void {
		if (type === undefined) this._referenceMarks = [];
		this._placeReferences();
	},

	/** Those on the shown sheet that could be dragged to other cells. */
	getReferencesOnSheet(this: TavloTileLayer): Pick<Reference, 'rectangle' | 'selection' | 'active'>[] {
		return this._referencesAll
			.filter(
				({ part, selection, picked, structured }) =>
					part === this._selectedPart && (selection || picked) && !structured,
			)
			.map(({ rectangle, selection, active }) => ({ rectangle, selection, active }));
	},

	/** Those on the shown sheet that are being chosen for the formula. */
	_pickedCells(this: TavloTileLayer): SimpleRectangle | undefined {
		return this._referencesAll.find(({ picked, part }) => picked && part === this._selectedPart)?.rectangle;
	},

	/** The arrow keys can lead out of sight. A hand that drags says itself where the view goes. */
	_followPick(this: TavloTileLayer, before?: SimpleRectangle): void {
		const cells = this._pickedCells();
		if (!cells || before?.equals(cells.toArray()) || app.sectionContainer.isDraggingSomething()) return;
		const { x1, y1, x2, y2 } = cells;
		const [width, height] = [x2 - x1, y2 - y1];
		const { x1: left, y1: top, x2: right, y2: bottom } = app.tavlo.cellCursor.rectangle;
		const isStart = before && (x1 < before.x1 || y1 < before.y1);
		// As much of them as a single cell: all may be larger than the view.
		const [x, y] = [Math.min(width, right - left), Math.min(height, bottom - top)];
		if (isStart) this.scrollUntilWhole(new SimplePoint(x1, y1), new SimplePoint(x1 + x, y1 + y));
		else {
			const bar = coreToTwips(app.activeDocument.activeLayout.scrollProperties.usableThickness);
			this.scrollUntilWhole(new SimplePoint(x2 - x, y2 - y), new SimplePoint(x2 + bar, y2 + bar));
		}
	},

	isPickingFormulaReference(this: TavloTileLayer): boolean {
		return this._referencesAll.some(({ picked }) => picked);
	},
};

function refreshHandles(): void {
	CellSelectionMarkers.update();
	TextSelections.refreshHandles();
}

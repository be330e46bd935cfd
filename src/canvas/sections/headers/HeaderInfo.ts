/**
 * Which columns or rows a header shows, and where. Those that stay in place come first; the others begin beside them.
 * Made anew for each move of the view, so that it knows only what is in sight, however long the sheet is.
 */

import { app } from '../../../core/app';
import type { ElementData, SheetDimension } from '../../../geometry/sheet/SheetDimension';
import type { DocumentView } from '../../../map/DocumentView';
import type { CanvasSectionObject } from '../../CanvasSectionObject';

/** Lengths are core pixels. */
export interface HeaderEntry {
	index: number;
	/** Where it ends, from the header's start. On a sheet that runs from right to left, that is the right edge. */
	pos: number;
	/** As far as it is in sight. */
	size: number;
	/** In the document. */
	origsize: number;
	/** Some of its cells are selected. */
	isHighlighted: boolean;
	/** The cell cursor stands in it. */
	isCurrent: boolean;
}

export class HeaderInfo {
	private readonly dimension: SheetDimension;
	/** In their order, without those that are hidden. */
	private readonly elements = new Map<number, HeaderEntry>();
	/** How many stay in place. */
	private splitIndex = 0;
	/** Of the others. */
	private startIndex = 0;
	private endIndex = -1;
	/** What the last update was made for. */
	private view = { start: 0, split: 0, scale: 1 };

	constructor(
		private readonly map: DocumentView,
		private readonly isColumn: boolean,
	) {
		const geometry = map._docLayer.sheetGeometry!;
		this.dimension = isColumn ? geometry.getColumnsGeometry() : geometry.getRowsGeometry();
	}

	/** For a header of this size. */
	update({ size: [width, height] }: CanvasSectionObject): void {
		const { dimension, isColumn } = this;
		const { pX1, pY1 } = app.activeDocument.activeLayout.viewedRectangle;
		const splitPos = this.map._docLayer.getSplitPanesContext()?.getSplitPos() ?? { x: 0, y: 0 };
		const split = Math.round((isColumn ? splitPos.x : splitPos.y) * app.dpiScale);
		// A frame of a zoom shows the pixels of the level that is set, at another scale.
		const scale = this.map.getTileSectionMgr()?.zoomFrameScale() ?? 1;
		this.view = { start: isColumn ? pX1 : pY1, split, scale };

		const start = (this.view.start + split) / scale;
		const end = start + (isColumn ? width : height) / scale;
		this.splitIndex = split ? dimension.getIndexFromPos(Math.round(split / scale), 'corepixels') : 0;
		this.startIndex = dimension.getIndexFromPos(start, 'corepixels');
		this.endIndex = Math.min(
			dimension.getIndexFromPos(end - 1, 'corepixels'),
			dimension.getMaxVisibleIndex(),
		);
		this.elements.clear();
		const add = (index: number, data: ElementData) => this.elements.set(index, this.entryFor(index, data));
		dimension.forEachInRange(0, this.splitIndex - 1, add);
		dimension.forEachInRange(this.startIndex, this.endIndex, add);
	}

	forEachElement(callback: (entry: HeaderEntry) => void): void {
		for (const entry of this.elements.values()) callback(entry);
	}

	find(isWanted: (entry: HeaderEntry) => boolean): HeaderEntry | undefined {
		for (const entry of this.elements.values()) if (isWanted(entry)) return entry;
		return undefined;
	}

	/** Nothing for what is out of sight. What is hidden among the others has no size. */
	getElementData(index: number): HeaderEntry | undefined {
		const entry = this.elements.get(index);
		const isInSight = index < this.splitIndex || (index >= this.startIndex && index <= this.endIndex);
		if (entry || index < 0 || !isInSight) return entry;
		return this.entryFor(index, this.dimension.getElementData(index)!);
	}

	isZeroSize(index: number): boolean {
		return this.getElementData(index)?.origsize === 0;
	}

	/** The one that follows on the header. */
	getNextIndex(index: number): number {
		return this.splitIndex && index === this.splitIndex - 1 ? this.startIndex : index + 1;
	}

	private entryFor(index: number, { startpos, size }: ElementData): HeaderEntry {
		const { start, split, scale } = this.view;
		const isFixed = index < this.splitIndex;
		// As whole pixels also in the frames of a zoom, where the lines of the cells are.
		const place = (position: number) => Math.round(position * scale) - (isFixed ? 0 : start);
		const pos = place(startpos + size);
		const begin = Math.max(place(startpos), isFixed ? 0 : split);
		const { visible, address } = app.tavlo.cellCursor;
		return {
			index,
			pos,
			size: Math.max(0, pos - begin),
			origsize: size,
			isHighlighted: this.isSelected((startpos + size / 2) * scale * app.pixelsToTwips),
			isCurrent: visible && index === (this.isColumn ? address.x : address.y),
		};
	}

	/** Whether selected cells, or those that are merged at the cell cursor, lie at a place of the sheet, in twips. */
	private isSelected(place: number): boolean {
		const { map, isColumn } = this;
		if (isColumn ? map.wholeRowSelected : map.wholeColumnSelected) return true;
		const { _docLayer: layer } = map;
		if (!layer.isTavlo()) return false;
		const { visible, rectangle } = app.tavlo.cellCursor;
		const selected = visible ? [rectangle, ...layer._cellSelections] : layer._cellSelections;
		return selected.some(({ x1, x2, y1, y2 }) =>
			isColumn ? x1 <= place && place < x2 : y1 <= place && place < y2,
		);
	}
}

/** The pointer over a header: what lies under it, and the drag of a border, which gives a column or row another size. */

import { app } from '../../../core/app';
import type { MapEvents } from '../../../map/events';
import type { DragDistance } from '../../CanvasSectionObject';
import { forgetMoves } from '../tiles/movedTiles';
import type { Header } from './Header';
import type { HeaderEntry } from './HeaderInfo';

/** A border that is held. */
export interface BorderDrag {
	entry: HeaderEntry;
	/** Along the header, away from the entry's start. Nothing before the first move. */
	distance?: number;
}

/** The width of a column and the height of a row fit into sixteen bits, in hundredths of a millimetre. */
const LARGEST_SIZE = 0xffff;
const HUNDREDTHS_OF_MM_PER_TWIP = 127 / 72;

export const pointer = {
	/** What lies at a place along the header, and whether a drag resizes it there. */
	_hitAt(this: Header, place: number): { entry: HeaderEntry; isOnBorder: boolean } | undefined {
		const entry = this._headerInfo.find((entry) => {
			const start = this._startOf(entry);
			return start <= place && place < start + entry.size;
		});
		if (!entry) return undefined;
		const start = this._startOf(entry);
		const isInBand = this.isMouseOverResizeArea(start, start + entry.size, place, entry.isCurrent);
		return { entry, isOnBorder: isInBand && this._map.isEditMode() };
	},

	/** The pointer has come to a place along the header, or has gone elsewhere. */
	_hover(this: Header, place?: number): void {
		const before = this._mouseOverIndex;
		this._pointerPlace = place;
		this._findHovered();
		if (this._mouseOverIndex === before) return;
		this._paintEntry(before);
		this._paintEntry(this._mouseOverIndex);
	},

	/** Also when the sheet has moved under a pointer that rests. */
	_findHovered(this: Header): void {
		const hit = this._pointerPlace === undefined ? undefined : this._hitAt(this._pointerPlace);
		this._mouseOverIndex = hit?.entry.index;
		if (!hit) return;
		const style = this.containerObject?.getCanvasStyle();
		if (style) style.cursor = hit.isOnBorder ? this._resizeCursor : this._cursor;
	},

	/** At once, and nothing else of the canvas. */
	_paintEntry(this: Header, index?: number): void {
		const entry = index === undefined ? undefined : this._headerInfo.getElementData(index);
		if (!entry?.size || !this.containerObject?.drawingAllowed()) return;
		this.containerObject.setPenPosition(this);
		this._takeFont();
		this.drawHeaderEntry(entry);
	},

	// A border

	_dragBorder(this: Header, drag: BorderDrag, [dx, dy]: DragDistance): void {
		const away = this._isMirrored() ? -dx : dx;
		drag.distance = Math.round(Math.max(-drag.entry.origsize, this._isColumn ? away : dy));
		this.containerObject?.requestReDraw();
	},

	/** Behind a border lies what is hidden there: who draws the border away from it brings it back. */
	_resizeAtBorder(this: Header, { entry, distance }: BorderDrag): void {
		if (!distance) return;
		const next = this._headerInfo.getNextIndex(entry.index);
		const opensNext = distance > 0 && this._headerInfo.isZeroSize(next);
		const size = opensNext ? distance : entry.origsize + distance;
		// Rounded up: so many twips are at least as many pixels again.
		const twips = Math.ceil(size * app.pixelsToTwips);
		const length = Math.min(LARGEST_SIZE, Math.round(twips * HUNDREDTHS_OF_MM_PER_TWIP));
		this.resizeIndex(opensNext ? next : entry.index, length);
		const { _docLayer: layer } = this._map;
		if (!opensNext && layer.isTavlo())
			layer._resizeHere(this._isColumn ? 'columns' : 'rows', entry.index, twips);
	},

	/** The new size shows already. Where the server refuses it, the cells go back. */
	_onCommandResult(this: Header, { commandName, success }: MapEvents['commandresult']): void {
		if (commandName !== this._resizeCommand || success !== false) return;
		this._map.once('sheetgeometrychanged', forgetMoves);
		const { _docLayer: layer } = this._map;
		if (layer.isTavlo()) layer.requestSheetGeometryData();
	},
};

/**
 * Brings each sheet back at the place that was last looked at, and not at its cell cursor. The server reports that
 * cursor while the sheet changes: until it has confirmed the change, no report takes the view away.
 */

import { app } from '../../../core/app';
import type { Point } from '../../../geometry/Point';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { TavloTileLayer } from './TavloTileLayer';

export class SheetSwitchViewRestore {
	/** Where the view began on each sheet that was left, by its index: in print twips, which no zoom changes. */
	readonly centerOfSheet: (Point | undefined)[] = [];
	/** The sheet that is being brought back, or -1. */
	restorePart = -1;
	/** The server has confirmed that sheet. */
	setPartRecvd = false;

	constructor(private readonly docLayer: TavloTileLayer) {}

	/** Keeps where people are on the sheet that shows, before that with the index `target` takes its place. */
	save(target: number): void {
		const { _selectedPart: left, sheetGeometry } = this.docLayer;
		const { x1: x, y1: y } = app.activeDocument.activeLayout.viewedRectangle;
		// One that is gone has no index.
		if (left >= 0) this.centerOfSheet[left] = sheetGeometry?.getPrintTwipsPointFromTile({ x, y });
		this.restorePart = this.centerOfSheet[target] ? target : -1;
		this.setPartRecvd = false;
	}

	reset(): void {
		this.restorePart = -1;
	}

	gotSetPart(part: number): void {
		this.setPartRecvd = part === this.restorePart;
	}

	/** The sheet is shown now, and its cells have their places. One that nobody has looked at begins at its start. */
	restoreOnSwitch(): void {
		const corner = this.centerOfSheet[this.restorePart];
		if (corner) this.scrollToSavedPosition(corner);
		else app.activeDocument.activeLayout.scrollTo(0, 0);
	}

	/** A sheet may end before that place: people may write further on than there is anything. */
	scrollToSavedPosition(corner: Point): void {
		const { activeLayout } = app.activeDocument;
		const { x, y } = this.docLayer.sheetGeometry!.getTileTwipsPointFromPrint(corner);
		const { width, height } = activeLayout.viewedRectangle;
		this.docLayer.extendDocumentSizeToInclude(new SimplePoint(x + width, y + height));
		const { pX, pY } = new SimplePoint(x, y);
		activeLayout.scrollTo(pX, pY);
	}

	/**
	 * The server has reported the cell cursor on a sheet. Whether the view is to follow it: never to the cell at which
	 * it stood before.
	 */
	tryRestore(isSameCell: boolean, part: number): boolean {
		if (part !== this.restorePart) return !isSameCell;
		if (!this.setPartRecvd) {
			this.restoreOnSwitch();
			return false;
		}
		if (isSameCell) this.reset();
		return !isSameCell;
	}

	// --- The order of the sheets has changed

	updateOnSheetMoved(from: number, to: number): void {
		this.makeRoomFor(Math.max(from, to));
		this.centerOfSheet.splice(to, 0, ...this.centerOfSheet.splice(from, 1));
	}

	updateOnSheetInsertion(index: number): void {
		this.makeRoomFor(index);
		this.centerOfSheet.splice(index, 0, undefined);
	}

	updateOnSheetDeleted(index: number): void {
		this.centerOfSheet.splice(index, 1);
	}

	private makeRoomFor(index: number): void {
		this.centerOfSheet.length = Math.max(this.centerOfSheet.length, index + 1);
	}
}

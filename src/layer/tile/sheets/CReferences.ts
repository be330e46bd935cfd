/** The marks over the cells that the formula refers to which is being written. */

import type { CanvasOverlay } from '../../../canvas/sections/CanvasOverlay';
import type { CPolygon } from '../../overlay/CPolygon';

export class CReferences {
	private readonly _marks: CPolygon[] = [];

	constructor(private readonly _overlay: CanvasOverlay) {}

	addMark(mark: CPolygon): void {
		this._overlay.initPath(mark);
		this._marks.push(mark);
	}

	/** Whether these cells are marked. */
	hasMark(mark: CPolygon): boolean {
		return this._marks.some((drawn) => drawn.getBounds().equals(mark.getBounds()));
	}

	empty(): boolean {
		return this._marks.length === 0;
	}

	clear(): void {
		for (const mark of this._marks.splice(0)) this._overlay.removePath(mark);
	}
}

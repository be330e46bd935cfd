/** Shows where tiles begin, and measures them: whoever finds a seam sees at which pixel. */

import { CSections } from '../../CSections';
import { TileMarksSection } from './TileMarksSection';

/** Core pixels from line to line. */
const STEP = 16;

export class TilePixelGridSection extends TileMarksSection {
	constructor() {
		super(CSections.Debug.TilePixelGrid.name, CSections.Debug.TilePixelGrid);
	}

	protected drawMark(x: number, y: number, side: number): void {
		const { context } = this;
		for (let at = 0; at < side; at += STEP) {
			context.fillStyle = at ? 'rgb(255 0 0 / 20%)' : 'red';
			context.fillRect(x + at, y, 1, side);
			context.fillRect(x, y + at, side, 1);
		}
	}
}

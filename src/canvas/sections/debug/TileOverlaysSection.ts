/** Tells of each tile in view what has become of it. */

import type { Tile } from '../../../app/tiles/Tile';
import { app } from '../../../core/app';
import { CSections } from '../../CSections';
import { TileMarksSection } from './TileMarksSection';

/**
 * Draws over each tile an outline, a square in the colour of its state, two bars along the lower
 * edge and a block of counters. The walk over the tiles is the base class's. The colour comes from
 * colorOf(), which the preload map uses too, so both show a state alike.
 */
export class TileOverlaysSection extends TileMarksSection {
	static readonly sectionName = 'tile overlays';

	constructor() {
		super(TileOverlaysSection.sectionName, CSections.Debug.TilePixelGrid);
	}

	protected drawMark(x: number, y: number, side: number, tile: Tile | undefined): void {
		const { context } = this;
		const unit = app.dpiScale;
		context.strokeStyle = 'red';
		context.lineWidth = 1;
		// Half a pixel in, a line one pixel wide fills whole pixels.
		context.strokeRect(x + 0.5, y + 0.5, side, side);
		context.fillStyle = colorOf(tile);
		context.fillRect(x + 4, y + 4, 10 * unit, 10 * unit);
		if (!tile) return;

		// A bar each: the deltas since the last whole picture, and the answers that nothing has changed.
		const { deltaCount, updateCount } = tile;
		context.fillStyle = 'rgb(0 0 255 / 60%)';
		// Two CSS pixels for each delta, at most the tile's side: 5 deltas make a bar of 10.
		context.fillRect(x, y + side - 6 * unit, Math.min(deltaCount * 2 * unit, side), 3 * unit);
		context.fillStyle = 'rgb(255 128 0 / 60%)';
		context.fillRect(x, y + side - 3 * unit, Math.min(updateCount * 2 * unit, side), 3 * unit);

		const lines = [
			`wireId: ${tile.wireId ?? '-'}`,
			`invalid from: ${tile.invalidFrom ?? '-'}`,
			`invalidates: ${tile.invalidateCount}`,
			`view: ${tile.viewId ?? '-'}`,
			`loads: ${tile.loadCount} deltas: ${deltaCount} updates: ${updateCount}`,
			`misses: ${tile.missingContent} gc errors: ${tile.gcErrors}`,
			`bytes: ${tile.heldBytes}`,
		];
		const lineHeight = 12 * unit;
		context.font = `${10 * unit}px monospace`;
		context.textAlign = 'left';
		context.textBaseline = 'top';
		context.fillStyle = 'rgb(255 255 255 / 70%)';
		// Measured after the font is set, since the width depends on it.
		const width = Math.max(...lines.map((line) => context.measureText(line).width));
		context.fillRect(x + 4, y + 18 * unit, width + 4, lines.length * lineHeight);
		context.fillStyle = 'black';
		lines.forEach((line, at) => {
			context.fillText(line, x + 6, y + 18 * unit + at * lineHeight);
		});
	}
}

/** Whether it has a picture, and whether that is the last word. */
export function colorOf(tile: Tile | undefined): string {
	// The first test that holds decides, so the order matters. No tile at all is gray as well.
	if (!tile?.hasKeyframe()) return 'gray';
	if (tile.needsFetch()) return 'red';
	if (!tile.image) return 'blue';
	return tile.isReady() ? 'green' : 'yellow';
}

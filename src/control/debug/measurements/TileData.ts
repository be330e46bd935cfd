/** What has become of the tiles that have come, and how many are held. */

import { RenderManager } from '../../../app/tiles/RenderManager';
import { formatBytes } from './vectorDataText';

export class TileData {
	messages = 0;
	/** Whole pictures. */
	loads = 0;
	deltas = 0;
	/** Answers that nothing has changed. */
	updates = 0;
	invalidates = 0;

	/** Of a tile that was asked for. Without content nothing has changed in it. */
	add(content?: { isKeyframe: boolean }): void {
		this.messages++;
		if (!content) this.updates++;
		else if (content.isKeyframe) this.loads++;
		else this.deltas++;
	}

	describe(): string {
		const { messages, loads, deltas, updates, invalidates } = this;
		return [
			`Total tile messages: ${messages}`,
			`loads: ${loads} deltas: ${deltas} updates: ${updates}`,
			`invalidates: ${invalidates}`,
			`Tile update waste: ${percent(updates, updates + deltas)}%`,
			`New Tile ratio: ${percent(loads, loads + updates + deltas)}%`,
		].join('\n');
	}
}

function percent(part: number, whole: number): number {
	return whole ? Math.round((100 * part) / whole) : 0;
}

export function describeHeldTiles(): string {
	const tiles = [...RenderManager.heldTiles()];
	const bitmaps = tiles.filter(({ image }) => image);
	const compressed = tiles.reduce((sum, { heldBytes }) => sum + heldBytes, 0);
	const drawn = bitmaps.reduce((sum, { image }) => sum + 4 * image!.width * image!.height, 0);
	return `tiles: ${tiles.length}, ${formatBytes(compressed)}; bitmaps: ${bitmaps.length}, ${formatBytes(drawn)}`;
}

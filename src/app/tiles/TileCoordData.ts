/** Names one tile: its place in core pixels, the zoom level it is drawn at, its part and its view mode. */

import { Point } from '../../geometry/Point';
import { SimplePoint } from '../../geometry/SimplePoint';

export class TileCoordData {
	/** `x` and `y` are whole multiples of the tile size. */
	constructor(
		public x: number,
		public y: number,
		public z = 0,
		public part = '',
		public mode = 0,
	) {}

	/** The tile's scale against zoom level 10. */
	get scale(): number {
		return 1.2 ** (this.z - 10);
	}

	/** One text for each combination of the five fields; maps of tiles are keyed by it. */
	key(): string {
		return `${this.x}:${this.y}:${this.z}:${this.mode}:${this.part}`;
	}

	toString(): string {
		return this.key();
	}

	/** A new point, which the caller may change. */
	getPos(): Point {
		return new Point(this.x, this.y);
	}

	getPosSimplePoint(): SimplePoint {
		return SimplePoint.fromCorePixels([this.x, this.y], Number(this.part), this.mode);
	}
}

/** Overlay paths that make up one look. They come to the overlay and leave it together. */

import type { CPath, PathOptions } from './CPath';

export class CPathGroup<Path extends CPath = CPath> {
	/** From the bottom to the top. */
	constructor(readonly paths: readonly Path[]) {}

	setStyle(options: PathOptions): void {
		for (const path of this.paths) path.setStyle(options);
	}
}

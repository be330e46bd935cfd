/** Objects as a change will leave them, while it is on its way to the engine. */

import type { Matrix2D } from '../../geometry/Matrix2D';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Transform } from '../../protocol/vectors/primitives';
import type { Context } from '../canvases';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { changedBy } from './CaptionTail';

export const movedObjects = {
	renderObjectsMoved(
		this: VectorPrimitiveRenderer,
		context: Context,
		objects: ReadonlyMap<number, VectorEntry>,
		objectIds: readonly number[],
		matrix: Matrix2D,
	): void {
		const { _pageTransform: page, _textContext: text } = this;
		// The page itself doesn't move: shapes that show its background show it where they are now.
		this.notePage(context);
		try {
			for (const id of objectIds) {
				const object = objects.get(id);
				if (!object?.primitives) continue;
				const moved: Transform = {
					type: 'transform',
					matrix: matrix.toArray(),
					children: changedBy(object, matrix) ?? object.primitives,
				};
				this.renderPrimitive(context, moved);
			}
		} finally {
			this._pageTransform = page;
			this._textContext = text;
		}
	},
};

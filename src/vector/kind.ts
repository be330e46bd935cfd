/** What the renderer knows of a kind of primitives. */

import type { Primitive } from '../protocol/vectors/primitives';
import type { Context } from './canvases';
import type { VectorPrimitiveRenderer } from './VectorPrimitiveRenderer';

export interface Kind {
	/** Its children follow, unless they are its own to draw, or it answers that all is drawn. */
	readonly draw?: (
		renderer: VectorPrimitiveRenderer,
		context: Context,
		primitive: Primitive,
	) => boolean | void;
	readonly ownsChildren?: true;
	/** It draws the object itself rather than its text, so it stays away where only a paragraph is drawn. */
	readonly isObjectDrawing?: true;
	/** Shown only to who edits. */
	readonly isForEditing?: true;
	/** Only to be hit. */
	readonly isHidden?: true;
}

export type KindRow = readonly [type: string, kind: Kind];

/** A row whose `draw` takes the fields of its kind. What they hold is still as the engine sent it. */
export function kind<Form extends Primitive>(
	type: string,
	row: Omit<Kind, 'draw'> & {
		draw?(renderer: VectorPrimitiveRenderer, context: Context, primitive: Form): boolean | void;
	},
): KindRow {
	return [type, row as Kind];
}

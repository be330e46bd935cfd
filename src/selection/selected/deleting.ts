/** Selected objects that are deleted, here or by others, and what is selected then. */

import type { GraphicSelection } from '../GraphicSelection';

export const deleting = {
	/** True when the key is used up. */
	deleteTheObjectsHere(this: GraphicSelection): boolean {
		return false;
	},

	followDeletions(this: GraphicSelection): void {},

	/** The object in whose text this view writes is the selected one. */
	followTheTextEdit(this: GraphicSelection): void {},
};

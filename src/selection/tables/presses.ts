/** Presses in the cells of the selected table. */

import type { PressTaker } from '../../canvas/sections/pointer/presses';
import { VYXModifier } from '../../protocol/modifiers';
import { contextOfTable } from './cellDrag';

export const tablePresses: PressTaker = {
	click: ({ place: { x, y }, modifier }) =>
		modifier === VYXModifier.SHIFT && (contextOfTable()?.extendCellsTo(x, y) ?? false),
};

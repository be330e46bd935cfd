import type { GraphicSelection } from './GraphicSelection';

/**
 * What is selected, for those whom the selection itself builds on: the places where it can stand, and the queries about
 * the objects. It registers itself as it is made.
 */
export let selection: GraphicSelection;

export function registerSelection(made: GraphicSelection): void {
	selection = made;
}

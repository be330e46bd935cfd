import type { ClassicTableContext } from './contexts/ClassicTableContext';
import type { ClassicCreateContext } from './creating/ClassicCreateContext';
import type { ClassicShapeCreateContext } from './creating/ClassicShapeCreateContext';
import type { GraphicSelection } from './GraphicSelection';
import type { Interaction } from './Interaction';
import type { ChangeOutbox } from './keys/ChangeOutbox';

/** What lower rooms ask of the classes for drawing objects, once those are loaded. */
export interface ObjectClasses {
	selection: GraphicSelection;
	Interaction: typeof Interaction;
	ClassicTableContext: typeof ClassicTableContext;
	ClassicCreateContext: typeof ClassicCreateContext;
	ClassicShapeCreateContext: typeof ClassicShapeCreateContext;
	changeOutbox: ChangeOutbox;
	/** The document is drawn by another renderer from here on, or is another one: puts on the canvas what belongs there. */
	matchSections(): void;
}

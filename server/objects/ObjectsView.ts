/** What the objects of a page ask of a person's view, whether they lie on slides, on pages of drawings or on sheets. */

import type { MatrixValues } from '../../src/protocol/vectors/primitives';
import type { OpenDocument } from '../OpenDocument';
import type { View } from '../View';
import type { Counters } from './Counters';
import type { StoredObject } from './fields';
import type { ObjectPage } from './ObjectPage';
import type { ObjectText } from './ObjectText';
import type { DrawnPage } from './pages';
import type { ObjectSelection } from './Selection';
import type { CellRange } from './tables/places';

export interface ObjectsView extends View {
	readonly document: OpenDocument<ObjectsView> & { readonly counters: Counters };
	/** The page whose objects can be selected. */
	readonly objectPage: ObjectPage | undefined;
	/** The page with the selected objects, as it is drawn. */
	readonly page: Pick<DrawnPage, 'id' | 'version' | 'width' | 'height'>;
	readonly objectSelection: ObjectSelection;
	/** For the objects that it makes. */
	readonly reservedIds: Set<number>;
	/** Somebody writes: keys and commands are for the text. */
	readonly isWriting: boolean;
	/** In which it writes, where that belongs to an object. */
	readonly writtenText?: ObjectText;
	/** Of the selected table. */
	selectedCells?: CellRange;
	/** What Cut and Copy took, for the command Paste. */
	readonly copiedObjects: readonly StoredObject[];
	/** Nothing else counts as copied then. */
	keepCopies(objects: readonly StoredObject[]): void;
	/** What the pointer is to look like; clients that draw objects themselves know it. */
	hearsOfPointer: boolean;
	/** Where the mouse has taken hold of what is selected. */
	carriedFrom?: { x: number; y: number };
	/** Other objects are selected. */
	leaveText(): void;
	/** The page lies left of 0, and clients that draw it from tiles count from its right edge. */
	readonly isRightToLeft?: boolean;
	/** Where a new object of this size goes when nobody says. One that is too large for that is made smaller. */
	placeForNew(width: number, height: number): MatrixValues;
}

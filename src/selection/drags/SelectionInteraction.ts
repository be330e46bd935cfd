/**
 * One drag of the selected objects, or of one of their handles, from the press to its end. Each move counts from how things
 * stood at the press, so that a key that goes down or comes up meanwhile changes what is shown at once.
 */

import type { Matrix2D } from '../../geometry/Matrix2D';
import type { PathPolygon } from '../../geometry/paths/PathGeometry';
import type { XY } from '../../geometry/XY';
import type { SelectionHandle } from '../handles/SelectionHandle';
import type { SelectionSnap } from './SelectionSnap';

/** The modifier keys that are held. */
export type Held = Pick<MouseEvent, 'shiftKey' | 'ctrlKey' | 'altKey' | 'metaKey'>;

export interface SelectionInteraction {
	/** The pointer is there now, in twips of the page. */
	move(to: XY, held: Held): void;
	/** The last move, which is told to the server. */
	finish(to: XY, held: Held): void;
	/** What it does to the selected objects; nothing while that is nothing. */
	transformation(): Matrix2D | undefined;
	/** The frame goes over the picture, which stays where it is. */
	readonly cropsOnly?: boolean;
	/** Thin lines that show what will be, where the objects themselves can't. */
	outline?(): readonly PathPolygon[] | undefined;
	/** What it has lined up with. */
	readonly snap?: SelectionSnap;
	/** Over the page, below the handles. The context's unit is a twip. */
	paint?(context: CanvasRenderingContext2D): void;
	/** As they stand now; without it they go along with the objects. */
	handles?(known: readonly SelectionHandle[]): readonly SelectionHandle[];
}

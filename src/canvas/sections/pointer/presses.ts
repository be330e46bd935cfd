/**
 * Who answers a press in the document itself, as it knows what lies under the pointer. Every feature has its own in the
 * `presses.ts` of its folder, also one that is loaded later. What none of them takes is the server's.
 */

import { Takers } from '../../../app/Takers';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { DragDistance } from '../../CanvasSectionObject';

/** In twips of the document, with the keys that were held. */
export interface PressPlace {
	place: SimplePoint;
	modifier: number;
}

/** A drag that the client answers itself. The server hears what comes of it, and nothing of the mouse. */
export interface LocalDrag {
	/** The view scrolls near its edge, and the drag goes on to what comes under the pointer. */
	readonly scrolls: boolean;
	/** What goes on with the drag: itself, another one, or nothing when the server has to. */
	moveTo(place: SimplePoint): LocalDrag | undefined;
	/** Without a place it is called off. */
	end(place?: SimplePoint): void;
}

export interface PressTaker {
	/** True when the click has been answered. */
	click?(press: PressPlace): boolean;
	/** With Alt, each click goes to what lies behind, and none counts as a double click. */
	altClick?(press: PressPlace): boolean;
	/** Two or three clicks. */
	clicks?(press: PressPlace, count: number): boolean;
	/** A right press: opens a menu of its own. */
	menu?(press: PressPlace): boolean;
	/** Takes hold of what lies there; `modifier` is held now. */
	carry?(press: PressPlace, modifier: number): LocalDrag | undefined;
	/** What a finger takes along. Elsewhere it moves the document. */
	carryByFinger?(press: PressPlace): LocalDrag | undefined;
	/** Selects from there. */
	select?(press: PressPlace): LocalDrag | undefined;
	/** The server drags what was pressed, so far by now; nothing once that has ended. */
	followDrag?(distance?: DragDistance): undefined;
	/** What the mouse pointer looks like there, while nothing is pressed or dragged; says what a press would do. */
	pointer?(press: PressPlace): string | undefined;
}

const order = ['previews', 'tables', 'marking', 'objects', 'text', 'cells'] as const;

export const pressTakers = new Takers<(typeof order)[number], PressTaker>(order);

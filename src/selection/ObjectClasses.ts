/**
 * What the pointer over the document asks of the classes for drawing objects. They aren't there yet: until they are,
 * the server answers for every object.
 */

import type { Point } from '../geometry/Point';
import type { Pair } from '../geometry/SimplePoint';

export interface ObjectClasses {
	RenderGeometrySection: {
		/** The client draws from objects, and knows which one lies where. */
		answersPointer(): boolean;
		/** The object that a press at a place of the document takes, in twips. */
		objectIdAt(x: number, y: number): number | undefined;
		/** All objects there, from the front to the back. */
		objectIdsAt(x: number, y: number): number[];
		/** "pointer" over a link, "text" over other text, "move" over an object, else "default". */
		pointerAt(x: number, y: number): string;
		/** What is drawn around objects to select them. */
		dragSelect?: DragSelect;
	};
	Interaction: {
		/** Answers for the place where one stands: on the page, in a group, at a table. */
		context(): InteractionContext;
		/** An object is being drawn. */
		modeOn(): boolean;
	};
	ClassicTableContext: {
		/** What the server has told of the selected table. */
		data(): object | undefined;
		/** Where its cells lie. */
		layout(data: object): TableLayout;
		cellAt(table: TableLayout, x: number, y: number): Cell | null;
		/** The one in which text is written. */
		editedCell(table: TableLayout): Cell | null;
		/** Where the selection of cells began. */
		readonly anchor?: Cell;
		/** The user has pressed something: what the server says of cells until it has answered is old. */
		noteInputSent(): void;
		/** Whether this report of selected text names cells that aren't selected any more; [-1] stands for several. */
		outdatedCellReport(cells: readonly number[] | undefined): boolean;
	};
	FrameSelect: DragSelectClass;
	LassoSelect: DragSelectClass & {
		/** These keys draw one. */
		drawnWith(modifier: number): boolean;
		mayBeginAt(place: Point): boolean;
		/** The mouse pointer, which names this picture. */
		pointer(): string;
		readonly pointerImage: string;
	};
	ChangeOutbox: {
		/** Until the server has answered, the objects may stand elsewhere. */
		undoOnItsWay(): boolean;
	};
}

/** Each answers whether it takes the press; else that is the server's. */
export interface InteractionContext {
	press(objectId: number | undefined, modifier: number): boolean;
	altPress(objectIds: number[], backwards: boolean): boolean;
	doublePress(objectId: number | undefined): boolean;
	/** The object that a drag from there carries. */
	takesHoldFor(objectId: number, modifier: number): number | undefined;
	/** Only that of a selected table has it. */
	selectCellRange?(from: Cell, to: Cell): void;
}

export interface Cell {
	column: number;
	row: number;
}

export interface TableLayout {
	columns: number[];
	rows: number[];
}

/** A frame or a lasso that is drawn around objects. */
export interface DragSelect {
	dragTo(place: Point): void;
	/** The objects to select; nothing where the selection stays. */
	selects(): number[] | undefined;
}

interface DragSelectClass {
	new (press: Point): DragSelect;
	begins(press: Point, modifier: number): DragSelect | undefined;
}

/** The handles around an object that the server draws and moves. */
export interface ShapeHandlesSection {
	myTopLeft: Pair;
	sectionProperties: {
		/** The server's picture of the object, over the canvas. */
		svg?: HTMLElement;
		hasVideo?: boolean;
		lastDragDistance: Pair;
	};
	showSVG(): void;
	hideSVG(): void;
}

/** Draws the selected objects, and carries them. */
export interface SelectionSection {
	beginCarrying(press: Point): void;
	carryTo(place: Point): void;
	finishCarrying(place: Point): void;
	cancelCarrying(): void;
	/** They wait for an undo. */
	showTheHoldBack(): void;
	/** The handles of the path whose points are edited. */
	readonly pathGroup?: { canBeClosedOrOpened(): boolean };
}

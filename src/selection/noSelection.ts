import type { SimpleRectangle } from '../geometry/SimpleRectangle';

/** What everybody may ask of the selected drawing objects, whether there are any and whether they were loaded. */
export interface SelectedObjects {
	/** Around all of them, in twips; only where the server draws the page. */
	readonly rectangle?: SimpleRectangle;
	/** Draws what is selected, and has the handles of the path whose points are edited. */
	readonly selectionSection?: { readonly pathGroup?: { canBeClosedOrOpened(): boolean } };
	/** The object that is open in its place is a spreadsheet. */
	readonly inPlaceTavlo: boolean;
	hasActiveSelection(): boolean;
	/** One path is selected, and the ribbon offers its points. */
	isOnePath(): boolean;
	pathButtonsBuiltFor(onePath: boolean): void;
	/** The client says itself whether the command can be used: the server's word for it doesn't count. */
	givesTheState(commandName: string): boolean;
	/** Lays out anew what is dark around an object that is open in its place. */
	refreshDarkOverlay(): void;
}

/** Until there is a first object. */
export const noSelection: SelectedObjects = {
	inPlaceTavlo: false,
	hasActiveSelection: () => false,
	isOnePath: () => false,
	pathButtonsBuiltFor() {},
	givesTheState: () => false,
	refreshDarkOverlay() {},
};

/**
 * What draws a document, and what `RenderManager` asks of it: everybody else knows only that. Each has a section of
 * its own on the canvas, which paints what the renderer holds; where the document lies there, the layout's
 * `getPanes()` tells.
 */

import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { CursorReport } from '../../protocol/cursors';
import type { RawRectangle } from '../../protocol/rectangles';
import type { DocumentType } from '../../protocol/session';
import type { VectorGraphics, VectorPrimitives, VectorPrimitivesDelta } from '../../protocol/vectors/pages';

/** What a document is drawn from: tiles, or the drawing primitives of its slides, pages or sheets. */
export type RenderKind = 'tiles' | 'slides' | 'text' | 'sheet';

export interface Renderer {
	kind(): RenderKind;
	/** Called once, right after it is made. */
	initialize(): void;
	/** Puts on the canvas what paints its pages; tiles have their section from the start. */
	addSections?(): void;
	/** The document is closed, or drawn by another one: all that it holds goes, and its timers. */
	discardAllCache(): void;

	/** Asks for what the view lacks, at the zoom level given or the current one. */
	update(zoom?: number): void;
	/** Drops all that it holds, and asks anew. */
	redraw(): void;
	/** Has everything sent again; what is on the screen stays until then. */
	refreshTilesInBackground(): void;
	/** What was asked for went nowhere, as nothing was sent. */
	askAgain(): void;

	/**
	 * The rectangle, in twips, has changed in the part ("-1" for every part). `wireId` is the server's count of
	 * changes.
	 */
	overlapInvalidatedRectangleWithView(
		part: string,
		mode: number,
		wireId: number | undefined,
		rectangle: SimpleRectangle,
	): void;
	/** For each part that has left its place: where it is now, if it still is anywhere. */
	moveParts(places: ReadonlyMap<string, string | undefined>): void;

	/** The window has lost the focus: gives back what can be made again. What is in view stays, or comes back by itself. */
	reclaimGraphicsMemory(): void;

	// Pages that come as objects

	handleVectorPrimitivesResponse?(page: VectorPrimitives): void;
	handleVectorPrimitivesDelta?(changes: VectorPrimitivesDelta): void;
	/** A picture or a font that they use. */
	takeGraphics?(header: VectorGraphics, bytes?: Uint8Array): void;
	imageFor?(checksum: number): HTMLImageElement | undefined;

	// Typing that shows before the server has answered

	/** The caret in the text of a drawing object on a sheet, in twips of the tiles. */
	caretInObject?(area: RawRectangle, objectId: number): RawRectangle | undefined;
	/** What the engine is to hear in the place of a message: it may measure in other twips. */
	asEngineHears?(message: string): string;
	/** A message has left. */
	inputSent?(message: string | Blob): void;
	/** What was on its way got lost, and won't be sent again. */
	inputDropped?(): void;
	/** The server has handled all that was sent, and has told what that has changed. */
	allHandled?(): void;
	/** The server has told all that this input, and those before it, have changed. */
	inputAnswered?(inputSequence: number): void;
	/** Whether this view's caret is ahead of the report, and stays. */
	keepPredictedCaret?(report: CursorReport): boolean;
	/** Whether this view writes in a text that the server hasn't opened yet. */
	hasOpenedText?(): boolean;
	/** Whether the next letter at the caret would show at once. */
	canPredictAtCaret?(): boolean;
}

/** By the type of the document, once it is drawn from more than tiles. */
const kinds: Record<DocumentType, RenderKind> = {
	text: 'text',
	spreadsheet: 'sheet',
	presentation: 'slides',
	drawing: 'slides',
};

const makers = new Map<DocumentType, { make: () => Renderer; suits: () => boolean }>();

/**
 * Has documents of a type drawn by another renderer than the tiles'. It joins before the layer of the type is made. As
 * long as it doesn't suit the way in which the document is looked at, that comes as tiles.
 */
export function addRenderer(docType: DocumentType, make: () => Renderer, suits = () => true): void {
	makers.set(docType, { make, suits });
}

/** What a document of the type is to be drawn from now, if the page wants its documents drawn so. */
export function kindFor(docType: DocumentType): RenderKind {
	const isWanted = window.startsDrawnFromVectors(docType) && makers.get(docType)?.suits();
	return isWanted ? kinds[docType] : 'tiles';
}

/** None where that is tiles. */
export function makeRenderer(docType: DocumentType): Renderer | undefined {
	return kindFor(docType) === 'tiles' ? undefined : makers.get(docType)?.make();
}

/**
 * Whether this view has selected text, and the handles at its ends, which only fingers need. The selection itself
 * is drawn from the view's record in `app.activeDocument`.
 */

import { TextSelectionHandle } from '../canvas/sections/carets/TextSelectionHandle';
import { app } from '../core/app';
import type { SimpleRectangle } from '../geometry/SimpleRectangle';

export class TextSelections {
	private static _active = false;
	private static _start?: SimpleRectangle;
	private static _end?: SimpleRectangle;
	private static _handles: [start: TextSelectionHandle, end: TextSelectionHandle] | [] = [];

	/** Once for each document, when its canvas is there. */
	static initiate(): void {
		TextSelections.dispose();
		if (window.mode.isDesktop()) return;
		TextSelections._handles = [new TextSelectionHandle('start'), new TextSelectionHandle('end')];
		for (const handle of TextSelections._handles) app.sectionContainer.addSection(handle);
	}

	static dispose(): void {
		TextSelections._active = false;
		TextSelections._start = TextSelections._end = undefined;
		TextSelections._handles = [];
	}

	static activate(): void {
		TextSelections._active = true;
		TextSelections.refreshHandles();
	}

	static deactivate(): void {
		TextSelections._active = false;
		TextSelections.refreshHandles();
	}

	static isActive(): boolean {
		return TextSelections._active;
	}

	/** Somebody selects with the mouse now. */
	static isMouseSelecting(): boolean {
		return TextSelections._active && app.activeDocument.mouseControl?.startedDocumentDrag();
	}

	/** Where the first letters of the selection stand. */
	static setStartRectangle(rectangle: SimpleRectangle | undefined): void {
		TextSelections._start = rectangle;
		TextSelections.refreshHandles();
	}

	static setEndRectangle(rectangle: SimpleRectangle | undefined): void {
		TextSelections._end = rectangle;
		TextSelections.refreshHandles();
	}

	static getStartRectangle(): SimpleRectangle | undefined {
		return TextSelections._start;
	}

	static getEndRectangle(): SimpleRectangle | undefined {
		return TextSelections._end;
	}

	static refreshHandles(): void {
		const [startHandle, endHandle] = TextSelections._handles;
		startHandle?.moveTo(TextSelections._active ? TextSelections._start : undefined);
		endHandle?.moveTo(TextSelections._active ? TextSelections._end : undefined);
	}
}

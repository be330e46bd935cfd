/** Presses in a text that the client draws: they put the caret there, and select words, paragraphs or a stretch. */

import type { LocalDrag, PressPlace, PressTaker } from '../../canvas/sections/pointer/presses';
import { app } from '../../core/app';
import type { SimplePoint } from '../../geometry/SimplePoint';
import type { ObjectClasses } from '../ObjectClasses';
import { dragOverCells, isSameCell, selectedTable } from './tablePresses';

/** While one of these is on, the server does something where the mouse is let go. */
const appliedOnRelease = ['.vyx:FormatPaintbrush', '.vyx:CharBackgroundExt'];

/**
 * Who draws a text knows where its letters stand. Places are in twips; `text` is the text frame or the object that
 * holds the text. What can't be done here answers false, and is the server's.
 */
export interface DrawnText {
	/** The text frame there, where whole pages of text are drawn. */
	textFrameAt?(x: number, y: number): number | undefined;
	placeCaretAt(x: number, y: number, text?: number): boolean;
	selectWordAt(x: number, y: number, text?: number): boolean;
	selectParagraphAt(x: number, y: number, text?: number): boolean;
	startTextDrag(x: number, y: number, text?: number): boolean;
	dragTextTo(x: number, y: number): void;
	textDragLeavesItsText(x: number, y: number): boolean;
	endTextDrag(): void;
}

function isAppliedOnRelease(): boolean {
	const { stateChangeHandler } = app.map;
	return appliedOnRelease.some((command) => stateChangeHandler.getItemValue(command) === 'true');
}

export function textPresses(drawn: DrawnText, objects?: ObjectClasses): PressTaker {
	const geometry = objects?.RenderGeometrySection;
	const drawsTextPages = () => drawn.textFrameAt !== undefined && !isAppliedOnRelease();
	const isWritten = () => app.file.textCursor.visible && (geometry?.answersPointer() || drawsTextPages());
	const textAt = ({ x, y }: SimplePoint) =>
		drawsTextPages() ? drawn.textFrameAt?.(x, y) : geometry?.objectIdAt(x, y);

	const dragOverText = ({ place: start }: PressPlace): LocalDrag => ({
		scrolls: true,
		moveTo(place) {
			const table = selectedTable(objects);
			const [from, to] = [table?.cellAt(start), table?.cellAt(place)];
			if (objects && from && to && !isSameCell(from, to)) {
				this.end();
				return dragOverCells(from, objects).moveTo(place);
			}
			if (drawn.textDragLeavesItsText(place.x, place.y)) {
				this.end();
				return undefined;
			}
			drawn.dragTextTo(place.x, place.y);
			return this;
		},
		/** The selection stays, and the server hears of it. */
		end: () => drawn.endTextDrag(),
	});

	return {
		click: ({ place, modifier }) =>
			!modifier && isWritten() && drawn.placeCaretAt(place.x, place.y, textAt(place)),
		clicks({ place }, count) {
			if (!isWritten()) return false;
			const select = count === 2 ? 'selectWordAt' : 'selectParagraphAt';
			return drawn[select](place.x, place.y, textAt(place));
		},
		select(press) {
			const { place, modifier } = press;
			if (modifier || !isWritten()) return undefined;
			return drawn.startTextDrag(place.x, place.y, textAt(place)) ? dragOverText(press) : undefined;
		},
	};
}

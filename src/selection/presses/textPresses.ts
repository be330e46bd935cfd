/** Presses in a text that the client draws: they put the caret there, and select words, paragraphs or a stretch. */

import { RenderManager } from '../../app/tiles/RenderManager';
import type { LocalDrag, PressPlace, PressTaker } from '../../canvas/sections/pointer/presses';
import { app } from '../../core/app';
import type { SimplePoint } from '../../geometry/SimplePoint';
import type { ObjectClasses } from '../ObjectClasses';
import { dragOverCells, isSameCell, selectedTable } from './tablePresses';

/** While one of these is on, the server does something where the mouse is let go. */
const appliedOnRelease = ['.vyx:FormatPaintbrush', '.vyx:CharBackgroundExt'];

function drawsTextPages(): boolean {
	if (RenderManager.kind() !== 'text') return false;
	const { stateChangeHandler } = app.map;
	return !appliedOnRelease.some((command) => stateChangeHandler.getItemValue(command) === 'true');
}

export function textPresses(objects?: ObjectClasses): PressTaker {
	const geometry = objects?.RenderGeometrySection;
	const isWritten = () => app.file.textCursor.visible && (geometry?.answersPointer() || drawsTextPages());
	/** The text frame or the object that holds the text there. */
	const textAt = ({ x, y }: SimplePoint) =>
		drawsTextPages() ? RenderManager.textFrameAt(x, y) : geometry?.objectIdAt(x, y);

	const dragOverText = ({ place: start }: PressPlace): LocalDrag => ({
		scrolls: true,
		moveTo(place) {
			const table = selectedTable(objects);
			const [from, to] = [table?.cellAt(start), table?.cellAt(place)];
			if (objects && from && to && !isSameCell(from, to)) {
				this.end();
				return dragOverCells(from, objects).moveTo(place);
			}
			if (RenderManager.textDragLeavesItsText(place.x, place.y)) {
				this.end();
				return undefined;
			}
			RenderManager.dragTextTo(place.x, place.y);
			return this;
		},
		/** The selection stays, and the server hears of it. */
		end: () => RenderManager.endTextDrag(),
	});

	return {
		click: ({ place, modifier }) =>
			!modifier && isWritten() && RenderManager.placeCaretAt(place.x, place.y, textAt(place)),
		clicks({ place }, count) {
			if (!isWritten()) return false;
			const select = count === 2 ? 'selectWordAt' : 'selectParagraphAt';
			return RenderManager[select](place.x, place.y, textAt(place));
		},
		select(press) {
			const { place, modifier } = press;
			if (modifier || !isWritten()) return undefined;
			return RenderManager.startTextDrag(place.x, place.y, textAt(place)) ? dragOverText(press) : undefined;
		},
	};
}

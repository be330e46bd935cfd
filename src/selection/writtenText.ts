/** The text on a page of objects in which this view writes: presses in it move the caret ahead of the server. */

import type { CaretMoves } from '../app/vector/carets/CaretMoves';
import type { PressedTexts } from '../canvas/sections/vector/textPresses';
import { app } from '../core/app';
import { boxOfTheObject } from './objects/boxes';
import { hitObjectInDocument } from './objects/hits';
import { currentPart, entriesOf } from './objects/page';
import { cellDrag } from './tables/cellDrag';

export const writtenText = (caretMoves: CaretMoves): PressedTexts => ({
	caretMoves,

	textFrameAt({ x, y }) {
		const data = currentPart();
		const { visible, object } = app.file.textCursor;
		if (!data || !visible) return undefined;
		const ownView = app.map._docLayer._viewId;
		const text = entriesOf(data).find(({ kind, viewId }) => kind === 'texteditoverlay' && viewId === ownView);
		const box = text && boxOfTheObject(text);
		const isInside = box && x >= box.minX && x <= box.maxX && y >= box.minY && y <= box.maxY;
		return isInside ? object : undefined;
	},

	meansMoreAt({ x, y }) {
		const { hit } = hitObjectInDocument(x, y) ?? {};
		return Boolean(hit?.link || hit?.field);
	},

	dragBeyond: cellDrag,
});

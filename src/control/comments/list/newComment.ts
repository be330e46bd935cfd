/** A comment on what is selected: its card opens beside it, and the server hears of it when it is saved. */

import { app } from '../../../core/app';
import { type Quad, SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { columnName } from '../../../geometry/sheet/columnName';
import type { CommentSection } from '../CommentSection';
import { type CommentData, NEW, NO_PARENT } from '../records/CommentData';

export const newComment = {
	insertComment(this: CommentSection, threaded = false): void {
		this.closeSavedBox();
		if (!app.isCommentEditingAllowed() || this.cellCards.leadToCard()) return;
		const layer = this.map._docLayer;
		const record = { ...this._recordHere(), threaded };
		if (app.file.fileBasedView && !this.openCard) this.placement.start(record);
		else if (layer.isSlidra() || layer.isSketo()) layer.newAnnotation(record);
		else this.openNew(record);
	},

	/** Leads back to the card that somebody writes in, if there is one. */
	openNew(this: CommentSection, data: CommentData): void {
		if (!this.show) this.map.showComments(true);
		// People go on with the keyboard: the buttons for selected text leave the page free.
		this.map.contextToolbar?.setLastInputEventType({ input: 'key', type: 'input' });
		this.modify(this.openCard ?? this.add(data));
	},

	/** Keeps a new comment with its words or its cell, which move when others write above them. */
	followSelection(this: CommentSection): void {
		const card = this.openCard;
		if (!card?.isLocal || card.sent || card.isElsewhere || card.data.parent !== NO_PARENT) return;
		if (this.map.isText()) card.data.rectangles = placeHere();
		else if (card.data.cellRange && this.isOnShownSheet(card.data)) card.data.cellRange = cellHere();
	},

	/** Selects again what a comment is about, as the server puts a new one where the person is. */
	_goToPlaceOf(this: CommentSection, { rectangles, cellRange }: CommentData): void {
		const layer = this.map._docLayer;
		if (cellRange) {
			const ToPoint = { type: 'string', value: `${columnName(cellRange[0])}${cellRange[1] + 1}` };
			this.map.sendVyxCommand('.vyx:GoToCell', { ToPoint });
		} else if (this.map.isText()) {
			const [first, last] = [rectangles[0], rectangles[rectangles.length - 1]];
			// An end of the selection doesn't go past the other one.
			layer._clickInto(edgeOf(first, 0));
			layer._postSelectTextEvent('end', last[0] + last[2], middleOf(last));
		}
	},

	/** Puts the caret behind the words, or the next letter would take their place. */
	_leavePlaceOf(this: CommentSection, { rectangles }: CommentData): void {
		const last = rectangles[rectangles.length - 1];
		if (this.map.isText()) this.map._docLayer._clickInto(edgeOf(last, last[2]));
	},

	_recordHere(this: CommentSection): CommentData {
		const { map } = this;
		const layer = map._docLayer;
		return {
			id: NEW,
			parent: NO_PARENT,
			author: this.userName(),
			dateTime: new Date().toISOString(),
			text: '',
			html: '',
			resolved: false,
			threaded: false,
			trackchange: false,
			hasArea: false,
			part: layer.isTavlo() ? undefined : layer.getSelectedPart(),
			tab: layer.isTavlo() ? layer._selectedPart : undefined,
			cellRange: layer.isTavlo() ? cellHere() : undefined,
			rectangles: placeHere(),
		};
	},
};

/** Where a caret would stand so far into a line. */
function edgeOf([left, top, , height]: Quad, width: number): SimpleRectangle {
	return new SimpleRectangle(left + width, top, 0, height);
}

function cellHere(): Quad {
	const { x, y } = app.tavlo.cellCursor.address;
	return [x, y, x, y];
}

/** The lines of the selected text, the selected object, or where the caret stands. */
function placeHere(): Quad[] {
	const { graphicSelection } = app.definitions;
	const object = graphicSelection.hasActiveSelection() && graphicSelection.rectangle;
	if (object) return [object.toArray()];
	const { rectangles } = app.activeDocument.activeView;
	return rectangles.length
		? rectangles.map((line) => [...line] as Quad)
		: [app.file.textCursor.rectangle.toArray()];
}

function middleOf([, top, , height]: Quad): number {
	return top + height / 2;
}

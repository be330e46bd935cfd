/**
 * In a sheet one comment shows at a time, beside its cell: that of the cell on which the pointer rests, or one that
 * somebody has opened. It stays as long as anybody is at it.
 */

import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { twipsToCore } from '../../../geometry/units';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { anchorOf } from '../records/CommentData';

interface Cell {
	x: number;
	y: number;
}

/** Milliseconds: whoever only passes over a cell sees nothing of its comment. */
const REST = 150;
/** CSS pixels. */
const CARD_WIDTH = 260;
const GAP = 2;
const MARGIN = 8;

export const cellCards = {
	_followPointerOnCells(this: CommentSection): void {
		if (!this.map._docLayer.isTavlo()) return;
		const { signal } = this;
		const { canvas } = this.containerObject!;
		canvas.addEventListener(
			'mousemove',
			() => {
				// The browser follows up a touch with a move of the mouse.
				if (!this.containerObject!.isMouseInside()) return;
				const isOverCells = this.containerObject!.isHovered(app.activeDocument.mouseControl);
				this._pointAt(isOverCells ? this._cellUnderPointer() : undefined);
			},
			{ signal },
		);
		canvas.addEventListener('mouseleave', () => this._pointAt(undefined), { signal });
		canvas.addEventListener(
			'click',
			(event) => {
				// A finger doesn't rest anywhere first.
				if ((event as PointerEvent).pointerType === 'touch') this._showCommentOn(this._cellUnderPointer());
			},
			{ signal },
		);
		signal.addEventListener('abort', () => clearTimeout(this._restTimer));
	},

	_cellUnderPointer(this: CommentSection): Cell | undefined {
		const { currentPosition } = app.activeDocument.mouseControl;
		return this.map._docLayer.sheetGeometry?.getCellFromPos(currentPosition, 'tiletwips');
	},

	_pointAt(this: CommentSection, cell: Cell | undefined): void {
		const known = this._pointedCell;
		if (cell && known && cell.x === known.x && cell.y === known.y) return;
		this._pointedCell = cell;
		clearTimeout(this._restTimer);
		this._restTimer = window.setTimeout(() => this._showCommentOn(cell), REST);
	},

	/** Nothing changes while somebody writes, or selects cells. */
	_showCommentOn(this: CommentSection, cell: Cell | undefined): void {
		const [card] = cell ? this.commentsOn(cell) : [];
		if (card && card !== this.openCard) this.closeSavedBox();
		if (this.openCard || this.containerObject?.isDraggingSomething()) return;
		if (card) this.select(card);
		else this._leaveCellCard();
	},

	commentsOn(this: CommentSection, { x, y }: Cell): Comment[] {
		const cards = Array.from(this.placesInOrder().at(x, y), ({ card }) => card);
		return cards.filter((card) => this.isCardShown(card));
	},

	/** Who wants to comment on a cell that has a comment is led to that. */
	leadToCommentOfCell(this: CommentSection): boolean {
		if (this.openCard || !this.map._docLayer.isTavlo()) return false;
		const [card] = this.commentsOn(app.tavlo.cellCursor.address);
		if (card?.isAuthor()) this.modify(card);
		else if (card) this._leadTo(card);
		return card !== undefined;
	},

	_leaveCellCard(this: CommentSection): void {
		const isBusy = this._cellCards.some(
			(card) => card.draft || card.isMenuOpen() || card.container.matches(':hover, :has(:focus-visible)'),
		);
		if (!isBusy) this.unselect();
	},

	/** Sheets have come, gone or moved: each is now where its place says, or nowhere. */
	followSheets(this: CommentSection, places: readonly number[]): void {
		if (places.every((place, index) => place === index)) return;
		for (const [id, report] of this.reportsOfSheets) {
			this.reportsOfSheets.set(id, { ...report, tab: places[Number(report.tab)] });
		}
		for (const { data } of this.cardsById.values()) data.tab = places[data.tab ?? -1];
	},

	/** The cell cursor stands elsewhere, or its cell does. */
	_followCellCursor(this: CommentSection): void {
		this.update();
		const { address } = app.tavlo.cellCursor;
		const hasMoved = !this._cellCursor.equals(address.toArray());
		this._cellCursor = address.clone();
		const [column, row] = this.selectedComment?.data.cellRange ?? [];
		if (hasMoved && !address.equals([column ?? -1, row ?? -1])) this._leaveCellCard();
	},

	/** The pointer rests on other cells now. */
	_followScrolledCells(this: CommentSection): void {
		const corner = app.activeDocument.activeLayout.viewedRectangle.toArray().slice(0, 2).join();
		if (corner !== this._viewCorner) this._leaveCellCard();
		this._viewCorner = corner;
	},

	placeCellCards(this: CommentSection): void {
		const card = this.openCard ?? this.selectedComment;
		const shown =
			card && this.isOnShownSheet(card.data) && this.isCardShown(card) ? this._besideCell(card) : [];
		for (const other of this._cellCards) if (!shown.includes(other)) other.place(undefined);
		this._cellCards = shown;
		if (!card || !shown.length) return;
		const height = shown.reduce((sum, { height }) => sum + height + GAP, -GAP);
		let [x, y] = placeBeside(card, height);
		for (const each of shown) {
			each.place([x, y]);
			each.container.onmouseleave ??= () => this._pointAt(undefined);
			y += each.height + GAP;
		}
	},

	/** All that is said of its cell. */
	_besideCell(this: CommentSection, card: Comment): Comment[] {
		const [x, y] = card.data.cellRange ?? [-1, -1];
		const cards = this.commentsOn({ x, y });
		return cards.includes(card) ? cards : [card];
	},
};

/** Where there is room: behind the cell, else before it. In CSS pixels. */
function placeBeside(card: Comment, height: number): [x: number, y: number] {
	const { sectionContainer, dpiScale } = app;
	const [x, y, cellWidth] = anchorOf(card.data);
	const corner = new SimplePoint(x, y);
	const width = twipsToCore(cellWidth);
	const left = sectionContainer.mirrorOnRTLSheet(corner.vX, width) / dpiScale;
	const [viewLeft, viewTop] = sectionContainer.getDocumentAnchor().map((place) => place / dpiScale);
	const [viewWidth, viewHeight] = sectionContainer.getViewSize().map((length) => length / dpiScale);
	const [first, last] = [viewLeft, viewLeft + viewWidth - CARD_WIDTH - MARGIN];
	const sides = [left + width / dpiScale + GAP, left - CARD_WIDTH - GAP];
	if (app.map._docLayer.isTavloRTL()) sides.reverse();
	const side = sides.find((side) => side >= first && side <= last) ?? sides[0];
	const lowest = viewTop + viewHeight - height - MARGIN;
	return [Math.max(first, Math.min(side, last)), Math.max(viewTop, Math.min(corner.vY / dpiScale, lowest))];
}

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

export class CellCards {
	/** Those that show beside a cell. */
	shown: readonly Comment[] = [];
	private cursor = new SimplePoint(0, 0);
	private pointed?: Cell;
	private restTimer?: number;
	/** Where the view of the sheet begins. */
	private viewCorner = '';

	constructor(private readonly list: CommentSection) {}

	followPointer(): void {
		const { map, signal } = this.list;
		if (!map._docLayer.isTavlo()) return;
		const sections = this.list.containerObject!;
		const { canvas } = sections;
		canvas.addEventListener(
			'mousemove',
			() => {
				// The browser follows up a touch with a move of the mouse.
				if (!sections.isMouseInside()) return;
				const isOverCells = sections.isHovered(app.activeDocument.mouseControl);
				this.pointAt(isOverCells ? this.cellUnderPointer() : undefined);
			},
			{ signal },
		);
		canvas.addEventListener('mouseleave', () => this.pointAt(undefined), { signal });
		canvas.addEventListener(
			'click',
			(event) => {
				// A finger doesn't rest anywhere first.
				if ((event as PointerEvent).pointerType === 'touch') this.showCommentOn(this.cellUnderPointer());
			},
			{ signal },
		);
		signal.addEventListener('abort', () => clearTimeout(this.restTimer));
	}

	private cellUnderPointer(): Cell | undefined {
		const { currentPosition } = app.activeDocument.mouseControl;
		return this.list.map._docLayer.sheetGeometry?.getCellFromPos(currentPosition, 'tiletwips');
	}

	private pointAt(cell: Cell | undefined): void {
		const known = this.pointed;
		if (cell && known && cell.x === known.x && cell.y === known.y) return;
		this.pointed = cell;
		clearTimeout(this.restTimer);
		this.restTimer = window.setTimeout(() => this.showCommentOn(cell), REST);
	}

	/** Shows what is said of a cell, unless somebody writes or selects cells. */
	private showCommentOn(cell: Cell | undefined): void {
		const { list } = this;
		const [card] = cell ? this.cardsOn(cell) : [];
		if (card && card !== list.openCard) list.closeSavedBox();
		if (list.openCard || list.containerObject?.isDraggingSomething()) return;
		if (card) list.select(card);
		else this.leave();
	}

	cardsOn({ x, y }: Cell): Comment[] {
		const cards = Array.from(this.list.marks.places.at(x, y), ({ card }) => card);
		return cards.filter((card) => this.list.isCardShown(card));
	}

	/** Leads to the comment of the cell with the cursor. False when there is none to lead to. */
	leadToCard(): boolean {
		const { list } = this;
		if (list.openCard || !list.map._docLayer.isTavlo()) return false;
		const [card] = this.cardsOn(app.tavlo.cellCursor.address);
		if (card?.isAuthor()) list.modify(card);
		else if (card) list._leadTo(card);
		return card !== undefined;
	}

	/** Hides the card, unless somebody is at it. */
	private leave(): void {
		const isBusy = this.shown.some(
			(card) => card.draft || card.isMenuOpen() || card.container.matches(':hover, :has(:focus-visible)'),
		);
		if (!isBusy) this.list.unselect();
	}

	/** Places the card anew: the cell cursor stands elsewhere, or its cell does. */
	followCursor(): void {
		this.list.update();
		const { address } = app.tavlo.cellCursor;
		const hasMoved = !this.cursor.equals(address.toArray());
		this.cursor = address.clone();
		const [column, row] = this.list.selectedComment?.data.cellRange ?? [];
		if (hasMoved && !address.equals([column ?? -1, row ?? -1])) this.leave();
	}

	/** Leaves the card once the view has moved: the pointer rests on other cells now. */
	followScrolling(): void {
		const corner = app.activeDocument.activeLayout.viewedRectangle.toArray().slice(0, 2).join();
		if (corner !== this.viewCorner) this.leave();
		this.viewCorner = corner;
	}

	place(): void {
		const { list } = this;
		const card = list.openCard ?? list.selectedComment;
		const isShown = card && list.isOnShownSheet(card.data) && list.isCardShown(card);
		const shown = isShown ? this.besideCell(card) : [];
		for (const other of this.shown) if (!shown.includes(other)) other.place(undefined);
		this.shown = shown;
		if (!card || !shown.length) return;
		const height = shown.reduce((sum, { height }) => sum + height + GAP, -GAP);
		let [x, y] = placeBeside(card, height);
		for (const each of shown) {
			each.place([x, y]);
			each.container.onmouseleave ??= () => this.pointAt(undefined);
			y += each.height + GAP;
		}
	}

	/** All that is said of its cell. */
	private besideCell(card: Comment): Comment[] {
		const [x, y] = card.data.cellRange ?? [-1, -1];
		const cards = this.cardsOn({ x, y });
		return cards.includes(card) ? cards : [card];
	}
}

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

/** One thread is selected at a time: its cards stand out, and its words are marked. */

import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { anchorOf } from '../records/CommentData';

/** CSS pixels between a card and the edge of the view. */
const MARGIN = 20;

export const selection = {
	/** The view stays where it is: people may only be passing with the mouse, or typing. */
	select(this: CommentSection, card: Comment): void {
		const root = this.getRoot(card);
		const isOther = root !== this.selectedComment;
		if (isOther) this.unselect();
		this.expandedComment = card;
		this.selectedComment = root;
		if (isOther) for (const each of this.threadOf(root)) each.container.classList.add('annotation-active');
		this.update();
	},

	selectById(this: CommentSection, id: string): void {
		const card = this.getComment(id);
		if (card) this.select(this.getRoot(card));
	},

	/** What buttons are about: in a sheet, the cell with the cursor tells. */
	chosenComment(this: CommentSection): Comment | undefined {
		const chosen = this.expandedComment ?? this.selectedComment;
		if (chosen || !this.map._docLayer.isTavlo()) return chosen;
		return this.commentsOn(app.tavlo.cellCursor.address)[0];
	},

	unselect(this: CommentSection): void {
		const { selectedComment: root } = this;
		if (!root) return;
		this.selectedComment = undefined;
		this.expandedComment = undefined;
		this._showBigger(root, false);
		for (const each of this.threadOf(root)) each.container.classList.remove('annotation-active');
		this.update();
	},

	click(this: CommentSection, card: Comment): void {
		this.select(card);
		this.scrollCommentIntoView(card);
		this.map.fire('postMessage', { msgId: 'Clicked_Comment', args: { Id: card.data.id } });
	},

	isShownBig(this: CommentSection, card: Comment): boolean {
		return this.showSelectedBigger && this.getRoot(card) === this.selectedComment;
	},

	/** The full view has room for long comments. It ends with the selection. */
	toggleShowBigger(this: CommentSection, card: Comment): void {
		const isBig = this.isShownBig(card);
		this.select(card);
		this._showBigger(this.getRoot(card), !isBig);
		this.scrollCommentIntoView(card);
	},

	_showBigger(this: CommentSection, root: Comment, isBig: boolean): void {
		if (isBig === this.showSelectedBigger) return;
		this.showSelectedBigger = isBig;
		for (const each of this.threadOf(root)) {
			each.container.classList.toggle('annotation-pop-up', isBig);
			each.noteNewHeight();
		}
	},

	/** A click or Escape in the document ends the selection, unless the click was on the words that are meant. */
	_followDocument(this: CommentSection): void {
		const { signal } = this;
		const { canvas } = this.containerObject!;
		canvas.addEventListener('click', () => this._onClickOutside(), { signal });
		const onKey = ({ key }: KeyboardEvent) => key === 'Escape' && this.map.hasFocus() && this.unselect();
		// The document's own keys stop the event.
		document.addEventListener('keydown', onKey, { signal, capture: true });
	},

	_onClickOutside(this: CommentSection): void {
		const { selectedComment: root, openCard } = this;
		if (!root || this.map._docLayer.isTavlo()) return;
		if (openCard && this.getRoot(openCard) === root) return;
		const { x, y } = app.activeDocument.mouseControl.currentPosition;
		const isOnWords = root.data.rectangles.some(
			([left, top, width, height]) => x >= left && x <= left + width && y >= top && y <= top + height,
		);
		if (!isOnWords || !this.map.isText()) this.unselect();
	},

	/** With what it is about, if there is room for both. Only for who asks for it. */
	scrollCommentIntoView(this: CommentSection, card: Comment): void {
		if (this.map._docLayer.isTavlo()) return;
		const root = this.getRoot(card);
		const [x, y] = anchorOf(root.data);
		const [, viewTop] = app.sectionContainer.getDocumentAnchor();
		const anchorTop = (new SimplePoint(x, y).vY - viewTop) / app.dpiScale;
		const thread = this.threadOf(root).filter((each) => this.isCardShown(each));
		const before = thread.slice(0, thread.indexOf(card));
		const top = before.reduce((sum, { height }) => sum + height, anchorTop);
		const bottom = top + card.height;
		const hasRoom = bottom - anchorTop + 2 * MARGIN <= app.sectionContainer.getViewSize()[1] / app.dpiScale;
		this._scrollToSpan(hasRoom ? anchorTop : top, bottom);
	},

	/** A rectangle of the screen. */
	scrollDocumentToShow(this: CommentSection, { top, bottom }: DOMRect): void {
		const [, viewTop] = app.sectionContainer.getDocumentAnchor();
		const offset = this.containerObject!.getCanvasBoundingClientRect().top + viewTop / app.dpiScale;
		this._scrollToSpan(top - offset, bottom - offset);
	},

	/** CSS pixels from the top of the view. */
	_scrollToSpan(this: CommentSection, top: number, bottom: number): void {
		const height = app.sectionContainer.getViewSize()[1] / app.dpiScale;
		const down = Math.min(bottom - height, top - MARGIN) + MARGIN;
		const distance = top < 0 ? top - MARGIN : bottom > height ? down : 0;
		if (distance) app.activeDocument.activeLayout.scroll(0, Math.round(distance * app.dpiScale));
	},
};

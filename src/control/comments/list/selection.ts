/** One thread is selected at a time: its cards stand out, and its words are marked. */

import { app } from '../../../core/app';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { clearSearchHit } from '../card/searchHit';
import { anchorHeight, type Span, viewCorner } from '../layout/pages';

/** CSS pixels between a card and the edge of the view. */
const MARGIN = 20;

export const selection = {
	/** Selects the thread of a card. The view stays: people may only be passing with the mouse, or typing. */
	select(this: CommentSection, card: Comment): void {
		const root = this.threads.rootOf(card);
		const isOther = root !== this.selectedComment;
		if (isOther) this.unselect();
		this.expandedComment = card;
		this.selectedComment = root;
		if (isOther)
			for (const each of this.threads.threadOf(root)) each.container.classList.add('annotation-active');
		this.update();
	},

	/** The comment that buttons are about: in a sheet, the cell with the cursor tells. */
	chosenComment(this: CommentSection): Comment | undefined {
		const chosen = this.expandedComment ?? this.selectedComment;
		if (chosen || !this.map._docLayer.isTavlo()) return chosen;
		return this.cellCards.cardsOn(app.tavlo.cellCursor.address)[0];
	},

	unselect(this: CommentSection): void {
		const { selectedComment: root } = this;
		if (!root) return;
		this.selectedComment = undefined;
		this.expandedComment = undefined;
		this._showBigger(root, false);
		for (const each of this.threads.threadOf(root)) each.container.classList.remove('annotation-active');
		this.update();
	},

	click(this: CommentSection, card: Comment): void {
		this.select(card);
		this.scrollCommentIntoView(card);
		// Only some of it takes the focus by itself.
		if (document.activeElement === document.body) card.focusTabStop('body');
		this.map.fire('postMessage', { msgId: 'Clicked_Comment', args: { Id: card.data.id } });
	},

	isShownBig(this: CommentSection, card: Comment): boolean {
		return this.showSelectedBigger && this.threads.rootOf(card) === this.selectedComment;
	},

	/** Opens or closes the full view, which has room for long comments. It ends with the selection. */
	toggleShowBigger(this: CommentSection, card: Comment): void {
		const isBig = this.isShownBig(card);
		this.select(card);
		this._showBigger(this.threads.rootOf(card), !isBig);
		this.scrollCommentIntoView(card);
	},

	_showBigger(this: CommentSection, root: Comment, isBig: boolean): void {
		if (isBig === this.showSelectedBigger) return;
		this.showSelectedBigger = isBig;
		for (const each of this.threads.threadOf(root)) {
			each.container.classList.toggle('annotation-pop-up', isBig);
			each.noteNewHeight();
		}
	},

	/** Ends the selection with a click, Escape or scrolling in the document. */
	_followDocument(this: CommentSection): void {
		const { signal } = this;
		const { canvas } = this.containerObject!;
		app.events.on('userscrolled', () => this._onUserScroll(), signal);
		canvas.addEventListener('click', () => this._onClickOutside(), { signal });
		const onKey = ({ key }: KeyboardEvent) => {
			if (key !== 'Escape' || !this.map.hasFocus()) return;
			this.closeSavedBox();
			this.unselect();
		};
		// The document's own keys stop the event.
		document.addEventListener('keydown', onKey, { signal, capture: true });
	},

	/** Unselects on slides and in drawings. In a text the caret tells what people are at. */
	_onClickOutside(this: CommentSection): void {
		const { selectedComment: root, openCard } = this;
		const isWriting = openCard !== undefined && this.threads.rootOf(openCard) === root;
		if (root && !isWriting && !this.map.isText() && !this.map._docLayer.isTavlo()) this.unselect();
	},

	/** Unselects for who scrolls on, but for what they write or have opened to read. */
	_onUserScroll(this: CommentSection): void {
		const { selectedComment: root } = this;
		if (!root || this.showSelectedBigger || this.map._docLayer.isTavlo()) return;
		const isBusy = this.threads
			.threadOf(root)
			.some((card) => card.draft || (card.isMade && card.container.contains(document.activeElement)));
		if (!isBusy) this.unselect();
	},

	/** Takes the mark off what a search has found: people go on in the text. */
	clearCommentSearchHit(this: CommentSection): void {
		clearSearchHit();
	},

	/** Stays where the view is while the server moves the caret to where a comment was. */
	ignoreCursorUntilUserInput(this: CommentSection): void {
		if (this.cursorMovedByRemove) return;
		this.cursorMovedByRemove = true;
		const input = new AbortController();
		const end = () => {
			this.cursorMovedByRemove = false;
			input.abort();
		};
		for (const type of ['pointerdown', 'keydown', 'touchstart']) {
			window.addEventListener(type, end, { capture: true, signal: input.signal });
		}
	},

	/** Scrolls to a card and what it is about, if there is room for both. Only for who asks for it. */
	scrollCommentIntoView(this: CommentSection, card: Comment): void {
		if (window.mode.isSmallScreenDevice()) return;
		this.layout();
		// It is in sight beside its cell, wherever that is.
		if (this.map._docLayer.isTavlo()) return;
		const { container } = card;
		const box = container.closest('.annotation-page.scrolls');
		if (box) box.scrollTop += missingWay(container.getBoundingClientRect(), box.getBoundingClientRect());
		const { top, bottom } = container.getBoundingClientRect();
		const canvas = this.containerObject!.getCanvasBoundingClientRect();
		const words = canvas.top + viewCorner()[1] + anchorHeight(this.threads.rootOf(card));
		const isNear = Math.max(bottom, words) - Math.min(top, words) < canvas.height / 2;
		this.scrollDocumentToShow({ top: isNear ? Math.min(top, words) : top, bottom });
	},

	/** Scrolls to what lies between two heights on the screen. The cards go along at once. */
	scrollDocumentToShow(this: CommentSection, span: Span): void {
		const { activeLayout } = app.activeDocument;
		const canvas = this.containerObject!.getCanvasBoundingClientRect();
		const top = canvas.top + activeLayout.documentAnchorPosition[1] / app.dpiScale;
		const distance = missingWay(span, { top, bottom: top + activeLayout.frameSize.cY });
		if (distance && activeLayout.scroll(0, Math.round(distance * app.dpiScale))) this.layout();
	},
};

/** How far a view must go down to show a span with a margin, or at least its top. */
function missingWay(span: Span, view: Span): number {
	if (span.top < view.top) return span.top - view.top - MARGIN;
	if (span.bottom <= view.bottom) return 0;
	return Math.min(span.bottom - view.bottom + MARGIN, span.top - view.top - MARGIN);
}

/**
 * The cards of a text, a slide or a drawing, in a column beside the page. Places are worked out when something has
 * changed; as the view moves, the column moves as a whole, and only threads near the view have elements.
 */

import { COMMENTS_WIDTH } from '../../../app/view/commentsWidth';
import { app } from '../../../core/app';
import { h } from '../../../dom/markup';
import { type Pair, SimplePoint } from '../../../geometry/SimplePoint';
import { twipsToCss } from '../../../geometry/units';
import type { Comment } from '../Comment';
import type { CommentSection } from '../CommentSection';
import { passOn } from '../markers/Marker';
import { anchorOf } from '../records/CommentData';
import { PageCards } from './PageCards';
import { anchorHeight, besidePages, pageOf, type Span, spanOfPage, viewCorner } from './pages';
import { Thread } from './Thread';

/** CSS pixels. */
const FACES_WIDTH = 56;
const MARGIN = 12;
/** Stands for the whole view in place of a page: the thread that shows over the document. */
const OVER_PAGES = -1;
/** Threads so far out of sight are ready to come. */
const AHEAD = 300;

const isMirrored = () => document.documentElement.dir === 'rtl';

export class CardColumn {
	private readonly line = h('path');
	private readonly element = (
		<div class="annotation-column">
			<svg class="annotation-line" aria-hidden="true">
				{this.line}
			</svg>
		</div>
	);
	private readonly sizes = new ResizeObserver((entries) => this.onSizes(entries));
	private readonly byElement = new WeakMap<Element, Thread>();
	private threads = new Map<Comment, Thread>();
	private readonly pages = new Map<number, PageCards>();
	/** Only faces show, and the card of the selected thread over the page. */
	isCollapsed = false;
	/** As the places were worked out: core pixels a twip, and who laid out the document. */
	private scale = 1;
	private layout = app.activeDocument.activeLayout;
	private view: Span = { top: 0, bottom: 0 };
	private place = '';
	/** The selected thread has been seen since it was selected. */
	private isSeen?: Thread;

	constructor(private readonly list: CommentSection) {
		document.getElementById('document-container')!.append(this.element);
		this.element.addEventListener('wheel', (event) => scrollsWithin(event) || passOn(event), {
			passive: false,
		});
	}

	remove(): void {
		this.sizes.disconnect();
		this.element.remove();
	}

	/** Something has changed. */
	arrange(): void {
		this.layout = app.activeDocument.activeLayout;
		const pages = this.takeThreads();
		this.makeRoom();
		this.scale = app.twipsToPixels;
		const { list, selectedThread: selected } = this;
		for (const thread of this.threads.values()) {
			thread.isFace = this.isCollapsed && thread !== selected;
			const [card] = thread.cards;
			thread.anchor = anchorHeight(card);
			// The words stay in sight.
			if (list.isShownBig(card)) thread.anchor += twipsToCss(anchorOf(card.data)[3]) + MARGIN;
			thread.element?.classList.toggle('selected', thread === selected);
			thread.updateBadge();
		}
		for (const [index, page] of this.pages) {
			if (pages.has(index)) continue;
			page.element.remove();
			this.pages.delete(index);
		}
		for (const [index, threads] of pages) {
			const page = this.pages.get(index) ?? this.addPage(index);
			page.threads = threads;
			page.arrange(spanOfPage(index), selected, this.view);
		}
		this.follow();
	}

	private addPage(index: number): PageCards {
		const page = new PageCards(() => this.follow());
		this.pages.set(index, page);
		this.element.append(page.element);
		return page;
	}

	private get selectedThread(): Thread | undefined {
		const { selectedComment } = this.list;
		return selectedComment && this.threads.get(selectedComment);
	}

	/** Those that show, by their pages. */
	private takeThreads(): Map<number, Thread[]> {
		const { list, threads: known } = this;
		this.threads = new Map();
		for (const root of list.commentList) {
			if (!root.isRootComment()) continue;
			const cards = list.threads.threadOf(root).filter((card) => list.isCardShown(card));
			if (!cards.length) continue;
			const thread = known.get(root) ?? new Thread(root);
			thread.cards = cards;
			this.threads.set(root, thread);
			known.delete(root);
		}
		for (const { element } of known.values()) element?.remove();
		return Map.groupBy(this.threads.values(), (thread) => this.placeOf(thread));
	}

	private placeOf({ cards: [card] }: Thread): number {
		return this.list.isShownBig(card) ? OVER_PAGES : pageOf(card);
	}

	/** The pages move aside, as far as there is room. Where there is too little, only faces show. */
	private makeRoom(): void {
		const hasThreads = this.threads.size > 0;
		const { activeDocument, map } = app;
		this.element.style.setProperty('--page-width', `${activeDocument.fileSize.cX}px`);
		if (hasThreads && !activeDocument.partHasComments) {
			activeDocument.partHasComments = true;
			if (map.isText()) map._docLayer.fitBesideComments();
		}
		const { room } = besidePages();
		this.isCollapsed = room < COMMENTS_WIDTH;
		this.element.classList.toggle('collapsed', this.isCollapsed);
		const { width } = this;
		const missing = Math.min(2 * width - room, width, room);
		activeDocument.activeLayout.ensureViewSizeCoversComments(
			hasThreads ? Math.max(0, missing * app.dpiScale) : 0,
		);
		const [start, end] = this.frame;
		const rest = isMirrored() ? this.left + width - start : end - this.left;
		this.element.style.setProperty('--room', `${rest}px`);
	}

	private get width(): number {
		return this.isCollapsed ? FACES_WIDTH : COMMENTS_WIDTH;
	}

	/** The view has moved, or it zooms. */
	follow(): void {
		if (this.layout !== app.activeDocument.activeLayout) this.list.update();
		const scale = app.twipsToPixels / this.scale;
		const [, y] = viewCorner();
		const place = `translate(${this.left}px, ${y}px) scale(${scale})`;
		if (place !== this.place) this.element.style.transform = place;
		this.place = place;
		this.view = { top: -y / scale, bottom: (this.layout.frameSize.cY - y) / scale };
		const near = { top: this.view.top - AHEAD, bottom: this.view.bottom + AHEAD };
		for (const page of this.pages.values()) page.showWithin(near, (thread) => this.onMade(thread));
		this.drawLine();
		this.leaveUnseen();
	}

	/** Whoever scrolls on is done with the thread that was selected. */
	private leaveUnseen(): void {
		const thread = this.selectedThread;
		const page = thread && this.pages.get(this.placeOf(thread));
		if (!thread || !page) return;
		const { top, bottom } = this.view;
		const y = page.topOf(thread);
		const isInSight =
			(y < bottom && y + thread.height > top) || (thread.anchor >= top && thread.anchor < bottom);
		if (isInSight) this.isSeen = thread;
		else if (this.isSeen === thread && !thread.isBusy) {
			this.isSeen = undefined;
			this.list.unselect();
		}
	}

	/** Of the column, on the canvas. */
	private get left(): number {
		const [start, end] = this.frame;
		if (isMirrored()) return Math.max(start, new SimplePoint(0, 0).vX / app.dpiScale - this.width);
		return Math.min(besidePages().end, end - this.width);
	}

	/** From where to where the canvas shows the document. */
	private get frame(): Pair {
		const start = this.layout.documentAnchorPosition[0] / app.dpiScale;
		return [start, start + this.layout.frameSize.cX];
	}

	private onMade(thread: Thread): void {
		this.byElement.set(thread.element!, thread);
		this.sizes.observe(thread.element!);
		thread.element!.classList.toggle('selected', thread === this.selectedThread);
	}

	/** Before the paint: whoever writes never covers the next card. */
	private onSizes(entries: ResizeObserverEntry[]): void {
		const changed = new Set<number>();
		for (const { target, borderBoxSize } of entries) {
			const thread = this.byElement.get(target)!;
			const isNews = thread.noteHeight(borderBoxSize[0].blockSize);
			if (isNews && this.threads.get(thread.root) === thread) changed.add(this.placeOf(thread));
		}
		if (!changed.size) return;
		for (const index of changed)
			this.pages.get(index)?.arrange(spanOfPage(index), this.selectedThread, this.view);
		this.showWriter();
		this.drawLine();
		// Others may have come into sight.
		this.list.containerObject?.requestReDraw();
	}

	/** The end of the card that somebody writes in. */
	private showWriter(): void {
		const { openCard } = this.list;
		if (!openCard?.container.contains(document.activeElement)) return;
		const { container } = openCard;
		const thread = this.threads.get(this.list.threads.rootOf(openCard));
		const page = thread && this.pages.get(this.placeOf(thread));
		const bottomOf = (element: Element) => element.getBoundingClientRect().bottom;
		page?.scrollBy(Math.max(0, bottomOf(container) + MARGIN - bottomOf(page.element)));
		const hidden = bottomOf(container) + MARGIN - bottomOf(this.element.parentElement!);
		if (hidden > 0) this.layout.scroll(0, Math.ceil(hidden * app.dpiScale));
	}

	/** From the words to the selected thread. */
	private drawLine(): void {
		const thread = this.selectedThread;
		const page = thread && this.pages.get(pageOf(thread.cards[0]));
		if (!thread || !page || !app.map.isText() || this.list.isShownBig(thread.root)) {
			this.line.removeAttribute('d');
			return;
		}
		const [left, top, width, height] = thread.cards[0].data.rectangles[0];
		const words = new SimplePoint(isMirrored() ? left : left + width, top + height);
		const cardTop = page.topOf(thread);
		const from = thread.anchor + twipsToCss(height);
		const to = Math.max(cardTop + MARGIN, Math.min(from, cardTop + thread.height - MARGIN));
		const [edge, end] = isMirrored() ? [this.width, this.width - MARGIN] : [0, MARGIN];
		this.line.setAttribute('d', `M${words.vX / app.dpiScale - this.left} ${from}H${edge}L${end} ${to}`);
	}
}

/** Something under the pointer can be scrolled that way. */
function scrollsWithin({ target, currentTarget, deltaY, ctrlKey }: WheelEvent): boolean {
	if (ctrlKey) return false;
	for (let at = target as Element; at !== currentTarget; at = at.parentElement!) {
		if (getComputedStyle(at).overflowY !== 'auto') continue;
		const rest = at.scrollHeight - at.clientHeight - at.scrollTop;
		if (deltaY > 0 ? rest > 1 : at.scrollTop > 0) return true;
	}
	return false;
}

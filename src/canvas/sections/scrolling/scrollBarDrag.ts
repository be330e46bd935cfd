/** Taking hold of a scroll bar, and dragging it. */

import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { DragDistance, PressEvent } from '../../CanvasSectionObject';
import type { ScrollSection } from './ScrollSection';

export const scrollBarDrag = {
	takeHoldOfBar(this: ScrollSection, point: SimplePoint, event: PressEvent): void {
		const properties = this.sectionProperties;
		properties.clickScrollVertical = this._canScrollVertical() && this._isOnVerticalStrip(point);
		properties.clickScrollHorizontal = this._canScrollHorizontal() && this._isOnHorizontalStrip(point);
		if (!properties.clickScrollVertical && !properties.clickScrollHorizontal) return;

		// A scroll or a glide that is still slowing down would pull at the bar.
		this.containerObject?.stopAnimating();
		this._layout.freezeDocumentSize();
		if (this._layout.laysRoomBeforeTheDocument()) this.listenForEscape();
		// Elsewhere a finger would throw the view about.
		if (window.mode.isDesktop()) {
			if (properties.clickScrollVertical) this.quickScrollVertical(point);
			if (properties.clickScrollHorizontal) this.quickScrollHorizontal(point);
		}
		const { viewX, viewY } = this._layout.scrollProperties;
		properties.viewAtDragStart = [viewX, viewY];
		event.stopPropagation();
		this.stopPropagating();
		// A held thumb is darker.
		this.containerObject?.requestReDraw();
	},

	/** Brings the middle of the thumb under the pointer. */
	quickScrollVertical(this: ScrollSection, point: SimplePoint): void {
		const { startY, verticalScrollSize, verticalScrollRatio } = this._layout.scrollProperties;
		this.scrollVerticalWithOffset((point.pY - (startY + verticalScrollSize / 2)) * verticalScrollRatio);
	},

	quickScrollHorizontal(this: ScrollSection, point: SimplePoint): void {
		const { horizontalScrollSize, horizontalScrollRatio } = this._layout.scrollProperties;
		const middle = this._horizontalThumbStart() + horizontalScrollSize / 2;
		this.scrollHorizontalWithOffset((point.pX - middle) * horizontalScrollRatio);
	},

	/**
	 * False when no bar is held. Every move places the view from where it stood when the drag began, so that
	 * the thumb stays under the pointer after it was beyond an end.
	 */
	dragHeldBar(this: ScrollSection, [dx, dy]: DragDistance): boolean {
		const properties = this.sectionProperties;
		if (!properties.clickScrollVertical && !properties.clickScrollHorizontal) return false;
		const { viewX, viewY, horizontalScrollRatio, verticalScrollRatio } = this._layout.scrollProperties;
		const [startX, startY] = properties.viewAtDragStart;
		if (properties.clickScrollVertical) {
			this.showVerticalScrollBar();
			this.scrollVerticalWithOffset(startY + dy * verticalScrollRatio - viewY);
		} else {
			this.showHorizontalScrollBar();
			// The offset runs as the screen does, the view as the document does.
			const sign = this.isRTL() ? -1 : 1;
			this.scrollHorizontalWithOffset(sign * (startX - viewX) + dx * horizontalScrollRatio);
		}
		this.stopPropagating();
		return true;
	},

	letGoOfBar(this: ScrollSection, event: PressEvent): void {
		const properties = this.sectionProperties;
		this.stopListeningForEscape();
		this._layout.unfreezeDocumentSize();
		if (properties.clickScrollVertical || properties.clickScrollHorizontal) {
			event.stopPropagation();
			this.stopPropagating();
			properties.clickScrollVertical = false;
			properties.clickScrollHorizontal = false;
			this.containerObject?.requestReDraw();
		}
	},

	/**
	 * Where the view can leave the pages behind, Escape brings it back. The section that was pressed is told when
	 * its drag is called off, and that isn't this one: so it listens itself, ahead of the keyboard handler.
	 */
	listenForEscape(this: ScrollSection): void {
		this.stopListeningForEscape();
		const listening = new AbortController();
		const middle = this._layout.zoomAnchorPoint();
		this.sectionProperties.viewBeforeTheBarDrag = { middle, listening };
		const onKey = (event: KeyboardEvent) => {
			if (event.key !== 'Escape') return;
			event.preventDefault();
			event.stopImmediatePropagation();
			this.stopListeningForEscape();
			this.sectionProperties.clickScrollVertical = this.sectionProperties.clickScrollHorizontal = false;
			app.sectionContainer.cancelDragging();
			this._layout.showAtTheMiddle(middle);
		};
		window.addEventListener('keydown', onKey, { capture: true, signal: listening.signal });
	},

	stopListeningForEscape(this: ScrollSection): void {
		this.sectionProperties.viewBeforeTheBarDrag?.listening.abort();
		this.sectionProperties.viewBeforeTheBarDrag = undefined;
	},
};

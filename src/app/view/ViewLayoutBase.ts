/**
 * A view layout decides where on the canvas each place of the document is shown, and keeps how far the view
 * is scrolled. Its `viewedRectangle` is the one source for what is shown: drawing, hit tests, tile requests,
 * the visible area that the server hears of and the zoom all read it. One layout is active at a time; it
 * alone listens to the window and to the zoom.
 *
 * Scrolling, the visible area and the zoom lie in files of their own beside this one.
 */

import type { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { Bounds } from '../../geometry/Bounds';
import { Point } from '../../geometry/Point';
import { type Pair, SimplePoint } from '../../geometry/SimplePoint';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { TileCoordData } from '../tiles/TileCoordData';
import { type Pane, panes } from './panes';
import { readingPlace } from './readingPlace';
import { ScrollProperties } from './ScrollProperties';
import { scrolling } from './scrolling';
import { visibleArea } from './visibleArea';
import { type RunningZoom, zooming } from './zooming';

const topics = joinTopics(scrolling, visibleArea, zooming, readingPlace, panes);
type Topics = typeof topics;

export interface ViewLayoutBase extends Topics {}

export class ViewLayoutBase {
	static {
		addTopics(ViewLayoutBase, topics);
	}

	/** Each subclass has its own; callers branch on it. */
	readonly type: string = 'ViewLayoutBase';

	readonly scrollProperties = new ScrollProperties();
	/** The whole scrollable extent, in twips: the document and what stands beside it. */
	viewSize = new SimplePoint(0, 0);
	/** The viewed rectangle before its last change. */
	lastViewedRectangle = new SimpleRectangle(0, 0, 0, 0);
	/** The tiles that the viewed rectangle needs. */
	currentCoordList: TileCoordData[] = [];
	/** The last visible area that the server is known to have, as the message for it. */
	clientVisibleAreaCommand = '';
	/** The first page that the layout before this one showed, in twips; -1 for none. */
	previousPageTop = -1;

	_viewedRectangle = new SimpleRectangle(0, 0, 0, 0);
	private _documentAnchorPosition: Pair = [0, 0];
	_runningZoom?: RunningZoom;

	private readonly _lifetime = new AbortController();
	/** Ends when another layout takes over, or the document is closed. */
	readonly signal = this._lifetime.signal;

	constructor() {
		// The old layout still stands, at its own zoom.
		const replaced = app.activeDocument?.activeLayout;
		if (replaced?.isPennarLayout()) this.previousPageTop = replaced.firstVisiblePageTop();

		app.map.on('zoomend', this.rebuildSingleWindowView, this, this.signal);
		app.events.on('resize', () => this.onResize(), this.signal);
		app.layoutingService.appendLayoutingTask(() => this.rebuildSingleWindowView());
	}

	dispose(): void {
		this._lifetime.abort();
	}

	// What kind of layout it is

	/** The document lies in one scrollable window, not as a stack or grid of pages of its own. */
	usesSingleWindowView(): boolean {
		return false;
	}

	/** It shows a text: the document is laid out in pages. */
	isPennarLayout(): boolean {
		return false;
	}

	/** Pages, parts or versions of the document stand at places of their own, each in a pane. */
	hasSeveralPanes(): boolean {
		return false;
	}

	/** The view can go past the document's first line and column, as there is room around its pages. */
	laysRoomBeforeTheDocument(): boolean {
		return false;
	}

	// Where a place of the document is on the canvas, in core pixels

	documentToViewX(point: SimplePoint): number {
		return point.pX - this._viewedRectangle.pX1 + this._documentAnchorPosition[0];
	}

	documentToViewY(point: SimplePoint): number {
		return point.pY - this._viewedRectangle.pY1 + this._documentAnchorPosition[1];
	}

	/** The way back: what lies under a point of the canvas. */
	canvasToDocumentPoint(point: SimplePoint): SimplePoint {
		const found = point.clone();
		found.pX = point.pX + this._viewedRectangle.pX1 - this._documentAnchorPosition[0];
		found.pY = point.pY + this._viewedRectangle.pY1 - this._documentAnchorPosition[1];
		return found;
	}

	// The frame and what it shows

	/** The part of the document in the frame, in twips. It may begin before the document. */
	get viewedRectangle(): SimpleRectangle {
		return this._viewedRectangle;
	}

	set viewedRectangle(rectangle: SimpleRectangle) {
		if (!rectangle.equals(this._viewedRectangle.toArray())) this.lastViewedRectangle = this._viewedRectangle;
		this._viewedRectangle = rectangle;
		app.sectionContainer.onNewDocumentTopLeft();
		app.sectionContainer.requestReDraw();
	}

	/** The part of the document in the frame, in core pixels. */
	get viewedBounds(): Bounds {
		const { pX1, pY1, pX2, pY2 } = this._viewedRectangle;
		return new Bounds(new Point(pX1, pY1), new Point(pX2, pY2));
	}

	/** What is really in sight of it, in twips: with several panes, there is more between them. */
	areasInSight(): SimpleRectangle[] {
		return [this.viewedRectangle];
	}

	/** Whether the view last moved back (-1) or on (1) along each axis. */
	getLastPanDirection(): [dx: number, dy: number] {
		const { pX1, pY1 } = this.lastViewedRectangle;
		return [Math.sign(this._viewedRectangle.pX1 - pX1), Math.sign(this._viewedRectangle.pY1 - pY1)];
	}

	/** The scrollable extent without what stands beside the document. */
	getBaseViewSize(): SimplePoint {
		return app.activeDocument.fileSize;
	}

	/** The size of a part in twips: its tiles lie within. */
	getPartSize(_part: string): SimplePoint {
		return app.activeDocument.fileSize;
	}

	/** What a scroll may soon show, where each part has tiles of its own. */
	getPanesNearby(): Pane[] {
		return [];
	}

	/** The size of the frame in which the document is shown. */
	get frameSize(): SimplePoint {
		return SimplePoint.fromCorePixels(this.getDocumentAnchorSection()?.size ?? [0, 0]);
	}

	/** The frame's place in the scrollable extent, in core pixels. */
	getViewportCorePixelBounds(): Bounds {
		const { viewX, viewY } = this.scrollProperties;
		const { pX, pY } = this.frameSize;
		return new Bounds(new Point(viewX, viewY), new Point(viewX + pX, viewY + pY));
	}

	/** The area that tiles are fetched around, before somebody scrolls there. */
	getPreFetchCorePixelBounds(): Bounds {
		return this.getViewportCorePixelBounds();
	}

	/** Where the frame begins on the canvas, in core pixels. Written by the section container. */
	get documentAnchorPosition(): Pair {
		return [...this._documentAnchorPosition];
	}

	set documentAnchorPosition(position: Pair) {
		this._documentAnchorPosition = position;
		[this.scrollProperties.xOffset, this.scrollProperties.yOffset] = position;
	}

	getDocumentAnchorSection(): CanvasSectionObject | undefined {
		return app.sectionContainer?.getDocumentAnchorSection();
	}

	/** The document area on the page has another size. */
	onResize(): void {
		// The canvas is painted once, when everything has its new place, and in this very frame.
		app.sectionContainer.pauseDrawing();
		app.map._docLayer._syncTileContainerSize();
		this.rebuildSingleWindowView();
		app.sectionContainer.resumeDrawing();
	}
}

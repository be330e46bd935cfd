/**
 * What the view shows, and who has to know: after every move of the view one commit rebuilds the viewed
 * rectangle, tells the server, and asks for the tiles in sight.
 */

import { app } from '../../core/app';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { clientVisibleArea } from '../../protocol/tiles';
import { RenderManager } from '../tiles/RenderManager';
import { TileCoordData } from '../tiles/TileCoordData';
import type { Pane } from './panes';
import type { ViewLayoutBase } from './ViewLayoutBase';

export const visibleArea = {
	/** The commit that follows every move of the view. */
	updateViewData(this: ViewLayoutBase): void {
		this.commitVisibleAreaAndRequestTiles();
		RenderManager.initPreFetchAdjacentTiles();
	},

	commitVisibleAreaAndRequestTiles(this: ViewLayoutBase): void {
		this.refreshVisibleAreaRectangle();
		const layer = app.map._docLayer;
		layer._cursorMarker?.update();
		app.UI.horizontalRuler?.fixOffset();
		app.UI.verticalRuler?.fixOffset();
		layer._sendClientZoom();
		this.requestVisibleArea();
		this.onViewMoved();
	},

	/** Tells the server what is in sight and asks for its tiles, or returns false and does it later. */
	requestVisibleArea(this: ViewLayoutBase): boolean {
		this.sendClientVisibleArea();
		this.refreshCurrentCoordList();
		RenderManager.requestVisibleTiles(this.currentCoordList);
		return true;
	},

	onViewMoved(this: ViewLayoutBase): void {
		RenderManager.resetPreFetching(true);
		app.events.fire('viewmoved');
	},

	/**
	 * Keeps the scroll offset within the document and commits. Runs after a zoom, after a resize, and once
	 * after the layout is made, when it may have been replaced already.
	 */
	rebuildSingleWindowView(this: ViewLayoutBase): void {
		if (!this.usesSingleWindowView() || app.activeDocument.activeLayout !== this) return;
		const frame = this.getDocumentAnchorSection()?.size;
		// Hidden, for example behind a full-page panel: the resize that ends it comes here again.
		if (!frame || frame[0] <= 0 || frame[1] <= 0) return;
		const { pX, pY } = this.getBaseViewSize();
		const { viewX, viewY } = this.scrollProperties;
		this.setScrollPosition(
			Math.min(viewX, Math.max(0, pX - frame[0])),
			Math.min(viewY, Math.max(0, pY - frame[1])),
		);
		this.updateViewData();
	},

	/** Puts the frame where the scroll offset and the centring say. */
	refreshVisibleAreaRectangle(this: ViewLayoutBase): void {
		if (this.getDocumentAnchorSection()) this.viewedRectangle = this._rectangleInFrame();
	},

	_rectangleInFrame(this: ViewLayoutBase): SimpleRectangle {
		const [width, height] = this.getDocumentAnchorSection()?.size ?? [0, 0];
		const { viewX, viewY } = this.scrollProperties;
		const [besideX, besideY] = this.getCenteringOffset();
		return SimpleRectangle.fromCorePixels([viewX - besideX, viewY - besideY, width, height]);
	},

	// The server

	clientVisibleAreaMessage(this: ViewLayoutBase): string {
		const { x1, y1, width, height } = this.viewedRectangle;
		return clientVisibleArea.write({ x: x1, y: y1, width, height });
	},

	/** Tells the server what is in sight, unless it knows already. */
	sendClientVisibleArea(this: ViewLayoutBase, forceUpdate = false): void {
		// The area at the end of a zoom is sent when it is over.
		if (!app.map._docLoaded || app.sectionContainer.isInZoomAnimation()) return;
		const message = this.clientVisibleAreaMessage();
		if (message === this.clientVisibleAreaCommand && !forceUpdate) return;
		app.socket.sendMessage(message);
		app.map.contextToolbar?.onVisibleAreaChanged();
		// What a broken connection swallowed goes out again.
		if (!app.map._fatal && app.idleHandler._active && app.socket.connected()) {
			this.clientVisibleAreaCommand = message;
		}
	},

	/** The server knows nothing any more. */
	resetClientVisibleArea(this: ViewLayoutBase): void {
		this.clientVisibleAreaCommand = '';
	},

	// The tiles

	getCurrentCoordList(this: ViewLayoutBase): TileCoordData[] {
		return this.currentCoordList;
	},

	refreshCurrentCoordList(this: ViewLayoutBase): void {
		this.currentCoordList = [];
		for (const pane of this.getPanes()) this.pushTileGrid(pane, Math.round(app.map.getZoom()));
	},

	/** Adds the tiles that a pane shows some of. Pages that lie close together share some. */
	pushTileGrid(this: ViewLayoutBase, { area: { min, max }, part, mode }: Pane, zoom: number): void {
		const { tileSize } = RenderManager;
		const firstX = Math.floor(min.x / tileSize) * tileSize;
		const firstY = Math.floor(min.y / tileSize) * tileSize;
		const known = this.currentCoordList.length
			? new Set(this.currentCoordList.map((tile) => tile.key()))
			: null;
		for (let x = firstX; x < max.x; x += tileSize) {
			for (let y = firstY; y < max.y; y += tileSize) {
				const coords = new TileCoordData(x, y, zoom, part, mode);
				if (RenderManager.isValidTile(coords) && !known?.has(coords.key()))
					this.currentCoordList.push(coords);
			}
		}
	},
};

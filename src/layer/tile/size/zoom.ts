/**
 * From the zoom level to the size of a tile and to `app.twipsToPixels`; what the server hears of it; and the
 * zoom that fits a document to the window.
 */

import { readPixelRatio } from '../../../app/state/documentState';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { COMMENTS_WIDTH } from '../../../app/view/commentsWidth';
import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import { clientZoom } from '../../../protocol/tiles';
import type { CanvasTileLayer } from '../CanvasTileLayer';

const DEFAULT_ZOOM = 10;
/** At the default zoom, on every screen. */
const TWIPS_PER_CSS_PIXEL = 15;
/** The smallest level that leaves room for comments: 70 per cent. */
const MIN_FIT_ZOOM = 8;
/** The largest level that a fit chooses: 170 per cent. */
const MAX_FIT_ZOOM = 13;

/** The twips that a tile covers at the default zoom. */
export const defaultTileWidth = () => (RenderManager.tileSize * TWIPS_PER_CSS_PIXEL) / app.dpiScale;

export const zoom = {
	/** After a change of `_tileZoom`. */
	_updateTileTwips(this: CanvasTileLayer): void {
		const factor = 1.2 ** (DEFAULT_ZOOM - (this._tileZoom ?? DEFAULT_ZOOM));
		const tileWidth = Math.round(this.options.tileWidthTwips * factor);
		const tileSize = RenderManager.tileSize;
		app.twipsToPixels = tileSize / tileWidth;
		app.pixelsToTwips = tileWidth / tileSize;
		app.tile.size.pX = tileSize;
		app.tile.size.pY = tileSize;
	},

	/** Tells the server the size of our tiles, when it doesn't know it yet. */
	_sendClientZoom(this: CanvasTileLayer, forceUpdate = false): void {
		if (!this._map._docLoaded) return;
		const tileSize = RenderManager.tileSize;
		const message = clientZoom.write({
			tilepixelwidth: tileSize,
			tilepixelheight: tileSize,
			tiletwipwidth: app.tile.size.x,
			tiletwipheight: app.tile.size.y,
			dpiscale: window.devicePixelRatio,
			zoompercent: app.activeDocument.getZoomPercent(),
		});
		if (message === this._clientZoom && !forceUpdate) return;
		app.socket.sendMessage(message);
		// What a broken connection swallowed goes out again.
		if (!this._map._fatal && app.idleHandler._active && app.socket.connected()) this._clientZoom = message;
	},

	/** The caret is drawn in pixels. */
	_onZoomEnd(this: CanvasTileLayer): void {
		this._onUpdateCursor(false);
	},

	/** The browser's own zoom, or another screen: what is made of pixels is made anew, and the view stays. */
	_onPixelRatioChange(this: CanvasTileLayer): void {
		const layout = app.activeDocument.activeLayout;
		const { x1, y1 } = layout.viewedRectangle;
		const corner = layout._holdPlace(new SimplePoint(x1, y1));
		app.sectionContainer.pauseDrawing();
		readPixelRatio();
		this.options.tileWidthTwips = defaultTileWidth();
		this._updateTileTwips();
		this._syncTileContainerSize();
		layout.applyZoom(this._map.getZoom(), corner(), layout.documentAnchorPosition);
		RenderManager.redraw();
		this._map.fire('zoomend');
		app.sectionContainer.resumeDrawing();
	},

	/** The first zoom of the document; from here on tiles can be asked for. */
	setInitialZoom(this: CanvasTileLayer): void {
		app.activeDocument.partHasComments = this.options.partHasComments ?? false;
		this._applyFit(this.options.documentWidthTwips ?? 0, MAX_FIT_ZOOM, smartZoom());
		this._resetClientVisArea();
		this._requestNewTiles();
	},

	/**
	 * Runs after every resize, whose `_event` it doesn't need. Once the page has been fitted to the window the
	 * zoom is the user's, and only `recalcFirstFit` fits it anew.
	 */
	_fitWidthZoom(
		this: CanvasTileLayer,
		_event?: unknown,
		maxZoom = MAX_FIT_ZOOM,
		recalcFirstFit = false,
	): void {
		const width = app.activeDocument.fileSize.x;
		if (!width) return;
		if (this._firstFitDone && !recalcFirstFit) return;
		this._applyFit(width, maxZoom, smartZoom() || recalcFirstFit);
	},

	/** A pane beside the document comes or goes: the next resize fits the page anew, unless somebody has zoomed. */
	recalculateZoomOnResize(this: CanvasTileLayer): void {
		if (this._map.getZoom() === this._fittedZoom) this._firstFitDone = !smartZoom();
	},

	/** The first comment has come, and nobody has chosen a zoom: the page leaves room for it. */
	fitBesideComments(this: CanvasTileLayer): void {
		this.recalculateZoomOnResize();
		this._fitWidthZoom();
	},

	/** Makes so many twips as wide as the window, or with `smart` off takes the user's default zoom. */
	_applyFit(this: CanvasTileLayer, documentWidth: number, maxZoom: number, smart: boolean): void {
		const [containerWidth] = this._getDocumentContainerSize();
		// A host page may open the editor in a hidden frame. The fit is made when it shows.
		this._firstFitDone = containerWidth > 0;
		let level = this._getPennarDefaultZoom();
		if (smart && documentWidth && containerWidth) {
			const levelFor = (width: number) =>
				app.activeDocument.getScaleZoom(width / (documentWidth / TWIPS_PER_CSS_PIXEL), DEFAULT_ZOOM);
			const beside = app.activeDocument.partHasComments ? levelFor(containerWidth - COMMENTS_WIDTH) : 0;
			// Where the page would get too small to read, comments step back.
			level = beside >= MIN_FIT_ZOOM ? beside : levelFor(containerWidth);
		}
		app.activeDocument.activeLayout.applyFit(Math.min(level, maxZoom));
		this._fittedZoom = this._map.getZoom();
	},

	/** The user's own default. The preference counts the levels from 0. */
	_getPennarDefaultZoom(this: CanvasTileLayer): number {
		const level = Number.parseInt(window.prefs.get('defaultZoom', ''), 10) + 1;
		return level >= 1 && level <= 18 ? level : DEFAULT_ZOOM;
	},
};

function smartZoom(): boolean {
	return window.prefs.get('smartZoom', 'true') !== 'false';
}

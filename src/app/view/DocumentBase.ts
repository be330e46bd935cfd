/**
 * The open document as this view shows it: its extent, the view modes, the selections in it, and the view
 * layout, which decides where everything stands. The document layer makes the only one and keeps it as
 * `app.activeDocument`.
 */

import type { MouseControl } from '../../canvas/sections/pointer/MouseControl';
import { app } from '../../core/app';
import type { Point } from '../../geometry/Point';
import { InternPointUtil, SimplePoint } from '../../geometry/SimplePoint';
import type { ViewLayoutBase } from './ViewLayoutBase';
import { ViewLayoutPennar } from './ViewLayoutPennar';
import { ViewSelection } from './ViewSelection';

export class DocumentBase {
	/** All pages of a text document, in twips. Written by the document layer. */
	fileSize = new SimplePoint(0, 0);
	/** The view modes whose tiles are shown; new tiles are asked for in the first one. */
	activeModes: number[] = [0];
	/** Comments stand beside the pages. */
	partHasComments = false;
	/** Takes the pointer over the document; set right after construction. */
	mouseControl!: MouseControl;

	private readonly _selections = new Map<number, ViewSelection>();
	private _activeViewId = -1;

	constructor(private _activeLayout: ViewLayoutBase = new ViewLayoutPennar()) {}

	get activeLayout(): ViewLayoutBase {
		return this._activeLayout;
	}

	/** The replaced layout lets go of everything; a text stays at the page that it was at. */
	set activeLayout(layout: ViewLayoutBase) {
		const replaced = this._activeLayout;
		replaced.dispose();
		this._activeLayout = layout;
		// Until the next layout of the canvas, which may be a frame away.
		layout.documentAnchorPosition = replaced.documentAnchorPosition;
		if (!layout.viewSize.x) layout.viewSize = this.fileSize.clone();
		layout.setStartYPosition();
	}

	swapLayout(layout: ViewLayoutBase): void {
		this.activeLayout = layout;
	}

	isModeActive(mode: number): boolean {
		return this.activeModes.includes(mode);
	}

	// What each view has selected

	/** This view's own selection. */
	get activeView(): ViewSelection {
		return this.getView(this._activeViewId);
	}

	getView(viewId: number): ViewSelection {
		let selection = this._selections.get(viewId);
		if (!selection) {
			selection = new ViewSelection(viewId);
			this._selections.set(viewId, selection);
		}
		return selection;
	}

	/** Each session has a new id. */
	setActiveViewID(viewId: number): void {
		if (viewId !== this._activeViewId) this.removeView(this._activeViewId);
		this._activeViewId = viewId;
	}

	removeView(viewId: number): void {
		this._selections.get(viewId)?.clearTextSelection();
		this._selections.delete(viewId);
	}

	/** The cells of a sheet may lie elsewhere now. */
	placeSelections(): void {
		for (const selection of this._selections.values()) selection.place();
	}

	/** The page has another theme. */
	refreshSelectionColors(): void {
		for (const selection of this._selections.values()) selection.refreshColors();
	}

	// Zoom levels. `fromZoom` and `zoom` are the current level unless they are given.

	/** How much longer the document is, in pixels, at `toZoom`. */
	getZoomScale(toZoom: number, fromZoom = app.map.getZoom()): number {
		return InternPointUtil.SCALE ** (toZoom - fromZoom);
	}

	/** The level, not rounded, at which the document is `scale` times as long. */
	getScaleZoom(scale: number, fromZoom = app.map.getZoom()): number {
		return fromZoom + Math.log(scale) / Math.log(InternPointUtil.SCALE);
	}

	getZoomPercent(): number {
		return Math.round(app.map.zoomToFactor(app.map.getZoom()) * 100);
	}

	/** The level of a percentage. */
	getZoomIndex(percent: number): number {
		return this.getScaleZoom(percent / 100, app.map.options.zoom);
	}

	/** A point in CSS pixels at the default zoom, in those at another one. */
	project(point: Point, zoom = app.map.getZoom()): Point {
		return this.rescale(point, app.map.options.zoom, zoom);
	}

	unproject(point: Point, zoom = app.map.getZoom()): Point {
		return this.rescale(point, zoom, app.map.options.zoom);
	}

	rescale(point: Point, fromZoom: number, toZoom: number): Point {
		return point.multiplyBy(this.getZoomScale(toZoom, fromZoom));
	}
}

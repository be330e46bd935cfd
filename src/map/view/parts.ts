/** Moving this view between the parts of a document, and changing them: sheets, slides, pages of a drawing. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { DocumentView } from '../DocumentView';

export type Direction = 'prev' | 'next';

export const parts = {
	getNumberOfParts(this: DocumentView): number {
		return this._docLayer._parts;
	},

	getCurrentPartNumber(this: DocumentView): number {
		return this._docLayer._selectedPart;
	},

	/** `external` says that the server has moved the view already. */
	setPart(this: DocumentView, part: number | Direction, external = false): void {
		const layer = this._docLayer;
		const before = layer._selectedPart;
		const index = typeof part === 'number' ? part : before + (part === 'next' ? 1 : -1);
		if (index < 0 || index >= layer._parts) return;
		if (!external) layer._requestPart(layer.getPartFromIndex(index));
		if (index === before) return;
		this._partsDirection = index > before ? 1 : -1;
		layer._clearSelections();
		layer._selectedPart = index;
		const { _parts: count, _docType: docType } = layer;
		this.fire('updateparts', { selectedPart: index, parts: count, docType });
		app.activeDocument.activeLayout.refreshCurrentCoordList();
		RenderManager.update();
		RenderManager.resetPreFetching(true);
		app.sectionContainer.requestReDraw();
	},

	/** Drops the selection of several slides. */
	deselectAll(this: DocumentView): void {
		for (const slide of app.slidra.partList ?? []) slide.selected = 0;
		this.fire('updateparts', {
			selectedPart: this._docLayer._selectedPart,
			parts: this._docLayer._parts,
			docType: this._docLayer._docType,
		});
	},

	/** Without a position the engine chooses the place. */
	insertPage(this: DocumentView, position?: number): void {
		const place = position === undefined ? undefined : { Position: { type: 'long', value: position } };
		this.sendVyxCommand('.vyx:InsertPage', place);
		// Further ones go behind it, although the server hasn't told of it yet.
		this._docLayer._parts++;
	},
	duplicatePage(this: DocumentView): void {
		this.sendVyxCommand('.vyx:DuplicatePage');
	},
	deletePage(this: DocumentView, index?: number): void {
		const place = index === undefined ? undefined : { Position: { type: 'long', value: index } };
		this.sendVyxCommand('.vyx:DeletePage', place);
	},
	/** In the show, or left out of it. */
	showSlide(this: DocumentView): void {
		this.sendVyxCommand('.vyx:ShowSlide');
	},
	hideSlide(this: DocumentView): void {
		this.sendVyxCommand('.vyx:HideSlide');
	},

	/** A page up or down in a text. */
	goToPage(this: DocumentView, direction: Direction): void {
		const pages = app.file.pennar.pageRectangleList;
		const current = this._resolveCurrentPage(direction, 0, pages);
		const page = pages[current + (direction === 'next' ? 1 : -1)];
		if (!page) return;
		const { activeLayout } = app.activeDocument;
		const { pX1, pY1 } = new SimpleRectangle(...page);
		activeLayout.scrollTo(Math.min(pX1, activeLayout.viewedRectangle.pX1), pY1, true);
	},

	/** The page from which such a move starts: the one that a zoom would keep, or the first in sight. */
	_resolveCurrentPage(
		this: DocumentView,
		_direction: Direction,
		current: number,
		pages: readonly (readonly [number, number, number, number])[],
	): number {
		const { x, y } = app.activeDocument.activeLayout.zoomAnchorPoint();
		const around = pages.findIndex((page) => new SimpleRectangle(...page).containsPoint([x, y]));
		if (around >= 0) return around;
		const visible = pages.findIndex((page) => app.isRectangleVisibleInTheDisplayedArea(page));
		return visible >= 0 ? visible : current;
	},
};

/** Moving this view between the parts of a document, and changing them: sheets, slides, pages of a drawing. */

import { app } from '../../core/app';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { SlidraTileLayer } from '../../layer/tile/slides/SlidraTileLayer';
import { selectionIn, selectParts } from '../../protocol/parts';
import type { SheetPart } from '../../protocol/session';
import type { DocumentView } from '../DocumentView';
import type { MapEvents } from '../events';

export type Direction = 'prev' | 'next';

const INSERT_PAGE = '.vyx:InsertPage';

export const parts = {
	getNumberOfParts(this: DocumentView): number {
		return this._docLayer._parts + this._insertedParts;
	},

	getCurrentPartNumber(this: DocumentView): number {
		return this._docLayer._selectedPart;
	},

	/** Goes to a part. `external` says that the server has moved the view already. */
	setPart(this: DocumentView, part: number | Direction, external = false): void {
		const layer = this._docLayer;
		const before = layer._selectedPart;
		const index = typeof part === 'number' ? part : before + (part === 'next' ? 1 : -1);
		if (index < 0 || index >= layer._parts) return;
		if (!external && index !== before) layer._commentSection()?.beforePartChange();
		if (!external && index !== before) app.definitions.objects?.Interaction.modeOn()?.pageIsLeft();
		if (!external) layer._requestPart(layer.getPartFromIndex(index));
		if (index === before) return;
		this._partsDirection = index > before ? 1 : -1;
		layer._showPart(index, external);
		this._tellParts();
	},

	/** Takes a slide to those that are selected together (1), or takes it out again if it is one of them (2). */
	selectPart(this: DocumentView, index: number, how: 1 | 2): void {
		const { partList = [] } = app.slidra;
		const chosen = new Set(partList.flatMap(({ selected }, index) => (selected ? index : [])));
		// Alone, the one that is shown needn't be selected.
		if (!chosen.size) chosen.add(this._docLayer._selectedPart);
		if (how === 2 && chosen.has(index)) chosen.delete(index);
		else chosen.add(index);
		this.selectParts(chosen);
	},

	/** Selects these slides together, and no others. The one that is shown stays. */
	selectParts(this: DocumentView, indexes: Iterable<number>): void {
		const chosen = new Set(indexes);
		const { partList = [] } = app.slidra;
		const before = selectionIn(partList);
		for (const [index, slide] of partList.entries()) slide.selected = chosen.has(index) ? 1 : 0;
		const parts = selectionIn(partList);
		if (parts === before) return;
		app.socket.sendMessage(selectParts.write({ parts }));
		(this._docLayer as SlidraTileLayer)._sentSelection = parts;
		this._tellParts();
	},

	deselectAll(this: DocumentView): void {
		if (app.slidra.partList?.some(({ selected }) => selected)) this.selectParts([]);
	},

	_tellParts(this: DocumentView): void {
		const { _selectedPart: selectedPart, _parts: parts, _docType: docType } = this._docLayer;
		this.fire('updateparts', { selectedPart, parts, docType });
	},

	/** Adds a sheet or a slide. Without a position the engine chooses the place. */
	insertPage(this: DocumentView, position?: number): void {
		if (!this.isEditMode()) return;
		const place = position === undefined ? undefined : { Position: { type: 'long', value: position } };
		this.sendVyxCommand(INSERT_PAGE, place);
		this._insertedParts++;
	},

	_onPartInserted(this: DocumentView, { commandName }: { commandName: string }): void {
		if (commandName === INSERT_PAGE) this._insertedParts = Math.max(0, this._insertedParts - 1);
	},

	/** What the server said of them as the line dropped is lost. */
	_forgetInsertedParts(this: DocumentView, { statusType }: MapEvents['statusindicator']): void {
		if (statusType === 'reconnected') this._insertedParts = 0;
	},

	duplicatePage(this: DocumentView): void {
		this.sendVyxCommand('.vyx:DuplicatePage');
	},
	/** Deletes a sheet by its index, or the selected slides. */
	deletePage(this: DocumentView, index?: number): void {
		const sheet = this._docLayer._lastStatusJSON?.parts?.[index ?? -1] as SheetPart | undefined;
		if (index !== undefined && !sheet?.hash) return;
		const args = sheet && { Sheet: { type: 'string', value: sheet.hash } };
		this.sendVyxCommand('.vyx:DeletePage', args);
	},
	/** Takes the selected slides into the show, or leaves them out of it. */
	showSlide(this: DocumentView): void {
		this.sendVyxCommand('.vyx:ShowSlide');
	},
	hideSlide(this: DocumentView): void {
		this.sendVyxCommand('.vyx:HideSlide');
	},

	/** Goes a page up or down in a text. */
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

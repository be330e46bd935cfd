/** This view's selected text, and what the selections of all views look like. */

import { URLPopUpSection } from '../../../canvas/sections/URLPopUpSection';
import { app } from '../../../core/app';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import {
	textSelectionEnd,
	textSelection as textSelectionForm,
	textSelectionStart,
} from '../../../protocol/cursors';
import { selectText } from '../../../protocol/input';
import type { RawRectangle } from '../../../protocol/rectangles';
import { LocalCaret } from '../../LocalCaret';
import { LocalCellCursor } from '../../LocalCellCursor';
import { PathGroupType, type PathOptions } from '../../overlay/CPath';
import { CPathGroup } from '../../overlay/CPathGroup';
import { CSelectedArea } from '../../overlay/CSelectedArea';
import { TextSelections } from '../../TextSelections';
import type { CanvasTileLayer } from '../CanvasTileLayer';
import { CStyleData } from '../CStyleData';

export const textSelection = {
	/** A whole "textselection:", "textselectionstart:" or "textselectionend:" line. */
	_onSelectionMessage(this: CanvasTileLayer, textMsg: string): void {
		if (textMsg.startsWith(textSelectionStart.prefix)) {
			[this._selectionStart] = textSelectionStart.read(textMsg).rectangles;
			this._placeSelectionEnds();
		} else if (textMsg.startsWith(textSelectionEnd.prefix)) {
			[this._selectionEnd] = textSelectionEnd.read(textMsg).rectangles;
			this._placeSelectionEnds();
		} else {
			const { rectangles, inputSequence } = textSelectionForm.read(textMsg);
			const isOutdated =
				LocalCellCursor.isStale(inputSequence) ||
				app.definitions.objects?.ClassicTableContext.outdatedCellReport(
					rectangles.length > 1 ? [-1] : rectangles[0],
				);
			if (!isOutdated) this.showTextSelection(rectangles);
		}
	},

	_placeSelectionEnds(this: CanvasTileLayer): void {
		const place = (letters?: RawRectangle) =>
			letters && new SimpleRectangle(...this._convertToTileTwips(letters));
		TextSelections.setStartRectangle(place(this._selectionStart));
		TextSelections.setEndRectangle(place(this._selectionEnd));
	},

	/** Shows what is selected, in the server's twips; an empty list removes it. */
	showTextSelection(this: CanvasTileLayer, areas: readonly RawRectangle[]): void {
		this._recordSelection(areas);
		if (areas.length) {
			TextSelections.activate();
			this._commentSection()?.clearCommentSearchHit();
			// The click that began the selection may have opened it.
			if (TextSelections.isMouseSelecting()) URLPopUpSection.closeURLPopUp();
			this._map._clip.setTextSelectionType('text');
			this._map.contextToolbar?.showContextToolbar();
		} else {
			TextSelections.deactivate();
			this._map._clip.clearSelection();
			this._map.contextToolbar?.hideContextToolbar();
		}
		this._map.fire('textselectionchange');
	},

	_recordSelection(this: CanvasTileLayer, areas: readonly RawRectangle[]): void {
		const { activeView, activeModes } = app.activeDocument;
		// Beside the caret: of two versions, it stands in the present one.
		activeView.updateSelectionRawData(activeModes.at(-1)!, this._selectedPart, areas);
	},

	/** A finger moves an end of the selected text. */
	_postSelectTextEvent(this: CanvasTileLayer, type: 'start' | 'end', x: number, y: number): void {
		app.socket.sendMessage(selectText.write({ type, x: Math.round(x), y: Math.round(y) }));
	},

	/** The view may not edit any more, or its session has begun anew. Who reads elsewhere stays there. */
	_clearSelections(this: CanvasTileLayer): void {
		LocalCaret.release();
		this._onUpdateCursor(false);
		this.showTextSelection([]);
	},

	/** What the overlay shows of a new selection of text. */
	_makeSelection(this: CanvasTileLayer, viewId: number): CPathGroup<CSelectedArea> {
		const path = new CSelectedArea({
			...this._selectionColors(viewId),
			groupType: PathGroupType.TextSelection,
			opacity: 0.6,
			weight: 1,
			lineInside: true,
			fill: true,
		});
		return new CPathGroup([path]);
	},

	/** This view's colour, or that of the other person. */
	_selectionColors(this: CanvasTileLayer, viewId: number): PathOptions {
		const style = new CStyleData(this._selectionsDataDiv!);
		const isOwn = viewId === app.activeDocument.activeView.viewId;
		const color = isOwn
			? style.getPropValue('background-color')
			: app.QFUtil.rgbToHex(this._map.getViewColor(viewId));
		const fillOpacity = style.getFloatPropValue('opacity');
		return { viewId: isOwn ? -1 : viewId, color, fillColor: color, fillOpacity };
	},
};

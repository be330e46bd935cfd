/** This view's selected text, and what the selections of all views look like. */

import { app } from '../../../core/app';
import { textSelection as form } from '../../../protocol/cursors';
import type { RawRectangle } from '../../../protocol/rectangles';
import { LocalCellCursor } from '../../LocalCellCursor';
import { TextSelections } from '../../TextSelections';
import { PathGroupType } from '../../vector/CPath';
import { CSelectedArea } from '../../vector/CSelectedArea';
import type { CanvasTileLayer } from '../CanvasTileLayer';
import { CStyleData } from '../CStyleData';

export const textSelection = {
	/**
	 * A whole "textselection:" line. "textselectionstart:" and "textselectionend:" come here too: they place
	 * handles for fingers, which there are none of yet.
	 */
	_onSelectionMessage(this: CanvasTileLayer, textMsg: string): void {
		if (!textMsg.startsWith(form.prefix)) return;
		const { rectangles, inputSequence } = form.read(textMsg);
		if (!LocalCellCursor.isStale(inputSequence)) this.showTextSelection(rectangles);
	},

	/** Shows the selection; an empty list removes it. */
	showTextSelection(this: CanvasTileLayer, rawRectangles: RawRectangle[]): void {
		const { activeView, activeModes } = app.activeDocument;
		activeView.updateSelectionRawData(activeModes[0], this._selectedPart, rawRectangles);
		if (rawRectangles.length) TextSelections.activate();
		else TextSelections.deactivate();
		// After a zoom it is the old selection, whose content the clipboard may hold already.
		if (this._isReplayingMessages) return;
		if (rawRectangles.length) this._map._clip.setTextSelectionType('text');
		else this._map._clip.clearSelection();
	},

	/** The view may not edit any more, or its session has begun anew. Who reads elsewhere stays there. */
	_clearSelections(this: CanvasTileLayer): void {
		this._onUpdateCursor(false);
		this.showTextSelection([]);
	},

	/** A new path on the overlay, in this view's colour or in that of the other person. */
	_addSelectionPath(this: CanvasTileLayer, viewId: number): CSelectedArea {
		const style = new CStyleData(this._selectionsDataDiv!);
		const isOwn = viewId === this._viewId;
		const color = isOwn
			? style.getPropValue('background-color')
			: app.QFUtil.rgbToHex(this._map.getViewColor(viewId));
		const path = new CSelectedArea({
			viewId: isOwn ? undefined : viewId,
			groupType: PathGroupType.TextSelection,
			color,
			opacity: 0.6,
			weight: 1,
			fill: true,
			fillColor: color,
			fillOpacity: style.getFloatPropValue('opacity'),
		});
		this._canvasOverlay!.initPath(path);
		return path;
	},
};

/** The document layer of text documents: how large they are, and where their pages lie. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { DocumentView } from '../../map/DocumentView';
import type { DocumentStatus } from '../../protocol/session';
import { CanvasTileLayer } from './CanvasTileLayer';

export class PennarTileLayer extends CanvasTileLayer {
	override beforeAdd(map: DocumentView): void {
		map.uiManager.initializeSpecializedUI('text');
	}

	override _onStatusMsg(status: DocumentStatus, textMsg: string): void {
		this._documentInfo = textMsg;
		this._viewId = status.viewid;
		app.activeDocument.setActiveViewID(status.viewid);
		app.file.pennar.pageRectangleList = status.pagerectangles ?? [];
		app.file.pennar.pageIds = status.pageids;
		RenderManager.layoutChanged();
		this._setNewSize(new SimplePoint(status.width, status.height));
	}

	/** Whatever the view shows beside the document stays as wide as it was. */
	_setNewSize(size: SimplePoint): void {
		const { fileSize, activeLayout } = app.activeDocument;
		const extraWidth = fileSize.x ? Math.max(0, activeLayout.viewSize.x - fileSize.x) : 0;
		app.activeDocument.fileSize = size;
		activeLayout.viewSize = new SimplePoint(size.x + extraWidth, size.y);
		activeLayout.refreshVisibleAreaRectangle();
		// Pages that are new in sight have to be placed, and their tiles asked for.
		app.layoutingService.appendLayoutingTask(() => app.activeDocument.activeLayout.rebuildSingleWindowView());
	}
}

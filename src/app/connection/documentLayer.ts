/**
 * The first status names the type of the document, and so the layer that shows it. The layer of a type that
 * few people open is loaded first; the messages for it wait meanwhile, with the status at their head.
 */

import { app } from '../../core/app';
import type { DocumentLayerClass } from '../../core/definitions';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { DocumentStatus } from '../../protocol/session';
import { askForFirstPage } from '../vector/firstPage';
import type { Socket } from './Socket';

export const documentLayer = {
	/** Makes the layer. False when there is none yet; once it has been loaded, the status comes again. */
	_makeLayer(this: Socket, status: DocumentStatus, textMsg: string): boolean {
		// The address has the last word, and so has who looks for a fault.
		const isChosen = window.vexaParams.get('vector') || this._map._debug?.vectorSwitched;
		if (!isChosen) window.startsDrawnFromVectors = () => status.vector === true;
		const DocumentLayer = app.definitions.documentLayers[status.type];
		if (!DocumentLayer) {
			this._endForGood(_('Documents of this kind cannot be opened yet.'));
			return false;
		}
		if (!isClass(DocumentLayer)) {
			this._loadLayer(status, textMsg, DocumentLayer);
			return false;
		}
		createLayer(this._map, DocumentLayer, status);
		this.inbox.onLayer();
		return true;
	},

	async _loadLayer(
		this: Socket,
		status: DocumentStatus,
		textMsg: string,
		load: () => Promise<{ DocumentLayer: DocumentLayerClass }>,
	): Promise<void> {
		const connection = this._connection;
		const { type } = status;
		askForFirstPage(status);
		try {
			app.definitions.documentLayers[type] = (await load()).DocumentLayer;
		} catch (failure) {
			app.console.error(`The layer for a ${type} could not be loaded:`, failure);
			if (this._connection === connection) this._onLoadError('');
			return;
		}
		// A session that has begun meanwhile has a status of its own.
		if (this._connection !== connection) return;
		this.inbox.onLayer({ textMsg });
		this.inbox.handleAll();
	},
};

/** The other ones are arrow functions, which have no prototype. */
function isClass(layer: DocumentLayerClass | (() => unknown)): layer is DocumentLayerClass {
	return 'prototype' in layer;
}

function createLayer(map: DocumentView, DocumentLayer: DocumentLayerClass, status: DocumentStatus): void {
	const { type, viewid, width, hascomments } = status;
	// Before the layer: adding it announces the permission that makes the text input editable.
	map.initTextInput(type);
	app.file.masterDocument = status.masterdocument ?? false;
	app.initExportFormats(type);
	map._docLayer = new DocumentLayer({
		docType: type,
		viewId: viewid,
		documentWidthTwips: width,
		partHasComments: hascomments,
	});
	map.addLayer(map._docLayer);
	map.fire('doclayerinit');
}

/**
 * The stages of the page's start after the first user interface stands, in the order in which they run.
 * Each method is called when its stage is reached and does what belongs to that moment.
 */

import { app } from '../../core/app';
import type { DocumentType } from '../../protocol/session';
import { RenderManager } from '../tiles/RenderManager';

export class ServerConnectionService {
	constructor() {
		RenderManager.appendAfterVisualsReady(() => this.onVisualsReady());
	}

	/** The bars and panels that every document has are there. */
	onBasicUI(): void {
		app.console.debug('ServerConnectionService: onBasicUI');
	}

	/** Those of the document's type are there too. */
	onSpecializedUI(docType: DocumentType): void {
		app.console.debug(`ServerConnectionService: onSpecializedUI - ${docType}`);
		app.map.fire('initializedui');
	}

	/** Runs on every "docloaded" of an open document, ahead of the first tile request. */
	onDocumentLoaded(): void {
		app.console.debug('ServerConnectionService: onDocumentLoaded');
	}

	/** The first pictures of the document are on the screen. */
	onVisualsReady(): void {
		app.console.debug('ServerConnectionService: onVisualsReady');
	}
}

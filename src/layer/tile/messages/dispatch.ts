/** The server's messages on their way to the handlers that the dispatch table has for them. */

import { rowOf } from '../../../app/connection/messageTable';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { excerpt } from '../../../protocol/forms';
import { invalidateTiles } from '../../../protocol/tiles';
import type { CanvasTileLayer } from '../CanvasTileLayer';

export const dispatch = {
	/**
	 * Handles one message of the server; `payload` is what followed its line in a binary frame. A message that
	 * can't be read throws: who hands a batch in logs it and goes on.
	 */
	_onMessage(this: CanvasTileLayer, textMsg: string, payload?: Uint8Array): void {
		const row = rowOf(textMsg);
		if (!row) {
			app.console.debug('Passed over a message:', excerpt(textMsg));
			return;
		}
		row.handle(this, textMsg, payload);
	},

	/**
	 * Sees each message the moment it arrives, before it waits for its turn; true means that it is dealt with.
	 * So tiles go stale before the caret reports of the same change are handled. What is drawn here must wait: an older
	 * answer ahead of it would count as the newest, and sheets go by the order that the last status has told.
	 */
	filterSlurpedMessage(this: CanvasTileLayer, { textMsg }: { textMsg: string }): boolean {
		if (!textMsg.startsWith(invalidateTiles.prefix) || RenderManager.kind() !== 'tiles') return false;
		this.handleInvalidateTilesMsg(textMsg);
		return true;
	},
};

/**
 * From the server's frames to their handlers, which `messageTable.ts` knows. Messages are handled in batches,
 * in the order in which they came.
 */

import type { JSDialogCallback } from '../../control/jsdialog/builder/widgetTypes';
import { app } from '../../core/app';
import { dialogWindow } from '../../protocol/dialogs/paintedWindows';
import { jsDialog } from '../../protocol/dialogs/windows';
import { excerpt, MessageError } from '../../protocol/forms';
import { RenderManager } from '../tiles/RenderManager';
import { rowOf } from './messageTable';
import type { Socket } from './Socket';

/** One message from the server, or one that the client passes off as such. */
export interface MessageRecord {
	/** The prefix and its payload: "status: {…}". */
	textMsg: string;
	/** All bytes of a binary frame. */
	imgBytes?: Uint8Array;
	/** Where in `imgBytes` the payload behind the text line begins. */
	imgIndex?: number;
	/** Hears what people do in a window that the client opens by a message of its own. */
	callback?: JSDialogCallback;
}

const decoder = new TextDecoder();

export const incoming = {
	/** Called for each frame as it arrives. */
	_takeIn(this: Socket, frame: string | ArrayBuffer): void {
		const record = readFrame(frame);
		this._logSocket('INCOMING', record.textMsg);
		if (this.outbox.isAnswerDue) this._watchForSilence();
		try {
			// Tiles that went out of date are marked at once, ahead of everything that waits.
			if (this._map._docLayer?.filterSlurpedMessage(record)) return;
		} catch (failure) {
			skip(record, failure);
			return;
		}
		this._batch.push(record);
		if (this._batch.length === 1) this._batchSignal.port2.postMessage(null);
	},

	/** Handles what has arrived so far. The tiles among it are decoded together. */
	_handleBatch(this: Socket): void {
		if (!this._batch.length) return;
		const hasTiles = this._map._docLayer !== undefined;
		if (hasTiles) RenderManager.beginTransaction();
		for (let record = this._batch.shift(); record; record = this._batch.shift()) {
			try {
				if (this.outbox.isHeld && isWindow(record)) this._onQuestion();
				this._onMessage(record);
			} catch (failure) {
				skip(record, failure);
			}
		}
		if (hasTiles) RenderManager.endTransaction();
		this._map.fire('messagesdone');
	},

	/** Handles one message now, before it returns. One about the document waits for the document's layer. */
	_onMessage(this: Socket, record: MessageRecord): void {
		const { textMsg, imgBytes, imgIndex, callback } = record;
		const payload = imgBytes?.subarray(imgIndex);
		const layer = this._map._docLayer;
		const row = rowOf(textMsg);
		if (row && !row.needsLayer) row.handle(layer, textMsg, payload, callback);
		else if (layer) layer._onMessage(textMsg, payload);
		else this._beforeLayer.push(record);
	},
};

/** A binary frame is a text line, a line feed and the payload. */
function readFrame(frame: string | ArrayBuffer): MessageRecord {
	if (typeof frame === 'string') return { textMsg: frame };
	const imgBytes = new Uint8Array(frame);
	const lineFeed = imgBytes.indexOf(10);
	const end = lineFeed < 0 ? imgBytes.length : lineFeed;
	return { textMsg: decoder.decode(imgBytes.subarray(0, end)), imgBytes, imgIndex: end + 1 };
}

function isWindow({ textMsg }: MessageRecord): boolean {
	return textMsg.startsWith(jsDialog.prefix) || textMsg.startsWith(dialogWindow.prefix);
}

function skip({ textMsg }: MessageRecord, failure: unknown): void {
	// A form says itself which message it couldn't read.
	if (failure instanceof MessageError) app.console.error('Skipped a message.', failure.message);
	else app.console.error('Skipped a message:', excerpt(textMsg), failure);
}

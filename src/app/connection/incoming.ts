/**
 * From the server's frames to their handlers. Messages are handled in batches, in the order in which they
 * came; a few kinds stay with the connection, the document layer gets the rest.
 */

import { app } from '../../core/app';
import { invalidateCursor } from '../../protocol/cursors';
import { excerpt, MessageError, type MessageForm } from '../../protocol/forms';
import { error, progress, ruzServer, status, wopiProps } from '../../protocol/session';
import { tile } from '../../protocol/tiles';
import { RenderManager } from '../tiles/RenderManager';
import type { Socket } from './Socket';

/** One message from the server, or one that the client passes off as such. */
export interface MessageRecord {
	/** The prefix and its payload: "status: {…}". */
	textMsg: string;
	/** All bytes of a binary frame. */
	imgBytes?: Uint8Array;
	/** Where in `imgBytes` the payload behind the text line begins. */
	imgIndex?: number;
}

const decoder = new TextDecoder();

export const incoming = {
	/** Called for each frame as it arrives. */
	_takeIn(this: Socket, frame: string | ArrayBuffer): void {
		const record = readFrame(frame);
		this._logSocket('INCOMING', record.textMsg);
		if (this._unansweredInput !== undefined) this._watchForSilence();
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
		const batch = this._batch;
		this._batch = [];
		const hasTiles = this._map._docLayer !== undefined;
		if (hasTiles) RenderManager.beginTransaction();
		this._handleEach(batch);
		if (hasTiles) RenderManager.endTransaction();
		this._map.fire('messagesdone');
	},

	/** One message that fails is skipped, and the next one is handled. */
	_handleEach(this: Socket, records: MessageRecord[]): void {
		for (const record of records) {
			try {
				this._onMessage(record);
			} catch (failure) {
				skip(record, failure);
			}
		}
	},

	/** Handles one message now, before it returns. */
	_onMessage(this: Socket, record: MessageRecord): void {
		const { textMsg } = record;
		const handle = handlers.get(textMsg.slice(0, textMsg.indexOf(':') + 1));
		if (handle) handle(this, record);
		else this._passToLayer(record);
	},

	_passToLayer(this: Socket, record: MessageRecord): void {
		const layer = this._map._docLayer;
		if (!layer) {
			this._beforeLayer.push(record);
			return;
		}
		const { textMsg, imgBytes, imgIndex } = record;
		layer._onMessage(
			textMsg,
			imgBytes && { rawData: imgBytes.subarray(imgIndex), isKeyframe: textMsg.startsWith(tile.prefix) },
		);
	},
};

type Handler = (socket: Socket, record: MessageRecord) => void;

/** What the connection handles itself, by prefix. */
const handlers = new Map<string, Handler>([
	row(ruzServer, (socket, identity) => {
		socket.RUZServer = identity;
	}),
	row(wopiProps, (socket, properties) => socket._map.fire('wopiprops', properties)),
	row(progress, (socket, state) => {
		socket._map.fire('statusindicator', state);
		if (state.statusType === 'finish') socket._map._fireInitComplete('statusindicatorfinish');
	}),
	row(status, (socket, state, record) => socket._onStatus(state, record)),
	row(error, (socket, { cmd, kind }, record) => {
		if (cmd === 'load') socket._onLoadError(kind);
		else socket._passToLayer(record);
	}),
	row(invalidateCursor, (socket, { inputSequence }, record) => {
		socket._passToLayer(record);
		socket._onInputAnswered(Number(inputSequence));
	}),
]);

function row<Fields>(
	form: MessageForm<Fields>,
	handle: (socket: Socket, fields: Fields, record: MessageRecord) => void,
): [string, Handler] {
	return [form.prefix, (socket, record) => handle(socket, form.read(record.textMsg), record)];
}

/** A binary frame is a text line, a line feed and the payload. */
function readFrame(frame: string | ArrayBuffer): MessageRecord {
	if (typeof frame === 'string') return { textMsg: frame };
	const imgBytes = new Uint8Array(frame);
	const lineFeed = imgBytes.indexOf(10);
	const end = lineFeed < 0 ? imgBytes.length : lineFeed;
	return { textMsg: decoder.decode(imgBytes.subarray(0, end)), imgBytes, imgIndex: end + 1 };
}

function skip({ textMsg }: MessageRecord, failure: unknown): void {
	// A form says itself which message it couldn't read.
	if (failure instanceof MessageError) app.console.error('Skipped a message.', failure.message);
	else app.console.error('Skipped a message:', excerpt(textMsg), failure);
}

/**
 * From the server's frames to the messages that `Socket._onMessage` hands to their handlers. They are handled in
 * batches, in the order in which they came.
 */

import type { JSDialogCallback } from '../../control/jsdialog/builder/widgetTypes';
import { app } from '../../core/app';
import { excerpt, MessageError } from '../../protocol/forms';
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
	/** Hears what people do in a window that the client opens by a message of its own. */
	callback?: JSDialogCallback;
}

const decoder = new TextDecoder();

export class Inbox {
	/** Have arrived and wait for the next batch. */
	private waiting: MessageRecord[] = [];
	/** Came ahead of the document's first status, and wait until there is a layer that takes them. */
	private beforeLayer: MessageRecord[] = [];
	/** Wakes the batch. Unlike a timer it isn't slowed down while the page is in the background. */
	private readonly alarm = new MessageChannel();

	constructor(private readonly socket: Socket) {
		this.alarm.port1.onmessage = () => this.handleAll();
	}

	/** Called for each frame as it arrives. */
	take(frame: string | ArrayBuffer): void {
		const record = readFrame(frame);
		this.socket._logSocket('INCOMING', record.textMsg);
		try {
			// Tiles that went out of date are marked at once, ahead of everything that waits.
			if (this.socket._map._docLayer?.filterSlurpedMessage(record)) return;
		} catch (failure) {
			skip(record, failure);
			return;
		}
		this.waiting.push(record);
		if (this.waiting.length === 1) this.alarm.port2.postMessage(null);
	}

	/** Handles what has arrived so far. The tiles among it are decoded together. */
	handleAll(): void {
		const { _map: map } = this.socket;
		if (!this.waiting.length) return;
		const hasTiles = map._docLayer !== undefined;
		if (hasTiles) RenderManager.beginTransaction();
		for (let record = this.waiting.shift(); record; record = this.waiting.shift()) {
			try {
				this.socket._onServerMessage(record);
			} catch (failure) {
				skip(record, failure);
			}
		}
		if (hasTiles) RenderManager.endTransaction();
		map.fire('messagesdone');
	}

	keepForLayer(record: MessageRecord): void {
		this.beforeLayer.push(record);
	}

	/** What was kept for the layer comes next, behind the message that brought it into being. */
	onLayer(...first: MessageRecord[]): void {
		this.waiting.unshift(...first, ...this.beforeLayer.splice(0));
	}

	/** The connection is given up: nothing more of it counts. */
	forget(): void {
		this.waiting = [];
		this.beforeLayer = [];
	}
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

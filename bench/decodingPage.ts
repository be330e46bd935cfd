/** The page's side of the decoding measurement: sends the same tiles to the client's worker and to a bare one. */

import type { TileWorkerAnswer, TileWorkerRequest } from '../src/app/tiles/tileWorker';
import { ratio } from './rounds';

/**
 * The tiles come as base64, as text that can be handed to the page, and are turned back into bytes
 * once, before anything is timed.
 */
export async function measure(encoded: string[]): Promise<number> {
	const tiles = encoded.map((tile) => Uint8Array.from(atob(tile), (character) => character.charCodeAt(0)));
	const client = new Worker(new URL('../src/app/tiles/tileWorker.ts', import.meta.url), { type: 'module' });
	const bare = new Worker(new URL('./bareDecoder.ts', import.meta.url), { type: 'module' });

	const decodeWithClient = async () => {
		const deltas = tiles.map((tile, i) => ({
			key: String(i),
			rawDelta: tile.slice(),
			isKeyframe: true,
			newestId: 1,
		}));
		const request: TileWorkerRequest = { message: 'endTransaction', deltas, tileSize: 256 };
		const answer: TileWorkerAnswer = await ask(
			client,
			request,
			deltas.map(({ rawDelta }) => rawDelta.buffer),
		);
		// Frees the pictures at once, since thousands of them could otherwise pile up until the
		// garbage collector comes.
		for (const { bitmap } of answer.deltas) bitmap!.close();
	};
	const decodeBare = async () => {
		// Copied within the measured work, as for the client, so that this cost is on both sides.
		const copies = tiles.map((tile) => tile.slice());
		const bitmaps: ImageBitmap[] = await ask(
			bare,
			copies,
			copies.map(({ buffer }) => buffer),
		);
		for (const bitmap of bitmaps) bitmap.close();
	};
	return ratio(decodeWithClient, decodeBare);
}

/**
 * Takes the next message of the worker as the answer, whatever it belongs to. The handlers are
 * replaced with each call, so a worker may only have one question open at a time.
 */
function ask<Answer>(worker: Worker, message: unknown, transfer: Transferable[]): Promise<Answer> {
	return new Promise((resolve, reject) => {
		worker.onmessage = ({ data }) => resolve(data);
		worker.onerror = ({ message }) => reject(new Error(message));
		worker.postMessage(message, transfer);
	});
}

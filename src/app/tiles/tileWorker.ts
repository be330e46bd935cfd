/** A background worker: decodes the tiles that the tile manager sends it, in the order in which they come. */

import { sampleTile } from './sampleTile';
import { type DecodedTile, TileDecoder, type TileToDecode } from './TileDecoder';
import { loadZstandard } from './zstandard';

/** Page to worker. */
export type TileWorkerRequest =
	| { message: 'endTransaction'; deltas: TileToDecode[]; tileSize: number }
	/** The tiles that will get further deltas; the others can be forgotten. */
	| { message: 'trimImageCache'; cachedTiles: string[] };

/** Worker to page: one for each "endTransaction". */
export interface TileWorkerAnswer {
	message: 'endTransaction';
	deltas: DecodedTile[];
}

const zstandard = loadZstandard();
let decoder: TileDecoder | undefined;
/** The end of the work taken on so far. */
let done: Promise<void> = Promise.resolve();

addEventListener('message', ({ data }: MessageEvent<TileWorkerRequest>) => {
	// A worker that can't decode at all says so, and the page does it.
	done = done.then(() => handle(data)).catch(reportError);
});

// What goes wrong here is reported with the first tiles: earlier, nobody might listen yet.
warmUp().catch(() => {});

/** Code is compiled when it first runs. This way that has happened by the time that the document's tiles come. */
async function warmUp(): Promise<void> {
	const sample = new TileDecoder(await zstandard, 256);
	for (let i = 0; i < 3; i++) {
		const request = { key: '', rawDelta: sampleTile(), isKeyframe: true, newestId: 1 };
		for (const { bitmap } of await sample.decode([request])) bitmap?.close();
	}
}

async function handle(request: TileWorkerRequest): Promise<void> {
	if (request.message === 'trimImageCache') {
		decoder?.retain(request.cachedTiles);
		return;
	}
	decoder ??= new TileDecoder(await zstandard, request.tileSize);
	const deltas = await decoder.decode(request.deltas);
	const answer: TileWorkerAnswer = { message: 'endTransaction', deltas };
	postMessage(answer, { transfer: deltas.flatMap(({ bitmap }) => bitmap ?? []) });
}

/** A background worker: decodes the tiles that the tile manager sends it, in the order in which they come. */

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
	done = done.then(() => handle(data));
});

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

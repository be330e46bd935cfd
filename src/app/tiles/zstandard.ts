/** Decompresses Zstandard frames, also several in a row, with WebAssembly. */

import { ZSTDDecoder } from 'zstddec';
import { BrokenTileError } from './CanvasTileUtils';

/** Throws on input that isn't Zstandard, or that a tile can't be made of. */
export type Decompress = (compressed: Uint8Array) => Uint8Array;

/**
 * Far more than a tile with its deltas has. The decoder gets this as the room for its output, as it would
 * believe a broken frame's own word on its size and write over its memory.
 */
const MAX_SIZE = 4 * 1024 * 1024;

/** Fails where WebAssembly can't run. */
export async function loadZstandard(): Promise<Decompress> {
	const decoder = new ZSTDDecoder();
	await decoder.init();
	return (compressed) => {
		const decompressed = decoder.decode(compressed, MAX_SIZE);
		if (!decompressed.length) throw new BrokenTileError('Broken compression, or too much for a tile');
		return decompressed;
	};
}

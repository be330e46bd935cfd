/**
 * Decompresses Zstandard frames, also several in a row, with WebAssembly. Only the workers load this: it is
 * ten times the size of the script decoder that serves where WebAssembly can't run.
 */

import { decompress as decompressByScript } from 'fzstd';
import { ZSTDDecoder } from 'zstddec';

/** Throws on input that isn't Zstandard. */
export type Decompress = (compressed: Uint8Array) => Uint8Array;

/**
 * Far more than a tile with its deltas has. The decoder gets this as the room for its output, as it would
 * believe a broken frame's own word on its size and write over its memory.
 */
const MAX_SIZE = 4 * 1024 * 1024;

export async function loadZstandard(): Promise<Decompress> {
	const decoder = new ZSTDDecoder();
	try {
		await decoder.init();
	} catch {
		return decompressByScript;
	}
	return (compressed) => {
		const decompressed = decoder.decode(compressed, MAX_SIZE);
		// Nothing means an error or more than fits; the script decoder tells which.
		return decompressed.length ? decompressed : decompressByScript(compressed);
	};
}

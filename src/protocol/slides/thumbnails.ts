/**
 * Small pictures of a source's slides, as drawing primitives with all that they need. They are asked for as pictures are;
 * a server may answer with either. What follows "zstdvectorthumbnail:" is this as JSON, compressed by Zstandard.
 */

import type { VectorEntry } from '../vectors/pages';

export interface VectorSlide {
	/** Twips. */
	width: number;
	height: number;
	/** From back to front, the page itself first. */
	objects: VectorEntry[];
	/** By what the primitives name them; as `data:` addresses. */
	pictures?: { checksum: number; address: string }[];
	fonts?: { fontId: string; address: string }[];
}

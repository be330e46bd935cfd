/** The geometry of 3D objects on the GPU. Objects of the same shape share it, and it outlives turns, moves and zooms. */

import type { Box3D } from '../../../geometry/scenes/Box3D';
import type { MadeGeometry } from '../../../geometry/scenes/madeGeometry';

export interface KeptGeometry {
	/** None where there is nothing to draw, or no room for it. */
	buffer?: WebGLBuffer;
	/** Of corners, or of pieces of tubes. */
	count: number;
	size: number;
	tubes: boolean;
	radius: number;
	box: Box3D;
	/** When the last drawing began that used it. */
	usedAt: number;
	bytes: number;
}

/** Milliseconds since it was last drawn. */
export const keptFor = 60_000;
export const keptBytes = 64 * 1024 * 1024;

export class GeometryStore {
	/** From the one that was made first. */
	private readonly kept = new Map<string, KeptGeometry>();

	constructor(private readonly gl: WebGL2RenderingContext) {}

	take(key: string, now: number, make: () => MadeGeometry): KeptGeometry {
		const known = this.kept.get(key);
		if (known) {
			known.usedAt = now;
			return known;
		}
		const { gl } = this;
		const { values, size, tubes, radius, box } = make();
		const buffer = values.length ? gl.createBuffer() : undefined;
		if (buffer) {
			gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
			gl.bufferData(gl.ARRAY_BUFFER, values, gl.STATIC_DRAW);
		}
		const bytes = buffer ? values.byteLength : 0;
		const entry = { buffer, count: values.length / size, size, tubes, radius, box, usedAt: now, bytes };
		this.kept.set(key, entry);
		return entry;
	}

	forget(picks: (entry: KeptGeometry) => boolean): void {
		for (const [key, entry] of this.kept) {
			if (!picks(entry)) continue;
			if (entry.buffer) this.gl.deleteBuffer(entry.buffer);
			this.kept.delete(key);
		}
	}

	forgetUnused(now: number): void {
		this.forget(({ usedAt }) => now - usedAt > keptFor);
	}

	/** What the drawing needs that began now stays, however much that is. */
	keepWithinLimit(now: number): void {
		let bytes = 0;
		for (const entry of this.kept.values()) bytes += entry.bytes;
		if (bytes <= keptBytes) return;
		const gone = new Set<KeptGeometry>();
		const others = [...this.kept.values()].filter(({ usedAt }) => usedAt !== now);
		for (const entry of others.sort((one, other) => one.usedAt - other.usedAt)) {
			if (bytes <= keptBytes) break;
			gone.add(entry);
			bytes -= entry.bytes;
		}
		this.forget((entry) => gone.has(entry));
	}
}

/** Finds the pictures and fonts that objects use. */

import type { VectorEntry } from '../../protocol/vectors/pages';
import type { GraphicFill, Primitive, RunPrimitive, Transparence } from '../../protocol/vectors/primitives';
import { GraphicResource } from './GraphicResource';

/** A picture that lies on a body in space. */
interface Textured {
	fill?: { fillGraphic?: GraphicFill };
}

export class VectorResourceWalker {
	/** Both sets are filled. */
	constructor(
		private readonly checksums: Set<number>,
		private readonly fontIds: Set<string>,
	) {}

	walkObjects(objects: Iterable<VectorEntry>): void {
		for (const entry of objects) {
			this.walkPrimitives(entry.primitives);
			this.walkPrimitives(entry.aids);
			this.walkTextures((entry as { primitives3D?: unknown }).primitives3D);
		}
	}

	/** Whatever is no list of primitives holds none: it comes as the server sent it. */
	walkPrimitives(primitives: unknown): void {
		if (!Array.isArray(primitives)) return;
		for (const primitive of primitives as (Primitive | null)[]) {
			if (!primitive) continue;
			if (GraphicResource.is(primitive)) this.checksums.add(primitive.checksum);
			this.addFill((primitive as { fillGraphic?: GraphicFill }).fillGraphic);
			const { fontId, decorations, decorationsInTextColor } = primitive as RunPrimitive;
			if (typeof fontId === 'string') this.fontIds.add(fontId);
			// A number where all of it is as transparent.
			this.walkPrimitives((primitive as Transparence).transparence);
			this.walkPrimitives(primitive.children);
			this.walkPrimitives(decorations);
			this.walkPrimitives(decorationsInTextColor);
			this.walkTextures((primitive as { primitives3D?: unknown }).primitives3D);
		}
	}

	private walkTextures(bodies: unknown): void {
		if (!Array.isArray(bodies)) return;
		for (const body of bodies as (Textured | null)[]) this.addFill(body?.fill?.fillGraphic);
	}

	private addFill(fill: GraphicFill | undefined): void {
		if (typeof fill?.checksum === 'number') this.checksums.add(fill.checksum);
	}
}

/** What turns the colours below it: white gives their opposite, black leaves them. */

import type { Invert } from '../../protocol/vectors/primitives';
import type { Context } from '../canvases';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { type EffectRegion, VectorScratchCanvases } from './VectorScratchCanvases';

export const inverts = {
	/** The children's colours are measures: no dark view changes them. */
	_renderInvert(this: VectorPrimitiveRenderer, context: Context, invert: Invert): void {
		const drawPlainly = this._childrenPainter(context, invert);
		this._withColorsAsGiven(() =>
			this._scratch.withEffectSlots(drawPlainly, (slot) => {
				const region = VectorScratchCanvases.effectRegion(context, invert.bounds, 0);
				if (!region) return;
				const content = this._renderToScratch(context, slot, invert.children, region);
				const below = content && pixelsOf(context, region);
				if (!below) {
					drawPlainly();
					return;
				}
				const pixels = content.getImageData(0, 0, region.width, region.height);
				_xorOnto(pixels.data, below.data);
				content.putImageData(pixels, 0, 0);
				this._scratch.drawOnto(context, content, region);
			}),
		);
	},
};

/** Nothing where the browser keeps them to itself, since a picture of another origin is among them. */
function pixelsOf(context: Context, { x, y, width, height }: EffectRegion): ImageData | undefined {
	try {
		return context.getImageData(x, y, width, height);
	} catch {
		return undefined;
	}
}

/** Both are RGBA bytes that aren't premultiplied. The content becomes what has to be laid on the target. */
export function _xorOnto(content: Uint8ClampedArray, target: Uint8ClampedArray): void {
	for (let at = 0; at < content.length; at += 4) {
		if (content[at + 3]) {
			for (let channel = at; channel < at + 3; channel++) content[channel] ^= target[channel];
			content[at + 3] = target[at + 3];
		}
	}
}

export const invertKinds = [
	kind<Invert>('invert', {
		ownsChildren: true,
		draw: (renderer, context, invert) => renderer._renderInvert(context, invert),
	}),
];

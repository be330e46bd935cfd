/** Subtrees that let through what is behind them: evenly, by the brightness of a mask, or outside of a path. */

import type {
	Mask,
	Primitive,
	RunPrimitive,
	Transparence,
	UnifiedTransparence,
} from '../../protocol/vectors/primitives';
import { type Context, keepState, pathOf } from '../canvases';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { type EffectRegion, VectorScratchCanvases } from './VectorScratchCanvases';

export const transparences = {
	/** All of it as one sheet: where parts overlap, they don't show through each other. */
	_renderUnifiedTransparence(
		this: VectorPrimitiveRenderer,
		context: Context,
		primitive: UnifiedTransparence,
	): void {
		const { transparence = 0, bounds, children = [] } = primitive;
		const opacity = 1 - transparence;
		const drawDirectly = () =>
			keepState(context, () => {
				context.globalAlpha *= opacity;
				this._renderChildren(context, primitive);
			});
		if (_drawsAtMostOne(children)) {
			drawDirectly();
			return;
		}
		this._scratch.withEffectSlots(drawDirectly, (slot) => {
			const region = VectorScratchCanvases.effectRegion(context, bounds, 0);
			if (!region) return;
			const sheet = this._renderToScratch(context, slot, children, region);
			if (sheet) this._scratch.drawOnto(context, sheet, region, opacity);
			else drawDirectly();
		});
	},

	/** What is white in the mask is clear, what is black stays as it is. Without a mask nothing shows. */
	_renderTransparence(this: VectorPrimitiveRenderer, context: Context, primitive: Transparence): void {
		const { transparence: mask, bounds, children } = primitive;
		if (!mask?.length) return;
		const drawPlainly = this._childrenPainter(context, primitive);
		this._scratch.withEffectSlots(drawPlainly, (slot) => {
			const region = VectorScratchCanvases.effectRegion(context, bounds, 0);
			if (!region) return;
			const content = this._renderToScratch(context, slot, children, region);
			const brightness = content && this._renderTransparenceMask(context, slot + 1, mask, region);
			if (!brightness) {
				drawPlainly();
				return;
			}
			const pixels = content.getImageData(0, 0, region.width, region.height);
			_applyLuminanceMask(pixels.data, brightness.getImageData(0, 0, region.width, region.height).data);
			content.putImageData(pixels, 0, 0);
			this._scratch.drawOnto(context, content, region);
		});
	},

	/** Its colours are measures, so no dark view changes them, and all of it counts for a single paragraph too. */
	_renderTransparenceMask(
		this: VectorPrimitiveRenderer,
		target: Context,
		slot: number,
		mask: readonly Primitive[],
		region: EffectRegion,
	): Context | undefined {
		const apart = this._scratch.slotContext(slot, region.width, region.height);
		if (!apart) return undefined;
		apart.fillStyle = '#FFFFFF';
		apart.fillRect(0, 0, region.width, region.height);
		VectorScratchCanvases.alignWith(apart, target, region);
		const filter = this._paragraphFilter;
		this._paragraphFilter = undefined;
		try {
			this._withColorsAsGiven(() =>
				this._drawsApart(target, apart, () => {
					for (const primitive of mask) this.renderPrimitive(apart, primitive);
				}),
			);
		} finally {
			this._paragraphFilter = filter;
		}
		return apart;
	},

	_renderMask(this: VectorPrimitiveRenderer, context: Context, mask: Mask): void {
		keepState(context, () => {
			if (typeof mask.clip === 'string') context.clip(pathOf(mask, mask.clip), 'evenodd');
			this._renderChildren(context, mask);
		});
	},
};

/** Both are RGBA bytes that aren't premultiplied, of equally many pixels. */
export function _applyLuminanceMask(content: Uint8ClampedArray, mask: Uint8ClampedArray): void {
	for (let at = 0; at < content.length; at += 4) {
		const luminance = 0.2125 * mask[at] + 0.7154 * mask[at + 1] + 0.0721 * mask[at + 2];
		content[at + 3] = Math.floor(content[at + 3] * (1 - luminance / 255) + 0.5);
	}
}

/** Whether no more than one thing is drawn: such a thing can be laid down see-through without drawing it apart. */
export function _drawsAtMostOne(primitives: readonly Primitive[]): boolean {
	let left = 1;
	const count = (list: readonly Primitive[]): boolean =>
		list.every((primitive) => {
			if (!primitive) return true;
			if (primitive.children?.length) return count(primitive.children);
			return !isLaidInLayers(primitive) && left-- > 0;
		});
	return count(primitives);
}

const layered = new Set(['textDecoratedPortion', 'fillHatch', 'polyPolygonHatch']);

/** Letters with an outline, a shadow or lines, and hatches on a ground, are painted over each other. */
function isLaidInLayers(primitive: Primitive): boolean {
	const { outline, shadow, relief, highlight } = primitive as RunPrimitive;
	return layered.has(primitive.type) || !!(outline || shadow || relief || highlight?.path);
}

export const transparenceKinds = [
	kind<UnifiedTransparence>('unifiedTransparence', {
		ownsChildren: true,
		draw: (renderer, context, primitive) => renderer._renderUnifiedTransparence(context, primitive),
	}),
	kind<Transparence>('transparence', {
		ownsChildren: true,
		draw: (renderer, context, primitive) => renderer._renderTransparence(context, primitive),
	}),
	kind<Mask>('mask', {
		ownsChildren: true,
		draw: (renderer, context, mask) => renderer._renderMask(context, mask),
	}),
];

/** Subtrees whose colours the engine changes. */

import type { ModifiedColor, Primitive, RangeValues } from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../canvases';
import { type EffectRegion, VectorScratchCanvases } from '../effects/VectorScratchCanvases';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { VectorColorFilters } from './VectorColorFilters';
import { applyToPixels, changesColors } from './VectorColorModifiers';

/**
 * Each method declares the renderer as its `this` and relies on its scratch canvases, colour
 * filters and `renderPrimitive`, so none works when called detached from one.
 */
export const modifiedColors = {
	_renderModifiedColor(this: VectorPrimitiveRenderer, context: Context, primitive: ModifiedColor): void {
		const { children, modifier, bounds } = primitive;
		if (!children?.length) return;
		// Draws the children with their colours unchanged: for a modifier without effect, and as
		// the way out where no scratch canvas can be had.
		const drawPlainly = this._childrenPainter(context, primitive);
		if (modifier === 'gray') {
			this._renderGrayOrInvert(context, children, bounds, false);
		} else if (modifier === 'invert') {
			// Its colours turn over once. Those of a dark view would turn light again.
			this._withColorsAsGiven(() => this._renderGrayOrInvert(context, children, bounds, true));
		} else if (!changesColors(primitive)) {
			// A modifier without steps, such as a gamma of 1 or a `saturate` without nine numbers,
			// needs no scratch canvas.
			drawPlainly();
		} else {
			this._scratch.withEffectSlots(drawPlainly, (slot) => {
				const region = VectorScratchCanvases.effectRegion(context, bounds, 0);
				if (!region) return;
				const content = this._renderToScratch(context, slot, children, region);
				if (content) this._drawModified(context, content, region, primitive);
				else drawPlainly();
			});
		}
	},

	_drawModified(
		this: VectorPrimitiveRenderer,
		context: Context,
		content: Context,
		region: EffectRegion,
		modifier: ModifiedColor,
	): void {
		// Three ways, cheapest first: a fill for `replace` and `interpolate`, an SVG filter on a
		// canvas of the page, and pixels read back for the rest.
		const canFilter = !_modifiesByCompositing(modifier) && VectorColorFilters.canChangeColors(context);
		const filter = canFilter ? this._colorFilters.filterFor([modifier]) : undefined;
		keepState(context, () => {
			if (filter) context.filter = this._composeFilter(context, filter);
			else _modifyScratch(content, modifier);
			// With a filter the colours change during this drawing and the scratch stays as it
			// was; without one the scratch has already been changed in place.
			this._scratch.drawOnto(context, content, region);
		});
	},

	_renderGrayOrInvert(
		this: VectorPrimitiveRenderer,
		context: Context,
		children: readonly Primitive[],
		bounds: RangeValues | undefined,
		invert: boolean,
	): void {
		// The way without scratch canvases: the context's own filter changes the children as they
		// are drawn.
		const drawFiltered = () =>
			keepState(context, () => {
				// On a canvas without filters the property would be an ordinary one, which nobody puts back.
				if (VectorColorFilters.canFilter(context)) {
					context.filter = this._composeFilter(context, invert ? 'invert(1)' : 'grayscale(1)');
				}
				for (const child of children) this.renderPrimitive(context, child);
			});
		this._scratch.withEffectSlots(drawFiltered, (slot) => {
			if (!this._renderModifiedOnScratch(context, slot, children, bounds, invert)) drawFiltered();
		});
	},

	/** By ways of mixing alone, which every canvas has: no pixel is read back. False without canvases. */
	_renderModifiedOnScratch(
		this: VectorPrimitiveRenderer,
		context: Context,
		slot: number,
		children: readonly Primitive[],
		bounds: RangeValues | undefined,
		invert: boolean,
	): boolean {
		const region = VectorScratchCanvases.effectRegion(context, bounds, 0);
		// Without a region this counts as done, since false would make the caller draw the
		// children after all.
		if (!region) return true;
		const { width, height } = region;
		const content = this._renderToScratch(context, slot, children, region);
		const colors = this._scratch.slotContext(slot + 1, width, height);
		const alpha = this._scratch.slotContext(slot + 2, width, height);
		if (!content || !colors || !alpha) return false;
		const fill = (target: Context, color: string, mode: GlobalCompositeOperation) => {
			target.globalCompositeOperation = mode;
			target.fillStyle = color;
			target.fillRect(0, 0, width, height);
		};
		const draw = (target: Context, source: Context, mode: GlobalCompositeOperation) => {
			target.globalCompositeOperation = mode;
			target.drawImage(source.canvas, 0, 0);
		};
		keepState(colors, () =>
			keepState(alpha, () => {
				// The colours times their alpha, and the alpha as a grey; both opaque.
				fill(colors, '#000000', 'source-over');
				draw(colors, content, 'source-over');
				draw(alpha, content, 'source-over');
				fill(alpha, '#FFFFFF', 'source-in');
				fill(alpha, '#000000', 'destination-over');
				// The difference of alpha and colour times alpha is the inverted colour times
				// alpha. A channel of 0.8 at alpha 0.5 is held as 0.4, and 0.5 - 0.4 gives 0.1.
				if (invert) draw(colors, alpha, 'difference');
				else fill(colors, '#808080', 'saturation');
				// Dodging divides by 1 less what is drawn, here by the alpha: the plain colour comes back.
				fill(alpha, '#FFFFFF', 'difference');
				// In the same example 0.1 is divided by 1 - 0.5, which gives 0.2, the inverse of
				// 0.8.
				draw(colors, alpha, 'color-dodge');
				// Up to here the canvas is opaque all over. This gives back the alpha of the
				// content, without which a full rectangle would cover what lies behind.
				draw(colors, content, 'destination-in');
			}),
		);
		this._scratch.drawOnto(context, colors, region);
		return true;
	},

	/** Filters run from left to right, and the innermost has to be first. */
	_composeFilter(this: VectorPrimitiveRenderer, { filter: active }: Context, filter: string): string {
		// Setting `filter` replaces the active one, so both are joined: `invert(1)` within
		// `blur(2px)` becomes `invert(1) blur(2px)`. A `none` can't stand in such a list, and the
		// canvas would ignore the whole value.
		return active && active !== 'none' ? `${filter} ${active}` : filter;
	},
};

/** A plain fill does it. */
export function _modifiesByCompositing({ modifier }: ModifiedColor): boolean {
	return modifier === 'replace' || modifier === 'interpolate';
}

/**
 * Changes the scratch in place and keeps its alpha in either branch.
 */
export function _modifyScratch(content: Context, modifier: ModifiedColor): void {
	const { width, height } = content.canvas;
	keepState(content, () => {
		// `fillRect` follows the transform left from drawing the children; only without it do
		// width and height cover the whole canvas.
		content.setTransform(1, 0, 0, 1, 0, 0);
		if (_modifiesByCompositing(modifier)) {
			const { color, value = 0 } = modifier;
			const mixes = modifier.modifier === 'interpolate';
			// `value` is the share of the old colour that stays, as in `towards`: 0.25 fills with
			// an alpha of 0.75, and black over a channel of 0.8 leaves 0.2.
			content.globalAlpha = mixes ? 1 - Math.min(Math.max(value, 0), 1) : 1;
			// Both modes paint only where there is content. `source-in` would multiply the alpha
			// of a translucent fill into the content, so mixing needs `source-atop`.
			content.globalCompositeOperation = mixes ? 'source-atop' : 'source-in';
			// One that can't be read leaves the black.
			content.fillStyle = '#000000';
			if (color) content.fillStyle = color;
			content.fillRect(0, 0, width, height);
		} else {
			// `getImageData` gives colours not multiplied by their alpha, which is what the steps
			// expect.
			const pixels = content.getImageData(0, 0, width, height);
			applyToPixels(pixels.data, [modifier]);
			content.putImageData(pixels, 0, 0);
		}
	});
}

/**
 * The children are drawn by `_renderModifiedColor` itself; without `ownsChildren` they would
 * follow once more in their old colours.
 */
export const modifiedColorKinds = [
	kind<ModifiedColor>('modifiedColor', {
		ownsChildren: true,
		draw: (renderer, context, primitive) => renderer._renderModifiedColor(context, primitive),
	}),
];

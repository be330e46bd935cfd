/** Shadows and glows: the shape of an object in one colour, softened. The object itself is drawn by others. */

import type { Glow, MatrixValues, Primitive, RangeValues, Shadow } from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../canvases';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { VectorScratchCanvases } from './VectorScratchCanvases';

/** In device pixels: what is smaller can't be seen. */
export const VISIBLE_SPREAD = 0.5;

const BLACK = '#000000';

/** Lengths are device pixels. */
interface ColoredBlur {
	color: string;
	deviation: number;
	grow?: number;
	opacity?: number;
	matrix?: MatrixValues;
}

export const silhouettes = {
	_renderShadow(this: VectorPrimitiveRenderer, context: Context, shadow: Shadow): void {
		const { color = BLACK, blur = 0, matrix, bounds, children } = shadow;
		const deviation = this._blurDeviation(blur * VectorScratchCanvases.pixelsPerUnit(context));
		this._renderColoredBlur(context, children, bounds, { color, deviation, matrix });
	},

	/** Full along the object's outline, half at half the radius. */
	_renderGlow(this: VectorPrimitiveRenderer, context: Context, glow: Glow): void {
		const { color = BLACK, radius = 0, transparency = 0, bounds, children } = glow;
		const grow = (radius * VectorScratchCanvases.pixelsPerUnit(context)) / 2;
		const deviation = this._blurDeviation(grow);
		this._renderColoredBlur(context, children, bounds, {
			color,
			deviation,
			grow,
			opacity: 1 - transparency,
		});
	},

	/** Nothing is painted where there is no canvas for it. */
	_renderColoredBlur(
		this: VectorPrimitiveRenderer,
		target: Context,
		children: readonly Primitive[] | undefined,
		bounds: RangeValues | undefined,
		{ color, deviation, grow = 0, opacity = 1, matrix }: ColoredBlur,
	): void {
		this._scratch.withEffectSlots(undefined, (slot) => {
			const spread = grow + this._blurReach(deviation);
			const region = VectorScratchCanvases.effectRegion(target, bounds, spread);
			const shape = region && this._renderToScratch(target, slot, children, region, matrix);
			if (!shape) return;
			if (grow >= VISIBLE_SPREAD) _dilateScratch(shape, grow);
			const blurred = this._scratch.slotContext(slot + 1, region.width, region.height);
			if (!blurred) return;
			_drawBlurredSilhouette(blurred, shape.canvas, color, deviation);
			this._scratch.drawOnto(target, blurred, region, opacity);
		});
	},
};

/**
 * Every canvas can soften the shadows of what it draws, while filters are missing in some. The source itself is drawn
 * beside the canvas, and only its shadow falls onto it.
 */
export function _drawBlurredSilhouette(
	context: Context,
	source: HTMLCanvasElement,
	color: string,
	deviation: number,
): void {
	keepState(context, () => {
		context.setTransform(1, 0, 0, 1, 0, 0);
		context.shadowColor = color;
		// A canvas takes it as two standard deviations.
		context.shadowBlur = 2 * deviation;
		context.shadowOffsetX = source.width;
		context.drawImage(source, -source.width, 0);
	});
}

/** What is drawn grows by the radius on every side, in device pixels. */
export function _dilateScratch(scratch: Context, radius: number): void {
	const steps = Math.min(32, Math.max(8, Math.ceil((Math.PI * radius) / 2)));
	// Each copy carries those before it, so the moves add up to the radius in every direction.
	const offset = (Math.PI * radius) / steps;
	keepState(scratch, () => {
		scratch.setTransform(1, 0, 0, 1, 0, 0);
		for (let step = 0; step < steps; step++) {
			const angle = (2 * Math.PI * step) / steps;
			scratch.drawImage(scratch.canvas, Math.cos(angle) * offset, Math.sin(angle) * offset);
		}
	});
}

export const silhouetteKinds = [
	kind<Shadow>('shadow', {
		ownsChildren: true,
		draw: (renderer, context, shadow) => renderer._renderShadow(context, shadow),
	}),
	kind<Glow>('glow', {
		ownsChildren: true,
		isObjectDrawing: true,
		draw: (renderer, context, glow) => renderer._renderGlow(context, glow),
	}),
];

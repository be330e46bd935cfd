/** The mirrored copy of an object, which fades with its distance. The object itself is drawn by others. */

import { Range2D } from '../../geometry/Range2D';
import type { Reflection } from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../canvases';
import { kind } from '../kind';
import { VectorColorFilters } from '../pictures/VectorColorFilters';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { VectorImageBlur } from './VectorImageBlur';
import { type EffectRegion, VectorScratchCanvases } from './VectorScratchCanvases';

/** More would take too long pixel by pixel: a larger one is blurred at a smaller size. */
const MAX_BLURRED_REFLECTION_PIXELS = 250_000;

/**
 * Runs with the renderer as `this`, through which it reaches the scratch canvases and
 * `_renderToScratch`.
 */
export const reflections = {
	/** Nothing is painted where there is no canvas for it. */
	_renderReflection(this: VectorPrimitiveRenderer, context: Context, reflection: Reflection): void {
		const { blur = 0, matrix, bounds, children } = reflection;
		const range = Range2D.fromArray(reflection.range);
		if (!range || !children) return;
		this._scratch.withEffectSlots(undefined, (slot) => {
			const radius = blur * VectorScratchCanvases.pixelsPerUnit(context);
			// Half the radius, not the third that `_blurDeviation` gives for shadows: a blur of 8
			// pixels gives 4. Below one pixel there is no blur at all.
			const deviation = radius >= 1 ? radius / 2 : 0;
			const region = VectorScratchCanvases.effectRegion(context, bounds, this._blurReach(deviation));
			if (!region) return;
			const isFiltered = VectorColorFilters.canFilter(context);
			// Only the blur by pixel works at a smaller size; with a filter, or without a blur,
			// the scale stays 1.
			const scale = deviation && !isFiltered ? _scaleForBlur(region) : 1;
			const content = this._renderToScratch(context, slot, children, region, matrix, scale);
			if (!content) return;
			// Fading comes before the blur, so that the hard cut at the ends of the range is
			// softened too.
			_fadeReflection(content, context, region, scale, range, reflection);
			// The content is already smaller, so the deviation shrinks with it: 4 becomes 2 at
			// half size.
			if (deviation && !isFiltered) blurPixels(content, deviation * scale);
			keepState(context, () => {
				// `drawOnto` keeps the target's filter, so it applies to the whole picture at
				// once, and `keepState` takes it off again.
				if (deviation && isFiltered) {
					context.filter = this._composeFilter(context, `blur(${deviation}px)`);
				}
				this._scratch.drawOnto(context, content, region, 1, scale);
			});
		});
	},
};

export function _scaleForBlur({ width, height }: EffectRegion): number {
	// The root is there because both sides shrink: 1000 by 1000 gives 0.5, hence 500 by 500.
	// `effectRegion` gives no empty region, so the area isn't zero.
	return Math.min(1, Math.sqrt(MAX_BLURRED_REFLECTION_PIXELS / (width * height)));
}

/** The range is where it shows on the page, so it isn't mirrored. Outside of it all is cleared. */
export function _fadeReflection(
	content: Context,
	target: Context,
	region: EffectRegion,
	scale: number,
	{ minX, minY, width, height }: Range2D,
	{ startPosition = 0, endPosition = 1, startTransparency = 1, endTransparency = 1 }: Reflection,
): void {
	const start = clamp(startPosition);
	// An end before the start moves up to it: 0.6 and 0.4 become a sudden step at 0.6.
	const end = Math.max(start, clamp(endPosition));
	const [first, last] = [startTransparency, endTransparency].map(
		(value) => `rgba(0,0,0,${1 - clamp(value)})`,
	);
	keepState(content, () => {
		// Replaces the mirroring transform that `_renderToScratch` left on the content.
		VectorScratchCanvases.alignWith(content, target, region, scale);
		const fade = content.createLinearGradient(0, minY, 0, minY + height);
		fade.addColorStop(0, first);
		fade.addColorStop(start, first);
		fade.addColorStop(end, last);
		fade.addColorStop(1, last);
		// Multiplies what is there by the fill's alpha, and clears what the fill doesn't touch.
		content.globalCompositeOperation = 'destination-in';
		content.fillStyle = fade;
		content.fillRect(minX, minY, width, height);
	});
}

function blurPixels(context: Context, deviation: number): void {
	const { width, height } = context.canvas;
	// Reads and writes go by canvas pixels whatever the transform, and the bytes aren't
	// premultiplied, as `blur` expects.
	const pixels = context.getImageData(0, 0, width, height);
	VectorImageBlur.blur(pixels.data, width, height, deviation);
	context.putImageData(pixels, 0, 0);
}

function clamp(value: number): number {
	return Math.min(Math.max(value, 0), 1);
}

export const reflectionKinds = [
	kind<Reflection>('reflection', {
		ownsChildren: true,
		draw: (renderer, context, reflection) => renderer._renderReflection(context, reflection),
	}),
];

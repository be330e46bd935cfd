/** The kinds that are filled with gradients. */

import type { FillGradient, GradientArea, SvgGradient } from '../../protocol/vectors/primitives';
import { kind } from '../kind';

/**
 * Ties each type of primitive to the method that paints it. The methods are called on `_gradients`
 * itself, because they reach their helpers through `this`.
 */
export const gradientKinds = [
	kind<FillGradient>('fillGradient', {
		isObjectDrawing: true,
		draw: ({ _gradients }, context, fill) => _gradients.renderFillGradient(context, fill),
	}),
	kind<GradientArea>('polyPolygonGradient', {
		isObjectDrawing: true,
		draw: ({ _gradients }, context, area) => _gradients.renderPolyPolygonGradient(context, area),
	}),
	kind<GradientArea>('polyPolygonAlphaGradient', {
		isObjectDrawing: true,
		draw: ({ _gradients }, context, area) => _gradients.renderPolyPolygonAlphaGradient(context, area),
	}),
	kind<SvgGradient>('svgLinearGradient', {
		// Unlike the three kinds above, the SVG ones don't set `isObjectDrawing`; a new kind has
		// to choose.
		draw: ({ _gradients }, context, area) => _gradients.renderSvgLinearGradient(context, area),
	}),
	kind<SvgGradient>('svgRadialGradient', {
		draw: ({ _gradients }, context, area) => _gradients.renderSvgRadialGradient(context, area),
	}),
];

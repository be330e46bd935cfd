/** The page itself: its background, shapes that show it through, and the small pictures of other pages. */

import { Matrix2D } from '../../geometry/Matrix2D';
import type {
	Backdrop,
	BackgroundColor,
	ColoredArea,
	FillGradient,
	HatchArea,
	PagePreview,
	PathData,
	Primitive,
	RangeValues,
	SlideBackgroundFill,
} from '../../protocol/vectors/primitives';
import { type Context, keepState, pathOf } from '../canvases';
import { documentBackground } from '../colors/VectorColors';
import { matrixOf } from '../effects/scratch';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';

/** What a page says of itself: its backdrop, and its background as primitives. */
export interface PageColors extends Backdrop {
	primitives?: readonly Primitive[];
}

export const page = {
	/** Takes the colours behind the objects, on which those of lines and text depend. */
	setUpPageColors(this: VectorPrimitiveRenderer, colors?: PageColors): void {
		this.setDocumentBackground(documentBackground());
		this.setPageBackdrop(colors?.backdrop, colors?.backdropTransparency);
		// One without a colour stands for the document's background.
		this._pageFills = (colors?.primitives ?? []).filter(
			(fill: BackgroundColor) => fill.type !== 'backgroundColor' || fill.color,
		);
	},

	_fillPage(this: VectorPrimitiveRenderer, context: Context, background: BackgroundColor): void {
		const { color, transparency = 0 } = background;
		keepState(context, () => {
			context.globalAlpha *= 1 - transparency;
			context.fillStyle = color ? this._surfaceColor(color) : this._documentBackground;
			context.fillRect(0, 0, this._slideWidth, this._slideHeight);
		});
	},

	/** Shows the page's fill where it lies on the page, wherever the shape is now. False without a page. */
	_fillWithPage(this: VectorPrimitiveRenderer, context: Context, shape: SlideBackgroundFill): boolean {
		const { path } = shape;
		const { _pageTransform: transform, _slideWidth: width, _slideHeight: height } = this;
		if (!transform || typeof path !== 'string') return false;
		if (!this._pageFills.length) return true;
		const area = `M${-width} ${-height}H${2 * width}V${2 * height}H${-width}Z`;
		keepState(context, () => {
			context.clip(pathOf(shape, path));
			// The page was noted on the first canvas. This may be one on which an effect is drawn.
			const toHere = matrixOf(transform).then(this._toTheTarget?.() ?? Matrix2D.IDENTITY);
			context.setTransform(...toHere.toArray());
			for (const fill of this._pageFills) {
				this.renderPrimitive(context, _overTheArea(fill, area, [-width, -height, 2 * width, 2 * height]));
			}
		});
		return true;
	},

	_drawPagePreview(this: VectorPrimitiveRenderer, context: Context, preview: PagePreview): void {
		const { _pageBackdrop: backdrop, _pageBackdropTransparency: transparency } = this;
		this.setPageBackdrop(preview.backdrop, preview.backdropTransparency);
		try {
			this._renderChildren(context, preview);
		} finally {
			this.setPageBackdrop(backdrop, transparency);
		}
	},
};

/** The fill, reaching over a larger area. What it is laid out on stays, so that it looks the same where it was. */
export function _overTheArea(fill: Primitive, area: PathData, range: RangeValues): Primitive {
	if (fill.type === 'backgroundColor') {
		const { color } = fill as BackgroundColor;
		return { type: 'polyPolygonColor', path: area, color } as ColoredArea;
	}
	const { path } = fill as ColoredArea;
	const { outputRange, definitionRange } = fill as FillGradient;
	const { hatch, bounds } = fill as HatchArea;
	return {
		...fill,
		...(typeof path === 'string' && { path: area }),
		...(outputRange && { outputRange: range, definitionRange: definitionRange ?? outputRange }),
		// Lines are drawn as far as these reach; other fills are laid out on them.
		...(hatch && bounds && { bounds: range, definitionRange: definitionRange ?? bounds }),
		...(fill.children && { children: fill.children.map((child) => _overTheArea(child, area, range)) }),
	};
}

export const pageKinds = [
	kind<BackgroundColor>('backgroundColor', {
		isObjectDrawing: true,
		draw: (renderer, context, background) => renderer._fillPage(context, background),
	}),
	kind<SlideBackgroundFill>('slideBackgroundFill', {
		draw: (renderer, context, shape) => renderer._fillWithPage(context, shape),
	}),
	kind<PagePreview>('pagePreview', {
		isObjectDrawing: true,
		ownsChildren: true,
		draw: (renderer, context, preview) => renderer._drawPagePreview(context, preview),
	}),
];

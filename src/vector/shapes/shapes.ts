/** Plain geometry: filled paths, lines, rectangles, points. */

import { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import type {
	ColoredArea,
	ColoredRectangle,
	Hairline,
	PointArray,
	Primitive,
	SingleLine,
	Stroke,
	Transform,
} from '../../protocol/vectors/primitives';
import { type Context, keepState, pathOf } from '../canvases';
import { matrixOf } from '../effects/scratch';
import { VectorScratchCanvases } from '../effects/VectorScratchCanvases';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';

/**
 * Looked up by whatever the primitive holds, hence the unknown keys. A value with no entry,
 * undefined included, becomes 'miter' in `_strokePath`.
 */
export const joins = new Map<unknown, CanvasLineJoin>([
	['round', 'round'],
	['bevel', 'bevel'],
]);
export const caps = new Map<unknown, CanvasLineCap>([
	['round', 'round'],
	['square', 'square'],
]);

export const shapes = {
	// Without a path or a colour nothing is drawn. Under the default even-odd rule an inner ring
	// becomes a hole whichever way it winds.
	_fillArea(this: VectorPrimitiveRenderer, context: Context, area: ColoredArea): void {
		const { path, color, transparency = 0, fillRule = 'evenodd' } = area;
		if (!path || !color) return;
		const fill = () => {
			context.fillStyle = this._fillColor(color);
			context.fill(pathOf(area, path), fillRule);
		};
		// Most are opaque. They leave their colour behind, which costs less than to put the state back.
		if (!(transparency > 0)) fill();
		else
			keepState(context, () => {
				// Multiplied rather than set, so that it adds to a fade already in force: a
				// transparency of 0.25 under an alpha of 0.5 gives 0.5 * 0.75 = 0.375.
				context.globalAlpha *= 1 - transparency;
				fill();
			});
	},

	// Join, cap and dashes must be back at the canvas defaults when this ends: `_strokeHairline`
	// sets none of them and would draw with those of the last stroke.
	_strokePath(this: VectorPrimitiveRenderer, context: Context, primitive: Stroke): void {
		const { path, line = {}, stroke } = primitive;
		if (!path) return;
		const dashes = [...(stroke?.dotDashArray ?? [])];
		context.strokeStyle = this._lineColor(line.color);
		// A width of 0 must become a hairline too, hence `||`. The canvas ignores a `lineWidth` of
		// 0 and would keep the width of the line before.
		context.lineWidth = line.width || this._hairlineWidth(context);
		context.lineJoin = joins.get(line.linejoin) ?? 'miter';
		context.lineCap = caps.get(line.linecap) ?? 'butt';
		context.setLineDash(dashes);
		context.stroke(pathOf(primitive, path));
		// Every line sets its own colour and width, but not these.
		context.lineJoin = 'miter';
		context.lineCap = 'butt';
		context.setLineDash([]);
	},

	/** A line that is a device pixel wide at each zoom. */
	_strokeHairline(
		this: VectorPrimitiveRenderer,
		context: Context,
		color: string | undefined,
		path: Path2D,
	): void {
		context.strokeStyle = this._lineColor(color);
		context.lineWidth = this._hairlineWidth(context);
		context.stroke(path);
	},

	// The width is in units of the transform in force, so ask for it after the transform is set.
	// With `_thinnest` at 1 and 2 pixels to a unit it is 0.5, which the canvas scales back to 1.
	_hairlineWidth(this: VectorPrimitiveRenderer, context: Context): number {
		return this._thinnest / VectorScratchCanvases.pixelsPerUnit(context);
	},

	_fillRectangle(this: VectorPrimitiveRenderer, context: Context, { bounds, color }: ColoredRectangle): void {
		const range = Range2D.fromArray(bounds);
		if (!range) return;
		context.fillStyle = this._fillColor(color);
		context.fillRect(range.minX, range.minY, range.width, range.height);
	},

	/** Each point is one device pixel, whatever the scale. */
	_drawPoints(this: VectorPrimitiveRenderer, context: Context, { points, color }: PointArray): void {
		if (!points?.length) return;
		// Read before the transform is reset below, since the points still need it to find their
		// pixels.
		const toDevice = matrixOf(context.getTransform());
		const side = Math.round(this._thinnest);
		keepState(context, () => {
			context.fillStyle = this._lineColor(color);
			context.setTransform(1, 0, 0, 1, 0, 0);
			// All points share one path and one fill. Under the default nonzero rule, points that
			// fall on each other stay filled, and a translucent colour isn't laid on twice.
			context.beginPath();
			for (const point of points) {
				const { x, y } = toDevice.apply(point.x, point.y);
				// Whole pixels keep the edges sharp: a point that lands at 10.4 starts at 10.
				context.rect(Math.round(x), Math.round(y), side, side);
			}
			context.fill();
		});
	},

	_drawLineWithHeads(this: VectorPrimitiveRenderer, context: Context, line: Primitive): void {
		const wasInLine = this._isInLine;
		this._isInLine = true;
		try {
			this._renderChildren(context, line);
		} finally {
			// Puts back the earlier value, not false, so a line within a line doesn't end the
			// outer one. It happens even when a child throws, or the flag would stay on for what
			// the renderer draws next.
			this._isInLine = wasInLine;
		}
	},

	_drawTransformed(this: VectorPrimitiveRenderer, context: Context, primitive: Transform): void {
		const matrix = Matrix2D.fromArray(primitive.matrix);
		// Without a usable matrix the children are still drawn, under the transform already in
		// force.
		if (!matrix) this._renderChildren(context, primitive);
		else
			keepState(context, () => {
				matrix.applyTo(context);
				this._renderChildren(context, primitive);
			});
	},
};

/**
 * Kept in a constant because its second entry is used again below, so that two type names share
 * one way of drawing.
 */
const fillsArea = kind<ColoredArea>('polyPolygonColor', {
	isObjectDrawing: true,
	draw: (renderer, context, area) => renderer._fillArea(context, area),
});
const strokes = kind<Stroke>('polygonStroke', {
	isObjectDrawing: true,
	draw: (renderer, context, line) => renderer._strokePath(context, line),
});

export const shapeKinds = [
	fillsArea,
	kind('polyPolygonRGBA', fillsArea[1]),
	strokes,
	kind('polyPolygonStroke', strokes[1]),
	kind('polygonStrokeArrow', {
		ownsChildren: true,
		draw: (renderer, context, line) => renderer._drawLineWithHeads(context, line),
	}),
	kind<Hairline>('polygonHairline', {
		isObjectDrawing: true,
		draw(renderer, context, line) {
			if (line.path) renderer._strokeHairline(context, line.color, pathOf(line, line.path));
		},
	}),
	kind<ColoredRectangle>('filledRectangle', {
		isObjectDrawing: true,
		draw: (renderer, context, rectangle) => renderer._fillRectangle(context, rectangle),
	}),
	kind<ColoredRectangle>('lineRectangle', {
		isObjectDrawing: true,
		draw(renderer, context, { bounds, color }) {
			const range = Range2D.fromArray(bounds);
			if (!range) return;
			const outline = new Path2D();
			outline.rect(range.minX, range.minY, range.width, range.height);
			renderer._strokeHairline(context, color, outline);
		},
	}),
	kind<SingleLine>('singleLine', {
		isObjectDrawing: true,
		// Missing coordinates count as 0: with only `endX` at 300, the line runs from 0,0 to
		// 300,0.
		draw(renderer, context, { startX = 0, startY = 0, endX = 0, endY = 0, color }) {
			const line = new Path2D();
			line.moveTo(startX, startY);
			line.lineTo(endX, endY);
			renderer._strokeHairline(context, color, line);
		},
	}),
	kind<PointArray>('pointArray', {
		isObjectDrawing: true,
		draw: (renderer, context, points) => renderer._drawPoints(context, points),
	}),
	kind<Transform>('transform', {
		ownsChildren: true,
		draw: (renderer, context, transform) => renderer._drawTransformed(context, transform),
	}),
];

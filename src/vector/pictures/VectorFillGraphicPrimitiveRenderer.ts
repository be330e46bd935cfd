/** Areas filled with a picture, stretched over them or laid like tiles. */

import { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import type { GraphicArea, GraphicFill, RangeValues } from '../../protocol/vectors/primitives';
import { type Context, canvases, keepState, pathOf } from '../canvases';
import { matrixOf } from '../effects/scratch';
import { VectorScratchCanvases } from '../effects/VectorScratchCanvases';
import type { Bitmap, BitmapLookup } from '../VectorPrimitiveRenderer';
import { decodedBitmap } from './pictures';

export class VectorFillGraphicPrimitiveRenderer {
	/** What is repeated is drawn on it first. */
	private cell?: HTMLCanvasElement;

	constructor(private readonly bitmapLookup: BitmapLookup) {}

	/** Over the range that the matrix makes of the unit square. */
	renderFillGraphic(context: Context, { fillGraphic, matrix: values, transparency }: GraphicArea): void {
		const matrix = Matrix2D.fromArray(values);
		const image = decodedBitmap(this.bitmapLookup, fillGraphic?.checksum);
		if (!fillGraphic || !matrix || !image) return;
		keepState(context, () => {
			letThrough(context, transparency);
			matrix.applyTo(context);
			this.fillUnitSquare(context, image, fillGraphic, fillGraphic.graphicRange);
		});
	}

	renderPolyPolygonGraphic(context: Context, primitive: GraphicArea): void {
		const { fillGraphic, path, bounds, definitionRange, transparency } = primitive;
		const area = Range2D.fromArray(bounds);
		const image = decodedBitmap(this.bitmapLookup, fillGraphic?.checksum);
		if (!fillGraphic || !path || !image || !area || !(area.width > 0 && area.height > 0)) return;
		keepState(context, () => {
			letThrough(context, transparency);
			context.clip(pathOf(primitive, path), 'evenodd');
			Matrix2D.fromRange(area).applyTo(context);
			const range = inTheArea(fillGraphic.graphicRange, Range2D.fromArray(definitionRange), area);
			this.fillUnitSquare(context, image, fillGraphic, range);
		});
	}

	private fillUnitSquare(
		context: Context,
		image: Bitmap,
		{ tiling, offsetX = 0, offsetY = 0 }: GraphicFill,
		range: RangeValues = [0, 0, 1, 1],
	): void {
		if (range.length < 4) return;
		const [left, top, right, bottom] = range;
		const [width, height] = [right - left, bottom - top];
		if (!(width > 0 && height > 0)) return;
		if (!tiling) {
			context.drawImage(image, left, top, width, height);
			return;
		}
		const toDevice = matrixOf(context.getTransform());
		const across = width * (toDevice.lengthOfXAxis() || 1);
		const down = height * (toDevice.lengthOfYAxis() || 1);
		if (across < 1 || down < 1) return;

		const pattern = this.patternOf(context, image, Math.ceil(across), Math.ceil(down), offsetX, offsetY);
		if (pattern) {
			const toTile = new DOMMatrix([width / Math.ceil(across), 0, 0, height / Math.ceil(down), left, top]);
			pattern.setTransform(toTile);
			context.fillStyle = pattern;
			context.fillRect(0, 0, 1, 1);
			return;
		}
		VectorScratchCanvases.clipToRange(context, new Range2D(0, 0, 1, 1));
		VectorScratchCanvases.iterateTiles(range, offsetX, offsetY, (x, y) => {
			context.drawImage(image, x, y, width, height);
		});
	}

	/**
	 * The tile, for the canvas to repeat: there may be a million of them. Where every other row or column is shifted,
	 * two tiles are repeated. None for tiles that are larger than the canvas, of which few are in sight.
	 */
	private patternOf(
		context: Context,
		image: Bitmap,
		width: number,
		height: number,
		offsetX: number,
		offsetY: number,
	): CanvasPattern | null {
		const cellWidth = offsetY ? 2 * width : width;
		const cellHeight = !offsetY && offsetX ? 2 * height : height;
		if (cellWidth > context.canvas.width || cellHeight > context.canvas.height) return null;
		this.cell ??= canvases.make(cellWidth, cellHeight);
		// Setting the size clears it, too.
		this.cell.width = cellWidth;
		this.cell.height = cellHeight;
		const cell = this.cell.getContext('2d');
		if (!cell) return null;
		cell.drawImage(image, 0, 0, width, height);
		if (offsetY) {
			const shift = fractionOf(offsetY) * height;
			cell.drawImage(image, width, shift, width, height);
			cell.drawImage(image, width, shift - height, width, height);
		} else if (offsetX) {
			const shift = fractionOf(offsetX) * width;
			cell.drawImage(image, shift, height, width, height);
			cell.drawImage(image, shift - width, height, width, height);
		}
		return context.createPattern(this.cell, 'repeat');
	}
}

/** The range as a part of the area, where it was given as a part of what the fill was made for. */
function inTheArea(
	range: RangeValues = [0, 0, 1, 1],
	definition: Range2D | undefined,
	area: Range2D,
): RangeValues {
	if (!definition || range.length < 4) return range;
	const { minX, minY, width, height } = definition;
	if (minX === area.minX && minY === area.minY && width === area.width && height === area.height)
		return range;
	const [left, top, right, bottom] = range;
	const across = (x: number) => (minX + x * width - area.minX) / area.width;
	const down = (y: number) => (minY + y * height - area.minY) / area.height;
	return [across(left), down(top), across(right), down(bottom)];
}

function letThrough(context: Context, transparency = 0): void {
	if (transparency > 0 && transparency <= 1) context.globalAlpha *= 1 - transparency;
}

function fractionOf(offset: number): number {
	return offset - Math.floor(offset);
}

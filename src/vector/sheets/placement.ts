/**
 * Gives the primitives of a block their places at a zoom: positions in cells become twips of the tiles, from the corner
 * of the block's first cell. Each cell begins on the pixel of its grid line, and letters keep their widths.
 */

import { Point } from '../../geometry/Point';
import type { SheetGeometry } from '../../geometry/sheet/SheetGeometry';
import type { LineValues, MatrixValues, Primitive, Transform } from '../../protocol/vectors/primitives';
import type {
	BlockLayers,
	BlockPart,
	CellPosition,
	CellPositionRange,
	IndexShift,
} from '../../protocol/vectors/sheets';
import type { PlacedBlock, PlacedRange, SheetBlock } from './blocks';
import { type CellMap, tavloCellMap, tavloCellStart, tavloIndexShift } from './cellMaps';
import { isTextRun, mirrorTextRun, tavloMirroredTextRuns } from './mirroredText';

export interface PlacementFrame {
	/** To twips of the tiles, on the sheet. */
	mapColumn: CellMap;
	mapRow: CellMap;
	/** Where a cell begins, in twips as printed. */
	printColumn(cell: number): number;
	printRow(cell: number): number;
	/** Where the block's first cell begins. */
	tileOrigin: { x: number; y: number };
	/** The twips of one. */
	pixel: number;
	/** The sheet runs from right to left. */
	mirrored: boolean;
}

/** The scales and the offsets of the transforms around a primitive. */
export interface PlacementAxes {
	a: number;
	d: number;
	e: number;
	f: number;
}

const identity: PlacementAxes = { a: 1, d: 1, e: 0, f: 0 };

const images = new Set(['bitmap', 'bitmapAlpha', 'graphic']);
const strokes = new Set(['polygonStroke', 'polyPolygonStroke']);
/** Those of areas are rectangles of cells here. */
const rectangles = ['bounds', 'range', 'outputRange', 'definitionRange', 'referenceRange'];

/** Nothing while the places of its first cell aren't known. `shifts` are those that the block doesn't know of. */
export function tavloPlacedBlock(
	block: SheetBlock,
	geometry: SheetGeometry,
	pixel: number,
	shifts: readonly Pick<IndexShift, 'axis' | 'at' | 'by'>[] = [],
	mirrored = false,
): PlacedBlock | undefined {
	const [columns, rows] = [geometry.getColumnsGeometry(), geometry.getRowsGeometry()];
	const [left, top] = [columns.getElementData(block.startColumn), rows.getElementData(block.startRow)];
	if (!left || !top) return undefined;
	const [columnNow, rowNow] = [tavloIndexShift(shifts, 'columns'), tavloIndexShift(shifts, 'rows')];
	const [mapColumn, mapRow] = [tavloCellMap(columns, pixel), tavloCellMap(rows, pixel)];
	const [printColumn, printRow] = [tavloCellStart(columns), tavloCellStart(rows)];
	const placer = new Placer({
		mapColumn: (cell, offset) => mapColumn(columnNow(cell).index, offset),
		mapRow: (cell, offset) => mapRow(rowNow(cell).index, offset),
		printColumn: (cell) => printColumn(columnNow(cell).index),
		printRow: (cell) => printRow(rowNow(cell).index),
		tileOrigin: new Point(left.startpos * pixel, top.startpos * pixel),
		pixel,
		mirrored,
	});
	const place = ({ version, content: { ink, layers } }: BlockPart): BlockPart<PlacedRange> => ({
		version,
		content: { ink: ink && placer.ink(ink), layers: layers && placedLayers(layers, placer) },
	});
	const { bounds, ink } = block.content;
	return {
		...block,
		borders: block.borders && place(block.borders),
		rows: new Map(
			[...block.rows]
				.filter(([row]) => !rowNow(row).removed)
				.map(([row, part]): [number, BlockPart<PlacedRange>] => [row, place(part)]),
		),
		content: { bounds: placer.range(identity, bounds), ink: ink && placer.ink(ink), layers: {} },
	};
}

export function tavloPlacedLayers(layers: BlockLayers, frame: PlacementFrame): BlockLayers {
	return placedLayers(layers, new Placer(frame));
}

function placedLayers(layers: BlockLayers, placer: Placer): BlockLayers {
	return Object.fromEntries(
		Object.entries(layers).map(([name, list]) => [
			name,
			placer.primitives(list, identity, name === 'borders'),
		]),
	);
}

type Fields = Record<string, unknown>;

export class Placer {
	constructor(private readonly frame: PlacementFrame) {}

	x({ a, e }: PlacementAxes, [cell, offset]: CellPosition): number {
		return (this.frame.mapColumn(cell, offset) - this.frame.tileOrigin.x - e) / a;
	}

	y({ d, f }: PlacementAxes, [cell, offset]: CellPosition): number {
		return (this.frame.mapRow(cell, offset) - this.frame.tileOrigin.y - f) / d;
	}

	range(axes: PlacementAxes, range: CellPositionRange): PlacedRange {
		const [x, y] = [this.x(axes, range.x), this.y(axes, range.y)];
		return { x, y, width: this.x(axes, range.right) - x, height: this.y(axes, range.bottom) - y };
	}

	printX([cell, offset]: CellPosition): number {
		return this.frame.printColumn(cell) + offset;
	}

	printY([cell, offset]: CellPosition): number {
		return this.frame.printRow(cell) + offset;
	}

	/** Columns lose what is less than a pixel, and letters don't: a long text reaches further than its cells. */
	ink(range: CellPositionRange): PlacedRange {
		const { x, y, width, height } = this.range(identity, range);
		return {
			x,
			y,
			width: Math.max(width, this.printX(range.right) - this.printX(range.x)),
			height: Math.max(height, this.printY(range.bottom) - this.printY(range.y)),
		};
	}

	/** Each coordinate is a position, as in "3:120". */
	path(axes: PlacementAxes, data: string): string {
		let placed = '';
		let isAcross = true;
		let isFirst = true;
		for (const [token] of data.matchAll(/[MLCZ]|[^\sMLCZ,]+/g)) {
			if (/[MLCZ]/.test(token)) {
				placed += token;
				isAcross = isFirst = true;
				continue;
			}
			const colon = token.indexOf(':');
			const position = [Number(token.slice(0, colon)), Number(token.slice(colon + 1))] as const;
			const place = isAcross ? this.x(axes, position) : this.y(axes, position);
			placed += `${isFirst ? '' : ' '}${rounded(place)}`;
			isAcross = !isAcross;
			isFirst = false;
		}
		return placed;
	}

	/** Where `borders` is true, lines are as wide as the tiles have them. */
	primitives(
		list: readonly Primitive[] | undefined,
		axes: PlacementAxes,
		borders: boolean,
	): Primitive[] | undefined {
		return list?.map((primitive) => this.primitive(primitive, axes, borders));
	}

	/** The source stays as it is. */
	primitive(source: Primitive, axes: PlacementAxes, borders: boolean): Primitive {
		const { type } = source;
		const { matrix } = source as { matrix?: readonly (number | CellPosition)[] };
		const isPlaced = matrix?.length === 6;
		if (type === 'transform' && isPlaced) return this.transform(source, matrix, axes, borders);

		const placed: Fields = { ...source };
		if (isPlaced) placed.matrix = this.matrix(type, matrix, axes);
		if (this.frame.mirrored && isTextRun(source)) mirrorTextRun(placed as unknown as Primitive);
		this.shapes(source as unknown as Fields, placed, axes);

		const { path, color } = placed as { path?: unknown; color?: string };
		if (borders && type === 'polyPolygonColor' && typeof path === 'string') {
			const line = this.thinBorderLine(path, color, axes);
			if (line) return line;
		}
		const line = placed.line as LineValues | undefined;
		if (borders && strokes.has(type) && line?.width) {
			const { pixel } = this.frame;
			const pixels = Math.max(1, Math.round((line.width * Math.abs(axes.a)) / pixel));
			placed.line = { ...line, width: (pixels * pixel) / Math.abs(axes.a) };
		}
		if (source.children) placed.children = this.primitives(source.children, axes, borders);
		// They go with the letters, wherever these are.
		for (const name of ['decorations', 'decorationsInTextColor']) {
			if (placed[name]) placed[name] = this.primitives(placed[name] as Primitive[], axes, false);
		}
		if (placed.highlight) {
			const highlight = { ...(placed.highlight as Fields) };
			this.shapes(placed.highlight as Fields, highlight, axes);
			placed.highlight = highlight;
		}
		return placed as unknown as Primitive;
	}

	private matrix(
		type: string,
		matrix: readonly (number | CellPosition)[],
		axes: PlacementAxes,
	): readonly unknown[] {
		const isImage = images.has(type);
		if (!isImage && !isTextRun({ type })) return matrix;
		const [a, b, c, d, e, f] = matrix;
		const [x, y] = [this.x(axes, e as CellPosition), this.y(axes, f as CellPosition)];
		// An upright picture names its other corner: it becomes as large as its cells.
		if (isImage && typeof a === 'object') {
			return [this.x(axes, a) - x, 0, 0, this.y(axes, d as CellPosition) - y, x, y];
		}
		return [a, b, c, d, x, y];
	}

	private transform(
		source: Primitive,
		matrix: readonly (number | CellPosition)[],
		axes: PlacementAxes,
		borders: boolean,
	): Transform {
		const [a, b, c, d, e, f] = matrix as MatrixValues;
		if (b === 0 && c === 0 && a !== 0 && d !== 0) {
			const inner = {
				a: axes.a * a,
				d: axes.d * d,
				e: axes.a * e + axes.e,
				f: axes.d * f + axes.f,
			};
			return { ...source, children: this.primitives(source.children, inner, borders) };
		}
		const [x, y] = matrix.slice(4) as CellPosition[];
		const children =
			this.frame.mirrored && source.children ? tavloMirroredTextRuns(source.children) : source.children;
		return { ...source, matrix: [a, b, c, d, this.x(axes, x), this.y(axes, y)], children };
	}

	shapes(source: Fields, placed: Fields, axes: PlacementAxes): void {
		for (const name of ['path', 'clip']) {
			if (typeof source[name] === 'string') placed[name] = this.path(axes, source[name]);
		}
		for (const name of rectangles) {
			const value = source[name];
			if (isRange(value)) placed[name] = this.range(axes, value);
			else if (Array.isArray(value) && value.length === 4 && value.every(Array.isArray)) {
				const [left, top, right, bottom] = value as unknown as CellPosition[];
				placed[name] = [this.x(axes, left), this.y(axes, top), this.x(axes, right), this.y(axes, bottom)];
			}
		}
		if (source.startX !== undefined) {
			for (const name of ['startX', 'endX']) placed[name] = this.x(axes, source[name] as CellPosition);
			for (const name of ['startY', 'endY']) placed[name] = this.y(axes, source[name] as CellPosition);
		}
		if (Array.isArray(source.areas)) {
			placed.areas = source.areas.map((area) =>
				area.rect ? { ...area, rect: this.range(axes, area.rect) } : area,
			);
		}
	}

	/**
	 * A border whose ends are cut at an angle comes as an area. Where that is thinner than a pixel, the tiles have a line of
	 * one; nothing for other areas.
	 */
	thinBorderLine(path: string, color: string | undefined, axes: PlacementAxes): Primitive | undefined {
		if (path.lastIndexOf('M') !== 0 || path.includes('C')) return undefined;
		const numbers = Array.from(path.matchAll(/-?[\d.]+(?:e[-+]?\d+)?/gi), ([number]) => Number(number));
		if (numbers.length !== 8) return undefined;
		const corners = [0, 2, 4, 6].map((at) => ({ x: numbers[at], y: numbers[at + 1] }));
		const [across, down] = [Math.abs(axes.a), Math.abs(axes.d)];
		const sides = corners.map((from, at) => ({ from, to: corners[(at + 1) % 4] }));
		const lengths = sides.map(({ from, to }) => Math.hypot((to.x - from.x) * across, (to.y - from.y) * down));
		const doubled = sides.reduce((sum, { from, to }) => sum + from.x * to.y - to.x * from.y, 0);
		const longest = Math.max(...lengths);
		const { pixel } = this.frame;
		if (!(longest > 0) || (Math.abs(doubled / 2) * across * down) / longest >= pixel) return undefined;
		const at = lengths.indexOf(longest);
		const [start, end] = [sides[(at + 3) % 4], sides[(at + 1) % 4]].map(
			({ from, to }) => `${rounded((from.x + to.x) / 2)} ${rounded((from.y + to.y) / 2)}`,
		);
		const line: LineValues = { color, width: pixel / across };
		return { type: 'polygonStroke', path: `M${start}L${end}`, line } as Primitive;
	}
}

function isRange(value: unknown): value is CellPositionRange {
	return typeof value === 'object' && value !== null && 'right' in value && 'bottom' in value;
}

/** To a thousandth of a twip. */
function rounded(place: number): number {
	return Math.round(place * 1000) / 1000;
}

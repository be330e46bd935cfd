/**
 * Blocks of a sheet's cells: how they are put together from what the server sends, and taken apart for drawing. A change
 * shares every row with the block before it that it leaves as it was.
 */

import type { Primitive, RunPrimitive } from '../../protocol/vectors/primitives';
import type {
	BlockLayers,
	BlockPart,
	BlockPlace,
	CellPosition,
	CellPositionRange,
	CellText,
	IndexShift,
	ObjectBlock,
	PlainText,
	SheetBlockUpdate,
	SheetObject,
	SheetTextEdit,
	TextStyles,
} from '../../protocol/vectors/sheets';

/** Twips of the tiles, from the corner of the block's first cell. */
export interface PlacedRange {
	x: number;
	y: number;
	width: number;
	height: number;
}

/** With ranges of cells as the server sends it, with plain ones once it has its place. */
export interface SheetBlock<Range = CellPositionRange> extends BlockPlace {
	kind: 'cells';
	/** Of what it was made of. */
	version: number;
	/** The newest version at which it was still the same. */
	current: number;
	borders?: BlockPart<Range>;
	/** Those with something in them, from the top down. */
	rows: ReadonlyMap<number, BlockPart<Range>>;
	content: { bounds: Range; ink?: Range; layers: BlockLayers };
	/** The drawing objects that belong to it. */
	objects: ReadonlySet<number>;
}

export type PlacedBlock = SheetBlock<PlacedRange>;

export interface SheetVectorData {
	readonly id: string;
	/** Its index among the sheets. */
	part: number;
	version: number;
	blockRows: number;
	blockColumns: number;
	/** By `tavloBlockKey`. */
	blocks: Map<string, SheetBlock>;
	objectBlocks: readonly ObjectBlock[];
	drawOrder: readonly number[];
	objects: ReadonlyMap<number, SheetObject>;
	textEdits: readonly SheetTextEdit[];
	/** In their order. */
	shifts: readonly IndexShift[];
	plainText?: PlainText;
}

/** Rows of a block whose text is drawn in one piece. */
export interface TextStrip {
	strip: number;
	parts: BlockPart<PlacedRange>[];
	ink: PlacedRange;
}

export const textLayers = ['text', 'extras', 'marks'] as const;

export function tavloBlockKey(blockRow: number, blockColumn: number): string {
	return `${blockRow}:${blockColumn}`;
}

/** Nothing when the update is about a version that isn't held. `current` is the version of the whole answer. */
export function tavloUpdatedBlock(
	held: SheetBlock | undefined,
	update: SheetBlockUpdate,
	current: number,
): SheetBlock | undefined {
	const { from = 0, version, bounds } = update;
	if (from > 0 && !(held && held.current >= from)) return undefined;
	const base = from > 0 ? held : undefined;

	const changed = new Map<number, BlockPart>(base?.rows);
	for (const part of update.rows) {
		if (part.content.layers) changed.set(part.row, part);
		else changed.delete(part.row);
	}
	const rows = new Map([...changed].sort(([a], [b]) => a - b));
	const { borders = base?.borders } = update;
	const kept = borders?.content.layers ? borders : undefined;

	let ink: CellPositionRange | undefined;
	const layers: Record<string, Primitive[]> = {};
	for (const { content } of [...(kept ? [kept] : []), ...rows.values()]) {
		ink = joinCellRanges(ink, content.ink);
		for (const [name, primitives] of Object.entries(content.layers ?? {})) {
			if (!primitives) continue;
			layers[name] ??= [];
			for (const primitive of primitives) layers[name].push(primitive);
		}
	}
	const { blockRow, blockColumn, startRow, startColumn, endRow, endColumn } = update;
	return {
		kind: 'cells',
		...{ blockRow, blockColumn, startRow, startColumn, endRow, endColumn, version },
		current: Math.max(current, version),
		borders: kept,
		rows,
		content: { bounds, ink, layers },
		objects: new Set(base?.objects),
	};
}

/** Writes the looks out that runs of text name, in place. */
export function tavloApplyTextStyles(
	primitives: readonly Primitive[] | undefined,
	styles: ReadonlyMap<string, object> | TextStyles,
): void {
	const table = styles instanceof Map ? styles : new Map(Object.entries(styles));
	for (const primitive of primitives ?? []) expandStyle(primitive, table);
}

interface CompactRun extends Omit<RunPrimitive, 'matrix'> {
	style?: string;
	x?: CellPosition;
	y?: CellPosition;
	/** Its last two entries are positions in cells. */
	matrix?: readonly (number | CellPosition)[];
}

function expandStyle(primitive: Primitive, styles: ReadonlyMap<string, object>): void {
	const run = primitive as { -readonly [Key in keyof CompactRun]: CompactRun[Key] };
	const style = run.style === undefined ? undefined : styles.get(run.style);
	if (style) {
		Object.assign(run, style);
		delete run.style;
		if (!run.matrix && run.x && run.y) {
			const { fontSize: size = 0 } = run;
			run.matrix = [size, 0, 0, size, run.x, run.y];
			delete run.x;
			delete run.y;
		}
	}
	for (const list of [run.children, run.decorations, run.decorationsInTextColor]) {
		for (const inner of list ?? []) expandStyle(inner, styles);
	}
}

/** For cells in which somebody writes: what was in them would look out around that. */
export function tavloBlockWithoutCellText(
	block: SheetBlock,
	cells: readonly { column: number; row: number; endRow?: number }[],
): SheetBlock {
	const rows = new Map(block.rows);
	for (const { column, row, endRow = row } of cells) {
		// The text of a merged cell may stand in any of its rows.
		const last = Math.min(endRow, block.endRow);
		for (let at = Math.max(row, block.startRow); at <= last; at++) {
			const part = rows.get(at);
			const text = part?.content.layers?.text as readonly CellText[] | undefined;
			if (!part || !text) continue;
			const others = text.filter(
				(cell) => !(cell.type === 'tavloCellText' && cell.column === column && cell.row === row),
			);
			if (others.length === text.length) continue;
			const { version, content } = part;
			rows.set(at, { version, content: { ...content, layers: { ...content.layers, text: others } } });
		}
	}
	return { ...block, rows };
}

export function tavloTextStrips(
	{ rows, startRow }: Pick<PlacedBlock, 'rows' | 'startRow'>,
	stripRows: number,
): TextStrip[] {
	const strips = new Map<number, TextStrip>();
	for (const [row, part] of rows) {
		const { ink, layers } = part.content;
		if (!ink || !layers || !textLayers.some((name) => layers[name]?.length)) continue;
		const index = Math.floor((row - startRow) / stripRows);
		const strip = strips.get(index);
		if (strip) {
			strip.parts.push(part);
			strip.ink = joinRanges(strip.ink, ink)!;
		} else strips.set(index, { strip: index, parts: [part], ink });
	}
	return [...strips.values()].sort((a, b) => a.strip - b.strip);
}

/** The least range that holds both. */
export function joinCellRanges(
	first: CellPositionRange | undefined,
	second: CellPositionRange | undefined,
): CellPositionRange | undefined {
	if (!first || !second) return first ?? second;
	return {
		x: isBefore(second.x, first.x) ? second.x : first.x,
		y: isBefore(second.y, first.y) ? second.y : first.y,
		right: isBefore(first.right, second.right) ? second.right : first.right,
		bottom: isBefore(first.bottom, second.bottom) ? second.bottom : first.bottom,
	};
}

function isBefore(a: CellPosition, b: CellPosition): boolean {
	return a[0] === b[0] ? a[1] < b[1] : a[0] < b[0];
}

export function joinRanges(
	first: PlacedRange | undefined,
	second: PlacedRange | undefined,
): PlacedRange | undefined {
	if (!first || !second) return first ?? second;
	const [x, y] = [Math.min(first.x, second.x), Math.min(first.y, second.y)];
	return {
		x,
		y,
		width: Math.max(first.x + first.width, second.x + second.width) - x,
		height: Math.max(first.y + first.height, second.y + second.height) - y,
	};
}

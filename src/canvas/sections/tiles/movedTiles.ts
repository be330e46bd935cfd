/**
 * When a column or row of a sheet gets another size, the cells behind it move at once, but their new tiles come later.
 * Until then what the old ones hold is drawn where its cells are now, so that every text stays in its cell.
 */

import { RenderManager } from '../../../app/tiles/RenderManager';
import type { Tile } from '../../../app/tiles/Tile';
import { app } from '../../../core/app';
import type { ElementData, SheetDimension } from '../../../geometry/sheet/SheetDimension';
import type { SheetGeometry } from '../../../geometry/sheet/SheetGeometry';

/** Cells that have moved together along an axis. In core pixels. */
interface Strip {
	start: number;
	end: number;
	by: number;
}

interface Move {
	columns: Strip[];
	rows: Strip[];
	/** The tile's last answer then: the next one shows the cells in their new places. */
	wireId?: number;
}

/** Columns and rows around the view. */
const BESIDE = 10;

let moves = new WeakMap<ImageBitmap, Move>();

/** Called before the places of the cells change. Call back afterwards. */
export function keepTextsInCells(geometry: SheetGeometry): () => void {
	const split = app.map._docLayer.getSplitPanesContext()?.getSplitPos();
	const [columns, rows] = [geometry.getColumnsGeometry(), geometry.getRowsGeometry()];
	const columnsBefore = elementsInSight(columns, (split?.x ?? 0) * app.dpiScale);
	const rowsBefore = elementsInSight(rows, (split?.y ?? 0) * app.dpiScale);
	return () => {
		const move = { columns: stripsOf(columns, columnsBefore), rows: stripsOf(rows, rowsBefore) };
		if ([...move.columns, ...move.rows].every(({ by }) => !by)) return;
		const [zoom, part] = [Math.round(app.map.getZoom()), app.map._docLayer.getSelectedPart()];
		for (const tile of RenderManager.getTilesWithBitmaps()) {
			if (!tile.image || tile.coords.z !== zoom || tile.coords.part !== part) continue;
			const before = moveOf(tile);
			const columns = before ? goOn(before.columns, move.columns) : move.columns;
			const rows = before ? goOn(before.rows, move.rows) : move.rows;
			moves.set(tile.image, { columns, rows, wireId: tile.wireId });
		}
	};
}

/** The cells are where they were: the server has refused the change. */
export function forgetMoves(): void {
	moves = new WeakMap();
}

/** `corner` of the sheet is the context's origin. False when the tile shows its cells where they are. */
export function drawMovedTile(
	context: CanvasRenderingContext2D,
	tile: Tile,
	corner: { x: number; y: number },
): boolean {
	const move = moveOf(tile);
	if (!move) return false;
	const { x, y } = tile.coords;
	const image = tile.image!;
	for (const across of move.columns) {
		const [left, right] = [Math.max(x, across.start), Math.min(x + image.width, across.end)];
		for (const down of move.rows) {
			const [top, bottom] = [Math.max(y, down.start), Math.min(y + image.height, down.end)];
			const [width, height] = [right - left, bottom - top];
			if (width <= 0 || height <= 0) continue;
			const place = [left + across.by - corner.x, top + down.by - corner.y, width, height] as const;
			context.drawImage(image, left - x, top - y, width, height, ...place);
		}
	}
	return true;
}

function moveOf({ image, wireId }: Tile): Move | undefined {
	const move = image && moves.get(image);
	return move?.wireId === wireId ? move : undefined;
}

/** Those that stay in place, those that are scrolled to, and some that may come into sight. */
function elementsInSight(axis: SheetDimension, split: number): [index: number, ElementData][] {
	const elements: [number, ElementData][] = [];
	const add = (index: number, data: ElementData) => elements.push([index, data]);
	const { start, end } = axis.getViewElementRange();
	const frozen = split ? axis.getIndexFromPos(split, 'corepixels') : 0;
	axis.forEachInRange(0, frozen - 1, add);
	axis.forEachInRange(Math.max(frozen, start - BESIDE), end + BESIDE, add);
	return elements;
}

/** What lies between the elements goes with the next one, and what follows with the last. */
function stripsOf(axis: SheetDimension, before: [index: number, ElementData][]): Strip[] {
	const strips: Strip[] = [];
	const newSizes = new Set<number>();
	let reached = 0;
	for (const [index, { startpos, size }] of before) {
		const now = axis.getElementData(index) ?? { startpos, size: 0 };
		const [end, by] = [startpos + Math.min(size, now.size), now.startpos - startpos];
		if (now.size !== size) newSizes.add(now.size);
		const last = strips.at(-1);
		if (last?.by === by && last.end === reached) last.end = end;
		else strips.push({ start: reached, end, by });
		reached = startpos + size;
	}
	// Several new sizes come of elements that were put in or taken out: those are others now.
	if (newSizes.size > 1) return [{ start: 0, end: Number.POSITIVE_INFINITY, by: 0 }];
	const last = strips.at(-1);
	if (last?.end === reached) last.end = Number.POSITIVE_INFINITY;
	return strips;
}

/** Where the strips of a first move are after a second one. */
function goOn(first: Strip[], second: Strip[]): Strip[] {
	return first.flatMap(({ start, end, by }) =>
		second
			.map((next) => ({
				start: Math.max(start, next.start - by),
				end: Math.min(end, next.end - by),
				by: by + next.by,
			}))
			.filter((strip) => strip.start < strip.end),
	);
}

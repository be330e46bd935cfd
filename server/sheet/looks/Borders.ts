/**
 * The borders of a sheet's cells. Each change covers a block of cells, however large, and counts until its edit is
 * undone. A line is the left or the top one of a cell, and so the right or the bottom one of its neighbour.
 */

import { type Edit, longAgo } from '../../undo/edits';
import { END } from '../axes/Axis';
import { type Address, type CellRange, commonCells, countOfCells, overlap } from '../cells/addresses';
import { type Axes, KeptCells } from '../cells/KeptCells';
import { type Layer, SettledBlocks, withoutFinal } from '../cells/SettledBlocks';

/** Widths are twips. A double line has an inner part, and a gap before it. */
export interface Line {
	colour: number;
	outer: number;
	distance: number;
	inner: number;
}

export const plainLine: Line = { colour: 0, outer: 15, distance: 0, inner: 0 };

/** Where a line lies in a block of cells: around them or between them. */
export type Place = 'left' | 'right' | 'bottom' | 'top' | 'horizontal' | 'vertical';

const sides = ['left', 'top'] as const;
type Side = (typeof sides)[number];
export type Edge = Side | 'right' | 'bottom';

/** Cells that have the same line along one of their edges. */
export interface Lined {
	edge: Edge;
	line: Line;
	cells: CellRange;
}

/** Where the lines lie that all cells of a block have along an edge. */
export const placesAt: Record<Edge, readonly Place[]> = {
	left: ['left', 'vertical'],
	right: ['right', 'vertical'],
	top: ['top', 'horizontal'],
	bottom: ['bottom', 'horizontal'],
};

/** Where the next cell has the same line. */
const opposite: Record<Edge, Edge> = { left: 'right', right: 'left', top: 'bottom', bottom: 'top' };

interface Change {
	edit: Edit;
	cells: KeptCells;
	/** Of lines that are all along the same one of their cells' edges. */
	edge?: Edge;
	/** What becomes of a line there. */
	apply: (place: Place, line?: Line) => Line | undefined;
}

export class Borders {
	private changes: Change[] = [];

	private readonly settled: readonly SettledBlocks<Change, Pick<Lined, 'edge' | 'line'>>[];

	constructor(private readonly sheet: Axes) {
		this.settled = sides.map(
			(side) =>
				new SettledBlocks(
					sheet,
					(change, range) => layersAt(side, change, range),
					({ edge, line: { colour, outer, distance, inner } }) =>
						[edge, colour, outer, distance, inner].join(),
				),
		);
	}

	/** These lines, and no others. */
	draw(edit: Edit, range: CellRange, places: ReadonlySet<Place>, line: Line): void {
		const own = { ...line };
		this.change(edit, range, (place) => (places.has(place) ? own : undefined));
	}

	/** Changes the lines that are there. */
	restyle(edit: Edit, range: CellRange, look: Partial<Line>): void {
		this.change(edit, range, (_, line) => line && { ...line, ...look });
	}

	private change(edit: Edit, range: CellRange, apply: Change['apply'], edge?: Edge): void {
		this.changes.push({ edit, cells: new KeptCells(this.sheet, range), edge, apply });
	}

	/** All lines that there are now. Each goes along with the cells that it was drawn for. */
	get lined(): Lined[] {
		return this.settled
			.flatMap((side) => side.of(this.changes))
			.flatMap(({ value, blocks }) =>
				blocks.map((range) => ({ ...value, cells: cellsWith(value.edge, range) })),
			);
	}

	addLines({ edge, line, cells }: Lined, edit = longAgo): void {
		this.change(edit, cells, withLine(edge, line), edge);
	}

	/** Those that a block of cells would have if it stood alone: a line between two cells with borders belongs to both. */
	around(range: CellRange): Lined[] {
		if (!this.isDrawnFor(range)) return [];
		return sides.flatMap((side, i) => {
			const lined = this.settled[i].of(this.changes);
			return partsOf(side, range).flatMap(({ edge, cells }) =>
				lined.flatMap(({ value: { line }, blocks }) =>
					blocks.flatMap((block) => {
						const common = commonCells(block, cells);
						return common ? { edge, line, cells: cellsWith(edge, common) } : [];
					}),
				),
			);
		});
	}

	/** Takes those of a block of cells away. What belongs to the cells beside it too stays. */
	clear(edit: Edit, range: CellRange): void {
		if (!this.isDrawnFor(range)) return;
		const outer = sides.flatMap((side) => partsOf(side, range)).filter(({ place, edge }) => place === edge);
		const shared = outer.filter(({ edge, cells }) => this.isDrawnFor(cellsWith(opposite[edge], cells)));
		const places = new Set(shared.map(({ place }) => place));
		this.change(edit, range, (place, line) => (places.has(place) ? line : undefined));
	}

	private isDrawnFor(range: CellRange): boolean {
		return this.lined.some(({ cells }) => overlap(cells, range));
	}

	forgetFinal(): void {
		this.changes = withoutFinal(this.changes, (final) =>
			this.settled
				.flatMap((side) => side.join(final))
				.flatMap(({ value: { edge, line }, range, places }) => {
					const { first, last } = cellsWith(edge, range);
					// Nothing is seen of what lies around the whole sheet.
					if (first.column === END || first.row === END) return [];
					const cells = new KeptCells(this.sheet, { first, last }, places);
					return [{ edit: longAgo, cells, edge, apply: withLine(edge, line) }];
				}),
		);
	}

	/** The blocks that an edit has changed. */
	rangesOf(edit: Edit): CellRange[] {
		return this.changes.flatMap((change) => (change.edit === edit ? (change.cells.range ?? []) : []));
	}

	/** Finds the lines of many cells, as long as nothing changes. Nothing where there are no lines at all. */
	find(): ((side: Side, at: Address) => Line | undefined) | undefined {
		const placed = this.changes.flatMap(({ edit, cells, apply }) => {
			const range = edit.undone ? undefined : cells.range;
			return range ? { range, apply } : [];
		});
		if (!placed.length) return undefined;
		return (side, at) => {
			let line: Line | undefined;
			for (const { range, apply } of placed) {
				const place = placeIn(range, side, at);
				if (place) line = apply(place, line);
			}
			return line;
		};
	}

	/** Where a block has lines all along, and the first line that it has anywhere. */
	describe(range: CellRange): { places: ReadonlySet<Place>; line?: Line } {
		const places = new Set<Place>();
		let first: { at: Address; line: Line } | undefined;
		for (const [i, side] of sides.entries()) {
			const lined = this.settled[i].of(this.changes);
			for (const { place, cells } of partsOf(side, range)) {
				let count = 0;
				for (const { value, blocks } of lined) {
					for (const block of blocks) {
						const common = commonCells(block, cells);
						if (!common) continue;
						count += countOfCells(common);
						const { first: at } = common;
						if (!first || at.row < first.at.row || (at.row === first.at.row && at.column < first.at.column))
							first = { at, line: value.line };
					}
				}
				if (count === countOfCells(cells)) places.add(place);
			}
		}
		return { places, line: first?.line };
	}
}

/** Those that a line along an edge was drawn for, which is kept as the left or the top one of these. */
function cellsWith(edge: Edge, { first, last }: CellRange): CellRange {
	const [column, row] = [Number(edge === 'right'), Number(edge === 'bottom')];
	const before = (at: Address) => ({ column: at.column - column, row: at.row - row });
	return { first: before(first), last: before(last) };
}

const withLine =
	(edge: Edge, line: Line): Change['apply'] =>
	(place, old) =>
		placesAt[edge].includes(place) ? line : old;

function layersAt(
	side: Side,
	{ edge: ownEdge, apply }: Change,
	range: CellRange,
): Layer<Pick<Lined, 'edge' | 'line'>>[] {
	return partsOf(side, range).map(({ place, edge, cells }) => ({
		...cells,
		apply: (lined) => {
			const line = apply(place, lined?.line);
			// What others have drawn stays theirs.
			if (line === lined?.line) return lined;
			return line && { edge: ownEdge ?? edge, line };
		},
	}));
}

/** The first lines of a block, those between its cells, and the one behind the last, which is the next cell's. */
function partsOf(side: Side, { first, last }: CellRange): { place: Place; edge: Edge; cells: CellRange }[] {
	const across = side === 'left' ? 'column' : 'row';
	const [start, end] = [first[across], last[across]];
	const between = side === 'left' ? 'vertical' : 'horizontal';
	const behind = side === 'left' ? 'right' : 'bottom';
	const parts: [from: number, to: number, place: Place, edge: Edge][] = [
		[start, start, side, side],
		[start + 1, end, between, side],
		[end + 1, end + 1, behind, behind],
	];
	return parts
		.filter(([from, to]) => from <= to)
		.map(([from, to, place, edge]) => ({
			place,
			edge,
			cells: { first: { ...first, [across]: from }, last: { ...last, [across]: to } },
		}));
}

function placeIn({ first, last }: CellRange, side: Side, at: Address): Place | undefined {
	const isLeft = side === 'left';
	const [across, along] = isLeft ? (['column', 'row'] as const) : (['row', 'column'] as const);
	if (at[along] < first[along] || at[along] > last[along]) return undefined;
	if (at[across] < first[across] || at[across] > last[across] + 1) return undefined;
	if (at[across] === first[across]) return side;
	if (at[across] > last[across]) return isLeft ? 'right' : 'bottom';
	return isLeft ? 'vertical' : 'horizontal';
}

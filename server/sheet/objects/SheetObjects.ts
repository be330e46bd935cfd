/**
 * The drawing objects of a sheet, in print twips from its corner. Where that is at the right, they lie left of 0, as people
 * see them: only the cells are turned over there. Each goes along with the cell under its corner, and what
 * is in a group with that of the group. Charts follow the cells that they show.
 */

import { randomUUID } from 'node:crypto';
import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { Range2D } from '../../../src/geometry/Range2D';
import type { MatrixValues } from '../../../src/protocol/vectors/primitives';
import type { Area } from '../../layout/changedArea';
import type { Counters } from '../../objects/Counters';
import { movedBy } from '../../objects/editing';
import type {
	BlockOfChart,
	CellsOfChart,
	CellTie,
	ChartFields,
	ObjectFields,
	StoredObject,
} from '../../objects/fields';
import { ObjectPage } from '../../objects/ObjectPage';
import type { PageObject } from '../../objects/PageObject';
import type { PointsEdit } from '../../objects/paths';
import { readObjects, underFreeIds, writeObjects } from '../../objects/stored';
import { boxOfStored, storedMoved } from '../../objects/storedPlaces';
import type { Edit } from '../../undo/edits';
import { type Address, boundsOf, type CellRange, onlyCell, overlap } from '../cells/addresses';
import { isOpenCell } from '../cells/WrittenCells';
import type { Sheet } from '../Sheet';
import { dataOf } from './chartData';

const UNIT_SQUARE = new Range2D(0, 0, 1, 1);
/** Groups in each other. In a damaged file, parents may go round in a circle. */
const MOST_LEVELS = 100;

type Placed = Pick<StoredObject, 'id' | 'parent' | 'transform'>;

export class SheetObjects extends ObjectPage {
	/** By which copies of its charts know their own cells again. */
	private readonly key = randomUUID();

	constructor(
		private readonly sheet: Sheet,
		counters: Counters,
	) {
		super([], undefined, counters, {});
	}

	override copy(objects: readonly PageObject[]): StoredObject[] {
		const { key } = this;
		// Others have their pages right of 0.
		const copied = super.copy(objects);
		return (this.sheet.isRightToLeft ? turnedOver(copied) : copied).map(({ cells, ...object }) => ({
			...object,
			...(cells && { cells: { ...cells, of: key } }),
		}));
	}

	/** As a file has them, or another sheet that this one is a copy of. */
	read(written: readonly StoredObject[]): void {
		const stored = readObjects(writeObjects(written));
		if (stored.length)
			super.insertCopies(
				{},
				stored.map((object) => this.withIds(object)),
				// Pages that come back after the server was started anew know them by these.
				underFreeIds,
			);
	}

	/** With the indexes of columns and rows in the place of their ids, which nobody knows elsewhere. */
	override toStored(): StoredObject[] | undefined {
		if (!this.objects.length) return undefined;
		return super.toStored()?.map((object) => {
			const { tie, cells, ...fields } = object;
			const blocks = this.rangesOf(object).map(({ first, last }) => ({
				columns: { first: first.column, last: last.column },
				rows: { first: first.row, last: last.row },
			}));
			const place = tie && this.addressOf(tie);
			return {
				...fields,
				...(place && { tie: { ...tie, ...place } }),
				...(blocks.length > 0 && { cells: asCells(blocks) }),
			};
		});
	}

	private withIds(object: StoredObject): StoredObject {
		const { columns, rows } = this.sheet;
		const { tie, cells } = object;
		const at = tie && this.sheet.nearest(tie);
		const cornerOf = (block: BlockOfChart, end: 'first' | 'last', missing: number) =>
			this.sheet.nearest({ column: block.columns[end] ?? missing, row: block.rows[end] ?? missing });
		const rangeOf = (block: BlockOfChart) => ({
			first: cornerOf(block, 'first', 0),
			last: cornerOf(block, 'last', Number.POSITIVE_INFINITY),
		});
		return {
			...object,
			...(at && { tie: { ...tie!, column: columns.idAt(at.column), row: rows.idAt(at.row) } }),
			...(cells && { cells: this.cellsOf(blocksOf(cells).map(rangeOf)) }),
		};
	}

	override placedHere(stored: readonly StoredObject[]): readonly StoredObject[] {
		return this.sheet.isRightToLeft ? turnedOver(stored) : stored;
	}

	/** To be called once the sheet runs the other way. Each object keeps its distance from the first column. */
	turn(edit: Edit): void {
		const { isRightToLeft } = this.sheet;
		const outer = this.objects.filter(({ fields: { parent } }) => !this.find([parent!]).length);
		const changes = outer.flatMap((object) => {
			const box = this.boxOf([object]);
			if (!box || box.centerX < 0 === isRightToLeft) return [];
			return movedBy(this, [object], Matrix2D.IDENTITY.translate(-2 * box.centerX, 0));
		});
		this.changeAll(edit, new Map(changes));
	}

	/** As the cells count. */
	areaOnCells<Place extends Area>(area: Place): Place {
		return this.sheet.isRightToLeft ? { ...area, left: -area.right, right: -area.left } : area;
	}

	// --- Each change of a place ties the object to the cell that is there

	override insert(edit: Edit, fields: ObjectFields, id?: number): PageObject {
		const tie = fields.transform && this.tieAt(this.cornerOf([fields]));
		return super.insert(edit, { ...fields, ...(tie && { tie }) }, id);
	}

	override insertCopies(edit: Edit, stored: readonly StoredObject[]): PageObject[] {
		const ties = this.tiesOf(stored);
		return super.insertCopies(
			edit,
			stored.map(({ cells, ...object }) => ({
				...object,
				// Those of another sheet mean nothing here: the chart goes on showing what it has shown.
				...(cells?.of === this.key && { cells }),
				tie: ties.get(object.id),
			})),
		);
	}

	override changeAll(
		edit: Edit,
		changes: ReadonlyMap<PageObject, Partial<ObjectFields>>,
		points?: PointsEdit,
	): void {
		const placed = [...changes].flatMap(([{ id, fields }, change]): Placed[] => {
			const { transform, parent } = { ...fields, ...change };
			return 'transform' in change || 'parent' in change ? [{ id, parent, transform }] : [];
		});
		const places = new Map(placed.map((object) => [object.id, object.transform]));
		const ties = this.tiesOf(placed);
		const tied = new Map(
			Array.from(changes, ([object, change]) => {
				const tie = ties.get(object.id);
				return [object, tie ? { ...change, transform: places.get(object.id), tie } : change];
			}),
		);
		super.changeAll(edit, tied, points);
	}

	/** By their ids. Those in the same group have the same one. */
	private tiesOf(placed: readonly Placed[]): Map<number | undefined, CellTie> {
		const parents = new Map(placed.map(({ id, parent }) => [id, parent]));
		const outermost = (id: number | undefined) => {
			let holder = id;
			for (let i = 0; i < MOST_LEVELS; i++) {
				const parent = parents.has(holder) ? parents.get(holder) : this.find([holder!])[0]?.fields.parent;
				if (parent === undefined) break;
				holder = parent;
			}
			return holder;
		};
		const together = new Map<number | undefined, Placed[]>();
		for (const object of placed) {
			if (!object.transform) continue;
			const holder = outermost(object.id);
			together.set(holder, [...(together.get(holder) ?? []), object]);
		}
		return new Map(
			[...together.values()].flatMap((objects) => {
				const tie = this.tieAt(this.cornerOf(objects));
				return objects.map(({ id }) => [id, tie] as const);
			}),
		);
	}

	/** The one at the corner of the sheet, as the cells count. */
	private cornerOf(objects: readonly Pick<Placed, 'transform'>[]): { x: number; y: number } {
		const boxes = objects.map(({ transform }) => UNIT_SQUARE.transform(Matrix2D.fromArray(transform)!));
		const starts = boxes.map(({ minX, maxX }) => (this.sheet.isRightToLeft ? -maxX : minX));
		return { x: Math.min(...starts), y: Math.min(...boxes.map(({ minY }) => minY)) };
	}

	private tieAt({ x, y }: { x: number; y: number }): CellTie {
		const { sheet } = this;
		const at = sheet.cellAt(Math.max(0, x), Math.max(0, y));
		const [left, top] = sheet.areaBetween(onlyCell(at));
		return { column: sheet.columns.idAt(at.column), row: sheet.rows.idAt(at.row), x: left, y: top };
	}

	/** Where the cell is now; or what stands in its place when it was taken out. */
	addressOf({ column, row }: CellTie): Address {
		const { columns, rows } = this.sheet;
		return this.sheet.nearest({ column: columns.countBefore(column), row: rows.countBefore(row) });
	}

	/** Where an entry of it is tied to. Groups are where the first of what is in them is. */
	cellOf(id: number): Address {
		const objects = this.withMembers(this.find([id]));
		const tie = objects.find(({ fields }) => fields.tie)?.fields.tie;
		return tie ? this.addressOf(tie) : { column: 0, row: 0 };
	}

	/** The last column and the last row that they reach into. */
	get end(): Address | undefined {
		const area = this.areaOf(this.objects);
		return area && this.sheet.cellAt(this.sheet.isRightToLeft ? -area.minX : area.maxX, area.maxY);
	}

	// --- What follows from the cells

	protected override follow(object: PageObject): PageObject {
		object.onPage = (fields) => this.followCells(fields);
		return super.follow(object);
	}

	private followCells(fields: ObjectFields): Partial<ObjectFields> {
		const { tie, transform } = fields;
		const ranges = this.rangesOf(fields);
		const chart = ranges.length > 0 && {
			chart: chartOfCells(fields.chart, () => dataOf(this.sheet, ranges)),
		};
		if (!tie || !transform) return { ...chart };
		// Also where it is merged with others: those may come apart again.
		const [x, y] = this.sheet.areaBetween(onlyCell(this.addressOf(tie)));
		if (x === tie.x && y === tie.y) return { ...chart };
		const [a, b, c, d, e, f] = transform;
		const across = this.sheet.isRightToLeft ? tie.x - x : x - tie.x;
		const moved: MatrixValues = [a, b, c, d, e + across, f + y - tie.y];
		return { ...chart, transform: moved, tie: { ...tie, x, y } };
	}

	/** The cells that a chart shows, as far as they are there. */
	rangesOf({ cells }: ObjectFields): CellRange[] {
		return blocksOf(cells).flatMap((block) => {
			const columns = this.sheet.columns.findSpan(block.columns);
			const rows = this.sheet.rows.findSpan(block.rows);
			if (!columns || !rows) return [];
			return {
				first: { column: columns.start, row: rows.start },
				last: { column: columns.end, row: rows.end },
			};
		});
	}

	/** The other way round. */
	cellsOf(ranges: readonly CellRange[]): CellsOfChart {
		const { columns, rows } = this.sheet;
		return asCells(
			ranges.map(({ first, last }) => ({
				columns: columns.spanOf(first.column, last.column),
				rows: rows.spanOf(first.row, last.row),
			})),
		);
	}

	/** These hold something else now. What is still being written doesn't count. */
	noteCells(changed: readonly CellRange[]): void {
		const charts = this.objects.filter(({ fields }) => {
			const ranges = this.rangesOf(fields);
			// Between their columns and rows, too.
			const around = ranges.length > 0 && boundsOf(ranges);
			return around && changed.some((cells) => overlap(around, cells) && !isOpenCell(this.sheet, cells));
		});
		this.settleAgain(charts);
	}

	/** Any cell may stand elsewhere, and hold something else. */
	noteSheet(): void {
		this.settleAgain(this.objects);
	}

	private settleAgain(objects: readonly PageObject[]): void {
		if (objects.length) this.settle(objects, this.areaOf(objects));
	}
}

const blocksOf = (cells?: CellsOfChart): BlockOfChart[] => (cells ? [cells, ...(cells.further ?? [])] : []);

const asCells = ([first, ...further]: readonly BlockOfChart[]): CellsOfChart => ({
	...first,
	...(further.length > 0 && { further }),
});

/** The cells are read when somebody looks at it. */
function chartOfCells(chart: ChartFields | undefined, read: () => ReturnType<typeof dataOf>): ChartFields {
	let data: ReturnType<typeof dataOf> | undefined;
	const known = () => {
		data ??= read();
		return data;
	};
	return {
		...chart,
		rowIds: undefined,
		seriesIds: undefined,
		get labels() {
			return known().labels;
		},
		get series() {
			return known().series;
		},
	};
}

/** To the other side of 0, all of them together: what holds on to each other goes on doing so. */
function turnedOver(stored: readonly StoredObject[]): readonly StoredObject[] {
	const { centerX } = boxOfStored(stored) ?? {};
	if (centerX === undefined) return stored;
	return stored.map((object) => storedMoved(object, -2 * centerX, 0));
}

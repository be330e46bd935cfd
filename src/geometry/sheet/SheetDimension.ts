/**
 * The columns or the rows of a sheet: how large each is, and where it begins, in three units.
 *
 * - Print twips ("printtwips") are the server's own. They are the same at every zoom.
 * - Core pixels ("corepixels") are those of the canvas. Each element has a whole number of them, so that every line of
 *   the grid lies between two pixels.
 * - Tile twips ("tiletwips") are core pixels turned back into twips: the measure of tiles, and of all that is drawn.
 *
 * The server draws with the same class: both ends agree to the pixel.
 */

import { DimensionOutlines, type OutlineGroup } from './DimensionOutlines';
import { firstAbove, hideFlagged, type IndexDirection, readSpans, type SpanList } from './SpanList';

/** As the server describes them. Each list ends in a blank. */
export interface DimensionReport {
	/** In print twips. */
	sizes: string;
	hidden: string;
	filtered: string;
	groups?: string;
}

export type SheetUnit = 'corepixels' | 'tiletwips' | 'printtwips';

export interface ElementData {
	startpos: number;
	size: number;
}

/** A group, and the core pixels between which its elements lie. */
export interface GroupData extends OutlineGroup {
	startPos: number;
	endPos: number;
}

/** Of each span: the core pixels of an element, and where the last one ends. */
interface Pixels {
	sizes: number[];
	ends: number[];
}

const KEPT_SCALES = 4;

/** What a report comes to. */
export interface ReadDimension {
	report: DimensionReport;
	shown: SpanList;
	outlines: DimensionOutlines;
}

export class SheetDimension {
	private report?: DimensionReport;
	/** The sizes in print twips, and 0 for what doesn't show. */
	private shown: SpanList = { lasts: [], values: [] };
	private outlines = DimensionOutlines.none;
	/** Of each span, where the last element ends in print twips. */
	private printEnds: number[] = [];
	private twipsPerPixel = 15;
	private pixels: Pixels = { sizes: [], ends: [] };
	/** Sizes in pixels at the scales of late, by their twips on a pixel: people zoom to and fro. */
	private readonly pixelsOfScales = new Map<number, Pixels>();
	/** The indexes in sight. */
	private viewStart = 0;
	private viewEnd = -1;

	/** What this becomes with a report, in which only the first time nothing may be missing. Throws when it makes no sense. */
	read(changes: Partial<DimensionReport>): ReadDimension {
		const { report: held, shown, outlines } = this;
		const report = { ...held, ...changes } as DimensionReport;
		const has = (key: keyof DimensionReport) => held?.[key] === report[key];
		return {
			report,
			// They may have a megabyte.
			shown: held && has('sizes') && has('hidden') && has('filtered') ? shown : readShown(report),
			outlines: held && has('groups') ? outlines : readOutlines(report),
		};
	}

	take({ report, shown, outlines }: ReadDimension): void {
		const isSame = this.shown === shown;
		this.report = report;
		this.shown = shown;
		this.outlines = outlines;
		if (!isSame) this.updatePositions();
	}

	/** The scale has changed: so many twips lie on a core pixel. */
	setTwipsPerPixel(twips: number): void {
		if (twips === this.twipsPerPixel) return;
		this.twipsPerPixel = twips;
		this.pixels = this.pixelsAt(twips);
	}

	private updatePositions(): void {
		const { lasts, values } = this.shown;
		this.printEnds = endsOf(lasts, values);
		this.pixelsOfScales.clear();
		this.pixels = this.pixelsAt(this.twipsPerPixel);
	}

	/** What shows has at least one. */
	private pixelsAt(twipsPerPixel: number): Pixels {
		const known = this.pixelsOfScales.get(twipsPerPixel);
		if (known) return known;
		const sizes = this.shown.values.map((size) => size && Math.max(1, Math.floor(size / twipsPerPixel)));
		const pixels = { sizes, ends: endsOf(this.shown.lasts, sizes) };
		this.pixelsOfScales.set(twipsPerPixel, pixels);
		const [oldest] = this.pixelsOfScales.keys();
		if (this.pixelsOfScales.size > KEPT_SCALES) this.pixelsOfScales.delete(oldest);
		return pixels;
	}

	getMaxIndex(): number {
		return this.shown.lasts.at(-1) ?? -1;
	}

	/** The last element that shows, or 0. */
	getMaxVisibleIndex(): number {
		const { lasts, values } = this.shown;
		return lasts[values.findLastIndex((size) => size > 0)] ?? 0;
	}

	getSize(unit: SheetUnit): number {
		return this.endOf(this.shown.lasts.length - 1, unit);
	}

	// From an element to its place

	/** Nothing for an element that there isn't. What is hidden has no size. */
	getElementData(index: number, unit: SheetUnit = 'corepixels'): ElementData | undefined {
		if (index < 0 || index > this.getMaxIndex()) return undefined;
		const span = firstAbove(this.shown.lasts, index - 1);
		const startpos = this.startOf(span, index, unit);
		return { startpos, size: this.startOf(span, index + 1, unit) - startpos };
	}

	/** Where an element begins at another scale, in the core pixels of that. */
	getStartAtScale(index: number, twipsPerPixel: number): number {
		const { sizes, ends } = this.pixelsAt(twipsPerPixel);
		const span = firstAbove(this.shown.lasts, index - 1);
		return ends[span] - (this.shown.lasts[span] + 1 - index) * sizes[span];
	}

	/** Calls back for the elements between two that show, with their core pixels. */
	forEachInRange(first: number, last: number, callback: (index: number, data: ElementData) => void): void {
		const { lasts } = this.shown;
		for (let span = firstAbove(lasts, first - 1); span < lasts.length; span++) {
			const size = this.pixels.sizes[span];
			const start = Math.max(first, this.firstOf(span));
			if (start > last) return;
			const end = size ? Math.min(last, lasts[span]) : -1;
			for (let index = start; index <= end; index++) {
				callback(index, { startpos: this.startOf(span, index, 'corepixels'), size });
			}
		}
	}

	/** Calls back for each core pixel after `start` and up to `end` at which an element ends that shows. */
	forEachInCorePixelRange(start: number, end: number, callback: (position: number) => void): void {
		const { sizes, ends } = this.pixels;
		for (let span = firstAbove(ends, start); span < ends.length; span++) {
			const size = sizes[span];
			const first = span ? ends[span - 1] : 0;
			if (first >= end) return;
			if (!size) continue;
			const passed = Math.max(0, Math.floor((start - first) / size));
			const last = Math.min(end, ends[span]);
			for (let position = first + (passed + 1) * size; position <= last; position += size) callback(position);
		}
	}

	// From a place to its element

	/** What lies at a position; beyond an end, the element there. */
	getIndexFromPos(position: number, unit: SheetUnit): number {
		return this.find(position, unit).index;
	}

	/** Where the element begins that lies at a position. */
	getSnapPos(position: number, unit: SheetUnit): number {
		const { span, index } = this.find(position, unit);
		return this.startOf(span, index, unit);
	}

	/** Where the element begins that lies at a position, or the next, whichever is nearer; in core pixels. */
	getNearestEdge(position: number): number {
		const { span, index } = this.find(position, 'corepixels');
		const [start, end] = [index, index + 1].map((at) => this.startOf(span, at, 'corepixels'));
		return position - start < end - position ? start : end;
	}

	/** The next element that shows, or -1. */
	getNextVisibleIndex(index: number, direction: IndexDirection): number {
		const { lasts, values } = this.shown;
		let next = index + direction;
		while (next >= 0 && next <= this.getMaxIndex()) {
			const span = firstAbove(lasts, next - 1);
			if (values[span]) return next;
			next = direction > 0 ? lasts[span] + 1 : this.firstOf(span) - 1;
		}
		return -1;
	}

	// Between the units

	/** A position within an element keeps its share of it; where one ends is always where the next begins. */
	getTileTwipsPosFromPrint(position: number): number {
		return Math.round(this.convert(position, 'printtwips', 'tiletwips'));
	}

	getPrintTwipsPosFromTile(position: number): number {
		return Math.round(this.convert(position, 'tiletwips', 'printtwips'));
	}

	/** From the start of the element that holds one position to the end of that which holds the other. */
	getTileTwipsRangeFromPrint(from: number, to: number): [start: number, end: number] {
		const [first, last] = [this.find(from, 'printtwips'), this.find(to, 'printtwips')];
		const start = this.startOf(first.span, first.index, 'tiletwips');
		// Hidden cells are still a line.
		if (from === to) return [start, start + Math.floor(this.twipsPerPixel)];
		return [start, Math.max(start, this.startOf(last.span, last.index + 1, 'tiletwips'))];
	}

	private convert(position: number, from: SheetUnit, to: SheetUnit): number {
		const { span, index } = this.find(position, from);
		const start = this.startOf(span, index, from);
		const size = this.startOf(span, index + 1, from) - start;
		const target = this.startOf(span, index, to);
		const share = size ? (this.startOf(span, index + 1, to) - target) / size : 1;
		return target + (position - start) * share;
	}

	// The view

	/** In tile twips. */
	setViewLimits(start: number, end: number): void {
		this.viewStart = this.getIndexFromPos(start, 'tiletwips');
		this.viewEnd = this.getIndexFromPos(end, 'tiletwips');
	}

	getViewElementRange(): { start: number; end: number } {
		return { start: this.viewStart, end: this.viewEnd };
	}

	getGroupLevels(): number {
		return this.outlines.getLevels();
	}

	/** The groups from the first element on to the last one in sight, the innermost first. */
	getGroupsDataInView(): GroupData[] {
		const groups: GroupData[] = [];
		this.outlines.forEachGroupInRange(0, this.viewEnd, (group) => {
			const [start, end] = [group.start, group.end].map((index) => this.getElementData(index));
			if (start && end) groups.push({ ...group, startPos: start.startpos, endPos: end.startpos + end.size });
		});
		return groups;
	}

	// Spans

	private firstOf(span: number): number {
		return span ? this.shown.lasts[span - 1] + 1 : 0;
	}

	/** Where an element of a span begins, or the one after it. */
	private startOf(span: number, index: number, unit: SheetUnit): number {
		const left = this.shown.lasts[span] + 1 - index;
		if (unit === 'printtwips') return this.printEnds[span] - left * this.shown.values[span];
		const pixels = this.pixels.ends[span] - left * this.pixels.sizes[span];
		return unit === 'corepixels' ? pixels : Math.round(pixels * this.twipsPerPixel);
	}

	private endOf(span: number, unit: SheetUnit): number {
		return span < 0 ? 0 : this.startOf(span, this.shown.lasts[span] + 1, unit);
	}

	/** The element at a position: each has the place where it begins, and not the one where it ends. */
	private find(position: number, unit: SheetUnit): { span: number; index: number } {
		// Several tile twips lie on a pixel: it has those that lie nearer to it than to the next.
		const place =
			unit === 'tiletwips' ? Math.ceil((Math.floor(position) + 0.5) / this.twipsPerPixel) - 1 : position;
		const [ends, sizes] =
			unit === 'printtwips' ? [this.printEnds, this.shown.values] : [this.pixels.ends, this.pixels.sizes];
		const span = Math.min(firstAbove(ends, Math.max(0, place)), ends.length - 1);
		const start = span ? ends[span - 1] : 0;
		const passed = sizes[span]
			? Math.max(0, Math.floor((place - start) / sizes[span]))
			: Number.POSITIVE_INFINITY;
		return { span, index: Math.min(this.shown.lasts[span], this.firstOf(span) + passed) };
	}
}

function endsOf(lasts: readonly number[], sizes: readonly number[]): number[] {
	let end = 0;
	return lasts.map((last, span) => {
		end += sizes[span] * (last - (span ? lasts[span - 1] : -1));
		return end;
	});
}

function readShown(report: DimensionReport): SpanList {
	const [sizes, hidden, filtered] = (['sizes', 'hidden', 'filtered'] as const).map((key) => {
		const spans = typeof report[key] === 'string' && readSpans(report[key], key !== 'sizes');
		if (!spans) throw new Error(`response has invalid value for ${key}`);
		return spans;
	});
	const shown = hideFlagged(sizes, hidden, filtered);
	if (!shown) throw new Error('response has lists that end apart');
	return shown;
}

function readOutlines({ groups = '' }: DimensionReport): DimensionOutlines {
	const outlines = DimensionOutlines.read(groups);
	if (!outlines) throw new Error('response has invalid value for groups');
	return outlines;
}

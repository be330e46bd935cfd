/** The formats in which a document can be had as a file. */

import { setImmediate } from 'node:timers/promises';
import { PDFDocument, type SKRSContext2D } from '@napi-rs/canvas';
import type { SheetDimension } from '../../src/geometry/sheet/SheetDimension';
import type { RawRectangle } from '../../src/protocol/rectangles';
import { PageLayout } from '../layout/PageLayout';
import type { Page as PaperPage } from '../layout/pages';
import type { OpenDocument } from '../OpenDocument';
import { paintPage } from '../objects/paint';
import type { CellRange } from '../sheet/cells/addresses';
import { paintSheet } from '../sheet/paint';
import type { Sheet } from '../sheet/Sheet';
import type { SheetDocument } from '../sheet/SheetDocument';
import { Fit } from '../sheet/wholeSheets/SheetPages';
import { interactionsOf } from '../slides/effects/tree';
import type { Slide } from '../slides/Slide';
import type { SlidesDocument } from '../slides/SlidesDocument';
import { writeShow } from '../slides/show/file';
import { writeHtml, writePlain } from '../text/copying/html';
import { writeMarkdown } from '../text/copying/markdown';
import { linksIn } from '../text/fields/links';
import type { TextDocument } from '../text/TextDocument';
import { withoutDeleted } from '../text/writing/changes';
import { TextPages } from '../vectors/TextPages';

/** A file that waits to be fetched. */
export interface Download {
	filename: string;
	type: string;
	content: string | Uint8Array;
}

type Content = Download['content'];
type Writer<Document> = (document: Document, options: ExportOptions) => Content | Promise<Content>;

/** The client's wishes, such as which sheets it wants: "2-3". */
export type ExportOptions = Record<string, { value?: unknown } | undefined>;

/** By the format's name: its media type, and what writes a document in it. */
export type Formats<Document = never> = ReadonlyMap<string, [type: string, write: Writer<Document>]>;

export const textFormats: Formats<TextDocument> = new Map<string, [string, Writer<TextDocument>]>([
	['pdf', ['application/pdf', writePdf]],
	['txt', ['text/plain; charset=utf-8', ({ text }) => writePlain(withoutDeleted(text.paragraphs))]],
	['md', ['text/markdown; charset=utf-8', ({ text }) => writeMarkdown(withoutDeleted(text.paragraphs))]],
	[
		'html',
		[
			'text/html; charset=utf-8',
			({ text }) => `<!doctype html>\n<meta charset="utf-8">\n${writeHtml(text.paragraphs)}\n`,
		],
	],
]);

/** Nothing when this server can't write the format. */
export async function convert(
	document: OpenDocument,
	filename: string,
	format: string,
	options: ExportOptions = {},
): Promise<Download | undefined> {
	const [type, write] = document.formats.get(format) ?? [];
	return type && write ? { filename, type, content: await write(document as never, options) } : undefined;
}

/** PDF measures in points. */
const POINT = 20;
/** Letters stand on whole pixels of the canvas; these are small enough not to show in print. */
const PIXELS_PER_POINT = 8;
export const PIXELS_PER_TWIP = PIXELS_PER_POINT / POINT;

function writePdf(document: TextDocument): Promise<Uint8Array> {
	return toPdf(document.name, textPages(document));
}

/** Others go on typing between the pages, so they have a layout of their own. */
export function textPages({ text, heading, layout: { page } }: TextDocument): Page[] {
	const { paragraphs } = text;
	const layout = new PageLayout(paragraphs, page);
	const pages = new TextPages(layout, paragraphs.length, heading);
	const links = linksIn(paragraphs).flatMap(({ link, range: { from, to } }) =>
		layout.selectionBetween(from, to).map((rectangle) => ({ link, rectangle })),
	);
	return pages.pageIds.map((id, number) => ({
		width: page.width,
		height: page.height,
		paint(context, pixelsPerTwip) {
			paintPage(context, pages.page(id)!, pixelsPerTwip);
			for (const { link, rectangle } of links) {
				const [x, y, width, height] = rectangle;
				if (layout.pageAt(y) !== number) continue;
				addLink(context, [x, y - layout.topOf(number), width, height], pixelsPerTwip, link);
			}
		},
	}));
}

/** Those to other slides aren't for paper. */
function withLinks(slide: Slide): Page {
	const { width, height } = slide;
	return {
		width,
		height,
		paint(context, pixelsPerTwip) {
			slide.paint(context, pixelsPerTwip);
			for (const { link, ...box } of interactionsOf(slide)) {
				if (link && !link.startsWith('#'))
					addLink(context, [box.x, box.y, box.width, box.height], pixelsPerTwip, link);
			}
		},
	};
}

function addLink(
	context: SKRSContext2D,
	[x, y, width, height]: RawRectangle,
	pixelsPerTwip: number,
	link: string,
): void {
	const sides = [x, y, x + width, y + height].map((twips) => twips * pixelsPerTwip);
	context.annotateLinkUrl(...(sides as RawRectangle), link);
}

export const slideFormats: Formats<SlidesDocument> = new Map([
	['pdf', ['application/pdf', ({ name, slides }: SlidesDocument) => toPdf(name, slides.map(withLinks))]],
	['svg', ['image/svg+xml; charset=utf-8', writeShow]],
]);

export const sheetFormats: Formats<SheetDocument> = new Map<string, [string, Writer<SheetDocument>]>([
	['csv', ['text/csv; charset=utf-8', (document) => document.writePlain()]],
	['pdf', ['application/pdf', writeSheets]],
]);

function writeSheets({ name, sheets }: SheetDocument, { SheetRange }: ExportOptions): Promise<Uint8Array> {
	const [, first = 1, last = sheets.length] = /^(\d+)-(\d+)$/.exec(String(SheetRange?.value)) ?? [];
	return toPdf(name, sheets.slice(Number(first) - 1, Number(last)).flatMap(sheetPages));
}

/**
 * As many columns as a page has room for, from the top down to the last cell or object, and then the next ones. Where
 * people have chosen what to print, each block of cells begins a page.
 */
export function sheetPages(sheet: Sheet): Page[] {
	const { ranges } = sheet.pages;
	sheet.conditions.finish();
	const all = [{ first: { column: 0, row: 0 }, last: sheet.drawnEnd }];
	return (ranges.length ? ranges : all).flatMap((range) => pagesOfCells(sheet, range));
}

function pagesOfCells(sheet: Sheet, { first, last }: CellRange): Page[] {
	const pages: Page[] = [];
	const { page, chosen } = sheet.pages;
	const { left, right, top, bottom } = page.text;
	const places = sheet.placesAt(POINT / PIXELS_PER_POINT);
	const [columns, rows] = [places.getColumnsGeometry(), places.getRowsGeometry()];
	// Whole columns and rows are printed as far as there is something to see.
	const end = {
		column: Math.max(first.column, Math.min(last.column, sheet.drawnEnd.column)),
		row: Math.max(first.row, Math.min(last.row, sheet.drawnEnd.row)),
	};
	const [, , width, height] = sheet.areaBetween({ first, last: end });
	const scale = Math.min(
		1,
		chosen.fit ? (right - left) / width : 1,
		chosen.fit === Fit.all ? (bottom - top) / height : 1,
	);
	const [roomAcross, roomDown] = [right - left, bottom - top].map((room) => Math.ceil(room / scale));
	for (const [column, lastColumn] of stretches(columns, first.column, end.column, roomAcross)) {
		for (const [row, lastRow] of stretches(rows, first.row, end.row, roomDown)) {
			const cells = [
				{ x: column, y: row },
				{ x: lastColumn, y: lastRow },
			] as const;
			// The last borders lie on the next cells, where there is nothing else.
			const spare = [
				lastColumn === sheet.drawnEnd.column ? PIXELS_PER_POINT : 0,
				lastRow === sheet.drawnEnd.row ? PIXELS_PER_POINT : 0,
			] as const;
			pages.push(pageOf(sheet, page, places.getCellsArea(...cells, 'corepixels'), spare, scale));
		}
	}
	return pages;
}

/** As many elements as there is room for, and the next ones. */
function* stretches(
	axis: SheetDimension,
	start: number,
	end: number,
	room: number,
): Generator<[first: number, last: number]> {
	for (let first = start; first <= end; ) {
		const edge = axis.getElementData(first, 'printtwips')!.startpos;
		const last = Math.min(end, Math.max(first, axis.getIndexFromPos(edge + room, 'printtwips') - 1));
		yield [first, last];
		first = last + 1;
	}
}

/** `cells` are pixels. */
function pageOf(
	sheet: Sheet,
	{ width: pageWidth, height: pageHeight, text }: PaperPage,
	[x, y, width, height]: RawRectangle,
	[spareAcross, spareDown]: readonly [number, number],
	scale: number,
): Page {
	return {
		width: pageWidth,
		height: pageHeight,
		paint(context, pixelsPerTwip) {
			const start = sheet.isRightToLeft ? text.right : text.left;
			context.translate(start * pixelsPerTwip, text.top * pixelsPerTwip);
			context.scale(sheet.isRightToLeft ? -scale : scale, scale);
			context.beginPath();
			context.rect(0, 0, width + spareAcross, height + spareDown);
			context.clip();
			const twipsPerPixel = POINT / PIXELS_PER_POINT;
			paintSheet(context, sheet, { x, y, width, height, pixelsPerTwip, twipsPerPixel }, true);
		},
	};
}

/** It is painted at `PIXELS_PER_TWIP`. */
export interface Page {
	/** Twips. */
	width: number;
	height: number;
	paint(context: SKRSContext2D, pixelsPerTwip: number): void;
}

async function toPdf(title: string, pages: Page[]): Promise<Uint8Array> {
	// Without a quality, photos would come uncompressed.
	const pdf = new PDFDocument({ title, encodingQuality: 90 });
	for (const page of pages) {
		const context = pdf.beginPage(page.width / POINT, page.height / POINT) as SKRSContext2D;
		context.scale(1 / PIXELS_PER_POINT, 1 / PIXELS_PER_POINT);
		page.paint(context, PIXELS_PER_TWIP);
		pdf.endPage();
		await setImmediate();
	}
	return pdf.close();
}

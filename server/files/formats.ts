/** The formats in which a document can be had as a file. */

import { setImmediate } from 'node:timers/promises';
import { PDFDocument, type SKRSContext2D } from '@napi-rs/canvas';
import { PageLayout } from '../layout/PageLayout';
import { paintPages } from '../layout/paint';
import type { OpenDocument } from '../OpenDocument';
import type { SlidesDocument } from '../slides/SlidesDocument';
import { withoutDeleted } from '../text/changes';
import { writeHtml, writePlain } from '../text/html';
import { writeMarkdown } from '../text/markdown';
import type { TextDocument } from '../text/TextDocument';

/** A file that waits to be fetched. */
export interface Download {
	filename: string;
	type: string;
	content: string | Uint8Array;
}

type Content = Download['content'];
type Writer<Document> = (document: Document) => Content | Promise<Content>;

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
): Promise<Download | undefined> {
	const [type, write] = document.formats.get(format) ?? [];
	return type && write ? { filename, type, content: await write(document as never) } : undefined;
}

/** PDF measures in points. */
const POINT = 20;
/** Letters stand on whole pixels of the canvas; these are small enough not to show in print. */
const PIXELS_PER_POINT = 8;

/** Others go on typing between the pages, so it has a layout of its own. */
function writePdf({ text, name }: TextDocument): Promise<Uint8Array> {
	const layout = new PageLayout(text.paragraphs);
	const pages = layout.pages.map(
		([left, top, width, height]): PdfPage => ({
			width,
			height,
			paint(context, pixelsPerTwip) {
				const [x, y, pixels] = [left, top, height].map((twips) => twips * pixelsPerTwip);
				paintPages(context, layout, { x, y, height: pixels, pixelsPerTwip });
			},
		}),
	);
	return toPdf(name, pages);
}

export const slideFormats: Formats<SlidesDocument> = new Map([
	['pdf', ['application/pdf', ({ name, slides }: SlidesDocument) => toPdf(name, slides)]],
]);

interface PdfPage {
	/** Twips. */
	width: number;
	height: number;
	paint(context: SKRSContext2D, pixelsPerTwip: number): void;
}

async function toPdf(title: string, pages: PdfPage[]): Promise<Uint8Array> {
	const pdf = new PDFDocument({ title });
	for (const page of pages) {
		const context = pdf.beginPage(page.width / POINT, page.height / POINT) as SKRSContext2D;
		context.scale(1 / PIXELS_PER_POINT, 1 / PIXELS_PER_POINT);
		page.paint(context, PIXELS_PER_POINT / POINT);
		pdf.endPage();
		await setImmediate();
	}
	return pdf.close();
}

/**
 * The pages of a text, for clients that draw them themselves. A paragraph is an entry on each page that it stands on,
 * and keeps its id while it is there: who types in it has only this entry sent.
 */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { VectorEntry } from '../../src/protocol/vectors/pages';
import { type Area, bandOf } from '../layout/changedArea';
import { changesLooks } from '../layout/changesLooks';
import { type Line, OVERHANG } from '../layout/lines';
import type { PageLayout } from '../layout/PageLayout';
import type { TextPlace } from '../layout/Placed';
import { drawnEdges } from '../layout/pageEdges';
import { drawnCodes, drawnParagraph, paragraphsOf } from '../layout/primitives';
import type { PaintArea } from '../OpenDocument';
import type { DrawnPage } from '../objects/pages';
import { paintPage } from '../objects/paint';
import type { ParagraphChange } from '../text/TextModel';
import { DARK_GROUND } from '../tiles/darkGround';

/** Of the frame that holds the text, and of what stands above and below it. 1 is the page itself. */
const FRAME = 2;
const EDGES = 3;

/** Those that nobody looks at are worked out anew when they are asked for. */
const KEPT_PAGES = 100;

interface PageLook {
	showsCodes?: boolean;
	/** Of the tiles: the two sides of a comparison have their own. */
	mode?: number;
}

interface DrawnEntry {
	version: number;
	entry: VectorEntry;
	/** What it was drawn from. */
	source: readonly unknown[];
	/** Of a paragraph. */
	lines?: readonly Line[];
}

export class TextPages {
	/** Of the paragraphs, in their order. */
	private readonly ids: number[];
	private latestId = EDGES;
	private latestVersion = 0;
	private readonly pages = new Map<string, TextPage>();

	constructor(
		readonly layout: PageLayout,
		paragraphs: number,
		/** What stands above the text. */
		readonly title: string,
	) {
		this.ids = Array.from({ length: paragraphs }, () => ++this.latestId);
	}

	/** In the order of the pages. */
	get pageIds(): string[] {
		return Array.from({ length: this.layout.pageCount }, (_, page) => idOf(page));
	}

	nextVersion(): number {
		return ++this.latestVersion;
	}

	idOf(paragraph: number): number {
		return this.ids[paragraph];
	}

	/** After the layout has followed a change, which has made this area look different. */
	follow({ first, removed, inserted }: ParagraphChange, area: Area | undefined): void {
		const isCounted = inserted.length === removed;
		if (!isCounted) {
			const kept = this.ids.slice(first, first + Math.min(removed, inserted.length));
			while (kept.length < inserted.length) kept.push(++this.latestId);
			this.ids.splice(first, removed, ...kept);
		}
		// Each run knows all of its paragraph, and the number that it has.
		const last = first + inserted.length - 1;
		const [, top] = this.layout.caretAt({ paragraph: first, offset: 0 });
		const [, end, , height] = this.layout.caretAt({ paragraph: last, offset: Number.POSITIVE_INFINITY });
		const from = Math.min(top, area?.top ?? top);
		const to = isCounted ? Math.max(end + height, area?.bottom ?? 0) : Number.POSITIVE_INFINITY;
		for (const page of this.pages.values()) page.noteChange(from, to);
	}

	page(id: string, showsCodes = false): TextPage | undefined {
		const number = Number(/^t(\d+)$/.exec(id)?.[1]) - 1;
		return number >= 0 && number < this.layout.pageCount ? this.pageAt(number, { showsCodes }) : undefined;
	}

	/** Tiles show what clients draw themselves. Where no page is, the canvas stays empty. */
	paint(context: SKRSContext2D, { x, y, height, pixelsPerTwip, onDark, ...look }: PaintArea): void {
		const { layout } = this;
		const toPixels = (twips: number) => Math.round(twips * pixelsPerTwip);
		const last = Math.min(layout.pageCount, layout.pageAt((y + height) / pixelsPerTwip) + 1);
		for (let number = layout.pageAt(Math.max(0, y) / pixelsPerTwip); number < last; number++) {
			const page = this.pageAt(number, look);
			context.save();
			// Whole pixels, so that each is either paper or nothing.
			context.translate(-x, toPixels(page.top) - y);
			context.fillStyle = onDark ? DARK_GROUND : 'white';
			context.fillRect(0, 0, toPixels(page.width), toPixels(page.top + page.height) - toPixels(page.top));
			const [top, bottom] = [y, y + height].map((pixels) => pixels / pixelsPerTwip);
			paintPage(context, page.between(top, bottom), pixelsPerTwip, { onDark, withAids: true });
			context.restore();
		}
	}

	private pageAt(number: number, { showsCodes = false, mode = 0 }: PageLook): TextPage {
		const key = [number, showsCodes, mode].join();
		const page = this.pages.get(key) ?? new TextPage(this, number, { showsCodes, mode });
		this.pages.delete(key);
		this.pages.set(key, page);
		if (this.pages.size > KEPT_PAGES) this.pages.delete(this.pages.keys().next().value!);
		return page;
	}
}

const idOf = (page: number) => `t${page + 1}`;

class TextPage implements DrawnPage {
	readonly id: string;
	version: number;
	private drawn = new Map<number, DrawnEntry>();
	private isCurrent = false;

	constructor(
		private readonly text: TextPages,
		private readonly number: number,
		private readonly look: PageLook,
	) {
		this.id = idOf(number);
		this.version = text.nextVersion();
	}

	get width(): number {
		return this.text.layout.page.width;
	}

	get height(): number {
		return this.text.layout.page.height;
	}

	get top(): number {
		return this.text.layout.topOf(this.number);
	}

	noteChange(top: number, bottom: number): void {
		if (top > this.top + this.height || bottom < this.top) return;
		this.isCurrent = false;
		this.version = this.text.nextVersion();
	}

	entries(): readonly DrawnEntry[] {
		if (!this.isCurrent) this.draw();
		this.isCurrent = true;
		return [...this.drawn.values()];
	}

	/** With only those lines that reach into a stretch of the document: a tile shows few of a long paragraph. */
	between(top: number, bottom: number): DrawnPage {
		const isSeen = (line: Line) => {
			const band = bandOf(line);
			return band.top - OVERHANG < bottom && band.bottom + OVERHANG > top;
		};
		const entries = this.entries().flatMap((drawn) => {
			const { lines, entry } = drawn;
			if (!lines || lines.every(isSeen)) return [drawn];
			if (!lines.some(isSeen)) return [];
			const [paragraph] = entry.primitives!;
			const children = paragraph.children!.filter((_, i) => isSeen(lines[i]));
			return [{ ...drawn, entry: { ...entry, primitives: [{ ...paragraph, children }] } }];
		});
		const { id, width, height, version } = this;
		return { id, width, height, version, entries: () => entries };
	}

	private draw(): void {
		const { text, number, top, height } = this;
		const { layout, title } = text;
		const before = this.drawn;
		this.drawn = new Map();
		/** What has stayed as it was keeps its entry. */
		const keep = (
			id: number,
			source: readonly unknown[],
			draw: () => Omit<DrawnEntry, 'version' | 'source'>,
		) => {
			const known = before.get(id);
			const isSame =
				known?.source.length === source.length && known.source.every((it, i) => it === source[i]);
			this.drawn.set(id, isSame ? known : { version: this.version, source, ...draw() });
		};
		const { page } = layout;
		if (page.hasHeader || page.hasFooter) {
			const box = boxOf(0, 0, page.width, page.height);
			keep(EDGES, [page, title], () => ({
				entry: { id: EDGES, ...box, primitives: drawnEdges(page, number, title) },
			}));
		}
		// Some lines of a long table's row are on other pages.
		const own = layout.linesBetween(top, top + height).filter((line) => layout.pageAt(line.top) === number);
		for (const lines of paragraphsOf(own)) {
			const id = text.idOf(lines[0].paragraph);
			const source = lines.flatMap((line) => [line, line.top, line.label, line.paragraph]);
			keep(id, source, () => ({ entry: this.drawParagraph(id, lines), lines }));
		}
	}

	/** Where the text lies on it. */
	get place(): TextPlace {
		return { left: 0, top: -this.top, scale: 1 };
	}

	private drawParagraph(id: number, lines: readonly Line[]): VectorEntry {
		const { place } = this;
		const { showsCodes, mode = 0 } = this.look;
		const drawn = drawnParagraph(lines, place, {}, changesLooks[mode]);
		const [left, top, right, bottom] = drawn.bounds!;
		const { page } = lines[0].room;
		const [from, to] = [Math.min(left, page.left), Math.max(right, page.right)];
		return {
			id,
			parent: FRAME,
			...boxOf(from - OVERHANG, top - OVERHANG, to + OVERHANG, bottom + OVERHANG),
			primitives: [drawn],
			...(showsCodes && { aids: drawnCodes(lines, place) }),
		};
	}
}

function boxOf(left: number, top: number, right: number, bottom: number) {
	return { x: left, y: top, width: right - left, height: bottom - top };
}

/**
 * The pages of a text, for clients that draw them themselves. A paragraph is an entry on each page that it stands on,
 * and keeps its id while it is there: who types in it has only this entry sent.
 */

import type { VectorEntry } from '../../src/protocol/vectors/pages';
import type { Area } from '../layout/changedArea';
import { OVERHANG } from '../layout/lines';
import type { PageLayout } from '../layout/PageLayout';
import { drawnEdges } from '../layout/pageEdges';
import { drawnCodes, drawnParagraph, paragraphsOf } from '../layout/primitives';
import type { DrawnPage } from '../objects/pages';
import type { ParagraphChange } from '../text/TextModel';

/** Of the frame that holds the text, and of what stands above and below it. 1 is the page itself. */
const FRAME = 2;
const EDGES = 3;

/** Those that nobody looks at are worked out anew when they are asked for. */
const KEPT_PAGES = 100;

interface DrawnEntry {
	version: number;
	entry: VectorEntry;
	/** What it was drawn from. */
	source: readonly unknown[];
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

	/** After the layout has followed a change, which has altered this area. */
	follow({ first, removed, inserted }: ParagraphChange, area: Area | undefined): void {
		const isCounted = inserted.length === removed;
		if (!isCounted) {
			const kept = this.ids.slice(first, first + Math.min(removed, inserted.length));
			while (kept.length < inserted.length) kept.push(++this.latestId);
			this.ids.splice(first, removed, ...kept);
		}
		if (!area) return;
		// The paragraphs behind it have other numbers now.
		const bottom = isCounted ? area.bottom : Number.POSITIVE_INFINITY;
		for (const page of this.pages.values()) page.noteChange(area.top, bottom);
	}

	page(id: string, showsCodes: boolean): DrawnPage | undefined {
		const number = Number(/^t(\d+)$/.exec(id)?.[1]) - 1;
		if (!(number >= 0 && number < this.layout.pageCount)) return undefined;
		const key = `${id} ${showsCodes}`;
		const page = this.pages.get(key) ?? new TextPage(this, number, showsCodes);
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
		private readonly showsCodes: boolean,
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

	/** What has stayed as it was keeps its entry. */
	private draw(): void {
		const before = this.drawn;
		this.drawn = new Map();
		const add = (id: number, source: readonly unknown[], draw: () => Omit<VectorEntry, 'id'>) => {
			const known = before.get(id);
			const isSame =
				known?.source.length === source.length && known.source.every((it, i) => it === source[i]);
			const entry = isSame ? known : { version: this.version, source, entry: { id, ...draw() } };
			this.drawn.set(id, entry);
		};
		const { text, number, top, showsCodes } = this;
		const { layout, title } = text;
		const place = { left: 0, top: -top, scale: 1 };
		const { page } = layout;
		if (page.hasHeader || page.hasFooter)
			add(EDGES, [page, title], () => ({
				...boxOf(0, 0, page.width, page.height),
				primitives: drawnEdges(page, number, title),
			}));
		for (const lines of paragraphsOf(layout.linesBetween(top, top + this.height))) {
			const [{ paragraph, room }] = lines;
			const source = lines.flatMap((line) => [line, line.top, line.label, line.paragraph]);
			add(text.idOf(paragraph), source, () => {
				const drawn = drawnParagraph(lines, place);
				const [left, upper, right, lower] = drawn.bounds!;
				return {
					parent: FRAME,
					...boxOf(
						Math.min(left, room.page.left) - OVERHANG,
						upper - OVERHANG,
						Math.max(right, room.page.right) + OVERHANG,
						lower + OVERHANG,
					),
					primitives: [drawn],
					...(showsCodes && { aids: drawnCodes(lines, place) }),
				};
			});
		}
	}
}

function boxOf(left: number, top: number, right: number, bottom: number) {
	return { x: left, y: top, width: right - left, height: bottom - top };
}

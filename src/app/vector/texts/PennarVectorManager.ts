/** Draws the pages of texts from what is on them: each paragraph is an entry by itself, on each of its pages. */

import type { CanvasSectionObject } from '../../../canvas/CanvasSectionObject';
import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { RawRectangle } from '../../../protocol/rectangles';
import { type VectorEntry, VectorMode } from '../../../protocol/vectors/pages';
import type { Context } from '../../../vector/canvases';
import { hit, topmostEntryAt } from '../../../vector/hits/VectorHitTest';
import { isTypedIn } from '../../../vector/typing/layOn';
import type { Renderer } from '../../tiles/Renderer';
import type { PlacedPage } from '../carets/CaretMoves';
import { type VectorPartData, vectorIndexKey } from '../VectorPartData';
import { VectorPartManagerBase } from '../VectorPartManagerBase';

/** Who scrolls back finds so many pages that are out of sight as they were. */
const MOST_PAGES_ASIDE = 30;
/** As long as so many pages are on their way, none is asked for ahead. */
const MOST_ASKED_AHEAD = 3;

const MODE = VectorMode.Slides;

export class PennarVectorManager extends VectorPartManagerBase implements Renderer {
	/** The pages in view and near it. */
	private _wanted: ReadonlySet<string> = new Set();

	constructor(protected readonly _makeSection: (manager: PennarVectorManager) => CanvasSectionObject) {
		super();
	}

	kind(): 'text' {
		return 'text';
	}

	/** The section asks for what it paints. */
	override update(): void {
		app.sectionContainer?.requestReDraw();
	}

	protected override _pagesInView(): { part: string; mode: number }[] {
		return Array.from(this._wanted, (part) => ({ part, mode: MODE }));
	}

	// --- What the section asks

	/** In twips of the document, in the order of the pages. */
	pageRectangles(): readonly RawRectangle[] {
		return app.file.pennar.pageRectangleList;
	}

	/** Those before and behind it too, if they are there. */
	override pagesAround(y: number): readonly PlacedPage[] {
		const rectangles = this.pageRectangles();
		const page = Math.max(
			0,
			rectangles.findLastIndex(([, top]) => top <= y),
		);
		return [page - 1, page, page + 1].flatMap((index) => {
			const data = this._parts.get(vectorIndexKey(this.partIdAt(index), MODE));
			if (!data) return [];
			const [left, top] = rectangles[index];
			return [{ data, left, top }];
		});
	}

	override get textVersion(): number | undefined {
		const versions = Array.from(this._parts.values(), ({ version }) => version);
		return versions.length ? Math.max(...versions) : undefined;
	}

	/** The frame of the text at a place of the document, or of the one that the page has. */
	textFrameAt(place: SimplePoint): number | undefined {
		const texts = this.textsAt(place);
		return (texts?.pressed ?? texts?.first)?.parent;
	}

	/** Whether a press there is about more than letters: a link, a field or a picture. */
	meansMoreAt(place: SimplePoint): boolean {
		const { pressed, position } = this.textsAt(place) ?? {};
		const found = position && hit(pressed?.primitives, position);
		if (!found?.field) return found?.kind === 'bitmap' || found?.link === true;
		return this.caretMoves.labelPointerAt(place, pressed!.parent!) === undefined;
	}

	/** Pictures go along with the mouse. */
	isCarriedAt(place: SimplePoint): boolean {
		const { pressed, position } = this.textsAt(place) ?? {};
		return position !== undefined && hit(pressed?.primitives, position)?.kind === 'bitmap';
	}

	private textsAt({ x, y }: SimplePoint) {
		const rectangles = this.pageRectangles();
		const index = rectangles.findIndex(
			([left, top, width, height]) => x >= left && x < left + width && y >= top && y < top + height,
		);
		const data = this._parts.get(vectorIndexKey(this.partIdAt(index), MODE));
		if (!data) return undefined;
		const [left, top] = rectangles[index];
		const position = { x: x - left, y: y - top, toleranceX: 0, toleranceY: 0 };
		const isText = ({ parent }: VectorEntry) => parent !== undefined;
		const pressed = topmostEntryAt(
			data,
			position,
			isText,
			(entry) => PennarVectorManager.entryOrigin(data, entry),
			() => true,
		)?.entry;
		return { position, pressed, first: [...data.objects.values()].find(isText) };
	}

	/** Empty as long as it isn't known. */
	override partIdAt(index: number): string {
		return app.file.pennar.pageIds?.[index] ?? '';
	}

	requestTextPage(pageId: string): VectorPartData | undefined {
		return this.requestPartById(pageId, MODE);
	}

	/** Each answer paints the view anew, which then asks for the next ones. */
	requestTextPageAhead(pageId: string): void {
		let out = 0;
		for (const wanted of this._wanted) if (this._requests.isOut(vectorIndexKey(wanted, MODE))) out++;
		if (out < MOST_ASKED_AHEAD) this.requestPartById(pageId, MODE);
	}

	/** Others are let go of, the first that came first, once there are many. */
	keepTextPages(wanted: ReadonlySet<string>): void {
		this._wanted = wanted;
		const aside = [...this._parts].filter(([, { partId }]) => !wanted.has(partId));
		if (aside.length > MOST_PAGES_ASIDE)
			this._dropParts(aside.slice(0, -MOST_PAGES_ASIDE).map(([key]) => key));
	}

	/** With their pictures: a long text may have more of them than there is memory for. */
	protected override _dropParts(keys: readonly string[]): void {
		const dropped = keys.flatMap((key) => this._parts.get(key) ?? []);
		super._dropParts(keys);
		this.resources.release(objectsOf(dropped), () => objectsOf(this._parts.values()));
	}

	/** The context's unit is a twip of the page. */
	renderTextPage(
		context: Context,
		data: VectorPartData,
		drawsEntry: (entry: VectorEntry) => boolean = () => true,
	): void {
		const renderer = this._renderer;
		renderer.setSlideBounds(data.slideWidth, data.slideHeight);
		renderer.setAuthoredColors(false);
		renderer.setEditViewContentVisible(!app.file.fileBasedView);
		renderer.setUpPageColors();
		renderer.notePage(context);
		try {
			for (const id of data.order) {
				const entry = data.objects.get(id);
				if (!entry || entry.printed === false || !drawsEntry(entry)) continue;
				this._renderEntry(context, data, entry);
				if (entry.aids) this._renderEntry(context, data, entry, entry.aids);
			}
		} finally {
			renderer.notePage(null);
		}
	}

	override cornerOf({ partId }: VectorPartData): readonly [x: number, y: number] {
		const index = app.file.pennar.pageIds?.indexOf(partId) ?? -1;
		const [x, y] = this.pageRectangles()[index] ?? [0, 0];
		return [x, y];
	}

	/** What this view has typed there, and the server hasn't answered: another value after each change. */
	entryEdits(entry: VectorEntry): object | undefined {
		return isTypedIn(entry) ? entry : undefined;
	}

	/** Changes whenever a picture or a font has come that the page may use. */
	resourceLoadsFor(_pageId: string): number {
		return this.resources.version;
	}
}

function objectsOf(pages: Iterable<VectorPartData>): VectorEntry[] {
	return Array.from(pages, ({ objects }) => [...objects.values()]).flat();
}

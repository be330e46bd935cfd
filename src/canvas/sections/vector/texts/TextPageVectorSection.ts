/**
 * Shows the pages of a text that are drawn from their objects. The pixels of each page in view are kept: a frame in which
 * nothing changed copies them, and after a letter only the paragraph around it is drawn again (`KeptPage.ts`).
 */

import type { PennarVectorManager } from '../../../../app/vector/texts/PennarVectorManager';
import { vectorChanges } from '../../../../app/vector/VectorChangeListeners';
import type { VectorPartData } from '../../../../app/vector/VectorPartData';
import type { ViewLayoutBase } from '../../../../app/view/ViewLayoutBase';
import { app } from '../../../../core/app';
import { type Pair, SimplePoint } from '../../../../geometry/SimplePoint';
import type { RawRectangle } from '../../../../protocol/rectangles';
import type { VectorEntry } from '../../../../protocol/vectors/pages';
import type { Context } from '../../../../vector/canvases';
import { documentBackground } from '../../../../vector/colors/VectorColors';
import { CanvasSectionObject } from '../../../CanvasSectionObject';
import { CSections } from '../../../CSections';
import { pressTakers } from '../../pointer/presses';
import { textPresses } from '../textPresses';
import { KeptPage, type PagePlace } from './KeptPage';

/** Of all kept canvases together, however large the view is. */
const MOST_KEPT_PIXELS = 16_000_000;

interface PageInSight {
	id: string;
	/** On the section, in pixels. */
	origin: Pair;
	size: Pair;
}

export class TextPageVectorSection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	/** By the ids of the pages. */
	private readonly kept = new Map<string, KeptPage>();
	/** How often something has changed, and how often it may have been anything. */
	private changes = 0;
	private changesOfAll = 0;

	constructor(private readonly manager: PennarVectorManager) {
		super(CSections.VectorContent.name, CSections.VectorContent);
	}

	override onInitialize(): void {
		vectorChanges.add(this.onVectorChanged);
		pressTakers.add('text', textPresses(this.manager), this.signal);
		// Text that was drawn meanwhile stands there in another font.
		document.fonts.addEventListener('loadingdone', this.onAnyChange, { signal: this.signal });
	}

	override onRemove(): void {
		vectorChanges.remove(this.onVectorChanged);
		this.kept.clear();
	}

	private readonly onVectorChanged = (answered?: readonly number[]) => {
		this.changes++;
		if (!answered) this.changesOfAll++;
		app.sectionContainer.requestReDraw();
	};

	private readonly onAnyChange = () => this.onVectorChanged();

	/** The page's corner on the section. */
	static pageOrigin(layout: ViewLayoutBase, _index: number, [x, y]: RawRectangle): Pair {
		const corner = new SimplePoint(x, y);
		const [left, top] = app.sectionContainer.getDocumentAnchor();
		return [layout.documentToViewX(corner) - left, layout.documentToViewY(corner) - top];
	}

	override onDraw(): void {
		const layout = app.activeDocument?.activeLayout;
		if (!layout) return;
		const { inView, near } = this.pagesInSight(layout);
		if (app.sectionContainer.isInZoomAnimation()) {
			for (const page of inView) this.drawZoomFrame(page);
			return;
		}
		const wanted = new Set([...inView, ...near].map(({ id }) => id));
		const visible = new Set(inView.map(({ id }) => id));
		const keeps = !app.map._debug?.vectorCacheOff;
		if (!keeps) this.kept.clear();
		for (const page of inView) {
			const data = this.manager.requestTextPage(page.id);
			// What is kept has its paper.
			if (data && keeps && this.drawKept(page, data, visible)) continue;
			this.fillPaper(page);
			if (data) this.drawPage(this.context, data, page.origin);
		}
		for (const [id, { canvas }] of this.kept) if (!canvas || !wanted.has(id)) this.kept.delete(id);
		if (!inView.length) return;
		this.manager.keepTextPages(wanted);
		for (const { id } of near) this.manager.requestTextPageAhead(id);
	}

	/** Those whose paper shows, and those that a scroll by the height of the view would show. */
	private pagesInSight(layout: ViewLayoutBase): { inView: PageInSight[]; near: PageInSight[] } {
		const [width, height] = this.size;
		const inView: PageInSight[] = [];
		const near: PageInSight[] = [];
		// Also side by side, pages that follow each other are near each other.
		const { y1, y2 } = layout.viewedRectangle;
		const [from, to] = [y1 - (y2 - y1), y2 + (y2 - y1)];
		const pages = this.manager.pageRectangles();
		for (let index = firstBelow(pages, from); index < pages.length && pages[index][1] <= to; index++) {
			const rectangle = pages[index];
			const id = this.manager.partIdAt(index);
			if (!id) continue;
			const origin = TextPageVectorSection.pageOrigin(layout, index, rectangle);
			// Whole pixels, or the paper's edge would blur.
			const size = rectangle.slice(2).map((twips) => Math.round(twips * app.twipsToPixels)) as Pair;
			const [right, bottom] = [origin[0] + size[0], origin[1] + size[1]];
			if (right < 0 || origin[0] > width || bottom < -height || origin[1] > 2 * height) continue;
			(bottom >= 0 && origin[1] <= height ? inView : near).push({ id, origin, size });
		}
		return { inView, near };
	}

	/** What is kept is stretched: it is drawn again when the zoom is over. */
	private drawZoomFrame(page: PageInSight): void {
		this.fillPaper(page);
		const kept = this.kept.get(page.id);
		if (kept?.canvas) kept.copyStretched(this.context, page.origin, page.size);
		else {
			const data = this.manager.requestTextPage(page.id);
			if (data) this.drawPage(this.context, data, page.origin);
		}
	}

	private fillPaper({ origin, size }: PageInSight): void {
		this.context.fillStyle = documentBackground();
		this.context.fillRect(...origin, ...size);
	}

	/** False when the page keeps no pixels. */
	private drawKept(page: PageInSight, data: VectorPartData, visible: ReadonlySet<string>): boolean {
		const { id } = page;
		const place = KeptPage.placeOf(page.origin, page.size);
		const key = [
			...[this.changesOfAll, this.manager.resourceLoadsFor(id), app.twipsToPixels],
			...[...place.paper, ...place.canvas, data.slideWidth, data.slideHeight, documentBackground()],
		].join(':');
		let kept = this.kept.get(id);
		if (!kept || kept.data !== data || kept.key !== key || !kept.update(this.changes)) {
			const canvas = this.canvasFor(id, place, visible);
			kept = new KeptPage(data, key, place, canvas, this.changes, {
				editsOf: (entry) => this.manager.entryEdits(entry),
				draw: (context, drawsEntry) => this.drawPage(context, data, place.paper, drawsEntry),
			});
			this.kept.delete(id);
			this.kept.set(id, kept);
		}
		if (!kept.canvas) return false;
		const [left, top] = place.corner;
		this.context.drawImage(kept.canvas, left, top);
		return true;
	}

	/** None when there would be too many: then pages out of view lose theirs first. */
	private canvasFor(
		id: string,
		{ canvas: [width, height] }: PagePlace,
		visible: ReadonlySet<string>,
	): HTMLCanvasElement | undefined {
		const budget = Math.min(3 * this.size[0] * this.size[1], MOST_KEPT_PIXELS) - width * height;
		const own = this.kept.get(id)?.canvas;
		const others = () =>
			[...this.kept].reduce((sum, [other, kept]) => sum + (other === id ? 0 : kept.pixels), 0);
		if (others() > budget) {
			for (const other of [...this.kept.keys()]) if (!visible.has(other)) this.kept.delete(other);
		}
		if (others() > budget) return undefined;
		const canvas = own ?? this.makeCanvas();
		if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
		return canvas;
	}

	private makeCanvas(): HTMLCanvasElement {
		const canvas = document.createElement('canvas');
		// The graphics card has lost the picture.
		canvas.addEventListener('contextrestored', this.onAnyChange, { signal: this.signal });
		return canvas;
	}

	/** What throws costs this page only. */
	private drawPage(
		context: Context,
		data: VectorPartData,
		[left, top]: Pair,
		drawsEntry?: (entry: VectorEntry) => boolean,
	): boolean {
		context.save();
		try {
			context.translate(left, top);
			context.scale(app.twipsToPixels, app.twipsToPixels);
			this.manager.renderTextPage(context, data, drawsEntry);
			return true;
		} catch (failure) {
			app.console.error(`TextPageVectorSection: page ${data.partId} could not be drawn:`, failure);
			return false;
		} finally {
			context.restore();
		}
	}
}

/** The first page that ends below a height. A frame must not take longer for there being many. */
function firstBelow(pages: readonly RawRectangle[], height: number): number {
	let [low, high] = [0, pages.length];
	while (low < high) {
		const middle = (low + high) >> 1;
		const [, top, , pageHeight] = pages[middle];
		if (top + pageHeight < height) low = middle + 1;
		else high = middle;
	}
	return low;
}

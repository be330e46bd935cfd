/** Draws the slides of presentations and the pages of drawings from their objects. */

import type { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { app } from '../../core/app';
import { ObjectKind, type VectorEntry, VectorMode } from '../../protocol/vectors/pages';
import type { Context } from '../../vector/canvases';
import type { Renderer } from '../tiles/Renderer';
import type { PlacedPage } from './carets/CaretMoves';
import { type VectorPartData, vectorIndexKey } from './VectorPartData';
import { VectorPartManagerBase } from './VectorPartManagerBase';

export interface PageOptions {
	/** With what only editors see, such as the prompt of an empty text. */
	editView?: boolean;
	/** In the document's own colours, whatever the theme. */
	authoredColors?: boolean;
	/** They stand over the page, and work. */
	withoutFormControls?: boolean;
}

export class SlidraVectorManager extends VectorPartManagerBase implements Renderer {
	constructor(private readonly _makeSection: (manager: SlidraVectorManager) => CanvasSectionObject) {
		super();
	}

	kind(): 'slides' {
		return 'slides';
	}

	addSections(): void {
		app.sectionContainer.addSection(this._makeSection(this));
	}

	/** Also asks for the master page. */
	override requestPartById(partId: string, mode: number): VectorPartData | undefined {
		const data = super.requestPartById(partId, mode);
		if (data?.masterPartId) super.requestPartById(data.masterPartId, VectorMode.MasterPages);
		return data;
	}

	/** Who leafs or scrolls on sees the next page at once. */
	requestPagesNearby(): void {
		const layer = app.map._docLayer;
		for (const { part, mode } of this._pagesInView()) {
			const index = layer.getIndexFromPart(part);
			for (const next of [index + 1, index - 1]) this.requestPartById(this.partIdAt(next), mode);
		}
	}

	/** Places are counted from the slide that is edited. */
	override pagesAround(): readonly PlacedPage[] {
		const data = this.requestPartById(app.map._docLayer.getSelectedPart(), app.activeDocument.activeModes[0]);
		return data ? [{ data, left: 0, top: 0 }] : [];
	}

	protected override _masterOf({ masterPartId }: VectorPartData): VectorPartData | undefined {
		return this._parts.get(vectorIndexKey(masterPartId ?? '', VectorMode.MasterPages));
	}

	protected override _pagesInView(): { part: string; mode: number }[] {
		return app.activeDocument?.activeLayout.getPanes() ?? [];
	}

	// --- Drawing. The context's unit is a twip of the page.

	renderInto(context: Context, data: VectorPartData, options: PageOptions = {}): void {
		const master = this._masterOf(data);
		this._beginPage(data, options);
		this._renderer.notePage(context);
		try {
			for (const id of data.order) {
				const entry = data.objects.get(id);
				if (!entry || (options.withoutFormControls && entry.objectKind === ObjectKind.control)) continue;
				this._renderEntry(context, data, entry);
				// The page itself is the first.
				if (entry.kind === 'page' && master) this._renderMaster(context, master);
			}
		} finally {
			this._renderer.notePage(null);
		}
	}

	/** The outlines of empty placeholders, over the page. */
	renderPlaceholderAids(context: Context, data: VectorPartData): void {
		this._beginPage(data, { editView: true });
		for (const id of data.order) {
			const entry = data.objects.get(id);
			if (entry?.aids) this._renderEntry(context, data, entry, entry.aids);
		}
	}

	private _beginPage(data: VectorPartData, { editView = false, authoredColors = false }: PageOptions): void {
		const renderer = this._renderer;
		renderer.setSlideBounds(data.slideWidth, data.slideHeight);
		renderer.setAuthoredColors(authoredColors);
		renderer.setEditViewContentVisible(editView);
		const page = pageEntryOf(data);
		const master = this._masterOf(data);
		renderer.setUpPageColors(page?.primitives?.length ? page : ((master && pageEntryOf(master)) ?? page));
		// What has no colour of its own must not follow the view either.
		if (authoredColors) renderer.setDocumentBackground('#FFFFFF');
	}

	/** The slide has its own background. */
	private _renderMaster(context: Context, master: VectorPartData): void {
		for (const id of master.order) {
			const entry = master.objects.get(id);
			if (entry && entry.kind !== 'page') this._renderEntry(context, master, entry);
		}
	}
}

function pageEntryOf({ objects, order }: VectorPartData): VectorEntry | undefined {
	return order.map((id) => objects.get(id)).find((entry) => entry?.kind === 'page');
}

/** Draws the slides of presentations and the pages of drawings from their objects. */

import type { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { app } from '../../core/app';
import type { ReadonlyQuad } from '../../geometry/SimpleRectangle';
import {
	ObjectKind,
	type VectorEntry,
	VectorMode,
	type VectorPrimitives,
	vectorPrimitivesRequest,
} from '../../protocol/vectors/pages';
import type { Primitive, RunPrimitive } from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../../vector/canvases';
import type { Bitmap, ColorOverride, TextOverride } from '../../vector/VectorPrimitiveRenderer';
import type { Renderer } from '../tiles/Renderer';
import type { PlacedPage } from './carets/CaretMoves';
import { drawsScenes, switchScenes } from './scenes/loading';
import { clipTo, type DrawState, type DrawStates, stateOf } from './slides/drawStates';
import { drawnTextEdits, type EditedObject, opacityBeside, textEntryOf } from './slides/pageEntries';
import { type VectorPartData, vectorIndexKey } from './VectorPartData';
import { VectorPartManagerBase } from './VectorPartManagerBase';

/** Positions in the paint order of a page; the last one isn't among them. */
export interface PaintRange {
	start: number;
	end: number;
}

export interface PageOptions {
	/** With what only editors see, such as the prompt of an empty text. */
	editView?: boolean;
	/** In the document's own colours, whatever the theme. */
	authoredColors?: boolean;
	/** They stand over the page, and work. */
	withoutFormControls?: boolean;
	/** Drawn in the place of pictures of the document, by their checksums. */
	drawnInstead?: ReadonlyMap<number, Bitmap>;
	/** All others stay away, but for the page itself. */
	drawsEntry?: (entry: VectorEntry) => boolean;
	/** What isn't in it steps back. */
	edited?: EditedObject;
	/** It works in its place, and hides what lies below its window: x, y, width and height on the page. */
	activeInPlace?: { objectId: number; area: ReadonlyQuad };

	// For shows

	states?: DrawStates;
	/** Called right after their objects, of the page or of its master: what they draw lies below the next object. */
	drawOver?: ReadonlyMap<number, (context: Context) => void>;
	hiddenMasterObjects?: ReadonlySet<number>;
	paintRange?: PaintRange;
	masterRange?: PaintRange;
}

export interface ParagraphOptions {
	colorOverride?: ColorOverride;
	textOverride?: TextOverride;
	authoredColors?: boolean;
}

/** What only this view shows, over the page's background and below its objects. */
export interface ViewOnlyEntry {
	viewOnly: 'behindObjects';
	primitives: readonly Primitive[];
}

const ALL: PaintRange = { start: 0, end: Number.POSITIVE_INFINITY };

export class SlidraVectorManager extends VectorPartManagerBase implements Renderer {
	private readonly _viewOnlyEntries = new Map<string, ViewOnlyEntry>();
	private _viewOnlyVersion = 0;
	private _hiddenLayers: ReadonlySet<string> = new Set();
	/** Of pages in a list that isn't there, by `vectorIndexKey`; and those asked for, by their requests. */
	private readonly _idsByPlace = new Map<string, string>();
	private readonly _askedPlaces = new Map<number, string>();

	constructor(protected readonly _makeSection: (manager: SlidraVectorManager) => CanvasSectionObject) {
		super();
	}

	kind(): 'slides' {
		return 'slides';
	}

	/** Empty as long as it isn't known: the list that is there is that of the slides, or of the master pages. */
	override partIdAt(index: number, mode: number = app.activeDocument.activeModes[0]): string {
		return isListed(mode) ? super.partIdAt(index) : (this._idsByPlace.get(vectorIndexKey(index, mode)) ?? '');
	}

	override requestPart(index: number, mode: number): VectorPartData | undefined {
		const partId = this.partIdAt(index, mode);
		if (partId || isListed(mode)) return this.requestPartById(partId, mode);
		const place = vectorIndexKey(index, mode);
		const key = `place ${place}`;
		if (this._requests.isOut(key)) return undefined;
		this._requests.requestKeys([key], undefined, (requestId) => {
			this._askedPlaces.set(requestId, place);
			app.socket.sendMessage(
				vectorPrimitivesRequest({ partId: String(index), mode, requestId, drawsScenes: drawsScenes() }),
			);
		});
		return undefined;
	}

	override partListChanged(): void {
		this._idsByPlace.clear();
		for (const place of this._askedPlaces.values()) this._requests.answered(`place ${place}`);
		this._askedPlaces.clear();
		super.partListChanged();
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

	override handleVectorPrimitivesResponse(answer: VectorPrimitives): void {
		if (Array.isArray(answer.hiddenLayers)) this._hiddenLayers = new Set(answer.hiddenLayers);
		const place = this._askedPlaces.get(answer.requestId ?? 0);
		if (place) {
			this._askedPlaces.delete(answer.requestId!);
			this._idsByPlace.set(place, String(answer.partId));
			this._requests.answered(`place ${place}`);
		}
		super.handleVectorPrimitivesResponse(answer);
	}

	protected override _masterOf({ masterPartId }: VectorPartData): VectorPartData | undefined {
		return this._parts.get(vectorIndexKey(masterPartId ?? '', VectorMode.MasterPages));
	}

	protected override _pagesInView(): { part: string; mode: number }[] {
		return app.activeDocument?.activeLayout.getPanes() ?? [];
	}

	/** The server describes scenes only for who draws them: the pages come again. */
	async drawScenesHere(isWanted: boolean): Promise<void> {
		await switchScenes(isWanted);
		this.clearAllParts();
		this.update();
	}

	// --- Drawing. The context's unit is a twip of the page.

	renderInto(context: Context, data: VectorPartData, options: PageOptions = {}): void {
		const { paintRange = ALL, activeInPlace } = options;
		const textEdits = drawnTextEdits(data, app.map._docLayer?._viewId);
		const opacityOf = opacityBeside(data, options.edited);
		this._beginPage(data, options);
		this._renderer.notePage(context);
		this.resources.drawnInstead = options.drawnInstead;
		try {
			const { start, end } = paintRange;
			if (start === 0 && end > 0) this._renderBackground(context, data, options, opacityOf);
			for (const id of data.order.slice(start, end)) {
				const entry = data.objects.get(id);
				if (!entry || entry.kind === 'page') continue;
				if (entry.kind === 'texteditoverlay' && !textEdits.has(id)) continue;
				if (id === activeInPlace?.objectId) this._clearWindow(context, data, activeInPlace.area);
				this._renderObject(context, data, entry, options, opacityOf(id));
			}
		} finally {
			this.resources.drawnInstead = undefined;
			this._renderer.notePage(null);
		}
	}

	/** The page itself, what its master has on it, and what only this view shows. */
	private _renderBackground(
		context: Context,
		data: VectorPartData,
		options: PageOptions,
		opacityOf: (id: number) => number,
	): void {
		const { masterRange: { start, end } = ALL, hiddenMasterObjects } = options;
		const page = pageEntryOf(data);
		// A show that draws the master in layers has the background in the first one.
		if (page && start === 0) this._renderObject(context, data, page, options);
		const master = this._masterOf(data);
		for (const id of master?.order.slice(start, end) ?? []) {
			const entry = master!.objects.get(id);
			// The slide has its own background.
			if (!entry || entry.kind === 'page' || hiddenMasterObjects?.has(id)) continue;
			this._renderObject(context, master!, entry, options, opacityOf(id));
		}
		// Such as the grid, which is no matter of a show.
		const viewOnly = options.authoredColors ? [] : this._viewOnlyEntries.values();
		for (const { primitives } of viewOnly) {
			this._renderEntry(context, data, { id: 0, primitives });
		}
	}

	private _renderObject(
		context: Context,
		data: VectorPartData,
		entry: VectorEntry,
		{ withoutFormControls, states, drawOver, drawsEntry }: PageOptions,
		opacity = 1,
	): void {
		const { id, layer, objectKind, kind } = entry;
		if (drawsEntry && kind !== 'page' && !drawsEntry(entry)) return;
		if (!this.isLayerVisible(layer) || this._drawnElsewhere.has(id)) return;
		if (withoutFormControls && objectKind === ObjectKind.control) return;
		const state = states && stateOf(data, id, states);
		const over = drawOver?.get(id);
		if (!state) {
			this._renderFaded(context, data, entry, opacity);
			over?.(context);
			return;
		}
		const { paragraphs, alpha = 1 } = state;
		this._inState(context, state, () => {
			if (paragraphs?.size) this._renderer.setParagraphFilter({ skip: [...paragraphs.keys()] });
			this._renderFaded(context, data, entry, alpha * opacity);
		});
		for (const [index, paragraph] of paragraphs ?? []) {
			this._inState(context, paragraph, () => {
				this._renderer.setParagraphFilter({ only: index });
				this._renderFaded(context, data, entry, (paragraph.alpha ?? 1) * opacity);
			});
		}
		if (!over) return;
		this._inState(context, state, () => {
			context.globalAlpha *= alpha;
			over(context);
		});
	}

	/** All but its opacity, which is the object's as a whole. */
	private _inState(context: Context, state: DrawState, draw: () => void): void {
		if (state.hidden) return;
		const { _colorOverride: colors, _textOverride: text } = this._renderer;
		keepState(context, () => {
			state.transform?.applyTo(context);
			if (state.clip) clipTo(context, state.clip);
			this._renderer.setColorOverride(state.colorOverride ?? colors ?? null);
			this._renderer.setTextOverride(state.textOverride ?? text ?? null);
			try {
				draw();
			} finally {
				this._renderer.setColorOverride(colors ?? null);
				this._renderer.setTextOverride(text ?? null);
				this._renderer.setParagraphFilter(null);
			}
		});
	}

	private _renderFaded(context: Context, data: VectorPartData, entry: VectorEntry, opacity: number): void {
		if (opacity >= 1) this._renderEntry(context, data, entry);
		else if (opacity > 0) {
			const faded = { type: 'unifiedTransparence', transparence: 1 - opacity, children: entry.primitives };
			this._renderEntry(context, data, entry, [faded]);
		}
	}

	/** The page shows there as if nothing lay on it. */
	private _clearWindow(context: Context, data: VectorPartData, area: ReadonlyQuad): void {
		const page = pageEntryOf(data);
		keepState(context, () => {
			context.beginPath();
			context.rect(...area);
			context.clip();
			context.fillStyle = this._renderer._documentBackground;
			context.fillRect(...area);
			if (page) this._renderEntry(context, data, page);
		});
	}

	/** One paragraph of an object's text, and nothing else of the object. */
	renderObjectParagraph(
		context: Context,
		data: VectorPartData,
		objectId: number,
		paragraph: number,
		{ authoredColors, ...looks }: ParagraphOptions = {},
	): void {
		const entry = textEntryOf(data, objectId);
		if (!entry) return;
		this._onPage(context, data, { authoredColors }, () =>
			this._inState(context, looks, () => {
				this._renderer.setParagraphFilter({ only: paragraph });
				this._renderEntry(context, data, entry);
			}),
		);
	}

	/** The colour in which a run of text shows on a page. */
	textColorOf(data: VectorPartData, run: RunPrimitive): string {
		this._beginPage(data, {});
		return this._renderer.ownTextColor(run);
	}

	/** The outlines of empty placeholders, over the page. */
	renderPlaceholderAids(context: Context, data: VectorPartData): void {
		this._beginPage(data, { editView: true });
		for (const id of data.order) {
			const entry = data.objects.get(id);
			if (entry?.aids && this.isLayerVisible(entry.layer))
				this._renderEntry(context, data, entry, entry.aids);
		}
	}

	protected override _beginPage(
		data: VectorPartData,
		{ editView = false, authoredColors = false }: PageOptions,
	): void {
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

	// --- What is left out of the pages, and what only this view adds

	override isLayerVisible(layer: string | number | undefined): boolean {
		return layer === undefined || !this._hiddenLayers.has(String(layer));
	}

	setViewOnlyEntry(name: string, entry: ViewOnlyEntry | undefined): void {
		if (entry) this._viewOnlyEntries.set(name, entry);
		else this._viewOnlyEntries.delete(name);
		this._viewOnlyVersion++;
	}

	/** Grows with each entry that is set or removed. */
	viewOnlyVersion(): number {
		return this._viewOnlyVersion;
	}
}

/** Notes have the ids of their slides. */
function isListed(mode: number): boolean {
	const shown: number = app.activeDocument.activeModes[0];
	return (mode === VectorMode.MasterPages) === (shown === VectorMode.MasterPages);
}

function pageEntryOf({ objects, order }: VectorPartData): VectorEntry | undefined {
	// Mostly the first.
	const id = order.find((id) => objects.get(id)?.kind === 'page');
	return id === undefined ? undefined : objects.get(id);
}

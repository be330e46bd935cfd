/**
 * Keeps the pages that the client draws itself. It asks for those that the view wants, takes their changes, and tells
 * everybody who draws. What a page looks like is its subclass's matter.
 */

import type { CanvasSectionObject } from '../../canvas/CanvasSectionObject';
import { app } from '../../core/app';
import { RequestTracker } from '../../core/RequestTracker';
import type { Matrix2D } from '../../geometry/Matrix2D';
import type { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { CursorReport } from '../../protocol/cursors';
import {
	type VectorEntry,
	type VectorGraphics,
	VectorMode,
	type VectorPrimitives,
	type VectorPrimitivesDelta,
	vectorPrimitivesRequest,
} from '../../protocol/vectors/pages';
import type { Primitive } from '../../protocol/vectors/primitives';
import { type Context, keepState } from '../../vector/canvases';
import { type Answer, readCaret } from '../../vector/typing/inputs';
import { canvasTextMeasure, TextMeasurer } from '../../vector/typing/TextMeasurer';
import { VectorPrimitiveRenderer } from '../../vector/VectorPrimitiveRenderer';
import type { Renderer, RenderKind } from '../tiles/Renderer';
import { RenderManagerBase } from '../tiles/RenderManagerBase';
import { CaretMoves, type PlacedPage, type TextSource } from './carets/CaretMoves';
import { takeAskedPages } from './firstPage';
import { LocalObjects } from './LocalObjects';
import {
	drawsScenes,
	dropScenePictures,
	forgetSceneRequests,
	pageArrived,
	sceneDrawerOf,
	scenePieces,
	takeScenePicture,
} from './scenes/loading';
import { DrawnElsewhere } from './slides/DrawnElsewhere';
import { type PageKeeper, PageTyping } from './typing/PageTyping';
import { vectorChanges } from './VectorChangeListeners';
import { applyDelta, readPart, type VectorPartData, vectorIndexKey } from './VectorPartData';
import { VectorResources } from './VectorResources';

/** Milliseconds after which a question without an answer may be asked again. */
const PATIENCE = 30_000;

/** Milliseconds for which everything else waits for the first page. */
const FIRST_PAGE_WAIT = 10_000;

export abstract class VectorPartManagerBase
	extends RenderManagerBase
	implements Renderer, PageKeeper, TextSource
{
	/** By `vectorIndexKey`. */
	protected readonly _parts = new Map<string, VectorPartData>();
	/** May be out of date: asked for again when they are next wanted, whole or from the version that is held. */
	private readonly _stale = new Map<string, 'whole' | 'changes'>();
	/** That of the newest answer. A server that was started anew may have numbered pages and objects afresh. */
	private _epoch?: number;
	/** For pages, pictures and fonts alike. */
	protected readonly _requests = new RequestTracker({ timeout: PATIENCE });
	readonly resources = new VectorResources(this._requests, () => vectorChanges.fire([]));
	protected readonly _renderer = new VectorPrimitiveRenderer(
		this.resources.bitmapToDraw,
		this.resources.isFontLoaded,
		() => vectorChanges.fire([]),
	);

	readonly measurer = new TextMeasurer(canvasTextMeasure(this.resources.isFontLoaded));
	readonly typing = new PageTyping(this);

	protected readonly _localObjects = new LocalObjects(
		(key) => this._heldPart(key),
		() => this.changedHere(),
	);
	protected readonly _drawnElsewhere = new DrawnElsewhere();

	/** Objects that threw while they were drawn: each is worth one line in the log. */
	private readonly _broken = new Set<string>();
	/** Of this view, through the texts on the pages. */
	readonly caretMoves = new CaretMoves(this);

	abstract kind(): RenderKind;
	protected abstract _pagesInView(): { part: string; mode: number }[];
	/** What paints the pages on the canvas. */
	protected abstract readonly _makeSection: (manager: this) => CanvasSectionObject;
	private _section?: CanvasSectionObject;

	protected readonly _lifetime = new AbortController();

	initialize(): void {
		this._renderer.setScenePictures(scenePieces);
		// The browser's own fonts come late, too: text that was fitted to another one is measured anew.
		const onFonts = () => {
			this._renderer.forgetMeasuredText();
			vectorChanges.fire([]);
		};
		const { signal } = this._lifetime;
		document.fonts.addEventListener('loadingdone', onFonts, { signal });
		this.caretMoves.begin(signal);
		for (const key of takeAskedPages()) this._requests.request(key, () => {});
		// Without a first page, people at least get the menus.
		const timer = window.setTimeout(() => this.setVisualsReady(), FIRST_PAGE_WAIT);
		signal.addEventListener('abort', () => clearTimeout(timer));
	}

	addSections(): void {
		this._section = this._makeSection(this);
		app.sectionContainer.addSection(this._section);
	}

	get textVersion(): number | undefined {
		return undefined;
	}

	/** Where a text may go on from a height of the document. Nothing where no caret is moved here. */
	pagesAround(_y: number): readonly PlacedPage[] {
		return [];
	}

	discardAllCache(): void {
		this._lifetime.abort();
		this._localObjects.discard();
		this._parts.clear();
		this._stale.clear();
		this._requests.forgetAll();
		this.resources.discard();
		dropScenePictures();
		this._releaseDrawn();
		if (this._section) app.sectionContainer?.removeSection(this._section.name);
		this._section = undefined;
	}

	// --- Asking for pages

	/** The page at a place of the list in use. */
	requestPart(index: number, mode: number): VectorPartData | undefined {
		return this.requestPartById(this.partIdAt(index, mode), mode);
	}

	/** Asks for the page where it is missing or may be out of date. Until the answer, what is held goes on. */
	requestPartById(partId: string, mode: number): VectorPartData | undefined {
		// The list of pages isn't there yet.
		if (!partId) return undefined;
		const key = vectorIndexKey(partId, mode);
		const data = this._parts.get(key);
		if ((!data || this._stale.has(key)) && !this._requests.isOut(key)) {
			const known =
				data && this._stale.get(key) === 'changes' ? { since: data.version, epoch: data.epoch } : {};
			this._requests.requestKeys([key], undefined, (requestId) =>
				app.socket.sendMessage(
					vectorPrimitivesRequest({ partId, mode, requestId, ...known, drawsScenes: drawsScenes() }),
				),
			);
		}
		return data;
	}

	partIdAt(index: number, _mode?: number): string {
		return app.map._docLayer.getPartFromIndex(index);
	}

	/** Whether the page is there, and the master page below it. */
	isPartDrawable(index: number, mode: number): boolean {
		return this.isPartDrawableById(this.partIdAt(index, mode), mode);
	}

	isPartDrawableById(partId: string, mode: number): boolean {
		const data = this._parts.get(vectorIndexKey(partId, mode));
		return data !== undefined && (!data.masterPartId || this._masterOf(data) !== undefined);
	}

	protected _masterOf(_data: VectorPartData): VectorPartData | undefined {
		return undefined;
	}

	// --- The server's answers

	handleVectorPrimitivesResponse(answer: VectorPrimitives): void {
		const data = readPart(answer);
		const key = vectorIndexKey(data.partId, data.mode);
		const before = this._parts.get(key);
		for (const entry of data.objects.values()) {
			this.resources.noteStandIns(before?.objects.get(entry.id), entry);
		}
		this.typing.pageAnswered(before, readAnswer(answer), () => {
			this._localObjects.layAgain(key, data);
			this._epoch = data.epoch;
			this._parts.set(key, data);
			this._stale.delete(key);
		});
		this._requests.answered(key);
		this.resources.request(data.objects.values());
		pageArrived(data);
		vectorChanges.fire(undefined, answer.inputSequence);
		// A page whose master page is still to come can't be drawn yet.
		if (this.isPartDrawableById(data.partId, data.mode)) this.setVisualsReady();
	}

	handleVectorPrimitivesDelta(delta: VectorPrimitivesDelta): void {
		const key = vectorIndexKey(delta.partId, delta.mode ?? 0);
		const data = this._parts.get(key);
		if (!data) return;
		const isKnown = delta.epoch === data.epoch && delta.version < data.version;
		const fits = delta.epoch === data.epoch && delta.since === data.version;
		if (!isKnown && !fits && !this._requests.isOut(key)) {
			// Something between was missed, or the server has begun anew. A question that is out brings all of it.
			this._stale.set(key, 'whole');
			this.update();
		}
		if (!fits) return;
		const changed = this.typing.pageAnswered(data, readAnswer(delta), () => {
			this._localObjects.takeBack(key, data);
			try {
				return applyDelta(data, delta, (before, now) => this.resources.noteStandIns(before, now));
			} finally {
				this._localObjects.layAgain(key, data);
			}
		});
		if (this._stale.get(key) !== 'whole') {
			this._stale.delete(key);
			this._requests.answered(key);
		}
		this.resources.request(delta.objects);
		vectorChanges.fire(changed, delta.inputSequence);
	}

	// --- What this view changes ahead of the server

	/** Puts an object on a page for so many milliseconds, or until the server tells of it. */
	addProvisionalObject(pageId: string, entry: VectorEntry, wait: number, onEnd?: () => void): boolean {
		return this._localObjects.add(this._heldKeyOf(pageId), entry, wait, onEnd);
	}

	provisionalObjectRefused(id: number): void {
		this._localObjects.refuse(id);
	}

	/** They come back unless the server has deleted them after so many milliseconds. */
	deleteLocally(pageId: string, objectIds: readonly number[], wait: number): boolean {
		return this._localObjects.delete(this._heldKeyOf(pageId), objectIds, wait);
	}

	/** Without ids, all that wait for it. */
	deleteRefused(objectIds?: readonly number[]): void {
		this._localObjects.bringBack(objectIds);
	}

	/** An object was changed in place. */
	changedHere(): void {
		vectorChanges.fire([]);
	}

	/** Puts other objects in the place of some on a page, and leaves what is typed there on them. */
	changeBelowTyping(change: () => void): void {
		this.typing.changeBelow(change);
	}

	protected _heldPart(key: string): VectorPartData | undefined {
		return this._parts.get(key);
	}

	/** The notes of a slide have its id: the list that is looked at comes first. */
	protected _heldKeyOf(pageId: string): string {
		const modes = [...(app.activeDocument?.activeModes ?? []), ...Object.values(VectorMode)];
		const keys = modes.map((mode) => vectorIndexKey(pageId, mode));
		return keys.find((key) => this._parts.has(key)) ?? keys[0];
	}

	takeGraphics(header: VectorGraphics, bytes?: Uint8Array): void {
		if (header.picture === undefined) void this.resources.take(header, bytes);
		else takeScenePicture(header, bytes);
	}

	imageFor(checksum: number): HTMLImageElement | undefined {
		return this.resources.imageFor(checksum);
	}

	// --- What is typed shows before the server has answered

	heldPages(): Iterable<VectorPartData> {
		return [...this._parts.values()].filter(({ epoch }) => epoch === this._epoch);
	}

	isUpToDate({ partId, mode }: VectorPartData): boolean {
		return !this._stale.has(vectorIndexKey(partId, mode));
	}

	cornerOf(_page: VectorPartData): readonly [x: number, y: number] {
		return [0, 0];
	}

	inputSent(message: string | Blob): void {
		this.typing.inputSent(message);
	}

	inputDropped(): void {
		this.typing.inputDropped();
		this._localObjects.forgetAdded();
	}

	allHandled(): void {
		this.typing.allHandled();
	}

	keepPredictedCaret(report: CursorReport): boolean {
		return this.typing.keepPredictedCaret(report);
	}

	hasOpenedText(): boolean {
		return this.typing.hasOpenedText;
	}

	canPredictAtCaret(): boolean {
		return this.typing.canPredictAtCaret();
	}

	// --- Drawing. The context's unit is a twip of the page.

	/** From where the primitives of an entry are measured, on its page. */
	static entryOrigin(_data: VectorPartData, _entry: VectorEntry): { x: number; y: number } | undefined {
		return { x: 0, y: 0 };
	}

	/** What can't be drawn costs only itself. */
	protected _renderEntry(
		context: Context,
		data: VectorPartData,
		entry: VectorEntry,
		drawn = entry.primitives,
	): void {
		const { id } = entry;
		try {
			this._renderer.noteObject(id);
			this._renderer.noteScene(sceneDrawerOf(context, data, entry, this.resources.bitmapToDraw));
			for (const primitive of drawn ?? []) this._renderer.renderPrimitive(context, primitive);
		} catch (failure) {
			const name = `${data.partId} ${id}`;
			if (!this._broken.has(name)) app.console.error(`Object ${id} can not be drawn:`, failure);
			this._broken.add(name);
		} finally {
			this._renderer.noteObject(null);
			this._renderer.noteScene(null);
		}
	}

	/** More primitives in the colours of a page, with its pictures and fonts. */
	renderPrimitives(context: Context, data: VectorPartData, primitives: readonly Primitive[]): void {
		this._onPage(context, data, {}, () => this._renderEntry(context, data, { id: 0, primitives }));
	}

	/** Objects as a change will leave them. */
	renderObjectsWith(
		context: Context,
		data: VectorPartData,
		objectIds: readonly number[],
		matrix: Matrix2D,
	): void {
		this._onPage(context, data, {}, () =>
			this._renderer.renderObjectsMoved(context, data.objects, objectIds, matrix),
		);
	}

	protected _onPage(context: Context, data: VectorPartData, options: object, draw: () => void): void {
		this._beginPage(data, options);
		keepState(context, () => {
			this._renderer.notePage(context);
			try {
				draw();
			} finally {
				this._renderer.notePage(null);
			}
		});
	}

	/** Gives the renderer what the objects of a page have in common. */
	protected _beginPage(_data: VectorPartData, _options: object): void {}

	isLayerVisible(_layer: string | number | undefined): boolean {
		return true;
	}

	/** Has these objects left out of their pages, and no others. */
	drawnElsewhere(objectIds: readonly number[]): void {
		this._drawnElsewhere.set(objectIds);
	}

	drawnElsewhereVersion(): number {
		return this._drawnElsewhere.version();
	}

	// --- What the front asks of each renderer

	update(): void {
		for (const { part, mode } of this._pagesInView()) this.requestPartById(part, mode);
	}

	redraw(): void {
		this.refreshTilesInBackground();
		this.update();
	}

	/** Others may have changed the pages while nothing was heard of them. */
	refreshTilesInBackground(): void {
		for (const [key, { objects }] of this._parts) {
			if (!this._stale.has(key)) this._stale.set(key, 'changes');
			this.resources.request(objects.values());
		}
		forgetSceneRequests();
		app.sectionContainer?.requestReDraw();
	}

	askAgain(): void {
		this.revalidateCachedParts();
		this.update();
	}

	/** Pages bring their changes themselves: only one that tells no place may be about more than that. */
	overlapInvalidatedRectangleWithView(
		part: string,
		mode: number,
		_wireId: number | undefined,
		{ width }: SimpleRectangle,
	): void {
		if (width < Number.MAX_SAFE_INTEGER) return;
		if (part && part !== '-1') this._renewParts([vectorIndexKey(part, mode)]);
		else this.clearAllParts();
	}

	/** All pages are asked for again. What is held shows until then. */
	clearAllParts(): void {
		this._renewParts([...this._parts.keys()]);
	}

	clearCachedPart(partId: string): void {
		this._renewParts(Object.values(VectorMode).map((mode) => vectorIndexKey(partId, mode)));
	}

	private _renewParts(keys: readonly string[]): void {
		for (const key of keys) if (this._parts.has(key)) this._stale.set(key, 'whole');
		this.update();
	}

	/** Nobody has told of changes for a while: each page is asked for again when it is next wanted. */
	revalidateCachedParts(): void {
		this.refreshTilesInBackground();
		app.map.fire('vectorcontentstale');
	}

	/** Places in the list are others now. */
	partListChanged(): void {
		vectorChanges.fire();
	}

	/** Pages keep their ids wherever they go. */
	moveParts(): void {}

	reclaimGraphicsMemory(): void {
		const kept = new Set(this._pagesInView().map(({ part, mode }) => vectorIndexKey(part, mode)));
		for (const [key, data] of this._parts) {
			const master = kept.has(key) && this._masterOf(data);
			if (master) kept.add(vectorIndexKey(master.partId, master.mode));
		}
		this._dropParts([...this._parts.keys()].filter((key) => !kept.has(key)));
		this._releaseDrawn();
	}

	protected _dropParts(keys: readonly string[]): void {
		for (const key of keys) {
			this._parts.delete(key);
			this._stale.delete(key);
		}
	}

	/** The next drawing makes anew what it needs. */
	private _releaseDrawn(): void {
		this._renderer.releaseScratchCanvases();
		this._renderer.releaseColorChangedImages();
		this._renderer.forgetLatestScenePictures();
	}
}

/** Each answer also tells that the line is alive. */
function readAnswer({ inputSequence = 0, caret }: VectorPrimitives | VectorPrimitivesDelta): Answer {
	app.socket._onInputAnswered(inputSequence);
	return { inputSequence, caret: readCaret(caret) };
}

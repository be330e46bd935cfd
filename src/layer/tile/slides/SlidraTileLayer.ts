/**
 * The document layer of presentations and drawings. It shows one part at a time: a slide, or a page of a
 * drawing. A part is known by its place in the list, and for good by its page's id.
 */

import { keyTakers } from '../../../app/keyTable';
import { loadPart } from '../../../app/loadPart';
import { RenderManager } from '../../../app/tiles/RenderManager';
import type { ViewLayoutBase } from '../../../app/view/ViewLayoutBase';
import { ViewLayoutFileBased } from '../../../app/view/ViewLayoutFileBased';
import { ViewLayoutSlidra } from '../../../app/view/ViewLayoutSlidra';
import type { AnimatedGifManager } from '../../../canvas/sections/gifs/AnimatedGifManager';
import type { PartsPreview } from '../../../control/slides/PartsPreview';
import { app } from '../../../core/app';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { DocumentView } from '../../../map/DocumentView';
import type { SlideViewMode } from '../../../protocol/parts';
import type { DocumentStatus, SlidePart } from '../../../protocol/session';
import { CanvasTileLayer } from '../CanvasTileLayer';
import { fileBasedView } from './fileBasedView';
import { slideKeys } from './keys';
import { partPicks } from './partPicks';
import { slideChrome } from './slideChrome';
import { slideComments } from './slideComments';
import { slideMoves, UnconfirmedSteps } from './slideMoves';
import { slidePreviews } from './slidePreviews';
import { slideSections } from './slideSections';
import { type SlideStatus, slideStatus } from './slideStatus';
import { slideZoom } from './slideZoom';
import { viewModeChanges } from './viewModes';

const topics = joinTopics(
	partPicks,
	slideStatus,
	slidePreviews,
	slideSections,
	slideMoves,
	slideComments,
	slideZoom,
	viewModeChanges,
	fileBasedView,
	slideChrome,
);
type Topics = typeof topics;

export interface SlidraTileLayer extends Topics {}

export class SlidraTileLayer extends CanvasTileLayer {
	static {
		addTopics(SlidraTileLayer, topics);
	}

	// --- Which part is shown (partPicks.ts)
	/** Parts that this view has asked for and the server hasn't confirmed, the oldest first. */
	_pendingPartPicks: string[] = [];
	/** The part that the server showed this view when it last said so. */
	_serverPart = '';
	_partAfterDrop?: string;
	/** The slides that this view has selected together, until a status confirms them. */
	_sentSelection?: string;
	/** Of slides and of sections, by moves of this view (slideMoves.ts). */
	readonly _movedOrders = new UnconfirmedSteps();
	readonly _movedSections = new UnconfirmedSteps();

	// --- Sizes in twips (slideStatus.ts)
	/** Of the current part, and of each part where they differ. */
	_partWidthTwips = 0;
	_partHeightTwips = 0;
	_partDimensions: SimplePoint[] = [];
	/** The zoom of the last fit, and the size of the window in CSS pixels (slideZoom.ts). */
	_slidraFitZoom?: { level: number; size: [width: number, height: number] };

	// --- The list of slides, and its pictures (slidePreviews.ts)
	override readonly _preview: PartsPreview = new app.definitions.partsPreview!();
	_previewInvalidations: { part: string; rectangle: SimpleRectangle }[] = [];
	_previewInvalidator?: number;
	/** The part in view whose change has been told. */
	_lastValidPart = -1;

	// --- Slides, notes or master pages (viewModes.ts)
	_lastViewModeContext?: string;
	/** What the server remembers for the user; nothing before the first mode is known. */
	_lastReportedViewMode?: SlideViewMode;
	_restoringViewMode = false;
	/** The next status brings another list of parts. */
	invalidatePreviewsUponContextChange = false;

	/** Plays pictures that move, once the slide is there. */
	_animatedGifManager?: AnimatedGifManager;

	private _indexes = new Map<string, number>();
	private _indexedList?: SlidePart[];

	override beforeAdd(map: DocumentView): void {
		app.file.fileBasedView = app.file.readOnly || !window.mode.isDesktop();
		map.addControl(this._preview);
		map.uiManager.initializeSpecializedUI(this._docType);
		document.getElementById('presentation-controls-wrapper')?.classList.toggle('drawing', this.isSketo());
	}

	override onAdd(map: DocumentView): void {
		const { signal } = this;
		app.events.on('updatepermission', ({ detail }) => this.onUpdatePermission(detail.perm), signal);
		super.onAdd(map);
		keyTakers.add('slides', slideKeys, signal);
		map.on('updateparts', this.onUpdateParts, this, signal);
		map.stateChangeHandler.follow('.vyx:SlideSections', ({ value }) => this._takeSections(value), signal);
		app.events.on('contextchange', ({ detail }) => this._onContextChange(detail.context), signal);
		RenderManager.appendAfterVisualsReady(() => this._loadAnimatedGifs().catch(app.console.error));
	}

	private async _loadAnimatedGifs(): Promise<void> {
		const { AnimatedGifManager } = await loadPart(
			() => import('../../../canvas/sections/gifs/AnimatedGifManager'),
		);
		if (!this.signal.aborted) this._animatedGifManager ??= new AnimatedGifManager(this._map);
	}

	override onRemove(map: DocumentView): void {
		app.timerRegistry.clearTimeout(this._previewInvalidator);
		map.removeControl(this._preview);
		super.onRemove(map);
	}

	override _createLayout(): ViewLayoutBase {
		return app.file.fileBasedView ? new ViewLayoutFileBased() : new ViewLayoutSlidra();
	}

	override _onStatusMsg(status: DocumentStatus, textMsg: string): void {
		this._onSlideStatus(status as SlideStatus, textMsg);
	}

	override _syncTileContainerSize(): void {
		this.onResizeSlidra();
		super._syncTileContainerSize();
	}

	override _fitWidthZoom(_event?: unknown, maxZoom?: number, recalcFirstFit?: boolean): void {
		this._fitSlide(maxZoom, recalcFirstFit);
	}

	/** Empty for what is no index of the list. */
	override getPartFromIndex(index: number): string {
		return app.slidra.partList?.[index]?.part ?? '';
	}

	override getIndexFromPart(part: string): number {
		const { partList } = app.slidra;
		// Asked for each tile: a list is read once.
		if (partList !== this._indexedList) {
			this._indexedList = partList;
			this._indexes = new Map();
			for (const [index, { part }] of (partList ?? []).entries()) {
				if (!this._indexes.has(part)) this._indexes.set(part, index);
			}
		}
		return this._indexes.get(part) ?? -1;
	}

	override getPartDimensions(index: number): SimplePoint {
		return this._partDimensions[index] ?? new SimplePoint(this._partWidthTwips, this._partHeightTwips);
	}

	/** A slide of another size is placed like the first one. A stack is scrolled where the server leads. */
	override _showPart(index: number, external = false): void {
		if (!app.file.fileBasedView) {
			const { x, y } = this.getPartDimensions(index);
			this._partWidthTwips = x;
			this._partHeightTwips = y;
			this._layOutParts();
		}
		super._showPart(index);
		if (external) this._scrollToSelectedPart();
	}

	/** In a stack the parts stand as before, but places are counted from another one. */
	override _onShownPartChanged(): void {
		if (!app.file.fileBasedView) {
			super._onShownPartChanged();
			return;
		}
		app.activeDocument.activeLayout.refreshVisibleAreaRectangle();
		app.activeDocument.activeLayout.sendClientVisibleArea();
		this._updateOtherViewMarks();
	}
}

/** For `documentLayers` in `src/main.ts`. */
export { SlidraTileLayer as DocumentLayer };

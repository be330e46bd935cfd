/**
 * The list of slides or pages beside the document, with a small picture of each; `_preview` of their layer. The server
 * says with each status which slides there are, in which order, and which are selected: the list follows.
 */

import { keyTakers } from '../../app/keyTable';
import { RenderManager } from '../../app/tiles/RenderManager';
import { FIRST_PICTURE } from '../../app/tiles/RenderManagerBase';
import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { DPIChangeListener } from '../../dom/DPIChangeListener';
import type { DocumentView } from '../../map/DocumentView';
import type { SlidePart } from '../../protocol/session';
import { Control } from '../Control';
import type { DragState } from './dragging/DragState';
import { dragging } from './dragging/dragging';
import { dropPlaces } from './dragging/dropPlaces';
import { gap } from './dragging/gap';
import { moves } from './dragging/moves';
import { touchDrag } from './dragging/touchDrag';
import { KeySteps } from './KeySteps';
import { slideListKeys } from './keys';
import { linkMarks } from './linked/linkMarks';
import { type LinkPanel, linkPanel } from './linked/linkPanel';
import { type PresentationHeader, presentations } from './linked/presentations';
import type { SlidePresentationsRow } from './linked/presentationsRow';
import { type SectionHeader, sections } from './sections/sections';
import { frames } from './sorter/frames';
import { keyboardFocus } from './sorter/keyboardFocus';
import { labels } from './sorter/labels';
import { marks } from './sorter/marks';
import { menus } from './sorter/menus';
import { pasting } from './sorter/pasting';
import { people } from './sorter/people';
import { placeholders } from './sorter/placeholders';
import { pointer } from './sorter/pointer';
import type { SlidePicture } from './sorter/SlidePicture';
import { scrolling } from './sorter/scrolling';
import { selecting } from './sorter/selecting';
import { previewSize, thumbnails } from './sorter/thumbnails';
import './sorter/sorter.css';

const topics = joinTopics(
	frames,
	thumbnails,
	placeholders,
	marks,
	labels,
	pointer,
	selecting,
	keyboardFocus,
	scrolling,
	sections,
	menus,
	pasting,
	people,
	dragging,
	dropPlaces,
	gap,
	moves,
	touchDrag,
	linkMarks,
	presentations,
	linkPanel,
);
type Topics = typeof topics;

export interface PartsPreview extends Topics {}

export class PartsPreview extends Control {
	static {
		addTopics(PartsPreview, topics);
	}

	/** With what belongs to it: menus have their places there. */
	readonly _container = elementOf('presentation-controls-wrapper');
	/** It scrolls. The frames are in it, and the headers between them. */
	readonly _partsPreviewCont = elementOf('slide-sorter');

	// --- Frames (frames.ts)
	/** The picture of each slide, in the order of `app.slidra.partList`. */
	_previewTiles: SlidePicture[] = [];
	/** The list that they are from. */
	_listedParts?: readonly SlidePart[];
	_previewInitialized = false;
	_idNum = 0;
	/** Stands before the first slide, so that something can be dropped there. */
	readonly _dropSite = document.createElement('div');

	// --- Pictures (thumbnails.ts, placeholders.ts)
	/** The box that they are asked for in, in CSS pixels. */
	_pictureBox = { width: 0, height: 0 };
	_gridMode = false;
	_previewTimer?: number;
	_placeholderCache = new Map<string, { ratio: number; src: string }>();
	/** What a desktop app shows of the document. */
	_lastTabThumbnail = '';

	// --- Who has the keyboard, and which slide it is at (keyboardFocus.ts)
	/** The keyboard is in the list, also after a frame was built anew and the focus has gone. */
	partsFocused = false;
	readonly keySteps = new KeySteps(this);
	/** The slide that the list has last followed to. */
	_focusedCurrentPart?: string;

	// --- Selecting several, and scrolling to one (selecting.ts, scrolling.ts)
	/** The indexes of a range: the end that holds, and the one that moves. */
	_selectedPartRange?: [held: number, moving: number];
	_scrollTask?: string;

	// --- Sections (sections/)
	_sectionHeaders: SectionHeader[] = [];
	/** By their ids. */
	_collapsedSections = new Set<string>();
	/** The index of the slide at which the user has just begun one. */
	_addedSectionPart?: number;
	readonly _listBox = document.createElement('div');

	// --- What follows other presentations (linked/)
	_hasLinkMarks = false;
	_presentationHeaders: PresentationHeader[] = [];
	/** In place, by the ids of their links. */
	readonly _expandedPresentations = new Set<string>();
	_presentationsRow?: SlidePresentationsRow;
	_linkPanel?: LinkPanel;

	/** Of other people, by the ids of their views (people.ts). */
	readonly _faces = new Map<number, HTMLElement>();
	_pastePending = false;

	// --- Dragging (dragging/)
	_dragState?: DragState;
	_layoutPreviewTimer?: number;

	/** Where the menus of the list open. */
	_menuPosEl?: HTMLElement;

	override onAdd(map: DocumentView): void {
		const { signal, _partsPreviewCont: list, _container } = this;
		_container.hidden = false;
		this._pictureBox = previewSize();
		keyTakers.add('slideList', slideListKeys(this), signal);
		this.keySteps.follow(map, signal);
		map.on('updateparts', this._updateDisabled, this, signal);
		map.on('addview removeview updateviewpart updateviewparked', this._updateViewAvatars, this, signal);
		app.events.on('slidelink:changed', () => this._onLinksChanged(), signal);
		map.on('updatesections', this._updateSections, this, signal);
		map.on('updatepart', this._updatePart, this, signal);
		map.on('invalidateparts', this._invalidateParts, this, signal);
		map.on('scrolllimit', this._invalidateCurrentPart, this, signal);
		map.on('vectorcontentstale', this._refetchPreviews, this, signal);
		map.on('beforerequestpreview', this._beforeRequestPreview, this, signal);
		map.on('tilepreview', this._updatePreview, this, signal);
		list.addEventListener('scroll', () => this._ensureVisiblePreviews(), { signal });
		window.addEventListener('resize', () => this._ensureVisiblePreviews(), { signal });
		this._followPointer();
		this._followDrags();
		this._followFinger();
		this._watchPixelRatio();
	}

	override onRemove(): void {
		this._finishDrag(false);
		app.timerRegistry.clearTimeout(this._previewTimer);
		app.timerRegistry.clearTimeout(this._layoutPreviewTimer);
	}

	/** The canvas takes the new ratio first: pictures are as sharp as that. */
	private _watchPixelRatio(): void {
		const listener = new DPIChangeListener(() =>
			app.layoutingService.appendLayoutingTask(() => this._refetchPreviews()),
		);
		listener.start();
		this.signal.addEventListener('abort', () => listener.stop());
	}

	/** "updateparts" */
	_updateDisabled(): void {
		if (this._previewInitialized) this._followParts();
		else RenderManager.appendAfterVisualsReady(() => this._buildAfterPaint());
	}

	/** The document is there, but not on the screen yet: the frames of many slides would hold it up. */
	private _buildAfterPaint(): void {
		const { timerRegistry } = app;
		timerRegistry.requestAnimationFrame('slideFrames', () =>
			timerRegistry.setTimeout('slideFrames', () => this._buildFrames(), FIRST_PICTURE),
		);
	}
}

/** Without its place on the page the list is nowhere to be seen. */
function elementOf(id: string): HTMLElement {
	return document.getElementById(id) ?? document.createElement('div');
}

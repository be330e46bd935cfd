/**
 * The pane beside the slides in which people pick slides of other presentations. Here are its fields and its life; how it
 * follows the sources and brings their slides in is in `sources/`.
 */

import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import type { DocumentView } from '../../map/DocumentView';
import { insertRoad } from '../sources/insertRoad';
import { SlideImportSession } from '../sources/SlideImportSession';
import type { SlideImportSource } from '../sources/SlideImportSource';
import type { SourceExports } from '../sources/SourceExports';
import { sourceAnswers } from '../sources/sourceAnswers';
import { sourceList } from '../sources/sourceList';
import { type PendingVectorThumbnail, thumbnails } from '../sources/thumbnails';
import { dragging } from './dragging';
import { insertTexts } from './insertTexts';
import { PaneScreen } from './PaneScreen';
import { picking } from './picking';
import { screen } from './screen';
import { sourceTexts } from './sourceTexts';

const topics = joinTopics(
	sourceList,
	sourceAnswers,
	insertRoad,
	thumbnails,
	screen,
	sourceTexts,
	insertTexts,
	picking,
	dragging,
);
type Topics = typeof topics;

export interface SlideImportPane extends Topics {}

export class SlideImportPane {
	static {
		addTopics(SlideImportPane, topics);
	}

	readonly session: SlideImportSession;
	visible = false;

	// --- Where slides can come from (sourceList.ts)
	sources: SlideImportSource[] = [];
	nextSourceId = 0;
	/** The source whose slides an insert takes; empty when there is none. */
	activeKey = '';
	/** What is picked in the others, by their keys. */
	readonly picks = new Map<string, Set<number>>();
	/** Since the pane was opened. */
	openedFirstSource = false;

	// --- Pictures that are still to be drawn (thumbnails.ts)
	readonly pendingVectorThumbnails: PendingVectorThumbnail[] = [];
	vectorThumbnailTimer?: number;

	// --- The screen (PaneScreen.tsx), and what it remembers
	/** From the first opening on. */
	screen?: PaneScreen;
	filterText = '';
	optionsOpen = false;
	/** The key of the source whose row is to come to the top. */
	scrollRowToTop = '';
	/** Of the active source: the slide that Tab leads to, and the one from which ranges run. */
	focusIndex = 0;
	anchorIndex = 0;
	/** While slides are carried out of this pane: their indexes in the active source. */
	draggedSlides?: readonly number[];

	constructor(
		readonly map: DocumentView,
		readonly exports: SourceExports,
	) {
		const { signal } = map;
		this.session = new SlideImportSession(map);
		const redraw = () => this.redraw();
		app.events.on('slideimport:statechange', redraw, signal);
		app.events.on('slideimport:error', redraw, signal);
		app.events.on('slidelink:changed', redraw, signal);
		app.events.on('slideimport:selection', () => this.onSelectionChanged(), signal);
		app.events.on('slideimport:inserted', ({ detail }) => this.onInserted(detail.count), signal);
		map.on('updateparts', () => this.updateInsertButton(), signal);
		app.events.on('slideimport:exportwanted', () => void this.onExportWanted(), signal);
		app.events.on('updatepermission', ({ detail }) => detail.perm !== 'edit' && this.close(), signal);
		map.on('docloaded', ({ status }) => status || this.close(), signal);
		map.on('statusindicator', ({ statusType }) => statusType === 'reconnected' && this.askAgain(), signal);
		map.on('remotelinks', () => this.onRemoteLinks(), signal);
		// Slides are drawn for the dark, or for the light.
		map.on(
			'invalidateparts',
			() => {
				for (const source of this.sources) this.refreshAllThumbnails(source);
			},
			signal,
		);
		// The server has forgotten what it was to open. Its list comes next.
		map.on(
			'viewreplaced',
			() => {
				for (const source of this.sources) source.opening = false;
			},
			signal,
		);
		map.on('remotedoccommandresult', (answer) => this.onRemoteResult(answer), signal);
	}

	isVisible(): boolean {
		return this.visible;
	}

	isAvailable(): boolean {
		const { map } = this;
		return map.getDocType() === 'presentation' && !window.mode.isSmallScreenDevice() && map.isEditMode();
	}

	open(): void {
		if (this.visible || !this.isAvailable()) return;
		this.screen ??= new PaneScreen(this);
		this.show(true);
		this.refreshSources();
		this.setGridMode(this.map.paneExpander?.getMode() === 'expanded');
	}

	/** What was picked in the sources that weren't active is there again the next time. */
	close(): void {
		if (!this.visible) return;
		const { wrapper } = this.screen!;
		this.map.paneExpander?.onPanelClosing(wrapper.id);
		if (wrapper.contains(document.activeElement)) this.map.focus();
		this.show(false);
		this.setGridMode(false);
		this.session.close();
		this.sources = [];
		this.activeKey = '';
		this.openedFirstSource = false;
		this.render();
	}

	private show(on: boolean): void {
		this.visible = on;
		this.screen!.wrapper.classList.toggle('visible', on);
		this.map._docLayer.recalculateZoomOnResize();
	}

	toggle(): void {
		if (this.visible) this.close();
		else this.open();
	}

	redraw(): void {
		if (this.visible) this.render();
	}

	private onRemoteLinks(): void {
		if (!this.visible) return;
		this.refreshSources();
		this.redraw();
	}
}

/** What people do with the import pane as a whole, and which of its parts are offered. */

import { _n } from '../../core/translate';
import type { SlideImportSource } from '../sources/SlideImportSource';
import type { SlideImportPane } from './SlideImportPane';

/** With more sources than these there is a field to filter them. */
const FILTER_FROM = 8;

export const screen = {
	render(this: SlideImportPane): void {
		this.screen?.update();
	},

	/** A picture has come for the slide in that place. */
	updateThumbnail(this: SlideImportPane, source: SlideImportSource, index: number): void {
		if (this.visible) this.screen?.rowOf(source)?.slides?.drawThumbnail(index);
	},

	/** "slideimport:selection" */
	onSelectionChanged(this: SlideImportPane): void {
		if (!this.visible) return;
		for (const source of this.sources) this.screen?.rowOf(source)?.slides?.updateMarks();
		this.screen?.updateInsert();
	},

	/** The slide behind which an insert lands may be another one now. */
	updateInsertButton(this: SlideImportPane): void {
		if (this.visible) this.screen?.updateInsert();
	},

	onInserted(this: SlideImportPane, count: number): void {
		this.map.uiManager.showSnackbar(_n('%n slide inserted', '%n slides inserted', count));
	},

	canInsert(this: SlideImportPane): boolean {
		return this.session.selection.size > 0 && this.session.state === 'ready';
	},

	// --- Which sources are shown, and how much of them

	offersFilter(this: SlideImportPane): boolean {
		return this.sources.length > FILTER_FROM;
	},

	shownSources(this: SlideImportPane): SlideImportSource[] {
		const wanted = this.offersFilter() ? this.filterText.trim().toLowerCase() : '';
		return this.sources.filter(({ name }) => name.toLowerCase().includes(wanted));
	},

	/** One that is folded up stays the active one. */
	toggleSource(this: SlideImportPane, source: SlideImportSource): void {
		if (source.expanded) source.expanded = false;
		else this.expandSource(source);
		this.redraw();
	},

	toggleAll(this: SlideImportPane): void {
		const expand = !this.sources.some(({ expanded }) => expanded);
		for (const source of this.sources) {
			source.expanded = expand;
			if (!expand) continue;
			this.askSource(source);
			this.loadMissingThumbnails(source);
		}
		this.redraw();
	},

	/** As a grid, beside that of the presentation's own slides. */
	setGridMode(this: SlideImportPane, enabled: boolean): void {
		if (!this.screen) return;
		this.screen.wrapper.classList.toggle('parts-preview-grid', enabled && this.visible);
		this.redraw();
	},
};

/**
 * Whole presentations within this one that follow others. In the list each has a header, and is folded to its first slide
 * until people open it: in a panel beside the list (linkPanel.ts), or in place.
 */

import { app } from '../../../core/app';
import { _, _n } from '../../../core/translate';
import type { SlideLinkRecord } from '../../../slideimport/links/SlideLinks';
import type { PartsPreview } from '../PartsPreview';
import { buildSlideSectionHeader, nameSectionHeader, setHeaderCollapsed } from '../sections/sectionHeader';
import { frameOf, type SlidePicture } from '../sorter/SlidePicture';
import { openPresentationMenu } from './presentationMenu';
import { buildSlidePresentationsRow } from './presentationsRow';
import './linked.css';

/**
 * Both fields are set on the DOM element itself, and `_updatePresentations` refreshes them at each
 * run, so handlers that keep the header read current values. A new header has neither until that
 * first assignment.
 */
export interface PresentationHeader extends HTMLElement {
	_link: SlideLinkRecord;
	/** The index of its first slide. */
	_start: number;
}

/**
 * These methods run with the slide list as `this` and keep their state there:
 * `_presentationHeaders` in link order, and `_expandedPresentations` with the ids unfolded in
 * place. `_syncPreviews` calls `_updatePresentations` once the new tiles are set and before the
 * frames are placed, because `_start` indexes those tiles and placing looks headers up by it.
 */
export const presentations = {
	/** After each change of the links, or of the slides: what has been taken apart has no header any more. */
	_updatePresentations(this: PartsPreview): void {
		const links = app.map.slideLinks?.getPresentations() ?? [];
		// With no links but old headers left, the rest must still run, to remove them.
		if (!links.length && !this._presentationHeaders.length) return;
		const indexes = new Map(this._previewTiles.map(({ _part }, index) => [_part, index]));
		const known = new Map(this._presentationHeaders.map((header) => [header._link.id, header]));
		this._presentationHeaders = links.flatMap((link) => {
			const start = indexes.get(link.slides[0]) ?? -1;
			// The slides have to stand together in the link's own order. With a start of 4, three
			// slides must be at 4, 5 and 6; one inserted before the last moves that to 7, and the
			// header goes. A link without slides gets -1 and no header.
			const isWhole = start >= 0 && link.slides.every((part, i) => indexes.get(part) === start + i);
			if (!isWhole) return [];
			const header = known.get(link.id) ?? this._createPresentationHeader(link);
			known.delete(link.id);
			// Comes before the naming, which reads `_link` from the header.
			Object.assign(header, { _link: link, _start: start });
			this._namePresentationHeader(header);
			return header;
		});
		// What is left in `known` belongs to links that are gone or no longer whole. Their ids are
		// forgotten, so one that becomes whole again starts folded.
		for (const [id, header] of known) {
			this._expandedPresentations.delete(id);
			if (this._isLinkPanelOn(id)) this.closeLinkPanel();
			header.remove();
		}
		this._applyPresentationsCollapse();
	},

	_createPresentationHeader(this: PartsPreview, link: SlideLinkRecord): PresentationHeader {
		const { id } = link;
		// The count is a single space because the builder adds the count element only for a
		// non-empty text, and `_namePresentationHeader` needs that element to write into.
		const header = buildSlideSectionHeader(
			'',
			-1,
			true,
			{
				onToggle: () => this._setPresentationExpanded(id, !this._isPresentationExpanded(id)),
				onSelect: () => this._selectPresentation(header),
			},
			' ',
		) as PresentationHeader;
		header.classList.add('slide-presentation-header');
		// The builder has set it to -1, but this header stands for no section.
		delete header.dataset.sectionIndex;
		header.addEventListener('contextmenu', (event) => {
			event.preventDefault();
			event.stopPropagation();
			if (app.map.isEditMode()) openPresentationMenu(this, header, event);
		});
		return header;
	},

	_namePresentationHeader(this: PartsPreview, header: PresentationHeader): void {
		const { id, slides } = header._link;
		const name = app.map.slideLinks!.getPresentationName(id);
		// The name goes in through a function, so that a "$&" in it stays as typed instead of
		// being read as a replacement pattern.
		nameSectionHeader(
			header,
			name,
			_('Toggle presentation %1').replace('%1', () => name),
		);
		const count = _n('%n slide', '%n slides', slides.length);
		header.querySelector('.slide-section-count')!.textContent = count;
	},

	_presentationHeaderOf(this: PartsPreview, id: string): PresentationHeader | undefined {
		return this._presentationHeaders.find(({ _link }) => _link.id === id);
	},

	/** The presentation around the slide or section that has this index. */
	_presentationAt(this: PartsPreview, index: number): PresentationHeader | undefined {
		// The end is exclusive: with a start of 4 and three slides, 4 to 6 match and 7 doesn't.
		return this._presentationHeaders.find(
			({ _start, _link: { slides } }) => index >= _start && index < _start + slides.length,
		);
	},

	_selectPresentation(this: PartsPreview, { _start, _link: { slides } }: PresentationHeader): void {
		// The range takes its last index inclusively, hence the -1: 4 and three slides give 4 to
		// 6.
		this._selectPartRange(_start, _start + slides.length - 1, false);
	},

	// --- Folding

	_isPresentationExpanded(this: PartsPreview, id: string): boolean {
		return this._expandedPresentations.has(id) || this._isLinkPanelOn(id);
	},

	/** In place. One that is in the panel leaves it when it is folded. */
	_setPresentationExpanded(this: PartsPreview, id: string, expanded: boolean): void {
		// In the panel it already counts as expanded, so a request to expand changes nothing, and
		// only folding has an effect.
		if (this._isLinkPanelOn(id)) {
			if (!expanded) this.closeLinkPanel();
			return;
		}
		if (expanded) this._expandedPresentations.add(id);
		else this._expandedPresentations.delete(id);
		this._applyPresentationsCollapse();
	},

	_expandAllPresentations(this: PartsPreview): void {
		for (const { _link } of this._presentationHeaders) {
			// The one in the panel is left out, as its id in the set would keep it unfolded in the
			// list after the panel closes.
			if (!this._isLinkPanelOn(_link.id)) this._expandedPresentations.add(_link.id);
		}
		this._applyPresentationsCollapse();
	},

	_collapseAllPresentations(this: PartsPreview): void {
		this._expandedPresentations.clear();
		this.closeLinkPanel();
		this._applyPresentationsCollapse();
	},

	// Works out all fold classes anew from the headers and the expanded state, so it can run after
	// any change. A folded presentation at 4 with three slides marks tile 4 as `presentation-tile`
	// and hides 5 and 6.
	_applyPresentationsCollapse(this: PartsPreview): void {
		const first = new Set<SlidePicture>();
		const others = new Set<SlidePicture>();
		for (const header of this._presentationHeaders) {
			const { _start: start, _link } = header;
			const isFolded = !this._isPresentationExpanded(_link.id);
			setHeaderCollapsed(header, isFolded);
			header.classList.toggle('panel-open', this._isLinkPanelOn(_link.id));
			if (!isFolded) continue;
			first.add(this._previewTiles[start]);
			for (const picture of this._previewTiles.slice(start + 1, start + _link.slides.length))
				others.add(picture);
		}
		// Goes through all tiles, not just those in presentations, so that slides which have left
		// one lose its classes.
		for (const picture of this._previewTiles) {
			const { classList } = frameOf(picture);
			classList.toggle('presentation-tile', first.has(picture));
			classList.toggle('presentation-collapsed', others.has(picture));
		}
		// A section that starts inside a folded presentation hides its header too, even when it
		// starts at the first slide, which itself stays in sight.
		for (const { _section, classList } of this._sectionHeaders) {
			const around = this._presentationAt(_section.startIndex);
			classList.toggle('in-presentation', around !== undefined);
			classList.toggle(
				'presentation-collapsed',
				around !== undefined && !this._isPresentationExpanded(around._link.id),
			);
		}
		this._updatePresentationsRow();
		this._ensureVisiblePreviews();
	},

	/** The first slide of a folded presentation shows, even if its section is folded, too. */
	_isFrameHidden(this: PartsPreview, { classList }: HTMLElement): boolean {
		const isInFoldedSection =
			classList.contains('section-collapsed') && !classList.contains('presentation-tile');
		// The exception for the first slide counts only against a folded section.
		// `presentation-collapsed` hides a frame whether its section is folded or not.
		return isInFoldedSection || classList.contains('presentation-collapsed');
	},

	/** People go to a slide that a folded presentation hides. */
	_revealPart(this: PartsPreview, index: number): void {
		const header = this._presentationAt(index);
		// The first slide shows even when folded, so going there opens nothing.
		if (!header || header._start === index || this._isPresentationExpanded(header._link.id)) return;
		if (this._hasLinkPanels()) this._openLinkPanel(header);
		else this._setPresentationExpanded(header._link.id, true);
	},

	/** Above the grid, which has no panel. */
	_updatePresentationsRow(this: PartsPreview): void {
		const headers = this._presentationHeaders;
		// Built when the first header turns up, then kept: with a count of 0 its `update` hides
		// it.
		if (!this._presentationsRow) {
			if (!headers.length) return;
			this._presentationsRow = buildSlidePresentationsRow({
				onExpandAll: () => this._expandAllPresentations(),
				onCollapseAll: () => this._collapseAllPresentations(),
			});
			this._partsPreviewCont.before(this._presentationsRow.element);
		}
		// Counts the one in the panel as well. Three headers with one expanded give `update(3,
		// 1)`, which leaves both buttons enabled.
		const expanded = headers.filter(({ _link }) => this._isPresentationExpanded(_link.id)).length;
		this._presentationsRow.update(headers.length, expanded);
	},
};

/** Slides that belong together have a header above them in the list. People can fold them, select them all, and more by its menu. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { SlideSection } from '../../../protocol/parts';
import type { PartsPreview } from '../PartsPreview';
import { frameOf } from '../sorter/SlidePicture';
import { buildSlideSectionHeader, nameSectionHeader, setHeaderCollapsed } from './sectionHeader';
import { openSectionMenu, renameSection } from './sectionMenu';

export interface SectionHeader extends HTMLElement {
	_section: SlideSection;
}

export const sections = {
	/** "updatesections". A header whose section is still there stays, with the focus and whatever else is done with it. */
	_updateSections(this: PartsPreview): void {
		if (!this._previewInitialized) return;
		if (this._dragState?.header) this._finishDrag(false);
		const known = new Map(this._sectionHeaders.map((header) => [header._section.id, header]));
		this._sectionHeaders = this._sectionsOfSlides().map((section, index) => {
			const header = known.get(section.id) ?? this._createSectionHeader(section, index);
			known.delete(section.id);
			if (header._section.name !== section.name) nameSectionHeader(header, section.name);
			header._section = section;
			header.dataset.sectionIndex = String(index);
			return header;
		});
		for (const gone of known.values()) gone.remove();
		this._placeFrames();
		this._updateListBox();
		this._applyAllSectionsCollapse();
		this._applyPresentationsCollapse();
		this._updateLinkMarks();
		this._updateSelectedSection();
		this._welcomeAddedSection();
	},

	/** The lists of sections and of slides come one after the other: one may be ahead. */
	_sectionsOfSlides(this: PartsPreview): SlideSection[] {
		const { length } = this._previewTiles;
		return (app.slidra.sections ?? []).filter(({ startIndex }) => startIndex >= 0 && startIndex < length);
	},

	_createSectionHeader(this: PartsPreview, section: SlideSection, index: number): SectionHeader {
		const { id } = section;
		const here = () => this._sectionHeaders.find((header) => header._section.id === id);
		const header = buildSlideSectionHeader(section.name, index, this._collapsedSections.has(id), {
			onToggle: () => this._toggleSectionCollapse(id),
			onSelect: () => this._selectSection(here()!._section),
		}) as SectionHeader;
		header._section = section;
		header.addEventListener('dblclick', ({ target }) => {
			const isToggle = (target as Element).closest('.slide-section-toggle') !== null;
			if (!isToggle && app.map.isEditMode()) renameSection(header._section);
		});
		header.addEventListener('contextmenu', (event) => {
			event.preventDefault();
			event.stopPropagation();
			if (app.map.isEditMode()) openSectionMenu(this, header, event);
		});
		return header;
	},

	/** Headers can't stand in a list box. Where there are some, that is an empty element to which the slides belong. */
	_updateListBox(this: PartsPreview): void {
		const { _partsPreviewCont: list, _listBox } = this;
		const box = this._sectionHeaders.length || this._presentationHeaders.length ? _listBox : list;
		if (box === list) {
			_listBox.remove();
		} else {
			list.append(box);
			list.role = list.ariaLabel = list.ariaMultiSelectable = null;
			box.setAttribute('aria-owns', this._previewTiles.map(({ id }) => id).join(' '));
		}
		box.role = 'listbox';
		box.ariaMultiSelectable = 'true';
		const name = app.map.getDocType() === 'drawing' ? _('Pages') : _('Slides');
		box.ariaLabel = name;
		// Elsewhere the column around it is the region.
		if (window.mode.isSmallScreenDevice())
			Object.assign(this._container, { role: 'region', ariaLabel: name });
	},

	// --- Selecting

	_selectSection(this: PartsPreview, { id, startIndex, slideCount }: SlideSection): void {
		// A folded one stays so: the list needn't follow to its first slide.
		if (this._collapsedSections.has(id)) this._focusedCurrentPart = app.slidra.partList?.[startIndex].part;
		this._selectPartRange(startIndex, startIndex + slideCount - 1, false);
	},

	/** The names of those that are selected whole stand out. */
	_updateSelectedSection(this: PartsPreview): void {
		for (const header of this._sectionHeaders) {
			const { startIndex, slideCount } = header._section;
			const slides = app.slidra.partList?.slice(startIndex, startIndex + slideCount) ?? [];
			const isSelected = slides.length > 0 && slides.every(({ selected }) => selected);
			header.querySelector('.slide-section-name')!.classList.toggle('selected', isSelected);
		}
	},

	// --- Folding

	_toggleSectionCollapse(this: PartsPreview, id: string): void {
		if (!this._collapsedSections.delete(id)) this._collapsedSections.add(id);
		this._applyAllSectionsCollapse();
	},

	/** Whoever comes to a slide, or takes it along by keys, wants to see where it stands. */
	_unfoldSectionAt(this: PartsPreview, index: number): void {
		const section = app.slidra.sections?.findLast(({ startIndex }) => startIndex <= index);
		if (section && this._collapsedSections.has(section.id)) this._toggleSectionCollapse(section.id);
	},

	_collapseAllSections(this: PartsPreview): void {
		this._collapsedSections = new Set(this._sectionHeaders.map(({ _section }) => _section.id));
		this._applyAllSectionsCollapse();
	},

	_expandAllSections(this: PartsPreview): void {
		this._collapsedSections.clear();
		this._applyAllSectionsCollapse();
	},

	_applyAllSectionsCollapse(this: PartsPreview): void {
		const folded = new Set<unknown>();
		for (const header of this._sectionHeaders) {
			const { id, startIndex, slideCount } = header._section;
			const isFolded = this._collapsedSections.has(id);
			setHeaderCollapsed(header, isFolded);
			if (!isFolded) continue;
			for (const picture of this._previewTiles.slice(startIndex, startIndex + slideCount))
				folded.add(picture);
		}
		for (const picture of this._previewTiles) {
			frameOf(picture).classList.toggle('section-collapsed', folded.has(picture));
		}
		this._ensureVisiblePreviews();
	},

	// --- A new one

	/** From the first selected slide on. */
	_addSection(this: PartsPreview): void {
		const first = app.slidra.getFirstSelectedSlideIndex();
		this._addedSectionPart = first < 0 ? app.map.getCurrentPartNumber() : first;
		app.map.sendVyxCommand('.vyx:AddSlideSection');
	},

	/** Brings it into sight, and tells screen readers. */
	_welcomeAddedSection(this: PartsPreview): void {
		const added = this._sectionHeaders.find(({ _section }) => _section.startIndex === this._addedSectionPart);
		if (!added) return;
		this._addedSectionPart = undefined;
		const { name, startIndex } = added._section;
		this._scrollToPart(startIndex, 'smooth');
		const values = [name, String(startIndex + 1)];
		const text = _('Added section %1, starting at slide %2').replace(/%([12])/g, (_sign, i) => values[i - 1]);
		app.map._textInput._announce?.(text);
	},
};

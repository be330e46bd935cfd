/** Marks on what follows another presentation: slides, sections, and whole presentations within this one. */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { DomUtil } from '../../../dom/DomUtil';
import type { LinkState, SlideLinkRecord } from '../../../slideimport/links/SlideLinks';
import type { PartsPreview } from '../PartsPreview';
import { frameOf, type SlidePicture } from '../sorter/SlidePicture';

export const linkMarks = {
	/** "slidelink:changed" */
	_onLinksChanged(this: PartsPreview): void {
		// Before the list is set up there are no frames to place or mark.
		if (!this._previewInitialized) return;
		this._updatePresentations();
		this._placeFrames();
		this._updateListBox();
		this._updateLinkMarks();
		this._updateLabels();
	},

	/** The slide's own link. It may also belong to what follows another presentation as a whole. */
	_pageLink(this: PartsPreview, { _part }: SlidePicture): SlideLinkRecord | null {
		return app.map.slideLinks?.getLink(_part) ?? null;
	},

	_updateLinkMarks(this: PartsPreview): void {
		const hasLinks = app.map.slideLinks?.hasLinks() ?? false;
		// The flag remembers that marks were shown. When the last link goes, one more pass runs to
		// take them off, and after that the list is left alone until there are links again.
		if (!hasLinks && !this._hasLinkMarks) return;
		this._hasLinkMarks = hasLinks;
		for (const picture of this._previewTiles) this._setPreviewLinkMark(picture);
		for (const header of this._sectionHeaders) this._setHeaderLinkMark(header, header._section.id);
		for (const header of this._presentationHeaders) this._setHeaderLinkMark(header, header._link.id);
		// The title of the panel is in neither list of headers.
		if (this._linkPanel) this._setHeaderLinkMark(this._linkPanel.title, this._linkPanel.id);
	},

	/** Its labels tell what the mark means. */
	_setPreviewLinkMark(this: PartsPreview, picture: SlidePicture): void {
		// An empty state means that the slide follows nothing, so a mark left from before goes.
		const state = app.map.slideLinks?.getLinkState(picture._part) ?? '';
		const mark = frameOf(picture).querySelector<HTMLElement>('.preview-link-badge');
		if (!state) {
			mark?.remove();
			return;
		}
		const shown = mark ?? createMark('preview-link-badge');
		shown.ariaHidden = 'true';
		showState(shown, state);
		// A new mark goes right behind the picture; one that is there already keeps its place and
		// only changes its state.
		if (!mark) picture.after(shown);
	},

	// Serves the headers of sections and presentations as well as the title of the panel. Each
	// needs a child with the class `slide-section-name`, behind which a new mark is put.
	_setHeaderLinkMark(this: PartsPreview, header: HTMLElement, id: string): void {
		const links = app.map.slideLinks;
		const link = links?.getLink(id);
		const mark = header.querySelector<HTMLElement>('.slide-section-link');
		if (!links || !link) {
			mark?.remove();
			return;
		}
		const shown = mark ?? createMark('slide-section-link');
		const state = links.getLinkState(id);
		shown.role = 'img';
		// The name comes from a function because in a plain replacement string a `$&` within it
		// would be taken as a pattern.
		shown.ariaLabel = shown.title = linkMarkLabel(link, state).replace('%1', () =>
			links.getSourceName(link.source),
		);
		showState(shown, state);
		if (!mark) header.querySelector('.slide-section-name')!.after(shown);
	},

	/** For the labels of a slide; empty when it follows none. */
	_linkNote(this: PartsPreview, picture: SlidePicture): string {
		const links = app.map.slideLinks;
		const link = this._pageLink(picture);
		if (!links || !link) return '';
		const { _part: part } = picture;
		const slide = links.getSourceSlideName(part) || link.name;
		const source = links.getSourceName(link.source);
		// "%2" takes the first and "%3" the second. For a slide "Costs" in "Budget" the note is
		// "linked to Costs in Budget"; with no slide name both are the presentation, and it is
		// "linked to Budget". One pass replaces both signs, so a "%3" within a name stays as it
		// is.
		const names = [slide || source, source];
		return this._linkNoteText(part, slide !== '').replace(/%([23])/g, (_sign, i) => names[i - 2]);
	},

	/** "%2" is the slide there if it has a name, and "%3" its presentation. */
	_linkNoteText(this: PartsPreview, part: string, isNamed: boolean): string {
		// Needs links to be there; `_linkNote` has checked that before it calls.
		const links = app.map.slideLinks!;
		const state = links.getSourceState(part);
		// The first that applies wins, so the order matters: a missing presentation comes before a
		// slide not found in it, and a change is told even when the presentation is disconnected.
		if (state === 'missing') return _('%3 is missing');
		if (links.isMissing(part)) return _('not found in %3');
		if (state === 'noaccess') return _('no access to %3');
		if (state === 'failed') return _('could not open %3');
		if (links.isOutdated(part)) return isNamed ? _('%2 changed in %3') : _('changed in %3');
		if (state === 'disconnected') return _('%3 is disconnected');
		return isNamed ? _('linked to %2 in %3') : _('linked to %2');
	},
};

function createMark(className: string): HTMLElement {
	const mark = DomUtil.create('span', className);
	const image = DomUtil.create('img', '', mark);
	image.alt = '';
	// The empty text hides the icon from screen readers; the label of the mark or of the slide
	// speaks for it.
	QFUtil.setImage(image, 'lc_inserthyperlink.svg', app.map);
	return mark;
}

const states: LinkState[] = ['broken', 'outdated', 'connected', 'disconnected'];

function showState({ classList }: HTMLElement, state: LinkState): void {
	classList.add('linked');
	// Goes through all of them, so that the class of the state before is taken off.
	for (const each of states) classList.toggle(each, each === state);
}

function linkMarkLabel({ unit, sourceId }: SlideLinkRecord, state: LinkState): string {
	// States that aren't in a table, such as "connected", get the plain text behind `??` below.
	const ofPresentation: Partial<Record<LinkState, string>> = {
		broken: _('Linked to the presentation %1 that is missing'),
		outdated: _('Linked to the presentation %1 that has changed'),
		disconnected: _('Linked to the presentation %1, disconnected'),
	};
	const outsideSections: Partial<Record<LinkState, string>> = {
		broken: _('Linked to the slides outside the sections of %1, which is missing'),
		outdated: _('Linked to the slides outside the sections of %1, which has changed'),
		disconnected: _('Linked to the slides outside the sections of %1, disconnected'),
	};
	const ofSection: Partial<Record<LinkState, string>> = {
		broken: _('Linked to a section of %1 that is missing'),
		outdated: _('Linked to a section of %1 that has changed'),
		disconnected: _('Linked to a section of %1, disconnected'),
	};
	if (unit === 'presentation') return ofPresentation[state] ?? _('Linked to the presentation %1');
	// A section link without a `sourceId` stands for the slides that are in no section there.
	if (unit === 'section' && !sourceId) {
		return outsideSections[state] ?? _('Linked to the slides outside the sections of %1');
	}
	return ofSection[state] ?? _('Linked to a section of %1');
}

/** What a drop, a finger and the keys lead to: slides stand in their new places at once, while the server hears of it. */

import { app } from '../../../core/app';
import type { SlidraTileLayer } from '../../../layer/tile/slides/SlidraTileLayer';
import { moveSelectedParts, type SlideSection } from '../../../protocol/parts';
import type { PartsPreview } from '../PartsPreview';
import type { SectionHeader } from '../sections/sections';
import { orderAfterMove, sectionsAfterMove } from './slideOrder';

export const moves = {
	_maySlidesMove(this: PartsPreview): boolean {
		const { map, file } = app;
		return map.isEditMode() && !file.fileBasedView && !(map._docLayer as SlidraTileLayer).isMasterView();
	},

	/** The slides that are selected together, or else the one that is shown. The overview stays the first one. */
	_travellingParts(this: PartsPreview): number[] {
		const selected = [...this._previewTiles.keys()].filter((index) => app.slidra.isSlideSelected(index));
		const parts = selected.length ? selected : [app.map.getCurrentPartNumber()];
		return parts.filter((index) => index > 0 || !app.slidra.hasOverviewPage);
	},

	/** The travelling ones, to before the slide at that index. */
	_moveSlides(this: PartsPreview, parts: readonly number[], before: number, into?: SlideSection): void {
		const sections = app.slidra.sections ?? [];
		const index = sections.findIndex(({ id }) => id === into?.id);
		const intoSection = index < 0 ? undefined : index;
		app.socket.sendMessage(moveSelectedParts.write({ position: before - 1, intoSection }));
		this._applyMove(parts, before, sections[index]);
	},

	_moveSection(
		this: PartsPreview,
		header: SectionHeader,
		parts: readonly number[],
		before: number,
		to: number,
	): void {
		app.map.sendVyxCommand('.vyx:MoveSlideSection', {
			SectionIndex: { type: 'long', value: this._sectionHeaders.indexOf(header) },
			NewIndex: { type: 'long', value: to },
		});
		this._applyMove(parts, before, header._section);
	},

	/** What the server will confirm. */
	_applyMove(this: PartsPreview, parts: readonly number[], before: number, into?: SlideSection): void {
		const order = orderAfterMove(this._previewTiles.length, parts, before);
		const sections = sectionsAfterMove(app.slidra.sections ?? [], order, parts, into);
		(app.map._docLayer as SlidraTileLayer)._takeMove(order, sections);
	},

	/** Ctrl with an arrow. The header of a section is a place of its own: a slide passes it before the next slide. */
	_moveByKey(this: PartsPreview, direction: 'UP' | 'DOWN'): void {
		const parts = this._travellingParts();
		if (!parts.length || !this._maySlidesMove()) return;
		const isUp = direction === 'UP';
		const [first, next] = [parts[0], parts.at(-1)! + 1];
		const isFirst = first === (app.slidra.hasOverviewPage ? 1 : 0);
		if (isUp ? isFirst : next === this._previewTiles.length) return;
		const header = this._sectionHeaderAt(isUp ? first : next);
		const before = first - 1;
		if (isUp && header) this._moveSlides(parts, first);
		else if (isUp) this._moveSlides(parts, before, this._sectionHeaderAt(before)?._section);
		else this._moveSlides(parts, header ? next : next + 1, header?._section);
		this._unfoldSectionAt(app.map.getCurrentPartNumber());
		this._scrollToPart();
	},
};

/**
 * Keeps the small pictures of slides up to date: what has changed is collected, and once things are quiet the
 * pictures that show some of it are asked for again.
 */

import { app } from '../../../core/app';
import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { Preview } from '../../../map/parts/PartPreviews';
import type { SlidraTileLayer } from './SlidraTileLayer';

/** How long nothing must have changed, in ms. */
const QUIET_TIME = 1000;

export const slidePreviews = {
	isPreviewNeeded(this: SlidraTileLayer, preview: Preview): boolean {
		if (!('maxWidth' in preview)) return true;
		const { index, slideshow } = preview;
		return this.getPartFromIndex(index) !== '' && (slideshow || this._preview._isPreviewVisible(index));
	},

	/** A rectangle of a part has changed, in twips; "-1" stands for every part. */
	_onPartInvalidated(this: SlidraTileLayer, part: string, mode: number, rectangle: SimpleRectangle): void {
		const index = this.getIndexFromPart(part);
		if (index === this._selectedPart && app.activeDocument.isModeActive(mode)) this._tellUpdatedPart(index);
		for (const preview of this._map.previews.all) {
			if (part === '-1' || (index >= 0 && preview.index === index)) preview.invalid = true;
		}
		this._previewInvalidations.push({ part, rectangle });
		app.timerRegistry.clearTimeout(this._previewInvalidator);
		this._previewInvalidator = app.timerRegistry.setTimeout(
			'previewInvalidation',
			() => this._invalidatePreviews(),
			QUIET_TIME,
		);
	},

	/** The first change on a slide that has come into view: the list renews it and the one before it. */
	_tellUpdatedPart(this: SlidraTileLayer, index: number): void {
		if (index === this._lastValidPart) return;
		this._map.fire('updatepart', { part: this._lastValidPart, docType: this._docType });
		this._lastValidPart = index;
		this._map.fire('updatepart', { part: index, docType: this._docType });
	},

	/** Asks again for what shows some of the changes, and for the slide in view. */
	_invalidatePreviews(this: SlidraTileLayer): void {
		const changes = this._previewInvalidations.splice(0);
		this._animatedGifManager?.onTilesChanged(changes.map(({ part }) => part));
		// Those out of sight are asked for when people scroll to them.
		this._preview._forgetPreviews(new Set(changes.map(({ part }) => part)));
		const isConcerned = (preview: Preview) => {
			if ('maxWidth' in preview) return preview.index === this._selectedPart;
			const { part, tilePosX, tilePosY, tileWidth, tileHeight } = preview;
			return changes.some(
				(change) =>
					change.part === part &&
					change.rectangle.intersectsRectangle([tilePosX, tilePosY, tileWidth, tileHeight]),
			);
		};
		for (const preview of [...this._map.previews.all]) {
			if (preview.autoUpdate && (preview.invalid || isConcerned(preview))) {
				this._map.previews.request({ ...preview, invalid: false });
			}
		}
	},

	/** Asks for all of them again: the slides have other sizes, or are drawn differently. */
	_invalidateAllPreviews(this: SlidraTileLayer): void {
		for (const preview of this._map.previews.all) preview.invalid = true;
		this._invalidatePreviews();
		this._map.fire('invalidateparts');
	},
};

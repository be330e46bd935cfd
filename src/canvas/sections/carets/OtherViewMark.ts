/**
 * Something on the canvas that shows where another person works, in that person's colour: a caret, a cell, a frame
 * around an object. It shows while its part and view mode do. The document layer makes and moves them.
 */

import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { RawRectangle } from '../../../protocol/rectangles';
import { CanvasSectionObject, type SectionKind } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { NameFlag } from './NameFlag';

export abstract class OtherViewMark extends CanvasSectionObject {
	override documentObject = true;
	override interactable = false;

	declare sectionProperties: { viewId: number; username: string; color: string; mode: number };

	/** As the server has named it, in twips; none while the view has nothing to show. */
	private reported?: RawRectangle;

	protected constructor(
		prefix: string,
		viewId: number,
		kind: SectionKind = CSections.DefaultForDocumentObjects,
	) {
		super(prefix + viewId, kind);
		this.sectionProperties = {
			viewId,
			username: app.map.getViewName(viewId) ?? '',
			color: app.QFUtil.rgbToHex(app.map.getViewColor(viewId)),
			mode: 0,
		};
	}

	/** The index of its part in the document; -1 for a page that isn't listed. */
	abstract getPartIndex(): number;

	/** Where the tiles show what the server has named. */
	protected abstract toTiles(reported: RawRectangle): RawRectangle;

	override onInitialize(): void {
		// Its size is in pixels, and the cells below it may lie elsewhere.
		app.map.on('zoomend sheetgeometrychanged', () => this.place(), this.signal);
	}

	protected moveTo(reported: RawRectangle | undefined): void {
		this.reported = reported;
		this.place();
	}

	private place(): void {
		const wasInSight = this.isInSight();
		const { rectangle } = this;
		if (rectangle) this.setPositionAndSizeFromTwipRectangles([rectangle]);
		this.applyVisibility();
		if (wasInSight || this.isInSight()) app.sectionContainer.requestReDraw();
	}

	protected isWanted(): boolean {
		return true;
	}

	/** In twips, as the tiles show it. */
	get rectangle(): RawRectangle | undefined {
		return this.reported && this.toTiles(this.reported);
	}

	hasPlace(): boolean {
		return this.reported !== undefined;
	}

	applyVisibility(): void {
		const shows =
			this.hasPlace() &&
			this.isWanted() &&
			this.getPartIndex() === app.map._docLayer._selectedPart &&
			app.activeDocument.isModeActive(this.sectionProperties.mode);
		if (shows === this.showSection) return;
		this.setShowSection(shows);
		app.sectionContainer.requestReDraw();
	}

	/** Scrolls so that it is in sight. */
	goToSection(): void {
		if (!this.reported) return;
		const [x, y] = this.toTiles(this.reported);
		app.map._docLayer.scrollToPos(new SimplePoint(x, y));
	}

	/** How far its lines stand out over its place, in core pixels. */
	get outset(): number {
		return 2 * this.getLineWidth();
	}

	/** For a while, or as long as it `stays`. */
	showName(stays = false): void {
		NameFlag.raise(this, this.sectionProperties.username, this.sectionProperties.color, stays);
	}

	hideName(): void {
		NameFlag.lower(this);
	}

	override onRemove(): void {
		this.hideName();
	}
}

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

	/** In twips; none while the view has nothing to show. */
	private rectangle?: RawRectangle;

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

	/** Also after a zoom, as its size is in pixels. */
	protected moveTo(rectangle: RawRectangle | undefined): void {
		const wasInSight = this.isInSight();
		this.rectangle = rectangle;
		if (rectangle) this.setPositionAndSizeFromTwipRectangles([rectangle]);
		this.applyVisibility();
		if (wasInSight || this.isInSight()) app.sectionContainer.requestReDraw();
	}

	protected isWanted(): boolean {
		return true;
	}

	hasPlace(): boolean {
		return this.rectangle !== undefined;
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
		if (!this.rectangle) return;
		const [x, y] = this.rectangle;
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

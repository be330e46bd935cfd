/**
 * Outlines the text that a tooltip about a tracked change speaks of, where two versions stand side by side. Each
 * side has one.
 */

import { app } from '../../../core/app';
import { rectanglesToPolygon } from '../../../geometry/rectanglesToPolygon';
import { type RawRectangle, readRectangle } from '../../../protocol/rectangles';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/** The sides by the mode of their tiles. */
const LEFT_SIDE = 1;
const RIGHT_SIDE = 2;

/**
 * Both `show` and `hide` walk this list, so the name that creates a section is also the one that
 * finds it again.
 */
const sides = [
	[CSections.TooltipAnchorLeft.name, LEFT_SIDE],
	[CSections.TooltipAnchorRight.name, RIGHT_SIDE],
] as const;

export class TooltipAnchorSection extends CanvasSectionObject {
	override documentObject = true;
	override interactable = false;

	declare sectionProperties: {
		polygon?: number[];
		polygonColor: string;
		mode: number;
		/** Twips. */
		lastRectangles: RawRectangle[];
	};

	constructor(name: string, mode: number) {
		super(name, CSections.TooltipAnchorLeft);
		this.sectionProperties = { polygonColor: 'black', mode, lastRectangles: [] };
	}

	/** Outlines the text on both sides. */
	static show(anchorRectangles: readonly string[], redlineType: string): void {
		// A section is created at the first tooltip and reused afterwards; `hide` only empties it.
		for (const [name, mode] of sides) {
			let section = app.sectionContainer.getSectionWithName<TooltipAnchorSection>(name);
			if (!section) {
				section = new TooltipAnchorSection(name, mode);
				app.sectionContainer.addSection(section);
			}
			section.drawAnchorRectangles(anchorRectangles, redlineType);
		}
	}

	static hide(): void {
		for (const [name] of sides) {
			app.sectionContainer.getSectionWithName<TooltipAnchorSection>(name)?.hideAnchorRectangles();
		}
	}

	drawAnchorRectangles(anchorRectangles: readonly string[], redlineType: string): void {
		const { mode } = this.sectionProperties;
		// A string that `readRectangle` can't read gives undefined and is dropped, so the others
		// are still outlined.
		const rectangles = anchorRectangles.map(readRectangle).filter((rectangle) => rectangle !== undefined);
		this.sectionProperties.lastRectangles = rectangles;
		// A 'Delete' is red on the left and gray on the right, an 'Insert' gray on the left and
		// green on the right; other types are gray on both.
		const isRemoved = redlineType === 'Delete' && mode === LEFT_SIDE;
		const isInserted = redlineType === 'Insert' && mode === RIGHT_SIDE;
		this.sectionProperties.polygonColor = isRemoved ? 'red' : isInserted ? 'green' : 'gray';
		this.place();
		this.containerObject?.requestReDraw();
	}

	hideAnchorRectangles(): void {
		// The rectangles must go along with the polygon: `place` rebuilds the polygon from them,
		// so the next resize or scroll would otherwise bring the old outline back.
		this.sectionProperties.lastRectangles = [];
		this.sectionProperties.polygon = undefined;
		this.containerObject?.requestReDraw();
	}

	override onResize(): void {
		this.place();
	}

	override onNewDocumentTopLeft(): void {
		this.place();
	}

	override onDraw(): void {
		this.drawPolygon();
	}

	/**
	 * Derives the polygon and the section's position from the kept twips. The polygon is in pixels
	 * and goes stale when scale or view changes, hence the calls from `onResize` and
	 * `onNewDocumentTopLeft`.
	 */
	private place(): void {
		const { lastRectangles, mode } = this.sectionProperties;
		this.sectionProperties.polygon = rectanglesToPolygon(lastRectangles, app.twipsToPixels);
		this.documentPosition.mode = mode;
		this.setPositionAndSizeFromTwipRectangles(lastRectangles);
	}
}

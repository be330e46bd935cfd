/**
 * The frame around the cell in which this view writes. It glides from cell to cell, so that the eye can follow.
 * The layer of a spreadsheet makes and moves it.
 */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/** CSS pixels. */
const LINE_WIDTH = 2;

const reducedMotion = matchMedia('(prefers-reduced-motion: reduce)');

export class CellCursorSection extends CanvasSectionObject {
	static readonly initialSlideTime = 80;
	/** Milliseconds in which the frame glides to the next cell; with 0 it jumps. */
	static slideTime: number = CellCursorSection.initialSlideTime;

	override documentObject = true;
	override interactable = false;
	override showSection = false;

	/** The cell, or nothing while no cursor shows. */
	rectangle?: SimpleRectangle;
	private slide?: { from: SimpleRectangle; begun: number };

	constructor() {
		super(CSections.CellCursor.name, CSections.CellCursor);
	}

	setRectangle(rectangle: SimpleRectangle | undefined): void {
		this.rectangle = rectangle;
		if (rectangle) this.setPositionAndSizeFromTwipRectangles([rectangle.toArray()]);
		this.setShowSection(rectangle !== undefined);
		this.containerObject?.requestReDraw();
	}

	/** What there is to draw. */
	protected shownRectangle(): SimpleRectangle | undefined {
		return this.rectangle;
	}

	/** Where the frame is on the screen now, also on its way to the next cell. */
	getDrawnRectangle(): SimpleRectangle | undefined {
		const target = this.isInSight() ? this.shownRectangle() : undefined;
		if (!target || !this.slide) return target?.clone();
		const { from, begun } = this.slide;
		const passed = Math.min(1, (now() - begun) / CellCursorSection.slideTime);
		// Fast at first, as the key has been pressed already.
		const way = 1 - (1 - passed) ** 2;
		const start = from.toArray();
		const [x, y, width, height] = target.toArray().map((end, at) => start[at] + (end - start[at]) * way);
		return new SimpleRectangle(x, y, width, height);
	}

	/** Glides to the cell from where the frame was drawn before. */
	startSlideFrom(from: SimpleRectangle): void {
		this.slide =
			CellCursorSection.slideTime > 0 && !reducedMotion.matches ? { from, begun: now() } : undefined;
	}

	endSlide(): void {
		this.slide = undefined;
	}

	override onDraw(): void {
		const rectangle = this.getDrawnRectangle();
		if (!rectangle) return;
		const { context, myTopLeft } = this;
		// While the view zooms, the rectangle has grown with it already.
		app.sectionContainer.setPenPosition(this);
		const width = LINE_WIDTH * app.roundedDpiScale;
		context.strokeStyle = themeColor('--color-primary');
		context.lineWidth = width;
		// On the lines of the grid; at the sheet's edges there are none, and the frame stays within the cell.
		const left = app.sectionContainer.mirrorOnRTLSheet(rectangle.v1X, rectangle.pWidth) - myTopLeft[0];
		const top = rectangle.v1Y - myTopLeft[1];
		const [insetX, insetY] = [rectangle.x1 > 0 ? 0 : width / 2, rectangle.y1 > 0 ? 0 : width / 2];
		context.strokeRect(left + insetX, top + insetY, rectangle.pWidth - insetX, rectangle.pHeight - insetY);
		if (!this.slide) return;
		if (now() - this.slide.begun >= CellCursorSection.slideTime) this.slide = undefined;
		else this.containerObject?.requestReDraw();
	}
}

/** The time of the frame: everything in it moves by the same clock. */
function now(): number {
	return Number(document.timeline.currentTime);
}

/** When the canvas is painted, and how. However many ask for a paint, there is one a frame. */

import { app } from '../core/app';
import type { CanvasSectionContainer } from './CanvasSectionContainer';
import type { CanvasSectionObject } from './CanvasSectionObject';
import { CSections } from './CSections';
import type { ScrollSection } from './sections/scrolling/ScrollSection';

/** That a section keeps at one time. */
const MOST_STATES = 50;

export const painting = {
	/** Asks for a paint in the next frame. */
	requestReDraw(this: CanvasSectionContainer): void {
		if (this._deferredDrawing) {
			this._deferredDrawing();
			return;
		}
		if (this._paintFrame !== undefined) return;
		this._paintFrame = app.timerRegistry.requestAnimationFrame('canvaspaint', () => this._paint());
	},

	redrawNow(this: CanvasSectionContainer): void {
		this._paint();
	},

	/** Brackets changes that should cost one paint, or that must not be seen half done. Pauses are counted. */
	pauseDrawing(this: CanvasSectionContainer): void {
		this.drawingPaused++;
	},

	/** Ends one pause, or all of them with `topLevel`. The end of the last one paints. */
	resumeDrawing(this: CanvasSectionContainer, topLevel = false): void {
		const wasPaused = this.drawingPaused > 0;
		this.drawingPaused = topLevel ? 0 : Math.max(0, this.drawingPaused - 1);
		if (wasPaused && this.drawingAllowed()) {
			this._paintAgain();
			return;
		}
		app.console.debug('Skipped paint on resume.');
		app.console.debug(`Drawing Enabled: ${this.drawingEnabled ? 'YES' : 'NO'}`);
		app.console.debug(`Drawing Paused: ${this.drawingPaused > 0 ? 'YES' : 'NO'}`);
	},

	enableDrawing(this: CanvasSectionContainer): void {
		this.drawingEnabled = true;
		if (this.drawingAllowed()) this._paintAgain();
	},

	drawingAllowed(this: CanvasSectionContainer): boolean {
		return this.drawingEnabled && this.drawingPaused === 0;
	},

	/** While a callback is set, it is called whenever something would be painted or is asked to be. */
	deferDrawing(this: CanvasSectionContainer, callback?: () => void): void {
		this._deferredDrawing = callback;
	},

	/** Moves the context's origin to the section's corner, without the scale that a zoom gives to sections. */
	setPenPosition(this: CanvasSectionContainer, section: CanvasSectionObject): void {
		this.context.setTransform(1, 0, 0, 1, section.myTopLeft[0], section.myTopLeft[1]);
	},

	/** What scrolls passes behind the cells that don't. Lines between both may be thick. */
	_clipToFrame(this: CanvasSectionContainer, section: CanvasSectionObject): void {
		const frame = this._uncoveredFrame(section);
		if (!frame) return;
		const line = app.roundedDpiScale;
		const [[left, top], [width, height]] = [frame.myTopLeft, frame.size];
		this.context.beginPath();
		this.context.rect(left - line, top - line, width + 2 * line, height + 2 * line);
		this.context.clip();
	},

	/** The first paint after a pause. A scroll that was asked for meanwhile comes first. */
	_paintAgain(this: CanvasSectionContainer): void {
		this.getSectionWithName<ScrollSection>(CSections.Scroll.name)?.completePendingScroll();
		// Of two paints between the same frames only the second would be seen: it waits for the frame.
		if (this._paintedAt === document.timeline.currentTime) this.requestReDraw();
		else this._paint();
	},

	/** The frame's number and time are given while a section animates. */
	_paint(this: CanvasSectionContainer, frameCount?: number, elapsedTime?: number): void {
		// Whatever layout tasks ask for is in the paint that they come before.
		if (this._preparesPaint) return;
		this._preparesPaint = true;
		runLayoutTasks();
		this._preparesPaint = false;
		app.timerRegistry.cancelAnimationFrame(this._paintFrame);
		this._paintFrame = undefined;
		if (!this.drawingAllowed()) return;
		if (this._deferredDrawing) {
			this._deferredDrawing();
			return;
		}
		this._paintedAt = document.timeline.currentTime;

		const zoomingLayout = this._inZoomAnimation ? app.activeDocument.activeLayout : undefined;
		this._paintSections(zoomingLayout?.enterZoomFrame(), frameCount, elapsedTime);
		zoomingLayout?.leaveZoomFrame();
	},

	/** `documentScale` is that of a frame of a zoom. */
	_paintSections(
		this: CanvasSectionContainer,
		documentScale = 1,
		frameCount?: number,
		elapsedTime?: number,
	): void {
		const { context } = this;
		context.setTransform(1, 0, 0, 1, 0, 0);
		context.fillStyle = this.getClearColor();
		context.fillRect(0, 0, this.width, this.height);
		for (const section of this._paintOrder) {
			if (!section.isInSight() || !section.paintsSomething()) continue;
			context.save();
			this._clipToFrame(section);
			context.translate(section.myTopLeft[0], section.myTopLeft[1]);
			if (section.documentObject) context.scale(documentScale, documentScale);
			try {
				paintSection(section, frameCount, elapsedTime);
			} catch (error) {
				// The document must stay in sight, whatever goes wrong in a section over it.
				app.console.error(`The section "${section.name}" failed to draw:`, error);
				// What it has set for a part of itself would hold for all that follows. With nothing left, this does nothing.
				for (let state = 0; state < MOST_STATES; state++) context.restore();
			}
			context.restore();
		}
	},
};

function paintSection(section: CanvasSectionObject, frameCount?: number, elapsedTime?: number): void {
	const { context, size } = section;
	if (section.backgroundColor) {
		context.globalAlpha = section.backgroundOpacity;
		context.fillStyle = section.backgroundColor;
		context.fillRect(0, 0, size[0], size[1]);
		context.globalAlpha = 1;
	}
	section.onDraw(frameCount, elapsedTime);
	if (section.borderColor) {
		const width = section.getLineWidth();
		context.lineWidth = width;
		context.strokeStyle = section.borderColor;
		// Half a line further in, so that the line covers whole pixels.
		context.strokeRect(width / 2, width / 2, size[0] - width, size[1] - width);
	}
}

/**
 * Elements over the canvas have to move in the same frame as the picture under them. Tasks queue further
 * tasks, so these run too; the service's time limit keeps a task that queues itself from holding up the page.
 */
function runLayoutTasks(): void {
	const { layoutingService } = app;
	const end = performance.now() + layoutingService.MAX_TASK_DURATION_MS;
	while (layoutingService.runTheTopTask() && performance.now() < end);
	layoutingService.triggerDrainCallbacks();
}

/**
 * The handle at an end of the selected text, by which a finger moves that end: elsewhere on the document, a finger
 * scrolls. It hangs below its line, where the finger doesn't cover the text.
 */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import { type Pair, SimplePoint } from '../../../geometry/SimplePoint';
import type { SimpleRectangle } from '../../../geometry/SimpleRectangle';
import { CanvasSectionObject, type DragDistance, type PressEvent } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/** In CSS pixels: room for a finger, and what is seen of it. */
const EXTENT = 40;
const DIAMETER = 20;

export class TextSelectionHandle extends CanvasSectionObject {
	override drawingOrder: number = CSections.DefaultForDocumentObjects.drawingOrder + 1;
	override documentObject = true;
	override showSection = false;

	/** The last letters at this end of the selection. */
	private letters?: SimpleRectangle;
	/** While it is dragged: on the canvas, the place in the line from which the drag is counted. */
	private grip?: Pair;
	/** Where it is dragged to. */
	private place?: Pair;

	constructor(private readonly end: 'start' | 'end') {
		super(`text selection ${end}`, CSections.DefaultForDocumentObjects);
	}

	override onInitialize(): void {
		app.map.on('zoomend', () => this.moveTo(this.letters), this.signal);
	}

	/** Nothing hides it. */
	moveTo(letters: SimpleRectangle | undefined): void {
		this.letters = letters;
		if (letters) {
			const side = Math.round(EXTENT * app.dpiScale);
			this.size = [side, side];
			this.setPosition(this.isBefore ? letters.pX1 - side : letters.pX2, letters.pY2);
		}
		if (letters || this.showSection) app.sectionContainer.requestReDraw();
		this.setShowSection(letters !== undefined);
	}

	/** The letters, as places are counted. A sheet from right to left is turned over, and its letters aren't. */
	private get isBefore(): boolean {
		return (this.end === 'start') !== this.isTavloRTL();
	}

	override onMouseDown(): void {
		const { letters } = this;
		if (!letters) return;
		const tip = new SimplePoint(this.isBefore ? letters.x1 : letters.x2, letters.center[1]);
		this.grip = turned(tip.vToArray());
	}

	override onMouseMove(_point: SimplePoint, distance: DragDistance | null, _event: PressEvent): void {
		if (!distance || !this.grip) return;
		this.place = [this.grip[0] + distance[0], this.grip[1] + distance[1]];
		this.select(this.place);
		const pos = { x: this.place[0] / app.dpiScale, y: this.place[1] / app.dpiScale };
		app.map.fire('handleautoscroll', { pos, map: app.map });
	}

	/** The document scrolls on under a finger that rests near the edge. */
	override onNewDocumentTopLeft(): void {
		if (this.place) this.select(this.place);
	}

	private select(place: Pair): void {
		const point = SimplePoint.fromCorePixels(turned(place));
		const target = app.activeDocument.activeLayout.canvasToDocumentPoint(point);
		if (Number.isNaN(target.x) || Number.isNaN(target.y)) return;
		app.map._docLayer._postSelectTextEvent(this.end, target.x, target.y);
	}

	override onMouseUp(): void {
		this.release();
	}

	override onDragCancel(): void {
		this.release();
	}

	private release(): void {
		this.grip = this.place = undefined;
		app.map.fire('scrollvelocity', { vx: 0, vy: 0 });
	}

	/** A drop whose corner points at the letters. An animated zoom would make it larger. */
	override onDraw(): void {
		if (app.sectionContainer.isInZoomAnimation()) return;
		const { context } = this;
		const radius = (DIAMETER / 2) * app.dpiScale;
		const corner = this.end === 'start' ? this.size[0] : 0;
		const middle = this.end === 'start' ? corner - radius : radius;
		context.fillStyle = themeColor('--color-primary');
		context.beginPath();
		context.arc(middle, radius, radius, 0, 2 * Math.PI);
		context.rect(Math.min(corner, middle), 0, radius, radius);
		context.fill();
	}
}

/** From the canvas to the view, or back. */
const turned = ([x, y]: Pair): Pair => [app.sectionContainer.mirrorOnRTLSheet(x), y];

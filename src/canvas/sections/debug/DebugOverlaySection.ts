/** The lines of the debug panel's measurements, at the corner of the document. */

import { app } from '../../../core/app';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/** CSS pixels. */
const LINE_HEIGHT = 15;
const PADDING = 6;
/** The button that opens the navigator stands there. */
const LEFT = 52;

export class DebugOverlaySection extends CanvasSectionObject {
	override boundToSection = CSections.Tiles.name;
	override interactable = false;

	constructor(private readonly getLines: () => string[]) {
		super(CSections.Debug.DebugOverlay.name, CSections.Debug.DebugOverlay);
		// The document goes on being drawn below it.
		this.drawingOrder = CSections.Splitter.drawingOrder + 1;
	}

	override onDraw(): void {
		const lines = this.getLines();
		if (!lines.length) return;
		const { context } = this;
		const [lineHeight, padding, left] = [LINE_HEIGHT, PADDING, LEFT].map((length) => length * app.dpiScale);
		context.font = `${12 * app.dpiScale}px monospace`;
		context.textAlign = 'left';
		context.textBaseline = 'top';
		const width = Math.max(...lines.map((line) => context.measureText(line).width));
		context.fillStyle = 'rgb(0 0 0 / 70%)';
		context.fillRect(left, 0, width + 2 * padding, lines.length * lineHeight + 2 * padding);
		context.fillStyle = 'white';
		lines.forEach((line, at) => {
			context.fillText(line, left + padding, padding + at * lineHeight);
		});
	}
}

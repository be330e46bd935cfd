/** The pages of a text in rows, as many beside each other as the window has room for. */

import { app } from '../../core/app';
import type { Pair } from '../../geometry/SimplePoint';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { ViewLayoutPages } from './ViewLayoutPages';

/** Between pages, in CSS pixels. */
const GAP = 20;

export class ViewLayoutMultiPage extends ViewLayoutPages {
	override readonly type = 'ViewLayoutMultiPage';

	/** Zooms so that two pages fit beside each other. */
	override adjustViewZoomLevel(): void {
		const gap = Math.round(GAP * app.dpiScale);
		const target = (this.frameSize.pX - 3 * gap) / 2;
		const { pX: width } = app.activeDocument.fileSize;
		if (target <= 0 || !width) return;
		const level = app.activeDocument.getScaleZoom(target / width);
		this.applyFit(level);
	}

	/** Twice the free width beside the pages, in core pixels: comments stand there. */
	getTotalSideSpace(): number {
		const right = Math.max(0, ...this.pages.map(({ view: [x, , width] }) => x + width));
		return Math.max(0, this.frameSize.pX - right) * 2;
	}

	protected override placePages([frameWidth]: Pair): Pair {
		const gap = Math.round(GAP * app.dpiScale);
		const rectangles = app.file.pennar.pageRectangleList.map((page) => new SimpleRectangle(...page));
		const widest = Math.max(1, ...rectangles.map(({ pWidth }) => pWidth));
		const columns = Math.max(1, Math.floor((frameWidth - gap) / (widest + gap)));
		const beside = Math.min(columns, rectangles.length);
		const left = Math.max(gap, Math.round((frameWidth - beside * (widest + gap) + gap) / 2));
		let top = gap;
		this.pages = [];
		for (let first = 0; first < rectangles.length; first += columns) {
			const row = rectangles.slice(first, first + columns);
			row.forEach((document, column) => {
				const x = left + column * (widest + gap) + Math.round((widest - document.pWidth) / 2);
				this.pages.push({ document, view: [x, top, document.pWidth, document.pHeight] });
			});
			top += Math.max(...row.map(({ pHeight }) => pHeight)) + gap;
		}
		return [Math.max(frameWidth, beside * (widest + gap) + gap), top];
	}
}

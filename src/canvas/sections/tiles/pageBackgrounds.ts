/**
 * What a page shows until its tiles are there: paper, and grey bars where a heading and two paragraphs would
 * stand, so that it reads as a page that is being loaded.
 */

import type { Pane } from '../../../app/view/panes';
import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import { type Quad, SimpleRectangle } from '../../../geometry/SimpleRectangle';
import type { TilesSection } from './TilesSection';

/** Widths of the bars, as parts of the text's width. Short last lines make them read as prose. */
const PARAGRAPHS = [
	[1, 0.97, 0.94, 0.62],
	[0.98, 0.95, 0.93, 0.45],
];

/** The lines of a shadow from the paper's edge outwards. */
const SHADOW = ['--color-page-shadow', '--color-page-shadow-edge'] as const;

/** The pages of a text, else the slide; in twips. */
function papersOf(part: string): readonly Quad[] {
	const { pageRectangleList: pages } = app.file.pennar;
	if (pages.length) return pages;
	const { x, y } = app.activeDocument.activeLayout.getPartSize(part);
	return [[0, 0, x, y]];
}

export const pageBackgrounds = {
	/** Lifts pages and slides off the ground; a sheet has no edge. Lines, as a blur would slow each frame down. */
	drawPageShadows(this: TilesSection): void {
		if (app.map._docLayer._docType === 'spreadsheet') return;
		const { context, myTopLeft } = this;
		const line = app.roundedDpiScale;
		context.save();
		context.lineWidth = line;
		for (const { area, origin, part } of app.activeDocument.activeLayout.getPanes()) {
			// Where each pane shows one page, the next one may begin at its very end.
			const top = (area.min.y + 1) * app.pixelsToTwips;
			const bottom = (area.max.y - 1) * app.pixelsToTwips;
			for (const page of papersOf(part)) {
				if (page[1] >= bottom || page[1] + page[3] <= top) continue;
				const { pX1, pY1, pWidth, pHeight } = new SimpleRectangle(...page);
				const left = pX1 + origin[0] - myTopLeft[0];
				const upper = pY1 + origin[1] - myTopLeft[1];
				for (const [at, color] of SHADOW.entries()) {
					const away = (at + 0.5) * line;
					context.strokeStyle = themeColor(color);
					context.strokeRect(left - away, upper - away + line, pWidth + 2 * away, pHeight + 2 * away);
				}
			}
		}
		context.restore();
	},

	/** Draws the paper that a pane shows: pages of a text, or the slide. That of a sheet lies there already. */
	drawPageBackgrounds(this: TilesSection, { area, part }: Pane): void {
		if (app.map._docLayer._docType === 'spreadsheet') return;
		const { pageRectangleList: pages } = app.file.pennar;
		if (!pages.length) {
			this.context.fillStyle = app.sectionContainer.getDocumentBackgroundColor();
			const { pX, pY } = app.activeDocument.activeLayout.getPartSize(part);
			this.context.fillRect(-area.min.x, -area.min.y, pX, pY);
		}
		for (const page of pages) {
			const rectangle = new SimpleRectangle(...page);
			if (rectangle.pY1 >= area.max.y || rectangle.pY2 <= area.min.y) continue;
			const { pX1, pY1, pWidth, pHeight } = rectangle;
			this.drawPennarPageBackground(pX1 - area.min.x, pY1 - area.min.y, pWidth, pHeight);
		}
	},

	drawPennarPageBackground(
		this: TilesSection,
		left: number,
		top: number,
		width: number,
		height: number,
	): void {
		this.context.fillStyle = app.sectionContainer.getDocumentBackgroundColor();
		this.context.fillRect(left, top, width, height);
		// Grey bars beside the text that a zoom takes along would look like part of it.
		if (!this._followsZoom) this.drawPennarLoadingSkeleton(left, top, width, height);
	},

	drawPennarLoadingSkeleton(
		this: TilesSection,
		left: number,
		top: number,
		width: number,
		height: number,
	): void {
		const textLeft = left + Math.round(width * 0.12);
		const marginY = Math.round(height * 0.12);
		const textWidth = width - 2 * Math.round(width * 0.12);
		if (textWidth <= 0) return;

		const heading = Math.max(8, Math.round(height * 0.035));
		const line = Math.max(4, Math.round(height * 0.014));
		const lineGap = Math.max(3, Math.round(height * 0.014));
		const paragraphGap = Math.max(6, Math.round(height * 0.025));

		const bar = (y: number, share: number, thickness: number, radius: number) => {
			this.context.beginPath();
			this.context.roundRect(textLeft, y, Math.round(textWidth * share), thickness, radius);
			this.context.fill();
		};

		let y = top + marginY;
		this.context.fillStyle = themeColor('--color-skeleton-heading');
		bar(y, 0.55, heading, Math.max(3, Math.round(heading * 0.35)));
		y += heading + paragraphGap;
		this.context.fillStyle = themeColor('--color-skeleton-line');
		for (const shares of PARAGRAPHS) {
			for (const share of shares) {
				if (y + line > top + height - marginY) return;
				bar(y, share, line, Math.max(2, Math.round(line * 0.5)));
				y += line + lineGap;
			}
			y += paragraphGap;
		}
	},
};

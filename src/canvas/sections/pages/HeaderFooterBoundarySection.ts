/** The dashed lines that end the header and the footer of a page, while the engine reports them. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { themeColor } from '../../../dom/themeColor';
import { type RawRectangle, readRectangle } from '../../../protocol/rectangles';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/** Rectangles are texts: "x, y, width, height" in twips. */
export interface HeaderFooterReport {
	hide?: boolean;
	page?: string;
	header?: string;
	footer?: string;
}

/** Twips. */
const DASH = [120, 90];
const FONT_SIZE = 195;
const PADDING = { x: 120, y: 60 };
const LABEL_LEFT = 150;

export class HeaderFooterBoundarySection extends CanvasSectionObject {
	override documentObject = true;
	override interactable = false;

	declare sectionProperties: {
		pageRectangle?: RawRectangle;
		headerRectangle?: RawRectangle;
		footerRectangle?: RawRectangle;
	};

	constructor() {
		super(CSections.HeaderFooterBoundary.name, CSections.HeaderFooterBoundary);
	}

	override onInitialize(): void {
		app.map.on('zoomend', () => this.place(), this.signal);
	}

	override onResize(): void {
		this.place();
	}

	update({ hide, page = '', header = '', footer = '' }: HeaderFooterReport): void {
		this.sectionProperties = hide
			? {}
			: {
					pageRectangle: readRectangle(page),
					headerRectangle: readRectangle(header),
					footerRectangle: readRectangle(footer),
				};
		this.place();
	}

	override onDraw(): void {
		const { pageRectangle, headerRectangle, footerRectangle } = this.sectionProperties;
		if (!pageRectangle) return;
		if (headerRectangle) this.drawBoundary(headerRectangle[1] + headerRectangle[3], _('Header'), false);
		if (footerRectangle) this.drawBoundary(footerRectangle[1], _('Footer'), true);
	}

	private place(): void {
		const { pageRectangle } = this.sectionProperties;
		if (pageRectangle) {
			this.setPositionAndSizeFromTwipRectangles([pageRectangle]);
		} else {
			this.size = [0, 0];
			this.setPosition(0, 0);
		}
		this.containerObject?.requestReDraw();
	}

	private drawBoundary(y: number, label: string, isLabelAbove: boolean): void {
		const { context } = this;
		const core = (twips: number) => Math.round(twips * app.twipsToPixels);
		const lineWidth = this.getLineWidth();
		const line = core(y) - this.position[1];
		context.strokeStyle = themeColor('--color-caret');
		context.lineWidth = lineWidth;
		context.setLineDash(DASH.map((twips) => twips * app.twipsToPixels));
		context.beginPath();
		// Half a line further down, so that it covers whole pixels.
		context.moveTo(0, line + lineWidth / 2);
		context.lineTo(this.size[0], line + lineWidth / 2);
		context.stroke();

		const fontSize = core(FONT_SIZE);
		context.font = `${fontSize}px monospace`;
		const width = context.measureText(label).width + 2 * core(PADDING.x);
		const height = fontSize + 2 * core(PADDING.y);
		const top = isLabelAbove ? line - height : line + lineWidth;
		context.fillStyle = themeColor('--color-boundary-label');
		context.fillRect(core(LABEL_LEFT), top, width, height);
		context.fillStyle = themeColor('--color-boundary-label-text');
		context.textAlign = 'left';
		context.textBaseline = 'middle';
		context.fillText(label, core(LABEL_LEFT) + core(PADDING.x), top + height / 2);
	}
}

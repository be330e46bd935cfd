/** The text caret of another person's view, a bar in that person's colour. The document layer makes and moves them. */

import { app } from '../../../core/app';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { RawRectangle } from '../../../protocol/rectangles';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

export class TextCursorSection extends CanvasSectionObject {
	private static readonly sections = new Map<number, TextCursorSection>();

	override zIndex: number = CSections.DefaultForDocumentObjects.zIndex;
	override processingOrder: number = CSections.DefaultForDocumentObjects.processingOrder;
	override drawingOrder: number = CSections.DefaultForDocumentObjects.drawingOrder;
	override documentObject = true;
	override interactable = false;

	declare sectionProperties: {
		username: string;
		color: string;
		/** What the server said last. */
		showCursor: boolean;
		/** None where the view has no caret. */
		rectangle?: RawRectangle;
		part: string;
		mode: number;
	};

	private constructor(
		private readonly viewId: number,
		username: string,
	) {
		super(`text cursor ${viewId}`);
		const color = app.QFUtil.rgbToHex(app.map.getViewColor(viewId));
		this.sectionProperties = { username, color, showCursor: true, part: '', mode: 0 };
	}

	/** The rectangle is in twips. */
	static addOrUpdateOtherViewCursor(
		viewId: number,
		username: string,
		rectangle: RawRectangle | undefined,
		part: string,
		mode: number,
	): void {
		let section = TextCursorSection.sections.get(viewId);
		if (!section) {
			section = new TextCursorSection(viewId, username);
			TextCursorSection.sections.set(viewId, section);
			app.sectionContainer.addSection(section);
		}
		Object.assign(section.sectionProperties, { rectangle, part, mode });
		if (rectangle) section.setPositionAndSizeFromTwipRectangles([rectangle]);
		section.size[0] = 2 * section.getLineWidth();
		section.applyVisibility();
		app.sectionContainer.requestReDraw();
	}

	static getViewCursorSection(viewId: number): TextCursorSection | undefined {
		return TextCursorSection.sections.get(viewId);
	}

	static removeView(viewId: number): void {
		const section = TextCursorSection.sections.get(viewId);
		if (section) app.sectionContainer.removeSection(section.name);
	}

	override onRemove(): void {
		TextCursorSection.sections.delete(this.viewId);
	}

	/** The part or mode in view may have changed. */
	static updateVisibilities(): void {
		for (const section of TextCursorSection.sections.values()) section.applyVisibility();
	}

	applyVisibility(): void {
		const { showCursor, rectangle, part, mode } = this.sectionProperties;
		const shows =
			showCursor &&
			rectangle !== undefined &&
			part === app.map._docLayer.getSelectedPart() &&
			app.activeDocument.isModeActive(mode);
		if (shows === this.showSection) return;
		this.setShowSection(shows);
		app.sectionContainer.requestReDraw();
	}

	/** Scrolls so that the caret is in sight. */
	goToSection(): void {
		const { x, y } = this.documentPosition;
		app.map._docLayer.scrollToPos(new SimplePoint(x, y));
	}

	override onDraw(): void {
		this.context.fillStyle = this.sectionProperties.color;
		const [width, height] = this.size;
		const scale = app.map.getTileSectionMgr()?.zoomFrameScale() ?? 1;
		// In the middle between two letters.
		this.context.fillRect(-width / 2, 0, width, height * scale);
	}
}

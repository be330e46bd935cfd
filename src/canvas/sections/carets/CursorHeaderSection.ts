/**
 * The name of another person, over their caret for a while after it moved. It is a page element; the section
 * keeps it over the caret as the canvas is painted, so that both move together.
 */

import { app } from '../../../core/app';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';
import { TextCursorSection } from './TextCursorSection';
import './CursorHeaderSection.css';

const SHOWN_TIME = 3000;

export class CursorHeaderSection extends CanvasSectionObject {
	private static readonly sections = new Map<number, CursorHeaderSection>();

	override zIndex: number = CSections.HTMLObject.zIndex;
	override processingOrder: number = CSections.HTMLObject.processingOrder;
	override drawingOrder: number = CSections.HTMLObject.drawingOrder;
	override interactable = false;

	private readonly element = document.createElement('div');
	private timer?: number;

	private constructor(
		private readonly viewId: number,
		private readonly caret: TextCursorSection,
	) {
		super(`cursor header ${viewId}`);
		this.element.className = 'tarnel-cursor-header';
		this.element.textContent = caret.sectionProperties.username;
		this.element.style.backgroundColor = caret.sectionProperties.color;
	}

	/** Shows the name, or goes on showing it; a view without a caret has none. */
	static showCursorHeader(viewId: number): void {
		let section = CursorHeaderSection.sections.get(viewId);
		if (!section) {
			const caret = TextCursorSection.getViewCursorSection(viewId);
			if (!caret?.showSection) return;
			section = new CursorHeaderSection(viewId, caret);
			CursorHeaderSection.sections.set(viewId, section);
			app.sectionContainer.addSection(section);
		}
		app.timerRegistry.clearTimeout(section.timer);
		section.timer = app.timerRegistry.setTimeout(
			'cursorheader',
			() => CursorHeaderSection.deletePopUpNow(viewId),
			SHOWN_TIME,
		);
	}

	static deletePopUpNow(viewId: number): void {
		const section = CursorHeaderSection.sections.get(viewId);
		if (section) app.sectionContainer.removeSection(section.name);
	}

	override onInitialize(): void {
		this.element.hidden = true;
		app.map.getCursorOverlayContainer()?.append(this.element);
	}

	override onRemove(): void {
		CursorHeaderSection.sections.delete(this.viewId);
		app.timerRegistry.clearTimeout(this.timer);
		this.element.remove();
	}

	override onDraw(): void {
		const { isVisible, myTopLeft, size } = this.caret;
		this.element.hidden = !isVisible;
		this.element.style.left = `${(myTopLeft[0] - size[0] / 2) / app.dpiScale}px`;
		this.element.style.top = `${myTopLeft[1] / app.dpiScale}px`;
	}
}

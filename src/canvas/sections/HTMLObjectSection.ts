/**
 * A section that carries a page element over the canvas, at a place in the document: for pop-ups and labels that
 * need real buttons. The element moves in the same frame as the picture under it, and its keys aren't the
 * document's.
 */

import { app } from '../../core/app';
import type { Pair, SimplePoint } from '../../geometry/SimplePoint';
import { CanvasSectionObject } from '../CanvasSectionObject';
import { CSections } from '../CSections';
import './HTMLObjectSection.css';

export class HTMLObjectSection extends CanvasSectionObject {
	override documentObject = true;
	override interactable = false;

	/** CSS pixels. */
	htmlPosition: Pair = [0, 0];
	private readonly element = document.createElement('div');
	private placingTask = '';

	/** Width and height are CSS pixels; without them the element is as large as its content. */
	constructor(
		name: string,
		width: number | null,
		height: number | null,
		documentPosition: SimplePoint,
		extraClass = '',
		showSection = true,
	) {
		super(name, CSections.HTMLObject);
		this.documentPosition = documentPosition.clone();
		this.position = documentPosition.pToArray();
		this.size = [(width ?? 0) * app.dpiScale, (height ?? 0) * app.dpiScale];
		// Without a size it would count as out of sight.
		this.isAlwaysVisible = true;
		this.showSection = showSection;
		this.element.className = `html-object ${extraClass}`.trim();
		this.element.hidden = true;
		if (width !== null) this.element.style.width = `${width}px`;
		if (height !== null) this.element.style.height = `${height}px`;
	}

	getHTMLObject(): HTMLElement {
		return this.element;
	}

	override onInitialize(): void {
		app.map.getCursorOverlayContainer()?.append(this.element);
		this.adjustHTMLObjectPosition();
	}

	override onRemove(): void {
		app.layoutingService.cancelLayoutingTask(this.placingTask);
		this.element.remove();
	}

	override onResize(): void {
		this.adjustHTMLObjectPosition();
	}

	override onNewDocumentTopLeft(): void {
		this.adjustHTMLObjectPosition();
	}

	override onSectionShowStatusChange(): void {
		this.adjustHTMLObjectPosition();
	}

	/** Many moves in one frame cost one change of the element. */
	adjustHTMLObjectPosition(): void {
		app.layoutingService.cancelLayoutingTask(this.placingTask);
		this.placingTask = app.layoutingService.appendLayoutingTask(() => this.placeElement());
	}

	/** Subclasses go on from here, where the element has its place and can be measured. */
	protected placeElement(): void {
		const [left, top] = this.myTopLeft;
		this.htmlPosition = [Math.round(left / app.dpiScale), Math.round(top / app.dpiScale)];
		this.element.style.left = `${this.htmlPosition[0]}px`;
		this.element.style.top = `${this.htmlPosition[1]}px`;
		this.element.hidden = !this.showSection;
	}
}

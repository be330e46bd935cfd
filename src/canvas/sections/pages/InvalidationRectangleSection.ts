/** For the debug panel: outlines what the server has invalidated last, for a moment. */

import { app } from '../../../core/app';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

const NAME = 'invalidation rectangles';
const MOST = 5;
/** Milliseconds until the oldest one goes, and then from one to the next. */
const FIRST_WAIT = 2000;
const NEXT_WAIT = 1000;

type Rectangle = [x: number, y: number, width: number, height: number];

export class InvalidationRectangleSection extends CanvasSectionObject {
	override windowSection = true;
	override interactable = false;

	/** Document core pixels, the newest first. */
	declare sectionProperties: { rectangleList: Rectangle[] };
	private timer?: number;

	private constructor() {
		super(NAME, CSections.DefaultForDocumentObjects);
		this.sectionProperties = { rectangleList: [] };
	}

	static setRectangle(...rectangle: Rectangle): void {
		let section = app.sectionContainer.getSectionWithName<InvalidationRectangleSection>(NAME);
		if (!section) {
			section = new InvalidationRectangleSection();
			app.sectionContainer.addSection(section);
			section.cleanUpAfter(FIRST_WAIT);
		}
		const { rectangleList } = section.sectionProperties;
		section.sectionProperties.rectangleList = [rectangle, ...rectangleList.slice(0, MOST - 1)];
		app.sectionContainer.requestReDraw();
	}

	override onRemove(): void {
		app.timerRegistry.clearTimeout(this.timer);
	}

	override onDraw(): void {
		const { context } = this;
		const { viewedRectangle } = app.activeDocument.activeLayout;
		const [left, top] = app.sectionContainer.getDocumentAnchor();
		context.strokeStyle = 'red';
		this.sectionProperties.rectangleList.forEach(([x, y, width, height], age) => {
			context.globalAlpha = 1 - 0.15 * age;
			context.strokeRect(x + left - viewedRectangle.pX1, y + top - viewedRectangle.pY1, width, height);
		});
		context.globalAlpha = 1;
	}

	private cleanUpAfter(wait: number): void {
		this.timer = app.timerRegistry.setTimeout(
			'invalidationrectangles',
			() => {
				if (this.sectionProperties.rectangleList.pop()) {
					this.cleanUpAfter(NEXT_WAIT);
					app.sectionContainer.requestReDraw();
				} else {
					app.layoutingService.appendLayoutingTask(() => app.sectionContainer.removeSection(this.name));
				}
			},
			wait,
		);
	}
}

/** The frame around the object that another person has selected. Their name stays at one in which they write. */

import { app } from '../../../core/app';
import type { ViewLock } from '../../../protocol/cursors';
import type { RawRectangle } from '../../../protocol/rectangles';
import { OtherViewMark } from './OtherViewMark';
import { TextCursorSection } from './TextCursorSection';

export class OtherViewGraphicSelectionSection extends OtherViewMark {
	private static readonly sections = new Map<number, OtherViewGraphicSelectionSection>();
	private static readonly locks = new Map<number, ViewLock>();

	declare sectionProperties: OtherViewMark['sectionProperties'] & { part: string };

	/** Without a rectangle the view has no object selected. */
	static addOrUpdateGraphicSelectionIndicator(
		viewId: number,
		twips: RawRectangle | undefined,
		part: string,
		mode: number,
	): void {
		let section = OtherViewGraphicSelectionSection.sections.get(viewId);
		if (!section) {
			section = new OtherViewGraphicSelectionSection('other graphic selection ', viewId);
			OtherViewGraphicSelectionSection.sections.set(viewId, section);
			app.sectionContainer.addSection(section);
		}
		Object.assign(section.sectionProperties, { part, mode });
		section.moveTo(twips);
		section.tellName();
		app.definitions.shapeLockLabelSection?.update(viewId);
	}

	/** What is known of a view that writes in the text of an object. */
	static getViewLockInfo(viewId: number): ViewLock | undefined {
		return OtherViewGraphicSelectionSection.locks.get(viewId);
	}

	/** Whether the view writes in the text of an object; others can't meanwhile. */
	static setViewLockInfo(viewId: number, lock: ViewLock | undefined): void {
		if (lock) OtherViewGraphicSelectionSection.locks.set(viewId, lock);
		else OtherViewGraphicSelectionSection.locks.delete(viewId);
		OtherViewGraphicSelectionSection.sections.get(viewId)?.tellName();
	}

	/** The server deals view ids anew. */
	static forgetLocks(): void {
		OtherViewGraphicSelectionSection.locks.clear();
	}

	static removeView(viewId: number): void {
		OtherViewGraphicSelectionSection.locks.delete(viewId);
		const section = OtherViewGraphicSelectionSection.sections.get(viewId);
		if (section) app.sectionContainer.removeSection(section.name);
	}

	/** The part or mode in view may have changed. */
	static updateVisibilities(): void {
		for (const section of OtherViewGraphicSelectionSection.sections.values()) section.applyVisibility();
		app.definitions.shapeLockLabelSection?.updateVisibilities();
	}

	static getViewSection(viewId: number): OtherViewGraphicSelectionSection | undefined {
		return OtherViewGraphicSelectionSection.sections.get(viewId);
	}

	override onRemove(): void {
		super.onRemove();
		OtherViewGraphicSelectionSection.sections.delete(this.sectionProperties.viewId);
	}

	override getPartIndex(): number {
		return app.map._docLayer.getIndexFromPart(this.sectionProperties.part);
	}

	protected override toTiles(reported: RawRectangle): RawRectangle {
		return app.map._docLayer._convertToTileTwips(reported);
	}

	isWrittenIn(): boolean {
		return this.hasPlace() && OtherViewGraphicSelectionSection.locks.has(this.sectionProperties.viewId);
	}

	private tellName(): void {
		const { viewId } = this.sectionProperties;
		if (this.isWrittenIn()) {
			// On slides a label with the name stands there.
			if (app.definitions.shapeLockLabelSection?.hasLabel(viewId)) this.hideName();
			else this.showName(true);
			TextCursorSection.getViewCursorSection(viewId)?.hideName();
		} else if (!this.hasPlace()) this.hideName();
		else this.showName();
	}

	override onDraw(): void {
		const [width, height] = this.size;
		const line = this.outset;
		this.context.strokeStyle = this.sectionProperties.color;
		this.context.lineWidth = line;
		this.context.strokeRect(-line / 2, -line / 2, width + line, height + line);
	}
}

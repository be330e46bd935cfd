/** The cell in which another person writes. The name is told when they come to it, and when the mouse is over it. */

import { app } from '../../../core/app';
import type { Point } from '../../../geometry/Point';
import type { RawRectangle } from '../../../protocol/rectangles';
import { CSections } from '../../CSections';
import { OtherViewMark } from './OtherViewMark';

export class OtherViewCellCursorSection extends OtherViewMark {
	static readonly sectionNamePrefix = 'other cell cursor ';
	static readonly sectionPointers: OtherViewCellCursorSection[] = [];
	static hoveredViewId?: number;
	static hoveredCellAddress?: string;

	declare sectionProperties: OtherViewMark['sectionProperties'] & {
		/** The index of the sheet. */
		part: number;
		/** Column and row: "1,3". */
		cellAddress: string;
	};

	/** True when it has come to another cell, and isn't only drawn anew. */
	static addOrUpdateOtherViewCellCursor(
		viewId: number,
		userName: string,
		rectangle: RawRectangle,
		partIndex: number,
		cellAddress: string,
	): boolean {
		let section = OtherViewCellCursorSection.getViewCursorSection(viewId);
		if (!section) {
			section = new OtherViewCellCursorSection(
				OtherViewCellCursorSection.sectionNamePrefix,
				viewId,
				CSections.OtherViewCellCursor,
			);
			OtherViewCellCursorSection.sectionPointers.push(section);
			app.sectionContainer.addSection(section);
		}
		const { part, cellAddress: before } = section.sectionProperties;
		Object.assign(section.sectionProperties, { username: userName, part: partIndex, cellAddress });
		section.moveTo(rectangle);
		return part !== partIndex || before !== cellAddress;
	}

	static removeView(viewId: number): void {
		if (OtherViewCellCursorSection.hoveredViewId === viewId) OtherViewCellCursorSection.resetHover();
		const section = OtherViewCellCursorSection.getViewCursorSection(viewId);
		if (section) app.sectionContainer.removeSection(section.name);
	}

	static doesViewCursorExist(viewId: number): boolean {
		return OtherViewCellCursorSection.getViewCursorSection(viewId) !== undefined;
	}

	static getViewCursorSection(viewId: number): OtherViewCellCursorSection | undefined {
		return OtherViewCellCursorSection.sectionPointers.find(
			({ sectionProperties }) => sectionProperties.viewId === viewId,
		);
	}

	/** Another sheet may be shown. */
	static updateVisibilities(): void {
		for (const section of OtherViewCellCursorSection.sectionPointers) section.applyVisibility();
	}

	static showPopUpForView(viewId: number): void {
		OtherViewCellCursorSection.getViewCursorSection(viewId)?.showUsernamePopUp();
	}

	/** The mouse has come to a point of the canvas. */
	static checkHover({ x, y }: Point): void {
		const hovered = OtherViewCellCursorSection.sectionPointers.find((section) => {
			const [left, top] = section.myTopLeft;
			const [width, height] = section.size;
			return section.isInSight() && x >= left && y >= top && x < left + width && y < top + height;
		});
		OtherViewCellCursorSection.setHoveredView(hovered);
	}

	static setHoveredView(section?: OtherViewCellCursorSection): void {
		const { hoveredViewId: before, hoveredCellAddress } = OtherViewCellCursorSection;
		const { viewId, cellAddress } = section?.sectionProperties ?? {};
		OtherViewCellCursorSection.hoveredViewId = viewId;
		OtherViewCellCursorSection.hoveredCellAddress = cellAddress;
		if (viewId === before) return;
		if (before !== undefined) {
			const left = OtherViewCellCursorSection.getViewCursorSection(before);
			// At another cell the name shows because they have just come there.
			if (left?.sectionProperties.cellAddress === hoveredCellAddress) left?.hideUsernamePopUp();
		}
		section?.showUsernamePopUp();
	}

	static resetHover(): void {
		OtherViewCellCursorSection.setHoveredView();
	}

	override onRemove(): void {
		super.onRemove();
		const { sectionPointers } = OtherViewCellCursorSection;
		sectionPointers.splice(sectionPointers.indexOf(this), 1);
	}

	override getPartIndex(): number {
		return this.sectionProperties.part;
	}

	protected override toTiles(reported: RawRectangle): RawRectangle {
		return app.map._docLayer._convertToTileTwipsSheetArea(reported);
	}

	showUsernamePopUp(): void {
		this.showName();
	}

	hideUsernamePopUp(): void {
		this.hideName();
	}

	/** The frame lies within the cell: around it may stand this view's own cursor. */
	override get outset(): number {
		return 0;
	}

	override onDraw(): void {
		const [width, height] = this.size;
		const line = 2 * this.getLineWidth();
		this.context.strokeStyle = this.sectionProperties.color;
		this.context.lineWidth = line;
		this.context.strokeRect(line / 2, line / 2, width - line, height - line);
	}
}

/** The text caret of another person's view. */

import { app } from '../../../core/app';
import type { RawRectangle } from '../../../protocol/rectangles';
import { OtherViewMark } from './OtherViewMark';

export class TextCursorSection extends OtherViewMark {
	/**
	 * One caret for each view id. `addOrUpdateOtherViewCursor` adds the entry, and `onRemove`
	 * takes it out.
	 */
	private static readonly sections = new Map<number, TextCursorSection>();

	declare sectionProperties: OtherViewMark['sectionProperties'] & {
		part: string;
		/** What the server said last. */
		showCursor: boolean;
	};

	private constructor(viewId: number) {
		super('text cursor ', viewId);
		// Until `showCursor` is set otherwise, a caret with a place counts as wanted.
		Object.assign(this.sectionProperties, { part: '', showCursor: true });
	}

	/** Without a rectangle the view has no caret. */
	static addOrUpdateOtherViewCursor(
		viewId: number,
		username: string,
		rectangle: RawRectangle | undefined,
		part: string,
		mode: number,
	): void {
		let section = TextCursorSection.sections.get(viewId);
		if (!section) {
			section = new TextCursorSection(viewId);
			TextCursorSection.sections.set(viewId, section);
			app.sectionContainer.addSection(section);
		}
		// These come before `moveTo`, which checks the visibility at once and reads `part` and
		// `mode` for it.
		Object.assign(section.sectionProperties, { username, part, mode });
		section.moveTo(rectangle);
	}

	static getViewCursorSection(viewId: number): TextCursorSection | undefined {
		return TextCursorSection.sections.get(viewId);
	}

	static removeView(viewId: number): void {
		const section = TextCursorSection.sections.get(viewId);
		// The map is left to `onRemove`, which deletes the entry by view id.
		if (section) app.sectionContainer.removeSection(section.name);
	}

	/** The part or mode in view may have changed. */
	static updateVisibilities(): void {
		for (const section of TextCursorSection.sections.values()) section.applyVisibility();
	}

	override onRemove(): void {
		super.onRemove();
		// Otherwise the next update would move this removed section instead of adding a new one.
		TextCursorSection.sections.delete(this.sectionProperties.viewId);
	}

	override getPartIndex(): number {
		return app.map._docLayer.getIndexFromPart(this.sectionProperties.part);
	}

	protected override toTiles(reported: RawRectangle): RawRectangle {
		return app.map._docLayer._getEditCursorRectangle(reported);
	}

	protected override isWanted(): boolean {
		// False hides the caret though it keeps its place. A change takes effect when
		// `applyVisibility` next runs.
		return this.sectionProperties.showCursor;
	}

	/** It stands in the middle between two letters. */
	override get outset(): number {
		return this.getLineWidth();
	}

	override onDraw(): void {
		this.context.fillStyle = this.sectionProperties.color;
		// The bar reaches one line width to either side of its place: with a width of 2 it runs
		// from -2 to 2, 4 across. The rectangle gives only the height.
		this.context.fillRect(-this.outset, 0, 2 * this.outset, this.size[1]);
	}
}

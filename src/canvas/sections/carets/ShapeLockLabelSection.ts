import type { RawRectangle } from '../../../protocol/rectangles';

/** The label at an object in whose text another person writes. There is none yet: their frame tells the name. */
export class ShapeLockLabelSection {
	/** The rectangle is in twips; without one the lock has ended. */
	static setLock(
		_viewId: number,
		_rectangle: RawRectangle | undefined,
		_part: string,
		_mode: number,
		_objectId: string,
		_existing: boolean,
	): void {}
	static onTextChanged(_viewId: number): void {}
	/** "requested", "returned", "takenover", "refused" or "rejected": what the two views want of each other. */
	static onTextEditLocked(_viewId: number, _reason: string): void {}
	/** The frame of the view has moved. */
	static update(_viewId: number): void {}
	static updateVisibilities(): void {}
	static removeView(_viewId: number): void {}
}

/** What tells this user that others wait for the text in which they write. There is none yet. */
export class ShapeLockCalloutSection {
	static onOwnInput(): void {}
}

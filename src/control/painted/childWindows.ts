/** A painted window can have one other in it: a popup, a list or a tooltip, which floats over it and beyond its edges. */

import type { MapEvents } from '../../map/events';
import { type WindowChange, wholeNumber, wholeNumbers } from '../../protocol/dialogs/paintedWindows';
import type { PaintedDialog, QfkDialog } from './QfkDialog';
import { create, fitCanvas } from './windowFrame';

export interface ChildWindow {
	readonly id: number;
	/** From the corner of its window's canvas. */
	readonly x: number;
	readonly y: number;
	width: number;
	height: number;
	readonly isTooltip: boolean;
	readonly canvas: HTMLCanvasElement;
}

/** Between a list that opens upwards and its field, which it would hide otherwise. */
const FIELD_HEIGHT = 20;

export const childWindows = {
	/** The window that shows this one. */
	_parentOf(this: QfkDialog, childId: number): PaintedDialog | undefined {
		return [...this._dialogs.values()].find(({ child }) => child?.id === childId);
	},

	_openChild(this: QfkDialog, id: number, change: MapEvents['window']): void {
		const parent = this._dialogs.get(wholeNumber(change.parentId));
		const isTooltip = change.winType === 'tooltip';
		// What somebody chooses from isn't explained away.
		if (!parent || (isTooltip && parent.child && !parent.child.isTooltip)) return;
		const [width = 0, height = 0] = wholeNumbers(change.size);
		const [x = 0, y = 0] = wholeNumbers(change.position);
		this._createDialogChild(parent, { id, x, y, width, height, isTooltip });
	},

	/** In the place of the one that there is. */
	_createDialogChild(this: QfkDialog, parent: PaintedDialog, place: Omit<ChildWindow, 'canvas'>): void {
		this._removeDialogChild(parent);
		const canvas = create('canvas', 'qfkdialogchild-canvas');
		canvas.id = `${parent.container.id}-floating`;
		canvas.hidden = true;
		canvas.style.insetInlineStart = `${place.x}px`;
		parent.container.append(canvas);
		parent.child = { ...place, canvas };
		this._setupChildEvents(place.id, canvas);
		this._requestArea(parent.child);
	},

	_removeDialogChild(this: QfkDialog, parent: PaintedDialog): void {
		parent.child?.canvas.remove();
		parent.child = undefined;
	},

	_onChildChange(this: QfkDialog, parent: PaintedDialog, { action, rectangle }: WindowChange): void {
		const child = parent.child!;
		if (action === 'close') this._removeDialogChild(parent);
		if (action !== 'invalidate') return;
		this.wasInvalidated = true;
		if (rectangle && child.isTooltip) [, , child.width, child.height] = wholeNumbers(rectangle);
		this._requestArea(child);
	},

	_paintDialogChild(this: QfkDialog, { child, frame, container }: PaintedDialog, img: ImageBitmap): void {
		const { canvas, y, width, height } = child!;
		fitCanvas(canvas, width, height);
		canvas.getContext('2d')!.drawImage(img, 0, 0);
		// It hangs on the frame, which may be scaled; its window may be scrolled in the frame.
		const top = y + container.offsetTop - container.scrollTop;
		const { top: frameTop, height: shownHeight } = frame.getBoundingClientRect();
		const bottom = frameTop + ((top + height) * shownHeight) / frame.offsetHeight;
		canvas.style.top = `${bottom > innerHeight ? top - height - FIELD_HEIGHT : top}px`;
		canvas.hidden = false;
	},
};

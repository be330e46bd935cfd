/** One window that the server paints. Places and sizes are its own pixels. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import type { WindowChange } from '../../../src/protocol/dialogs/paintedWindows';
import { nextWindowId } from '../DialogWindow';
import type { PaintedWindows } from './PaintedWindows';

interface Place {
	title?: string;
	width: number;
	height: number;
	/** Of a window in twips of the document, of a list or tooltip in its window. */
	position?: [x: number, y: number];
}

export abstract class PaintedWindow {
	readonly id = nextWindowId();

	/** Lists and tooltips have a parent, in which they float. */
	constructor(
		protected readonly windows: PaintedWindows,
		readonly place: Place,
		readonly parent?: PaintedWindow,
	) {}

	open(): void {
		const { title, width, height, position } = this.place;
		this.windows.add(this);
		this.tell({
			action: 'created',
			type: this.parent ? 'child' : 'dialog',
			parentId: this.parent?.id,
			title,
			size: `${width}, ${height}`,
			position: position?.map(Math.round).join(', '),
		});
	}

	close(): void {
		this.windows.forget(this);
		this.tell({ action: 'close' });
	}

	abstract paint(context: SKRSContext2D): void;

	/** "buttondown", "buttonup" or "move" */
	onMouse(_type: string, _x: number, _y: number): void {}
	/** A finger moves over it. */
	onPan(_type: string, _offset: number): void {}
	/** The key's code with the bits of the modifiers. */
	onKey(_key: number): void {}
	onText(_text: string): void {}
	onRemoval(_before: number, _after: number): void {}

	protected tell(change: Omit<WindowChange, 'id'>): void {
		this.windows.tell({ id: String(this.id), ...change });
	}

	/** Something has changed there, or anywhere. */
	invalidate(area?: [x: number, y: number, width: number, height: number]): void {
		this.tell({ action: 'invalidate', rectangle: area?.join(', ') });
	}
}

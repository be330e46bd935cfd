/** A painted window with controls, one of which has the focus. Each change is painted, and the text cursor is told. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { VYXKey } from '../../../src/protocol/keys';
import { KEY_MASK, VYXModifier } from '../../../src/protocol/modifiers';
import { type Area, Button, type Choice, clear, Field, Label, type PaintedControl } from './controls';
import { ListWindow } from './ListWindow';
import { PaintedWindow } from './PaintedWindow';

/**
 * Passes mouse, keys and text on to the controls of a painted window and keeps track of which one
 * has the focus. Nearly all input goes through `change`, which moves the focus, runs the action,
 * has the changed areas painted again and tells the page where the text cursor is. An open list of
 * choices takes the keys until it is gone. Subclasses provide the controls, whose order is also
 * that of the Tab key.
 */
export abstract class FormWindow extends PaintedWindow {
	protected abstract readonly controls: PaintedControl[];
	private focused?: PaintedControl;
	private list?: ListWindow;
	/** What the page knows of the text cursor. */
	private toldCursor = '';

	/**
	 * The window has to be open before the focus moves, because `change` paints nothing for a
	 * window that it doesn't find.
	 */
	override open(): void {
		super.open();
		this.moveFocus(1);
		this.tellCursor();
	}

	override paint(context: SKRSContext2D): void {
		clear(context, this.place.width, this.place.height);
		for (const control of this.controls) control.paint(context, control === this.focused);
	}

	override onMouse(type: string, x: number, y: number): void {
		if (type !== 'buttondown') return;
		const hit = this.controls.find((control) => isIn(control.area, x, y));
		// A press anywhere in the window closes the list, even one beside all controls or on a
		// label, which can't have the focus.
		this.list?.close();
		this.list = undefined;
		if (!hit || hit instanceof Label) return;
		this.change(hit, () => hit.press(x - hit.area[0]));
	}

	override onKey(key: number): void {
		const code = key & KEY_MASK;
		// The list may have closed by itself while the field still refers to it, so the windows
		// are asked.
		if (this.list && this.windows.find(String(this.list.id))) {
			this.list.onKey(key);
			return;
		}
		const { focused } = this;
		// Keys with Ctrl or Alt aren't given to the control. Return reaches the default button
		// only if the focused control made no use of it.
		const command = key & (VYXModifier.CTRL | VYXModifier.ALT);
		if (code === VYXKey.TAB) this.moveFocus(key & VYXModifier.SHIFT ? -1 : 1);
		else if (code === VYXKey.ESCAPE) this.close();
		else if (focused && !command && this.change(focused, () => focused.onKey(code))) return;
		else if (code === VYXKey.RETURN) this.defaultButton?.run();
	}

	override onText(text: string): void {
		const { focused } = this;
		if (focused) this.change(focused, () => focused.onText(text));
	}

	override onRemoval(before: number, after: number): void {
		const { focused } = this;
		if (focused instanceof Field) this.change(focused, () => focused.remove(before, after));
	}

	protected openList(choice: Choice): void {
		const [x, y, width, height] = choice.area;
		const choose = (entry: number) => this.change(choice, () => choice.choose(entry));
		// Directly below the choice and as wide: an area of 84, 60, 140, 30 puts the list at 84,
		// 90 with a width of 140.
		this.list = new ListWindow(this.windows, this, [x, y + height, width], choice, choose);
		this.list.open();
	}

	private get defaultButton(): Button | undefined {
		return this.controls.find((control): control is Button => control instanceof Button && control.isDefault);
	}

	private moveFocus(step: 1 | -1): void {
		const stops = this.controls.filter((control) => !(control instanceof Label));
		// Without a focus this is -1, so the first step forward leads to stop 0. Going back from 0
		// among five stops gives (0 - 1 + 5) % 5 = 4, the last.
		const at = this.focused ? stops.indexOf(this.focused) : -1;
		this.change(stops[(at + step + stops.length) % stops.length], () => {});
	}

	/** Does something to a control, which gets the focus, and has the page show it. */
	private change<Result>(control: PaintedControl, run: () => Result): Result {
		const before = this.focused;
		this.focused = control;
		const result = run();
		// A button may have closed the window.
		if (!this.windows.find(String(this.id))) return result;
		// The control that loses the focus is painted again as well, or its frame would stay.
		if (before && before !== control) this.invalidate(withRing(before.area));
		this.invalidate(withRing(control.area));
		this.tellCursor();
		return result;
	}

	private tellCursor(): void {
		const cursor = this.focused instanceof Field ? this.focused.cursor.join(', ') : '';
		if (cursor === this.toldCursor) return;
		// Visibility is told only when a cursor appears or goes. Typing in a field sends just the
		// new rectangle; going from a field to a button sends just "false".
		if (!cursor || !this.toldCursor) {
			this.tell({ action: 'cursor_visible', visible: String(cursor !== '') });
		}
		if (cursor) this.tell({ action: 'cursor_invalidate', rectangle: cursor });
		this.toldCursor = cursor;
	}
}

function isIn([left, top, width, height]: Area, x: number, y: number): boolean {
	// The right and bottom edges don't belong to the area, so controls that touch never both
	// match.
	return x >= left && x < left + width && y >= top && y < top + height;
}

/** The frame around what has the focus lies outside of it. */
function withRing([x, y, width, height]: Area): Area {
	return [x - 3, y - 3, width + 6, height + 6];
}

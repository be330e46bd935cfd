/** What stands in painted windows: fields, lists and buttons, drawn and worked by hand. */

import type { SKRSContext2D } from '@napi-rs/canvas';
import { VYXKey } from '../../../src/protocol/keys';
import { ASCENT, DESCENT, fontOf, widthOf } from '../../layout/fonts';

/**
 * Draws controls on a canvas and holds what they contain. Painting reads a control's state, while
 * presses, keys and text change that state or run a callback; a key handler returns whether it
 * used the key, so that its caller can put the others to use. A choice is a button whose callback
 * opens the list, and a field keeps its letters and a caret. Drawing and measuring share one font
 * size, on which centred labels, scrolling and the caret's place depend.
 */
export type Area = [x: number, y: number, width: number, height: number];

const look = {
	ground: '#ffffff',
	text: '#23272e',
	border: '#7d858f',
	chosen: '#1f6feb',
	chosenText: '#ffffff',
	pointed: '#e4e7eb',
};
const SIZE = 16;
/**
 * Stands before the text of entries, choices and fields. A field also keeps this much free after
 * the caret when it scrolls.
 */
const PADDING = 8;

export abstract class PaintedControl {
	constructor(
		readonly area: Area,
		readonly label: string,
	) {}

	abstract paint(context: SKRSContext2D, hasFocus: boolean): void;
	press(_x: number): void {}
	/** Whether it has used the key. */
	onKey(_code: number): boolean {
		return false;
	}
	onText(_text: string): void {}
}

export class Label extends PaintedControl {
	override paint(context: SKRSContext2D): void {
		writeText(context, this.label, this.area);
	}
}

export class Button extends PaintedControl {
	constructor(
		area: Area,
		label: string,
		readonly run: () => void,
		readonly isDefault = false,
	) {
		super(area, label);
	}

	override paint(context: SKRSContext2D, hasFocus: boolean): void {
		const [x, y, width, height] = this.area;
		drawBox(context, this.area, hasFocus, this.isDefault ? look.chosen : look.ground);
		// Half of what the label leaves free: one of 30 pixels in a button of 80 starts 25 pixels
		// in.
		const left = (width - widthOfText(this.label)) / 2;
		const colour = this.isDefault ? look.chosenText : look.text;
		writeText(context, this.label, [x + left, y, width, height], colour);
	}

	override press(): void {
		this.run();
	}

	override onKey(code: number): boolean {
		// Return works on any button that gets the key, whether or not it is the default one.
		if (code === VYXKey.RETURN) this.run();
		return code === VYXKey.RETURN;
	}

	override onText(text: string): void {
		// The space bar comes as text and not as a key, so it is handled here.
		if (text === ' ') this.run();
	}
}

/** A button that shows what is chosen, and opens the list. */
export class Choice extends Button {
	constructor(
		area: Area,
		label: string,
		readonly entries: string[],
		public chosen: number,
		open: () => void,
	) {
		super(area, label, open);
	}

	choose(entry: number): void {
		// Stops at both ends instead of going round: up from entry 0 gives -1, which becomes 0
		// again.
		this.chosen = Math.max(0, Math.min(entry, this.entries.length - 1));
	}

	override paint(context: SKRSContext2D, hasFocus: boolean): void {
		const [x, y, width, height] = this.area;
		drawBox(context, this.area, hasFocus);
		writeText(context, this.entries[this.chosen], [x + PADDING, y, width, height]);
		// The small arrow, from 20 to 10 pixels before the right edge. It is stroked in the colour
		// that drawBox() leaves set.
		context.beginPath();
		context.moveTo(x + width - 20, y + height / 2 - 2);
		context.lineTo(x + width - 15, y + height / 2 + 3);
		context.lineTo(x + width - 10, y + height / 2 - 2);
		context.stroke();
	}

	/**
	 * Up and down change the entry without opening the list, and count as used at the ends too.
	 * Return falls through to the button, which opens it.
	 */
	override onKey(code: number): boolean {
		if (code === VYXKey.DOWN || code === VYXKey.UP)
			this.choose(this.chosen + (code === VYXKey.DOWN ? 1 : -1));
		else return super.onKey(code);
		return true;
	}
}

export class Field extends PaintedControl {
	/** Whole characters, none of them half of one. */
	private letters: string[] = [];
	/**
	 * A place between letters, from 0 to their number. Text is inserted before the letter with
	 * this index.
	 */
	private caret = 0;

	get text(): string {
		return this.letters.join('');
	}

	/** Where the text cursor stands. */
	get cursor(): Area {
		const [x, y, , height] = this.area;
		// left() already takes the scrolling into account and counts from the field's edge, so the
		// field's x is added here.
		return [this.left(this.caret) + x, y + 5, 1, height - 10];
	}

	override paint(context: SKRSContext2D, hasFocus: boolean): void {
		const [x, y, width, height] = this.area;
		drawBox(context, this.area, hasFocus);
		// A clip can only be taken back by restoring the saved state. Without that, whatever is
		// painted next would be cut to this field.
		context.save();
		context.beginPath();
		context.rect(x + 2, y, width - 4, height);
		context.clip();
		// Starts at the place of letter 0, which is negative once the text is scrolled, so the
		// clip hides its beginning.
		writeText(context, this.text, [x + this.left(0), y, width, height]);
		context.restore();
	}

	/** What is longer than the field is scrolled until the caret shows. */
	private left(place: number): number {
		const widths = this.letters.map((letter) => widthOf(letter, 0, SIZE));
		const before = (end: number) => widths.slice(0, end).reduce((sum, width) => sum + width, PADDING);
		// In a field 100 wide, with 120 pixels of letters before the caret, before() gives 128 and
		// the text scrolls by 128 + 8 - 100 = 36. The caret then stands at 92, PADDING before the
		// right edge. Shorter text gives a negative amount, which counts as 0.
		return Math.round(before(place) - Math.max(0, before(this.caret) + PADDING - this.area[2]));
	}

	override press(x: number): void {
		// One place more than there are letters, as the caret can also stand after the last. These
		// places and x both count from the field's left edge.
		const places = Array.from({ length: this.letters.length + 1 }, (_, place) => this.left(place));
		const distance = (place: number) => Math.abs(places[place] - x);
		// The nearest place wins, and of two equally near ones the left, as only a smaller
		// distance replaces the best.
		this.caret = places.reduce((best, _, place) => (distance(place) < distance(best) ? place : best), 0);
	}

	override onText(text: string): void {
		// Each run of white space becomes one space, so pasted line breaks can't get into the
		// single line. Spreading splits by code points, which keeps surrogate pairs whole.
		const letters = [...text.replace(/\s+/g, ' ')];
		this.letters.splice(this.caret, 0, ...letters);
		this.caret += letters.length;
	}

	/**
	 * Counts letters on both sides of the caret. With "abcd" and the caret at 2, remove(1, 1) cuts
	 * two letters from index 1, which leaves "ad" and the caret at 1. Counts that reach beyond
	 * either end take what is there.
	 */
	remove(before: number, after: number): void {
		const start = Math.max(0, this.caret - before);
		this.letters.splice(start, this.caret - start + after);
		this.caret = start;
	}

	override onKey(code: number): boolean {
		const { caret, letters } = this;
		if (code === VYXKey.BACKSPACE) this.remove(1, 0);
		else if (code === VYXKey.DELETE) this.remove(0, 1);
		else if (code === VYXKey.LEFT) this.caret = Math.max(0, caret - 1);
		else if (code === VYXKey.RIGHT) this.caret = Math.min(letters.length, caret + 1);
		else if (code === VYXKey.HOME) this.caret = 0;
		else if (code === VYXKey.END) this.caret = letters.length;
		else return false;
		return true;
	}
}

export function clear(context: SKRSContext2D, width: number, height: number): void {
	context.fillStyle = look.ground;
	context.fillRect(0, 0, width, height);
}

/** An entry of a list, or a cell of a table. */
export function paintEntry(
	context: SKRSContext2D,
	text: string,
	[x, y, width, height]: Area,
	state: 'chosen' | 'pointed' | '' = '',
): void {
	// The states are also keys of the colours; the empty one is falsy and gets the plain ground.
	context.fillStyle = state ? look[state] : look.ground;
	context.fillRect(x, y, width, height);
	const colour = state === 'chosen' ? look.chosenText : look.text;
	writeText(context, text, [x + PADDING, y, width, height], colour);
}

function drawBox(
	context: SKRSContext2D,
	[x, y, width, height]: Area,
	hasFocus: boolean,
	ground = look.ground,
) {
	context.beginPath();
	context.roundRect(x + 0.5, y + 0.5, width - 1, height - 1, 4);
	context.fillStyle = ground;
	context.fill();
	context.lineWidth = 1;
	context.strokeStyle = look.border;
	context.stroke();
	if (!hasFocus) return;
	context.beginPath();
	// This ring is 2 wide around a path 1 outside, so it lies wholly outside the area and needs
	// that much room around the control.
	context.roundRect(x - 1, y - 1, width + 2, height + 2, 5);
	context.lineWidth = 2;
	context.strokeStyle = look.chosen;
	context.stroke();
	// Set back because a choice strokes its arrow afterwards without setting a colour.
	context.strokeStyle = look.border;
}

function writeText(context: SKRSContext2D, text: string, [x, y, , height]: Area, colour = look.text): void {
	context.font = fontOf(0, SIZE);
	context.fillStyle = colour;
	// The baseline that leaves as much room above the ascent as below the descent.
	context.fillText(text, x, y + (height + SIZE * (ASCENT - DESCENT)) / 2);
}

function widthOfText(text: string): number {
	return [...text].reduce((sum, letter) => sum + widthOf(letter, 0, SIZE), 0);
}

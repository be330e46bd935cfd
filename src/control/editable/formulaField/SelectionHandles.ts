/** The handles at the ends of what is selected in the formula field, by which a finger moves them. */

import { app } from '../../../core/app';
import { DomUtil } from '../../../dom/DomUtil';
import type { FormulaSelection } from '../../../protocol/dialogs/formulaField';
import { placeOf } from './characters';
import { ordered } from './selectedRuns';

/** On the page, in CSS pixels. */
interface Point {
	x: number;
	y: number;
}

/** Half a pixel inside the line, where the letter of a handle is. */
const INSIDE = 0.5;

export class SelectionHandles {
	private readonly layer: HTMLElement;
	private readonly start: HTMLElement;
	private readonly end: HTMLElement;
	private selection: FormulaSelection = { startX: 0, endX: 0, startY: 0, endY: 0 };

	constructor(
		private readonly field: HTMLElement,
		private readonly characters: HTMLElement,
		private readonly runs: HTMLElement,
		/** A handle has been let go. */
		private readonly onSelect: (selection: FormulaSelection) => void,
	) {
		this.layer = DomUtil.create('div', 'ui-custom-textarea-handle-layer', field);
		this.start = this.addHandle('start');
		this.end = this.addHandle('end');
		const follow = () => app.layoutingService.appendLayoutingTask(() => this.place(this.selection));
		runs.parentElement!.addEventListener('scroll', follow);
	}

	/** They hang below the first and the last letter that are selected. */
	place(selection: FormulaSelection): void {
		this.selection = selection;
		const selected = [...this.runs.querySelectorAll('.selection')];
		const rectangles = selected.flatMap((run) => [...run.getClientRects()]);
		this.layer.hidden = !rectangles.length;
		if (!rectangles.length) return;
		const [first, last] = [rectangles[0], rectangles.at(-1)!];
		this.hang(this.start, { x: first.left, y: first.bottom });
		this.hang(this.end, { x: last.right, y: last.bottom });
	}

	private addHandle(name: string): HTMLElement {
		return DomUtil.create('div', `ui-custom-textarea-handle ${name}`, this.layer);
	}

	private hang(handle: HTMLElement, tip: Point): void {
		const { left, top } = this.field.getBoundingClientRect();
		const show = ({ x, y }: Point) => {
			handle.style.translate = `${x - left}px ${y - top}px`;
		};
		show(tip);
		handle.onpointerdown = (press) => {
			press.preventDefault();
			handle.setPointerCapture(press.pointerId);
			const tipOf = ({ clientX, clientY }: PointerEvent) => ({
				x: tip.x + clientX - press.clientX,
				y: tip.y + clientY - press.clientY,
			});
			handle.onpointermove = (event) => show(tipOf(event));
			handle.onpointerup = (event) => this.drop(handle, tipOf(event));
			handle.onpointercancel = () => this.place(this.selection);
		};
		handle.onpointermove = handle.onpointerup = null;
	}

	/** The letter there belongs to the selection. Where there is none, the handle goes back. */
	private drop(handle: HTMLElement, { x, y }: Point): void {
		const { characters } = this;
		const hit = letterAt(characters, x + (handle === this.start ? INSIDE : -INSIDE), y - 1);
		const index = [...characters.childNodes].findIndex((character) => character.contains(hit));
		if (index < 0) {
			this.place(this.selection);
			return;
		}
		let { start, end } = ordered(this.selection);
		const placeBefore = (child: number) => {
			const [column, line] = placeOf(characters, characters, child);
			return { x: column, y: line };
		};
		if (handle === this.start) start = placeBefore(index);
		else end = placeBefore(index + 1);
		this.onSelect({ startX: start.x, startY: start.y, endX: end.x, endY: end.y });
	}
}

/** Beside a line, it is the nearest letter. */
function letterAt(characters: HTMLElement, x: number, y: number): Node | null {
	const hit = document.elementFromPoint(x, y);
	if (hit !== characters) return hit;
	if (document.caretPositionFromPoint) return document.caretPositionFromPoint(x, y)?.offsetNode ?? null;
	return document.caretRangeFromPoint(x, y)?.startContainer ?? null;
}

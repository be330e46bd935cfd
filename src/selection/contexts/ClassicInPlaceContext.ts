/*
 * Decides what is taken from an object that is open in its place and what goes on to it. A press
 * is first held against the window: outside it the object is left and the context of the selected
 * objects answers, inside it only a part of the chart is taken. Keys walk from part to part along
 * the neighbours that `keysOf` names, all through `goTo`. Moves are held back, along a part's own
 * way or within the chart's box.
 */
import type { XY } from '../../geometry/XY';
import { firstPart, firstPartHeld, isAPart, keysOf } from '../inPlace/chartParts';
import { boxOf, boxOfAll } from '../objects/boxes';
import { standingFor, theOnesThatDraw, theOnesThatHaveASay } from '../objects/nesting';
import { objectOf } from '../objects/page';
import { type ObjectPlace, placeOf } from '../objects/places';
import { outermostOf } from '../objects/pressed';
import { selection } from '../selection';
import { ClassicContext } from './ClassicContext';
import type { CommandStates } from './commandStates';

/**
 * A chart or another object is open in its place. Presses in its window are its own, and so are most keys; but the parts of
 * a chart are selected here, by its rules.
 */
export class ClassicInPlaceContext extends ClassicContext {
	constructor(
		private readonly object: number,
		protected readonly contextFor: (place: ObjectPlace) => ClassicContext,
	) {
		super();
	}

	/**
	 * The edge still counts as inside: with a window 50 wide that begins at 100, 150 is inside and
	 * 151 outside. Without a press or a window nothing is outside.
	 */
	protected pressedOutside(): boolean {
		const { pressedAt, inPlaceArea: area } = selection;
		if (!pressedAt || !area) return false;
		const [left, top, width, height] = area;
		const { x, y } = pressedAt;
		return x < left || x > left + width || y < top || y > top + height;
	}

	/** Who presses beside it works on something else from here on. */
	protected contextBeside(): ClassicContext {
		// Leaving comes first, so that the place is asked for a selection that no longer stands in
		// the open object.
		selection.leaveInPlace();
		return this.contextFor(placeOf(selection.selectedObjectIDs));
	}

	private partFor(hit: number | undefined): number | undefined {
		// Goes from the object that was hit up to the outermost one below the open object; only a
		// part of the chart counts.
		const part = hit === undefined ? undefined : outermostOf(hit, this.object);
		return part !== undefined && isAPart(part, this.object) ? part : undefined;
	}

	override press(hit: number | undefined, modifier: number): boolean {
		if (this.pressedOutside()) {
			if (hit !== undefined) return this.contextBeside().press(hit, modifier);
			// The server leaves it, and selects nothing: then it is selected itself.
			selection.pressedOutside = null;
			return false;
		}
		const part = modifier ? undefined : this.partFor(hit);
		if (part === undefined) return false;
		selection.selectObjects([part]);
		return true;
	}

	override takesHoldFor(hit: number, modifier: number): number | undefined {
		if (this.pressedOutside()) return this.contextBeside().takesHoldFor(hit, modifier);
		const part = modifier ? undefined : this.partFor(hit);
		return part !== undefined && canBeMoved([part]) ? part : undefined;
	}

	override altPress(): boolean {
		return false;
	}

	override arrowKey(towards: XY, event: KeyboardEvent): boolean {
		const { selectedObjectIDs: selected } = selection;
		// With nothing selected, or the open object itself, the arrow keys aren't taken here.
		const areParts = selected.length > 0 && !selected.includes(this.object);
		return areParts && canBeMoved(selected) && selection.moveByKey(towards, event);
	}

	/** A level up, and from the highest one out of the object, which stays selected. */
	override escape(): boolean {
		const outside = keysOf()?.outside;
		if (outside !== undefined) return this.goTo(outside);
		selection.leaveInPlace();
		selection.selectAndShow([this.object]);
		return true;
	}

	override enterKey(): boolean {
		return this.goTo(keysOf()?.inside ?? firstPartHeld());
	}

	override leaveKey(): boolean {
		return this.goTo(keysOf()?.outside);
	}

	override tabKey(forwards: boolean): boolean {
		const keys = keysOf();
		if (keys) return this.goTo(forwards ? keys.next : keys.previous);
		const first = firstPart();
		// With no keys to go by, forwards starts at the first part, and backwards at the one
		// before it.
		return this.goTo(forwards || first === undefined ? first : objectOf(first)?.chartKeys?.previous);
	}

	override toAnEnd(): boolean {
		return false;
	}

	/**
	 * False without a target, so the key goes on. A target that the page doesn't have still takes
	 * the key, but the selection stays as it was.
	 */
	private goTo(part: number | undefined): boolean {
		if (part === undefined) return false;
		if (objectOf(part)) selection.selectAndShow([part]);
		return true;
	}

	override commandStates(): CommandStates {
		return new Map();
	}

	override showsGroupBands(): boolean {
		return false;
	}

	override groupEntered(): void {}

	override enteredBy(wanted: readonly number[]): number[] {
		return [...wanted];
	}

	override whatIsLeft(selected: readonly number[]): number[] {
		return [...selected];
	}

	/** A part decides by itself. */
	override theOnesThatHaveASay(objectIds: readonly number[]): number[] {
		return objectIds.flatMap((id) => (objectOf(id)?.chartPart ? [id] : theOnesThatHaveASay([id])));
	}

	override theOnesAChangeNames(objectIds: readonly number[]): number[] {
		return objectIds.flatMap((id) => (objectOf(id)?.chartPart ? [id] : theOnesThatDraw(standingFor([id]))));
	}

	/** A segment of a pie goes out along its way; nothing leaves the chart. */
	override heldToItsWay(objectIds: readonly number[], by: XY): XY {
		const way = objectIds.length === 1 && objectOf(objectIds[0])?.chartPart?.dragAlong;
		if (!way) return this.heldInsideTheChart(objectIds, by);
		const [across, down, at] = way;
		const square = across ** 2 + down ** 2;
		// A way without length has no direction, and the division below would fail.
		if (!(square > 0)) return by;
		// The move is projected onto the way, as a share of its length; `at` is the share already
		// gone, so the part stays between 0 and 1. With a way of 300 across and 400 down, `at`
		// 0.25 and a move by 600 and 800, the share is 2, held to 0.75: it goes by 225 and 300.
		const share = Math.min(1 - at, Math.max(-at, (by.x * across + by.y * down) / square));
		return { x: across * share, y: down * share };
	}

	private heldInsideTheChart(objectIds: readonly number[], by: XY): XY {
		const chart = boxOf(this.object);
		const moved = boxOfAll(objectIds);
		// The open object itself isn't held: measured against its own box it could not move at
		// all.
		if (!chart || !moved || objectIds.includes(this.object)) return by;
		// In a chart from 0 to 1000, a part from 200 to 500 may go from -200 to 500. The zeros are
		// for a part that already sticks out: one from 800 to 1100 may go back, but isn't pushed
		// there by itself.
		const held = (move: number, start: number, end: number) =>
			Math.min(Math.max(end, 0), Math.max(Math.min(start, 0), move));
		return {
			x: held(by.x, chart.minX - moved.minX, chart.maxX - moved.maxX),
			y: held(by.y, chart.minY - moved.minY, chart.maxY - moved.maxY),
		};
	}
}

/**
 * One that can't be moved holds all of them. An empty list passes, so who asks must look for that
 * first.
 */
const canBeMoved = (objectIds: readonly number[]) => !objectIds.some((id) => objectOf(id)?.cannotBeMoved);

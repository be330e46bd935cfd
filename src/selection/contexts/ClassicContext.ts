/**
 * What presses and keys mean for the objects on a page, by the place where the selection stands. One is made for each
 * question, and keeps nothing. This is the page, a group and a table; the others answer in part as they do.
 *
 * Who answers true has taken the input; all else is the server's.
 */

import type { Point } from '../../geometry/Point';
import { Range2D } from '../../geometry/Range2D';
import { objectsOf } from '../../geometry/scenes/scenes';
import type { XY } from '../../geometry/XY';
import { VYXModifier } from '../../protocol/modifiers';
import { liesInFrame, liesInLasso } from '../marking/marked';
import { standingFor, theOnesThatDraw, theOnesThatHaveASay } from '../objects/nesting';
import {
	currentPart,
	heldBy,
	heldByThePage,
	holdsObjects,
	objectOf,
	parentOf,
	theSelectable,
} from '../objects/page';
import { outermostOf } from '../objects/pressed';
import { selection } from '../selection';
import { type CommandStates, statesOf } from './commandStates';

export const extendsTheSelection = (modifier: number) =>
	modifier === VYXModifier.SHIFT || modifier === VYXModifier.CTRL;

export class ClassicContext {
	/** On the page itself there is no group. */
	constructor(readonly groupStoodIn?: number) {}

	/** Those among which people select, from back to front. */
	objectsOfTheLevel(): readonly number[] {
		return this.groupStoodIn === undefined ? heldByThePage() : heldBy(this.groupStoodIn);
	}

	// --- Presses. `hit` is the object under the pointer, never a group.

	press(hit: number | undefined, modifier: number): boolean {
		const extending = extendsTheSelection(modifier);
		if (modifier && !extending) return false;
		const taken = hit === undefined ? undefined : outermostOf(hit, this.groupStoodIn);
		const { selectedObjectIDs: selected } = selection;
		// On a sheet, the cells answer beside the objects.
		if (taken === undefined && (!selected.length || selection.isOnASheet())) return false;
		let wanted = taken === undefined ? [] : [taken];
		if (extending) wanted = taken === undefined ? [...selected] : this.extendedBy(taken);
		if (!wanted.length && this.groupStoodIn !== undefined) wanted = [this.groupStoodIn];
		selection.selectObjects(this.enteredBy(wanted, hit === undefined ? [] : [hit]));
		return true;
	}

	/** All that is selected lies in the same group, or on the page. */
	private extendedBy(objectId: number): number[] {
		const { selectedObjectIDs: selected } = selection;
		if (selected.includes(objectId)) return selected.filter((id) => id !== objectId);
		const isSameLevel = selected.every((id) => parentOf(id) === parentOf(objectId));
		return isSameLevel ? [...selected, objectId] : [objectId];
	}

	/** Which object a drag takes along that begins on this one. */
	takesHoldFor(hit: number, _modifier: number): number | undefined {
		const [taken] = this.enteredBy([outermostOf(hit, this.groupStoodIn)], [hit]);
		return taken;
	}

	/** Into a 3D scene. Into groups the server leads, as it opens the text there. */
	doublePress(hit: number | undefined): boolean {
		if (hit === undefined || !objectOf(hit)?.transform3D) return false;
		selection.selectObjects([hit]);
		return true;
	}

	/** Goes through all that lies there, one press at a time. */
	altPress(hits: readonly number[], backwards: boolean): boolean {
		const level = new Set(this.objectsOfTheLevel());
		const taken = [...new Set(hits.map((hit) => outermostOf(hit, this.groupStoodIn)))];
		const next = nextOf(
			taken.filter((id) => level.has(id)),
			selection.selectedObjectIDs[0],
			!backwards,
		);
		if (next === undefined) return false;
		selection.selectObjects(this.enteredBy([next]));
		return true;
	}

	// --- Keys

	/** Moves what is selected; `event` has the modifiers. */
	arrowKey(towards: XY, event: KeyboardEvent): boolean {
		return selection.moveByKey(towards, event);
	}

	escape(): boolean {
		return this.leaveKey();
	}

	/** Into the selected group or scene, to the one that lies furthest back. */
	enterKey(): boolean {
		const [group, ...others] = selection.selectedObjectIDs;
		const data = currentPart();
		if (group === undefined || others.length || !data) return false;
		const [first] = holdsObjects(group) ? heldBy(group) : objectsOf(data, group);
		return first !== undefined && this.selectOnly(first);
	}

	leaveKey(): boolean {
		return this.groupStoodIn !== undefined && this.selectOnly(this.groupStoodIn);
	}

	tabKey(forwards: boolean): boolean {
		const next = nextOf(this.objectsOfTheLevel(), selection.selectedObjectIDs[0], forwards);
		return next !== undefined && this.selectOnly(next, !forwards);
	}

	toAnEnd(first: boolean): boolean {
		const end = this.objectsOfTheLevel().at(first ? 0 : -1);
		return end !== undefined && this.selectOnly(end, !first);
	}

	/** Each key as it goes down and comes up, also while something is dragged. */
	keyEvent(event: KeyboardEvent, _modifier: number): boolean {
		if (!['Shift', 'Control', 'Alt'].includes(event.key)) return false;
		const section = selection.selectionSection ?? selection.handlesSection;
		return section?.keysChanged(event) ?? false;
	}

	/** Brings it into sight, too: nobody has pressed there. */
	selectOnly(objectId: number, backwards = false): boolean {
		const entered = this.enteredBy([objectId]);
		// Who comes from behind is at the end of a diagram.
		const last = backwards && entered[0] !== objectId ? theOnesThatDraw([objectId]).at(-1) : undefined;
		selection.selectAndShow(last === undefined ? entered : [last]);
		return true;
	}

	// --- Commands

	commandStates(): CommandStates {
		return statesOf(this.objectsTheCommandsGoTo());
	}

	objectsTheCommandsGoTo(): readonly number[] {
		return selection.selectedObjectIDs;
	}

	ungroup(): boolean {
		return false;
	}

	/** The server was asked to enter the selected group. */
	groupEntered(): void {
		this.enterKey();
	}

	// --- Changes of the selected objects

	showsGroupBands(): boolean {
		return true;
	}

	/** Whose permissions count when these are moved or changed. */
	theOnesThatHaveASay(objectIds: readonly number[]): number[] {
		return theOnesThatHaveASay(objectIds);
	}

	/** How far they may go of a move, in twips. */
	heldToItsWay(_objectIds: readonly number[], by: XY): XY {
		return by;
	}

	/** Which objects the message about a change names. */
	theOnesAChangeNames(objectIds: readonly number[]): number[] {
		return theOnesThatDraw(standingFor(objectIds));
	}

	// --- What is selected in the end

	/** Nothing where nobody draws a frame. */
	frameSelects({ x, y, width, height }: SelectingFrame, extending: boolean): number[] | undefined {
		const frame = new Range2D(x, y, x + width, y + height);
		return this.marked((id) => liesInFrame(id, frame), extending);
	}

	/** Asked without places to learn whether a lasso may begin. */
	lassoSelects(lasso: readonly Point[] | undefined, extending: boolean): number[] | undefined {
		return this.marked((id) => lasso !== undefined && liesInLasso(id, lasso), extending);
	}

	private marked(isHeld: (objectId: number) => boolean, extending: boolean): number[] | undefined {
		// Presses there are the open object's own.
		if (selection.inPlaceObject !== undefined) return undefined;
		const level = theSelectable(this.objectsOfTheLevel());
		const held = level.filter(isHeld);
		if (!extending) return this.enteredBy(held);
		const before = standingFor(selection.selectedObjectIDs).filter((id) => level.includes(id));
		const kept = before.filter((id) => !held.includes(id));
		return this.enteredBy([...kept, ...held.filter((id) => !before.includes(id))]);
	}

	/** A diagram is never selected by itself: its first object, which spans it, stands for it. */
	enteredBy(wanted: readonly number[], _hits: readonly number[] = []): number[] {
		const [only, ...others] = wanted;
		const isDiagram = !others.length && only !== undefined && objectOf(only)?.isDiagram;
		const [first = only] = isDiagram ? theOnesThatDraw([only]) : [];
		return isDiagram ? [first] : [...wanted];
	}

	/** What to select after some of the selected objects were deleted; `groupsAbove` held them. */
	whatIsLeft(selected: readonly number[], groupsAbove: readonly number[]): number[] {
		const held = selected.filter((id) => objectOf(id));
		if (held.length) return held;
		const group = groupsAbove.find((id) => objectOf(id));
		return group === undefined ? [] : [group];
	}
}

/** In twips. */
export interface SelectingFrame {
	x: number;
	y: number;
	width: number;
	height: number;
}

/** Round and round; from outside, the way begins at the first or the last. */
export function nextOf(
	ids: readonly number[],
	from: number | undefined,
	forwards: boolean,
): number | undefined {
	const at = from === undefined ? -1 : ids.indexOf(from);
	if (at < 0) return ids.at(forwards ? 0 : -1);
	return ids.at((at + (forwards ? 1 : -1)) % ids.length);
}

/*
 * Puts one round handle in the middle of the box around the selected objects and turns them in
 * space by dragging or by key. Both ways take their two axes from the pair in use, which the
 * module keeps. A drag is handed to TurningInSpaceInteraction, while a key has the turned state
 * worked out at once and passes it to changeInSpace. Taking the turns away goes by changeInSpace
 * too, through a function that works without the handle.
 */
import { app } from '../../../core/app';
import { type InScene, turnedInSpace, uprightInSpace } from '../../../geometry/handles/spaces';
import type { PathPolygon } from '../../../geometry/paths/PathGeometry';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { XY } from '../../../geometry/XY';
import { type AxisPair, TurningInSpaceInteraction } from '../../drags/inSpace';
import type { SelectionInteraction } from '../../drags/SelectionInteraction';
import { isZero, KEY_TURN, turnSnap } from '../../keys/EditSteps';
import { boxOfAll } from '../../objects/boxes';
import { currentPart } from '../../objects/page';
import { changeInSpace, changesInSpace, linesWhileAnswered } from '../../objects/spaceChanges';
import { HandleGroup } from '../HandleGroup';
import { HandleLook } from '../HandleLook';
import { canBeMoved } from '../permissions';
import type { SelectionHandle } from '../SelectionHandle';

const TURN = 'turn3d';

/** Enter and Space go on to the next one, for all turns from then on. */
const pairs: readonly AxisPair[] = [
	['y', 'x'],
	['z', 'x'],
	['y', 'z'],
];
/**
 * An index into `pairs`. The module holds it and not the group, so another group of this class
 * goes on with the same axes.
 */
let pairInUse = 0;

/** In the middle of a 3D scene, or of what is selected in one. It turns that in space. */
export class Turn3DHandle extends HandleGroup {
	override readonly name = TURN;

	override isShown(): boolean {
		return !this.selection.showsPoints();
	}

	override handles(): SelectionHandle[] {
		// Permission to move counts for turning in space as well. Without it, or without a box,
		// `box` is falsy and there is no handle.
		const isOffered = canBeMoved(this.objectIds) && changesInSpace(this.objectIds);
		const box = isOffered && boxOfAll(this.objectIds);
		if (!box) return [];
		return [{ name: TURN, kind: TURN, point: new SimplePoint(box.centerX, box.centerY), cursor: 'pointer' }];
	}

	/** A globe. The axes are named where they aren't the usual ones. */
	override shape(context: CanvasRenderingContext2D, _handle: SelectionHandle, grown: number): string {
		const radius = HandleLook.widthOf('turning3D') / 2 + grown;
		// Index 0 is the usual pair and draws no letters; index 1 writes "ZX".
		if (pairInUse) nameTheAxes(context, pairs[pairInUse].join('').toUpperCase(), radius);
		for (const [across, down] of [
			[radius, radius],
			[radius * 0.4, radius],
			[radius, radius * 0.4],
		]) {
			// Each ellipse begins at its own rightmost point. Without this move, a line would join
			// it to the end of the one before.
			context.moveTo(across, 0);
			context.ellipse(0, 0, across, down, 0, 0, 2 * Math.PI);
		}
		return HandleLook.colorOf('turning3D');
	}

	override reachOf(): number {
		return HandleLook.widthOf('turning3D') / 2 + app.dpiScale;
	}

	override interactionFor(_handle: SelectionHandle, at: XY): SelectionInteraction | undefined {
		return TurningInSpaceInteraction.begin(this.objectIds, at, pairs[pairInUse]);
	}

	override outline(): readonly PathPolygon[] | undefined {
		return linesWhileAnswered();
	}

	override moveByKey(_handle: SelectionHandle, towards: XY, event: KeyboardEvent): undefined {
		const page = currentPart();
		const objects = changesInSpace(this.objectIds);
		const step = turnSnap(event) ?? KEY_TURN;
		const [across, down] = pairs[pairInUse];
		// One axis for each press: sideways turns about the first of the pair, else the second.
		// With the pair z and x, a step to the left gives z and minus one step.
		const turn = towards.x ? ([across, towards.x * step] as const) : ([down, towards.y * step] as const);
		const turned = page && objects && turnedInSpace(page, objects, [turn]);
		if (turned) changeInSpace(objects, turned);
	}

	/** 0 takes the turns away. */
	override pressByKey(_handle: SelectionHandle, event: KeyboardEvent): boolean {
		if (event.key === 'Enter' || event.key === ' ') {
			pairInUse = (pairInUse + 1) % pairs.length;
			this.selection.redraw();
			return true;
		}
		// The key counts as used even where there were no turns to take away.
		if (!isZero(event)) return false;
		setUprightInSpace(changesInSpace(this.objectIds));
		return true;
	}
}

/** Takes their turns away. False where they have none. */
export function setUprightInSpace(objects: InScene | undefined): boolean {
	const page = currentPart();
	const upright = page && objects && uprightInSpace(page, objects);
	if (upright) changeInSpace(objects, upright);
	return upright !== undefined;
}

/**
 * The white outline goes first, or it would cover the letters. Saving and restoring keeps the
 * font, dashes and colours from whatever is drawn next.
 */
function nameTheAxes(context: CanvasRenderingContext2D, letters: string, at: number): void {
	context.save();
	context.font = `${Math.round(10 * app.dpiScale)}px sans-serif`;
	context.textBaseline = 'top';
	context.setLineDash([]);
	context.lineWidth = 3 * app.dpiScale;
	context.strokeStyle = '#ffffff';
	context.strokeText(letters, at, at);
	context.fillStyle = HandleLook.outlineColour;
	context.fillText(letters, at, at);
	context.restore();
}

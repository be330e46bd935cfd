import { app } from '../../core/app';
import type { Matrix2D } from '../../geometry/Matrix2D';
import type { MeasurementValues } from '../../geometry/measurements/layout';
import { SimplePoint } from '../../geometry/SimplePoint';
import type { XY } from '../../geometry/XY';
import { transformObjects } from '../drags/moving';
import type { SelectionInteraction } from '../drags/SelectionInteraction';
import { ShearingInteraction, slantedAbout, TurningInteraction, turnedAbout } from '../drags/turning';
import { isZero, KEY_TURN, nextStep, turnSnap } from '../keys/EditSteps';
import { objectOf } from '../objects/page';
import { framingMapping, framingOf, middleOf, turnedFrame } from './framing';
import { HandleGroup } from './HandleGroup';
import { HandleLook } from './HandleLook';
import { canBeSheared, canBeTurned, hasHandlesOfItsOwnOnly } from './permissions';
import type { SelectionHandle } from './SelectionHandle';

export type TurningMode = 'turn' | 'shear';

/** CSS pixels from the selection. */
const DISTANCE = 30;
/** Clear of the text on the line. */
const DISTANCE_OF_A_MEASUREMENT = 45;
/** Widths of a handle between the two modes. */
const BESIDE = 2.25;

export const TURNING = 'turning';
export const OTHER_MODE = 'other mode';

/**
 * Stands out from the selection, and turns it. With the mouse on it a second one shows beside it, which slants instead; a
 * press on that makes the two change their places.
 */
export class TurningHandle extends HandleGroup {
	override readonly name = 'turning';

	override isShown(): boolean {
		return !this.selection.showsPoints();
	}

	override handles(): SelectionHandle[] {
		const [only, ...others] = this.objectIds;
		const object = others.length ? undefined : objectOf(only);
		const square = hasHandlesOfItsOwnOnly(object) && framingMapping(this.objectIds);
		if (!square) return this.place(framingOf(this.objectIds)) ?? [];
		if (object?.measurement) return this.beyondTheLine(object.measurement, square);
		const [start, end] = [square.apply(0, 0), square.apply(1, 1)];
		return this.standingOut(start, end);
	}

	/** Places the handle at a right angle to the upper side, however the others lean. */
	override place(shown: readonly SelectionHandle[]): SelectionHandle[] | undefined {
		const at = (kind: string) => shown.find((handle) => handle.kind === kind)?.point;
		const [left, right, middle] = [at('1'), at('3'), middleOf(shown)];
		const ends = [at('4'), at('5')].includes(undefined) ? [at('2'), at('7')] : [at('4'), at('5')];
		if (!left || !right) return ends[0] && ends[1] ? this.standingOut(ends[0], ends[1]) : undefined;
		const top = { x: (left.x + right.x) / 2, y: (left.y + right.y) / 2 };
		let turnedBy = Math.atan2(right.y - left.y, right.x - left.x);
		const isInside = Math.sin(turnedBy) * (top.x - middle!.x) - Math.cos(turnedBy) * (top.y - middle!.y) < 0;
		if (isInside) turnedBy += Math.PI;
		return this.handlesAt(top, turnedBy);
	}

	/** On the side of a dimension line that faces away from what it measures. */
	private beyondTheLine({ below, lineDistance = 0 }: MeasurementValues, square: Matrix2D): SelectionHandle[] {
		const side = below ? 1 : -1;
		const middle = square.apply(0.5, side * lineDistance);
		const out = square.apply(0.5, side * (lineDistance + 1));
		return this.handlesAt(middle, Math.atan2(out.x - middle.x, middle.y - out.y), DISTANCE_OF_A_MEASUREMENT);
	}

	/** Of a line: beside its middle. */
	private standingOut(start: XY, end: XY): SelectionHandle[] {
		const middle = { x: (start.x + end.x) / 2, y: (start.y + end.y) / 2 };
		const isPoint = start.x === end.x && start.y === end.y;
		return isPoint ? [] : this.handlesAt(middle, Math.atan2(end.y - start.y, end.x - start.x));
	}

	private handlesAt({ x, y }: XY, turnedBy: number, distance = DISTANCE): SelectionHandle[] {
		if (!canBeTurned(this.objectIds)) return [];
		const pixel = app.dpiScale * app.pixelsToTwips;
		const point = new SimplePoint(
			x + Math.sin(turnedBy) * distance * pixel,
			y - Math.cos(turnedBy) * distance * pixel,
		);
		const turning = { name: TURNING, kind: TURNING, point, turnedBy, cursor: 'grab' };
		if (!this.selection.showsTheOtherMode() || !canBeSheared(this.objectIds)) return [turning];
		const side = this.selection.turningMode === 'shear' ? -1 : 1;
		const beside = side * BESIDE * HandleLook.widthOf('framing') * app.pixelsToTwips;
		const place = new SimplePoint(
			point.x + Math.cos(turnedBy) * beside,
			point.y + Math.sin(turnedBy) * beside,
		);
		const otherMode = { name: OTHER_MODE, kind: OTHER_MODE, point: place, turnedBy, isForPointer: true };
		return [turning, otherMode];
	}

	override shape(
		context: CanvasRenderingContext2D,
		{ kind, turnedBy }: SelectionHandle,
		grown: number,
	): string {
		const isShearing = (this.selection.turningMode === 'shear') === (kind === TURNING);
		return isShearing
			? HandleLook.layShearing(context, grown, turnedBy)
			: HandleLook.lay(context, 'turning', grown);
	}

	/** About which it turns. */
	private middle(): XY | undefined {
		return middleOf(framingOf(this.objectIds)) ?? framingMapping(this.objectIds)?.apply(0.5, 0.5);
	}

	override interactionFor({ turnedBy = 0 }: SelectionHandle, at: XY): SelectionInteraction | undefined {
		const middle = this.middle();
		if (!middle) return undefined;
		const middleNow = () => this.middle() ?? middle;
		return this.selection.turningMode === 'shear'
			? new ShearingInteraction(this.objectIds, middleNow, at, turnedBy)
			: new TurningInteraction(this.objectIds, middleNow, at);
	}

	override letGoWhereItWasPressed({ kind }: SelectionHandle): void {
		if (kind === OTHER_MODE) this.selection.switchTheTurningMode();
	}

	/** Left and up go against the clock. The selection comes to stand at whole steps. */
	override moveByKey(handle: SelectionHandle, { x, y }: XY, event: KeyboardEvent): undefined {
		const way = x < 0 || y < 0 ? -1 : 1;
		const step = turnSnap(event) ?? KEY_TURN;
		this.bring(handle, this.selection.turningMode, (standing) => nextStep(standing, step, way));
	}

	/** 0 takes the turn away, or the slant; Enter and Space go on to the other mode. */
	override pressByKey(handle: SelectionHandle, event: KeyboardEvent): boolean {
		const { key } = event;
		if (key === 'Enter' || key === ' ') {
			this.selection.switchTheTurningMode();
			return true;
		}
		if (!isZero(event)) return false;
		this.backToNought(handle, this.selection.turningMode);
		return true;
	}

	/** False where there is nothing to take away. */
	backToNought(handle: SelectionHandle, mode: TurningMode): boolean {
		return this.bring(handle, mode, () => 0);
	}

	/** Gives the selection another angle, in degrees with the clock. */
	private bring(handle: SelectionHandle, mode: TurningMode, to: (standing: number) => number): boolean {
		const frame = this.standingFrame();
		if (!frame) return false;
		const middle = frame.apply(0.5, 0.5);
		const turnedBy = this.angleOf(frame, handle);
		const standing = mode === 'shear' ? slantOf(frame) : (turnedBy * 180) / Math.PI;
		const next = to(standing);
		if (Math.abs(next - standing) < 0.01) return false;
		const change =
			mode === 'shear'
				? slantedAbout(middle, turnedBy, slantBetween(standing, next))
				: turnedAbout(middle, next - standing);
		transformObjects(this.objectIds, change);
		return true;
	}

	/** The frame of several is upright after each change, and doesn't tell how they stand. */
	private standingFrame(): Matrix2D | undefined {
		const areSeveral = this.objectIds.length > 1;
		return (areSeveral ? turnedFrame(this.objectIds) : undefined) ?? framingMapping(this.objectIds);
	}

	/** Handles stand on whole twips, and say less than the upper side does; a line has none. */
	private angleOf({ a, b }: Matrix2D, { turnedBy = 0 }: SelectionHandle): number {
		const upper = Math.atan2(b, a);
		if (this.objectIds.length > 1) return upper;
		return Math.abs(Math.sin((upper - turnedBy) / 2)) < 0.002 ? upper : turnedBy;
	}
}

/** How far the sides lean. */
function slantOf({ a, b, c, d }: Matrix2D): number {
	return (Math.atan(-(a * c + b * d) / (a * d - b * c || 1)) * 180) / Math.PI;
}

/** One slant behind another adds its way across, and not its angle. */
function slantBetween(from: number, to: number): number {
	const across = (degrees: number) => Math.tan((degrees * Math.PI) / 180);
	return (Math.atan(across(to) - across(from)) * 180) / Math.PI;
}

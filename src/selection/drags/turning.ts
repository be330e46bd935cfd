/** Turns and slants what is selected about its middle. Angles are degrees, with the clock. */

import { Matrix2D } from '../../geometry/Matrix2D';
import type { XY } from '../../geometry/XY';
import { turnSnap } from '../keys/EditSteps';
import { transformObjects } from './moving';
import type { Held, SelectionInteraction } from './SelectionInteraction';

const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** What both drags have in common: one angle, about a middle, counted from the place that was pressed. */
abstract class AngleInteraction implements SelectionInteraction {
	private angle = 0;
	/** At the press: angles count from there. */
	protected readonly middle: XY;

	/** Others may move the objects meanwhile, and their middle with them. */
	constructor(
		private readonly objectIds: readonly number[],
		protected readonly middleNow: () => XY,
		protected readonly at: XY,
	) {
		this.middle = middleNow();
	}

	protected abstract angleTo(to: XY): number;
	protected abstract changeBy(angle: number): Matrix2D;

	move(to: XY, held: Held): void {
		const angle = this.angleTo(to);
		const step = turnSnap(held);
		this.angle = step ? Math.round(angle / step) * step : angle;
	}

	transformation(): Matrix2D | undefined {
		return this.angle ? this.changeBy(this.angle) : undefined;
	}

	finish(to: XY, held: Held): void {
		this.move(to, held);
		const change = this.transformation();
		if (change) transformObjects(this.objectIds, change);
	}
}

export class TurningInteraction extends AngleInteraction {
	protected override angleTo(to: XY): number {
		const angleOf = ({ x, y }: XY) => Math.atan2(y - this.middle.y, x - this.middle.x);
		return ((angleOf(to) - angleOf(this.at)) * 180) / Math.PI;
	}

	protected override changeBy(angle: number): Matrix2D {
		return turnedAbout(this.middleNow(), angle);
	}
}

/** The upper side keeps its direction and its length; the sides beside it lean. */
export class ShearingInteraction extends AngleInteraction {
	/** `turnedBy` is the upper side's direction, in radians. */
	constructor(
		objectIds: readonly number[],
		middleNow: () => XY,
		at: XY,
		private readonly turnedBy: number,
	) {
		super(objectIds, middleNow, at);
	}

	protected override angleTo(to: XY): number {
		const [along, up] = [Math.cos(this.turnedBy), Math.sin(this.turnedBy)];
		const way = (to.x - this.at.x) * along + (to.y - this.at.y) * up;
		const height = Math.abs((this.at.y - this.middle.y) * along - (this.at.x - this.middle.x) * up);
		return (Math.atan2(way, height || 1) * 180) / Math.PI;
	}

	protected override changeBy(angle: number): Matrix2D {
		return slantedAbout(this.middleNow(), this.turnedBy, angle);
	}
}

export function turnedAbout({ x, y }: XY, degrees: number): Matrix2D {
	return Matrix2D.IDENTITY.rotateAround(x, y, radians(degrees));
}

/** What lies above the middle goes along `turnedBy`, and what lies below it back. */
export function slantedAbout({ x, y }: XY, turnedBy: number, degrees: number): Matrix2D {
	// Just before it would be flat.
	const slant = Math.tan(radians(Math.max(-85, Math.min(85, degrees))));
	return Matrix2D.IDENTITY.rotateAround(x, y, -turnedBy)
		.translate(-x, -y)
		.then(new Matrix2D(1, 0, -slant, 1, 0, 0))
		.translate(x, y)
		.rotateAround(x, y, turnedBy);
}

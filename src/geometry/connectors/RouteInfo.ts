/** The lines of a run that the user can move, and how far they were moved. Each run that is tried has its own. */

import type { XY } from '../XY';

/** A point that the run passes through, smoothly or not, or a control point of a curve. */
export interface TrackPoint {
	x: number;
	y: number;
	flag: 'normal' | 'control' | 'symmetric';
}

/** Counted from the start of the run, and from its end. */
export const LineCode = { Obj1Line2: 0, Obj1Line3: 1, Obj2Line2: 2, Obj2Line3: 3, MiddleLine: 4 } as const;
export type LineCode = (typeof LineCode)[keyof typeof LineCode];

const offsetOf = ['obj1Line2', 'obj1Line3', 'obj2Line2', 'obj2Line3', 'middleLine'] as const;

/** Angles are in hundredths of a degree: 0 leaves to the right, 9000 upwards. */
export const leavesAcross = (angle: number) => angle === 0 || angle === 18000;

export class RouteInfo {
	/** The ways out of the start and of the end. */
	angle1 = 0;
	angle2 = 0;
	/** How many lines belong to each object. */
	obj1Lines = 1;
	obj2Lines = 1;
	/** The number of the line between those; there may be none. */
	middleLineAt?: number;
	obj1Line2: XY = { x: 0, y: 0 };
	obj1Line3: XY = { x: 0, y: 0 };
	obj2Line2: XY = { x: 0, y: 0 };
	obj2Line3: XY = { x: 0, y: 0 };
	middleLine: XY = { x: 0, y: 0 };
	curveFollowsOOXML = false;

	clone(): RouteInfo {
		// Offsets are replaced and never changed.
		return Object.assign(new RouteInfo(), this);
	}

	/** Line k runs from point k to the next one. Below 0 there is no such line. */
	polygonIndex(code: LineCode, { length }: ArrayLike<unknown>): number {
		return [1, 2, length - 3, length - 4, this.middleLineAt ?? -1][code];
	}

	/** Whether it runs across, and so moves up and down. The lines turn at every point, also where they have no length. */
	isHorizontalLine(code: LineCode, points: ArrayLike<unknown>): boolean {
		if (code === LineCode.Obj2Line2) return !leavesAcross(this.angle2);
		if (code === LineCode.Obj2Line3) return leavesAcross(this.angle2);
		return leavesAcross(this.angle1) === (this.polygonIndex(code, points) % 2 === 0);
	}

	offset(code: LineCode): XY {
		return this[offsetOf[code]];
	}

	setLineOffset(code: LineCode, points: ArrayLike<unknown>, value: number): void {
		const axis = this.isHorizontalLine(code, points) ? 'y' : 'x';
		this[offsetOf[code]] = { ...this.offset(code), [axis]: value };
	}
}

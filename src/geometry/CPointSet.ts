/**
 * The points of an overlay path: one ring, or a list of further sets, whose rings are disjoint shapes of the
 * same path.
 */

import type { Bounds } from './Bounds';
import type { Point } from './Point';

export class CPointSet {
	private _points?: Point[];
	private _sets?: CPointSet[];

	static fromPointArray(points: Point[]): CPointSet {
		const set = new CPointSet();
		set._points = points;
		return set;
	}

	static fromSetArray(sets: CPointSet[]): CPointSet {
		const set = new CPointSet();
		set._sets = sets;
		return set;
	}

	/** The four corners, clockwise from the top left. */
	static fromBounds(bounds: Bounds): CPointSet {
		return CPointSet.fromPointArray([
			bounds.getTopLeft(),
			bounds.getTopRight(),
			bounds.getBottomRight(),
			bounds.getBottomLeft(),
		]);
	}

	/** Whether it is one ring. */
	isFlat(): boolean {
		return this._points !== undefined;
	}

	/** No list of sets counts as empty. */
	empty(): boolean {
		return !this._sets && !this._points?.length;
	}

	getPointArray(): Point[] | undefined {
		return this._points;
	}
	setPointArray(points: Point[]): void {
		this._points = points;
		this._sets = undefined;
	}

	getSetArray(): CPointSet[] | undefined {
		return this._sets;
	}
	setSetArray(sets: CPointSet[]): void {
		this._sets = sets;
		this._points = undefined;
	}

	clone(): CPointSet {
		const copy = new CPointSet();
		copy._points = this._points?.map((point) => point.clone());
		copy._sets = this._sets?.map((set) => set.clone());
		return copy;
	}
}

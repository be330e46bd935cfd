/**
 * What people do with the selected objects where the server draws the page. Each drag shows what it leads to at once, and tells
 * the server at its end. Lengths are twips as the tiles show them.
 */

import { app } from '../../core/app';
import { scaledByHandle } from '../../geometry/handles/scaling';
import { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';
import type { XY } from '../../geometry/XY';
import { heldInSight } from '../drags/moving';
import type { Held, SelectionInteraction } from '../drags/SelectionInteraction';
import { type Lines, SelectionSnap } from '../drags/SelectionSnap';
import { LEAST_SIDE } from '../drags/scaling';
import { TurningInteraction } from '../drags/turning';
import { placeOfKind } from '../handles/framing';
import { selection } from '../selection';
import { sendAngle, sendHandle, sendInPlaceArea, sendTransformCommand } from './commands';
import { type HandleInfo, type HandleRecord, type HandleSet, upOf } from './handleSet';
import type { ShapeDragPreview } from './ShapeDragPreview';

export interface EngineDrag extends SelectionInteraction {
	/** The one object that it changes; without it, all that are selected. */
	readonly objectNumber?: number;
	/** Where the handle is that was taken hold of, when no other one moves. */
	handleAt?(): XY;
}

/** The mouse carries all that is selected. */
export class MoveDrag implements EngineDrag {
	readonly snap = new SelectionSnap([]);
	private by: XY = { x: 0, y: 0 };

	/** `at` is the place that was pressed. */
	constructor(
		private readonly frame: Range2D,
		private readonly at: XY,
	) {}

	move(to: XY, held: Held): void {
		const [x, y] = [to.x - this.at.x, to.y - this.at.y];
		const further = this.snap.look(movedBy(this.frame, { x, y }), held);
		this.by = heldInTheDocument(this.frame, { x: Math.round(x + further.x), y: Math.round(y + further.y) });
	}

	/** Nothing while they are where they were. */
	transformation(): Matrix2D | undefined {
		const { x, y } = this.by;
		return x || y ? new Matrix2D(1, 0, 0, 1, x, y) : undefined;
	}

	finish(to: XY, held: Held): void {
		this.move(to, held);
		if (this.transformation()) sendTransformCommand(movedBy(this.frame, this.by));
	}
}

/** Shows where the server carries the selection, and tells it nothing. */
export class FollowedDrag implements EngineDrag {
	private to: XY;

	constructor(private readonly at: XY) {
		this.to = at;
	}

	move(to: XY): void {
		this.to = to;
	}

	transformation(): Matrix2D {
		return Matrix2D.IDENTITY.translate(this.to.x - this.at.x, this.to.y - this.at.y);
	}

	finish(): void {}
}

const movedBy = ({ minX, minY, maxX, maxY }: Range2D, { x, y }: XY) =>
	new Range2D(minX + x, minY + y, maxX + x, maxY + y);

function heldInTheDocument(frame: Range2D, by: XY): XY {
	const layer = app.map._docLayer;
	// There is nothing left of the first column, nor above the first row.
	if (layer.isTavlo()) return { x: Math.max(by.x, -frame.minX), y: Math.max(by.y, -frame.minY) };
	if (layer.isPennar()) return by;
	const { x: width, y: height } = app.activeDocument.fileSize;
	return heldInSight(frame, by, width, height);
}

/** The facing corner stays: the server has no other way to keep the ratio by a handle in the middle of a side. */
const cornerForRatio = new Map([
	['2', '3'],
	['4', '6'],
	['5', '8'],
	['7', '8'],
]);

/** One of the eight handles sizes its object. */
export class ScaleDrag implements EngineDrag {
	readonly objectNumber: number;
	readonly snap = new SelectionSnap([]);
	private readonly square: Matrix2D;
	private readonly reported = selection.rectangle;
	private change?: Matrix2D;
	/** By which handle the server gets to the same. */
	private committed: HandleInfo;

	constructor(
		private readonly handle: HandleInfo,
		private readonly set: HandleSet,
		/** Of several objects the server shows what becomes of them. */
		private readonly preview: ShapeDragPreview | undefined,
	) {
		this.objectNumber = handle.objectNumber ?? 0;
		this.square = set.squares[this.objectNumber];
		this.committed = handle;
	}

	move(to: XY, held: Held): void {
		const place = placeOfKind(this.handle.kind)!;
		this.snap.forget();
		const further = held.shiftKey ? { x: 0, y: 0 } : this.linedUp(place, to, held);
		const end = { x: to.x + further.x, y: to.y + further.y };
		this.committed = this.handle;
		this.change = scaledByHandle(this.square, place, end, { keepsRatio: held.shiftKey, least: LEAST_SIDE });
		const corner = held.shiftKey ? cornerForRatio.get(this.handle.kind) : undefined;
		if (corner && this.change) this.keepTheRatioBy(corner);
		this.preview?.requestShapeDragPreview(this.committed, this.landingPlace());
	}

	private keepTheRatioBy(kind: string): void {
		const place = placeOfKind(kind)!;
		const facing = this.square.apply(1 - place.x, 1 - place.y);
		const stays = this.change!.apply(facing.x, facing.y);
		this.change = this.change!.translate(facing.x - stays.x, facing.y - stays.y);
		this.committed =
			this.set.handles.find(({ info }) => info.kind === kind && info.objectNumber === this.objectNumber)
				?.info ?? this.handle;
	}

	/** Only upright sides can lie on a line with others. */
	private linedUp(place: XY, to: XY, held: Held): XY {
		const { b, c } = this.square;
		if (b || c) return { x: 0, y: 0 };
		const isMoved = (at: number): Lines => [at !== 0.5, false, false];
		return this.snap.look(new Range2D(to.x, to.y, to.x, to.y), held, isMoved(place.x), isMoved(place.y));
	}

	private landingPlace(): XY {
		const { x, y } = placeOfKind(this.committed.kind)!;
		const from = this.square.apply(x, y);
		return this.change?.apply(from.x, from.y) ?? from;
	}

	transformation(): Matrix2D | undefined {
		return this.change;
	}

	finish(to: XY, held: Held): void {
		this.move(to, held);
		if (!this.change) return;
		if (selection.inPlaceActive)
			sendInPlaceArea(new Range2D(0, 0, 1, 1).transform(this.square.then(this.change)));
		else sendHandle(this.committed, this.placeNow());
	}

	/** A picture in a text goes down while others write above it, and is to get the size that was drawn all the same. */
	private placeNow(): XY {
		const { x, y } = this.landingPlace();
		const [before, now] = [this.reported, selection.rectangle];
		if (this.preview || !before || !now) return { x, y };
		return { x: x + now.x1 - before.x1, y: y + now.y1 - before.y1 };
	}
}

/** Turns an object about its middle. */
export class RotateDrag implements EngineDrag {
	readonly objectNumber: number;
	private readonly turning: TurningInteraction;
	private readonly square: Matrix2D;

	constructor(
		private readonly handle: HandleRecord,
		{ squares }: HandleSet,
		private readonly preview: ShapeDragPreview | undefined,
	) {
		this.objectNumber = handle.info.objectNumber ?? 0;
		this.square = squares[this.objectNumber];
		this.turning = new TurningInteraction([], () => this.square.apply(0.5, 0.5), handle.point);
	}

	move(to: XY, held: Held): void {
		this.turning.move(to, held);
		this.preview?.requestShapeDragPreview(this.handle.info, this.landingPlace());
	}

	transformation(): Matrix2D | undefined {
		return this.turning.transformation();
	}

	private landingPlace(): XY {
		const { x, y } = this.handle.point;
		return this.transformation()?.apply(x, y) ?? { x, y };
	}

	finish(to: XY, held: Held): void {
		this.move(to, held);
		const change = this.transformation();
		if (!change) return;
		const { info } = this.handle;
		if (info.id === undefined)
			sendAngle(wrapped(standing(this.square) - seenWay() * hundredths(change.rotation())));
		else sendHandle(info, this.landingPlace());
	}
}

// Angles that the server knows are in hundredths of a degree, against the clock.
const hundredths = (radians: number) => Math.round((radians * 18000) / Math.PI);
/** Sheets that run from right to left are turned over as they are drawn. */
const seenWay = () => (app.map._docLayer.isTavloRTL() ? -1 : 1);
const wrapped = (angle: number) => ((angle % 36000) + 36000) % 36000;

/** As reported: the corners are rounded. Of a group the server may tell the angle of something in it. */
function standing(square: Matrix2D): number {
	const { x, y } = upOf(square);
	const seen = hundredths(Math.atan2(-x * seenWay(), -y));
	const reported = selection.selectionAngle;
	return wrapped(reported - seen + 100) <= 200 ? reported : seen;
}

/** Bends an object by a handle whose meaning only the server knows. */
export class HandleDrag implements EngineDrag {
	private at: XY;

	constructor(
		private readonly handle: HandleRecord,
		private readonly preview: ShapeDragPreview,
	) {
		this.at = handle.point;
	}

	move(to: XY): void {
		this.at = to;
		this.preview.requestShapeDragPreview(this.handle.info, to);
	}

	/** The objects themselves stay as they are. */
	transformation(): undefined {}

	handleAt(): XY {
		return this.at;
	}

	finish(to: XY): void {
		this.at = to;
		sendHandle(this.handle.info, to);
	}
}

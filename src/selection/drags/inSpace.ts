/**
 * Moves, sizes and turns what lies in a 3D scene. Thin lines show what will be, and the scene itself, half seen through,
 * where it is drawn here.
 */

import { drawTurnedScene } from '../../app/vector/scenes/loading';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import {
	type Axis,
	type InScene,
	movedInSpace,
	scaledInSpace,
	turnedInSpace,
} from '../../geometry/handles/spaces';
import type { PathPolygon } from '../../geometry/paths/PathGeometry';
import type { Range2D } from '../../geometry/Range2D';
import type { Turned } from '../../geometry/scenes/scenes';
import type { XY } from '../../geometry/XY';
import type { SelectionHandle } from '../handles/SelectionHandle';
import { turnSnap } from '../keys/EditSteps';
import { boxOfAll } from '../objects/boxes';
import { currentPart } from '../objects/page';
import { changeInSpace, changesInSpace, linesAfter, movesInSpace } from '../objects/spaceChanges';
import type { Held, SelectionInteraction } from './SelectionInteraction';
import { LEAST_SIDE } from './scaling';

abstract class SpaceInteraction implements SelectionInteraction {
	/** Where the drag has left the objects so far. */
	protected turned?: Turned;
	private ghost?: readonly PathPolygon[];

	constructor(protected readonly objects: InScene) {}

	protected abstract turnedTo(page: VectorPartData, to: XY, held: Held): Turned | undefined;

	move(to: XY, held: Held): void {
		const page = currentPart();
		const turned = page && this.turnedTo(page, to, held);
		if (!turned || turned === this.turned) return;
		this.turned = turned;
		this.ghost = linesAfter(page, this.objects, turned);
	}

	/** On the page nothing is moved as it is. */
	transformation(): undefined {}

	outline(): readonly PathPolygon[] | undefined {
		return this.ghost;
	}

	/** They would stand where the objects were. */
	handles(known: readonly SelectionHandle[]): readonly SelectionHandle[] {
		return this.ghost ? [] : known;
	}

	paint(context: CanvasRenderingContext2D): void {
		const page = currentPart();
		const { sceneId, objectIds } = this.objects;
		if (!page || !this.turned) return;
		context.save();
		context.globalAlpha = 0.5;
		drawTurnedScene(context, page, sceneId, this.turned, objectIds);
		context.restore();
	}

	finish(to: XY, held: Held): void {
		this.move(to, held);
		if (this.turned) changeInSpace(this.objects, this.turned);
	}
}

/** Along the page; with Alt, what goes up goes into the depth. */
export class MovingInSpaceInteraction extends SpaceInteraction {
	private constructor(
		objects: InScene,
		private last: XY,
	) {
		super(objects);
	}

	/** Nothing for objects that don't lie in a scene. */
	static begin(objectIds: readonly number[], at: XY): MovingInSpaceInteraction | undefined {
		const objects = movesInSpace(objectIds);
		return objects && new MovingInSpaceInteraction(objects, at);
	}

	/** From the last move, as Alt may have gone down since. */
	protected override turnedTo(page: VectorPartData, to: XY, { altKey }: Held): Turned | undefined {
		const way = { x: to.x - this.last.x, y: to.y - this.last.y };
		this.last = to;
		if (!way.x && !way.y) return this.turned;
		return movedInSpace(page, this.objects, way, { inDepth: altKey, turned: this.turned });
	}
}

/** By a handle of the frame. With Alt their middle stays, with Shift the ratio of the sides. */
export class ScalingInSpaceInteraction extends SpaceInteraction {
	private isExact = false;

	private constructor(
		objects: InScene,
		private readonly box: Range2D,
		private readonly place: XY,
	) {
		super(objects);
	}

	static begin(
		objectIds: readonly number[],
		{ point }: SelectionHandle,
	): ScalingInSpaceInteraction | undefined {
		const objects = movesInSpace(objectIds);
		const box = objects && boxOfAll(objectIds);
		if (!box) return undefined;
		// By where the handle stands, as the frame may be turned over.
		const onTheBox = (at: number, start: number, length: number) =>
			length ? Math.round(((at - start) / length) * 2) / 2 : 0.5;
		const place = {
			x: onTheBox(point.x, box.minX, box.width),
			y: onTheBox(point.y, box.minY, box.height),
		};
		return new ScalingInSpaceInteraction(objects, box, place);
	}

	/** For keys, where Shift asks for a longer way. */
	exactlyAsTold(): this {
		this.isExact = true;
		return this;
	}

	protected override turnedTo(page: VectorPartData, to: XY, { altKey, shiftKey }: Held): Turned | undefined {
		return scaledInSpace(page, this.objects, to, {
			box: this.box,
			place: this.place,
			aboutTheMiddle: altKey,
			keepsRatio: shiftKey && !this.isExact,
			least: LEAST_SIDE,
		});
	}
}

/** What the pointer turns about as it goes across, and as it goes down. */
export type AxisPair = readonly [across: Axis, down: Axis];

/** Degrees for a way as long as the objects are wide, or high. */
const TURN_FOR_THE_WHOLE = 90;
/** Twips: what is seen on its edge would spin. */
const LEAST_LENGTH = 567;

export class TurningInSpaceInteraction extends SpaceInteraction {
	private applied: readonly [across: number, down: number] = [0, 0];

	private constructor(
		objects: InScene,
		private readonly at: XY,
		private readonly box: Range2D,
		private readonly pair: AxisPair,
	) {
		super(objects);
	}

	static begin(objectIds: readonly number[], at: XY, pair: AxisPair): TurningInSpaceInteraction | undefined {
		const objects = changesInSpace(objectIds);
		const box = objects && boxOfAll(objectIds);
		return box && new TurningInSpaceInteraction(objects, at, box, pair);
	}

	protected override turnedTo(page: VectorPartData, to: XY, held: Held): Turned | undefined {
		const step = turnSnap(held);
		const angleOf = (way: number, length: number) => {
			const angle = (TURN_FOR_THE_WHOLE * way) / Math.max(length, LEAST_LENGTH);
			return step ? Math.round(angle / step) * step : angle;
		};
		const across = angleOf(to.x - this.at.x, this.box.width);
		const down = angleOf(to.y - this.at.y, this.box.height);
		const [acrossBefore, downBefore] = this.applied;
		if (across === acrossBefore && down === downBefore) return this.turned;
		this.applied = [across, down];
		const turns = [
			[this.pair[0], across - acrossBefore],
			[this.pair[1], down - downBefore],
		] as const;
		return turnedInSpace(page, this.objects, turns, this.turned);
	}
}

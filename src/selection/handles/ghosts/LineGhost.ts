/** A straight line while one of its ends is dragged. Answers nothing for all other handles, those of connectors too. */

import * as EndOnAWay from '../../../geometry/handles/EndOnAWay';
import type { PathPolygon } from '../../../geometry/paths/PathGeometry';
import type { XY } from '../../../geometry/XY';
import { ObjectKind, type VectorEntry } from '../../../protocol/vectors/pages';
import { lengthSnap, type Steps } from '../../keys/EditSteps';
import type { SelectionHandle } from '../SelectionHandle';

/** As the engine counts kinds. */
const handleKind = '9';

/** The end that stays. `known` are all handles of the object. */
export function otherEnd(
	{ objectKind, handlesOfItsOwnOnly }: VectorEntry,
	{ kind, name }: SelectionHandle,
	known: readonly SelectionHandle[],
): XY | undefined {
	const isALine = objectKind === ObjectKind.line && handlesOfItsOwnOnly;
	if (!isALine || kind !== handleKind) return undefined;
	return known.find((handle) => handle.kind === handleKind && handle.name !== name)?.point;
}

/** It keeps its direction. */
export const heldWithShift = (fixed: XY, { point }: SelectionHandle, at: XY): XY =>
	EndOnAWay.heldTo(fixed, { x: point.x - fixed.x, y: point.y - fixed.y }, at);

export const snapped = (fixed: XY, at: XY, steps: Steps): XY | undefined =>
	EndOnAWay.snapped(fixed, at, lengthSnap(steps));

export const outline = (fixed: XY, at: XY): PathPolygon[] => [
	{ points: [fixed, at].map(({ x, y }) => ({ x, y })) },
];

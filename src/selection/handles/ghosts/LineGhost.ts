/** A straight line while one of its ends is dragged. Answers nothing for all other handles, those of connectors too. */

import * as EndOnAWay from '../../../geometry/handles/EndOnAWay';
import type { PathPolygon } from '../../../geometry/paths/PathGeometry';
import { ObjectKind, type VectorEntry } from '../../../protocol/vectors/pages';
import type { Way } from '../../contexts/ClassicContext';
import { lengthSnap, type Steps } from '../../keys/EditSteps';
import type { SelectionHandle } from '../SelectionHandle';

/** As the engine counts kinds. */
const handleKind = '9';

/** The end that stays. `known` are all handles of the object. */
export function otherEnd(
	{ objectKind, handlesOfItsOwnOnly }: VectorEntry,
	{ kind, name }: SelectionHandle,
	known: readonly SelectionHandle[],
): Way | undefined {
	const isALine = objectKind === ObjectKind.line && handlesOfItsOwnOnly;
	if (!isALine || kind !== handleKind) return undefined;
	return known.find((handle) => handle.kind === handleKind && handle.name !== name)?.point;
}

/** It keeps its direction. */
export const heldWithShift = (fixed: Way, { point }: SelectionHandle, at: Way): Way =>
	EndOnAWay.heldTo(fixed, { x: point.x - fixed.x, y: point.y - fixed.y }, at);

export const snapped = (fixed: Way, at: Way, steps: Steps): Way | undefined =>
	EndOnAWay.snapped(fixed, at, lengthSnap(steps));

export const outline = (fixed: Way, at: Way): PathPolygon[] => [
	{ points: [fixed, at].map(({ x, y }) => ({ x, y })) },
];

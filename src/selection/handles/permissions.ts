/** What may be done to objects, and what they are, as far as their handles go by it. */

import { ObjectKind, type VectorEntry } from '../../protocol/vectors/pages';
import { Interaction } from '../Interaction';
import { holdsObjects, isFormControl, objectOf, transformOf } from '../objects/page';
import { selection } from '../selection';

type Refusal =
	'cannotBeMoved' | 'cannotBeResized' | 'cannotBeResizedFreely' | 'cannotBeSheared' | 'cannotBeTurned';

/** A group holding one object held fast can't be moved, either. */
function mayAll(objectIds: readonly number[], refusal: Refusal): boolean {
	return selection.mayChangeObjects() && !someSays(objectIds, refusal);
}

const deciding = (objectIds: readonly number[]) => Interaction.context().theOnesThatHaveASay(objectIds);

const someSays = (objectIds: readonly number[], refusal: Refusal) =>
	deciding(objectIds).some((id) => objectOf(id)?.[refusal]);

/** A connector follows the objects that it holds on to. */
export const canBeMoved = (objectIds: readonly number[]) =>
	!(objectIds.length === 1 && isATiedConnector(objectIds[0])) && mayAll(objectIds, 'cannotBeMoved');
export const canBeResized = (objectIds: readonly number[]) => mayAll(objectIds, 'cannotBeResized');

/** Forms have upright fields, and what lies in a 3D scene turns there. */
export const canBeTurned = (objectIds: readonly number[]) =>
	mayAll(objectIds, 'cannotBeTurned') && !holdsAFormControl(objectIds) && !lieInAScene(objectIds);
export const canBeSheared = (objectIds: readonly number[]) =>
	mayAll(objectIds, 'cannotBeSheared') && !holdsAFormControl(objectIds) && !lieInAScene(objectIds);

const lieInAScene = (objectIds: readonly number[]) => objectIds.some((id) => objectOf(id)?.transform3D);
const holdsAFormControl = (objectIds: readonly number[]) => deciding(objectIds).some(isFormControl);

/** Several objects, or a group: they are laid through one upright box. */
export function resizesThroughABox(objectIds: readonly number[]): boolean {
	const [only, ...others] = objectIds;
	return others.length > 0 || holdsObjects(only);
}

/** Whatever the user asks: a turned picture can't be made narrower along the page. */
export function keepsTheRatioAlways(objectIds: readonly number[]): boolean {
	if (someSays(objectIds, 'cannotBeResizedFreely')) return true;
	const isAslant = (id: number) => objectOf(id)?.cannotBeSheared && !standsAtARightAngle(id);
	return resizesThroughABox(objectIds) && deciding(objectIds).some(isAslant);
}

/** To within a ten-thousandth of a quarter turn. */
export function standsAtARightAngle(objectId: number): boolean {
	const quarters = (transformOf(objectId)?.rotation() ?? 0) / (Math.PI / 2);
	return Math.abs(quarters - Math.round(quarters)) < 0.0001;
}

export const isAConnector = (objectId: number) => objectOf(objectId)?.objectKind === ObjectKind.connector;

export function isATiedConnector(objectId: number): boolean {
	const { tiedToAtStart, tiedToAtEnd } = objectOf(objectId) ?? {};
	return isAConnector(objectId) && Boolean(tiedToAtStart || tiedToAtEnd);
}

/** It is what its own handles make of it, and has no frame: a line, a measurement. */
export const hasHandlesOfItsOwnOnly = (object: VectorEntry | undefined) =>
	object?.handlesOfItsOwnOnly === true;

/** A series or an axis stays where it is. */
export function isAChartPartHeldInPlace(objectId: number): boolean {
	const { chartPart } = objectOf(objectId) ?? {};
	return chartPart !== undefined && !chartPart.draggable && !chartPart.resizable;
}

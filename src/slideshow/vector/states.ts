/**
 * How the objects of a slide look at this moment of a show. Effects move shapes, or single paragraphs of their texts; their
 * targets are named "12" and "12_3".
 */

import type { DrawState } from '../../app/vector/slides/drawStates';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { AnimatedElement } from '../engine/elements/AnimatedElement';
import type { DrawState as ElementState } from '../presentation/DrawState';

export interface Target {
	objectId: number;
	/** Counted from 0; none for the object as a whole. */
	paragraph?: number;
}

export function splitTarget(target: string): Target {
	const at = target.indexOf('_');
	if (at < 0) return { objectId: Number(target) };
	return { objectId: Number(target.slice(0, at)), paragraph: Number(target.slice(at + 1)) };
}

/** What lies in an object follows it. */
export function overOwner(owner: DrawState, own: DrawState): DrawState {
	if (owner.hidden || own.hidden) return { hidden: true };
	const { transform, alpha } = own;
	const isFaded = alpha !== undefined || owner.alpha !== undefined;
	return {
		transform:
			transform && owner.transform ? transform.then(owner.transform) : (transform ?? owner.transform),
		alpha: isFaded ? (alpha ?? 1) * (owner.alpha ?? 1) : undefined,
		clip: own.clip ?? owner.clip,
		colorOverride: own.colorOverride ?? owner.colorOverride,
		textOverride: own.textOverride ?? owner.textOverride,
	};
}

/** By object, each with those of its paragraphs. Nothing for a slide without effects. */
export function drawStatesOf(
	elements: ReadonlyMap<string, AnimatedElement> | undefined,
	{ objects }: Pick<VectorPartData, 'objects'>,
): Map<number, DrawState> | undefined {
	if (!elements?.size) return undefined;
	const own = new Map<number, DrawState>();
	const ofParagraphs = new Map<number, Map<number, DrawState>>();
	for (const [target, element] of elements) {
		const { objectId, paragraph } = splitTarget(target);
		if (!element.isValid() || !objects.has(objectId)) continue;
		const state = stateFrom(element.getDrawState());
		if (paragraph === undefined) {
			own.set(objectId, state);
			continue;
		}
		const paragraphs = ofParagraphs.get(objectId) ?? new Map<number, DrawState>();
		ofParagraphs.set(objectId, paragraphs.set(paragraph, state));
	}
	for (const [objectId, states] of ofParagraphs) {
		const owner = own.get(objectId) ?? {};
		const paragraphs = new Map([...states].map(([index, state]) => [index, overOwner(owner, state)]));
		own.set(objectId, { ...owner, paragraphs });
	}
	return own;
}

function stateFrom({ transform, ...rest }: ElementState): DrawState {
	return { ...rest, transform: Matrix2D.fromArray(transform) };
}

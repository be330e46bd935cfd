/** Groups and diagrams: who stands for whom when objects are moved, changed or asked what may be done to them. */

import type { VectorPartData } from '../../app/vector/VectorPartData';
import { currentPart, MOST_LEVELS, membersByGroup } from './page';

/** Whether the object is the holder, or lies in it at any depth. */
export function liesWithin({ objects }: VectorPartData, objectId: number, holderId: number): boolean {
	let at: number | undefined = objectId;
	for (let steps = 0; at && steps < MOST_LEVELS; steps++) {
		if (at === holderId) return true;
		at = objects.get(at)?.parent;
	}
	return false;
}

/** The first object of a diagram covers all of it, and is what people select in its place. */
export function spansADiagram(data: VectorPartData, objectId: number): boolean {
	const parent = data.objects.get(objectId)?.parent;
	if (!parent || !data.objects.get(parent)?.isDiagram) return false;
	return data.order.find((id) => data.objects.get(id)?.parent === parent) === objectId;
}

/** The given ids, with the diagram for the object that spans it. */
export function standingFor(objectIds: readonly number[]): number[] {
	const data = currentPart();
	if (!data) return [...objectIds];
	return objectIds.map((id) => (spansADiagram(data, id) ? data.objects.get(id)!.parent! : id));
}

/** The objects that draw for these: a group stands for what is in it, at any depth. */
export function theOnesThatDraw(objectIds: readonly number[]): number[] {
	return descendingInto(objectIds, false);
}

/** Whose permissions decide what may be done to these: those of a group's members, too, but a diagram's own. */
export function theOnesThatHaveASay(objectIds: readonly number[]): number[] {
	const standing = standingFor(objectIds);
	return [...standing, ...descendingInto(standing, true)];
}

/** Everything that changes with these, groups and members alike. */
export function theOnesAChangeTouches(objectIds: readonly number[]): number[] {
	const members = membersByGroup();
	const within = (id: number, depth: number): number[] =>
		depth === MOST_LEVELS
			? [id]
			: [id, ...(members.get(id) ?? []).flatMap((held) => within(held, depth + 1))];
	return standingFor(objectIds).flatMap((id) => within(id, 0));
}

export function descendingInto(objectIds: readonly number[], stoppingAtADiagram: boolean): number[] {
	const data = currentPart();
	if (!data) return [...objectIds];
	const members = membersByGroup();
	const drawing = (id: number, depth: number): number[] => {
		const held = members.get(id);
		const stops = stoppingAtADiagram && data.objects.get(id)?.isDiagram;
		if (!held || stops || depth === MOST_LEVELS) return [id];
		return held.flatMap((member) => drawing(member, depth + 1));
	};
	return objectIds.flatMap((id) => drawing(id, 0));
}

/** Where a selection stands: that decides what presses and keys mean. */

import { sceneOf } from '../../geometry/scenes/scenes';
import { ObjectKind } from '../../protocol/vectors/pages';
import { selection } from '../selection';
import { currentPart, MOST_LEVELS, objectOf, parentOf } from './page';

export type ObjectPlace =
	/** Nothing is selected, or something that lies in no group. */
	| { kind: 'page' }
	| { kind: 'group'; group: number }
	/** The table is selected, or cells of it; a group may hold it. */
	| { kind: 'table'; table: number; group?: number }
	/** The diagram is also the group that people are in. */
	| { kind: 'diagram'; diagram: number; group: number }
	| { kind: 'scene'; scene: number }
	| { kind: 'inPlace'; object: number };

export function placeOf(objectIds: readonly number[]): ObjectPlace {
	if (selection.inPlaceObject !== undefined) return { kind: 'inPlace', object: selection.inPlaceObject };
	const [first] = objectIds;
	const data = currentPart();
	if (first === undefined || !data) return { kind: 'page' };
	const group = parentOf(first) || undefined;
	if (objectIds.length === 1 && objectOf(first)?.objectKind === ObjectKind.table) {
		return { kind: 'table', table: first, group };
	}
	const scene = sceneOf(data, first);
	if (scene !== undefined && scene !== first) return { kind: 'scene', scene };
	const diagram = groupsAbove(objectIds).find((id) => objectOf(id)?.isDiagram);
	if (diagram !== undefined) return { kind: 'diagram', diagram, group: diagram };
	return group === undefined ? { kind: 'page' } : { kind: 'group', group };
}

/** From the one that holds the objects to the outermost. */
export function groupsAbove([first]: readonly number[]): number[] {
	const groups: number[] = [];
	let at = first && parentOf(first);
	while (at && groups.length < MOST_LEVELS) {
		groups.push(at);
		at = parentOf(at);
	}
	return groups;
}

/** Objects that are taken hold of together. */

import { editObjects } from '../editing';
import type { ObjectFields } from '../fields';
import type { PageObject } from '../PageObject';
import type { ObjectCommands, Selected } from './ObjectCommand';
import { numbersBetween } from './order';

export const groupCommands: ObjectCommands = {
	FormatGroup: { run: group, least: 2 },
	FormatUngroup: { run: ungroup, state: (selected) => (groupsIn(selected).length ? 'enabled' : 'disabled') },
	EnterGroup: {
		run({ view, page, objects: [group] }) {
			// Objects are listed from back to front, so this is the hindmost member. An object
			// that is no group has none, and the command fails.
			const first = page.objects.find(({ fields }) => fields.parent === group.id);
			if (first) view.objectSelection.select([first.id]);
			return first !== undefined;
		},
		state: (selected) => (groupsIn(selected).length ? 'enabled' : 'disabled'),
	},
	LeaveGroup: {
		run({ view, objects: [{ fields }] }) {
			// One level up. What is in no group has nowhere to go.
			if (fields.parent !== undefined) view.objectSelection.select([fields.parent]);
			return fields.parent !== undefined;
		},
		state: ({ objects: [{ fields }] }) => (fields.parent === undefined ? 'disabled' : 'enabled'),
	},
};

const groupsIn = ({ objects }: Selected) => objects.filter(({ fields }) => fields.kind === 'group');

/**
 * It stands where the foremost of them stood. What was in different groups comes out of them. Placeholders belong to the
 * slide, and stay by themselves.
 */
function group({ view, page, objects: selected }: Selected): boolean {
	const objects = selected.filter(({ fields }) => !fields.placeholder);
	// Checked again after placeholders are left out: one shape and one placeholder make no group,
	// and nothing has been changed yet.
	if (objects.length < 2) return false;
	const parents = new Set(objects.map(({ fields }) => fields.parent));
	// Objects from the same group get their new group inside it. With different parents it goes to
	// the page itself.
	const parent = parents.size > 1 ? undefined : objects[0].fields.parent;
	const inOrder = page.objects.filter((object) => objects.includes(object));
	const edit = editObjects(view);
	const z = inOrder.at(-1)!.fields.z;
	// `z` counts among objects with the same parent, so the foremost one's number is of use only
	// if they all share it.
	const { id } = page.insert(edit, { kind: 'group', parent, ...(parents.size === 1 && { z }) });
	// Numbered anew from 0, from back to front, whatever the order of selecting was.
	page.changeAll(edit, new Map(inOrder.map((object, i) => [object, { parent: id, z: i }])));
	view.objectSelection.select([id]);
	return true;
}

/** What was in it stands between what was behind and before it. */
function ungroup(selected: Selected): boolean {
	const { view, page, objects } = selected;
	const groups = groupsIn(selected);
	if (!groups.length) return false;
	const edit = editObjects(view);
	// What was selected but is no group stays selected, together with the members that come out.
	const left = objects.filter((object) => !groups.includes(object)).map(({ id }) => id);
	for (const group of groups) {
		const { parent, z = 0 } = group.fields;
		const members = page.objects.filter(({ fields }) => fields.parent === group.id);
		// The nearest one in front with the same parent, which the members must stay behind.
		const inFront = page.objects.find(({ fields }) => fields.parent === parent && (fields.z ?? 0) > z);
		// The first member takes over the group's number, and the rest get numbers up to the next
		// object. For three members, a group at 1 and the next at 2, this asks for [1, undefined,
		// undefined, 2]. With nothing in front the end stays open.
		const numbers = numbersBetween([z, ...members.slice(1).map(() => undefined), inFront?.fields.z]);
		const changes = new Map<PageObject, Partial<ObjectFields>>();
		for (const [i, member] of members.entries()) changes.set(member, { parent, z: numbers[i] });
		// The members move out before the group is removed, so it is empty when it goes.
		page.changeAll(edit, changes);
		page.remove(edit, group);
		left.push(...members.map(({ id }) => id));
	}
	view.objectSelection.select(left);
	return true;
}

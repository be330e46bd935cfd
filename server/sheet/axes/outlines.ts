/** Groups of columns and rows, which can be folded away. */

import { outlineState } from '../../../src/protocol/cells';
import { on } from '../../messages/handler';
import { usable } from '../../View';
import type { SheetView } from '../SheetView';
import type { Axis, Group } from './Axis';

type Along = 'columns' | 'rows';

/** Folds one group, or all from a level on; then those around them open. */
export const outlineMessage = on(outlineState, (view: SheetView, { type, level, index, state }) => {
	const along = type === 'column' ? 'columns' : 'rows';
	const placed = view.sheet[along].placedGroups;
	// The index counts only groups of the asked level, in the order of placedGroups. A negative
	// one finds no group and so stands for the whole level, while one past the end changes
	// nothing.
	const named = placed.filter((group) => group.level === level)[index]?.group;
	if (index >= 0 && !named) return;
	const isFolded = state === 'hidden';
	changeGroups(view, along, () =>
		placed.map(({ group, level: own }) => {
			if (named) return group === named ? { ...group, isFolded } : group;
			// With level 2 and 'hidden', levels 2 and 3 fold and level 1 opens. Another state
			// opens the groups of all levels.
			return { ...group, isFolded: isFolded && own >= level };
		}),
	);
});

export const outlineCommands: [name: string, run: (view: SheetView) => boolean][] = [
	[
		'.vyx:Group',
		(view) => {
			const [along, start, end] = selectedLines(view);
			const axis = view.sheet[along];
			// Only a group with exactly the same ends is refused; nested and overlapping ones pass
			// this check.
			if (axis.placedGroups.some((group) => group.start === start && group.end === end)) return false;
			const group = { ...axis.spanOf(start, end), isFolded: false };
			changeGroups(view, along, (groups) => [...groups, group]);
			return true;
		},
	],
	[
		'.vyx:Ungroup',
		(view) => {
			const [along] = selectedLines(view);
			const innermost = groupHere(view);
			if (innermost) changeGroups(view, along, (groups) => groups.filter((group) => group !== innermost));
			return innermost !== undefined;
		},
	],
	[
		'.vyx:ClearOutline',
		(view) => {
			for (const along of ['columns', 'rows'] as const) changeGroups(view, along, () => []);
			return true;
		},
	],
];

/** The group that Ungroup takes away, or none. */
function groupHere(view: SheetView): Group | undefined {
	const [along, start, end] = selectedLines(view);
	// One shared line is enough: a selection of 4 to 6 touches a group of 2 to 4, but not one of 7
	// to 9. Of several, the last in placedGroups is taken.
	const touched = view.sheet[along].placedGroups.filter((group) => group.start <= end && group.end >= start);
	return touched.at(-1)?.group;
}

export function outlineStates(view: SheetView): Record<string, string> {
	const { columns, rows } = view.sheet;
	return {
		'.vyx:Ungroup': usable(groupHere(view) !== undefined),
		'.vyx:ClearOutline': usable([columns, rows].some(({ placedGroups }) => placedGroups.length > 0)),
	};
}

/** Columns where whole ones are selected, else rows. */
function selectedLines({
	sheet,
	selection: { first, last },
}: SheetView): [along: Along, start: number, end: number] {
	// With 100 rows, a selection from row 0 to 99 means columns, even when it covers the entire
	// sheet.
	const areColumns = first.row === 0 && last.row === sheet.rows.count - 1;
	return areColumns ? ['columns', first.column, last.column] : ['rows', first.row, last.row];
}

function changeGroups(
	view: SheetView,
	along: Along,
	change: (groups: readonly Group[]) => readonly Group[],
): void {
	const { document, history, sheet, cursor } = view;
	const axis: Axis = sheet[along];
	const before = axis.placedGroups.map(({ group }) => group);
	const after = change(before);
	view.writing.stop();
	history.close();
	document.change(history.edit('groups'), {
		// Reads axis.groups anew on each run. To take it back, the two states swap places, which
		// applies the same difference backwards.
		make: () => axis.setGroups(changed(axis.groups, before, after)),
		takeBack: () => axis.setGroups(changed(axis.groups, after, before)),
		place: { sheet, at: cursor },
	});
	history.close();
}

/** With the difference between two states, and all that others have made of the rest. */
function changed(groups: readonly Group[], from: readonly Group[], to: readonly Group[]): Group[] {
	// Groups match by their ends and not by identity, since folding makes a new object.
	const find = (all: readonly Group[], { first, last }: Group) =>
		all.find((other) => other.first === first && other.last === last);
	// Leaves out a group that is there already, so that putting one back doesn't double it.
	const added = to.filter((group) => !find(from, group) && !find(groups, group));
	const left = groups.flatMap((group) => {
		const [was, is] = [find(from, group), find(to, group)];
		if (was && !is) return [];
		// Replaces the present group only where this change folded, opened or added it; otherwise
		// that one stays, with the fold it has now.
		return is && was?.isFolded !== is.isFolded ? is : group;
	});
	return [...left, ...added];
}

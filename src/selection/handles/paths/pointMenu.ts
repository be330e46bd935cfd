/** What can be done to a point of a path, also of one along which an animation moves. */

import type { DropdownEntry } from '../../../control/jsdialog/dropdown/DropdownEntry';
import { _ } from '../../../core/translate';
import { CORNER, SMOOTH, SYMMETRIC } from '../../../geometry/paths/pathChanges';
import { changeOutbox } from '../../keys/ChangeOutbox';
import { HandleLook } from '../HandleLook';
import { openAMenuBelow } from '../menus';
import type { SelectionHandle } from '../SelectionHandle';
import type { PathEditing } from './PathEditing';

/** `name` is the editor's for the handle. */
export function openPointMenu(
	editing: PathEditing,
	name: string,
	handle: SelectionHandle,
	menuId: string,
	canBeDeleted: boolean,
): void {
	// The entries show the point as it is now. The choice comes later and passes on only the name,
	// from which the editor finds the place again.
	const entries = pointMenu(editing, name, canBeDeleted);
	// Empty for a weight, and for a point that is gone.
	if (!entries.length) return;
	const below = HandleLook.widthOf('pathPoint') / 2;
	// An undo that is on its way changes the path first.
	const choose = (id: string) => changeOutbox.whenTheUndosAreIn(() => choices.get(id)?.(editing, name));
	openAMenuBelow(handle, below, menuId, entries, choose);
}

/**
 * The keys must match the ids that `pointMenu` gives its entries: an id without a choice here does
 * nothing.
 */
const choices = new Map<string, (editing: PathEditing, name: string) => void>([
	['delete', (editing, name) => editing.deletePoint(name)],
	['curve', (editing, name) => editing.setSegmentCurved(name, true)],
	['line', (editing, name) => editing.setSegmentCurved(name, false)],
	['corner', (editing, name) => editing.setContinuity(name, CORNER)],
	['smooth', (editing, name) => editing.setContinuity(name, SMOOTH)],
	['symmetric', (editing, name) => editing.setContinuity(name, SYMMETRIC)],
	['split', (editing, name) => editing.split(name)],
]);

/**
 * `canBeDeleted` only enables or disables the Delete entry, which is listed in both cases.
 */
export function pointMenu(editing: PathEditing, name: string, canBeDeleted: boolean): DropdownEntry[] {
	const facts = editing.factsAt(name);
	if (!facts) return [];
	const { continuity, curved, hasAnEdgeOut, weightIn, weightOut, canBeSplit } = facts;
	// `checked` is left out where it isn't given, so Delete or Split Path has no such property,
	// while the kinds of continuity carry true or false.
	const entry = (id: string, text: string, img: string, enabled: boolean, checked?: boolean) => ({
		id,
		type: 'action',
		text,
		img,
		enabled,
		...(checked !== undefined && { checked }),
	});
	const separator = { type: 'separator' };
	// Smooth and symmetric relate two weights to each other, so both must be there. For a corner
	// one is enough.
	const goesOn = weightIn && weightOut;
	// The present kind is checked and can't be chosen again. At a smooth point with both weights,
	// Smooth is checked and disabled, while Corner and Symmetric are enabled. With one weight only
	// Corner can be enabled.
	const through = (id: string, text: string, img: string, is: number, isPossible: boolean) =>
		entry(id, text, img, isPossible && continuity !== is, continuity === is);
	// Only one of To Line and To Curve is listed, the one that would change the edge after the
	// point. It is disabled where no edge leaves the point.
	return [
		{ id: 'point', type: 'header', text: _('Point') },
		entry('delete', _('Delete'), 'bezierdelete', canBeDeleted),
		separator,
		curved
			? entry('line', _('To Line'), 'bezierconvert', hasAnEdgeOut)
			: entry('curve', _('To Curve'), 'bezierconvert', hasAnEdgeOut),
		separator,
		through('corner', _('Corner Point'), 'bezieredge', CORNER, weightIn || weightOut),
		through('smooth', _('Smooth Transition'), 'beziersmooth', SMOOTH, goesOn),
		through('symmetric', _('Symmetric Transition'), 'beziersymmetric', SYMMETRIC, goesOn),
		separator,
		entry('split', _('Split Path'), 'beziercutline', canBeSplit),
	];
}

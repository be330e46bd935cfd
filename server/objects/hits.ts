/** Which object of a page lies under the pointer. */

import './canvas';
import type { VectorEntry } from '../../src/protocol/vectors/pages';
import { isHit, isHitText, topmostEntryAt } from '../../src/vector/hits/VectorHitTest';
import { DESIGN_MODE } from './controls/switches';
import type { ObjectsView } from './ObjectsView';
import type { PageObject } from './PageObject';

/** Pixels around lines and edges that still count. */
export const REACH = 8;

/** The frontmost one. Of the slide's own text only the letters count, or nobody could press beside it. */
export function objectAt(
	view: ObjectsView,
	x: number,
	y: number,
	except?: PageObject,
): PageObject | undefined {
	const { objectPage: page, twipsPerPixel } = view;
	if (!page) return undefined;
	const entries = new Map<number, VectorEntry>(page.objects.map(({ id, drawing }) => [id, drawing.entry]));
	const tolerance = REACH * twipsPerPixel;
	const hit = topmostEntryAt(
		{ order: [...entries.keys()], objects: entries },
		{ x, y, toleranceX: tolerance, toleranceY: tolerance },
		(_entry, id) => id !== except?.id,
		() => ({ x: 0, y: 0 }),
		({ id, entry: { primitives }, position, range }) =>
			id === page.ownText?.id ? isHitText(primitives, position) : isHit(primitives, position, range),
	);
	const [object] = hit ? page.find([hit.id]) : [];
	// People fill in forms, unless they are making one.
	return object?.fields.control && !view.switches.get(DESIGN_MODE) ? undefined : object;
}

/** What a press on an object takes: the group that it is in, unless the selection is in there already. */
export function takenWith(view: ObjectsView, object: PageObject): PageObject {
	const { objectPage: page, objectSelection } = view;
	const entered = objectSelection.objects[0]?.fields.parent;
	let taken = object;
	while (taken.fields.parent !== undefined && taken.fields.parent !== entered) {
		const [holder] = page?.find([taken.fields.parent]) ?? [];
		if (!holder) break;
		taken = holder;
	}
	return taken;
}

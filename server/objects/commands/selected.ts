/** What commands for objects go to. */

import type { ObjectsView } from '../ObjectsView';
import type { Selected } from './ObjectCommand';

/** Nothing while the view writes in a text. */
export function selectedIn(view: ObjectsView): Selected | undefined {
	return view.isWriting ? undefined : allSelectedIn(view);
}

/** Who writes in an object can also colour it, and move it. */
export function allSelectedIn(view: ObjectsView): Selected | undefined {
	const { objectPage: page, objectSelection } = view;
	const { objects } = objectSelection;
	return page && objects.length ? { view, page, objects } : undefined;
}

import { editObjects } from './editing';
import type { ObjectFields } from './fields';
import type { ObjectPage } from './ObjectPage';
import type { ObjectsView } from './ObjectsView';
import type { PageObject } from './PageObject';
import type { PathEdit } from './paths';

/** Whoever takes a handle where it can't go hears of the object as it is. */
export function changeByHandle(
	view: ObjectsView,
	id: number,
	changeOf: (object: PageObject, page: ObjectPage) => Partial<ObjectFields> | undefined,
): void {
	const page = view.objectPage;
	const [object] = page?.find([id]) ?? [];
	if (!page || !object) return;
	const change = changeOf(object, page);
	if (change) page.change(editObjects(view), object, change);
	else page.repeat(object);
}

/** The path on the page is another one, or some of its points are changed. */
export function changePath(view: ObjectsView, id: number, to: PathEdit): void {
	const page = view.objectPage;
	const [object] = page?.find([id]) ?? [];
	if (!page || !object) return;
	const change = object.pathChange(to, view);
	if (change) page.changeAll(editObjects(view), new Map([[object, change.fields]]), change.points);
	else page.repeat(object);
}

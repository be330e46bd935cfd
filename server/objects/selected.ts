/** Which objects of its page a view has selected: the commands for objects go to them. */

import type { SlidesView } from '../slides/SlidesView';
import { slideOf } from '../slides/wholeSlides';
import type { PageObject } from './PageObject';

const selections = new WeakMap<SlidesView, readonly number[]>();

export function selectedObjects(view: SlidesView): PageObject[] {
	const objects = slideOf(view)?.objects.objects ?? [];
	return (selections.get(view) ?? []).flatMap((id) => objects.find((object) => object.id === id) ?? []);
}

export function selectObjects(view: SlidesView, ids: readonly number[]): void {
	selections.set(view, ids);
}

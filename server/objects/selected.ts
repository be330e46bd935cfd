/** Which objects of its page a view has selected: the commands for objects go to them. */

import type { SlidesView } from '../slides/SlidesView';
import type { PageObject } from './PageObject';

export function selectedObjects({ objectSelection }: SlidesView): readonly PageObject[] {
	return objectSelection.objects;
}

export function selectObjects({ objectSelection }: SlidesView, ids: readonly number[]): void {
	objectSelection.select(ids);
}

/**
 * The controls of forms work as elements over the page, which is drawn without them. What they are made of is loaded
 * with the first one.
 */

import { app } from '../../core/app';
import { ObjectKind } from '../../protocol/vectors/pages';
import { formControlDrawers } from '../../vector/text/formControls';
import type { Pane } from '../view/panes';
import { vectorChanges } from './VectorChangeListeners';
import type { VectorPartData } from './VectorPartData';

type Layer = Awaited<ReturnType<NonNullable<typeof app.definitions.formControls>>>['VectorFormControlLayer'];

let layer: Layer | undefined;
let isAskedFor = false;

/**
 * Over the page in the pane. While that page is asked for again, they stay as they are: also when a server that has begun
 * anew calls it by another name.
 */
export function placeFormControls(data: VectorPartData | undefined, { part, origin }: Pane): void {
	if (!layer && hasControls(data)) load();
	if (!layer) return;
	const isLeft = layer.shownPart !== part && app.map._docLayer.getIndexFromPart(layer.shownPart) >= 0;
	if (data || isLeft) layer.update(data, ...origin, app.twipsToPixels);
}

/** For the time of a zoom: what people write in them stays. */
export function hideFormControls(): void {
	layer?.hide();
}

export function removeFormControls(): void {
	layer?.update();
}

function load(): void {
	if (isAskedFor) return;
	isAskedFor = true;
	app.definitions.formControls?.().then(
		(loaded) => {
			layer = loaded.VectorFormControlLayer;
			vectorChanges.fire([]);
		},
		(failure) => app.console.error('The controls of forms could not be loaded:', failure),
	);
}

// Their pictures come from there, too.
formControlDrawers.make = () => {
	load();
	return undefined;
};

/** The answer about a state of a page holds until its next: this is asked in each frame. */
let known: { order: readonly number[]; version: number; hasControls: boolean } | undefined;

function hasControls(data: VectorPartData | undefined): boolean {
	if (!data) return false;
	const { objects, order, version } = data;
	if (known?.order !== order || known.version !== version) {
		const isControl = (id: number) => objects.get(id)?.objectKind === ObjectKind.control;
		known = { order, version, hasControls: order.some(isControl) };
	}
	return known.hasControls;
}

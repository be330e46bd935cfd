/** Slides that come from where slides have another size. */

import { Counters } from '../objects/Counters';
import { Slide } from './Slide';
import { fittedObjects, type PageSize } from './size';
import type { StoredSlide } from './stored';

/** A slide that says no size has none to leave. */
export function fittedTo(size: PageSize, stored: StoredSlide): StoredSlide {
	const { size: from = size } = stored;
	if (from.width === size.width && from.height === size.height) return stored;
	const slide = new Slide(stored, new Counters(), {}, { value: from });
	const { objects } = slide;
	objects.changeAll({}, fittedObjects(slide, from, size));
	return { ...stored, objects: objects.toStored(), objectEffects: objects.effectsToStore() };
}

/** Effects as people choose them from the gallery, for what is selected or else for the slide's text. */

import { editObjects } from '../../objects/editing';
import type { ObjectPage } from '../../objects/ObjectPage';
import type { PageObject } from '../../objects/PageObject';
import type { SlidesView } from '../SlidesView';
import { USUAL_SIZE } from '../size';
import { selectedSlides, slideOf } from '../wholeSlides';
import type { EffectFields, PageEffect } from './EffectList';
import { presetOf } from './presets';
import type { StoredEffect } from './StoredEffect';

/** Twips: of a usual slide. */
const QUARTER = USUAL_SIZE.width / 4;
/** Until people give it another one. */
const TO_THE_RIGHT: StoredEffect['path'] = [
	{
		closed: false,
		points: [
			{ x: 0, y: 0 },
			{ x: QUARTER, y: 0 },
		],
	},
];

/** As the gallery shows it: the latest one. */
export function chosenKind(view: SlidesView): string {
	return chosenEffects(view).at(-1)?.fields.kind ?? 'none';
}

/** Those that the gallery is about. */
export function chosenEffects(view: SlidesView): PageEffect[] {
	const [page, objects] = chosenOn(view)[0] ?? [];
	return page?.effects.present.filter(({ object }) => objects!.some(({ id }) => id === object)) ?? [];
}

/** It takes the place of one of the same group. "none" takes them all away. */
export function chooseEffect(view: SlidesView, kind: string): void {
	const edit = editObjects(view);
	const group = presetOf(kind)?.group;
	const fields = { kind, duration: undefined, path: kind === 'motion' ? TO_THE_RIGHT : undefined };
	for (const [page, objects] of chosenOn(view)) {
		const added: EffectFields[] = [];
		for (const object of objects) {
			const own = page.effects.of(object.id);
			const similar = own.find((effect) => presetOf(effect.fields.kind)?.group === group);
			if (!group) page.effects.remove(edit, own);
			else if (!similar) {
				// Texts come point by point.
				const paragraph = object.fields.placeholder ? 'each' : undefined;
				const start = added.length && !paragraph ? 'with' : undefined;
				added.push({ ...fields, object: object.id, paragraph, start });
			} else if (similar.fields.kind !== kind) page.effects.change(edit, similar, fields);
		}
		if (added.length) page.effects.add(edit, added);
	}
}

function chosenOn(view: SlidesView): [ObjectPage, readonly PageObject[]][] {
	const { objects } = view.objectSelection;
	const slide = slideOf(view);
	if (slide && objects.length) return [[slide.objects, objects]];
	return selectedSlides(view).map(({ objects: page }) => [page, textsOf(page)]);
}

/** Where the slide says more than its title; the title, if it doesn't. */
function textsOf(page: ObjectPage): readonly PageObject[] {
	const texts = page.objects.filter(
		({ fields, text }) =>
			fields.placeholder &&
			text?.paragraphs.some((paragraph) => paragraph.text && paragraph.style !== 'title'),
	);
	return texts.length ? texts : [page.text];
}

/** What effects move: objects, or single paragraphs of their texts. */

import type { ObjectPage } from '../../objects/ObjectPage';
import type { PageObject } from '../../objects/PageObject';
import { nameOf } from '../../objects/Selection';
import type { EffectFields } from './EffectList';

export interface Target {
	/** As shows name it. */
	id: string;
	/** As people do. */
	title: string;
	object: PageObject;
	paragraph?: number;
}

/** In the order in which they come. None, if the paragraph is gone. */
export function targetsOf(page: ObjectPage, { object: id, paragraph }: EffectFields): Target[] {
	const [object] = page.find([id]);
	if (!object) return [];
	const title = nameOf(object);
	const whole: Target = { id: String(id), title, object };
	if (paragraph === undefined) return [whole];
	const written = (object.text?.paragraphs ?? []).flatMap(({ text, style }, number) =>
		text ? { style, target: { ...whole, id: `${id}_${number}`, paragraph: number } } : [],
	);
	const isMeant = ({ style, target }: (typeof written)[0]) =>
		paragraph === 'each' ? style !== 'title' : target.paragraph === paragraph;
	const meant = written.filter(isMeant).map(({ target }) => target);
	// Who has written nothing but a title has that come.
	return paragraph === 'each' && written.length && !meant.length ? [whole] : meant;
}

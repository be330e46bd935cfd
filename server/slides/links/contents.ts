/** Slides as another presentation gets them, and how it tells whether they have changed since. */

import { createHash } from 'node:crypto';
import type { Slide } from '../Slide';
import type { SlidesDocument } from '../SlidesDocument';
import { writeSlides } from '../stored';
import type { StoredLink } from './Links';

export interface SlideContent {
	id: string;
	/** Among the slides of its presentation. */
	index: number;
	name: string;
	/** The id of its section. */
	section?: string;
	isHidden: boolean;
	/** In the form of a file. Whether a show leaves it out is another matter. */
	text: string;
}

/** Without ids, of all slides. */
export function contentsOf({ slides, sections }: SlidesDocument, ids?: readonly string[]): SlideContent[] {
	const all = new Map(slides.map((slide, index) => [slide.id, { slide, index }]));
	return (ids ?? [...all.keys()]).flatMap((id) => {
		const found = all.get(id);
		if (!found) return [];
		const { slide, index } = found;
		const section = sections.findLast(({ startIndex }) => startIndex <= index)?.id;
		const { isHidden, name } = slide;
		return { id, index, name: name.value, section, isHidden, text: textOf(slide) };
	});
}

function textOf(slide: Slide): string {
	return writeSlides([{ ...slide.toStored(), isHidden: false }]);
}

export function hashOf(content: SlideContent): string {
	return digest([content.text]);
}

/** Of a section or a presentation: also which slides these are. */
export function hashOfAll(contents: readonly SlideContent[]): string {
	return digest(contents.flatMap(({ id, text }) => [id, text]));
}

function digest(texts: readonly string[]): string {
	const hash = createHash('sha256');
	for (const text of texts) hash.update(`${text}\n`);
	return hash.digest('hex').slice(0, 16);
}

/** What a link follows, among the slides of its source. */
export function followed(contents: readonly SlideContent[], link: StoredLink): SlideContent[] {
	const { unit, slide, index, sourceSection } = link;
	if (unit === 'presentation') return [...contents];
	if (unit === 'section') return contents.filter(({ section }) => section === sourceSection);
	return contents.filter((content) => (index === undefined ? content.id === slide : content.index === index));
}

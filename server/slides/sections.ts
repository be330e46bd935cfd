/** Slides that people have gathered under a name. Each slide knows its section, and those of one stand together. */

import { randomUUID } from 'node:crypto';
import type { SlideSection } from '../../src/protocol/parts';
import { Undoable } from '../undo/Undoable';
import type { Slide } from './Slide';
import type { StoredSlide } from './stored';

export class Section {
	readonly name: Undoable<string>;

	constructor(
		name: string,
		readonly id: string = randomUUID(),
	) {
		this.name = new Undoable(name);
	}
}

/** In the order of the file, and in the sections that are named there. */
export function beginAsStored(slides: readonly Slide[], stored: readonly StoredSlide[]): void {
	let section: Section | undefined;
	for (const [index, slide] of slides.entries()) {
		const { section: name, sectionId } = stored[index];
		if (name) section = new Section(name, sectionId);
		slide.place.replaceAll(() => index);
		slide.section.replaceAll(() => section);
	}
}

export function sectionsOf(slides: readonly Slide[]): SlideSection[] {
	const sections = new Map<Section, SlideSection>();
	let last: SlideSection | undefined;
	for (const [startIndex, { section }] of slides.entries()) {
		const { value } = section;
		// A slide that an undo has brought among others belongs to them.
		if (value && !sections.has(value)) {
			last = { id: value.id, name: value.name.value, startIndex, slideCount: 0 };
			sections.set(value, last);
		}
		if (last) last.slideCount++;
	}
	return [...sections.values()];
}

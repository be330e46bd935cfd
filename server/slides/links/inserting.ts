/** Puts slides in that a source has written, as they are or as followers of the original. */

import { randomUUID } from 'node:crypto';
import type { InsertRequest } from '../../../src/protocol/slides/inserts';
import type { Edit } from '../../undo/edits';
import type { Slide } from '../Slide';
import type { SlidesDocument } from '../SlidesDocument';
import type { SlidesView } from '../SlidesView';
import { Section } from '../sections';
import { readSlide, type StoredSlide } from '../stored';
import { editOf } from '../wholeSlides';
import { hashOf, hashOfAll, type SlideContent } from './contents';
import type { StoredLink } from './Links';
import type { StagedSlides } from './Sources';

/**
 * Every slide is read before the first is inserted, so text that can't be read leaves the document
 * as it was. There has to be at least one staged slide, as the last is shown at the end.
 */
export function insertStaged(
	view: SlidesView,
	staged: StagedSlides,
	request: InsertRequest,
): { count: number } {
	const { document } = view;
	const section = request.section ? new Section(request.section.name || 'Section') : undefined;
	const linkOf = linkMaker(staged, request, section);
	const stored = staged.slides.map((content) => ({ ...readContent(content), links: linkOf(content) }));
	const edit = editOf(view);
	// In a deck of two slides, -1 gives 0, 0 gives 1, and 9 gives 2, which is the end.
	const first = Math.max(0, Math.min(request.after + 1, document.slides.length));
	const following = document.slides[first];
	// Asked before anything is inserted, because that moves the places where sections begin.
	const beginsSection = document.sections.some(({ startIndex }) => startIndex === first);
	const inserted = stored.map((slide, i) => document.insert(edit, first + i, slide));
	if (section) {
		document.setSection(edit, inserted, section);
		keepApart(document, edit, following);
	} else if (beginsSection) {
		// Where a section begins, they become its first slides.
		document.setSection(edit, inserted, following.section.value);
	}
	// Links name slides by their ids in the source, so it has to know these again after a restart.
	if (stored.some(({ links }) => links.length)) document.sources.find(staged.source)?.keepIds();
	// The next ones come behind them.
	view.selected.clear();
	view.show(inserted.at(-1)!);
	return { count: inserted.length };
}

/**
 * The text was written as if the slide were shown, so whether it is hidden has to come from beside
 * it.
 */
export function readContent({ text, isHidden }: SlideContent): StoredSlide {
	return { ...readSlide(text), isHidden };
}

/** To a slide wherever it moves. */
export function linkTo({ source, savedAt }: StagedSlides, content: SlideContent): StoredLink {
	return { unit: 'slide', source, slide: content.id, hash: hashOf(content), time: savedAt, name: '' };
}

/**
 * The hash of the whole and the id are worked out once, so all slides of one insertion share them.
 * A section's link takes the id of the new section here, since links whose id differs from their
 * slide's section no longer count.
 */
function linkMaker(
	staged: StagedSlides,
	{ link, byPosition, whole, section: original }: InsertRequest,
	section: Section | undefined,
): (content: SlideContent) => StoredLink[] {
	if (!link) return () => [];
	const wholeHash = hashOfAll(staged.slides);
	const id = section?.id ?? randomUUID();
	return (content) => {
		const plain = linkTo(staged, content);
		if (whole) return [{ ...plain, unit: 'presentation', id, wholeHash, name: whole }];
		if (original) {
			const { id: sourceSection, name } = original;
			return [{ ...plain, unit: 'section', id, wholeHash, sourceSection, name }];
		}
		const { index, name } = content;
		// An index makes the link go by place, so the id is left out. A nameless slide at index 1
		// is called "Slide 2".
		return [byPosition ? { ...plain, slide: undefined, index, name: name || `Slide ${index + 1}` } : plain];
	};
}

/** A section ends where the next one begins: slides behind a new one would belong to it. */
function keepApart(document: SlidesDocument, edit: Edit, following: Slide | undefined): void {
	const { slides, sections } = document;
	const start = following ? slides.indexOf(following) : -1;
	if (start < 0 || sections.some(({ startIndex }) => startIndex === start)) return;
	// Without a later section this is undefined, and the slice runs to the last slide.
	const end = sections.find(({ startIndex }) => startIndex > start)?.startIndex;
	const name = following!.section.value?.name.value ?? `Section ${sections.length + 1}`;
	document.setSection(edit, slides.slice(start, end), new Section(name));
}

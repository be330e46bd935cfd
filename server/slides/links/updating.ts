/** Brings into linked slides what is new in their originals. They keep their ids and places. */

import type { Edit } from '../../undo/edits';
import type { SlidesDocument } from '../SlidesDocument';
import type { SlidesView } from '../SlidesView';
import { editOf } from '../wholeSlides';
import { followed, hashOfAll, type SlideContent } from './contents';
import { linkTo, readContent } from './inserting';
import type { LinkedSlide, StoredLink } from './Links';
import type { StagedSlides } from './Sources';

/** What hasn't changed in the source stays, with all that was done to it here. */
export function updateLinks(view: SlidesView, staged: StagedSlides, { ids }: { ids: string[] }) {
	const { document } = view;
	const notUpdated: string[] = [];
	let count = 0;
	let begun: Edit | undefined;
	// The edit is begun at the first real change and then shared by all that follow. An update
	// that finds nothing new leaves no edit behind.
	const edit = () => {
		begun ??= editOf(view);
		return begun;
	};
	for (const id of ids) {
		// An id may stand for slides of another source than the staged one. Those are filtered
		// out, and the id is then reported as not updated, as it is when the original can't be
		// found.
		const linked = document.links.slidesOf(id).filter(({ link }) => link.source === staged.source);
		const found = linked.length ? followed(staged.slides, linked[0].link) : [];
		if (!found.length) notUpdated.push(id);
		else if (linked[0].link.unit !== 'slide') count += updateWhole(document, edit, linked, found, staged);
		else if (updateSlide(document, edit, linked[0], found[0], linkTo(staged, found[0]))) count++;
	}
	return { source: staged.source, count, notUpdated };
}

/**
 * Tells whether the contents were replaced. A slide that is itself unchanged but belongs to a
 * changed whole only gets the new hash of the whole in its link, and isn't counted.
 */
function updateSlide(
	document: SlidesDocument,
	edit: () => Edit,
	{ slide, link }: LinkedSlide,
	content: SlideContent,
	{ hash, time }: StoredLink,
	wholeHash?: string,
): boolean {
	const isNew = hash !== link.hash;
	if (!isNew && wholeHash === link.wholeHash) return false;
	if (isNew) document.takeOver(edit(), slide, readContent(content));
	const updated = { ...link, hash, time, wholeHash };
	document.setLinks(
		edit(),
		slide,
		slide.links.value.map((other) => (other === link ? updated : other)),
	);
	return isNew;
}

/** A section, or a presentation within this one, gets the slides that are new there, and loses those that are gone. */
function updateWhole(
	document: SlidesDocument,
	edit: () => Edit,
	linked: readonly LinkedSlide[],
	contents: readonly SlideContent[],
	staged: StagedSlides,
): number {
	const [{ slide: first, link: firstLink }] = linked;
	const wholeHash = hashOfAll(contents);
	// The hash over all contents is the same as at the last update, so no slide needs a look.
	if (wholeHash === firstLink.wholeHash) return 0;
	const section = first.section.value;
	const { slides: before } = document;
	// The slide before the whole, read before anything is inserted. It is undefined when the whole
	// begins the presentation.
	const start = before[before.indexOf(first) - 1];
	let count = 0;
	const run = contents.map((content) => {
		const link = linkTo(staged, content);
		const known = linked.find((each) => each.link.slide === content.id);
		if (known) {
			if (updateSlide(document, edit, known, content, link, wholeHash)) count++;
			return known.slide;
		}
		count++;
		const { hash, time, slide } = link;
		const links = [{ ...firstLink, slide, hash, time, wholeHash }];
		// Each new slide goes right behind the first one, so several come out reversed: with A
		// known and X and Y new, the slides stand A, Y, X while the run is A, X, Y. The check of
		// the order below then puts them right.
		return document.insert(edit(), document.slides.indexOf(first) + 1, { ...readContent(content), links });
	});
	const isOrdered = document.slides
		.filter((slide) => run.includes(slide))
		.every((slide, i) => slide === run[i]);
	if (!isOrdered) {
		const { slides } = document;
		// Without a start, indexOf gives -1 and the search begins at index 0. The end is the first
		// slide from there that isn't in the run.
		const end = slides.slice(slides.indexOf(start) + 1).find((slide) => !run.includes(slide));
		document.place(edit(), run, start, end, section);
		// If nothing else was counted, a mere change of order counts as all slides of the run.
		count ||= run.length;
	}
	// Slides that are gone from the source are removed last, since the first one may be among them
	// and the inserts above take their place from it.
	for (const { slide } of linked) if (!run.includes(slide) && document.remove(edit(), slide)) count++;
	return count;
}

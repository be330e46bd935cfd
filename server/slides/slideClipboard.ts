/** Whole slides on the clipboard: for other presentations as HTML, in which each is a section with all that is on it. */

import { escapeToken, unescapeToken } from '../../src/protocol/forms';
import { clipboardHasContents, textSelectionContent } from '../../src/protocol/input';
import { writeHtml, writePlain } from '../text/copying/html';
import type { SlidesView } from './SlidesView';
import { readSlide, type StoredSlide, writeSlides } from './stored';
import { editOf, selectedSlides } from './wholeSlides';

/** Browsers and the client add attributes. */
const SECTION = /<section\b[^>]*\bdata-slide="([^"]*)"/g;

export function copySlides(view: SlidesView): void {
	// The other two lists are emptied, so that a later paste finds one kind of content on the view
	// and not an older copy of another kind.
	view.copied = [];
	view.copiedObjects = [];
	view.copiedSlides = selectedSlides(view).map((slide) => slide.toStored());
	view.client.send(clipboardHasContents.write('true'));
}

export function sendSelectedSlides(view: SlidesView, formats: readonly string[]): void {
	const slides = selectedSlides(view).map((slide) => slide.toStored());
	// Written one by one, so that a section can be read alone. SECTION reads up to the next double
	// quote, so those within the token are written as %22.
	const asHtml = (slide: StoredSlide) =>
		`<section data-slide="${escapeToken(writeSlides([slide])).replaceAll('"', '%22')}">${writeHtml(slide.paragraphs)}</section>`;
	const asText = ({ paragraphs }: StoredSlide) => writePlain(paragraphs);
	const content = formats.map((format) => [
		format,
		slides.map(format.startsWith('text/html') ? asHtml : asText).join('\n'),
	]);
	view.client.send(textSelectionContent.write(Object.fromEntries(content)));
}

export function slidesIn(html: string): StoredSlide[] {
	return Array.from(html.matchAll(SECTION), ([, stored]) => readSlide(unescapeToken(stored) ?? ''));
}

/** Behind the slide that is shown. */
export function pasteSlides(view: SlidesView, slides: readonly StoredSlide[]): boolean {
	const { document } = view;
	// It is -1 when the view shows something that is not among the slides. That is checked before
	// `editOf`, so a refused paste makes no edit.
	const shown = document.slides.findIndex(({ id }) => id === view.part);
	if (!slides.length || shown < 0) return false;
	const edit = editOf(view);
	// One edit serves for all of them, and counting `i` up keeps their order: behind slide 1,
	// three slides go to 2, 3 and 4.
	const pasted = slides.map((slide, i) => document.insert(edit, shown + 1 + i, slide));
	view.selected.clear();
	view.show(pasted.at(-1)!);
	return true;
}

/** What people do with sections, and moving slides from one to another. Each of it is one edit. */

import type { Command } from '../messages/commands';
import type { Edit } from '../undo/edits';
import type { Slide } from './Slide';
import type { SlidesView } from './SlidesView';
import { Section } from './sections';
import { editOf, selectedSlides } from './wholeSlides';

/** Behind the slide at that index. */
export function moveSelected(
	view: SlidesView,
	{ position, intoSection }: { position: number; intoSection?: number },
): void {
	const { document } = view;
	const { slides } = document;
	const moved = selectedSlides(view);
	// The neighbours must be slides that stay, so selected ones are skipped on both sides. With A,
	// B, C, D, of which B moves to position 2, these are C and D. Position -1 leaves nothing
	// before, and the slides go to the front.
	const before = slides.slice(0, position + 1).findLast((slide) => !moved.includes(slide));
	const after = slides.slice(position + 1).find((slide) => !moved.includes(slide));
	// If all slides are selected, there is no neighbour to place them by, and their order wouldn't
	// change anyway.
	if (!moved.length || (!before && !after)) return;
	// The section is found by its first slide, before anything moves. Without a section index, or
	// with an unknown one, place gets undefined as the section.
	const start = document.sections[intoSection ?? -1]?.startIndex;
	document.place(editOf(view), moved, before, after, slides[start]?.section.value);
}

/** Of the section at an index, and that of the slide that is shown. */
type Change = (view: SlidesView, edit: Edit, slides: Slide[], index: number) => unknown;

export const sectionCommands: [name: string, run: Command<SlidesView>][] = [
	['.vyx:AddSlideSection', addSection],
	['.vyx:RemoveSlideSection', inSection(dissolve)],
	[
		'.vyx:RemoveSlideSectionAndSlides',
		inSection(({ document }, edit, slides) => {
			for (const slide of slides) document.remove(edit, slide);
		}),
	],
	['.vyx:MoveSlideSectionUp', inSection((view, edit, _slides, index) => move(view, edit, index, index - 1))],
	[
		'.vyx:MoveSlideSectionDown',
		inSection((view, edit, _slides, index) => move(view, edit, index, index + 1)),
	],
	[
		'.vyx:MoveSlideSection',
		(view, args) => {
			const { SectionIndex, NewIndex } = valuesOf(args);
			// Both indexes are checked before the edit is begun; move itself refuses those that
			// don't name a section.
			if (typeof SectionIndex !== 'number' || typeof NewIndex !== 'number') return false;
			return move(view, editOf(view), SectionIndex, NewIndex);
		},
	],
	[
		'.vyx:RenameSlideSection',
		(view, args) => {
			const { SectionIndex, Name } = valuesOf(args);
			const section = slidesIn(view, Number(SectionIndex))[0]?.section.value;
			// An unknown section has no slides and so gives no section here. An empty name is
			// refused, too.
			if (!section || typeof Name !== 'string' || !Name) return false;
			view.document.setName(editOf(view), section, Name);
			return true;
		},
	],
];

/**
 * Unwraps the arguments, so that { Name: { value: 'Intro' } } becomes { Name: 'Intro' }. Missing
 * arguments give an empty object. The values remain unchecked, and callers test their types.
 */
function valuesOf(args: unknown): Record<string, unknown> {
	const entries = Object.entries((args ?? {}) as Record<string, { value?: unknown } | undefined>);
	return Object.fromEntries(entries.map(([name, argument]) => [name, argument?.value]));
}

function slidesIn({ document }: SlidesView, index: number): Slide[] {
	// An index without a section, -1 included, gives an empty list, which callers use as their
	// test.
	const { startIndex = 0, slideCount = 0 } = document.sections[index] ?? {};
	return document.slides.slice(startIndex, startIndex + slideCount);
}

function inSection(change: Change): Command<SlidesView> {
	return (view) => {
		const at = view.document.slides.findIndex(({ id }) => id === view.part);
		// The section of the shown slide is the last that starts at or before it: with starts at 2
		// and 5, slide 4 is in section 0. Slide 1 stands before both, gives -1, and the command
		// returns false.
		const index = view.document.sections.findLastIndex(({ startIndex }) => startIndex <= at);
		const slides = slidesIn(view, index);
		// The edit is begun only if there are slides to change. A change that returns nothing
		// counts as done; only false means that it wasn't.
		return slides.length > 0 && change(view, editOf(view), slides, index) !== false;
	};
}

/** From the first selected slide to where the next section begins. */
function addSection(view: SlidesView): boolean {
	const { document } = view;
	const { slides, sections } = document;
	const start = slides.indexOf(selectedSlides(view)[0]);
	// There must be a selected slide, and a section that starts at the same slide already can't be
	// started twice.
	if (start < 0 || sections.some(({ startIndex }) => startIndex === start)) return false;
	// With 8 slides, sections at 0 and 5 and slide 2 selected first, slides 2 to 4 go into the new
	// section. Behind the last section start, it reaches to the end.
	const end = sections.find(({ startIndex }) => startIndex > start)?.startIndex ?? slides.length;
	const section = new Section(`Section ${sections.length + 1}`);
	document.setSection(editOf(view), slides.slice(start, end), section);
	return true;
}

/** Its slides join those before them. */
function dissolve(view: SlidesView, edit: Edit, slides: Slide[], index: number): void {
	// Before the first section, index - 1 finds no slides, so its slides are left without a
	// section.
	view.document.setSection(edit, slides, slidesIn(view, index - 1)[0]?.section.value);
}

function move(view: SlidesView, edit: Edit, from: number, to: number): boolean {
	const { document } = view;
	const { slides, sections } = document;
	const moved = slidesIn(view, from);
	// Moving the first section up or the last one down ends here, as there is no section at the
	// target index.
	if (!moved.length || !sections[to] || from === to) return false;
	const { startIndex, slideCount } = sections[to];
	// Down, it lands behind the section that has that place now.
	const at = to > from ? startIndex + slideCount : startIndex;
	// Section 0 with slides 0 and 1, moved to the place of section 1 with slides 2 to 4, lands at
	// 5, between slides 4 and 5. At either end one neighbour is undefined. The slides keep their
	// own section.
	document.place(edit, moved, slides[at - 1], slides[at], moved[0].section.value);
	return true;
}

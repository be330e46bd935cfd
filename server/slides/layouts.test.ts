/*
 * Takes a single slide through several layouts, with an Edit for each change, and looks at the
 * texts and places of its objects. Each step starts from the boxes that the one before has left,
 * so their order matters. In between, the deck is written and opened again.
 */
import { expect, test } from 'vitest';
import type { Edit } from '../undo/edits';
import { assignLayout } from './layouts';
import type { Slide } from './Slide';
import { SlidesDocument } from './SlidesDocument';

const open = (file: string) => new SlidesDocument('presentation', 'deck.slides', file, () => 1);

/** The texts of a slide, from back to front. */
const texts = ({ objects }: Slide) =>
	objects.objects.map(({ text }) => text?.paragraphs.map((paragraph) => paragraph.text).join('/'));

test('a slide is divided, what was written goes along, and it all comes back by one undo', () => {
	const deck = open('# Title\nBody\nMore');
	const [slide] = deck.slides;
	const divide = (layout: number): Edit => {
		const edit = {};
		assignLayout(edit, slide, layout);
		deck.setMasterParts(edit, slide, { layout });
		return edit;
	};
	const halved = divide(3);
	expect(texts(slide)).toEqual(['Title', 'Body/More', '']);
	const [title, left, right] = slide.objects.objects.map(({ drawing }) => drawing.entry);
	// The title takes the upper 1300 twips of the room, and the areas begin 300 below it.
	expect(title.y! + title.height!).toBeLessThanOrEqual(left.y!);
	expect(left.x! + left.width!).toBeLessThan(right.x!);
	// Nothing else shows where the empty one is.
	expect([title, left, right].map(({ aids }) => aids?.length)).toEqual([undefined, undefined, 1]);

	const quartered = divide(18);
	expect(texts(slide)).toEqual(['Title', 'Body/More', '', '', '']);
	const [stored] = open(deck.write()).slides;
	expect([texts(stored), stored.layoutNumber]).toEqual([texts(slide), 18]);
	// Layout 1 names no areas, but a written box makes it keep one over all the room below the
	// title. The three empty boxes go.
	divide(1);
	expect(texts(slide)).toEqual(['Title', 'Body/More']);

	const latest = divide(0);
	expect(slide.layoutNumber).toBe(0);
	for (const edit of [latest, quartered, halved]) deck.setUndone(edit, true);
	expect(texts(slide)[0]).toBe('Title/Body/More');
});

/*
 * Checks moving, undoing and sections on a real SlidesDocument made from a short text of four
 * slides. Each test opens its own deck, changes it through place, remove and setUndone, and
 * compares the resulting order or sections. Edits that are undone later are kept in a variable;
 * the others are passed as fresh objects.
 */
import { expect, test } from 'vitest';
import type { Edit } from '../undo/edits';
import { SlidesDocument } from './SlidesDocument';

const FILE = ['one', 'two', 'three', 'four'].map((text) => `# ${text}`).join('\n---\n');

function open(file = FILE): SlidesDocument {
	return new SlidesDocument('presentation', 'deck.slides', file, () => 1);
}

/**
 * The order is read from the first paragraph of each slide, and sections as name, start and count.
 */
const order = ({ slides }: SlidesDocument) => slides.map(({ text }) => text.paragraphs[0].text).join(' ');
const sections = ({ sections }: SlidesDocument) =>
	sections.map(({ name, startIndex, slideCount }) => `${name} ${startIndex}+${slideCount}`).join();

test('slides move, also again and again into the same gap, and each move is undone by itself', () => {
	const deck = open();
	const [one, two, three, four] = deck.slides;
	const first: Edit = {};
	deck.place(first, [one], four);
	expect(order(deck)).toBe('two three four one');
	for (let i = 0; i < 100; i++) {
		deck.place({}, [three], two, four);
		deck.place({}, [two], undefined, three);
	}
	deck.place({}, [four, two], three, one);
	expect(order(deck)).toBe('three four two one');
	// Only the first move is undone: one returns to the front, while the later moves of the others
	// remain.
	deck.setUndone(first, true);
	expect(order(deck)).toBe('one three four two');
	deck.setUndone(first, false);
	expect(order(deck)).toBe('three four two one');
});

test('two slides that an undo has brought to the same place have room between them', () => {
	const deck = open();
	const [one, two, three, four] = deck.slides;
	const taken: Edit = {};
	deck.place(taken, [three], one, two);
	deck.setUndone(taken, true);
	deck.place({}, [four], one, two);
	// Both slides were put halfway between one and two, so redoing the first move brings them to
	// the same place. Which of them comes first is left open below.
	deck.setUndone(taken, false);
	const [, before, after] = deck.slides;
	expect([before, after]).toEqual(expect.arrayContaining([three, four]));
	deck.place({}, [two], before, after);
	expect(deck.slides).toEqual([one, before, two, after]);
});

test('sections are kept with the file, and follow their slides', () => {
	// The section begins at the second slide, so the first one belongs to none.
	const deck = open(FILE.replace('---\n# two', '--- section=The%20start\n# two'));
	expect(sections(deck)).toBe('The start 1+3');
	const [one, two] = deck.slides;
	// Standing behind two, slide one now counts as part of that section.
	deck.place({}, [one], two, deck.slides[2]);
	expect(sections(deck)).toBe('The start 0+4');
	deck.remove({}, two);
	expect(sections(deck)).toBe('The start 0+3');
	// Writing and opening again must keep the section, although the slide that named it in the
	// file was removed.
	expect(sections(open(deck.write()))).toBe('The start 0+3');
});

/*
 * Checks how objects on slides keep up when the slide size changes, or when they move between
 * presentations of different sizes. The first two tests work on a document directly: resize it,
 * insert or remove around that, undo, and compare places or written files. The third goes through
 * joined views, because selecting, writing a selection as HTML and pasting it need one. Expected
 * places are matrices whose first and fourth values are width and height and whose last two are
 * the left and top edge.
 */
import { expect, test } from 'vitest';
import { objectsIn, pasteObjects, writeSelection } from '../objects/commands/clipboard';
import { selectedIn } from '../objects/commands/selected';
import { SlidesDocument } from './SlidesDocument';

const DECK = `# One
--- objects
{"id":2,"kind":"text"}
{"id":3,"kind":"picture","transform":[1000,0,0,500,7420,4205],"picture":{"file":"data:,"}}
---
# Two
`;
const open = (file: string) => new SlidesDocument('presentation', 'deck.slides', file, () => 1);

test('a presentation gets slides of another size, which bring what is on them, and is stored so', () => {
	const deck = open(DECK);
	// Taken before the resize, as undoing it must give back exactly this file.
	const before = deck.write();
	const edit = {};
	deck.resize(edit, { width: 14400, height: 10800 });
	const places = ({ slides, master }: SlidesDocument) =>
		[...slides.map(({ objects }) => objects.objects), master.objects.objects.slice(1)].map((objects) =>
			objects.map(({ fields }) => fields.transform?.map(Math.round)),
		);
	// The scales are 14400 / 15840 = 0.909 across and 10800 / 8910 = 1.212 down. The text
	// stretches by both, so 14040 by 7110 becomes 12764 by 8618. The picture takes the smaller one
	// for both sides and moves down by (10800 - 0.909 * 8910) / 2 = 1350, which puts its top at
	// 3823 + 1350 = 5173.
	const [[text, picture], [other], [accent]] = places(deck);
	expect(text).toEqual([12764, 0, 0, 8618, 818, 1091]);
	expect(other).toEqual(text);
	// In the middle, and in its proportions.
	expect(picture).toEqual([909, 0, 0, 455, 6745, 5173]);
	// As high as the slide, so it stretches with it instead of keeping its proportions.
	expect(accent).toEqual([218, 0, 0, 10800, 0, 0]);

	const added = deck.insert({}, 2, { isHidden: false, paragraphs: [{ style: 'text', runs: [] }] });
	// Made for the new size and not scaled to it: 14400 and 10800, less 900 on either side.
	expect(added.objects.text.fields.transform).toEqual([12600, 0, 0, 9000, 900, 900]);
	// From a presentation with slides of the usual size.
	const pasted = deck.insert({}, 3, open(DECK).slides[0].toStored());
	expect(pasted.objects.objects.map(({ fields }) => fields.transform?.map(Math.round))).toEqual([
		text,
		picture,
	]);
	// An entry in `removed` takes the slide out of what is written. Both inserted slides have to
	// go this way before the file can equal `before` again.
	pasted.removed.push({});
	const again = open(deck.write());
	expect([again.slideSize.value, places(again)]).toEqual([deck.slideSize.value, places(deck)]);

	added.removed.push({});
	expect(deck.setUndone(edit, true)).toBeUndefined();
	expect(deck.write()).toBe(before);
});

test('what was deleted comes back as if it had been there when the slides got another size', () => {
	const tied =
		'{"id":4,"kind":"connector","tiedToAtEnd":3,"routing":{"kind":"one","lineDeltas":[],"nodeDistances":[],"tieAtStart":{"x":900,"y":900},"tieAtEnd":{"bestVertex":true}}}';
	// The connector stands on the first slide and ends at object 3, the picture.
	const deck = open(DECK.replace('---\n# Two', `${tied}\n---\n# Two`));
	const [slide, other] = deck.slides;
	const entries = ({ slides }: SlidesDocument) =>
		slides.flatMap(({ objects }) => objects.objects.map(({ drawing }) => drawing.entry));
	const [edits, size] = [[{}, {}, {}], { width: 14400, height: 10800 }];
	// The measure for the rest: the same deck, resized with nothing deleted.
	const whole = open(deck.write());
	whole.resize({}, size);
	const [, picture, connector] = slide.objects.objects;
	slide.objects.remove(edits[0], picture);
	slide.objects.remove(edits[1], connector);
	deck.remove(edits[2], other);
	deck.resize({}, size);
	// The picture comes back before the connector that is tied to it, and the second slide last.
	// All three edits precede the resize, which itself stays in force.
	for (const edit of edits) deck.setUndone(edit, true);
	expect(entries(deck)).toEqual(entries(whole));
});

test('objects from larger slides come whole onto smaller ones, and those from slides alike stay where they were', () => {
	const shape = (id: number, x: number, y: number) =>
		`{"id":${id},"kind":"shape","transform":[3000,0,0,2000,${x},${y}]}`;
	const large = open(
		`One\n--- objects\n${[shape(3, 11000, 6000), shape(4, 1000, 6000), shape(5, 7500, -500)].join('\n')}\n`,
	);
	// Twice as large, with all that is on them.
	large.resize({}, { width: 31680, height: 17820 });
	// The clients take no messages; what counts is the state of the views.
	const [from, to] = [large, open(DECK)].map((deck) => deck.join({ send() {}, sendBinary() {} }, 'Ada'));
	const pasted = (view: typeof to, ...ids: number[]) => {
		from.objectSelection.select(ids);
		pasteObjects(view, objectsIn(writeSelection(selectedIn(from)!, 'text/html')));
		return view.objectSelection.objects.map(({ fields }) => fields.transform?.map(Math.round));
	};
	// Doubled, object 3 is 6000 by 4000 at 22000, 12000. It keeps that size and is moved in to the
	// nearest edges: 15840 - 6000 = 9840 and 8910 - 4000 = 4910.
	expect(pasted(to, 3)).toEqual([[6000, 0, 0, 4000, 9840, 4910]]);
	expect(pasted(to, 5)).toEqual([[6000, 0, 0, 4000, 9840, 0]]);
	// There is no room for both as they are.
	expect(pasted(to, 3, 4)).toEqual([
		[3655, 0, 0, 2437, 12185, 6473],
		[3655, 0, 0, 2437, 0, 6473],
	]);
	// From 15000, -1000 it moves by 400 both ways, and may still stick out at the top.
	expect(pasted(from, 5)).toEqual([[6000, 0, 0, 4000, 15400, -600]]);
});

/*
 * Checks which fields a crop between two page corners gives, and how a crop is undone and redone
 * after a later edit has moved the picture.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { SlidesDocument } from '../slides/SlidesDocument';
import { croppedBetween } from './kinds/pictures';

function openSample() {
	const file = readFileSync('samples/shapes.slides', 'utf8');
	const deck = new SlidesDocument('presentation', 'a.slides', file, () => 1);
	const { objects: page } = deck.slides[3];
	/** 2160 by 1440 at (900, 2200), and one like it beside it that is mirrored from left to right. */
	const [picture, mirrored] = [58, 60].map((id) => page.find([id])[0]);
	return { deck, page, picture, mirrored };
}

test('what lies between two corners shows, also of a mirrored picture', () => {
	const { picture, mirrored } = openSample();
	const at = (x: number, y: number) => ({ x, y });
	// The left corner lies 540 twips inside the picture's edge at 900, and 540 / 2160 = 0.25.
	expect(croppedBetween(picture.fields, at(1440, 2200), at(3060, 3640))).toMatchObject({
		transform: [1620, 0, 0, 1440, 1440, 2200],
		picture: { cropLeft: expect.closeTo(0.25), cropRight: 0, cropTop: 0, cropBottom: 0 },
	});
	// Cut at its left on the page, a mirrored picture loses the right of its file.
	const { picture: cropped } = croppedBetween(mirrored.fields, at(6160, 2200), at(7780, 3640))!;
	expect(cropped).toMatchObject({ cropLeft: 0, cropRight: expect.closeTo(0.25), mirror: 1 });
	// These corners span the whole picture, so no change comes back.
	expect(croppedBetween(picture.fields, at(3060, 3640), at(900, 2200))).toBeUndefined();
	expect(croppedBetween(picture.fields, at(9000, 9000), at(9500, 9500))).toBeUndefined();
});

test('a crop that is taken back leaves the picture in its size, where others have moved it', () => {
	const { deck, page, picture } = openSample();
	// The object itself identifies the edit, so undoing needs this same one.
	const crop = {};
	page.change(crop, picture, croppedBetween(picture.fields, { x: 1440, y: 2200 }, { x: 3060, y: 3640 })!);
	page.change({}, picture, { transform: [1620, 0, 0, 1440, 5440, 4200] });
	deck.setUndone(crop, true);
	// The move by (4000, 2000) stays, and the left edge returns to 5440 - 540 = 4900.
	expect(picture.fields.transform!.map(Math.round)).toEqual([2160, 0, 0, 1440, 4900, 4200]);
	deck.setUndone(crop, false);
	expect(picture.fields.transform).toEqual([1620, 0, 0, 1440, 5440, 4200]);
});

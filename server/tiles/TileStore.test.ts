/*
 * Compares the tiles that one document keeps through a chain of edits with those of a document
 * newly opened from the same paragraphs, so that a tile left stale shows as a difference.
 */
import { expect, test } from 'vitest';
import { readPlain } from '../text/copying/html';
import { TextDocument } from '../text/TextDocument';
import { Mark, type Paragraph } from '../text/TextModel';

/**
 * Four columns by nine rows: index 7 is column 3 of row 1, at 11520 and 3840 twips.
 */
function picturesOf({ tiles }: TextDocument): Uint8Array[] {
	const size = { part: '0', width: 256, height: 256, tilewidth: 3840, tileheight: 3840 };
	return Array.from(
		{ length: 4 * 9 },
		(_, i) => tiles.tileAt({ ...size, tileposx: (i % 4) * 3840, tileposy: (i >> 2) * 3840 }).keyframe,
	);
}

test('after each change every tile looks as in a document that is opened now', () => {
	const open = (paragraphs: readonly Paragraph[]) => new TextDocument('test', paragraphs, () => 1);
	// The first page is nearly full.
	const document = open(readPlain(Array(27).fill('The quick brown fox').join('\n')));
	const { text } = document;
	const at = (paragraph: number, offset: number) => ({ paragraph, offset });
	// Shared by a removal and the step that undoes it.
	const edit = {};
	const changes = [
		() => text.insert({}, at(3, 4), readPlain('very ')),
		() => text.format({}, at(4, 4), at(5, 9), Mark.underline, true),
		() => text.insert({}, at(26, 19), readPlain('\n\n\nA new page')),
		() => text.remove(edit, at(2, 3), at(8, 3)),
		() => text.setUndone(edit, true),
		() => text.remove({}, at(20, 0), text.end),
	];
	for (const change of changes) {
		// Fills the store before the change, or there would be no old tile to leave behind.
		picturesOf(document);
		change();
		expect(picturesOf(document)).toEqual(picturesOf(open(text.paragraphs)));
	}
});

/*
 * Runs selectText on a bare element with given markup and checks which letters end up in the
 * page's search highlight. The table covers repeated words, paragraphs, line ends and places that
 * don't exist. The highlight registry belongs to the page, so it is cleared after each case.
 */
import { expect, test } from 'vitest';
import type { CommentReport } from '../../../protocol/comments';
import type { Comment } from '../Comment';
import { clearSearchHit, searchHit } from './searchHit';

/** What is marked, and how many letters stand before it. */
async function markedIn(
	markup: string,
	report: Partial<CommentReport>,
): Promise<[string, number] | undefined> {
	const text = document.createElement('div');
	text.innerHTML = markup;
	document.body.replaceChildren(text);
	// As much of a list as selectText reaches for; selecting and scrolling do nothing here.
	const list = {
		isCardShown: () => true,
		select() {},
		scrollCommentIntoView() {},
		scrollDocumentToShow() {},
		map: { _docLayer: { isTavlo: () => false } },
	};
	const card = { list, elements: { text } } as unknown as Comment;
	await searchHit.selectText.call(card, report as CommentReport);
	const [range] = (CSS.highlights.get('comment-search-hit') ?? []) as Iterable<Range>;
	if (!range) return undefined;
	// Counts text alone, no tags or paragraph breaks: before the second 'two' of the later
	// paragraph stand 'one' and 'two ', thus 7.
	const before = document.createRange();
	before.setStart(text, 0);
	before.setEnd(range.startContainer, range.startOffset);
	return [range.toString(), before.toString().length];
}

// Occurrences count from 0. 'past the end' doesn't contain its word, so letters 2 to 9 are tried,
// and 9 exceeds the 3 there are.
test.each([
	['the third of several', 'ab  ab ab', '0,0,0,0', 'ab', 2, ['ab', 7]],
	['one that begins in another', 'aaaa', '0,0,0,0', 'aa', 1, ['aa', 1]],
	['an address', 'see <b>it</b> at www.example.com', '0,90,0,97', 'example', 0, ['example', 14]],
	['in a later paragraph', 'one<div><br></div><div>two two</div>', '2,0,2,3', 'two', 1, ['two', 7]],
	['in a later line', 'one\ntwo', '1,0,1,3', 'two', 0, ['two', 4]],
	['across paragraphs', '<p>one</p><p>two</p>', '0,2,1,1', 'e t', 0, ['et', 2]],
	['nowhere', 'one', '4,0,4,2', 'one', 0, undefined],
	['past the end', 'one', '0,2,0,9', 'two', 0, undefined],
])('a search marks %s', async (_name, markup, searchSelection, searchText, searchOccurrence, marked) => {
	expect(await markedIn(markup, { searchSelection, searchText, searchOccurrence })).toEqual(marked);
	clearSearchHit();
});

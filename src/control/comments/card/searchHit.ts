/** What a search has found in a comment is marked there, and brought into sight. The keyboard stays where it is. */

import { markLinks } from '../../../app/interface/links';
import type { CommentReport } from '../../../protocol/comments';
import { findNodeAtOffset } from '../../editable/offsets';
import type { Comment } from '../Comment';

/** The page's mark; there is one such on the page. */
const HIGHLIGHT = 'comment-search-hit';

interface Paragraph {
	/** Where it begins in all the text. */
	start: number;
	text: string;
}

export const searchHit = {
	async selectText(this: Comment, report: CommentReport): Promise<void> {
		clearSearchHit();
		const { list } = this;
		if (!list.isCardShown(this)) return;
		const { text } = this.elements;
		// They put some of the text into other places of the page.
		await markLinks(text);
		const range = rangeOf(text, report);
		if (!range || !('highlights' in CSS)) return;
		CSS.highlights.set(HIGHLIGHT, new Highlight(range));
		list.select(this);
		list.scrollCommentIntoView(this);
		const [hit, view] = [range, text].map((place) => place.getBoundingClientRect());
		if (hit.top < view.top || hit.bottom > view.bottom) {
			text.scrollTop += hit.top - view.top - (view.height - hit.height) / 2;
		}
		if (!list.map._docLayer.isTavlo()) list.scrollDocumentToShow(range.getBoundingClientRect());
	},
};

export function clearSearchHit(): void {
	if ('highlights' in CSS) CSS.highlights.delete(HIGHLIGHT);
}

/**
 * The engine counts letters as it has them, and an address may show as another text. So what was searched for counts,
 * and the letters only for a hit that goes on in another paragraph.
 */
function rangeOf(element: HTMLElement, report: CommentReport): Range | undefined {
	const { searchSelection = '', searchText = '', searchOccurrence = 0 } = report;
	const [startParagraph, startIndex, endParagraph, endIndex] = searchSelection.split(',').map(Number);
	const paragraphs = paragraphsIn(element);
	const [first, last] = [paragraphs[startParagraph], paragraphs[endParagraph]];
	if (!first || !last) return undefined;
	let found = -1;
	if (searchText && first === last) {
		for (let at = 0; at <= searchOccurrence; at++) {
			found = first.text.indexOf(searchText, found + 1);
			if (found < 0) break;
		}
	}
	const [from, to] = found < 0 ? [startIndex, endIndex] : [found, found + searchText.length];
	if (!(from >= 0 && from <= first.text.length && to >= 0 && to <= last.text.length)) return undefined;
	const range = document.createRange();
	range.setStart(...findNodeAtOffset(element, first.start + from));
	range.setEnd(...findNodeAtOffset(element, last.start + to));
	return range;
}

/** By line ends in plain text, and by the elements of formatted text. */
function paragraphsIn(element: HTMLElement): Paragraph[] {
	const paragraphs: Paragraph[] = [{ start: 0, text: '' }];
	let length = 0;
	const begin = () => paragraphs.push({ start: length, text: '' });
	const beginUnlessEmpty = () => paragraphs.at(-1)!.text && begin();
	const visit = (node: Node) => {
		if (node instanceof Text) {
			for (const [at, line] of node.data.split('\n').entries()) {
				if (at > 0) {
					length++;
					begin();
				}
				paragraphs.at(-1)!.text += line;
				length += line.length;
			}
			return;
		}
		if (node.nodeName === 'BR') begin();
		const isBlock = /^(P|DIV|LI|H\d|BLOCKQUOTE)$/.test(node.nodeName);
		if (isBlock) beginUnlessEmpty();
		for (const child of node.childNodes) visit(child);
		if (isBlock && node.nextSibling) beginUnlessEmpty();
	};
	for (const child of element.childNodes) visit(child);
	return paragraphs;
}

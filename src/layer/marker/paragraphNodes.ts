/** What the paragraph that screen readers read consists of: text, formats, comments, pictures and lines. */

import { _ } from '../../core/translate';
import type { CommentAnchor, PictureAnchor, TextFormat } from '../../protocol/accessibility';
import type { InlineElements } from '../tile/notices/inlineElements';
import type { A11yTextInput } from './A11yTextInput';
import { describeComment, listOf } from './descriptions';
import { START } from './TextInput';

/** Stands in a text for what isn't text. */
const OBJECT = '\ufffc';

export const paragraphNodes = {
	/** The text with its formats, and an element for each picture and for each comment on a place. */
	_createNodes(this: A11yTextInput, text: string, { formats, comments, images }: InlineElements): Node[] {
		const pictures = listOf<PictureAnchor>(images);
		const elements = [
			...pictures.map((picture) => ({
				start: picture.position,
				end: picture.end ?? picture.position,
				element: this._createPicture(text, picture),
			})),
			...listOf<CommentAnchor>(comments).map((comment) => ({
				start: comment.anchor ?? 0,
				end: comment.end,
				element: this._createCommentAnchor(text, comment, pictures),
			})),
		].sort((a, b) => a.start - b.start);
		const nodes: Node[] = [];
		let position = 0;
		for (const { start, end, element } of elements) {
			if (!element || start < position) continue;
			nodes.push(...this._createFormatNodes(text, position, start, listOf(formats)), element);
			position = end;
		}
		return [...nodes, ...this._createFormatNodes(text, position, text.length, listOf(formats))];
	},

	_createPicture(
		this: A11yTextInput,
		text: string,
		{ position, end = position, name }: PictureAnchor,
	): HTMLElement {
		const element = document.createElement('span');
		element.contentEditable = 'false';
		element.role = 'img';
		element.ariaLabel = name || _('Picture');
		element.textContent = text.slice(position, end);
		if (end === position) element.dataset.anchoredAt = String(position);
		return element;
	},

	/** Nothing for a comment on a stretch of text, or where a picture stands. */
	_createCommentAnchor(
		this: A11yTextInput,
		text: string,
		{ id, anchor, end }: CommentAnchor,
		images: { position: number }[],
	): HTMLElement | null {
		if (anchor === undefined || end !== anchor + 1 || text[anchor] !== OBJECT) return null;
		if (images.some(({ position }) => position === anchor)) return null;
		const element = document.createElement('span');
		element.contentEditable = 'false';
		element.role = 'img';
		element.ariaRoleDescription = _('Comment');
		element.ariaLabel = describeComment(this._comments.get(id));
		element.dataset.commentAnchor = id;
		element.textContent = OBJECT;
		return element;
	},

	/** The text between two places. Of formats that overlap, the first one counts. */
	_createFormatNodes(
		this: A11yTextInput,
		text: string,
		start: number,
		end: number,
		formats: TextFormat[],
	): Node[] {
		const nodes: Node[] = [];
		let position = start;
		for (const format of formats) {
			const from = Math.max(start, Number.parseInt(String(format.start), 10));
			const to = Math.min(end, Number.parseInt(String(format.end), 10));
			if (!(from >= position && from < to)) continue;
			if (from > position) nodes.push(new Text(text.slice(position, from)));
			nodes.push(this._createFormatElement(format, text.slice(from, to)));
			position = to;
		}
		if (position < end) nodes.push(new Text(text.slice(position, end)));
		return nodes;
	},

	_createFormatElement(
		this: A11yTextInput,
		{ bold, italic, underline }: TextFormat,
		text: string,
	): HTMLElement {
		const element = document.createElement('span');
		if (bold) element.style.fontWeight = 'bold';
		if (italic) element.style.fontStyle = 'italic';
		if (underline) element.style.textDecoration = 'underline';
		element.textContent = text;
		return element;
	},
};

/**
 * Gives the text the lines that it has in the document, for those who read line by line. The area is narrower than
 * any word, so the browser breaks the text wherever it may.
 */
export function breakLines(paragraph: HTMLElement, starts: unknown): void {
	for (const start of listOf<number>(starts).sort((a, b) => b - a)) {
		const texts = document.createTreeWalker(paragraph, NodeFilter.SHOW_TEXT);
		let offset = Number(start) + START.length;
		while (texts.nextNode()) {
			const text = texts.currentNode as Text;
			if (offset <= text.length) {
				if (offset < text.length) text.splitText(offset);
				text.after(document.createElement('wbr'));
				break;
			}
			offset -= text.length;
		}
	}
}

export function isLineEnd(node: Node | null, offset: number): boolean {
	return node instanceof Text && offset === node.length && node.nextSibling?.nodeName === 'WBR';
}

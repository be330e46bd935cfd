/** Markdown that comes from outside, as it stands in the panel: what it has of markup shows as text, and nothing loads. */

import { Marked, type Tokens } from 'marked';
import { markLinks } from '../../../app/interface/links';
import { QFUtil } from '../../../app/QFUtil';
import { cellReference } from './cellLinks';

const escapeMarkup = (text: string) =>
	text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

const marked = new Marked({
	gfm: true,
	breaks: true,
	renderer: {
		// Markdown has no underlines of its own.
		html: ({ text }) => (/^<(?:br\s*\/?|\/?u)>$/i.test(text.trim()) ? text.trim() : escapeMarkup(text)),
		image: ({ text }) => escapeMarkup(text),
		link(link: Tokens.Link): string | false {
			const target = /^cell:\/\//i.test(link.href) ? link.href.slice(7) : link.href;
			const cell = cellReference(target);
			const label = this.parser.parseInline(link.tokens);
			if (!cell) return target === link.href ? false : label;
			return `<span class="aichat-cell-ref" role="link" tabindex="0" data-cell="${escapeMarkup(cell)}">${label}</span>`;
		},
	},
});

export function renderMarkdown(text: string): HTMLElement {
	const element = document.createElement('div');
	element.innerHTML = QFUtil.sanitize(marked.parse(text.trim(), { async: false }));
	void markLinks(element);
	return element;
}

/** An answer may stand in a code block as a whole. */
export function stripCodeFences(text: string): string {
	const inner = /^```(?:markdown|md)?[^\S\n]*\n([\s\S]*?)\n```\s*$/.exec(text.trim());
	return inner ? inner[1] : text.trim();
}

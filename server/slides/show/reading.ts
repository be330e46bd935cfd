/** What screen readers say of a slide in a show, as markup. */

import { escapeMarkup } from '../../markup';
import type { Slide } from '../Slide';

/** The titles as headings, all else as items of a list. Nothing where nobody has written. */
export function readingOf({ objects }: Slide): string | undefined {
	const paragraphs = objects.objects.flatMap(({ text }) => text?.paragraphs ?? []);
	const lines = paragraphs
		.filter(({ text }) => text.trim())
		.map(({ style, text }) => {
			const tag = style === 'title' ? 'h1' : 'li';
			return `<${tag}>${escapeMarkup(text)}</${tag}>`;
		});
	return lines.join('') || undefined;
}

/*
 * Compares list items and paragraphs of an answer with the choices on offer and turns those that
 * match into buttons.
 */
import { h } from '../../../dom/markup';

/** "1. Introduction" and "1.Introduction" are the same heading. */
const plain = (heading: string) =>
	heading
		.trim()
		.replace(/^\d+(?:\.\d+)*\.?\s*/, '')
		.toLowerCase()
		.replace(/\s+/g, ' ');

/** Headings that an answer lists become buttons, which choose them. */
export function markChoices(
	answer: HTMLElement,
	choices: readonly { label: string }[],
	choose: (label: string) => void,
): void {
	// If two choices come to the same plain heading, the later one wins.
	const labels = new Map(choices.map(({ label }) => [plain(String(label)), String(label)]));
	for (const item of answer.querySelectorAll('li, p')) {
		// Nested lists and paragraphs are left out, so an item matches by its own line, not by its
		// subheadings.
		const own = [...item.childNodes].filter(
			(node) => !(node instanceof Element && node.matches('ul, ol, p')),
		);
		const label = labels.get(plain(own.map(({ textContent }) => textContent).join('')));
		if (!label) continue;
		const link = (
			<button type="button" class="ui-link aichat-choice-link" onClick={() => choose(label)} />
		) as HTMLElement;
		// The button goes in first, then takes over the nodes, which keeps their formatting.
		item.prepend(link);
		link.append(...own);
	}
}

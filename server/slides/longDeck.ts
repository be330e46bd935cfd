/** Makes the long sample: a presentation of 40 slides, the same every time. */

import { writeLongText } from '../text/files/longText';

const SLIDES = 40;

export function writeLongDeck(): string {
	const sentences = writeLongText().match(/[A-Z][^.#]{40,200}\./g)!;
	return Array.from({ length: SLIDES }, (_, i) => {
		const lines = sentences.slice(i * 3, i * 3 + 3);
		return `# Slide ${i + 1}\n${lines.join('\n')}\n`;
	}).join('---\n');
}

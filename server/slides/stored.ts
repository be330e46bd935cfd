/**
 * The form in which presentations and drawings are stored: the texts of their slides, written as texts are, with
 * a line "---" between them, or "--- hidden" before a slide that a show leaves out.
 */

import { readStored, writeStored } from '../text/stored';
import type { Paragraph } from '../text/TextModel';

export interface StoredSlide {
	isHidden: boolean;
	paragraphs: readonly Paragraph[];
}

export function readSlides(file: string): StoredSlide[] {
	const whole = /^---( hidden)?\n/.test(file) ? file : `---\n${file}`;
	const slides = whole.split(/^---(?=(?: hidden)?$)/m).slice(1);
	return slides.map((slide) => {
		const [, mark, text] = /^(.*)\n?([\s\S]*)$/.exec(slide)!;
		return { isHidden: mark !== '', paragraphs: readStored(text) };
	});
}

export function writeSlides(slides: readonly StoredSlide[]): string {
	return slides
		.map(({ isHidden, paragraphs }, i) => {
			const line = isHidden ? '--- hidden\n' : i ? '---\n' : '';
			return line + writeStored(paragraphs).replace(/^-(?=--( hidden)?$)/gm, '&#45;');
		})
		.join('');
}

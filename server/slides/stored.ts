/**
 * The form in which presentations and drawings are stored: the texts of their slides, written as texts are, with
 * a line "---" between them. The line before a slide says "--- hidden" when a show leaves it out, and names the
 * picture behind the text: "--- background=data:image/png;base64,…".
 */

import { characterAt, pictureOf } from '../text/pictures';
import { readStored, writeStored } from '../text/stored';
import type { Paragraph } from '../text/TextModel';

export interface StoredSlide {
	isHidden: boolean;
	/** The character of a picture. */
	background?: string;
	paragraphs: readonly Paragraph[];
}

/** What may stand in the line before a slide. */
const MARKS = '(?: hidden)?(?: background=\\S+)?';

export function readSlides(file: string): StoredSlide[] {
	const whole = new RegExp(`^---${MARKS}\n`).test(file) ? file : `---\n${file}`;
	const slides = whole.split(new RegExp(`^---(?=${MARKS}$)`, 'm')).slice(1);
	return slides.map((slide) => {
		const [, marks, text] = /^(.*)\n?([\s\S]*)$/.exec(slide)!;
		const [, address] = /background=(\S+)/.exec(marks) ?? [];
		return {
			isHidden: marks.startsWith(' hidden'),
			background: address && characterAt(address),
			paragraphs: readStored(text),
		};
	});
}

export function writeSlides(slides: readonly StoredSlide[]): string {
	return slides
		.map(({ isHidden, background, paragraphs }, i) => {
			const picture = pictureOf(background ?? '');
			const marks = (isHidden ? ' hidden' : '') + (picture ? ` background=${picture.address}` : '');
			const line = marks || i ? `---${marks}\n` : '';
			return line + writeStored(paragraphs).replace(new RegExp(`^-(?=--${MARKS}$)`, 'gm'), '&#45;');
		})
		.join('');
}

/**
 * The form in which presentations and drawings are stored: the texts of their slides, written as texts are, with
 * a line "---" between them. The line before a slide says "--- hidden" when a show leaves it out, and names the
 * picture behind the text: "--- background=data:image/png;base64,…". A slide's notes follow it after a
 * line "--- notes".
 */

import { characterAt, pictureOf } from '../text/pictures';
import { readStored, writeStored } from '../text/stored';
import type { Paragraph } from '../text/TextModel';

export interface StoredSlide {
	isHidden: boolean;
	/** The character of a picture. */
	background?: string;
	paragraphs: readonly Paragraph[];
	notes?: readonly Paragraph[];
}

/** What may stand in the line before a slide, or before its notes. */
const MARKS = '(?: notes|(?: hidden)?(?: background=\\S+)?)';

export function readSlides(file: string): StoredSlide[] {
	const whole = new RegExp(`^---${MARKS}\n`).test(file) ? file : `---\n${file}`;
	const slides: StoredSlide[] = [];
	for (const piece of whole.split(new RegExp(`^---(?=${MARKS}$)`, 'm')).slice(1)) {
		const [, marks, text] = /^(.*)\n?([\s\S]*)$/.exec(piece)!;
		const [, address] = /background=(\S+)/.exec(marks) ?? [];
		const background = address && characterAt(address);
		const paragraphs = readStored(text);
		const slide = slides.at(-1);
		if (marks === ' notes' && slide) slide.notes = paragraphs;
		else slides.push({ isHidden: marks.startsWith(' hidden'), background, paragraphs });
	}
	return slides;
}

export function writeSlides(slides: readonly StoredSlide[]): string {
	return slides
		.map(({ isHidden, background, paragraphs, notes }, i) => {
			const picture = pictureOf(background ?? '');
			const marks = (isHidden ? ' hidden' : '') + (picture ? ` background=${picture.address}` : '');
			const line = marks || i ? `---${marks}\n` : '';
			return line + writeText(paragraphs) + (notes ? `--- notes\n${writeText(notes)}` : '');
		})
		.join('');
}

function writeText(paragraphs: readonly Paragraph[]): string {
	return writeStored(paragraphs).replace(new RegExp(`^-(?=--${MARKS}$)`, 'gm'), '&#45;');
}

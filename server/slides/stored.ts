/**
 * The form in which presentations and drawings are stored: the texts of their slides, written as texts are, with
 * a line "---" between them. The line before a slide says "--- hidden" when a show leaves it out, and names the
 * picture behind the text: "--- background=data:image/png;base64,…". How the slide comes in a show, and its text on
 * it, follows: "--- transition=wipe duration=2 animation=zoom". A slide's notes follow it after a line "--- notes", and
 * behind a line "--- objects" what else stands on it, a line of JSON for each. What these do in a show follows behind
 * "--- effects" in the same way.
 */

import type { StoredEffect, StoredObject } from '../objects/fields';
import { readEffectLines, readObjects, writeObjects } from '../objects/stored';
import { characterAt, pictureOf } from '../text/pictures';
import { readStored, writeStored } from '../text/stored';
import type { Paragraph } from '../text/TextModel';
import { readEffects, type SlideEffects } from './effects';

export interface StoredSlide {
	isHidden: boolean;
	/** The character of a picture. */
	background?: string;
	effects?: SlideEffects;
	paragraphs: readonly Paragraph[];
	notes?: readonly Paragraph[];
	objects?: readonly StoredObject[];
	/** What the objects do in a show. */
	motions?: readonly StoredEffect[];
}

/** What may stand in the line before a slide, or before its notes and its objects. */
const MARKS =
	'(?: notes| objects| effects|(?: hidden)?(?: background=\\S+)?(?: (?:transition|duration|animation)=[\\w.]+)*)';

export function readSlides(file: string): StoredSlide[] {
	const whole = new RegExp(`^---${MARKS}\n`).test(file) ? file : `---\n${file}`;
	const slides: StoredSlide[] = [];
	for (const piece of whole.split(new RegExp(`^---(?=${MARKS}$)`, 'm')).slice(1)) {
		const [, marks, text] = /^(.*)\n?([\s\S]*)$/.exec(piece)!;
		const [, address] = /background=(\S+)/.exec(marks) ?? [];
		const background = address && characterAt(address);
		const slide = slides.at(-1);
		if (marks === ' notes' && slide) slide.notes = readStored(text);
		else if (marks === ' objects' && slide) slide.objects = readObjects(text);
		else if (marks === ' effects' && slide) slide.motions = readEffectLines(text);
		else {
			const paragraphs = readStored(text);
			const effects = readEffects(marks.replace(/background=\S+/, ''));
			slides.push({ isHidden: marks.startsWith(' hidden'), background, effects, paragraphs });
		}
	}
	return slides;
}

export function writeSlides(slides: readonly StoredSlide[]): string {
	return slides
		.map(({ isHidden, background, effects = {}, paragraphs, notes, objects, motions }, i) => {
			const picture = pictureOf(background ?? '');
			const marks =
				(isHidden ? ' hidden' : '') +
				(picture ? ` background=${picture.address}` : '') +
				Object.entries(effects)
					.map(([name, value]) => ` ${name}=${value}`)
					.join('');
			const line = marks || i ? `---${marks}\n` : '';
			return (
				line +
				writeText(paragraphs) +
				(notes ? `--- notes\n${writeText(notes)}` : '') +
				(objects ? `--- objects\n${writeObjects(objects)}` : '') +
				(motions ? `--- effects\n${writeObjects(motions)}` : '')
			);
		})
		.join('');
}

function writeText(paragraphs: readonly Paragraph[]): string {
	return writeStored(paragraphs).replace(new RegExp(`^-(?=--${MARKS}$)`, 'gm'), '&#45;');
}

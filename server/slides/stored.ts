/**
 * The form in which presentations and drawings are stored: the texts of their slides, written as texts are, with a line
 * "---" between them. What a slide is like stands in the line before it, in this order; the first one has such a line only
 * then:
 *
 *     hidden                              a show leaves it out
 *     background=data:image/png;base64,…  the picture behind the text
 *     master=hidden                       leaves out what its master page has
 *     repeat=5                            of the first: a show begins again after so many seconds
 *     size=14400x10800                    of the first: how large all slides are, in twips
 *     section=The%20start name=Welcome    the section that begins with it, and its own name
 *     footer=Spring%20meeting layout=3    the text below, and how it is divided
 *     transition=wipe duration=2 next=10  how it comes in a show, and that the next one follows after ten seconds
 *     animation=zoom                      short for such an effect on its own text
 *     id=… sectionid=…                    once slides elsewhere follow it or its section
 *     links=…                             what it follows itself
 *
 * A slide's notes follow it after a line "--- notes", and behind a line "--- objects" what else stands on it, a line of
 * JSON for each. What these do in a show follows behind "--- effects" in the same way. The objects of the master page
 * stand behind "--- master" at the end, once people have changed it.
 */

import { escapeToken, unescapeToken } from '../../src/protocol/forms';
import { log } from '../log';
import type { StoredObject } from '../objects/fields';
import { readEffectLines, readObjects, writeObjects } from '../objects/stored';
import { readStored, writeStored } from '../text/files/stored';
import { characterAt, pictureOf } from '../text/pictures/pictures';
import type { Paragraph } from '../text/TextModel';
import { readEffects, type SlideEffects } from './effects';
import type { StoredEffect } from './effects/StoredEffect';
import type { SlideIds } from './ids';
import type { StoredLink } from './links/Links';
import { isUsual, type PageSize, USUAL_SIZE } from './size';

export interface StoredSlide {
	id?: string;
	/** What the slide follows. */
	links?: readonly StoredLink[];
	isHidden: boolean;
	name?: string;
	/** The name of the section that begins with it. */
	section?: string;
	sectionId?: string;
	/** The character of a picture. */
	background?: string;
	effects?: SlideEffects;
	/** Nothing of the master page shows but its background. */
	hidesMaster?: boolean;
	/** Not in the file; see `ids.ts`. */
	ids?: SlideIds;
	/** Of the first slide: shows begin again after a pause of so many seconds. */
	repeat?: number;
	/** Of the first slide in a file: that of all of them. */
	size?: PageSize;
	/** The text for the field of the master page. */
	footer?: string;
	/** The engine's number of how it is divided. */
	layout?: number;
	paragraphs: readonly Paragraph[];
	notes?: readonly Paragraph[];
	objects?: readonly StoredObject[];
	/** What the objects do in a show. */
	objectEffects?: readonly StoredEffect[];
}

/** What may stand in the line before a slide, or before its notes and its objects. */
const MARKS =
	'(?: notes| objects| effects| master|(?: hidden)?(?: background=\\S+)?(?: master=hidden)?(?: repeat=\\d+)?(?: size=\\d+x\\d+)?(?: (?:section|name|footer|layout)=\\S+)*' +
	'(?: (?:transition|way|duration|next|animation)=\\S+)*(?: (?:id|sectionid|links)=\\S+)*)';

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
		else if (marks === ' effects' && slide) {
			slide.objectEffects = [...(slide.objectEffects ?? []), ...readEffectLines(text)];
		} else if (marks !== ' master') {
			const paragraphs = readStored(text);
			const { effects, animation } = readEffects(marks.replace(/background=\S+/, ''));
			const [id, sectionId] = ['id', 'sectionid'].map((mark) => textOf(mark, marks));
			const links = readLinks(/ links=(\S+)/.exec(marks)?.[1]);
			const hidesMaster = / master=hidden\b/.test(marks) || undefined;
			const repeat = / repeat=(\d+)/.exec(marks)?.[1];
			const [, width, height] = / size=(\d+)x(\d+)/.exec(marks)?.map(Number) ?? [];
			const isHidden = marks.startsWith(' hidden');
			const [section, name, footer, layout] = ['section', 'name', 'footer', 'layout'].map((mark) =>
				textOf(mark, marks),
			);
			slides.push({
				id,
				links,
				isHidden,
				background,
				section,
				sectionId,
				name,
				effects,
				objectEffects: effectsOnText(animation),
				hidesMaster,
				repeat: repeat === undefined ? undefined : Number(repeat),
				size: width && height ? { width, height } : undefined,
				footer,
				layout: layout === undefined ? undefined : Number(layout),
				paragraphs,
			});
		}
	}
	return slides;
}

/** One that was written alone. */
export function readSlide(file: string): StoredSlide {
	const [slide] = readSlides(file);
	return { ...slide, size: slide.size ?? USUAL_SIZE };
}

export function readMaster(file: string): StoredObject[] | undefined {
	const [, lines] = /^--- master\n([\s\S]*)$/m.exec(file) ?? [];
	return lines === undefined ? undefined : readObjects(lines);
}

export function writeSlides(slides: readonly StoredSlide[], master?: readonly StoredObject[]): string {
	return slides.map((slide, i) => writeSlide(slide, i === 0)).join('') + writeMaster(master);
}

export function writeMaster(objects: readonly StoredObject[] | undefined): string {
	return objects ? `--- master\n${writeObjects(objects)}` : '';
}

export function writeSlide(slide: StoredSlide, isFirst: boolean): string {
	const { id, links, isHidden, background, hidesMaster, section, name, footer, layout } = slide;
	const { effects = {}, repeat, size, sectionId, paragraphs, notes, objects, objectEffects } = slide;
	const picture = pictureOf(background ?? '');
	const marks =
		(isHidden ? ' hidden' : '') +
		(picture ? ` background=${picture.address}` : '') +
		(hidesMaster ? ' master=hidden' : '') +
		(repeat === undefined ? '' : ` repeat=${repeat}`) +
		(size && !isUsual(size) ? ` size=${size.width}x${size.height}` : '') +
		Object.entries({ section, name, footer, layout: String(layout ?? '') })
			.map(([mark, text]) => (text ? ` ${mark}=${escapeToken(text)}` : ''))
			.join('') +
		Object.entries(effects)
			.map(([name, value]) => (value ? ` ${name}=${value}` : ''))
			.join('') +
		(id ? ` id=${escapeToken(id)}` : '') +
		(sectionId ? ` sectionid=${escapeToken(sectionId)}` : '') +
		(links?.length ? ` links=${encodeURIComponent(JSON.stringify(links))}` : '');
	const line = marks || !isFirst ? `---${marks}\n` : '';
	return (
		line +
		writeText(paragraphs) +
		(notes ? `--- notes\n${writeText(notes)}` : '') +
		(objects ? `--- objects\n${writeObjects(objects)}` : '') +
		(objectEffects ? `--- effects\n${writeObjects(objectEffects)}` : '')
	);
}

function effectsOnText(kind = 'none'): StoredEffect[] | undefined {
	return kind === 'none' ? undefined : [{ kind, paragraph: 'each' }];
}

function readLinks(text: string | undefined): StoredLink[] | undefined {
	if (!text) return undefined;
	try {
		const links: Partial<StoredLink>[] = JSON.parse(decodeURIComponent(text));
		const isWhole = ({ unit, source, hash }: Partial<StoredLink>) => unit && source && hash;
		if (links.every(isWhole)) return links as StoredLink[];
	} catch {
		// Told below.
	}
	log(`Passed over what is no link of a slide: ${text.slice(0, 100)}`);
	return undefined;
}

function textOf(mark: string, marks: string): string | undefined {
	const [, text = ''] = new RegExp(` ${mark}=(\\S+)`).exec(marks) ?? [];
	return unescapeToken(text) || undefined;
}

const likeMarks = new RegExp(`^-(?=--${MARKS}$)`, 'gm');

function writeText(paragraphs: readonly Paragraph[]): string {
	return writeStored(paragraphs).replace(likeMarks, '&#45;');
}

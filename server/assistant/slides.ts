/** Slides from a sentence, and notes for who speaks. Nothing is made before people have agreed to it. */

import { setTimeout as sleep } from 'node:timers/promises';
import type { OutlineSlide } from '../../src/protocol/assistant';
import { tellViews } from '../reports';
import { applyDesign, designNamed } from '../slides/designs';
import type { Slide } from '../slides/Slide';
import type { SlidesView } from '../slides/SlidesView';
import type { StoredSlide } from '../slides/stored';
import { editOf, slideOf } from '../slides/wholeSlides';
import type { Paragraph } from '../text/TextModel';
import type { Edit } from '../undo/edits';
import { type Answer, AssistantError, REJECTED, type Request } from './Request';

/** Milliseconds: a model would take longer. */
const TIME_FOR_SLIDE = 400;
/**
 * Stands in where the wish names no number, or zero.
 */
const USUAL_COUNT = 3;
const MOST_SLIDES = 20;
/**
 * The index plus one is the number: "five" is at 4 and gives 5. A word that isn't here gives -1 +
 * 1 = 0, which is falsy and lets the next guess have its turn.
 */
const numbers = 'one two three four five six seven eight nine ten eleven twelve'.split(' ');

const middle = [
	['Where we stand', 'What is there already. What is still missing.'],
	['What matters most', 'The one thing that people should take home.'],
	['How it works', 'The steps, in their order.'],
	['An example', 'What it looks like in practice.'],
	['What it takes', 'Time. Money. People.'],
];

export async function buildDeck(request: Request, wish: string): Promise<Answer> {
	request.checkRight();
	const proposed = outlineFor(wish);
	const { action, outline, designTemplate } = await request.outline(proposed.title, proposed.slides);
	if (action !== 'approve') return { content: request.say('Outline rejected.') };
	// An outline that comes back from people replaces the proposal and is checked before use;
	// without one the proposal holds.
	const slides = readOutline(outline?.slides ?? proposed.slides);
	// Nothing is inserted yet: the loop only reports progress and waits. A stop makes the sleep
	// reject, which leaves the document as it was.
	for (const i of slides.keys()) {
		request.progress('buildingSlide', i + 1, slides.length);
		await sleep(TIME_FOR_SLIDE, undefined, { signal: request.signal });
	}
	// Checked a second time, as the right may have changed while people decided and the loop
	// waited.
	request.checkRight();
	const view = request.view as SlidesView;
	// The slides and their design go into this one edit.
	const edit = editOf(view);
	const made = insertSlides(view, edit, slides.map(toStored));
	const design = designNamed(designTemplate ?? request.asked.designTemplate);
	if (design) applyDesign(view.document, edit, design, made);
	view.selected.clear();
	// There is a first slide, since readOutline refuses an empty outline.
	view.show(made[0]);
	tellViews(view.document, view, false);
	const content = `Your deck is ready: ${slides.length} slides.`;
	return { content, displayCode: 'deckReady', displayArgs: [slides.length, 0, 0] };
}

/** "A 5-slide overview of renewable energy" */
function outlineFor(wish: string): { title: string; slides: OutlineSlide[] } {
	// Finds digits or a number word directly before "slide" or "slides": "A 5-slide overview of
	// renewable energy" gives "5".
	const [, named = ''] = new RegExp(`\\b(\\d+|${numbers.join('|')})[ -]slides?\\b`, 'i').exec(wish) ?? [];
	// The first guess that isn't zero wins: digits before "slides", a number word there, digits at
	// the very start of the wish, then the usual count. "7 on bees" gets 7 by the third.
	const count =
		Number(named) || numbers.indexOf(named.toLowerCase()) + 1 || Number(/^\d+/.exec(wish)) || USUAL_COUNT;
	// The topic may not contain "about" or "on", so "An overview of slides about bees" skips "of"
	// and gives "bees". A closing sign is left off, and where nothing matches the whole wish is
	// the topic.
	const [, topic = wish] = /\b(?:about|on|of|to)\s+((?:(?!\b(?:about|on)\b).)+?)[.!?]?$/i.exec(wish) ?? [];
	const title = topic.charAt(0).toUpperCase() + topic.slice(1);
	const slides = Array.from({ length: Math.min(count, MOST_SLIDES) }, (_, i): OutlineSlide => {
		if (i === 0) return { part: 'opening', intent: 'title', title, gist: 'What this is about, and why now.' };
		if (i === count - 1) {
			return {
				part: 'closing',
				intent: 'bullets',
				title: 'What comes next',
				gist: 'The next step. Who takes it.',
			};
		}
		// The five headings repeat with a number: slides 2 to 6 have round 0 and take them as they
		// are; for slide 7, i is 6, floor(5 / 5) is 1 and the title becomes "Where we stand (2)".
		const round = Math.floor((i - 1) / middle.length);
		const [heading, gist] = middle[(i - 1) % middle.length];
		return { part: 'body', intent: 'bullets', title: round ? `${heading} (${round + 1})` : heading, gist };
	});
	return { title, slides };
}

/** As people have left it. */
function readOutline(slides: unknown): OutlineSlide[] {
	const isWhole = (slide: Partial<OutlineSlide> | null) =>
		typeof slide?.title === 'string' && typeof slide.gist === 'string';
	// An empty array passes `every`, which is why it gets an error of its own below.
	if (!Array.isArray(slides) || !slides.every(isWhole)) {
		throw new AssistantError('outlineInvalid', 'a slide has no title');
	}
	if (!slides.length) throw new AssistantError('outlineNoSlides');
	return slides;
}

function toStored({ title, gist, intent }: OutlineSlide): StoredSlide {
	// Splits at line breaks and behind the sign that ends a sentence, which stays with its line:
	// "Time. Money. People." gives three.
	const lines = gist.split(/\n|(?<=[.!?])\s+/).filter((line) => line.trim());
	// readOutline doesn't check the intent; whatever isn't "bullets" gives plain paragraphs.
	const list = intent === 'bullets' ? 'bullets' : undefined;
	const body = lines.map((line): Paragraph => ({ style: 'text', list, runs: [{ text: line, marks: 0 }] }));
	return { isHidden: false, paragraphs: [{ style: 'title', runs: [{ text: title, marks: 0 }] }, ...body] };
}

/** Behind the slide that is shown. One on which there is nothing yet is used up, if it is the only one. */
function insertSlides({ document, slide }: SlidesView, edit: Edit, stored: readonly StoredSlide[]): Slide[] {
	const [only, ...others] = document.slides;
	// Has to be found out before takeOver fills the slide, as it wouldn't be blank afterwards.
	const takesPlace = !others.length && isBlank(only);
	if (takesPlace) document.takeOver(edit, only, stored[0]);
	// Where the slide isn't in the list, indexOf gives -1 and the new ones go to the front.
	const start = document.slides.indexOf(slide) + 1;
	const added = stored.slice(takesPlace ? 1 : 0).map((each, i) => document.insert(edit, start + i, each));
	// The slide that was used up comes first here, so the caller can design and show it like the
	// added ones.
	return takesPlace ? [only, ...added] : added;
}

function isBlank({ objects, notes, background }: Slide): boolean {
	const isEmpty = ({ paragraphs }: Slide['text']) => paragraphs.every(({ text }) => !text);
	// Only placeholders count as unused. An empty frame of another kind is content and keeps the
	// slide from being taken over.
	const isUnused = ({ text, fields }: Slide['objects']['text']) =>
		fields.placeholder && (!text || isEmpty(text));
	return !background && isEmpty(notes.text) && objects.objects.every(isUnused);
}

export async function writeNotes(request: Request): Promise<Answer> {
	request.checkRight();
	const view = request.view as SlidesView;
	const slide = slideOf(view);
	if (!slide) return { content: 'The master page has no notes.' };
	// Written before people are asked, so that what they approve is just what is inserted later.
	const lines = notesFor(slide);
	// Counts from 0, as the command has it; the question to people adds 1.
	const place = view.document.slides.indexOf(slide);
	const commands = [{ JumpToSlide: place }, { 'SetText.notes': lines.join('\n') }];
	const isApproved = await request.approve(
		'transform_document_structure',
		`Write below slide ${place + 1}:\n\n${lines.map((line) => `> ${line}`).join('\n')}`,
		JSON.stringify({ Transforms: { SlideCommands: commands } }),
	);
	if (!isApproved) return { content: request.say(REJECTED) };
	request.checkRight();
	// Others can delete the slide while people decide. `slide` would still be the old object, and
	// the notes would go into something that isn't in the deck.
	if (slide.isGone) throw new AssistantError('slideGone', '', 'Somebody has deleted the slide meanwhile.');
	const { text } = slide.notes;
	const added = lines.map((line): Paragraph => ({ style: 'text', runs: [{ text: line, marks: 0 }] }));
	// Notes that are there already stay, and an empty paragraph goes in before the new lines.
	const isWritten = text.paragraphs.some((paragraph) => paragraph.text);
	text.insert(editOf(view), text.end, isWritten ? [{ style: 'text', runs: [] }, ...added] : added);
	tellViews(view.document, view, false);
	return { content: 'The notes are below the slide.' };
}

function notesFor({ text }: Slide): string[] {
	// The first paragraph that isn't blank counts as the title, whatever its style; of the others
	// only the next one is used.
	const [title, ...body] = text.paragraphs.map((paragraph) => paragraph.text.trim()).filter(Boolean);
	return [
		title ? `Say first what this slide is about: ${title}.` : 'Say first what this slide is about.',
		...(body.length ? [`Then go on with: ${body[0]}`] : []),
		'Leave time for a question.',
	];
}

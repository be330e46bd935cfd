/** Tells shows of the slides of a presentation. */

import type { MediaInfo, PresentationInfo, SlideInfo } from '../../../src/protocol/slides/show';
import type { ObjectFields } from '../../objects/fields';
import type { PageObject } from '../../objects/PageObject';
import { writeHtml } from '../../text/copying/html';
import type { Slide } from '../Slide';
import type { SlidesDocument } from '../SlidesDocument';
import { describeTransition } from '../transitions';
import { readingOf } from './reading';

/**
 * Hidden slides are listed too and keep their index; `next` passes over them. With the second of
 * four slides hidden, the first and second both name the third, and the last has undefined. An
 * effect time of zero or none becomes undefined, and others are multiplied by 1000.
 */
export function presentationOf(document: SlidesDocument): PresentationInfo {
	const { slides, master } = document;
	return {
		docWidth: document.slideSize.value.width,
		docHeight: document.slideSize.value.height,
		isEndless: document.showSettings.value.IsEndless,
		loopAndRepeatDuration: document.showSettings.value.Pause,
		slides: slides.map((slide, index) => ({
			hash: slide.id,
			part: slide.id,
			index,
			indexInSlideShow: index,
			hidden: slide.isHidden,
			next: slides.slice(index + 1).find(({ isHidden }) => !isHidden)?.id,
			empty: isEmpty(slide),
			masterPage: master.id,
			masterPageObjectsVisibility: !slide.hidesMaster,
			background: { isCustom: Boolean(slide.background) },
			slideWidth: slide.width,
			slideHeight: slide.height,
			videos: slide.objects.objects.flatMap((object) => videoOf(document, object) ?? []),
			masterVideos: masterVideosOf(document, slide),
			gifs: slide.objects.objects.flatMap((object) => gifOf(document, object) ?? []),
			...describeTransition(slide.effects),
			nextSlideDuration: 1000 * Number(slide.effects.next || 0) || undefined,
			animations: document.effectsOf(slide).animations,
			interactions: document.effectsOf(slide).interactions,
			a11y: readingOf(slide),
			...notesOf(slide),
		})),
	};
}

function notesOf({ notes }: Slide): Pick<SlideInfo, 'notes' | 'notesHtml'> {
	const { paragraphs } = notes.text;
	const text = paragraphs.map(({ text }) => text).join('\n');
	// Without any text the markup is the empty string too, and writeHtml isn't called. Two empty
	// paragraphs still join to a line break, which counts as text.
	return { notes: text, notesHtml: text && writeHtml(paragraphs) };
}

/** They go on from slide to slide, and leave the speaker their word. */
function masterVideosOf(document: SlidesDocument, { hidesMaster, background }: Slide): MediaInfo[] {
	// A background of the slide's own takes the place of the master page's video, so such slides
	// get an empty list.
	const video = hidesMaster || background ? undefined : document.master.video;
	const described = video && videoOf(document, video);
	// The spread comes first, so that loop and mute win over whatever was described.
	return described ? [{ ...described, loop: true, mute: true }] : [];
}

function isEmpty({ objects, text, footer }: Slide): boolean {
	// The single object is the one for text. A second object makes the slide count as filled even
	// if it shows nothing, and so does having no object at all.
	return objects.objects.length === 1 && !text.paragraphs.some((paragraph) => paragraph.text) && !footer;
}

/** One that stands upright: players know no others, and these stay as they are. */
export function videoOf({ media }: SlidesDocument, { id, fields }: PageObject): MediaInfo | undefined {
	const place = fields.kind === 'media' && placeOf(fields);
	return place && fields.media ? { id, url: media.urlOf(fields.media.file), ...place } : undefined;
}

function placeOf({ transform }: ObjectFields) {
	// Without a transform the width is undefined, which fails the comparison. [1500, 0, 0, 1500,
	// 300, 600] gives a place at 300, 600; a quarter turn, [0, 1500, -1500, 0, 3000, 600], has no
	// width here and gives none.
	const [width, skewY, skewX, height, x, y] = transform ?? [];
	return width > 0 && height > 0 && !skewX && !skewY ? { x, y, width, height } : undefined;
}

/** Also one that isn't cut. */
export function gifOf({ media }: SlidesDocument, { id, fields }: PageObject): MediaInfo | undefined {
	const { picture } = fields;
	const place = placeOf(fields);
	if (fields.kind !== 'picture' || !picture?.file.startsWith('data:image/gif') || !place) return undefined;
	const { cropLeft, cropRight, cropTop, cropBottom, rotation, mirror } = picture;
	// layersOfObjects asks this function as well, so a picture refused here is painted with its
	// neighbours instead of getting a layer to play in. Mirroring is no reason to refuse: it is
	// passed on.
	if (cropLeft || cropRight || cropTop || cropBottom || rotation) return undefined;
	return { id, url: media.urlOf(picture.file), ...place, mirror };
}

/** Tells shows of the slides of a presentation. */

import type { MediaInfo, PresentationInfo } from '../../../src/protocol/slides/show';
import type { PageObject } from '../../objects/PageObject';
import { SLIDE, type Slide } from '../Slide';
import type { SlidesDocument } from '../SlidesDocument';
import { describeTransition } from '../transitions';

export function presentationOf(document: SlidesDocument): PresentationInfo {
	const { slides, master } = document;
	return {
		docWidth: SLIDE.width,
		docHeight: SLIDE.height,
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
			videos: [],
			masterVideos: [],
			gifs: slide.objects.objects.flatMap((object) => gifOf(document, object) ?? []),
			...describeTransition(slide.effects),
			notes: slide.notes.text.paragraphs.map(({ text }) => text).join('\n'),
		})),
	};
}

function isEmpty({ objects, text, footer }: Slide): boolean {
	return objects.objects.length === 1 && !text.paragraphs.some((paragraph) => paragraph.text) && !footer;
}

/** One that stands upright and whole: players know no others, and these stay as they are. */
export function gifOf({ media }: SlidesDocument, { id, fields }: PageObject): MediaInfo | undefined {
	const { picture, transform } = fields;
	if (fields.kind !== 'picture' || !picture?.file.startsWith('data:image/gif') || !transform)
		return undefined;
	const { cropLeft, cropRight, cropTop, cropBottom, rotation, mirror } = picture;
	const [width, skewY, skewX, height, x, y] = transform;
	const isPlain = !(cropLeft || cropRight || cropTop || cropBottom || rotation || skewX || skewY);
	if (!isPlain || width <= 0 || height <= 0) return undefined;
	return { id, url: media.urlOf(picture.file), x, y, width, height, mirror };
}

/**
 * The pictures of which a show makes a slide. Each covers the whole slide, so that they lie one above the other without
 * another word. Slides share those of the master page and of its background.
 */

import { createHash } from 'node:crypto';
import { createCanvas } from '@napi-rs/canvas';
import type { getSlide, SlideLayerInfo } from '../../../src/protocol/slides/show';
import type { VectorEntry } from '../../../src/protocol/vectors/pages';
import type { Primitive } from '../../../src/protocol/vectors/primitives';
import { paintPage } from '../../objects/paint';
import { inverts } from '../../objects/print';
import type { Slide } from '../Slide';
import type { SlidesDocument } from '../SlidesDocument';
import { gifOf, videoOf } from './presentation';

export type AskedSlide = ReturnType<typeof getSlide.read>;

interface Layer extends Omit<SlideLayerInfo, 'slideHash' | 'content'> {
	/** What is on its picture; without them it has none. */
	entries?: readonly VectorEntry[];
	/** Of a field, and of the place that the master page has for it. */
	placeholder?: string;
}

const FOOTER = 'footer';

export function layersOf(document: SlidesDocument, slide: Slide, asked: AskedSlide): Layer[] {
	const { background, master, footer } = slide.ground;
	const onPage = (primitives: readonly Primitive[]): VectorEntry[] => [{ id: 1, kind: 'page', primitives }];
	const layers: Layer[] = [];
	if (asked.renderBackground) {
		layers.push({ group: 'Background', type: 'bitmap', index: 0, entries: onPage(background) });
	}
	if (footer.length) {
		const entries = onPage(footer);
		layers.push({ group: 'TextFields', type: 'bitmap', index: 0, placeholder: FOOTER, entries });
	}
	if (asked.renderMasterPage && !slide.hidesMaster) {
		layers.push({ group: 'MasterPage', type: 'bitmap', index: 0, entries: onPage(master) });
		if (document.slides.some((other) => other.footer)) {
			layers.push({ group: 'MasterPage', type: 'placeholder', index: 1, placeholder: FOOTER, isField: true });
		}
	}
	return [...layers, ...layersOfObjects(document, slide)];
}

/** A picture that moves has a layer of its own, in whose place it is played, and so has a video. */
function layersOfObjects(document: SlidesDocument, slide: Slide): Layer[] {
	const layers: Layer[] = [];
	const idsOf = (mediaOf: typeof gifOf) =>
		slide.objects.objects.filter((object) => mediaOf(document, object)).map(({ id }) => id);
	const [gifs, videos] = [idsOf(gifOf), idsOf(videoOf)];
	const [ground, ...objects] = slide.entries().map(({ entry }) => entry);
	let entries: VectorEntry[] = [];
	const add = (media?: Pick<Layer, 'gifId' | 'hasOnlyGif' | 'videoId'>) => {
		layers.push({ group: 'DrawPage', type: 'bitmap', index: layers.length, entries, ...media });
		entries = [];
	};
	for (const [i, entry] of objects.entries()) {
		const isGif = gifs.includes(entry.id);
		const isMoving = isGif || videos.includes(entry.id);
		if (isMoving && entries.length) add();
		entries.push(entry);
		// Then the picture has all of the slide up to there.
		if (entry.primitives?.some(inverts)) entries = [ground, ...objects.slice(0, i + 1)];
		if (isMoving) add(isGif ? { gifId: entry.id, hasOnlyGif: true } : { videoId: entry.id });
	}
	if (entries.length || !layers.length) add();
	return layers;
}

export async function paintLayer(
	slide: Slide,
	{ entries, placeholder, ...layer }: Layer,
	width: number,
	height: number,
): Promise<{ line: SlideLayerInfo; picture?: Uint8Array }> {
	const line = { slideHash: slide.id, ...layer };
	if (!entries) return { line: { ...line, content: { hash: placeholder!, type: 'Footer' } } };
	const canvas = createCanvas(width, height);
	paintPage(canvas.getContext('2d'), slide, width / slide.width, { only: entries });
	const picture = await canvas.encode('png');
	const checksum = createHash('sha256').update(picture).digest('base64url');
	const content = { type: 'png', checksum };
	return {
		line: { ...line, content: placeholder ? { hash: placeholder, content } : content },
		picture,
	};
}

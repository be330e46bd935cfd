/**
 * The pictures of which a show makes a slide. Each covers the whole slide, so that they lie one above the other without
 * another word. Slides share those of the master page and of its background.
 */

import { createHash } from 'node:crypto';
import { createCanvas } from '@napi-rs/canvas';
import type { getSlide, SlideLayerInfo } from '../../../src/protocol/slides/show';
import type { VectorEntry } from '../../../src/protocol/vectors/pages';
import type { ObjectPage } from '../../objects/ObjectPage';
import { type PartOfPage, paintPage } from '../../objects/paint';
import { inverts } from '../../objects/print';
import { presetOf } from '../effects/presets';
import { type Target, targetsOf } from '../effects/targets';
import type { Slide } from '../Slide';
import type { SlidesDocument } from '../SlidesDocument';
import { gifOf, videoOf } from './presentation';
import { lookOf } from './targetLooks';

export type AskedSlide = ReturnType<typeof getSlide.read>;

interface Layer extends Omit<SlideLayerInfo, 'slideHash' | 'content'> {
	/** What is on its picture; without them it has none. */
	entries?: readonly PartOfPage[];
	/** What effects move of it. */
	target?: Target;
	/** Of a field, and of the place that the master page has for it. */
	placeholder?: string;
}

const FOOTER = 'footer';

export function layersOf(document: SlidesDocument, slide: Slide, asked: AskedSlide): Layer[] {
	const [page] = slide.ground;
	const footer = slide.footerEntries;
	const layers: Layer[] = [];
	if (asked.renderBackground) {
		layers.push({ group: 'Background', type: 'bitmap', index: 0, entries: [page.entry] });
	}
	if (footer.length) {
		const entries = footer.map(({ entry }) => entry);
		layers.push({ group: 'TextFields', type: 'bitmap', index: 0, placeholder: FOOTER, entries });
	}
	if (asked.renderMasterPage && !slide.hidesMaster) layers.push(...layersOfMaster(document));
	return [...layers, ...layersOfObjects(document, slide)];
}

/** Slides with a background of their own leave out the one that has the video. */
function layersOfMaster({ master, slides }: SlidesDocument): Layer[] {
	const entries = master.content(false).map(({ entry }) => entry);
	const layers: Layer[] = [{ group: 'MasterPage', type: 'bitmap', index: 0, entries }];
	if (master.video) {
		const [{ entry }] = master.content();
		layers[0].index = 1;
		layers.unshift({ group: 'MasterPage', type: 'bitmap', index: 0, entries: [entry], videoId: entry.id });
	}
	if (slides.some((other) => other.footer)) {
		const index = layers.length;
		layers.push({ group: 'MasterPage', type: 'placeholder', index, placeholder: FOOTER, isField: true });
	}
	return layers;
}

/**
 * A picture that moves has a layer of its own, in whose place it is played, and so has a video. What effects move is alone on its
 * layer, too: an object with all that is in it, or a single paragraph.
 */
function layersOfObjects(document: SlidesDocument, slide: Slide): Layer[] {
	const { objects: page } = slide;
	const layers: Layer[] = [];
	const idsOf = (mediaOf: typeof gifOf) =>
		page.objects.filter((object) => mediaOf(document, object)).map(({ id }) => id);
	const [gifs, videos] = [idsOf(gifOf), idsOf(videoOf)];
	const targets = movedOn(page);
	const below = slide.ground.map(({ entry }) => entry);
	const objects = page.entries().map(({ entry }) => entry);
	let entries: PartOfPage[] = [];
	let target: Target | undefined;
	const add = (media?: Pick<Layer, 'gifId' | 'hasOnlyGif' | 'videoId'>) => {
		const type = target ? 'animated' : 'bitmap';
		layers.push({ group: 'DrawPage', type, index: layers.length, entries, target, ...media });
		entries = [];
	};
	for (const [i, entry] of objects.entries()) {
		const owner = ownerOf(entry, objects, targets);
		const isWithin = owner !== undefined && owner.object.id !== entry.id;
		const isGif = !isWithin && gifs.includes(entry.id);
		const isMoving = isGif || (!isWithin && videos.includes(entry.id));
		if ((isMoving || owner !== target) && entries.length) add();
		target = owner;
		const paragraphs = isWithin
			? []
			: targets.filter(({ object, paragraph }) => object.id === entry.id && paragraph !== undefined);
		const skip = paragraphs.map(({ paragraph }) => paragraph!);
		entries.push(skip.length ? { ...entry, paragraphs: { skip } } : entry);
		// Then the picture has all of the slide up to there.
		if (!owner && entry.primitives?.some(inverts)) entries = [...below, ...objects.slice(0, i + 1)];
		if (isMoving) add(isGif ? { gifId: entry.id, hasOnlyGif: true } : { videoId: entry.id });
		for (const each of paragraphs) {
			if (entries.length) add();
			target = each;
			entries.push({ ...entry, paragraphs: { only: each.paragraph } });
		}
	}
	if (entries.length || !layers.length) add();
	return layers;
}

/** Each once, whatever it does. */
function movedOn(page: ObjectPage): Target[] {
	const all = page.effects.present.flatMap(({ fields }) =>
		presetOf(fields.kind) ? targetsOf(page, fields) : [],
	);
	return [...new Map(all.map((target) => [target.id, target])).values()].sort(
		(one, other) => (one.paragraph ?? 0) - (other.paragraph ?? 0),
	);
}

/** The outermost object around it that moves as a whole. */
function ownerOf(
	entry: VectorEntry,
	objects: readonly VectorEntry[],
	targets: readonly Target[],
): Target | undefined {
	const passed = new Set<VectorEntry>();
	let owner: Target | undefined;
	for (let each: VectorEntry | undefined = entry; each && !passed.has(each); ) {
		passed.add(each);
		const { id, parent }: VectorEntry = each;
		owner = targets.find((target) => target.id === String(id)) ?? owner;
		each = parent === undefined ? undefined : objects.find((other) => other.id === parent);
	}
	return owner;
}

export async function paintLayer(
	slide: Slide,
	{ entries, placeholder, target, ...layer }: Layer,
	width: number,
	height: number,
): Promise<{ line: SlideLayerInfo; picture?: Uint8Array }> {
	const line = { slideHash: slide.id, ...layer };
	if (!entries) return { line: { ...line, content: { hash: placeholder!, type: 'Footer' } } };
	const canvas = createCanvas(width, height);
	paintPage(canvas.getContext('2d'), slide, width / slide.width, { only: entries });
	const look = target && lookOf(target, entries);
	const picture = await canvas.encode('png');
	const checksum = createHash('sha256').update(picture).digest('base64url');
	const content = { type: 'png', checksum };
	if (look)
		return { line: { ...line, content: { type: 'bitmap', hash: target.id, ...look, content } }, picture };
	return {
		line: { ...line, content: placeholder ? { hash: placeholder, content } : content },
		picture,
	};
}

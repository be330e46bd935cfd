/** What moves on a slide by itself: the targets of effects, videos, and in a morph every object. */

import { RenderManager } from '../../app/tiles/RenderManager';
import type { DrawState } from '../../app/vector/slides/drawStates';
import { textEntryOf } from '../../app/vector/slides/pageEntries';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import type { LayerOfTarget, TargetColors } from '../../protocol/slides/show';
import { type VectorEntry, VectorMode } from '../../protocol/vectors/pages';
import type { Primitive, RunPrimitive, TextParagraph } from '../../protocol/vectors/primitives';
import { collect } from '../../vector/text/paragraphs';
import { TextRun } from '../../vector/typing/TextRun';
import { ownerOf } from './paintRuns';
import { drawStatesOf, splitTarget } from './states';
import { topObjects } from './textPieces';
import type { VectorCompositor } from './VectorCompositor';

/** By object, with those of its paragraphs that move by themselves. */
export type Targets = ReadonlyMap<number, readonly number[]>;

interface FoundTarget {
	data: VectorPartData;
	entry: VectorEntry;
	/** Only for a target that is one. */
	paragraph?: TextParagraph;
}

export const targets = {
	// Effects come first, then videos and GIFs, and last the objects a morph needs. Each stage
	// looks at what was found before, so their order matters.
	_animatedTargets(this: VectorCompositor, slideHash: string, data: VectorPartData): Targets {
		const { objects } = data;
		const found = new Map<number, number[]>();
		const metaSlide = this._metaPresentation?.getMetaSlide(slideHash);
		for (const target of metaSlide?.animationsHandler?.getAnimatedElementMap().keys() ?? []) {
			const { objectId, paragraph } = splitTarget(target);
			if (!objects.has(objectId)) continue;
			// "12" alone gives object 12 an empty list, and "12_3" adds 3 to it. An object is
			// therefore a target even if only one of its paragraphs has an effect.
			const paragraphs = found.get(objectId) ?? [];
			found.set(objectId, paragraphs);
			if (paragraph !== undefined) paragraphs.push(paragraph);
		}
		// Effects may name paragraphs in any order. The comparison is by number, since the default
		// one sorts as text and puts 10 before 2.
		for (const paragraphs of found.values()) paragraphs.sort((one, other) => one - other);
		const { videos = [], gifs = [] } = metaSlide?.info ?? {};
		for (const { id } of [...videos, ...gifs]) {
			const objectId = Number(id);
			// A video inside something that moves already goes along with it, and gets no entry of
			// its own.
			if (objects.has(objectId) && ownerOf(data, objectId, found) === undefined) found.set(objectId, []);
		}
		if (!this._morphsOf(slideHash).length) return found;
		// In a morph, every object right on the slide needs an entry, since each has its own way
		// to go. Those found already keep their paragraphs, and targets inside groups stay beside
		// the group.
		for (const id of topObjects(data)) if (!found.has(id)) found.set(id, []);
		return found;
	},

	_drawStates(
		this: VectorCompositor,
		slideHash: string,
		data: VectorPartData,
	): Map<number, DrawState> | undefined {
		const metaSlide = this._metaPresentation?.getMetaSlide(slideHash);
		// A slide without effects gives undefined here, not an empty map, so callers have to allow
		// for both.
		return drawStatesOf(metaSlide?.animationsHandler?.getAnimatedElementMap(), data);
	},

	/** Videos of the master page that the slide shows. */
	_masterVideoIds(this: VectorCompositor, slideHash: string): Set<number> {
		const { masterVideos = [] } = this._metaPresentation?.getSlideInfo(slideHash) ?? {};
		return new Set(masterVideos.map(({ id }) => Number(id)));
	},

	// --- What effects begin from

	/** Their objects may have changed on the slide. */
	_refreshElements(this: VectorCompositor, slideHash: string): void {
		const elements = this._metaPresentation
			?.getMetaSlide(slideHash)
			?.animationsHandler?.getAnimatedElementMap();
		// Not every element has content to refresh, so the method is called only where it exists.
		for (const element of elements?.values() ?? []) element.refreshContent?.();
	},

	// Asks just for the slide's data, without the check of `_drawableData` whether it can be
	// drawn. Bounds and colours can thus be known earlier than the picture.
	_findTarget(this: VectorCompositor, slideHash: string, target: string): FoundTarget | undefined {
		const partId = this._partIdForSlideHash(slideHash);
		const data = partId ? RenderManager.requestPartById(partId, VectorMode.Slides) : undefined;
		const { objectId, paragraph: at } = splitTarget(target);
		const entry = data?.objects.get(objectId);
		if (!data || !entry) return undefined;
		if (at === undefined) return { data, entry };
		// The number in the target is the position among the collected paragraphs. One past the
		// end gives undefined, and so the target counts as not found, rather than as the whole
		// object.
		const paragraph = collect(textEntryOf(data, objectId)?.primitives)[at];
		return paragraph && { data, entry, paragraph };
	},

	/** In twips. */
	_boundsOfTarget(this: VectorCompositor, slideHash: string, target: string): LayerOfTarget['bounds'] | null {
		const found = this._findTarget(slideHash, target);
		if (found?.paragraph) {
			const { bounds } = found.paragraph;
			// A paragraph without bounds gives null and doesn't fall back on its object, which may
			// be far larger.
			if (!bounds) return null;
			const [left, top, right, bottom] = bounds;
			// Paragraphs keep their edges, objects a place and a size. Edges of 100, 200, 500 and
			// 260 become a width of 400 and a height of 60.
			return { x: left, y: top, width: right - left, height: bottom - top };
		}
		const { x, y = 0, width, height = 0 } = found?.entry ?? {};
		// A missing y or height counts as 0, but without x or width there are no bounds. A target
		// that isn't found ends here too.
		return x === undefined || width === undefined ? null : { x, y, width, height };
	},

	getTargetColors(this: VectorCompositor, slideHash: string, target: string): TargetColors | undefined {
		const found = this._findTarget(slideHash, target);
		if (!found) return undefined;
		const { data, entry, paragraph } = found;
		// For a paragraph only its own text counts, for an object all of its text. Fill and line
		// come from the object in both cases.
		const texts = paragraph ? [paragraph] : collect(textEntryOf(data, entry.id)?.primitives);
		const runs = texts.flatMap(runsOf);
		const { fillColor, lineColor } = entry.properties ?? {};
		for (const run of runs) {
			// The first run that has a colour decides, even if later ones differ. If none has one,
			// `fontColor` is left out of the result.
			const fontColor = RenderManager.textColorOf(data, run);
			if (fontColor) return { fillColor, lineColor, fontColor };
		}
		return { fillColor, lineColor };
	},
};

function runsOf(primitive: Primitive): RunPrimitive[] {
	// Goes down through the children in their order, so the first run of the text stays first. It
	// stops at a run and doesn't look into it.
	return TextRun.isTextRun(primitive) ? [primitive] : (primitive.children ?? []).flatMap(runsOf);
}

/** Draws the frames of a morph: the backgrounds of both slides, and over them their objects in turns, each on its way. */

import type { DrawState } from '../../app/vector/slides/drawStates';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { app } from '../../core/app';
import type { RenderContext } from '../context/RenderContext';
import { RenderContextGl } from '../context/RenderContextGl';
import { type MorphText, type PieceEntry, SlideMorph } from '../morph/SlideMorph';
import { TransitionFilterInfo } from '../transition/TransitionFilterInfo';
import { TransitionSubType } from '../transition/types';
import { ownerOf } from './paintRuns';
import { overOwner } from './states';
import { pieceModeOf, topObjects } from './textPieces';
import type { VectorCompositor } from './VectorCompositor';
import type { MediaFrames, VectorSlideLayers } from './VectorSlideLayers';

/**
 * A slide that can be drawn by its objects. The hash finds its effects and media, the data holds
 * its objects, and the layers draw them.
 */
interface MorphedSlide {
	hash: string;
	data: VectorPartData;
	layers: VectorSlideLayers;
}

/**
 * `text` stays undefined where the transition has no piece mode; then no piece of text gets a
 * state of its own.
 */
interface FoundMorph {
	leaving: MorphedSlide;
	entering: MorphedSlide;
	text?: MorphText;
	morph: SlideMorph;
}

/** What a frame draws of one slide. */
interface MorphSide {
	layers: VectorSlideLayers;
	/**
	 * Objects by their ids and pieces of text by their keys, both in one map, so a key must not
	 * equal the id of a target on the same slide.
	 */
	states: Map<number, DrawState>;
	frames: MediaFrames;
	/** By objects right on the slide: what effects move of them. */
	ownersByObject: Map<number, number[]>;
	split: ReadonlySet<number>;
}

const MEGABYTE = 1024 * 1024;
/** The runs of a slide that nothing moves. */
const background: ReadonlySet<undefined> = new Set([undefined]);

export const morphing = {
	/** All that it needs, so that the first frame doesn't wait. */
	_paintMorph(this: VectorCompositor, context: RenderContext, leaving: number, entering: number): boolean {
		const found = this._morphOf(context, leaving, entering);
		for (const slide of found ? [found.leaving, found.entering] : []) while (slide.layers.paintNext());
		return found !== undefined;
	},

	/** Nothing where one of the slides can't be drawn by its objects. */
	_morphOf(
		this: VectorCompositor,
		context: RenderContext,
		leavingIndex: number,
		enteringIndex: number,
	): FoundMorph | undefined {
		// The layers are WebGL textures, so any other kind of context can't show a morph this way.
		if (this.disposed || context.isDisposed() || !(context instanceof RenderContextGl)) return undefined;
		const info = TransitionFilterInfo.fromSlideInfo(
			this._metaPresentation?.getSlideInfoByIndex(enteringIndex),
		);
		const mode = pieceModeOf(info);
		this._dropDisposedLayers();
		// A slide without data or layers drops out of the list. If only the entering one is there,
		// it lands in the place of `leaving` and `entering` stays undefined, so the check below
		// still stops.
		const slides = [leavingIndex, enteringIndex].flatMap((index) => {
			const hash = this._metaPresentation?.getSlideHash(index) ?? '';
			const data = this._drawableData(hash);
			const layers = data && this._slideLayers(context, hash, data, mode);
			return layers ? { hash, data, layers } : [];
		});
		const [leaving, entering] = slides;
		if (!leaving || !entering) return undefined;
		const entriesOf = ({ hash, data }: MorphedSlide) =>
			this._slidePieces(data, mode!, this._animatedTargets(hash, data)).entries;
		// Without a mode this is undefined, and `entriesOf` isn't called; that is why it may take
		// the mode for granted.
		const text = mode && {
			...{ leaving: entriesOf(leaving), entering: entriesOf(entering) },
			splitsText: info.transitionSubtype !== TransitionSubType.MORPH,
		};
		// This runs for each frame, but the morph is kept and built anew only when the slides or
		// their text are no longer the same. The hidden objects are therefore read once per morph,
		// not once per frame.
		if (!this.morph?.isBetween(leaving.data, entering.data, text)) {
			const hidden = slides.map(({ hash, data }) => this._hiddenObjects(hash, data));
			this.morph = new SlideMorph(leaving.data, entering.data, hidden[0], hidden[1], text);
			const [before, after] = slides.map(({ layers }) => (layers.textureMemory / MEGABYTE).toFixed(1));
			app.console.debug(
				`VectorCompositor: a morph of ${text?.leaving.length ?? 0} and ${text?.entering.length ?? 0} pieces of text, layers of ${before} and ${after} MB`,
			);
		}
		return { leaving, entering, text, morph: this.morph };
	},

	/** Gone already, or still to come. */
	_hiddenObjects(this: VectorCompositor, slideHash: string, data: VectorPartData): Set<number> {
		const states = [...(this._drawStates(slideHash, data) ?? [])];
		return new Set(states.filter(([, { hidden }]) => hidden).map(([id]) => id));
	},

	_drawMorph(
		this: VectorCompositor,
		context: RenderContext,
		leavingIndex: number,
		enteringIndex: number,
		time: number,
	): boolean {
		const found = this._morphOf(context, leavingIndex, enteringIndex);
		if (!found) return false;
		const { morph, text } = found;
		const [leavingStates, enteringStates] = morph.states(time);
		const leaving = this._morphSide(found.leaving, leavingStates, text?.leaving, morph.leavingSplit);
		const entering = this._morphSide(found.entering, enteringStates, text?.entering, morph.enteringSplit);
		// The leaving background goes first and clears the canvas. The entering one must not
		// clear, as it fades in over the other: at a time of 0.25 it has an alpha of 0.25.
		const isBegun =
			drawPart(leaving, background, true) && drawPart(entering, background, false, { alpha: time });
		if (!isBegun) return false;
		// Gathers owners until the next object belongs to the other slide. For two leaving
		// objects, an entering one and a leaving one, that makes three draws. After the last
		// object there is no next one, so the final group is drawn too.
		let owners = new Set<number>();
		for (const [at, { leaving: isLeaving, id }] of morph.paintOrder.entries()) {
			const side = isLeaving ? leaving : entering;
			for (const owner of side.ownersByObject.get(id) ?? []) owners.add(owner);
			// Neighbours of one slide are drawn together.
			if (morph.paintOrder[at + 1]?.leaving === isLeaving) continue;
			if (!drawPart(side, owners, false)) return false;
			owners = new Set();
		}
		return true;
	},

	_morphSide(
		this: VectorCompositor,
		{ hash, data, layers }: MorphedSlide,
		moves: ReadonlyMap<number, DrawState>,
		pieces: readonly PieceEntry[] = [],
		split: ReadonlySet<number>,
	): MorphSide {
		const animations = this._drawStates(hash, data);
		const states = new Map<number, DrawState>();
		const ownersByObject = new Map<number, number[]>();
		// The morph moves only objects right on the slide, so each target is traced up to the one
		// it lies in. With target 12 in group 7, `ownersByObject` gets 12 under 7, and 12 takes
		// the move of 7 on top of its own effect.
		const onSlide = new Set(topObjects(data));
		for (const target of this._animatedTargets(hash, data).keys()) {
			const top = ownerOf(data, target, onSlide);
			if (top === undefined) continue;
			ownersByObject.set(top, [...(ownersByObject.get(top) ?? []), target]);
			states.set(target, overMove(moves.get(top), animations?.get(target)));
		}
		for (const { key, owner } of pieces) {
			const move = moves.get(key);
			if (!move) continue;
			// Only these four go from the effect on the object to its pieces. Paragraph states and
			// overrides of colour or text stay behind, as pieces are painted without them.
			const { hidden, transform, alpha, clip } = animations?.get(owner) ?? {};
			states.set(key, overMove(move, { hidden, transform, alpha, clip }));
		}
		return { layers, states, frames: this._mediaFrames(hash, data), ownersByObject, split };
	},
};

/** What an effect has made of an object goes along. */
function overMove(move: DrawState | undefined, animation: DrawState | undefined): DrawState {
	if (!move || !animation) return move ?? animation ?? {};
	// The move counts as the owner: the effect's transform comes first and then the move, and
	// alphas are multiplied, so 0.5 and 0.5 give 0.25.
	const state = overOwner(move, animation);
	const { paragraphs } = animation;
	if (!paragraphs) return state;
	// `overOwner` returns no paragraphs, so they are put back here. Their states already contain
	// that of their object, and only the move is added; adding the object's state again would
	// apply its effect twice.
	const moved = [...paragraphs].map(([index, own]) => [index, overOwner(move, own)] as const);
	return { ...state, paragraphs: new Map(moved) };
}

function drawPart(
	{ layers, states, frames, split }: MorphSide,
	owners: ReadonlySet<number | undefined>,
	clear: boolean,
	restState?: DrawState,
): boolean {
	// Where the layers can't begin, nothing is drawn and `end` isn't called. The callers then give
	// up the whole frame.
	if (!layers.begin(undefined, clear)) return false;
	layers.drawLayers(states, frames, owners, restState, split);
	layers.end();
	return true;
}

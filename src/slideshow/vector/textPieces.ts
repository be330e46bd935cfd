/** Slides that a morph leads to or from: each of their objects moves by itself, and so do the words or letters of their texts. */

import type { VectorPartData } from '../../app/vector/VectorPartData';
import { ObjectKind } from '../../protocol/vectors/pages';
import { MorphMatcher } from '../morph/MorphMatcher';
import type { PieceEntry } from '../morph/SlideMorph';
import { TransitionFilterInfo } from '../transition/TransitionFilterInfo';
import { TransitionSubType } from '../transition/types';
import type { Targets } from './targets';
import type { VectorCompositor } from './VectorCompositor';
import type { LayerPiece } from './VectorSlideLayers';

export type PieceMode = 'words' | 'characters';

/**
 * The pieces of a slide's texts. The lists stay the same objects until the slide changes: layers and morphs know them
 * by that.
 */
export interface SlidePieces {
	entries: readonly PieceEntry[];
	/** As the layers take them, in the same order. */
	layerPieces: readonly LayerPiece[];
}

const { MORPH, MORPHBYWORD, MORPHBYCHARACTER } = TransitionSubType;

/** What lies right on the slide. What is in a group moves with it. */
export function topObjects({ order, objects }: VectorPartData): number[] {
	return order.filter((id) => {
		const entry = objects.get(id);
		return entry && !entry.parent && !entry.kind;
	});
}

export function pieceModeOf(info: TransitionFilterInfo | undefined): PieceMode | undefined {
	const subtype = info?.transitionSubtype;
	if (subtype === MORPH || subtype === MORPHBYWORD) return 'words';
	return subtype === MORPHBYCHARACTER ? 'characters' : undefined;
}

export const textPieces = {
	/** The one that leads to the slide comes first. */
	_morphsOf(this: VectorCompositor, slideHash: string): TransitionFilterInfo[] {
		const info = this._metaPresentation?.getSlideInfo(slideHash);
		if (!info) return [];
		const next = info.next === undefined ? undefined : this._metaPresentation?.getSlideInfo(info.next);
		return [info, next]
			.map((slideInfo) => TransitionFilterInfo.fromSlideInfo(slideInfo))
			.filter((transition) => transition.isMorph());
	},

	_defaultPieceMode(this: VectorCompositor, slideHash: string): PieceMode | undefined {
		return this._morphsOf(slideHash).map(pieceModeOf).find(Boolean);
	},

	_slidePieces(this: VectorCompositor, data: VectorPartData, mode: PieceMode, targets: Targets): SlidePieces {
		const { version } = data;
		let kept = this.textPieces.get(data);
		if (kept?.version !== version) {
			kept = { version, byMode: new Map() };
			this.textPieces.set(data, kept);
		}
		const known = kept.byMode.get(mode);
		if (known) return known;
		const entries: PieceEntry[] = [];
		for (const owner of topObjects(data)) {
			const entry = data.objects.get(owner)!;
			const isWhole = entry.emptyPlaceholder || entry.objectKind === ObjectKind.table;
			if (isWhole || targets.get(owner)?.length) continue;
			for (const piece of MorphMatcher.textPiecesOf(entry, mode === 'characters')?.pieces ?? []) {
				entries.push({ key: -entries.length - 1, owner, piece });
			}
		}
		const layerPieces = entries.map(({ key, owner, piece: { paragraph, clip } }) => ({
			...{ key, owner, paragraph },
			frame: clip,
		}));
		const pieces = { entries, layerPieces };
		kept.byMode.set(mode, pieces);
		return pieces;
	},
};

/**
 * How one slide turns into the next: what both have glides to its new place, and the rest fades. It tells the look of each
 * object and each piece of text at any time from 0 to 1; the compositor draws both slides so. At half time, both copies of
 * what glides lie on each other and hide what is below.
 */

import type { DrawState } from '../../app/vector/slides/drawStates';
import type { Matrix2D } from '../../geometry/Matrix2D';
import { MorphMatcher } from './MorphMatcher';
import type { MorphedSlide } from './objects';
import type { TextPiece } from './pieces';
import { type MorphPlace, places } from './places';

/** A word or a letter that can travel by itself. */
export interface PieceEntry {
	/** Below 0, so that it is no object's id. */
	readonly key: number;
	/** The object whose text it is from. */
	readonly owner: number;
	readonly piece: TextPiece;
}

export interface MorphText {
	leaving: readonly PieceEntry[];
	entering: readonly PieceEntry[];
	/** Words or letters go from any object to any other. Else they stay in theirs, and only objects are matched. */
	splitsText: boolean;
}

interface Tree extends MorphedSlide {
	readonly version: number;
}

/** In the order in which they are drawn. */
export interface PaintStep {
	/** Which of the slides. */
	leaving: boolean;
	id: number;
}

/** It keeps its size, and its place in the text, while its object moves, grows and turns. */
interface AnchoredPiece {
	entry: PieceEntry;
	/** Its place in `pairs`. */
	pair: number;
	/** As the object sees it. */
	from: Matrix2D;
	to: Matrix2D;
	/** The other slide has it too. */
	paired: boolean;
}

const alphaOfPair = (isLeaving: boolean, t: number) => Math.min(1, 2 * (isLeaving ? 1 - t : t));
/** The moving copies are all that there is at half time. */
const alphaAlone = (isLeaving: boolean, t: number) => Math.max(0, isLeaving ? 1 - 2 * t : 2 * t - 1);

export class SlideMorph {
	readonly pairs: { leaving: number; entering: number }[] = [];
	readonly places: [leaving: MorphPlace, entering: MorphPlace][] = [];
	readonly leavingAlone: readonly number[];
	readonly enteringAlone: readonly number[];
	readonly paintOrder: readonly PaintStep[];
	/** Their texts are drawn as pieces. */
	readonly leavingSplit = new Set<number>();
	readonly enteringSplit = new Set<number>();

	// --- Pieces that go anywhere
	readonly piecePairs: [leaving: PieceEntry, entering: PieceEntry][] = [];
	leavingLonePieces: readonly PieceEntry[] = [];
	enteringLonePieces: readonly PieceEntry[] = [];

	// --- Or stay in their objects
	readonly anchoredPieces: [leaving: AnchoredPiece[], entering: AnchoredPiece[]] = [[], []];

	/** Slides are changed in place. */
	private readonly versions: readonly number[];

	/** Those that are hidden now take no part. */
	constructor(
		private readonly leaving: Tree,
		private readonly entering: Tree,
		leavingHidden: ReadonlySet<number>,
		enteringHidden: ReadonlySet<number>,
		private readonly text?: MorphText,
	) {
		this.versions = [leaving.version, entering.version];
		const ofLeaving = MorphMatcher.candidates(leaving, leavingHidden);
		const ofEntering = MorphMatcher.candidates(entering, enteringHidden);
		if (!text?.splitsText) this.pairObjects(ofLeaving, leavingHidden, enteringHidden);
		const paired = [this.pairs.map((pair) => pair.leaving), this.pairs.map((pair) => pair.entering)];
		this.leavingAlone = ofLeaving.filter((id) => !paired[0].includes(id));
		this.enteringAlone = ofEntering.filter((id) => !paired[1].includes(id));
		this.paintOrder = this.orderObjects(ofLeaving, ofEntering);
		if (text?.splitsText) this.pairPieces(text, new Set(ofLeaving), new Set(ofEntering));
		else if (text) for (const at of this.pairs.keys()) this.anchorPieces(text, at);
	}

	/** Whether it was made for these slides as they are now. */
	isBetween(leaving: Tree, entering: Tree, text?: MorphText): boolean {
		const { versions, text: own } = this;
		return (
			this.leaving === leaving &&
			this.entering === entering &&
			leaving.version === versions[0] &&
			entering.version === versions[1] &&
			own?.leaving === text?.leaving &&
			own?.entering === text?.entering &&
			own?.splitsText === text?.splitsText
		);
	}

	// --- What belongs together

	private pairObjects(
		order: readonly number[],
		leavingHidden: ReadonlySet<number>,
		enteringHidden: ReadonlySet<number>,
	): void {
		const { leaving, entering } = this;
		const { pairs } = MorphMatcher.match(leaving, entering, leavingHidden, enteringHidden);
		const partners = new Map(pairs);
		for (const id of order) {
			const partner = partners.get(id);
			if (partner === undefined) continue;
			const place = places.placeOf(leaving.objects.get(id)!);
			const nextPlace = places.placeOf(entering.objects.get(partner)!);
			if (!place || !nextPlace) continue;
			this.pairs.push({ leaving: id, entering: partner });
			this.places.push([place, nextPlace]);
		}
	}

	/** The old copy of an object lies right below the new one, and what only goes keeps its place among the old ones. */
	private orderObjects(ofLeaving: readonly number[], ofEntering: readonly number[]): PaintStep[] {
		const steps: PaintStep[] = [];
		const partners = new Map(this.pairs.map((pair) => [pair.entering, pair.leaving]));
		const alone = new Set(this.leavingAlone);
		let position = 0;
		const addAloneUpTo = (end: number) => {
			for (const id of ofLeaving.slice(position, end)) if (alone.has(id)) steps.push({ leaving: true, id });
			position = Math.max(position, end);
		};
		for (const id of ofEntering) {
			const partner = partners.get(id);
			if (partner !== undefined) {
				const at = ofLeaving.indexOf(partner);
				addAloneUpTo(at);
				position = Math.max(position, at + 1);
				steps.push({ leaving: true, id: partner });
			}
			steps.push({ leaving: false, id });
		}
		addAloneUpTo(ofLeaving.length);
		return steps;
	}

	private pairPieces(text: MorphText, ofLeaving: ReadonlySet<number>, ofEntering: ReadonlySet<number>): void {
		const leaving = text.leaving.filter(({ owner }) => ofLeaving.has(owner));
		const entering = text.entering.filter(({ owner }) => ofEntering.has(owner));
		for (const { owner } of leaving) this.leavingSplit.add(owner);
		for (const { owner } of entering) this.enteringSplit.add(owner);
		const match = MorphMatcher.matchPieces(...([leaving, entering].map(piecesOf) as PieceLists));
		for (const [one, other] of match.pairs) this.piecePairs.push([leaving[one], entering[other]]);
		this.leavingLonePieces = match.leavingOnly.map((at) => leaving[at]);
		this.enteringLonePieces = match.enteringOnly.map((at) => entering[at]);
	}

	private anchorPieces(text: MorphText, pair: number): void {
		const ids = this.pairs[pair];
		const [place, nextPlace] = this.places[pair];
		const leaving = text.leaving.filter(({ owner }) => owner === ids.leaving);
		const entering = text.entering.filter(({ owner }) => owner === ids.entering);
		if (leaving.length) this.leavingSplit.add(ids.leaving);
		if (entering.length) this.enteringSplit.add(ids.entering);
		const within =
			(anchor: MorphPlace) =>
			({ piece: { frame } }: PieceEntry): Matrix2D => {
				const toAnchor = places.anchorOf(anchor).invert();
				return toAnchor ? frame.then(toAnchor) : frame;
			};
		const [atStart, atEnd] = [within(place), within(places.endOf(place, nextPlace))];
		const [ofLeaving, ofEntering] = this.anchoredPieces;
		const match = MorphMatcher.matchPieces(...([leaving, entering].map(piecesOf) as PieceLists));
		for (const [one, other] of match.pairs) {
			const way = { pair, from: atStart(leaving[one]), to: atEnd(entering[other]), paired: true };
			ofLeaving.push({ entry: leaving[one], ...way });
			ofEntering.push({ entry: entering[other], ...way });
		}
		const stay = (entry: PieceEntry, frame: Matrix2D): AnchoredPiece => ({
			...{ entry, pair, from: frame, to: frame },
			paired: false,
		});
		for (const at of match.leavingOnly) ofLeaving.push(stay(leaving[at], atStart(leaving[at])));
		for (const at of match.enteringOnly) ofEntering.push(stay(entering[at], atEnd(entering[at])));
	}

	// --- How it looks

	/** By the ids of objects and the keys of pieces. */
	states(t: number): [leaving: Map<number, DrawState>, entering: Map<number, DrawState>] {
		const [leaving, entering] = [new Map<number, DrawState>(), new Map<number, DrawState>()];
		const current = this.places.map(([place, nextPlace]) => places.placeAt(place, nextPlace, t));
		for (const [at, pair] of this.pairs.entries()) {
			const [place, nextPlace] = this.places[at];
			const move = (from: MorphPlace) => places.moving(from, current[at]);
			leaving.set(pair.leaving, { transform: move(place), alpha: alphaOfPair(true, t) });
			entering.set(pair.entering, { transform: move(nextPlace), alpha: alphaOfPair(false, t) });
		}
		for (const id of this.leavingAlone) leaving.set(id, { alpha: 1 - t });
		for (const id of this.enteringAlone) entering.set(id, { alpha: t });
		this.addPieces(leaving, entering, t);
		for (const [side, pieces] of this.anchoredPieces.entries()) {
			const isLeaving = side === 0;
			const states = isLeaving ? leaving : entering;
			for (const { entry, pair, from, to, paired } of pieces) {
				const frame = MorphMatcher.interpolate(from, to, t).then(places.anchorOf(current[pair]));
				const alpha = paired ? alphaOfPair(isLeaving, t) : alphaAlone(isLeaving, t);
				states.set(entry.key, { transform: mappingOf(entry, frame), alpha });
			}
		}
		return [leaving, entering];
	}

	private addPieces(leaving: Map<number, DrawState>, entering: Map<number, DrawState>, t: number): void {
		for (const [one, other] of this.piecePairs) {
			const frame = MorphMatcher.interpolate(one.piece.frame, other.piece.frame, t);
			leaving.set(one.key, { transform: mappingOf(one, frame), alpha: alphaOfPair(true, t) });
			entering.set(other.key, { transform: mappingOf(other, frame), alpha: alphaOfPair(false, t) });
		}
		for (const { key } of this.leavingLonePieces) leaving.set(key, { alpha: alphaAlone(true, t) });
		for (const { key } of this.enteringLonePieces) entering.set(key, { alpha: alphaAlone(false, t) });
	}
}

type PieceLists = [leaving: TextPiece[], entering: TextPiece[]];

const piecesOf = (entries: readonly PieceEntry[]) => entries.map(({ piece }) => piece);

const mappingOf = ({ piece }: PieceEntry, frame: Matrix2D) =>
	MorphMatcher.mapping(piece.frame, frame) ?? undefined;

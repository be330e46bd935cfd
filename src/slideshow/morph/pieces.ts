/** Texts taken apart into words or letters, each of which travels to where the same one stands on the next slide. */

import { Matrix2D } from '../../geometry/Matrix2D';
import type { Point } from '../../geometry/Point';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive, RunPrimitive } from '../../protocol/vectors/primitives';
import { passedOver } from '../../vector/text/paragraphs';
import { TextRun } from '../../vector/typing/TextRun';
import { visibleTextOf } from './objects';

export interface TextPiece {
	text: string;
	/** The number of its paragraph. */
	paragraph: number;
	/** The unit square onto its box on the slide. */
	frame: Matrix2D;
	/** The unit square onto the box along which the piece is cut out of its paragraph. */
	clip: Matrix2D;
}

export interface TextPieces {
	pieces: TextPiece[];
	paragraphCount: number;
}

export interface PieceMatch {
	/** By their places in the two lists. */
	pairs: [leaving: number, entering: number][];
	leavingOnly: number[];
	enteringOnly: number[];
}

type Range = [from: number, to: number];

/** How far a piece reaches from the baseline, in font sizes: accents and the ends of letters lie within. */
const pieceAscent = 1.15;
const pieceDescent = 0.4;

const middleOf = ({ frame }: TextPiece) => frame.apply(0.5, 0.5);

export const textPieces = {
	/** Nothing where some of the text can't be taken apart: it then stays whole. */
	textPiecesOf({ primitives = [] }: VectorEntry, characters: boolean): TextPieces | undefined {
		const found = textPieces.findTextBlock(primitives, Matrix2D.IDENTITY);
		const paragraphs = found?.block.children?.filter(({ type }) => type === 'textHierarchyParagraph') ?? [];
		if (!found || !paragraphs.length) return undefined;
		const collected: TextPiece[] = [];
		const isWhole = paragraphs.every((paragraph, index) =>
			textPieces.collectChildren(paragraph, found.matrix, index, characters, collected),
		);
		return isWhole ? { pieces: collected, paragraphCount: paragraphs.length } : undefined;
	},

	findTextBlock(
		primitives: readonly Primitive[],
		matrix: Matrix2D,
	): { block: Primitive; matrix: Matrix2D } | undefined {
		for (const primitive of primitives) {
			if (primitive.type === 'textHierarchyBlock') return { block: primitive, matrix };
			if (passedOver.has(primitive.type)) continue;
			const found = textPieces.findTextBlock(primitive.children ?? [], textPieces.within(primitive, matrix));
			if (found) return found;
		}
		return undefined;
	},

	/** The space of a primitive's children. */
	within(primitive: Primitive, matrix: Matrix2D): Matrix2D {
		return TextRun.childMatrix(primitive, matrix);
	},

	/** False when some of it can't be taken apart. */
	collectPieces(
		primitive: Primitive,
		matrix: Matrix2D,
		paragraph: number,
		characters: boolean,
		collected: TextPiece[],
	): boolean {
		const collect = TextRun.isTextRun(primitive) ? textPieces.collectRunPieces : textPieces.collectChildren;
		return collect(primitive, matrix, paragraph, characters, collected);
	},

	collectChildren(
		primitive: Primitive,
		matrix: Matrix2D,
		paragraph: number,
		characters: boolean,
		collected: TextPiece[],
	): boolean {
		const inside = textPieces.within(primitive, matrix);
		return (primitive.children ?? []).every((child) =>
			textPieces.collectPieces(child, inside, paragraph, characters, collected),
		);
	},

	collectRunPieces(
		run: RunPrimitive,
		matrix: Matrix2D,
		paragraph: number,
		characters: boolean,
		collected: TextPiece[],
	): boolean {
		const text = visibleTextOf(run);
		if (!text) return true;
		const own = Matrix2D.fromArray(run.matrix);
		const { advances = [], rtl } = run;
		const xLength = own?.lengthOfXAxis();
		if (rtl || !own || !xLength || advances.length < text.length) return false;
		const places = [0];
		for (const advance of advances.slice(0, text.length)) places.push(places.at(-1)! + advance);
		const toSlide = own.then(matrix);
		const boxOf = (left: number, right: number) => {
			const width = (right - left) / xLength;
			const height = pieceAscent + pieceDescent;
			return new Matrix2D(width, 0, 0, height, left / xLength, -pieceAscent).then(toSlide);
		};
		for (const [from, to] of textPieces.rangesOf(text, characters)) {
			const [left, right] = [places[from], places[to]];
			if (right <= left) continue;
			const frame = boxOf(left, right);
			// The slant of a letter reaches into the blank beside it.
			const before = from > 0 ? advances[from - 1] / 2 : 0;
			const behind = to < text.length ? advances[to] / 2 : 0;
			const clip = characters ? frame : boxOf(left - before, right + behind);
			collected.push({ text: text.slice(from, to), paragraph, frame, clip });
		}
		return true;
	},

	/** In UTF-16 units, without the blanks. */
	rangesOf(text: string, characters: boolean): Range[] {
		const parts = text.matchAll(characters ? /[\ud800-\udbff].|\S/gs : /\S+/g);
		return [...parts].map(({ 0: part, index }) => [index, index + part.length]);
	},

	/** Those that read the same, in their order. */
	matchPieces(leaving: readonly TextPiece[], entering: readonly TextPiece[]): PieceMatch {
		const groups = new Map<string, [leaving: number[], entering: number[]]>();
		for (const [side, list] of [leaving, entering].entries()) {
			for (const [at, { text }] of list.entries()) {
				const group = groups.get(text) ?? [[], []];
				groups.set(text, group);
				group[side].push(at);
			}
		}
		const pairs = [...groups.values()].flatMap(([ones, others]) => {
			const ofOnes = ones.map((at) => middleOf(leaving[at]));
			const ofOthers = others.map((at) => middleOf(entering[at]));
			return textPieces
				.pairInOrder(ofOnes, ofOthers)
				.map(([one, other]): [number, number] => [ones[one], others[other]]);
		});
		pairs.sort(([one], [other]) => one - other);
		const aloneIn = (list: readonly TextPiece[], side: 0 | 1) => {
			const paired = new Set(pairs.map((pair) => pair[side]));
			return [...list.keys()].filter((at) => !paired.has(at));
		};
		return { pairs, leavingOnly: aloneIn(leaving, 0), enteringOnly: aloneIn(entering, 1) };
	},

	/** As many pairs as the shorter list allows, without a crossing, and as near to each other as they can be. */
	pairInOrder(one: readonly Point[], other: readonly Point[]): [one: number, other: number][] {
		if (one.length > other.length) return textPieces.pairInOrder(other, one).map(([at, its]) => [its, at]);
		const [count, width] = [one.length, other.length + 1];
		// The least sum of distances between the first i of one and as many among the first j of the other.
		const costs = new Float64Array((count + 1) * width);
		for (let i = 1; i <= count; i++) {
			for (let j = i; j < width; j++) {
				const paired = costs[(i - 1) * width + j - 1] + one[i - 1].distanceTo(other[j - 1]);
				costs[i * width + j] = j > i ? Math.min(paired, costs[i * width + j - 1]) : paired;
			}
		}
		const pairs: [number, number][] = [];
		for (let i = count, j = other.length; i > 0; i--, j--) {
			while (j > i && costs[i * width + j] === costs[i * width + j - 1]) j--;
			pairs.unshift([i - 1, j - 1]);
		}
		return pairs;
	},
};

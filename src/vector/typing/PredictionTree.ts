/**
 * The text on a page that is drawn from its objects, as a tree in which carets are found and letters are laid. Who edits
 * it gives it primitives of their own (`copyToEdit`): what the server has sent stays as it is.
 */

import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive } from '../../protocol/vectors/primitives';
import { CaretPosition } from './CaretPosition';
import { splitsCharacter } from './letters';
import { locate, onLine, type ParagraphCaret, showsOtherText } from './paragraphText';
import type { TextMeasurer } from './TextMeasurer';
import { TextRun } from './TextRun';

/** Of a page, what has texts on it. */
export interface TextPage {
	readonly objects: ReadonlyMap<number, VectorEntry>;
	/** From back to front. */
	readonly order: readonly number[];
	/**
	 * The object whose text an entry shows, for who writes here; without this, each has its own. The paragraphs of a text
	 * document are entries that have their frame in common.
	 */
	textOf?(entry: VectorEntry): number | undefined;
}

/** The entry with primitives that may be edited. */
export function copyToEdit(entry: VectorEntry): VectorEntry {
	return { ...entry, primitives: entry.primitives?.map(copy) };
}

function copy(primitive: Primitive): Primitive {
	const { children } = primitive;
	return children ? { ...primitive, children: children.map(copy) } : { ...primitive };
}

export class PredictionTree {
	constructor(
		readonly data: TextPage,
		readonly measurer: TextMeasurer,
		/** Something stands below the paragraphs, which only the server moves: they keep their number of lines. */
		readonly fixedLines = false,
	) {}

	/** The place of the caret that is drawn there, in twips of the page. */
	caretAt(x: number, top: number, bottom: number, logical?: ParagraphCaret): CaretPosition | undefined {
		let nearest: { run: TextRun; objectId: number; siblings: TextRun[] } | undefined;
		let least = Number.POSITIVE_INFINITY;
		for (const [objectId, siblings] of this.texts()) {
			for (const run of siblings) {
				if (run.rotated || !onLine(run, top, bottom)) continue;
				if (!logical && showsOtherText(run, siblings)) continue;
				const distance = Math.max(run.x - x, x - run.slideX(run.width(this.measurer)), 0);
				// Typing may have moved the text away from the caret that is drawn, but not its number.
				if (distance >= least || (!logical && distance >= run.fontSize)) continue;
				least = distance;
				nearest = { run, objectId, siblings };
			}
		}
		if (!nearest) return undefined;
		const { run, objectId, siblings } = nearest;
		if (logical) return this.positionOf(logical, objectId, siblings, run.baseline);
		const positions = run.characterPositions(this.measurer);
		return this.positionIn(run, PredictionTree.nearestBoundary(run, positions, x), objectId, siblings);
	}

	/** The place of a caret that is known by its paragraph and index in the text of an object. */
	caretIn(objectId: number, logical: ParagraphCaret): CaretPosition | undefined {
		return this.positionOf(logical, objectId, this.runsOf(objectId));
	}

	/** Where between the run's letters is closest to a place on the page. */
	static nearestBoundary(run: TextRun, positions: readonly number[], x: number): number {
		const { visibleText } = run;
		let nearest = 0;
		let least = Number.POSITIVE_INFINITY;
		for (const [offset, position] of positions.entries()) {
			const distance = Math.abs(run.slideX(position) - x);
			if (distance >= least || splitsCharacter(visibleText, offset)) continue;
			nearest = offset;
			least = distance;
		}
		return nearest;
	}

	/** By the objects that have them, from back to front. */
	private texts(): Map<number, TextRun[]> {
		const texts = new Map<number, TextRun[]>();
		for (const { object, entry } of this.entries()) {
			const runs = texts.get(object) ?? [];
			texts.set(object, TextRun.collect(entry.primitives ?? [], undefined, runs));
		}
		return texts;
	}

	runsOf(objectId: number): TextRun[] {
		const runs: TextRun[] = [];
		for (const { object, entry } of this.entries()) {
			if (object === objectId) TextRun.collect(entry.primitives ?? [], undefined, runs);
		}
		return runs;
	}

	private *entries(): Generator<{ object: number; entry: VectorEntry }> {
		const { objects, order } = this.data;
		for (const id of order) {
			const entry = objects.get(id);
			const object = entry && (this.data.textOf ? this.data.textOf(entry) : id);
			if (object !== undefined) yield { object, entry: entry! };
		}
	}

	private positionOf(
		logical: ParagraphCaret,
		objectId: number,
		siblings: TextRun[],
		baseline?: number,
	): CaretPosition | undefined {
		const place = locate(siblings, logical, baseline);
		if (!place) return undefined;
		const offset = Math.max(0, Math.min(place.offset, place.run.length));
		return this.positionIn(place.run, offset, objectId, siblings);
	}

	private positionIn(
		run: TextRun,
		offset: number,
		objectId: number,
		objectRuns: readonly TextRun[],
	): CaretPosition | undefined {
		const rightward = objectRuns.filter(
			(other) => other !== run && other.baseline === run.baseline && other.x > run.x,
		);
		// What is turned can't be moved along the line.
		if (rightward.some(({ transform }) => transform.b !== 0 || transform.c !== 0)) return undefined;
		const { measurer, fixedLines } = this;
		const positions = run.characterPositions(measurer);
		return new CaretPosition(run, offset, rightward, positions, objectRuns, measurer, objectId, fixedLines);
	}
}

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
import { compareRuns, isBehindTab, TextRun } from './TextRun';

/** Of a page, what has texts on it. */
export interface TextPage {
	readonly objects: ReadonlyMap<number, VectorEntry>;
	/** From back to front. */
	readonly order: readonly number[];
}

const edited = new WeakSet<VectorEntry>();
/** Of the others, which stay as they are. */
const knownRuns = new WeakMap<VectorEntry, readonly TextRun[]>();

/** The entry with primitives that may be edited; another one again where they are the view's own already. */
export function copyToEdit(entry: VectorEntry): VectorEntry {
	const own = edited.has(entry) ? { ...entry } : { ...entry, primitives: entry.primitives?.map(copy) };
	edited.add(own);
	return own;
}

export function textRunsOf(entry: VectorEntry): readonly TextRun[] {
	let runs = knownRuns.get(entry);
	if (!runs) {
		runs = TextRun.collect(entry.primitives ?? []);
		if (!edited.has(entry)) knownRuns.set(entry, runs);
	}
	return runs;
}

function copy(primitive: Primitive): Primitive {
	const { children } = primitive;
	return children ? { ...primitive, children: children.map(copy) } : { ...primitive };
}

/**
 * What shows the text of an object: the entry in which the view writes, or else somebody else, if there is one; its own
 * otherwise. The paragraphs of a text document are entries each, in a frame that they share.
 */
export function textEntriesOf(
	{ objects, order }: TextPage,
	objectId: number,
	viewId?: number,
): VectorEntry[] {
	const entries: VectorEntry[] = [];
	let written: VectorEntry | undefined;
	for (const id of order) {
		const entry = objects.get(id);
		if (!entry || (id !== objectId && entry.parent !== objectId)) continue;
		if (entry.kind !== 'texteditoverlay') entries.push(entry);
		else if (!written || entry.viewId === viewId) written = entry;
	}
	return written ? [written] : entries;
}

export class PredictionTree {
	constructor(
		readonly data: TextPage,
		readonly measurer: TextMeasurer,
		/** Something stands below the paragraphs, which only the server moves: they keep their number of lines. */
		readonly fixedLines = false,
		/** Who writes. */
		readonly viewId?: number,
	) {}

	/** The place of the caret that is drawn there, in twips of the page. */
	caretAt(x: number, top: number, bottom: number, logical?: ParagraphCaret): CaretPosition | undefined {
		let nearest: { run: TextRun; objectId: number; siblings: TextRun[] } | undefined;
		let least = Number.POSITIVE_INFINITY;
		for (const objectId of this.data.order) {
			const siblings = TextRun.collect(this.data.objects.get(objectId)?.primitives ?? []);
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
		if (logical) return this.positionOf(logical, objectId, siblings, run);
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

	private runsOf(objectId: number): readonly TextRun[] {
		return textEntriesOf(this.data, objectId, this.viewId).flatMap(textRunsOf);
	}

	private positionOf(
		logical: ParagraphCaret,
		objectId: number,
		siblings: readonly TextRun[],
		onItsLine?: TextRun,
	): CaretPosition | undefined {
		const place = locate(siblings, logical, onItsLine);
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
			(other) =>
				other !== run && other.isOnLineOf(run) && compareRuns(run, other) < 0 && !isBehindTab(other, run),
		);
		// What is turned can't be moved along the line.
		if (rightward.some(({ transform }) => transform.b !== 0 || transform.c !== 0)) return undefined;
		const { measurer, fixedLines } = this;
		const positions = run.characterPositions(measurer);
		return new CaretPosition(run, offset, rightward, positions, objectRuns, measurer, objectId, fixedLines);
	}
}

/** Shows what this view types on the pages that are drawn here, and the caret behind it, before the server has answered. */

import { app } from '../../../core/app';
import type { CursorReport } from '../../../protocol/cursors';
import { type Answer, readCaret, type TextCaret } from '../../../vector/typing/inputs';
import { PredictionTree, textEntriesOf, textRunsOf } from '../../../vector/typing/PredictionTree';
import type { TextMeasurer } from '../../../vector/typing/TextMeasurer';
import { TextPrediction } from '../../../vector/typing/TextPrediction';
import { InputSequence } from '../../connection/InputSequence';
import { vectorChanges } from '../VectorChangeListeners';
import type { VectorPartData } from '../VectorPartData';

/** Who keeps the pages. */
export interface PageKeeper {
	readonly measurer: TextMeasurer;
	heldPages(): Iterable<VectorPartData>;
	/** False while changes of it may be missing: an answer brings them. */
	isUpToDate(page: VectorPartData): boolean;
	/** Where in the document it lies, in twips. */
	cornerOf(page: VectorPartData): readonly [x: number, y: number];
}

export class PageTyping {
	private readonly prediction: TextPrediction;
	/** Most letters go where the one before went. */
	private written?: VectorPartData;
	/** The number of the last input that has left. */
	private newestSent = 0;
	/** Of the caret on a page that is on its way. */
	private heldReport?: CursorReport;

	constructor(private readonly keeper: PageKeeper) {
		this.prediction = new TextPrediction({
			measurer: keeper.measurer,
			get viewId() {
				return app.map._docLayer._viewId;
			},
			get keepsDeleted() {
				return app.map.stateChangeHandler.statusOf('.vyx:TrackChanges').isOn;
			},
			pageOf: (caret) => this.pageOf(caret),
		});
	}

	inputSent(message: string | Blob): void {
		this.newestSent = InputSequence.numberOf(message) ?? this.newestSent;
		if (!this.prediction.sent(message) || this.prediction.latestShown?.kind === 'caret') return;
		vectorChanges.fire([]);
		this.showCaret(this.isParagraphPushed);
	}

	/** None of what is on its way will be answered. The caret goes back too: what is typed next goes where it stands. */
	inputDropped(): void {
		const caret = this.prediction.forget();
		this.heldReport = undefined;
		vectorChanges.fire([]);
		if (caret) this.showCaretAt(caret);
	}

	allHandled(): void {
		this.prediction.allHandled();
	}

	/** `take` puts what the server has sent into the page that is held, or into its place. */
	pageAnswered<Result>(page: VectorPartData | undefined, answer: Answer, take: () => Result): Result {
		const { showsAllTyped } = this;
		const result = this.prediction.pageAnswered(page, answer, take);
		this.showCaret(showsAllTyped);
		// If it was the last one, nothing else tells where the caret is.
		const report = this.prediction.typedCaret ? undefined : this.heldReport;
		if (report) app.map._docLayer._onInvalidateCursorMsg(report);
		return result;
	}

	changeBelow(change: () => void): void {
		this.prediction.changeBelow(change);
	}

	/** Somebody begins to type with the object selected: the server opens its text, with the caret at its end. */
	openTextOf(page: VectorPartData, objectId: number): void {
		const runs = textEntriesOf(page, objectId, app.map._docLayer._viewId).flatMap(textRunsOf);
		const paragraph = Math.max(...runs.map((run) => run.paragraph ?? 0));
		const index = Math.max(...runs.flatMap((run) => (run.paragraph === paragraph ? run.text.length : [])));
		if (!runs.length) return;
		const caret = { object: objectId, paragraph, index };
		this.prediction.openAt(caret, app.file.inputSequence + 1);
		this.showCaretAt(caret);
	}

	get hasOpenedText(): boolean {
		return this.prediction.hasOpenedText;
	}

	/** Whether this view's caret is ahead of the report, and stays. */
	keepPredictedCaret(report: CursorReport): boolean {
		const { prediction } = this;
		const inputSequence = Number(report.inputSequence ?? 0);
		const { typedCaret } = prediction;
		const page = typedCaret && this.pageOf(typedCaret);
		// What it includes would be gone until the page has come.
		this.heldReport = page && !this.keeper.isUpToDate(page) ? report : undefined;
		if (this.heldReport) return true;
		const { showsAllTyped } = this;
		if (prediction.caretAnswered({ inputSequence, caret: readCaret(report) })) {
			vectorChanges.fire([]);
			this.showCaret(showsAllTyped);
		}
		return prediction.typedCaret !== undefined;
	}

	get isCaretKnown(): boolean {
		return this.prediction.isCaretKnown;
	}

	canPredictAtCaret(): boolean {
		const { object, logical, anchor } = app.file.textCursor;
		const isKnown = object !== undefined && logical !== undefined;
		return this.prediction.canTypeAt(isKnown ? { object, ...logical, anchor } : undefined);
	}

	/** All that was typed shows already: if its line moves with an answer, somebody else has pushed it. */
	private get showsAllTyped(): boolean {
		return this.prediction.typedCaret !== undefined && this.prediction.isAllShown;
	}

	/**
	 * What is typed stays in its paragraph. Where that has another number than the caret was reported with, somebody else
	 * has pushed it, and the report of that is on its way.
	 */
	private get isParagraphPushed(): boolean {
		const { typedCaret, isCaretKnown } = this.prediction;
		const { object, logical } = app.file.textCursor;
		// After Enter the number is another one, too, until its answer has told the caret.
		return isCaretKnown && typedCaret?.object === object && typedCaret?.paragraph !== logical?.paragraph;
	}

	private showCaret(isPushed = false): void {
		const { typedCaret: caret, latestShown } = this.prediction;
		// It has been moved since, and the server will hear of that in a moment.
		const isMovedSince = app.file.inputSequence > this.newestSent;
		if (!caret || latestShown?.kind === 'caret' || isMovedSince) return;
		this.showCaretAt(caret, isPushed);
	}

	private showCaretAt(caret: TextCaret, isPushed = false): void {
		const page = this.pageOf(caret);
		const geometry = this.prediction.geometryOf(caret);
		if (!page || !geometry) return;
		const [left, top] = this.keeper.cornerOf(page);
		const { object, paragraph, index } = caret;
		// The distance of the lines may be another one than the height of the letters.
		const { textCursor } = app.file;
		const height = (textCursor.object === object && textCursor.reported?.[3]) || geometry.height;
		app.map._docLayer._showCaretHere({
			object,
			caret: { paragraph, index },
			rectangle: [left + geometry.x, top + geometry.top, 0, height],
			selected: [],
			byPointer: false,
			isPushed,
		});
	}

	/** A paragraph may go on on the next page. */
	private pageOf(caret: TextCaret): VectorPartData | undefined {
		const held = [...this.keeper.heldPages()];
		const pages = this.written && held.includes(this.written) ? [this.written, ...held] : held;
		const { measurer } = this.keeper;
		let nearest: VectorPartData | undefined;
		for (const page of pages) {
			const tree = new PredictionTree(page, measurer, false, app.map._docLayer._viewId);
			const place = tree.caretIn(caret.object, caret);
			if (!place) continue;
			nearest ??= page;
			if (place.index === caret.index) {
				nearest = page;
				break;
			}
		}
		this.written = nearest;
		return nearest;
	}
}

/**
 * Moves the caret through the text that the client draws itself, by keys and by the pointer. Each move answers whether
 * it was made. Where the text that is known doesn't tell for certain, it wasn't, and the server makes it.
 */

import { app, type TextPosition } from '../../../core/app';
import { Matrix2D } from '../../../geometry/Matrix2D';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import type { MapEvents } from '../../../map/events';
import { type TextPage, textEntriesOf } from '../../../vector/typing/PredictionTree';
import type { TextMeasurer } from '../../../vector/typing/TextMeasurer';
import { keyTakers } from '../../keyTable';
import { vectorChanges } from '../VectorChangeListeners';
import { caretKeys } from './keys';
import { ObjectText } from './ObjectText';
import {
	compareCarets,
	paragraphAt,
	type SelectedText,
	type Step,
	stepByCharacter,
	stepByWord,
	wordAt,
} from './textSteps';

/** A page that is drawn from its objects, and where in the document its corner lies, in twips. */
export interface PlacedPage {
	data: TextPage;
	left: number;
	top: number;
}

/** Who draws the text. */
export interface TextSource {
	readonly measurer: TextMeasurer;
	readonly typing: { readonly isCaretKnown: boolean };
	/** The page at a height of the document, and those on which its text may go on. */
	pagesAround(y: number): readonly PlacedPage[];
	/** The newest of the pages, where several people may write in their text. */
	readonly textVersion?: number;
}

interface Written {
	object: number;
	text: ObjectText;
	caret: TextPosition;
	anchor?: TextPosition;
}

/** Where Up and Down try to stay, as long as the caret is where they have led it and nothing else was done since. */
interface Column {
	/** In the document. Nothing where only the server knows it, as the caret wasn't known here. */
	x?: number;
	/** Where they have led. When the server has made the move, it tells with its answer to `input`. */
	caret?: TextPosition;
	/** The number of the last such key. */
	input: number;
	/** Nothing was done since as long as no later input has left. */
	lastInput: number;
}

/**
 * Milliseconds after which somebody who has written ahead of the caret is taken to have stopped. More of it may be on its
 * way until then, and the place that a key leads to would be another one: the server knows.
 */
const PUSHED_TIME = 1000;

export class CaretMoves {
	/** The text that was needed last, around a place; nothing once anything on the pages has changed. */
	private known?: { object: number; pages: readonly PlacedPage[]; text?: ObjectText };
	private column?: Column;
	/** When another person's edit last took the caret along. */
	private pushedAt = Number.NEGATIVE_INFINITY;

	constructor(private readonly source: TextSource) {}

	/** Until the signal ends. */
	begin(signal: AbortSignal): void {
		const forget = () => {
			this.known = undefined;
		};
		vectorChanges.add(forget);
		signal.addEventListener('abort', () => vectorChanges.remove(forget));
		const onReport = ({ isOwn, answersInput }: MapEvents['caretreported']) => {
			if (!isOwn) this.pushedAt = performance.now();
			const { column } = this;
			const isItsAnswer = answersInput && column?.input === app.map._docLayer._answeredInput;
			if (isItsAnswer) column.caret ??= app.file.textCursor.logical;
		};
		app.map.on('caretreported', onReport, signal);
		keyTakers.add('text', caretKeys(this), signal);
	}

	// --- Keys

	moveCaretByCharacter(step: Step, extend: boolean): boolean {
		const written = this.written();
		if (!written) return false;
		const { text, caret, anchor } = written;
		if (!anchor || extend) return this.move(written, stepByCharacter(text, caret, step), extend);
		// What was selected isn't any more, and the caret stands at its side.
		const isAtSide = compareCarets(caret, anchor) === step;
		return this.move(written, isAtSide ? caret : anchor, false);
	}

	moveCaretByWord(step: Step, extend: boolean): boolean {
		const written = this.written();
		return !!written && this.move(written, stepByWord(written.text, written.caret, step), extend);
	}

	moveCaretByLine(step: Step, extend: boolean): boolean {
		const before = this.column;
		const input = app.file.inputSequence + 1;
		// The server gets the key as it goes down and as it comes up.
		const column: Column = { input, lastInput: input + 1 };
		this.column = column;
		const written = this.written();
		const run = written?.text.runAt(written.caret);
		if (!written || !run) return false;
		const { text, caret } = written;
		const isUntouched = before && app.file.inputSequence <= before.lastInput;
		const isGoingOn = isUntouched && before.caret && compareCarets(before.caret, caret) === 0;
		column.x = isGoingOn ? before.x : text.geometryOf(caret)!.x;
		const next = column.x === undefined ? undefined : text.caretOnNextLine(run, column.x, step);
		if (!next || !this.move(written, next, extend)) return false;
		column.caret = next;
		column.lastInput = app.file.inputSequence;
		return true;
	}

	/** Up and Down go on from where the caret is then. */
	leaveColumn(): void {
		this.column = undefined;
	}

	// --- The pointer. Places are those of the document; `object` is the text that lies there.

	/** To `extend` selects from where the caret was, or on from where the selection begins. */
	placeCaretAt({ x, y }: SimplePoint, object: number, extend = false): boolean {
		const text = this.pressed(object, y);
		const caret = text?.caretAtPoint(x, y);
		const { anchor, logical } = app.file.textCursor;
		return (
			!!caret && this.show(object, text!, { caret, anchor: extend ? (anchor ?? logical) : undefined }, true)
		);
	}

	selectWordAt(place: SimplePoint, object: number): boolean {
		return this.selectAt(place, object, wordAt);
	}

	selectParagraphAt(place: SimplePoint, object: number): boolean {
		return this.selectAt(place, object, paragraphAt);
	}

	/** From where a drag begins. */
	anchorAt({ x, y }: SimplePoint, object: number): TextPosition | undefined {
		return this.pressed(object, y)?.caretAtPoint(x, y);
	}

	/** The drag selects up to the letters that are nearest. False when the server has to go on with it. */
	selectTo({ x, y }: SimplePoint, object: number, anchor: TextPosition): boolean {
		const text = this.textOf(object, y);
		const caret = text?.caretNearPoint(x, y);
		if (!text || !caret) return false;
		const { logical, anchor: shown } = app.file.textCursor;
		const isThere = shown && logical && compareCarets(caret, logical) === 0;
		return isThere || this.show(object, text, { caret, anchor }, true);
	}

	/** Nothing beside the labels of lists: a press on one leads to the text behind it. */
	labelPointerAt({ x, y }: SimplePoint, object: number): string | undefined {
		return this.textOf(object, y)?.isOnLabel(x, y) ? 'default' : undefined;
	}

	private selectAt({ x, y }: SimplePoint, object: number, select: typeof wordAt): boolean {
		const text = this.pressed(object, y);
		const caret = text?.caretAtPoint(x, y);
		const selected = caret && select(text!, caret);
		return !!selected && this.show(object, text!, selected, true);
	}

	// --- The text

	private written(): Written | undefined {
		if (performance.now() - this.pushedAt < PUSHED_TIME) return undefined;
		// Only the server knows which letters are hidden.
		if (app.map.stateChangeHandler.statusOf('.vyx:ShowTrackedChanges').isOn === false) return undefined;
		const { visible, object, logical: caret, anchor, rectangle } = app.file.textCursor;
		if (!visible || object === undefined || !caret || !this.source.typing.isCaretKnown) return undefined;
		const text = this.textOf(object, rectangle.y1);
		return text && { object, text, caret, anchor };
	}

	/** Only in a text that is written in already. */
	private pressed(object: number, y: number): ObjectText | undefined {
		const { visible, object: written } = app.file.textCursor;
		if (!visible || written !== object || !this.source.typing.isCaretKnown) return undefined;
		return this.textOf(object, y);
	}

	private textOf(object: number, y: number): ObjectText | undefined {
		const pages = this.source.pagesAround(y);
		const { known } = this;
		const isSame =
			known?.object === object &&
			known.pages.length === pages.length &&
			known.pages.every(({ data }, i) => data === pages[i].data);
		if (isSame) return known.text;
		const entries = pages.flatMap(({ data, left, top }) => {
			const page = Matrix2D.IDENTITY.translate(left, top);
			return textEntriesOf(data, object, app.map._docLayer._viewId).map((entry) => ({ entry, page }));
		});
		const text = ObjectText.collect(entries, this.source.measurer);
		this.known = { object, pages, text };
		return text;
	}

	private move(written: Written, caret: TextPosition | undefined, extend: boolean): boolean {
		const { object, text } = written;
		const anchor = extend ? (written.anchor ?? written.caret) : undefined;
		return !!caret && this.show(object, text, { caret, anchor }, false);
	}

	private show(
		object: number,
		text: ObjectText,
		{ caret, anchor }: Partial<SelectedText> & { caret: TextPosition },
		byPointer: boolean,
	): boolean {
		const geometry = text.geometryOf(caret);
		// What is selected may begin on a page that isn't known.
		if (!geometry || (anchor && !text.runAt(anchor))) return false;
		const { x, top } = geometry;
		const { logical, reported } = app.file.textCursor;
		// The lines may be further apart than the letters are high.
		const isAsHigh = logical && text.runAt(logical)?.lineAscent === text.runAt(caret)?.lineAscent;
		const height = isAsHigh && reported ? reported[3] : geometry.height;
		const isSelecting = anchor && compareCarets(anchor, caret) !== 0;
		app.map._docLayer._moveCaretHere({
			object,
			caret,
			rectangle: [x, top, 0, height],
			anchor: isSelecting ? anchor : undefined,
			selected: isSelecting ? text.selectionRectangles(anchor, caret) : [],
			byPointer,
			version: this.source.textVersion,
		});
		return true;
	}
}

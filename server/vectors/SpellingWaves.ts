/**
 * The waves under one person's misspelt words. Pages are drawn once for everybody: these lie over them, so that the words
 * and the switch of each person count. There is none under the word that they are writing.
 */

import type { VectorEntry } from '../../src/protocol/vectors/pages';
import type { Primitive, SpellingWave } from '../../src/protocol/vectors/primitives';
import { bottomOf } from '../layout/changedArea';
import { baselineOf, type Line, lettersOf } from '../layout/lines';
import { Placed, type TextPlace } from '../layout/Placed';
import { stretchesBetween } from '../layout/placedLetters';
import { paragraphsOf } from '../layout/primitives';
import type { ObjectPage } from '../objects/ObjectPage';
import type { DrawnPage } from '../objects/pages';
import { placeOf } from '../objects/places';
import type { Words } from '../settings/words';
import { errorsIn, SPELL_ONLINE } from '../text/spelling';
import type { TextModel } from '../text/TextModel';
import type { TextView } from '../text/TextView';

const [WRONG, REPEATED] = ['#d32f2f', '#1565c0'];
/** Each letter that is typed in a paragraph has all of it looked through. */
const LONGEST = 20_000;
/** On each side of the caret: enough for the word there and its neighbours. */
const NEARBY = 40;

type DrawnEntry = ReturnType<DrawnPage['entries']>[number];

/** What is written in an entry of a page. */
export interface EntryText {
	/** Another one whenever its letters look different. */
	readonly drawing: object;
	readonly text: TextModel;
	lines(): readonly Line[];
	readonly place: TextPlace;
	/** Turns the text about, where it doesn't stand upright. */
	readonly matrix?: readonly number[];
}

interface Wave {
	paragraph: number;
	start: number;
	drawn: readonly Primitive[];
}

/** People with the same words share them. */
const known = new WeakMap<Words, WeakMap<object, readonly Wave[]>>();

export class SpellingWaves {
	/** Since when the words and the switch are as they are, by the versions of pages. */
	private since = 0;
	private words?: Words;
	private isOn?: boolean;
	/** The place of the caret that `written` was found at. */
	private place = '';
	private text?: TextModel;
	/** The misspelt word at the caret, and the entry that it stands in. */
	private written?: { entry?: number; paragraph: number; start: number };
	/** By what everybody sees of them. */
	private readonly drawn = new WeakMap<VectorEntry, { words?: Words; start?: number; entry: VectorEntry }>();
	/** Entries in which a wave has come or gone with the caret. */
	private latest: { version: number; entries: readonly (number | undefined)[] } = { version: 0, entries: [] };

	constructor(
		private readonly view: TextView,
		private readonly nextVersion: () => number,
		/** In which a paragraph of the view's text is drawn. */
		private readonly entryOf: (paragraph: number) => number | undefined,
	) {
		view.switches.set(SPELL_ONLINE, true);
	}

	/** The page as this person sees it. */
	over<Drawn extends DrawnEntry>(
		page: DrawnPage,
		entriesOf: () => readonly Drawn[],
		textsOf: (drawn: Drawn) => readonly EntryText[],
		has = (id: number) => entriesOf().some(({ entry }) => entry.id === id),
	): DrawnPage {
		this.follow();
		const { since, latest, isOn } = this;
		const { id, width, height, top, masterPartId } = page;
		const isConcerned =
			latest.version > page.version && latest.entries.some((id) => id !== undefined && has(id));
		const version = Math.max(page.version, since, isConcerned ? latest.version : 0);
		const entries = () =>
			entriesOf().map((drawn) => {
				const isLatest = latest.entries.includes(drawn.entry.id);
				const version = Math.max(drawn.version, since, isLatest ? latest.version : 0);
				return { version, entry: isOn ? this.entryWithWaves(drawn, textsOf) : drawn.entry };
			});
		return { id, width, height, top, masterPartId, version, entries };
	}

	private entryWithWaves<Drawn extends DrawnEntry>(
		drawn: Drawn,
		textsOf: (drawn: Drawn) => readonly EntryText[],
	): VectorEntry {
		const { entry } = drawn;
		const { words, written } = this;
		const start = written?.entry === entry.id ? written.start : undefined;
		const before = this.drawn.get(entry);
		if (before && before.words === words && before.start === start) return before.entry;
		const waves = textsOf(drawn).flatMap((text) => this.wavesIn(text));
		const now = waves.length ? { ...entry, aids: [...(entry.aids ?? []), ...waves] } : entry;
		this.drawn.set(entry, { words, start, entry: now });
		return now;
	}

	private follow(): void {
		const { view, text: textBefore, written: before } = this;
		const { words, text, caret, isWriting } = view;
		const isOn = view.switches.get(SPELL_ONLINE) === true;
		if (words !== this.words || isOn !== this.isOn) {
			// Whoever opens the document holds no page yet.
			if (this.words) this.since = this.nextVersion();
			Object.assign(this, { words, isOn, place: '' });
		}
		const place = `${text.version} ${caret.paragraph} ${caret.offset} ${isWriting}`;
		if (place === this.place && text === textBefore) return;
		Object.assign(this, { place, text });
		this.written = isOn && isWriting ? this.findWritten() : undefined;
		const { written } = this;
		if (written?.entry === before?.entry && written?.start === before?.start && text === textBefore) return;
		this.latest = { version: this.nextVersion(), entries: [before?.entry, written?.entry] };
	}

	private findWritten(): typeof this.written {
		const { text, caret, words } = this.view;
		const { paragraph, offset } = caret;
		const from = Math.max(0, offset - NEARBY);
		const nearby = text.paragraphs[paragraph].text.slice(from, offset + NEARBY);
		const found = errorsIn(nearby, words).find(
			({ start, end }) => from + start <= offset && offset <= from + end,
		);
		return found && { entry: this.entryOf(paragraph), paragraph, start: from + found.start };
	}

	private wavesIn(drawn: EntryText): readonly Primitive[] {
		const { written, view } = this;
		const ofWords = known.get(view.words) ?? new WeakMap<object, readonly Wave[]>();
		known.set(view.words, ofWords);
		const waves = ofWords.get(drawn.drawing) ?? draw(drawn, view.words);
		ofWords.set(drawn.drawing, waves);
		const isWritten = ({ paragraph, start }: Wave) =>
			written?.paragraph === paragraph && written.start === start;
		const shown = drawn.text === view.text ? waves.filter((wave) => !isWritten(wave)) : waves;
		const primitives = shown.flatMap(({ drawn }) => drawn);
		const { matrix } = drawn;
		return matrix && primitives.length
			? [{ type: 'transform', matrix, children: primitives } as Primitive]
			: primitives;
	}
}

/** Those of an object on a slide, or of the cells of a table. */
export function textsOnPage(page: ObjectPage, id: number): EntryText[] {
	return page.find([id]).flatMap((object) =>
		[object, ...object.shownCells].flatMap((written): EntryText[] => {
			const { text, layout, fields, drawing } = written;
			if (!text || !layout || fields.primitives) return [];
			const lines = () => layout.pages.linesBetween(0, Number.POSITIVE_INFINITY);
			const matrix = placeOf(fields.transform)?.turn?.toArray();
			return [{ drawing: drawing.entry, text, lines, place: layout.place, matrix }];
		}),
	);
}

function draw({ lines, place }: EntryText, words: Words): Wave[] {
	const at = new Placed(place);
	return paragraphsOf(lines()).flatMap((own) => {
		const [{ text, paragraph }] = own;
		const errors = text.length > LONGEST ? [] : errorsIn(text, words);
		if (!errors.length) return [];
		const waves = own.map((line) => ({ line, letters: [...lettersOf(line)] }));
		return errors.map(({ start, end, isGrammar }) => ({
			paragraph,
			start,
			drawn: waves.flatMap(({ line, letters }) =>
				line.start < end && line.end >= start
					? wavesUnder(line, stretchesBetween(letters, start, end), isGrammar ? REPEATED : WRONG, at)
					: [],
			),
		}));
	});
}

function wavesUnder(
	line: Line,
	stretches: ReturnType<typeof stretchesBetween>,
	color: string,
	at: Placed,
): SpellingWave[] {
	const { lineHeight, size } = line.letters;
	const y = at.y(bottomOf(line) - lineHeight + baselineOf(line.letters) + size / 8);
	return (
		stretches
			// Deleted letters may have no room.
			.filter(([left, right]) => right > left)
			.map(([left, right]) => ({
				type: 'wrongSpell',
				startX: at.x(left),
				startY: y,
				endX: at.x(right),
				endY: y,
				fontHeight: at.length(size),
				color,
			}))
	);
}

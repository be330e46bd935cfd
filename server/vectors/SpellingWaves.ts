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
interface EntryText {
	/** Another one whenever its letters look different. */
	readonly drawing: object;
	readonly text: TextModel;
	lines(): readonly Line[];
	readonly place: TextPlace;
	/** Turns the text about, where it doesn't stand upright. */
	readonly matrix?: readonly number[];
}

/** What is on a page, and where to find its texts. */
interface Content<Drawn extends DrawnEntry> {
	entriesOf(): readonly Drawn[];
	textsOf(drawn: Drawn): readonly EntryText[];
	/** Quicker than all entries, where there is a way. */
	has?(id: number): boolean;
}

interface Wave {
	paragraph: number;
	start: number;
	drawn: readonly Primitive[];
}

/** People with the same words share them. */
const known = new WeakMap<Words, WeakMap<object, readonly Wave[]>>();

/** Whoever holds pages has the version of each looked at with every letter in the document. */
class SeenPage implements DrawnPage {
	readonly id: string;

	constructor(
		private readonly page: DrawnPage,
		private readonly versionNow: () => number,
		readonly entries: DrawnPage['entries'],
	) {
		this.id = page.id;
	}

	get width(): number {
		return this.page.width;
	}

	get height(): number {
		return this.page.height;
	}

	get top(): number | undefined {
		return this.page.top;
	}

	get masterPartId(): string | undefined {
		return this.page.masterPartId;
	}

	get version(): number {
		return this.versionNow();
	}
}

export class SpellingWaves {
	/** Since when the words and the switch are as they are, by the versions of pages. */
	private since = 0;
	private words?: Words;
	private isOn?: boolean;
	/** The text and the caret in it that `written` was found at. */
	private text?: TextModel;
	private place = { version: -1, paragraph: 0, offset: 0, isWriting: false };
	/** The misspelt word at the caret, and the entry that it stands in. */
	private written?: { entry?: number; paragraph: number; start: number };
	/** As this person sees them, by those that everybody has. */
	private readonly pages = new WeakMap<DrawnPage, DrawnPage>();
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

	/** Another one whenever waves have come or gone with the caret, the words or the switch. */
	get look(): object {
		this.follow();
		return this.latest;
	}

	/** The page as this person sees it. What `find` says of it is kept with the page. */
	over<Drawn extends DrawnEntry>(page: DrawnPage, find: () => Content<Drawn>): DrawnPage {
		this.follow();
		const known = this.pages.get(page) ?? this.seen(page, find());
		this.pages.set(page, known);
		return known;
	}

	private seen<Drawn extends DrawnEntry>(page: DrawnPage, content: Content<Drawn>): DrawnPage {
		const { entriesOf, textsOf, has = (id) => entriesOf().some(({ entry }) => entry.id === id) } = content;
		let checked: object | undefined;
		let isConcerned = false;
		const versionNow = () => {
			const { latest, since } = this;
			if (latest !== checked) {
				checked = latest;
				isConcerned = latest.entries.some((id) => id !== undefined && has(id));
			}
			return Math.max(page.version, since, isConcerned ? latest.version : 0);
		};
		const entries = () =>
			entriesOf().map((drawn) => {
				const isLatest = this.latest.entries.includes(drawn.entry.id);
				const version = Math.max(drawn.version, this.since, isLatest ? this.latest.version : 0);
				return { version, entry: this.isOn ? this.entryWithWaves(drawn, textsOf) : drawn.entry };
			});
		return new SeenPage(page, versionNow, entries);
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
			this.latest = { ...this.latest };
			Object.assign(this, { words, isOn });
			this.place.version = -1;
		}
		const { place } = this;
		const { version } = text;
		const { paragraph, offset } = caret;
		const isSame =
			text === textBefore &&
			version === place.version &&
			paragraph === place.paragraph &&
			offset === place.offset &&
			isWriting === place.isWriting;
		if (isSame) return;
		this.text = text;
		this.place = { version, paragraph, offset, isWriting };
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

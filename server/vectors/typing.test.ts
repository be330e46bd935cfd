/**
 * What people type shows before the server has heard of it, also while others write in the same text, or beside it on a
 * slide, where each object is one person's at a time. Two people write at random, each on a slow line, and every picture is compared with what the server has sent and they have typed since.
 */

import '../objects/canvas';
import { expect, test } from 'vitest';
import { applyDelta, readPart, type VectorPartData } from '../../src/app/vector/VectorPartData';
import { commandValues } from '../../src/protocol/commands';
import { type CaretPlace, invalidateCursor } from '../../src/protocol/cursors';
import { key, removeTextContext, textCaret, textInput, vyx } from '../../src/protocol/input';
import { VYXKey } from '../../src/protocol/keys';
import { selectObjects } from '../../src/protocol/objects/selection';
import {
	type VectorPrimitives,
	type VectorPrimitivesDelta,
	vectorPrimitivesRequest,
} from '../../src/protocol/vectors/pages';
import { type Answer, type Input, readInput, type TextCaret } from '../../src/vector/typing/inputs';
import { layOn } from '../../src/vector/typing/layOn';
import { textEntriesOf } from '../../src/vector/typing/PredictionTree';
import { paragraphTextRuns } from '../../src/vector/typing/paragraphText';
import { canvasTextMeasure, TextMeasurer } from '../../src/vector/typing/TextMeasurer';
import { TextPrediction } from '../../src/vector/typing/TextPrediction';
import { TextRun } from '../../src/vector/typing/TextRun';
import { fontFileOf } from '../layout/fonts';
import { commandsOf, textTable } from '../messages/commands';
import type { MessageHandler } from '../messages/handler';
import { pointer } from '../messages/pointer';
import { typing } from '../messages/typing';
import type { OpenDocument } from '../OpenDocument';
import { slideMessages } from '../slides/messages';
import { SlidesDocument } from '../slides/SlidesDocument';
import { readStored } from '../text/files/stored';
import { TextDocument } from '../text/TextDocument';
import type { TextView } from '../text/TextView';

/** The same in each run. */
function randomNumbers(seed: number): (below: number) => number {
	// With seed 1 the first state is 1103527590, about 0.514 of 2 ** 31, so that random(100) gives
	// 51. Later products go beyond the integers that a double holds exactly, but they are rounded
	// the same way in each run.
	let state = seed;
	return (below) => {
		state = (state * 1103515245 + 12345) % 2 ** 31;
		return Math.floor((state / 2 ** 31) * below);
	};
}

const measurer = new TextMeasurer(canvasTextMeasure((fontId) => fontFileOf(fontId) !== undefined));

/**
 * One person with a slow line in both directions. What is typed goes to the prediction at once and
 * waits in toServer until arrive hands it to the server; what the server sends waits in fromServer
 * until read takes it. Beside the prediction, the class keeps its own account of the text, the
 * caret and the unanswered inputs, from which check works out what the page has to show.
 */
class Typist {
	readonly view: TextView;
	private readonly fromServer: string[] = [];
	private readonly toServer: string[] = [];
	private sequence = 0;
	private page!: VectorPartData;
	/** The paragraphs as the server has sent them, and what it doesn't know of yet. */
	private texts: string[] = [];
	private caret?: TextCaret;
	/**
	 * In the order of typing, which answer and check rely on: answers take inputs from the front,
	 * and what shows is a run of them from the front.
	 */
	private unanswered: Input[] = [];
	readonly counts = { typed: 0, atOnce: 0 };
	private shownBefore = new Set<Input>();

	private readonly prediction: TextPrediction;

	constructor(
		document: OpenDocument<TextView>,
		private readonly handlers: ReadonlyMap<string, MessageHandler>,
		partId: string,
		private readonly random: (below: number) => number,
		begin: readonly string[],
	) {
		// Other lines are dropped here, so that an empty queue means that nothing is left to read.
		const send = (line: string) => {
			if (/^(commandvalues|invalidatecursor):/.test(line)) this.fromServer.push(line);
		};
		this.view = document.join({ send, sendBinary() {} }, undefined);
		this.prediction = new TextPrediction({
			measurer,
			viewId: this.view.id,
			keepsDeleted: false,
			// Asked for anew each time, because a full page from the server replaces the object.
			pageOf: () => this.page,
		});
		// These go to the server without delay. The text has to be open before the caret is put in
		// the view's object, and the page has to be read before the first check looks at it.
		for (const line of begin) this.handle(line);
		this.handle(textCaret.write({ object: this.view.objectId!, paragraph: 0, index: 0 }));
		this.handle(vectorPrimitivesRequest({ partId, mode: 0 }));
		while (this.fromServer.length) this.read();
	}

	private handle(line: string): void {
		this.handlers.get(/^\S+/.exec(line)![0])!.handle(this.view, line, new Uint8Array());
	}

	type(): void {
		const { random } = this;
		// The number goes up even if no message follows, which leaves a gap but keeps the order.
		// All random numbers are drawn before the choice, so each call takes four of them whatever
		// it sends.
		const sequence = ++this.sequence;
		const roll = random(100);
		const letters = 'abcdefghij nop rst  -é😀';
		const word = Array.from(letters)[random(20)];
		const press = (code: number) => key.write({ type: 'input', char: 0, key: code, sequence });
		const place = { object: this.view.objectId!, paragraph: random(3), index: random(40) };
		// Of a hundred rolls, 70 type, 18 delete, 2 press Return, 1 each is for Tab, Bold and
		// Undo, and the last 7 move the caret if the place is known. Bold and Undo carry no
		// sequence.
		if (roll < 70) this.send(textInput.write({ id: '0', text: word, sequence }));
		else if (roll < 88) this.send(removeTextContext.write({ id: '0', before: 1, after: 0, sequence }));
		else if (roll < 90) this.send(press(VYXKey.RETURN));
		else if (roll < 91) this.send(press(VYXKey.TAB));
		else if (roll < 92) this.send(vyx.write({ command: '.vyx:Bold' }));
		else if (roll < 93) this.send(vyx.write({ command: '.vyx:Undo' }));
		else if (this.isKnown(place)) this.send(textCaret.write({ ...place, sequence }));
	}

	private isKnown({ paragraph, index }: { paragraph: number; index: number }): boolean {
		// A caret is put only where the text is certain. A paragraph that isn't there counts as -1
		// long, so that not even index 0 fits.
		return this.prediction.isAllShown && index <= (this.texts[paragraph]?.length ?? -1);
	}

	private send(line: string): void {
		this.toServer.push(line);
		const input = readInput(line)!;
		this.unanswered.push(input);
		const isShown = this.prediction.sent(line);
		if (input.kind === 'text') {
			this.counts.typed++;
			if (isShown) this.counts.atOnce++;
		}
	}

	/** The server gets the next message. */
	arrive(): void {
		const line = this.toServer.shift();
		if (line) this.handle(line);
	}

	/** The next message of the server comes. */
	read(): void {
		const line = this.fromServer.shift();
		if (line?.startsWith(commandValues.prefix)) {
			// A change without a number answers nothing that was typed here: with 0, no input
			// leaves the unanswered ones, as theirs begin at 1.
			const { commandValues: values, inputSequence = 0 } = commandValues.read(line);
			this.takePage(values as VectorPrimitives | VectorPrimitivesDelta, inputSequence);
		} else if (line?.startsWith(invalidateCursor.prefix)) {
			const report = invalidateCursor.read(line);
			const answer = this.answer(Number(report.inputSequence ?? 0), report);
			this.prediction.caretAnswered(answer);
		}
	}

	private takePage(values: VectorPrimitives | VectorPrimitivesDelta, inputSequence: number): void {
		if (!values.type?.startsWith('vectorprimitives')) return;
		const answer = this.answer(inputSequence, values.caret);
		// The page changes inside the callback, where it has what the server sent without the
		// typing on it. The texts have to be read there: afterwards they would contain letters
		// that check adds once more.
		this.prediction.pageAnswered(this.page, answer, () => {
			if (values.type === 'vectorprimitives') this.page = readPart(values);
			else applyDelta(this.page, values, () => {});
			this.texts = this.shown();
		});
	}

	private answer(inputSequence: number, place?: CaretPlace): Answer {
		// Inputs without a sequence never match by themselves but go with a later one that does.
		// With 4, none and 6 waiting, an answer to 5 takes the first, and one to 6 takes all
		// three. If nothing matches, -1 + 1 = 0 are removed.
		const last = this.unanswered.findLastIndex(({ sequence = Infinity }) => sequence <= inputSequence);
		this.unanswered.splice(0, last + 1);
		const [object, paragraph, index] = [place?.object, place?.paragraph, place?.index].map(Number);
		// A missing field has become NaN by now, so the place itself is asked whether there is a
		// caret.
		this.caret = place?.object === undefined ? undefined : { object, paragraph, index };
		return { inputSequence, caret: this.caret };
	}

	/** The paragraphs as they stand on the page, with a blank where a tab is or a line ends. */
	shown({ view }: Typist = this): string[] {
		// The page is this person's, even if the text is that of somebody else: this shows how one
		// sees what the other writes.
		const entries = textEntriesOf(this.page, view.objectId!, view.id);
		const runs = entries.flatMap(({ primitives }) => TextRun.collect(primitives ?? []));
		// Without runs this is -Infinity, which Array.from takes as a length of 0.
		const count = Math.max(...runs.map(({ paragraph = -1 }) => paragraph)) + 1;
		return Array.from({ length: count }, (_, paragraph) => {
			let text = '';
			for (const run of paragraphTextRuns(runs, paragraph)) {
				expect(run.start).toBeGreaterThanOrEqual(text.length);
				// What stands before the run is filled with what earlier runs showed, and its
				// blanks are kept. For "ab cd" from 3 on, "ab" becomes "ab " and then "ab cd". Had
				// no run shown the b, it would be "a<b> cd", which can't match the expected text.
				text = run.text.slice(0, run.start).replace(/\S/g, (letter, at) => text[at] ?? `<${letter}>`);
				text += run.visibleText;
			}
			return text;
		});
	}

	/** What the server has, with as much of the typing as shows. */
	check(): void {
		const texts = [...this.texts];
		let caret = this.caret;
		let count = 0;
		// Lays the waiting inputs on the server's text, up to and including the latest one that
		// the prediction shows. If none shows, the texts stay as they were sent and count is 0.
		while (this.prediction.latestShown && count < this.unanswered.length) {
			const input = this.unanswered[count++];
			if (input.kind === 'caret') caret = input.caret;
			else if (caret && input.kind !== 'other') {
				const { paragraph } = caret;
				const text = texts[paragraph];
				// The caret can come in another message than the text, so it may lie behind the
				// end of what is known.
				const index = Math.min(caret.index, text.length);
				// Counted by code points, so that a letter of two units goes as a whole. At the
				// start of a paragraph there is none, and this would throw: such a removal must
				// not be among those that show.
				const removed = input.kind === 'remove' ? [...text.slice(0, index)].at(-1)!.length : 0;
				const typed = input.kind === 'text' ? input.text : '';
				// In "One two" with the caret at 3, an "a" gives "Onea two" and 4, while a removal
				// gives "On two" and 2.
				texts[paragraph] = text.slice(0, index - removed) + typed + text.slice(index);
				caret = { ...caret, index: index - removed + typed.length };
			}
			if (input.sequence === this.prediction.latestShown.sequence) break;
		}
		// Runs don't tell how many blanks there are where a line ends or a tab is, nor those
		// behind the last letter.
		const comparable = (text: string) => text.replace(/\s+/g, ' ').trimEnd();
		expect(this.shown().map(comparable)).toEqual(texts.map(comparable));
		// What has shown once stays.
		const shownNow = new Set(this.unanswered.slice(0, count));
		// Compared as objects. Inputs that have been answered are no longer in the list, so they
		// may leave the picture without counting as gone.
		const gone = this.unanswered.filter((input) => this.shownBefore.has(input) && !shownNow.has(input));
		expect(gone).toEqual([]);
		this.shownBefore = shownNow;
	}

	get isDone(): boolean {
		return !this.toServer.length && !this.fromServer.length;
	}
}

const text = 'One two three four five six seven eight nine ten\n\nThe price:\t5\tin all\nLast words';
const shape = { id: 3, kind: 'shape', transform: [9000, 0, 0, 5000, 2000, 2000] };
const filled = { ...shape, text: { paragraphs: text.split('\n'), anchor: 'middle' } };
const shapes = [filled, { ...filled, id: 4 }].map((object) => JSON.stringify(object)).join('\n');
const openText = (id: number) => [
	selectObjects.write({ ids: [id] }),
	key.write({ type: 'input', char: 0, key: VYXKey.F2 }),
];
const openSlide = (begin: string[][]) => {
	const file = `# ${text}\n--- objects\n{"id":2,"kind":"text"}\n${shapes}`;
	const document = new SlidesDocument('presentation', 'test', file, () => 1);
	return { document, part: document.slides[0].id, handlers: byWord(slideMessages), begin };
};
const byWord = (list: readonly MessageHandler[]) => new Map(list.map((handler) => [handler.word, handler]));

test.each([
	['the text of a slide and a shape on it', () => openSlide([[], openText(3)])],
	['two shapes', () => openSlide([openText(3), openText(4)])],
	[
		'the same text',
		() => {
			const document = new TextDocument('test', readStored(text), () => 1);
			const handlers = byWord([...typing, ...pointer, ...commandsOf(textTable)]);
			return { document, part: 't1', handlers, begin: [[], []] };
		},
	],
])('two people type in %s', (_name, open) => {
	const total = { typed: 0, atOnce: 0 };
	// With 21, somebody writes behind a tab that another person has put at a line's end. With 46, one deletes letters while
	// the other pushes the caret to the next line.
	for (const seed of [1, 2, 3, 4, 21, 46]) {
		// One source for both people and for the order of steps, so that a seed settles the whole
		// course.
		const random = randomNumbers(seed);
		const { document, part, handlers, begin } = open();
		const people = begin.map(
			(lines) => new Typist(document as unknown as OpenDocument<TextView>, handlers, part, random, lines),
		);
		const step = (isTyping: boolean) => {
			const person = people[random(2)];
			// While people type, 2 of 12 steps type, 3 bring a message to the server and 7 read
			// one. Afterwards the first two bring messages as well, which empties the lines.
			const roll = random(12);
			if (roll < 2 && isTyping) person.type();
			else if (roll < 5) person.arrive();
			else person.read();
			person.check();
		};
		for (let i = 0; i < 1000; i++) step(true);
		while (people.some(({ isDone }) => !isDone)) step(false);
		const [ada, ben] = people;
		// This holds only once nothing is under way: until then each sees typing of their own that
		// the other hasn't got.
		expect([ada.shown(ben), ben.shown(ada)]).toEqual([ben.shown(), ada.shown()]);
		for (const { counts } of people) {
			total.typed += counts.typed;
			total.atOnce += counts.atOnce;
		}
	}
	// Some wait behind Enter or a command, and some have to go to the next line.
	expect(total.atOnce / total.typed).toBeGreaterThan(0.3);
});

test.each(['left', 'center', 'right', 'justify'])(
	'in a text that is laid %s, letters and lines stand where the server then puts them',
	(alignment) => {
		const random = randomNumbers(7);
		// The blank at the end gives an empty word, so two blanks can follow each other. Tags are
		// picked with their words, so one may come without its partner.
		const words = 'One two, three <b>four five</b> six-seven <i>eight nine</i> ten eleven twelve. '.split(
			' ',
		);
		const paragraphs = Array.from({ length: 6 }, () => {
			const picked = Array.from({ length: 5 + random(45) }, () => words[random(words.length)]);
			return `<p alignment=${alignment}>${picked.join(' ')}`;
		});
		const document = new TextDocument('test', readStored(paragraphs.join('\n')), () => 1);
		const view = document.join({ send() {}, sendBinary() {} }, undefined);
		const handlers = byWord([...typing, ...pointer]);
		const page = () => {
			const entries = document
				.drawnPage('t1', 0, view)!
				.entries()
				.map(({ entry }) => entry);
			return {
				objects: new Map(entries.map((entry) => [entry.id, entry])),
				order: entries.map(({ id }) => id),
			};
		};
		/** Of each letter. */
		const placesIn = ({ objects }: ReturnType<typeof page>) => {
			const runs = [...objects.values()].flatMap(({ primitives = [] }) => TextRun.collect(primitives));
			const places = runs.flatMap((run) => {
				const positions = run.characterPositions(measurer);
				return Array.from(run.visibleText, (_, at) => {
					return { key: `${run.paragraph} ${run.start + at}`, x: run.slideX(positions[at]), y: run.baseline };
				});
			});
			return new Map(places.map(({ key, ...place }) => [key, place]));
		};
		let shown = 0;
		for (let i = 0; i < 120; i++) {
			const paragraph = random(paragraphs.length);
			const place = {
				object: 2,
				paragraph,
				index: 1 + random(document.text.paragraphs[paragraph].text.length),
			};
			const input: Input =
				random(3) > 0
					? { kind: 'text', text: 'aeiou rst'[random(9)] }
					: { kind: 'remove', before: 1, after: 0 };
			const typed = page();
			// The input is laid on a page drawn before the server has it. The same input then goes
			// through the handlers, and a page drawn after that is the measure.
			const { count } = layOn(() => typed, place, [input], { measurer });
			const lines = [
				textCaret.write(place),
				input.kind === 'text'
					? textInput.write({ id: '0', text: input.text })
					: removeTextContext.write({ id: '0', before: 1, after: 0 }),
			];
			for (const line of lines) handlers.get(/^\S+/.exec(line)![0])!.handle(view, line, new Uint8Array());
			// The server has handled the input even if it couldn't be laid on, so the next round
			// starts from the changed text.
			if (!count) continue;
			shown++;
			const ours = placesIn(typed);
			for (const [key, { x, y }] of placesIn(page())) {
				// Letters that are on the server's page alone take its place and so have a
				// distance of 0.
				const { x: ourX, y: ourY } = ours.get(key) ?? { x, y };
				// A pixel at a zoom of one.
				if (Math.hypot(x - ourX, y - ourY) > 15) expect([key, ourX, ourY]).toEqual([key, x, y]);
			}
		}
		expect(shown).toBeGreaterThan(100);
	},
);

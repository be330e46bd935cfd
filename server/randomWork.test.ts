/** What nobody would think of trying: people do anything after anything. The same seeds give the same work. */

import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { commandValues } from '../src/protocol/commands';
import { key, mouse, textInput } from '../src/protocol/input';
import { VYXKey } from '../src/protocol/keys';
import { setClientPart } from '../src/protocol/parts';
import { invalidateTiles, WHOLE_PART } from '../src/protocol/tiles';
import type { VectorEntry, VectorPrimitivesDelta } from '../src/protocol/vectors/pages';
import { Dice } from '../test/Dice';
import { textTable } from './messages/commands';
import { senders } from './messages/sentMessages';
import { pressKey } from './messages/typing';
import { takePage } from './objects/pages';
import { SheetDocument } from './sheet/SheetDocument';
import type { SheetView } from './sheet/SheetView';
import { run, send } from './sheet/sentMessages';
import { slideMessages } from './slides/messages';
import { SlidesDocument } from './slides/SlidesDocument';
import type { SlidesView } from './slides/SlidesView';
import { readPlain } from './text/copying/html';
import { readStored } from './text/files/stored';
import { noteCommands } from './text/notes/notes';
import { TextDocument } from './text/TextDocument';
import { tableCommands } from './text/tables/tables';
import { changeCommands } from './text/writing/changes';
import { breakPage, type } from './text/writing/editing';
import { EditRefused } from './undo/History';
import type { View } from './View';

/**
 * Every test plays this many games, each on a fresh document with `Dice` of its own. The seed
 * stands first in the messages of the comparisons, so a game that fails can be played again alone.
 */
const SEEDS = 20;
/**
 * Also how often each view undoes at the end of the spreadsheet and presentation tests. That
 * suffices as long as one step of work leaves a view no more than one step to undo.
 */
const STEPS = 40;

const client = { send() {}, sendBinary() {} };
const { RETURN, TAB, DELETE, BACKSPACE, UP, DOWN, LEFT } = VYXKey;
const keys = [RETURN, TAB, DELETE, BACKSPACE, UP, DOWN, LEFT];

/** Somebody who only looks on, and knows the slides by what they have heard of them. */
class Onlooker {
	private readonly pages = new Map<string, VectorEntry[]>();
	private readonly view: View;

	/**
	 * Joins as a view of its own, whose client feeds each line to `hear`. The map of pages exists
	 * before this body runs, so lines that come during `join` find it.
	 */
	constructor(private readonly document: SlidesDocument) {
		this.view = document.join({ send: (line) => this.hear(line), sendBinary() {} }, 'Cy');
	}

	/** As it comes over the line, which knows no -0. */
	private take(part: string): VectorEntry[] {
		// `toEqual` tells 0 from -0, so both sides of the comparison have to go through JSON. The
		// copy also keeps later changes to the server's own objects out of what is remembered
		// here.
		return JSON.parse(JSON.stringify(takePage(this.view, `partid=${part}&mode=0`)!.objects));
	}

	/**
	 * Takes only slides that aren't in the map. Those already known are left alone, or a fresh
	 * page would hide a change that the onlooker was never told. It has to run before a step, so
	 * that changes to a slide find a page to build on.
	 */
	lookAtNew(): void {
		for (const { id } of this.document.slides) if (!this.pages.has(id)) this.pages.set(id, this.take(id));
	}

	private hear(line: string): void {
		if (line.startsWith(invalidateTiles.prefix)) {
			const { part, width } = invalidateTiles.read(line);
			// Forgets the page, and the next `lookAtNew` takes it afresh. An invalidation of a
			// smaller area leaves the entries as they are: changes to them have to come as a
			// delta.
			if (width === WHOLE_PART) this.pages.delete(part!);
		}
		if (!line.startsWith(commandValues.prefix)) return;
		const { partId, objects, removed, order } = commandValues.read(line)
			.commandValues as VectorPrimitivesDelta;
		const before = this.pages.get(partId)!;
		// The new entries stand behind the old ones, so that for the same id the map keeps the new
		// one: a, b and then b', c give a, b', c.
		const known = new Map([...before, ...objects].map((entry) => [entry.id, entry]));
		// Without an order the old one holds, less what was removed: a, b, c without b is a, c. An
		// entry with a new id therefore gets in only when `order` names it.
		const ids = order ?? before.flatMap(({ id }) => (removed.includes(id) ? [] : id));
		this.pages.set(
			partId,
			ids.map((id) => known.get(id)!),
		);
	}

	/**
	 * In the order of the document's slides, like `present`, so that the two can be compared one
	 * by one. A slide that was never taken is undefined here and fails the comparison.
	 */
	get known() {
		return this.document.slides.map(({ id }) => this.pages.get(id));
	}

	get present() {
		return this.document.slides.map(({ id }) => this.take(id));
	}
}

test('two people do anything in a text: tables stay whole, notes are counted, and undo leads back', () => {
	const open = (stored: string) => new TextDocument('test', readStored(stored), () => 1);
	// Opened and written once, so that later comparisons are with the form that `write` gives, not
	// with the spelling used here.
	const begin = open(
		'# Ships<sup>1</sup>\n<p columns=3>a\tb\tc\n<p columns=3>d\te<sup>2</sup>\tf\nAfter <b>it</b>.\n- one\n' +
			'<sup>1</sup> note\n<sup>2</sup> note',
	).write();
	const commands = new Map<string, (view: never, args?: unknown) => unknown>([
		...textTable,
		...tableCommands,
		...changeCommands,
		...noteCommands,
	]);
	// A name that stands here twice is drawn twice as often.
	const names =
		`Cut Copy Paste Paste Delete SelectAll DefaultBullet ChangeCaseToUpper Bold Undo Redo TrackChanges
		AcceptAllTrackedChanges RejectAllTrackedChanges InsertFootnote InsertFootnote InsertTable InsertRowsAfter
		InsertColumnsBefore DeleteRows DeleteColumns`.split(/\s+/);
	for (let seed = 1; seed <= SEEDS; seed++) {
		const dice = new Dice(seed);
		const document = open(begin);
		const { text } = document;
		const views = ['Ada', 'Ben'].map((name) => document.join(client, name));
		// The offset may be the length of the text itself, which is the place behind the last
		// letter. In an empty paragraph that leaves only 0.
		const place = () => {
			const paragraph = dice.below(text.paragraphs.length);
			return { paragraph, offset: dice.below(text.paragraphs[paragraph].text.length + 1) };
		};
		// Ten entries, five of them for commands, so about half of the steps are commands. They
		// are functions so that a command is drawn anew at each step; plain names would be drawn
		// just once for a whole game.
		const work = [
			() => 'move',
			() => 'select',
			() => 'type',
			() => 'key',
			() => 'break',
			...Array.from({ length: 5 }, () => () => dice.pick(names)),
		];
		const done: string[] = [];
		for (let step = 0; step < STEPS; step++) {
			const view = dice.pick(views);
			const name = dice.pick(work)();
			done.push(name);
			if (name === 'move') view.moveTo(place());
			else if (name === 'select') {
				view.moveTo(place());
				view.setCaret(place(), true);
			} else if (name === 'type') type(view, readPlain('word '));
			else if (name === 'key') pressKey(view, dice.pick(keys));
			else if (name === 'break') breakPage(view);
			else commands.get(`.vyx:${name}`)!(view as never);
			// A row is one paragraph with tabs between its cells: "a", "b" and "c" with two tabs
			// split into 3, which has to equal `columns`. If a deletion took one tab along, it
			// would be 2, and the row torn.
			const torn = text.paragraphs.find(({ text, pieces: [{ shownFormat }] }) => {
				const { columns } = shownFormat;
				return columns && text.split('\t').length !== columns;
			});
			// A row may lose cells with the table of somebody else, which they take back.
			if (torn && (name === 'Undo' || name === 'Redo')) break;
			expect(torn, `${seed}: ${done.join(', ')}`).toBeUndefined();
		}
		const expectStored = (expected: string) =>
			expect(document.write(), `${seed}: ${done.join(', ')}`).toBe(expected);
		// Whatever was still undone is done again first, so that `end` has the work of both in it.
		// From there the text must survive being stored and opened, go back to `begin` when first
		// Ada and then Ben undo everything, and come forth to `end` again.
		for (const { history } of views) while (history.redo());
		const end = document.write();
		expectStored(open(end).write());
		for (const { history } of views) while (history.undo());
		expectStored(begin);
		for (const { history } of views) while (history.redo());
		expectStored(end);
	}
});

test('two people do anything in a spreadsheet: it shows what it will when it is opened again, and undo leads back', () => {
	// The formulas reach over rows and sheets, so that moved or deleted cells have something to
	// upset. At first C2 to C4 of Ships show 6, 8 and 8, and on Other B1 shows 8 and B2 shows 7.
	const begin =
		'# Ships\nName,Count,Sum\nTar,3,=B2*2\nTea,4,=B3*2\nRum,1,=SUM(B2:B4)\n# Other\n7,=Ships!C4\nx,=A1\n';
	const names =
		`Undo Undo Redo InsertRows InsertColumnsAfter DeleteRows DeleteColumns HideRow ShowRow SortAscending
		SortDescending DataFilterAutoFilter ToggleMergeCells Bold Copy Paste Paste Cut Delete Group
		NumberFormatPercent DuplicateSheet DeletePage
		SetBorderStyle?Left:bool=true&Bottom:bool=true`.split(/\s+/);
	const texts = ['7', 'word', '=B2+1', '=SUM(B:B)', '=Other.A1*2', '50%'];
	// One string for each sheet, of its first 8 columns and 10 rows: `i` = 13 is column 5 in row
	// 1, both counted from 0.
	const shown = ({ sheets }: SheetDocument) =>
		sheets.map((sheet) =>
			Array.from({ length: 80 }, (_, i) => sheet.shownAt({ column: i % 8, row: Math.floor(i / 8) })).join(
				'|',
			),
		);
	const press = (view: SheetView, code: number) =>
		send(view, key.write({ type: 'input', char: 0, key: code }));
	for (let seed = 1; seed <= SEEDS; seed++) {
		const dice = new Dice(seed);
		const document = new SheetDocument('test', begin, () => 1);
		const before = [document.write(), ...shown(document)];
		const views = ['Ada', 'Ben'].map((name) => document.join(client, name));
		const done: string[] = [];
		const expectSame = (now: string[], expected: string[]) =>
			expect(now, `${seed}: ${done.join(', ')}`).toEqual(expected);
		for (let step = 0; step < STEPS; step++) {
			const view = dice.pick(views);
			const name = dice.pick(['select', 'select', 'write', 'key', ...names]);
			done.push(name);
			if (name === 'select') {
				// One to four cells near the upper left corner, where the contents are, so that
				// most work meets something.
				const first = { column: dice.below(4), row: dice.below(5) };
				view.select({
					first,
					last: { column: first.column + dice.below(2), row: first.row + dice.below(2) },
				});
			} else if (name === 'write') {
				send(view, textInput.write({ id: '0', text: dice.pick(texts) }));
				press(view, RETURN);
			} else if (name === 'key') press(view, dice.pick(keys));
			else run(view, name);
			// After steps 5, 10 and so on to 40, unless somebody is in the middle of writing. The
			// document opened again has to work out its formulas from nothing, so a result that
			// wasn't brought up to date here shows as a difference.
			if (step % 5 === 4 && !views.some(({ isWriting }) => isWriting)) {
				expectSame(shown(document), shown(new SheetDocument('again', document.write(), () => 1)));
			}
		}
		for (const view of views) press(view, VYXKey.ESCAPE);
		// Ada undoes all of hers before Ben begins, whatever the order of the work was. The rounds
		// beyond a view's first step must change nothing.
		for (const view of views) for (let i = 0; i < STEPS; i++) run(view, 'Undo');
		expectSame([document.write(), ...shown(document)], before);
	}
});

// Ada's words are undone while the slide is deleted, and only then does Ben bring it back. The
// onlooker last saw it with " and more", so the slide must not return to them with their old
// entries.
test('who has seen a slide that comes back knows what has happened to it meanwhile', () => {
	const document = new SlidesDocument('presentation', 'test', '# One\n---\n# Two\n', () => 1);
	const [ada, ben] = ['Ada', 'Ben'].map((name) => document.join(client, name));
	const onlooker = new Onlooker(document);
	const { send, run } = senders(slideMessages);
	for (const view of [ada, ben]) send(view, setClientPart.write({ part: document.slides[1].id }));
	send(ada, textInput.write({ id: '0', text: ' and more' }));
	onlooker.lookAtNew();
	run(ben, 'DeletePage');
	run(ada, 'Undo');
	run(ben, 'Undo');
	expect(document.slides[1].text.paragraphs[0].text).toBe('Two');
	expect(onlooker.known).toEqual(onlooker.present);
});

test('two people do anything in a presentation: it can be opened again as it is, and undo leads back', () => {
	const open = (stored: string) => new SlidesDocument('presentation', 'test', stored, () => 1);
	const begin = open(readFileSync('samples/shapes.slides', 'utf8')).write();
	const { send, run } = senders(slideMessages);
	const names = `Undo Undo Redo SelectAll Copy Paste Paste Cut Delete FormatGroup FormatUngroup BringToFront
		ObjectAlignLeft Bold InsertTable InsertPage DuplicatePage DeletePage BasicShapes.rectangle HideSlide
		InsertRowsAfter InsertColumnsAfter DeleteRows DefaultBullet MirrorVert InsertObjectChart
		Merge`.split(/\s+/);
	for (let seed = 1; seed <= SEEDS; seed++) {
		const dice = new Dice(seed);
		const document = open(begin);
		const views = ['Ada', 'Ben'].map((name) => document.join(client, name));
		const onlooker = new Onlooker(document);
		// Reads `place` at the moment of the call. It is declared further down, which works
		// because nobody calls this before then.
		const point = (view: SlidesView, type: 'buttondown' | 'move' | 'buttonup', count = 1) => {
			const [x, y] = place;
			send(view, mouse.write({ type, x, y, count, buttons: 1, modifier: 0 }));
		};
		let place = [0, 0];
		const work: Record<string, (view: SlidesView) => void> = {
			click(view) {
				// The dice are thrown again at each check: the first click always comes, a second
				// one half of the time, and a third never, as 3 is more than 1 + 1. The second has
				// the count 2, as in a double click.
				for (let count = 1; count <= 1 + dice.below(2); count++) {
					point(view, 'buttondown', count);
					point(view, 'buttonup', count);
				}
			},
			drag(view) {
				point(view, 'buttondown');
				// Pressed at the place drawn for this step, then moved twice and let go at a third
				// new place.
				for (const type of ['move', 'move', 'buttonup'] as const) {
					place = [dice.below(15000), dice.below(8000)];
					point(view, type);
				}
			},
			show: (view) => send(view, setClientPart.write({ part: dice.pick(document.slides).id })),
			write: (view) => send(view, textInput.write({ id: '0', text: 'word ' })),
			key: (view) => send(view, key.write({ type: 'input', char: 0, key: dice.pick(keys) })),
		};
		const done: string[] = [];
		for (let step = 0; step < STEPS; step++) {
			const view = dice.pick(views);
			const name = dice.pick([...Object.keys(work), ...Object.keys(work), ...names]);
			done.push(name);
			place = [dice.below(15000), dice.below(8000)];
			// Slides that the step before has added or invalidated are taken now, so that what
			// this step changes on them can be applied.
			onlooker.lookAtNew();
			try {
				if (work[name]) work[name](view);
				else run(view, name);
			} catch (error) {
				// The other one is writing there.
				if (!(error instanceof EditRefused)) throw error;
			}
			// What hasn't changed isn't written anew.
			document.write();
		}
		// The last step may have left slides to take as well. All others must be right from the
		// deltas alone.
		onlooker.lookAtNew();
		expect(onlooker.known, `${seed}: ${done.join(', ')}`).toEqual(onlooker.present);
		const stored = document.write();
		expect(open(stored).write(), `${seed}: ${done.join(', ')}`).toBe(stored);
		for (const view of views) {
			for (let i = 0; i < 2; i++) send(view, key.write({ type: 'input', char: 0, key: VYXKey.ESCAPE }));
		}
		for (const view of views) for (let i = 0; i < STEPS; i++) run(view, 'Undo');
		expect(document.write(), `${seed}: ${done.join(', ')}`).toBe(begin);
	}
});

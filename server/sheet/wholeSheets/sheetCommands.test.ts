/*
 * Runs the commands for whole sheets against a real document, with two people at it who send lines
 * as a client does. Each line goes through the sheet's message handlers to the view of its sender,
 * and what comes back gathers in that person's `sent`. The tests then look at the written file,
 * the order and names of the sheets, or the lines sent. Many of them mix edits of both people and
 * undo them, as each has a history of their own. The document has to be there before the people
 * are, since they join it when they are made.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { selectCellRange } from '../../../src/protocol/cells';
import { textInput, vyx } from '../../../src/protocol/input';
import { setClientPart, setPart } from '../../../src/protocol/parts';
import { type SheetPart, statusUpdate } from '../../../src/protocol/session';
import { sheetCommand } from '../../../src/protocol/sheets';
import { invalidateTiles, tileGone } from '../../../src/protocol/tiles';
import { commentOn } from '../../comments/sheetComments';
import { sheetMessages } from '../messages';
import { SheetDocument } from '../SheetDocument';

let document: SheetDocument;

class Person {
	sent: string[] = [];
	/**
	 * `sent` is set before this, as joining may already send lines into it.
	 */
	readonly view = document.join({ send: (line) => this.sent.push(line), sendBinary() {} }, undefined);

	send(line: string): void {
		const word = /^\S*/.exec(line)![0];
		// Where several handlers have the same word, the last one is taken. A word without a
		// handler makes the test fail here.
		sheetMessages.findLast((handler) => handler.word === word)!.handle(this.view, line, new Uint8Array());
	}

	order(order: keyof typeof sheetCommand, sheet?: string, args: Record<string, unknown> = {}): void {
		// Without a sheet there is no such argument at all, and the command is for the sheet that
		// the person looks at.
		const named = Object.entries({ ...(sheet && { Sheet: sheet }), ...args });
		const records = Object.fromEntries(named.map(([name, value]) => [name, { type: '', value }]));
		this.send(vyx.write({ command: sheetCommand[order], arguments: records }));
	}

	look(part: number): void {
		this.send(setClientPart.write({ part: String(part) }));
		// Forgets what came before, so that a test finds only lines sent after the person got
		// there.
		this.sent = [];
	}

	undo(): void {
		this.send(vyx.write({ command: '.vyx:Undo' }));
	}

	get sheets(): SheetPart[] {
		const status = statusUpdate.read(this.sent.findLast((line) => line.startsWith(statusUpdate.prefix))!);
		return status.parts as SheetPart[];
	}
}

const names = () => document.sheets.map(({ name }) => name).join();

let ada: Person;
let ben: Person;
/**
 * These are hashes and not places: they stay with their sheets through moves and new names. The
 * next sheet that is made gets `sheet3`.
 */
const [ONE, TWO, THREE] = ['sheet0', 'sheet1', 'sheet2'];

beforeEach(() => {
	let number = 0;
	document = new SheetDocument('test', '# One\na\n# Two\nb\n# Three\nc\n', () => ++number);
	[ada, ben] = [new Person(), new Person()];
});

test('sheets are added, copied, moved, renamed and deleted, and the file has them so', () => {
	ada.order('insert', undefined, { Position: 1 });
	ada.order('duplicate', THREE);
	// The position counts without One itself: among Sheet1, Two, Three and Three_2, place 2 is
	// behind Two. So the order is Sheet1, Two, One, Three, Three_2 before the last two commands.
	ada.order('move', ONE, { Position: 2 });
	ada.order('rename', TWO, { Name: ' Ships ' });
	ada.order('delete', THREE);
	expect(document.write()).toBe('# Sheet1\n# Ships\nb\n# One\na\n# Three_2\nc\n');
	for (let i = 0; i < 5; i++) ada.undo();
	expect(names()).toBe('One,Two,Three');
});

test('formulas go on with the cells of a sheet that gets another name', () => {
	const at = { column: 1, row: 0 };
	ada.look(1);
	ada.send(selectCellRange.write({ from: [1, 0], to: [1, 0] }));
	// Both ways to name a sheet are followed, in capitals or not, but the text in quotes stays.
	// The result is a, a, One.A1 and the b of this sheet's own A1.
	ada.send(textInput.write({ id: '0', text: '=$One.$A$1&one!A1&"One.A1"&A1' }));
	ada.order('rename', ONE, { Name: 'Big ones' });
	const [, two] = document.sheets;
	expect([two.textAt(at), two.shownAt(at)]).toEqual([
		`='Big ones'.$A$1&'Big ones'!A1&"One.A1"&A1`,
		'aaOne.A1b',
	]);
	const later = { column: 2, row: 0 };
	// Written by another edit than Ada's, with the name that her undo takes away. This formula has
	// to follow as well, though it never knew the old name.
	document.writeCells({}, 1, [[later, "='Big ones'.A1"]]);
	ada.undo();
	expect([at, later].map((cell) => [two.textAt(cell), two.shownAt(cell)])).toEqual([
		['=One.$A$1&One!A1&"One.A1"&A1', 'aaOne.A1b'],
		['=One.A1', 'a'],
	]);
});

test('formulas go on with the cells of a sheet that has taken the place of a deleted one', () => {
	document.writeCells({}, 0, [[{ column: 0, row: 0 }, '=Two!A2']]);
	const putInRow = () => ada.send(vyx.write({ command: '.vyx:InsertRows' }));
	const formula = () => document.sheets[0].textAt({ column: 0, row: 0 });
	ada.look(1);
	putInRow();
	ada.order('delete', TWO);
	ada.order('rename', THREE, { Name: 'Two' });
	ada.look(1);
	putInRow();
	// The first row put in moves A2 to A3. The formula then belongs to the sheet that took over
	// the name, and the second row makes it A4. Four undos go back through all of that to A2.
	expect(formula()).toBe('=Two!A4');
	for (let i = 0; i < 4; i++) ada.undo();
	expect(formula()).toBe('=Two!A2');
});

test('who looks at a sheet stays on it wherever it goes, and is told where its tiles are now', () => {
	ben.look(1);
	ada.order('move', TWO, { Position: 0 });
	const stale = ben.sent.filter((line) => line.startsWith(invalidateTiles.prefix));
	// One and Two have changed places, so the tiles of both parts are out of date.
	expect(stale.map((line) => invalidateTiles.read(line).part)).toEqual(expect.arrayContaining(['0', '1']));
	expect([ben.view.part, ben.sent.some((line) => line.startsWith(setPart.prefix))]).toEqual([0, false]);
	ada.order('hide', TWO);
	// A hidden sheet keeps its place in the list: Two is still part 0, and Ben is sent to One,
	// which is part 1.
	expect(document.sheets[ben.view.part].name).toBe('One');
	expect(setPart.read(ben.sent.findLast((line) => line.startsWith(setPart.prefix))!).part).toBe('1');
});

test('tiles of a deleted sheet that are still to be drawn are said to be gone', async () => {
	const size = {
		part: '2',
		width: 256,
		height: 256,
		tilewidth: 3840,
		tileheight: 3840,
		oldwid: 0,
		nviewid: 0,
	};
	ben.view.tiles.add([0, 3840].map((tileposx) => ({ ...size, tileposx, tileposy: 0 })));
	ada.order('delete', THREE);
	const gone = () => ben.sent.filter((line) => line.startsWith(tileGone.prefix));
	// Two tiles were asked for, but one line is enough for the whole part.
	await expect.poll(() => gone()).toEqual([tileGone.write({ part: '2' })]);
	// Whatever else the list of sheets has.
	expect(['0', '2', 'length', 'at'].map((part) => document.hasPart(part))).toEqual([
		true,
		false,
		false,
		false,
	]);
});

test('who writes on a sheet that somebody deletes goes on elsewhere, but not with the same word', () => {
	vi.useFakeTimers({ toFake: ['Date'] });
	const write = (text: string) => ben.send(textInput.write({ id: '0', text }));
	ben.look(1);
	// An unfinished formula, so Ben is still writing on Two when he looks at Three and Two is
	// deleted.
	write('=1+');
	ben.look(2);
	ada.order('delete', TWO);
	// The letters come 600 ms apart and none of them lands on Three, though the last is 1800 ms
	// after the first. Only the x does, which follows after 1200 ms: it is the pause between
	// letters that counts, not the time since the sheet went.
	for (const letter of 'last') {
		write(letter);
		vi.advanceTimersByTime(600);
	}
	expect(document.write()).toBe('# One\na\n# Three\nc\n');
	vi.advanceTimersByTime(600);
	write('x');
	vi.useRealTimers();
	expect(document.write()).toBe('# One\na\n# Three\nx\n');
	ada.order('delete', THREE);
	expect(ben.view.sheet.name).toBe('One');
});

test('two people change the sheets, and undo takes back only what is one’s own', () => {
	ada.order('rename', ONE, { Name: 'Cargo' });
	ada.order('insert', undefined, { Position: 0 });
	ben.order('rename', ONE, { Name: 'Ships' });
	ben.order('insert', undefined, { Position: 4 });
	ada.undo();
	ada.undo();
	// Ben's name for One is the later one and stays when Ada's goes. His new sheet was called
	// Sheet2 because hers was Sheet1 then, and it keeps that name without her.
	expect(names()).toBe('Ships,Two,Three,Sheet2');
});

test.each<[string, () => void]>([
	[
		'given the same sheet names',
		() => {
			ada.order('rename', ONE, { Name: 'Cargo' });
			ben.order('rename', ONE, { Name: 'Ships' });
			ada.order('rename', TWO, { Name: 'One' });
		},
	],
	[
		'moved sheets around a deleted one',
		() => {
			ada.order('delete', TWO);
			ben.order('move', THREE, { Position: 0 });
		},
	],
	[
		'changed and deleted a new one',
		() => {
			ada.order('insert', undefined, { Position: 1 });
			ben.order('hide', 'sheet3');
			ben.order('delete', 'sheet3');
		},
	],
	[
		'deleted a sheet that formulas name, and given its name to a new one',
		() => {
			ada.order('rename', TWO, { Name: 'Sheet1' });
			ada.order('delete', TWO);
			// Sheet1 is free again once Two, renamed to it, is deleted, so the new sheet gets it.
			// Undoing the deletion first makes both want the same name.
			ben.order('insert');
		},
	],
])('all is as it was once two people have %s, and have taken that back in any order', (_, work) => {
	const file = '# One\n=Two!A1\n# Two\n=One!A1,b\n# Three\nc\n';
	for (const order of ['aabb', 'bbaa', 'abab']) {
		document = new SheetDocument('test', file, () => 1);
		[ada, ben] = [new Person(), new Person()];
		work();
		// Each person undoes twice, even with a single edit to take back. The undo that is left
		// over must change nothing.
		for (const who of order) (who === 'a' ? ada : ben).undo();
		expect(document.write()).toBe(file);
	}
});

test.each<[string, () => void]>([
	['for a sheet that is gone', () => ada.order('delete', 'sheet9')],
	['that gives a name twice', () => ada.order('rename', ONE, { Name: 'two' })],
	['that gives a name over two lines', () => ada.order('rename', ONE, { Name: 'a\n# b' })],
	['that moves a sheet nowhere', () => ada.order('move', ONE, { Position: 'end' })],
])('a command %s changes nothing', (_, order) => {
	order();
	// Names alone would not show an edit that was made without effect, so the document must not
	// count as modified either.
	expect([names(), document.isModified]).toEqual(['One,Two,Three', false]);
});

test('the last sheet that shows is neither hidden nor deleted', () => {
	ada.order('hide', ONE);
	ada.order('delete', TWO);
	// One is there but hidden and doesn't count, so Three is the last that shows and both commands
	// are refused.
	ada.order('hide', THREE);
	ada.order('delete', THREE);
	expect(ada.sheets.map(({ name, visible }) => [name, visible])).toEqual([
		['One', 0],
		['Three', 1],
	]);
});

test('nobody writes on a protected sheet until somebody ends that', () => {
	ada.order('protect', ONE);
	const type = () => ben.send(textInput.write({ id: '0', text: 'x' }));
	expect(type).toThrow('protected');
	// The same command turns protection on and off, and anybody may give it, not just the person
	// who protected the sheet.
	ben.order('protect', ONE);
	type();
	expect(document.sheets[0].textAt({ column: 0, row: 0 })).toBe('x');
});

test('whoever writes a formula on a sheet that somebody protects meanwhile can leave the cell, and the document', () => {
	ada.send(textInput.write({ id: '0', text: '=SUM(A1' }));
	ben.order('protect', ONE);
	// The formula can no longer be written into its cell, but moving away must not throw for that.
	// No caret means that the writing has ended.
	ada.view.moveTo({ column: 2, row: 2 });
	expect(ada.view.writing.caret).toBeUndefined();
	ben.order('protect', ONE);
	ada.send(textInput.write({ id: '0', text: '=SUM(A1' }));
	ben.order('protect', ONE);
	document.leave(ada.view);
	expect([...document.views.values()]).toEqual([ben.view]);
});

test('who may only read copies no sheet, and no comments on it', () => {
	const at = { column: 0, row: 0 };
	commentOn(document, at, 'Ben', 'Why?');
	ada.view.history.mayWrite = false;
	expect(() => ada.order('duplicate', ONE)).toThrow('only read');
	// The refusal has to come before the comments are copied, or a second one would be left
	// without its sheet.
	expect([names(), document.comments.list.length]).toEqual(['One,Two,Three', 1]);
	ben.order('duplicate', ONE);
	expect([names(), document.comments.list.length]).toEqual(['One,One_2,Two,Three', 2]);
});

test('an inserted sheet can be taken back when others have hidden the rest: the one beside it shows again', () => {
	ada.order('insert', undefined, { Position: 2 });
	for (const sheet of [ONE, TWO, THREE]) ben.order('hide', sheet);
	// This takes away the only sheet that shows. Of the hidden ones, the nearest before it is Two,
	// which is shown again, and both people end up there.
	ada.undo();
	expect(ada.sheets.map(({ name, visible }) => [name, visible])).toEqual([
		['One', 0],
		['Two', 1],
		['Three', 0],
	]);
	expect([ada.view.sheet.name, ben.view.sheet.name]).toEqual(['Two', 'Two']);
});

test('a sheet that comes back is there once, and has a name to itself', () => {
	const redo = (person: Person) => person.send(vyx.write({ command: '.vyx:Redo' }));
	ada.order('insert', undefined, { Position: 3 });
	const { hash } = document.sheets[3];
	ben.order('delete', hash);
	ada.undo();
	// Ben takes back his deletion while Ada's insertion is still undone, so the sheet stays away
	// until she redoes it.
	ben.undo();
	redo(ada);
	expect(names()).toBe('One,Two,Three,Sheet1');

	ben.order('delete', hash);
	ada.order('insert', undefined, { Position: 0 });
	ben.undo();
	// The new sheet has taken the name Sheet1 meanwhile. A sheet that comes back stands behind
	// those that are there, so it becomes Sheet1_2.
	expect(names()).toBe('Sheet1,One,Two,Three,Sheet1_2');
});

test('nobody stays on a copy that is gone once the other sheets have come and gone', () => {
	document = new SheetDocument('test', '# One\na\n# Two\nb\n', () => 1);
	[ada, ben] = [new Person(), new Person()];
	ada.order('delete', ONE);
	ada.order('duplicate', TWO);
	ben.order('delete', TWO);
	ada.undo();
	// Ada's undo would have left no sheet at all, so her copy stayed. The new copy made from it
	// here lets it go at last, and whoever looked at it has to move on.
	ben.order('duplicate');
	for (const { view } of [ada, ben]) expect(document.isVisible(view.sheet)).toBe(true);
});

test('a copy of a sheet whose columns were all taken out keeps what is written on it', () => {
	document = new SheetDocument('test', '# One\na\n\nb\n', () => 1);
	ada = new Person();
	ada.send(vyx.write({ command: '.vyx:DeleteColumns' }));
	ada.order('duplicate', ONE);
	ada.look(1);
	ada.send(vyx.write({ command: '.vyx:DeleteRows' }));
	ada.send(textInput.write({ id: '0', text: 'new' }));
	ada.look(0);
	expect(document.write()).toMatch(/\nnew\n$/);
});

test('a sheet can be copied whatever its file calls it', () => {
	document = new SheetDocument('test', '# 2024/25\na\n', () => 1);
	new Person().order('duplicate');
	// A free name is only checked against the others, not against the rules for names that people
	// give, so the slash is no obstacle.
	expect(names()).toBe('2024/25,2024/25_2');
});

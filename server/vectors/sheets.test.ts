/*
 * Plays a client that draws a sheet itself: it asks takeBlocks for three blocks, keeps them up to
 * date from the lines that tellOfBlocks sends, and compares what it then holds with blocks drawn
 * anew from the same sheet. The helper open shares the version, the held blocks and the text edits
 * between ask and hear, so hear relies on the version that an ask before it has set. After "whole"
 * nothing is held, and a test has to ask again before rows are compared.
 */
import { expect, test } from 'vitest';
import { commandValues } from '../../src/protocol/commands';
import { invalidateTiles } from '../../src/protocol/tiles';
import type { SheetPrimitivesDelta, SheetTextEdit } from '../../src/protocol/vectors/sheets';
import { type SheetBlock, tavloBlockKey, tavloUpdatedBlock } from '../../src/vector/sheets/blocks';
import { axisCommands } from '../sheet/axes/axisCommands';
import { SheetDocument } from '../sheet/SheetDocument';
import { SheetBlocks } from './SheetBlocks';
import { takeBlocks, tellOfBlocks } from './sheets';

const file = Array.from({ length: 200 }, (_, row) => [row, `Entry ${row}`, row * 7, '=A1+1'].join()).join(
	'\n',
);

function open(text = file) {
	const document = new SheetDocument('cargo.csv', text, () => 1);
	const sent: string[] = [];
	const ada = document.join({ send: (line) => sent.push(line), sendBinary() {} }, 'Ada');
	const held = new Map<string, SheetBlock>();
	let version = 0;
	let edits: readonly SheetTextEdit[] = [];
	const ask = () => {
		const answer = takeBlocks(ada, 'partid=sheet0&mode=0&blocks=0:0,1:0,0:1')!;
		version = answer.version;
		for (const block of answer.blocks ?? []) {
			const { blockRow, blockColumn } = block;
			held.set(tavloBlockKey(blockRow, blockColumn), tavloUpdatedBlock(undefined, block, version)!);
		}
	};
	/** Gives what has changed: the rows, "whole", and the shifts. */
	const hear = () => {
		// takeBlocks also tells of changes before it answers. Those lines are dropped here, as the
		// answer that ask took already has them.
		sent.length = 0;
		tellOfBlocks(ada);
		const heard: unknown[] = [];
		for (const line of sent) {
			if (line.startsWith(invalidateTiles.prefix)) {
				heard.push('whole');
				held.clear();
				continue;
			}
			const change = commandValues.read(line).commandValues as SheetPrimitivesDelta;
			expect(change.since).toBe(version);
			version = change.version;
			// Edits are left out of a change when they are as before, so the former ones stay. An
			// empty list is sent, though, and takes them away.
			edits = change.textEdits ?? edits;
			for (const block of change.blocks ?? []) {
				const key = tavloBlockKey(block.blockRow, block.blockColumn);
				// A block without news is in no message and keeps an older stamp. It still holds
				// as of since, and is marked so before the new rows are laid on it.
				held.set(key, tavloUpdatedBlock({ ...held.get(key)!, current: change.since }, block, version)!);
				heard.push(...block.rows.map(({ row }) => row));
			}
			heard.push(...(change.shifts ?? []).map(({ axis, at, by }) => `${axis} ${at} ${by}`));
		}
		// Its cell is left out of what is drawn.
		if (edits.length) return heard;
		// Made from the sheet alone, without the changes that the held blocks went through. Its
		// version doesn't matter, since content is what is compared.
		const fresh = new SheetBlocks(document.sheets[0]);
		for (const { blockRow, blockColumn, content } of held.values()) {
			const block = tavloUpdatedBlock(undefined, fresh.block(blockRow, blockColumn, false)!, 1)!;
			expect(content).toEqual(block.content);
		}
		return heard;
	};
	ask();
	return { document, ada, ask, hear, edits: () => edits };
}

test('who hears of each change has what somebody gets who asks now', () => {
	const { document, ada, ask, hear } = open();
	expect(hear()).toEqual([]);
	const edit = {};
	document.writeCells(edit, 0, [[{ column: 1, row: 70 }, 'Rope']]);
	expect(hear()).toEqual([70]);
	// All formulas are made of it.
	document.writeCells({}, 0, [[{ column: 0, row: 0 }, '5']]);
	expect(hear()).toContain('whole');
	// With "whole" the server has cleared the keys that it holds for this view, so the client has
	// to ask before it can hear of rows again.
	ask();
	document.setUndone(edit, true);
	expect(hear()).toEqual([70]);
	const cells = { first: { column: 1, row: 3 }, last: { column: 2, row: 4 } };
	document.format({}, 0, [cells], (format) => ({ ...format, fill: 0xff0000 }), false);
	expect(hear()).toEqual([3, 4]);
	const bordered = {};
	const others = { first: { column: 4, row: 100 }, last: { column: 4, row: 101 } };
	for (const range of [cells, others])
		document.sheets[0].borders.draw(bordered, range, new Set(['left', 'top', 'horizontal']), {
			...{ colour: 0, outer: 15, distance: 15, inner: 15 },
		});
	document.noteBorders(bordered, 0);
	hear();
	const merged = {};
	const across = { first: { column: 0, row: 62 }, last: { column: 2, row: 65 } };
	document.setMerged(merged, 0, [across], true);
	expect(hear()).toEqual([62, 63, 64, 65]);
	// Its text stands at the bottom.
	document.writeCells({}, 0, [[across.first, 'Rope']]);
	expect(hear()).toContain(65);
	document.setUndone(merged, true);
	expect(hear()).toEqual([62, 63, 64, 65]);

	ada.select(cells);
	const run = (name: string) => axisCommands.find(([known]) => known === name)![1](ada);
	run('.vyx:InsertRows');
	expect(hear()).toEqual(['rows 3 2', 'whole']);
	ask();
	run('.vyx:DeleteColumns');
	// Columns 1 and 2 go. A removal is told at the place behind it, 1 + 2 = 3, and an insertion at
	// its start, so the undo below gives 1.
	expect(hear()).toEqual(['columns 3 -2', 'whole']);
	ask();
	ada.history.undo();
	expect(hear()).toEqual(['columns 1 2', 'whole']);
});

test('a new row that goes with the last word in it is gone from the picture, too', () => {
	const { document, ada, ask, hear } = open('Tar,3\nTea,4');
	const ben = document.join({ send() {}, sendBinary() {} }, 'Ben');
	axisCommands.find(([known]) => known === '.vyx:InsertRows')![1](ada);
	document.writeCells(ben.history.edit('cell'), 0, [[{ column: 0, row: 0 }, 'Rum']]);
	// Ben's word keeps the new row in place here. It goes with his undo, told at 0 + 1 = 1.
	ada.history.undo();
	hear();
	ask();
	ben.history.undo();
	expect(hear()).toEqual(['rows 1 -1', 'whole']);
});

test('what somebody writes lies over the cells until it stands in one', () => {
	const { document, hear, edits } = open();
	const ben = document.join({ send() {}, sendBinary() {} }, 'Ben');
	ben.moveTo({ column: 1, row: 9 });
	ben.writing.start();
	document.writeCells(ben.history.edit('cell'), 0, [[ben.cursor, '']]);
	hear();
	expect(edits()).toMatchObject([{ primitives: [{ text: '', advances: [] }] }]);
	document.writeCells(ben.history.edit('cell'), 0, [[ben.cursor, 'Tar']]);
	// The cell being written in is left out of the blocks, so its letters come as text edits and
	// no row is sent.
	expect(hear()).toEqual([]);
	expect(edits()).toMatchObject([{ viewId: ben.id, column: 1, row: 9, primitives: [{ text: 'Tar' }] }]);
	ben.moveTo({ column: 1, row: 10 });
	expect(hear()).toEqual([9]);
	expect(edits()).toEqual([]);
});

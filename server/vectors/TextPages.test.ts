/*
 * Plays a client that holds every page of a long text and applies the deltas it is sent, then
 * compares the result with pages drawn from nothing. `ask` fills `held`, and `hear` brings it up
 * to date and checks all that is left in it. Each edit is followed by `hear`, so a wrong delta
 * can't be hidden by a later one.
 */
import { expect, test } from 'vitest';
import { commandValues } from '../../src/protocol/commands';
import { invalidateTiles } from '../../src/protocol/tiles';
import type { VectorEntry, VectorPrimitivesDelta } from '../../src/protocol/vectors/pages';
import { takePage, tellOfPages } from '../objects/pages';
import { readPlain } from '../text/copying/html';
import { TextDocument } from '../text/TextDocument';
import { type } from '../text/writing/editing';
import { TextPages } from './TextPages';

/**
 * Lengths differ so that paragraphs wrap differently: the first has no repeats, the 17th has 16,
 * and the 18th starts again at none.
 */
const lines = Array.from(
	{ length: 200 },
	(_, line) => `Line ${line + 1}. ${'And so on. '.repeat(line % 17)}`,
);

test('a page that hears of each change is what one is that is asked for afterwards', () => {
	const document = new TextDocument('notes.txt', readPlain(lines.join('\n')), () => 1);
	document.choosePages({}, { header: 1, footer: 1 });
	const sent: string[] = [];
	const ada = document.join({ send: (line) => sent.push(line), sendBinary() {} }, 'Ada');
	ada.tiles.visible = { left: 0, top: 0, right: 15_000, bottom: 15_000 };
	expect(takePage(ada, 'partid=t99&mode=0')).toBeUndefined();

	const held = new Map<string, { version: number; entries: Map<number, VectorEntry>; order: number[] }>();
	const ask = (partId: string) => {
		const { version, objects } = takePage(ada, `partid=${partId}&mode=0`)!;
		const entries = new Map(objects.map((entry) => [entry.id, entry]));
		held.set(partId, { version, entries, order: [...entries.keys()] });
	};
	const hear = () => {
		sent.length = 0;
		tellOfPages(ada);
		const resent: number[] = [];
		for (const line of sent) {
			if (line.startsWith(invalidateTiles.prefix)) {
				held.delete(invalidateTiles.read(line).part!);
				continue;
			}
			const change = commandValues.read(line).commandValues as VectorPrimitivesDelta;
			const page = held.get(change.partId)!;
			// A delta fits only on the version it was made from; on another one, changes in
			// between would be lost unnoticed.
			expect(change.since).toBe(page.version);
			for (const entry of change.objects) page.entries.set(entry.id, entry);
			for (const id of change.removed) page.entries.delete(id);
			page.version = change.version;
			// Without a new order in the delta, the one held still applies.
			page.order = change.order ?? page.order;
			resent.push(...change.objects.map(({ id }) => id));
		}
		for (const [id, { entries, order }] of held) {
			// Fresh pages number paragraphs from the start, while a split gives the added
			// paragraph the next unused id. So ids are left out and entries are compared by
			// position.
			const fresh = new TextPages(document.layout, document.text.paragraphs.length, 'notes').page(id, false)!;
			const withoutId = ({ id: _id, ...entry }: VectorEntry) => entry;
			expect(order.map((id) => withoutId(entries.get(id)!))).toEqual(
				fresh.entries().map(({ entry }) => withoutId(entry)),
			);
		}
		return resent.length;
	};
	const pages = document.statusFor().pageids;
	for (const id of pages) ask(id);
	// Some pages must lie well below the visible 15,000, or none would be dropped later.
	expect(held.size).toBeGreaterThan(5);

	const write = (paragraph: number, offset: number, text: string) => {
		ada.moveTo({ paragraph, offset });
		type(ada, readPlain(text));
	};
	write(3, 4, 'x');
	// Only the paragraph, and all pages are still held.
	expect([hear(), held.size]).toEqual([1, pages.length]);
	// The line break changes the number of paragraphs, so every page from here to the end counts
	// as changed, not just this one.
	write(5, 4, 'x\ny');
	hear();
	// What is far out of sight is asked for again by whoever goes there.
	expect([...held.keys()]).toEqual(['t1', 't2']);
	ada.moveTo({ paragraph: 1, offset: 2 });
	ada.moveTo({ paragraph: 9, offset: 3 }, true);
	type(ada, readPlain('z'));
	hear();
	for (let i = 0; i < 3; i++) {
		ada.history.undo();
		hear();
	}
	document.showChanges(false);
	hear();
});

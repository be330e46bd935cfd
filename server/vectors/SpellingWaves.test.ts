/*
 * Counts the spelling waves that each of two people would see, from the page they took and the
 * deltas sent to them since. `join` takes the page once and returns a counter that asks for news,
 * merges it by entry id and then counts. Text, caret and words carry over, so each expectation
 * builds on the steps before it.
 */
import '../objects/canvas';
import { expect, test } from 'vitest';
import { commandValues } from '../../src/protocol/commands';
import type { VectorPrimitivesDelta } from '../../src/protocol/vectors/pages';
import type { SpellingWave } from '../../src/protocol/vectors/primitives';
import type { OpenDocument } from '../OpenDocument';
import { takePage, tellOfPages } from '../objects/pages';
import { SlidesDocument } from '../slides/SlidesDocument';
import { readPlain } from '../text/copying/html';
import { readStored } from '../text/files/stored';
import { SPELL_ONLINE } from '../text/spelling';
import { TextDocument } from '../text/TextDocument';
import type { TextView } from '../text/TextView';
import { type } from '../text/writing/editing';

/** Somebody who holds a page and hears of its changes, and the waves that they see there. */
function join(document: OpenDocument<TextView>, part: string) {
	const sent: string[] = [];
	const view = document.join({ send: (line) => sent.push(line), sendBinary() {} }, undefined);
	view.tiles.visible = { left: 0, top: 0, bottom: 15_000 } as typeof view.tiles.visible;
	const entries = new Map(takePage(view, `partid=${part}&mode=0`)!.objects.map((entry) => [entry.id, entry]));
	const waves = () => {
		// Emptied in place, because `send` pushes to this same array. An entry that isn't sent
		// again keeps its old aids, so a missed resend shows as a wrong count.
		sent.length = 0;
		tellOfPages(view);
		for (const line of sent) {
			const { objects } = commandValues.read(line).commandValues as VectorPrimitivesDelta;
			for (const entry of objects) entries.set(entry.id, entry);
		}
		const aids = [...entries.values()].flatMap((entry) => entry.aids ?? []);
		return aids.filter((aid): aid is SpellingWave => aid.type === 'wrongSpell').length;
	};
	return { view, waves };
}

test('each person sees waves under their own wrong words, but not under the one that they write', () => {
	const document = new TextDocument('test', readStored('I recieve it.\nAnd teh the the end.'), () => 1);
	const [ada, ben] = [join(document, 't1'), join(document, 't1')];
	expect([ada.waves(), ben.waves()]).toEqual([3, 3]);
	// Offset 5 lies within "recieve", which runs from 2 to 9, so Ada has two of the three waves
	// left.
	ada.view.moveTo({ paragraph: 0, offset: 5 });
	expect([ada.waves(), ben.waves()]).toEqual([2, 3]);
	ada.view.moveTo({ paragraph: 1, offset: 0 });
	expect(ada.waves()).toBe(3);
	ada.view.moveTo(document.text.end);
	// A caret right at the end of "wierd" still counts as in it. The space puts it one past, and
	// the fourth wave appears.
	type(ada.view, readPlain(' wierd'));
	expect([ada.waves(), ben.waves()]).toEqual([3, 4]);
	type(ada.view, readPlain(' '));
	expect(ada.waves()).toBe(4);

	// 4 - 1 + 2 = 5: "teh" is now right, "end" and "And" are wrong.
	ben.view.words = { known: new Set(['teh']), wrong: new Set(['end', 'and']) };
	expect([ada.waves(), ben.waves()]).toEqual([4, 5]);
	ben.view.switches.set(SPELL_ONLINE, false);
	expect([ada.waves(), ben.waves()]).toEqual([4, 0]);
	ben.view.switches.set(SPELL_ONLINE, true);
	expect(ben.waves()).toBe(5);
});

test('on slides they turn with their text', () => {
	const turned = {
		id: 3,
		kind: 'shape',
		transform: [0, 3000, -3000, 0, 5000, 2000],
		text: { paragraphs: ['teh'] },
	};
	const file = `# I recieve it\n--- objects\n{"id":2,"kind":"text"}\n${JSON.stringify(turned)}`;
	const document = new SlidesDocument('presentation', 'test', file, () => 1);
	const { view, waves } = join(document, document.slides[0].id);
	// Two words are wrong, but the counter looks only at the top of the aids, and the turned shape
	// has its wave inside a transform.
	expect(waves()).toBe(1);
	const page = document.drawnPage(document.slides[0].id, 0, view)!;
	const { aids } = page.entries().find(({ entry }) => entry.id === 3)!.entry;
	expect(aids).toMatchObject([{ type: 'transform', children: [{ type: 'wrongSpell' }] }]);
});

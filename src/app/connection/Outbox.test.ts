/*
 * Runs the outbox through breaks of the line and checks what goes out again, what is dropped and
 * what is reported as possibly missing. Each test plays the server: it begins a session, then says
 * with takeUp or beginAnew what became of the last one.
 */
import { expect, test } from 'vitest';
import { app } from '../../core/app';
import { Outbox } from './Outbox';

const text = (sequence: number) => `textinput id=0 text=a sequence=${sequence}`;
const undo = 'vyx .vyx:Undo';
const paste = new Blob(['paste mimetype=text/html\na']);
const change = 'dialogevent 3 {"id":"search","cmd":"change","data":"sequence=1","type":"edit"}';
const newcomer = 'drawsomething x=1';

Object.assign(app, { file: { inputSequence: 0 } });

/** What has gone out on the line that there is. */
let sent: unknown[] | undefined = [];
const outbox = () => {
	sent = [];
	// While "sent" is undefined, push isn't reached and the outbox is told that there was no line,
	// so the message stays without a number.
	return new Outbox((message) => sent?.push(message) !== undefined);
};

test.each([
	[0, [paste, text(1), undo, change, newcomer, text(2)]],
	[3, [change, newcomer, text(2)]],
	[6, []],
])('sends again what the server lacks that has %i messages, and nothing twice', (received, again) => {
	const box = outbox();
	// The request for command values isn't counted: paste is 1, text(1) is 2, undo 3, change 4,
	// newcomer 5, and text(2) below is 6.
	for (const message of [paste, text(1), 'commandvalues command=a', undo, change, newcomer])
		box.send(message);
	box.send(text(2));
	sent = undefined;
	box.send(text(3));
	sent = [];
	box.begin(true);
	box.send(text(4));
	box.send('commandvalues command=b');
	expect(sent).toEqual(['commandvalues command=b']);
	sent = [];
	expect(box.takeUp(received)).toBe(false);
	expect(sent).toEqual([...again, text(3), text(4)]);

	// The line breaks once more, with one of them on its way, and then before the status has come.
	box.begin(true);
	box.begin(true);
	sent = [];
	// With 3 received at first, three messages went again as 4 to 6 and text(3) as 7. Naming 7
	// here leaves just text(4), which becomes 8 once more.
	box.takeUp(received + again.length + 1);
	expect(sent).toEqual([text(4)]);
	box.arrived(received + again.length + 2);
	expect(box.isAnswerDue).toBe(false);
});

test('sends again what a server had taken in that broke down before it was stored', () => {
	const box = outbox();
	box.expectStoring(true);
	box.takeUp(0);
	for (const n of [1, 2, 3, 4]) box.send(text(n));
	box.applied(2);
	box.arrived(3);
	// Messages 2 and 3 have arrived but aren't stored, and 4 is still waiting.
	box.stored(1);
	// A short drop first: nothing goes out twice by it.
	sent = [];
	box.begin(true);
	box.takeUp(4);
	expect(sent).toEqual([]);
	box.send(undo);
	box.begin(true);
	sent = [];
	// The server begins with 1 message, so 2 to 4 return ahead of undo, which is refused and
	// reported as missing.
	expect(box.takeUp(1, (message) => message !== undo)).toBe(true);
	expect(sent).toEqual([text(2), text(3), text(4)]);
});

test('keeps what was done without a line for a new view only when asked to, and tells what may be missing', () => {
	for (const [message, keepsUnsent, isMissing] of [
		[undo, true, true],
		[undo, false, true],
		['mouse type=buttondown x=1 y=1 count=1 buttons=1 modifier=0 sequence=1', true, false],
	] as const) {
		const box = outbox();
		box.send(message);
		sent = undefined;
		box.send(text(1));
		sent = [];
		box.begin(true);
		expect(box.beginAnew(keepsUnsent)).toBe(isMissing);
		const renewed: unknown[] = [];
		box.sendUnsent((unsent) => renewed.push(unsent));
		expect(renewed).toHaveLength(keepsUnsent ? 1 : 0);
	}
});

test('a server that does not count gets nothing again that has left', () => {
	const box = outbox();
	box.send(text(1));
	box.send(text(2));
	box.applied(1);
	sent = undefined;
	box.send(text(3));
	sent = [];
	box.begin(true);
	// Without a count, text(2) may or may not have arrived, so it is dropped and reported.
	expect(box.takeUp()).toBe(true);
	expect(sent).toEqual([text(3)]);
});

/**
 * What a typed letter costs before it is on its way: the messages that the client sends for it, and how often the
 * page is laid out between the key and the message.
 *
 * The layouts are counted in the browser's own trace. It has an event for each time that styles or places are
 * worked out, whoever asks for it. As key and message are in one task, each of these was forced by a script.
 */

import type { Page } from 'playwright-core';
import { tileCombine, tileProcessed } from '../src/protocol/tiles';
import type { Bench, Measurement } from './measurement';

const LETTERS = 'measured';

/** As the page publishes it. */
declare const app: { dispatcher: { dispatch(action: string): void } };

export const messages: Measurement = {
	measured: 'messages sent for a typed letter, beside those about tiles',
	limit: 1,
	run: (bench) => countMessages(bench, openText),
};

export const richTextMessages: Measurement = {
	measured: 'messages sent for a letter that is typed in the formatted text of a dialog',
	limit: 1,
	run: (bench) => countMessages(bench, openRichText),
};

export const sheetMessages: Measurement = {
	measured: 'messages sent for a letter that is typed into a cell, beside those about tiles',
	limit: 1,
	run: (bench) => countMessages(bench, openSheet),
};

async function countMessages(bench: Bench, open: typeof openText): Promise<number> {
	const page = await bench.browser.newPage();
	const sent: string[] = [];
	page.on('websocket', (socket) => socket.on('framesent', ({ payload }) => sent.push(String(payload))));
	await open(bench, page);
	sent.length = 0;
	await page.keyboard.type(LETTERS, { delay: 100 });
	await page.waitForTimeout(500);
	await page.close();

	const aboutTiles = [tileCombine.prefix, tileProcessed.prefix];
	const others = sent.filter((message) => !aboutTiles.some((prefix) => message.startsWith(prefix)));
	if (others.length < LETTERS.length) throw new Error(`Letters got lost: ${others.join('; ')}`);
	return others.length / LETTERS.length;
}

/** Most keyboards repeat a held key about this often. */
const REPEATS_PER_SECOND = 30;

export const heldKey: Measurement = {
	measured: 'presses of a held arrow key that the caret is behind, after two seconds',
	limit: 3,
	async run(bench) {
		const page = await bench.browser.newPage();
		let sent = 0;
		let answered = 0;
		page.on('websocket', (socket) => {
			socket.on('framesent', ({ payload }) => {
				sent = Number(/ sequence=(\d+)/.exec(String(payload))?.[1] ?? sent);
			});
			socket.on('framereceived', ({ payload }) => {
				answered = Number(/"inputSequence":(\d+)/.exec(String(payload))?.[1] ?? answered);
			});
		});
		await openText(bench, page);
		const before = sent;
		const start = performance.now();
		for (let press = 1; press <= 2 * REPEATS_PER_SECOND; press++) {
			await page.keyboard.down('ArrowDown');
			await page.waitForTimeout(start + (press * 1000) / REPEATS_PER_SECOND - performance.now());
		}
		const last = before + 2 * REPEATS_PER_SECOND;
		const behind = last - answered;
		// What is on its way may take its time on a busy machine, but has to arrive.
		for (let wait = 0; answered < last; wait++) {
			if (wait === 100)
				throw new Error(`Presses got lost: ${last - sent} unsent, ${last - answered} unanswered`);
			await page.waitForTimeout(100);
		}
		await page.close();
		return behind;
	},
};

interface TraceEvent {
	name: string;
	/** Microseconds. */
	ts: number;
	tid: number;
	args: { data?: { type?: string } };
}

export const layouts: Measurement = {
	measured: 'forced layouts between the key of a typed letter and its message',
	limit: 0,
	run: (bench) => countLayouts(bench, openText),
};

export const richTextLayouts: Measurement = {
	measured: 'forced layouts between the key of such a letter and its message',
	limit: 0,
	run: (bench) => countLayouts(bench, openRichText),
};

export const sheetLayouts: Measurement = {
	measured: 'forced layouts between the key of such a letter and its message',
	limit: 0,
	run: (bench) => countLayouts(bench, openSheet),
};

async function countLayouts(bench: Bench, open: typeof openText): Promise<number> {
	const page = await bench.browser.newPage();
	await open(bench, page);
	await bench.browser.startTracing(page, { categories: ['devtools.timeline'] });
	await page.keyboard.type(LETTERS, { delay: 100 });
	const trace = (await bench.browser.stopTracing()).toString();
	await page.close();

	const events: TraceEvent[] = JSON.parse(trace).traceEvents.toSorted(byTime);
	const isKey = ({ name, args }: TraceEvent) => name === 'EventDispatch' && args.data?.type === 'keydown';
	const keys = events.filter(isKey);
	if (keys.length !== LETTERS.length) throw new Error(`The trace has ${keys.length} keys`);
	const forced = keys.flatMap((key) => {
		const later = events.filter(({ ts, tid }) => tid === key.tid && ts > key.ts);
		const message = later.findIndex(({ name }) => name === 'WebSocketSend');
		if (message < 0) throw new Error('The trace has no message for a key');
		return later.slice(0, message).filter(({ name }) => name === 'Layout' || name === 'UpdateLayoutTree');
	});
	return forced.length / LETTERS.length;
}

const byTime = (a: TraceEvent, b: TraceEvent) => a.ts - b.ts;

/** Opens the welcome text with the caret in it, and waits until everything is quiet. */
async function openText({ documentServer }: Bench, page: Page): Promise<void> {
	const { welcomePage } = await documentServer();
	await page.goto(welcomePage);
	// The last thing that comes without being asked for.
	await page.locator('#sidebar-container > *').first().waitFor();
	await page.mouse.click(500, 300);
	await page.keyboard.type('is ', { delay: 100 });
	await page.waitForTimeout(1000);
}

/** The same with the caret in a dialog's text. */
async function openRichText(bench: Bench, page: Page): Promise<void> {
	await openText(bench, page);
	await page.evaluate(() => app.dispatcher.dispatch('.vyx:InsertSection'));
	await page.locator('.ui-editengine:focus').waitFor();
	await page.keyboard.type('is ', { delay: 100 });
	await page.waitForTimeout(1000);
}

/** Opens a sheet, with a cell that is being written. */
async function openSheet({ documentServer }: Bench, page: Page): Promise<void> {
	const { address } = await documentServer();
	const sheet = `${address}/browser/dist/vexa.html?WOPISrc=samples/long-sheet.csv`;
	await page.goto(sheet, { waitUntil: 'networkidle' });
	await page.mouse.click(500, 400);
	await page.keyboard.type('is ', { delay: 100 });
	await page.waitForTimeout(1000);
}

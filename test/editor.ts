/**
 * What the whole-page flows share: a document server for each test, and people who open its document. A person
 * does and sees what a user does and sees; the text is read where the server keeps it.
 *
 * To open a page is what a flow costs most, then to scan it for accessibility. So one flow follows a piece of work from
 * beginning to end, who only writes beside it joins with `joinToWrite`, and the scanner gets what the flow has opened.
 */

import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type BrowserContextOptions, test as base, expect, type Frame, type Page } from '@playwright/test';
import { type DocumentServer, startDocumentServer } from '../server/DocumentServer';
import type { OpenDocument } from '../server/OpenDocument';
import type { app as clientState } from '../src/core/app';
import { Writer } from './Writer';

export { expect };

const DOCUMENT = 'notes.txt';

/** Lines enough for a few pages, each with its number. */
export const lines = (count: number) =>
	Array.from({ length: count }, (_, line) => `Line ${line + 1}, as plain as the others.`).join('\n');

/** As the page publishes it. */
declare const app: typeof clientState;

/** Runs a client action by its name, as buttons and menus do. */
export const dispatch = (page: Page | Frame, action: string): Promise<void> =>
	page.evaluate((action) => app.dispatcher.dispatch(action), action);

export interface Box {
	x: number;
	y: number;
	width: number;
	height: number;
}

/** The test's document server. It can be stopped and started again, and keeps its port and its texts. */
export class Server {
	private running?: DocumentServer;
	private port = 0;

	constructor(private readonly storage: string) {}

	async start(): Promise<void> {
		this.running = await startDocumentServer({ port: this.port, storage: this.storage });
		this.port = this.running.port;
	}

	async stop(): Promise<void> {
		await this.running?.stop();
		this.running = undefined;
	}

	/** Puts a text in the place of the document, which nobody has opened yet. */
	async write(text: string, document = DOCUMENT): Promise<void> {
		await mkdir(this.storage, { recursive: true });
		await writeFile(join(this.storage, document), `${text}\n`);
	}

	/** The document's text: a line a paragraph, with <b>, <i> and <u> around what is formatted. */
	readonly text = (): Promise<string> => this.read(DOCUMENT);

	/** Of a sheet only its cells: how it looks stands in lines of its own. */
	async read(document: string): Promise<string> {
		this.running?.store();
		const file = await readFile(join(this.storage, document), 'utf8');
		return file.replace(/^#\{".*\n/gm, '').replace(/\n$/, '');
	}

	/** The lines of a spreadsheet with names of sheets and with cells, and none that say how a sheet looks. */
	async readCells(document: string): Promise<string[]> {
		return (await this.read(document)).split('\n').filter((line) => !line.startsWith('#{'));
	}

	/** For changes by hand, of which people hear by `tellViews`. */
	documentAt(document: string): OpenDocument {
		return this.running!.documentAt(`samples/${document}`);
	}

	get address(): string {
		return `http://localhost:${this.port}`;
	}

	pageOf(document: string, user?: string): string {
		const source = `samples/${document}${user ? `?username=${user}` : ''}`;
		return `${this.address}/browser/dist/vexa.html?WOPISrc=${encodeURIComponent(source)}`;
	}
}

/** The panes beside the document are away from the start, as for people who have closed them. */
export function closePanes(): void {
	// Pages within the page may not store anything.
	if (window !== window.top) return;
	for (const type of ['text', 'spreadsheet', 'presentation', 'drawing']) {
		for (const pane of ['ShowSidebar', 'ShowNotesPanel']) localStorage[`${type}.${pane}`] ??= 'false';
	}
}

/** Somebody at a page with the document. */
export class Person {
	/** The newest input that the page has sent, and the newest that the server has answered. */
	private sent = 0;
	private answered = 0;

	constructor(
		readonly page: Page,
		private readonly server: Pick<Server, 'pageOf'>,
	) {
		page.on('websocket', (socket) => {
			this.sent = this.answered = 0;
			socket.on('framesent', ({ payload }) => {
				this.sent = Number(/ sequence=(\d+)/.exec(String(payload))?.[1] ?? this.sent);
			});
			socket.on('framereceived', ({ payload }) => {
				this.answered = Number(/inputSequence"?[:=](\d+)/.exec(String(payload))?.[1] ?? this.answered);
			});
		});
	}

	/** `parameters` are those of the page's address, such as "&vector=false". */
	async open(document = DOCUMENT, user?: string, parameters = ''): Promise<void> {
		await this.page.addInitScript(closePanes);
		await this.page.goto(this.server.pageOf(document, user) + parameters);
		// The bars come last. This looks for them in each frame; `expect` would pause for up to a second in between.
		await this.page.waitForFunction(
			() => typeof app !== 'undefined' && app.map?.uiManager?.commandBars !== undefined,
		);
	}

	/** As who closes the tab. A browser may end a page before it has told the server, which then waits for that. */
	async leave(): Promise<void> {
		await this.page.evaluate(async () => {
			const told = new Promise((done) => window.socket!.addEventListener('close', done));
			window.dispatchEvent(new Event('pagehide'));
			await told;
		});
		await this.page.context().close();
	}

	/** As fast as the browser takes the keys. */
	async type(text: string): Promise<void> {
		await this.page.keyboard.type(text);
	}

	async press(...keys: string[]): Promise<void> {
		for (const key of keys) await this.page.keyboard.press(key);
	}

	/** Where a place of the page that is shown, in twips, lies in the window. */
	async placeOnScreen(x: number, y: number): Promise<[x: number, y: number]> {
		const { x: left, y: top } = (await this.canvas.boundingBox())!;
		const place = await this.page.evaluate(
			([x, y]) => {
				const [{ origin }] = app.activeDocument.activeLayout.getPanes();
				return [x, y].map((twips, axis) => (origin[axis] + twips * app.twipsToPixels) / app.dpiScale);
			},
			[x, y],
		);
		return [left + place[0], top + place[1]];
	}

	async clickPage(x: number, y: number, options?: Parameters<Page['mouse']['click']>[2]): Promise<void> {
		await this.page.mouse.click(...(await this.placeOnScreen(x, y)), options);
	}

	async dragPage(...places: [x: number, y: number][]): Promise<void> {
		const [start, ...others] = await Promise.all(places.map(([x, y]) => this.placeOnScreen(x, y)));
		const { mouse } = this.page;
		await mouse.move(...start);
		await mouse.down();
		for (const place of others) await mouse.move(...place, { steps: 8 });
		await mouse.up();
	}

	/** Where a handle of what is selected lies on the page, by its name. */
	async handle(name: string): Promise<[x: number, y: number]> {
		return this.page.evaluate((name) => {
			const { handles } = app.definitions.objects!.selection.selectionSection!;
			const { point } = handles.find((each) => each.name === name)!;
			return [point.x, point.y] as [x: number, y: number];
		}, name);
	}

	/** Turns the wheel over a place, a notch at a time; up is negative. */
	async wheel(notches: number, { x, y }: { x: number; y: number }): Promise<void> {
		await this.page.mouse.move(x, y);
		for (let i = 0; i < Math.abs(notches); i++) await this.page.mouse.wheel(0, 120 * Math.sign(notches));
	}

	/** Drags the scroll bar from the document's top to these parts of its length, one after the other. */
	async dragScrollBar(...parts: number[]): Promise<void> {
		const { x, y, width, height } = (await this.canvas.boundingBox())!;
		const { mouse } = this.page;
		await mouse.move(x + width - 5, y + 5);
		await mouse.down();
		for (const part of parts) await mouse.move(x + width - 5, y + height * part, { steps: 8 });
		await mouse.up();
	}

	/** Until the server has answered all input so far, and its answers are on the screen. */
	async settled(): Promise<void> {
		// What the page sent before this has been reported by then.
		await this.page.evaluate(() => {});
		const isAnswered = expect.poll(() => this.answered, { intervals: [5, 10, 20, 50] });
		await isAnswered.toBeGreaterThanOrEqual(this.sent);
		// The page handles what has arrived, and shows it in the next frame.
		await this.page.evaluate(async () => {
			await new Promise((handled) => setTimeout(handled));
			await new Promise(requestAnimationFrame);
		});
	}

	/** Where the caret stands, once all input has been answered. */
	async caret(): Promise<Box> {
		await this.settled();
		const box = await this.page.locator('.tarnel-cursor').boundingBox();
		if (!box) throw new Error('There is no caret.');
		return box;
	}

	/** What Ctrl+C puts on the clipboard. Something must be selected. */
	async copied(): Promise<string> {
		await this.page.evaluate(() => navigator.clipboard.writeText(''));
		await this.press('Control+c');
		const content = () => this.page.evaluate(() => navigator.clipboard.readText());
		await expect.poll(content).not.toBe('');
		return content();
	}

	// --- What the canvas shows

	get canvas() {
		return this.page.locator('#document-canvas');
	}

	/** The pixels between two heights as a short text: the same for the same picture. */
	async picture(top: number, bottom: number): Promise<string> {
		return this.canvas.evaluate(
			async (canvas: HTMLCanvasElement, [top, bottom]) => {
				const { data } = canvas.getContext('2d')!.getImageData(0, top, canvas.width, bottom - top);
				const digest = await crypto.subtle.digest('SHA-256', data);
				return new Uint8Array(digest).slice(0, 8).join('-');
			},
			[top, bottom],
		);
	}

	/** The grey values, 0 to 255, of a line of canvas pixels; `y` is in CSS pixels from the canvas's top. */
	async pixelRow(y: number): Promise<number[]> {
		return this.canvas.evaluate((canvas: HTMLCanvasElement, y) => {
			const row = Math.round((y * canvas.height) / canvas.clientHeight);
			const { data } = canvas.getContext('2d')!.getImageData(0, row, canvas.width, 1);
			return Array.from({ length: canvas.width }, (_, x) => data[x * 4 + 1]);
		}, y);
	}

	/** How many dark pixels, which only letters have, the canvas shows between two heights. */
	async ink(top: number, bottom: number): Promise<number> {
		return this.canvas.evaluate(
			(canvas: HTMLCanvasElement, [top, bottom]) => {
				const scale = canvas.height / canvas.clientHeight;
				const height = Math.round((bottom - top) * scale);
				const { data } = canvas.getContext('2d')!.getImageData(0, top * scale, canvas.width, height);
				let dark = 0;
				for (let at = 0; at < data.length; at += 4) if (data[at + 1] < 100) dark++;
				return dark;
			},
			[top, bottom],
		);
	}
}

interface Fixtures {
	/** Of the addresses that `open` and `join` go to, such as "&vector=false" for documents that come as tiles. */
	parameters: string;
	server: Server;
	/** Writes the document and opens it in the test's page. */
	open: (text: string) => Promise<Person>;
	/** Opens the document in another window. */
	join: (user?: string, options?: BrowserContextOptions) => Promise<Person>;
	/** Somebody who only writes in the document, without a window. */
	joinToWrite: (user: string) => Promise<Writer>;
}

export const test = base.extend<Fixtures>({
	parameters: ['', { option: true }],

	// biome-ignore lint/correctness/noEmptyPattern: the runner reads from it which fixtures this one needs.
	server: async ({}, use, testInfo) => {
		const server = new Server(testInfo.outputPath('storage'));
		await server.start();
		await use(server);
		await server.stop();
	},

	permissions: ['clipboard-read', 'clipboard-write'],

	open: async ({ page, server, parameters }, use) => {
		await use(async (text) => {
			await server.write(text);
			const person = new Person(page, server);
			await person.open(undefined, undefined, parameters);
			return person;
		});
	},

	join: async ({ browser, server, parameters }, use) => {
		await use(async (user, options) => {
			const context = await browser.newContext(options);
			const person = new Person(await context.newPage(), server);
			await person.open(DOCUMENT, user, parameters);
			return person;
		});
	},

	joinToWrite: async ({ server }, use) => {
		const writers: Writer[] = [];
		await use(async (user) => {
			const writer = await Writer.join(server.address, DOCUMENT, user);
			writers.push(writer);
			return writer;
		});
		for (const writer of writers) writer.leave();
	},
});

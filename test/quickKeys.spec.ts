/**
 * Whoever presses keys quickly, on a slow line that breaks now and then, has the same document in the end as who waits
 * for each answer.
 *
 * `QUICK_KEYS=10-30 npx playwright test quickKeys -g slides` tries other seeds, and with
 * `QUICK_KEYS="m Escape Control+Home a"` these very keys.
 */

import { type AddressInfo, connect, createServer, type Socket } from 'node:net';
import type { app as clientState } from '../src/core/app';
import { Dice } from './Dice';
import { expect, Person, type Server, test } from './editor';

declare const app: typeof clientState;

const PRESSES = 30;
/** Milliseconds that a message needs each way on the slow line, and that this is gone when it breaks. */
const DELAY = 50;
const BREAK = 333;
/** Stands for a moment without a line, and a name with this before it for a button of the ribbon. */
const CUT = 'cut';
const BUTTON = 'button:';

/** Each group is as likely as the others. */
const KEYS = [
	[...'abcdefgh'],
	[...'klmnopqr'],
	['Space', 'Space', 'K', 'Shift+Space'],
	['Enter', 'Enter', 'Tab', 'Shift+Tab'],
	['Backspace', 'Backspace', 'Delete', 'Escape'],
	['ArrowLeft', 'ArrowRight', 'ArrowUp', 'ArrowDown'],
	['Home', 'End', 'Control+Home', 'Control+End'],
	['Shift+ArrowLeft', 'Shift+ArrowRight', 'Shift+ArrowUp', 'Shift+ArrowDown', 'Shift+Home', 'Shift+End'],
	['Control+ArrowLeft', 'Control+ArrowRight', 'Control+Shift+ArrowLeft', 'Control+Shift+ArrowRight'],
	['Control+a', 'Control+c', 'Control+x', 'Control+v', 'Control+v', 'Control+z', 'Control+y', 'Control+b'],
];

const KINDS = [
	{
		name: 'a text',
		file: 'txt',
		content: '# Ships\nThe <b>old</b> harbour has three.\n\n- tar\n- tea and rope\nThe end',
		buttons: ['bold', 'default-bullet'],
		seeds: [15, 20],
	},
	{
		name: 'a sheet',
		file: 'csv',
		content: '# Cargo\nGoods,Barrels,Note\nTar,10,old\nTea,20,\nSum,=SUM(B2:B3),',
		buttons: ['bold', 'autosum'],
		seeds: [1, 2],
	},
	{
		name: 'slides',
		file: 'slides',
		content: '# Ships\nThree in the harbour\nOne at sea\n---\n# Cargo\nTar and tea\n---\n# The end\nSee you',
		buttons: ['bold', 'insert-page', 'duplicate-page'],
		seeds: [7, 9],
	},
];

function randomKeys(seed: number, buttons: readonly string[]): string[] {
	const dice = new Dice(seed * 7919);
	const groups = [...KEYS, buttons.map((name) => BUTTON + name)];
	return Array.from({ length: PRESSES }, () => (dice.below(25) ? dice.pick(dice.pick(groups)) : CUT));
}

function* runs(
	buttons: readonly string[],
	seeds: readonly number[],
): Iterable<[name: string, keys: string[]]> {
	const { QUICK_KEYS: wish } = process.env;
	const [, first, last = first] = /^(\d+)(?:-(\d+))?$/.exec(wish ?? '') ?? [];
	if (wish && !first) yield [wish, wish.split(' ')];
	else if (first) {
		for (let seed = Number(first); seed <= Number(last); seed++) yield [`${seed}`, randomKeys(seed, buttons)];
	} else for (const seed of seeds) yield [`${seed}`, randomKeys(seed, buttons)];
}

/** Between a page and its server. Real sockets keep the order of what people press and paste, which routed ones don't. */
class Line {
	isSlow = false;
	private isGone = false;
	private lastUse = 0;
	private readonly ends = new Set<Socket>();
	private readonly proxy = createServer((near) => {
		if (this.isGone) return void near.destroy();
		const far = connect(this.port, 'localhost');
		for (const [from, to] of [
			[near, far],
			[far, near],
		]) {
			this.ends.add(from);
			from.setNoDelay();
			from.on('data', (data) => {
				this.lastUse = performance.now();
				if (this.isSlow) setTimeout(() => to.write(data), DELAY);
				else to.write(data);
			});
			from.on('error', () => {});
			from.on('close', () => {
				this.ends.delete(from);
				to.destroy();
			});
		}
	});

	constructor(private readonly port: number) {}

	async open(): Promise<number> {
		await new Promise<void>((done) => this.proxy.listen(0, 'localhost', done));
		return (this.proxy.address() as AddressInfo).port;
	}

	close(): void {
		this.proxy.close();
		this.cut();
	}

	private cut(): void {
		for (const end of this.ends) end.destroy();
	}

	/** Until nothing is on its way, and the page has nothing to say about the answers. */
	async rest(person: Person, silence: number): Promise<void> {
		let heard: number;
		do {
			heard = this.lastUse;
			await person.page.waitForTimeout(silence);
			await person.settled();
		} while (this.lastUse !== heard);
	}

	break(): void {
		this.isGone = true;
		this.cut();
		setTimeout(() => (this.isGone = false), BREAK);
	}
}

/** Gives the stored document. */
async function press(person: Person, server: Server, document: string, keys: string[], line: Line) {
	const { page } = person;
	for (const key of keys) {
		if (key === CUT) {
			if (line.isSlow) line.break();
		} else if (key.startsWith(BUTTON)) {
			// Whatever covers it meanwhile, or on whichever tab it stands.
			await page.locator(`#home-${key.slice(BUTTON.length)}-button`).dispatchEvent('click');
		} else await page.keyboard.press(key);
		if (!line.isSlow) await line.rest(person, 20);
	}
	await page.waitForFunction(() => app.socket.connected() && !app.socket.outbox.isAnswerDue);
	await line.rest(person, 4 * DELAY);
	return server.read(document);
}

for (const { name, file, content, buttons, seeds } of KINDS) {
	for (const [run, keys] of runs(buttons, seeds)) {
		test(`quick keys do the same as slow ones in ${name}: ${run}`, async ({ page, server }) => {
			const { port } = new URL(server.address);
			const line = new Line(Number(port));
			const near = `${await line.open()}`;
			const ada = new Person(page, { pageOf: (document) => server.pageOf(document).replace(port, near) });
			// Keys may reach the button that closes the list of slides, too. That choice isn't for the next run.
			await page.addInitScript(() => {
				if (window === window.top) localStorage['presentation.ShowNavigator'] = 'true';
			});
			const results: string[] = [];
			for (const pace of ['slow', 'quick']) {
				const document = `${pace}.${file}`;
				await server.write(content, document);
				line.isSlow = false;
				await ada.open(document);
				await page.evaluate(() => navigator.clipboard.writeText('pasted'));
				await line.rest(ada, 100);
				await page.waitForFunction(() => {
					// It takes the keyboard as it comes, unless somebody is busy by then.
					const list = app.map._docLayer._preview;
					list?.focusCurrentSlide();
					return list?.hasKeyboard() ?? app.map.getDocType() !== 'presentation';
				});
				// Tab takes the function that it offers: only who waits sees that there is one.
				await page.evaluate(() => {
					const { map } = app;
					map.on('sendformulatext', () => queueMicrotask(() => map.fire('closepopup')), map.signal);
				});
				line.isSlow = pace === 'quick';
				results.push(await press(ada, server, document, keys, line));
			}
			line.close();
			const [slow, quick] = results;
			expect(quick, keys.join(' ')).toBe(slow);
		});
	}
}

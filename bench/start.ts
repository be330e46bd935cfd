/**
 * How long it takes from a page's address to the first picture of the document, against a bare page that shows
 * the same: it loads the same files from the same server, with the scripts compiled but not run, and draws one
 * picture of the document, which is as large as the tiles in sight.
 *
 * Both pages open in turns, each in a fresh profile with an empty cache, and without developer tools: those
 * would take part of the time of every message.
 */

import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import { codesOfTables, fileOf } from '../scripts/texts/tables';
import { type DocumentServer, startDocumentServer } from '../server/DocumentServer';
import { UserSettings } from '../server/settings/UserSettings';
import { writeLongSheet } from '../server/sheet/files/longSheet';
import type { Bench, Measurement } from './measurement';
import { writeDecks } from './slideList';

const ROUNDS = 25;
const FROM_TILES = '&vector=false';
const SIZE = { width: 1280, height: 800 };

export const start: Measurement = {
	measured: 'page address to first painted tile, against a bare page with the same files and one picture',
	limit: 2,
	async run(bench) {
		// Brings the built client up to date, too.
		const { welcomePage } = await bench.documentServer();
		const { picture, files } = await openDocument(bench.browser, welcomePage + FROM_TILES);
		return ratioOfStarts(bench, (server, client) => {
			writeFileSync(join(client, 'picture.png'), picture);
			writeFileSync(join(client, 'bare.html'), barePage(files));
			return [server.welcomePage + FROM_TILES, `${server.address}/browser/dist/bare.html`];
		});
	},
};

/** Of a document that is drawn from what is on it. */
function drawnStart(what: string, document: string): Measurement {
	return {
		measured: `page address to first picture of ${what} that the page draws itself, against one from tiles`,
		limit: 1.05,
		async run(bench) {
			await bench.documentServer();
			return ratioOfStarts(bench, ({ address }) => {
				const page = `${address}/browser/dist/vexa.html?WOPISrc=samples/${document}`;
				return [page, page + FROM_TILES];
			});
		},
	};
}

export const textStart = drawnStart('a text', 'welcome.txt');
export const slideStart = drawnStart('a slide', 'deck.slides');
export const drawingStart = drawnStart('a drawing', 'sketch.drawing');
export const cellsStart = drawnStart('a sheet', 'long-sheet.csv');

/** Those that the build has. */
export function languages(): string[] {
	const hasBegun = Boolean(process.env.VITE_BEGUN_LANGUAGES);
	return codesOfTables().filter((code) => hasBegun || !fileOf(code).includes('begun'));
}

/** Of the language with the most to load. */
export const languageStart: Measurement = {
	measured: 'page address to first picture of a text in another language, against one in English',
	limit: 1.2,
	async run(bench) {
		await bench.documentServer();
		const sizeOf = (code: string) => statSync(fileOf(code)).size;
		const [language] = languages().sort((a, b) => sizeOf(b) - sizeOf(a));
		return ratioOfStarts(bench, ({ address }) => {
			const page = `${address}/browser/dist/vexa.html?WOPISrc=samples/welcome.txt`;
			return [`${page}&lang=${language}`, page];
		});
	},
};

export const extensionsStart: Measurement = {
	measured: 'page address to first picture of a text for who has twenty extensions, against who has none',
	limit: 1.1,
	async run(bench) {
		await bench.documentServer();
		return ratioOfStarts(bench, ({ address, storage }, client) => {
			const ids = Array.from({ length: 20 }, (_, at) => `notes${at}`);
			const folder = new UserSettings(join(storage, 'settings.json')).extensionsOf('Ada');
			for (const id of ids) cpSync(join(client, 'extensions/notes'), join(folder, id), { recursive: true });
			writeFileSync(join(folder, 'index.json'), JSON.stringify(ids));
			writeFileSync(join(client, 'extensions/index.json'), '[]');
			return ['Ada', 'Ben'].map((name) => {
				const source = encodeURIComponent(`samples/welcome.txt?username=${name}`);
				return `${address}/browser/dist/vexa.html?WOPISrc=${source}`;
			});
		});
	},
};

export const sheetStart: Measurement = {
	measured: 'page address to first painted tile of a sheet with 100,000 rows, against one with 100',
	limit: 1.2,
	async run(bench) {
		await bench.documentServer();
		return ratioOfStarts(bench, ({ address, storage }) => {
			const rows = writeLongSheet().split('\n');
			mkdirSync(storage, { recursive: true });
			writeFileSync(join(storage, 'short-sheet.csv'), rows.slice(0, 101).join('\n'));
			return ['long-sheet.csv', 'short-sheet.csv'].map(
				(name) => `${address}/browser/dist/vexa.html?WOPISrc=samples/${name}&vector=false`,
			);
		});
	},
};

export const commentedSheetStart: Measurement = {
	measured: 'page address to first painted tile of a sheet with 10,000 comments, against one without',
	limit: 1.2,
	async run(bench) {
		await bench.documentServer();
		return ratioOfStarts(bench, ({ address }) =>
			['commented-sheet.csv', 'long-sheet.csv'].map(
				(name) => `${address}/browser/dist/vexa.html?WOPISrc=samples/${name}&vector=false`,
			),
		);
	},
};

export const longDeckStart: Measurement = {
	measured: 'page address to first picture of a presentation with 1,000 slides, against one with 10',
	limit: 1.2,
	async run(bench) {
		await bench.documentServer();
		return ratioOfStarts(bench, ({ address, storage }) =>
			writeDecks(storage).map((name) => `${address}/browser/dist/vexa.html?WOPISrc=samples/${name}`),
		);
	},
};

/** Of two pages that are served with a client whose page has a stopwatch. `pagesOf` gets the client's folder, too. */
async function ratioOfStarts(
	{ browser }: Bench,
	pagesOf: (server: DocumentServer, client: string) => string[],
): Promise<number> {
	const client = mkdtempSync(join(tmpdir(), 'vexa-bench-'));
	cpSync('dist', client, { recursive: true });
	const page = readFileSync(join(client, 'vexa.html'), 'utf8');
	writeFileSync(join(client, 'vexa.html'), page.replace('<head>', `<head>${stopwatch}`));
	const server = await startDocumentServer({ port: 0, client });
	try {
		const [measured, compared] = pagesOf(server, client);
		const ratios: number[] = [];
		// The first round only warms up: the server draws its tiles once.
		for (let round = 0; round <= ROUNDS; round++) {
			ratios[round] = (await timeOf(browser, measured)) / (await timeOf(browser, compared));
		}
		return ratios.slice(1).toSorted((a, b) => a - b)[ROUNDS >> 1];
	} finally {
		await server.stop();
		rmSync(client, { recursive: true });
	}
}

/** Puts into the page's title when the frame with the first picture was painted. */
const stopwatch = `<script>{
	const { prototype } = CanvasRenderingContext2D;
	const { drawImage, fillText } = prototype;
	// A page that draws the document itself does so on a canvas of its own, and shows that.
	let hasText = false;
	prototype.fillText = function (...text) {
		hasText = true;
		prototype.fillText = fillText;
		fillText.apply(this, text);
	};
	prototype.drawImage = function (picture, ...place) {
		drawImage.call(this, picture, ...place);
		if (!(picture instanceof ImageBitmap) && !hasText) return;
		prototype.drawImage = drawImage;
		requestAnimationFrame(() => setTimeout(() => (document.title = 'Painted after ' + performance.now())));
	};
}</script>`;

function barePage(files: string[]): string {
	const scripts = files.filter((name) => name.endsWith('.js'));
	const styles = files.filter((name) => name.endsWith('.css'));
	return `<!doctype html>
		${stopwatch}
		<script>
			const picture = fetch('./picture.png').then((file) => file.blob()).then(createImageBitmap);
			let missing = ${scripts.length};
			const scripts = new Promise((resolve) => {
				const count = ({ target }) => target.rel === 'modulepreload' && !--missing && resolve();
				document.addEventListener('load', count, true);
			});
		</script>
		${scripts.map((name) => `<link rel="modulepreload" href="./assets/${name}">`).join('')}
		${styles.map((name) => `<link rel="stylesheet" href="./assets/${name}">`).join('')}
		<canvas width="${SIZE.width}" height="${SIZE.height}"></canvas>
		<script type="module">
			await scripts;
			document.querySelector('canvas').getContext('2d').drawImage(await picture, 0, 0);
		</script>`;
}

/** What the document looks like once it is open, and the names of the scripts and styles that this took. */
async function openDocument(
	browser: Browser,
	address: string,
): Promise<{ picture: Buffer; files: string[] }> {
	const page = await browser.newPage({ viewport: SIZE });
	const files = new Set<string>();
	page.on('request', (request) => {
		const name = /\/assets\/(.+)/.exec(request.url())?.[1];
		if (name) files.add(name);
	});
	await page.goto(address, { waitUntil: 'networkidle' });
	const picture = await page.locator('#document-canvas').screenshot();
	await page.close();
	return { picture, files: [...files] };
}

/** Opens the page in a profile that Playwright doesn't know of and so doesn't look into. */
async function timeOf(browser: Browser, url: string): Promise<number> {
	const session = await browser.newBrowserCDPSession();
	const { browserContextId } = await session.send('Target.createBrowserContext');
	const { targetId } = await session.send('Target.createTarget', { url, browserContextId, ...SIZE });
	try {
		for (let waited = 0; waited < 30_000; waited += 50) {
			await wait(50);
			const { targetInfos } = await session.send('Target.getTargets');
			const title = targetInfos.find((target) => target.targetId === targetId)?.title;
			const time = /^Painted after (.+)/.exec(title ?? '')?.[1];
			if (time) return Number(time);
		}
		throw new Error(`${url} has painted nothing`);
	} finally {
		await session.send('Target.disposeBrowserContext', { browserContextId });
		await session.detach();
	}
}

/**
 * `npm run bench`: measures what must stay fast and prints each value beside its limit. Names behind it choose
 * some of the measurements: `npm run bench redraw`. It fails when one misses its limit.
 *
 * Most values are ratios: the client's time against that of the bare browser doing the same work, in the same
 * browser and in turns, so that they mean the same on every machine.
 */

import { rmSync } from 'node:fs';
import { chromium } from 'playwright-core';
import { createServer, type ViteDevServer } from 'vite';
import { chromiumArgs, chromiumSandbox, ensureChromium } from '../scripts/chromium.mjs';
import { buildPage } from '../scripts/prepare.mjs';
import { type DocumentServer, startDocumentServer } from '../server/DocumentServer';
import { answer } from './assistant';
import { barLayouts } from './barLayouts';
import { commentFrames } from './comments';
import { openDocuments } from './console';
import { shapeFrame } from './creating';
import { decoding } from './decoding';
import { dialog, dialogLayouts, dialogUpdate } from './dialogs';
import { animatedStart, effectFrame, restingFrames } from './effects';
import { iconView } from './iconView';
import {
	cellLetter,
	distantCellLetter,
	distantSlideLetter,
	distantTextLetter,
	slideLetter,
	textLetter,
} from './letters';
import { longList } from './longList';
import type { Bench, Measurement } from './measurement';
import { objectClick, objectDrag, objectFrame, objectMessages } from './objects';
import { pointer } from './pointer';
import { redraw } from './redraw';
import { menu, ribbonTab, stateLayouts } from './ribbon';
import { rows } from './rows';
import { scene } from './scene';
import { cache, frames, growth } from './scrolling';
import { cellStep, drawnSheetFrame, sheetFrame, sheetZoom } from './sheets';
import { showStep, transitionFrame } from './shows';
import { slide } from './slide';
import { slideDrag, slideStep } from './slideList';
import {
	cellsStart,
	commentedSheetStart,
	drawingStart,
	extensionsStart,
	languageStart,
	languages,
	longDeckStart,
	sheetStart,
	slideStart,
	start,
	textStart,
} from './start';
import { templates } from './templates';
import {
	heldKey,
	layouts,
	messages,
	richTextLayouts,
	richTextMessages,
	sheetLayouts,
	sheetMessages,
} from './typing';
import { zoom } from './zoom';

const measurements: Record<string, Measurement> = {
	decoding,
	redraw,
	start,
	textStart,
	slideStart,
	drawingStart,
	longDeckStart,
	cellsStart,
	...(languages().length > 0 && { languageStart }),
	extensionsStart,
	messages,
	layouts,
	richTextMessages,
	richTextLayouts,
	pointer,
	heldKey,
	frames,
	rows,
	longList,
	iconView,
	templates,
	openDocuments,
	dialog,
	dialogLayouts,
	dialogUpdate,
	barLayouts,
	ribbonTab,
	menu,
	stateLayouts,
	zoom,
	cache,
	growth,
	sheetStart,
	commentedSheetStart,
	sheetMessages,
	sheetLayouts,
	cellStep,
	sheetFrame,
	drawnSheetFrame,
	sheetZoom,
	commentFrames,
	answer,
	slide,
	slideStep,
	slideDrag,
	showStep,
	transitionFrame,
	effectFrame,
	animatedStart,
	restingFrames,
	scene,
	textLetter,
	slideLetter,
	cellLetter,
	distantTextLetter,
	distantSlideLetter,
	distantCellLetter,
	shapeFrame,
	objectClick,
	objectDrag,
	objectFrame,
	objectMessages,
};

const chosen = process.argv.slice(2);
const unknown = chosen.filter((name) => !Object.hasOwn(measurements, name));
if (unknown.length) {
	console.error(`Unknown: ${unknown.join(', ')}. There are: ${Object.keys(measurements).join(', ')}.`);
	process.exit(1);
}

const browser = await chromium.launch({
	executablePath: ensureChromium(),
	args: chromiumArgs,
	chromiumSandbox,
});
// Both are started when a measurement first wants them.
let sources: ViteDevServer | undefined;
let documentServer: DocumentServer | undefined;

const bench: Bench = {
	browser,
	async documentServer() {
		if (!documentServer) {
			buildPage();
			documentServer = await startDocumentServer({ port: 0 });
		}
		return documentServer;
	},
	async openPage(document, width, height) {
		const { address } = await bench.documentServer();
		// The client keeps more tiles for a wide screen.
		const size = { width, height };
		const page = await browser.newPage({ viewport: size, screen: size });
		await page.goto(`${address}/browser/dist/vexa.html?WOPISrc=samples/${document}`);
		// The client comes behind the page.
		await page.waitForFunction(() => 'app' in window);
		return page;
	},
	async runInPage(page, file, argument) {
		if (!sources) {
			sources = await createServer({ logLevel: 'error', server: { port: 0, hmr: false, watch: null } });
			await sources.listen();
		}
		const folder = `${sources.resolvedUrls?.local[0]}bench/`;
		if (page.url() === 'about:blank') await page.goto(`${folder}empty.html`);
		const script = `${folder}${file}.ts`;
		const value = await page.evaluate(
			async ({ script, argument }) => (await import(script)).measure(argument),
			{ script, argument },
		);
		await page.close();
		return value;
	},
};

try {
	for (const [name, { measured, limit, run }] of Object.entries(measurements)) {
		if (chosen.length && !chosen.includes(name)) continue;
		let value = await run(bench);
		// A busy machine spoils a value now and then; one that is really too slow stays so.
		for (let again = 0; again < 2 && value > limit; again++) value = Math.min(value, await run(bench));
		const ok = value <= limit;
		if (!ok) process.exitCode = 1;
		console.log(
			`${ok ? 'ok      ' : 'too slow'}  ${value.toFixed(2).padStart(6)}  at most ${limit}  ${measured}`,
		);
	}
} finally {
	await browser.close();
	await sources?.close();
	await documentServer?.stop();
	// The typed letters.
	if (documentServer) rmSync(documentServer.storage, { recursive: true, force: true });
}

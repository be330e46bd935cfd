/**
 * Shows a language as people see it: a picture of all tabs of the ribbon for each type of document, and of a dialog, the
 * settings and the help. Texts that leave their button, or are cut off, are named.
 */

import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { startDocumentServer } from '../../server/DocumentServer.ts';
import type { AppState } from '../../src/core/app.ts';
import { chromiumArgs, chromiumSandbox, ensureChromium } from '../chromium.mjs';
import { buildPage } from '../prepare.mjs';
import { root } from './findTexts.ts';

/** As the page publishes it. */
declare const app: AppState;

const documents = ['welcome.txt', 'numbers.csv', 'deck.slides'];
const viewport = { width: 1280, height: 800 };
const RIBBON = { x: 0, y: 0, width: viewport.width, height: 120 };
/** Until nothing moves any more. */
const SETTLED = 500;

const windows = {
	dialog: () => app.dispatcher.dispatch('morelanguages-all'),
	settings: () => app.map.settings?.showSettingsDialog(),
	help: () => app.dispatcher.dispatch('showhelp'),
};

/** Gives the files of the pictures, and a line for each text that has no room. */
export async function takePictures(code: string): Promise<{ files: string[]; lines: string[] }> {
	process.env.VITE_BEGUN_LANGUAGES = 'true';
	buildPage();
	const server = await startDocumentServer({ port: 0 });
	const browser = await chromium.launch({
		executablePath: ensureChromium(),
		args: chromiumArgs,
		chromiumSandbox,
	});
	const folder = join(root, '.vite/texts');
	mkdirSync(folder, { recursive: true });
	const files: string[] = [];
	const lines = new Set<string>();
	try {
		const page = await browser.newPage({ viewport });
		const nameTexts = async (place: string) => {
			for (const text of await page.evaluate(textsWithoutRoom)) lines.add(`${place}: ${text}`);
		};
		const fileOf = (name: string) => {
			files.push(join(folder, `${code}-${name}.png`));
			return files.at(-1);
		};
		for (const document of documents) {
			await open(page, `${server.address}/browser/dist/vexa.html?WOPISrc=samples/${document}&lang=${code}`);
			const ribbons: string[] = [];
			for (const tab of await page.getByRole('tablist').first().getByRole('tab').all()) {
				if (!(await tab.isVisible())) continue;
				await tab.dispatchEvent('click');
				await page.waitForTimeout(SETTLED);
				await nameTexts(`${document}, ${await tab.textContent()}`);
				const picture = await page.screenshot({ clip: RIBBON });
				ribbons.push(`<img src="data:image/png;base64,${picture.toString('base64')}">`);
			}
			await page.setContent(`<style>body { margin: 0 } img { display: block }</style>${ribbons.join('')}`);
			await page.screenshot({ path: fileOf(document), fullPage: true });
		}
		for (const [name, show] of Object.entries(windows)) {
			await open(page, `${server.address}/browser/dist/vexa.html?WOPISrc=samples/welcome.txt&lang=${code}`);
			await page.evaluate(show);
			// They come with pages and files of their own.
			await page.waitForTimeout(4 * SETTLED);
			await nameTexts(name);
			await page.screenshot({ path: fileOf(name) });
		}
		return { files, lines: [...lines] };
	} finally {
		await browser.close();
		await server.stop();
	}
}

async function open(page: Page, address: string): Promise<void> {
	await page.goto(address);
	// The client comes behind the page.
	await page.waitForFunction(
		() => typeof app !== 'undefined' && app.map?.uiManager?.commandBars !== undefined,
	);
	await page.waitForTimeout(2 * SETTLED);
}

/** The elements can't tell: a label is as wide as it may be, and its letters go on. */
function textsWithoutRoom(): string[] {
	const found: string[] = [];
	const range = document.createRange();
	const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
	for (let text = texts.nextNode(); text; text = texts.nextNode()) {
		const label = text.parentElement!;
		const holder = label.closest(
			'button, [role="tab"], [role="menuitem"], [role="option"], label, legend, h1, h2',
		);
		if (!holder?.checkVisibility({ visibilityProperty: true }) || !text.textContent?.trim()) continue;
		const own = label.getBoundingClientRect();
		// Only for screen readers.
		if (own.width <= 1 || holder.closest('#map, #document-titlebar')) continue;
		range.selectNodeContents(text);
		const letters = range.getBoundingClientRect();
		const isCut = getComputedStyle(label).overflow !== 'visible';
		const room = isCut ? own : holder.getBoundingClientRect();
		const hasRoom =
			letters.left >= room.left - 1 &&
			letters.right <= room.right + 1 &&
			letters.bottom <= room.bottom + 3 &&
			letters.top >= room.top - 3;
		if (!hasRoom) found.push(text.textContent.trim());
	}
	return found;
}

/** From the key to the frame with the letter, where documents are drawn from what is on them. */

import type { Page } from 'playwright-core';
import type { Bench, Measurement } from './measurement';

interface Place {
	where: string;
	document: string;
	/**
	 * In pixels of the window, which `openAt` makes 1280 by 800.
	 */
	press: readonly [x: number, y: number];
	/** The key that begins to write there. */
	begin: string;
}

const text: Place = { where: 'in a text', document: 'welcome.txt', press: [500, 320], begin: 'End' };
const slide: Place = { where: 'on a slide', document: 'deck.slides', press: [500, 400], begin: 'End' };
const cell: Place = { where: 'in a cell', document: 'long-sheet.csv', press: [500, 400], begin: 'a' };

/**
 * The quotient of two pages: with 6 ms in the client and 2 ms in the bare element it is 3, within
 * the limit of 4.
 */
function letter(place: Place): Measurement {
	return {
		measured: `from the key to the frame with the letter ${place.where}, against a bare editable element`,
		limit: 4,
		async run(bench) {
			const page = await openAt(bench, place);
			// `true` makes the page's side type into the client and wait for its caret.
			return (await bench.runInPage(page, 'lettersPage', true)) / (await bareLetter(bench));
		},
	};
}

function distantLetter(place: Place): Measurement {
	return {
		measured: `the same ${place.where} on a line of 50 ms each way, against one without a delay`,
		limit: 1.2,
		run: async (bench) => bench.runInPage(await openAt(bench, place), 'distantLettersPage', 50),
	};
}

/**
 * The order matters: the click puts the focus into the document, and only then does the key reach
 * it. For a cell that key is itself a letter, so the cell is already being edited when the
 * measurement starts.
 */
async function openAt(bench: Bench, { document, press: [x, y], begin }: Place): Promise<Page> {
	// The name carries a further parameter along, as in "welcome.txt&vector=true".
	const page = await bench.openPage(`${document}&vector=true`, 1280, 800);
	// The last thing that comes without being asked for.
	await page.locator('#sidebar-container > *').first().waitFor();
	await page.mouse.click(x, y);
	await page.keyboard.press(begin);
	await page.waitForTimeout(1000);
	return page;
}

/**
 * Without an argument the page's side makes its own editable element, so an empty page is enough.
 */
async function bareLetter({ browser, runInPage }: Bench): Promise<number> {
	return runInPage(await browser.newPage({ viewport: { width: 1280, height: 800 } }), 'lettersPage');
}

export const textLetter = letter(text);
export const slideLetter = letter(slide);
export const cellLetter = letter(cell);
export const distantTextLetter = distantLetter(text);
export const distantSlideLetter = distantLetter(slide);
export const distantCellLetter = distantLetter(cell);

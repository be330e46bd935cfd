/** From the key to the frame with the letter, where documents are drawn from what is on them. */

import type { Bench, Measurement } from './measurement';

/** `begin` is the key that begins to write there. */
function letter(
	where: string,
	document: string,
	[x, y]: readonly [number, number],
	begin = 'End',
): Measurement {
	return {
		measured: `from the key to the frame with the letter ${where}, against a bare editable element`,
		limit: 4,
		async run(bench) {
			const page = await bench.openPage(document, 1280, 800);
			// The last thing that comes without being asked for.
			await page.locator('#sidebar-container > *').first().waitFor();
			await page.mouse.click(x, y);
			await page.keyboard.press(begin);
			await page.waitForTimeout(1000);
			return (await bench.runInPage(page, 'lettersPage', true)) / (await bareLetter(bench));
		},
	};
}

async function bareLetter({ browser, runInPage }: Bench): Promise<number> {
	return runInPage(await browser.newPage({ viewport: { width: 1280, height: 800 } }), 'lettersPage');
}

export const textLetter = letter('in a text', 'welcome.txt', [500, 320]);
export const slideLetter = letter('on a slide', 'deck.slides', [500, 400]);
export const cellLetter = letter('in a cell', 'long-sheet.csv', [500, 400], 'a');

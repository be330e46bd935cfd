/** Whether dialogs open as fast as the browser shows their elements, and change as fast when they are large. */

import type { Bench, Measurement } from './measurement';

export const dialog: Measurement = {
	measured: 'time to open a dialog of a hundred widgets, against the same elements made bare, with the focus',
	limit: 1.8,
	run: (bench) => measure(bench, 'opening'),
};

export const dialogUpdate: Measurement = {
	measured: 'time to change a widget in a dialog of a thousand, against one in a dialog of ten',
	limit: 1.5,
	run: (bench) => measure(bench, 'updating'),
};

/**
 * A plain count and not a ratio: dialogPage subtracts the number of layouts before opening from
 * the one after.
 */
export const dialogLayouts: Measurement = {
	measured: 'times that the page is laid out to open a dialog of a hundred widgets',
	limit: 1,
	run: (bench) => measure(bench, 'layouts'),
};

/**
 * Prepares the page for all three measurements; `what` is the name of the one that dialogPage
 * looks up and runs.
 */
async function measure({ openPage, runInPage }: Bench, what: string): Promise<number> {
	const page = await openPage('welcome.txt', 1280, 800);
	await page.waitForSelector('#map.initialized');
	const browser = await page.context().newCDPSession(page);
	await browser.send('Performance.enable');
	// Only the browser knows.
	await page.exposeFunction('countLayouts', async () => {
		const { metrics } = await browser.send('Performance.getMetrics');
		// The browser counts up from the start of the page, so a single value says nothing;
		// callers need the difference of two.
		return metrics.find(({ name }) => name === 'LayoutCount')!.value;
	});
	return runInPage(page, 'dialogPage', what);
}

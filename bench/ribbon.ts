/** Whether tabs of the ribbon and menus open as fast as the browser shows their elements, and what states cost. */

import type { Bench, Measurement } from './measurement';

export const ribbonTab: Measurement = {
	measured: 'time to open a tab of the ribbon, against the same elements made bare',
	limit: 2,
	run: (bench) => measure(bench, 'opening'),
};

export const menu: Measurement = {
	measured: 'time to open a menu, against the same elements made bare',
	limit: 2,
	run: (bench) => measure(bench, 'menu'),
};

export const stateLayouts: Measurement = {
	measured: 'times that the page is laid out when 200 states of commands come at once',
	limit: 1,
	run: (bench) => measure(bench, 'states'),
};

async function measure({ openPage, runInPage }: Bench, what: string): Promise<number> {
	const page = await openPage('welcome.txt', 1280, 800);
	// Its last picture
	await page.locator('#notebookbar .ui-iconview-entry > img').last().waitFor({ state: 'attached' });
	const browser = await page.context().newCDPSession(page);
	await browser.send('Performance.enable');
	// Only the browser knows.
	await page.exposeFunction('countLayouts', async () => {
		const { metrics } = await browser.send('Performance.getMetrics');
		return metrics.find(({ name }) => name === 'LayoutCount')!.value;
	});
	return runInPage(page, 'ribbonPage', what);
}

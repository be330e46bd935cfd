/** Whether the bar keeps up while people drag the edge of the window. */

import type { Measurement } from './measurement';

const HEIGHT = 600;

export const barLayouts: Measurement = {
	measured: 'times that the bar is laid out for a step of resizing the window, as a rule',
	limit: 1,
	async run({ openPage }) {
		const page = await openPage('welcome.txt', 1920, HEIGHT);
		await page.locator('#notebookbar .ui-iconview-entry > img').first().waitFor();
		// What others do with their new size doesn't count here.
		await page.addStyleTag({
			content: '.main-nav, #main-document-content, #toolbar-down { display: none !important; }',
		});
		const browser = await page.context().newCDPSession(page);
		await browser.send('Performance.enable');
		const countLayouts = async () => {
			// What follows a step comes within a few frames.
			await page.evaluate(async () => {
				for (let frame = 0; frame < 6; frame++) await new Promise(requestAnimationFrame);
			});
			const { metrics } = await browser.send('Performance.getMetrics');
			return metrics.find(({ name }) => name === 'LayoutCount')!.value;
		};
		const costs: number[] = [];
		for (let width = 1900; width >= 400; width -= 20) {
			const before = await countLayouts();
			await page.setViewportSize({ width, height: HEIGHT });
			costs.push((await countLayouts()) - before);
		}
		await page.close();
		return costs.toSorted((a, b) => a - b)[costs.length >> 1];
	},
};

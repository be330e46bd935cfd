/** Whatever a button or a menu may name: each action of each type of document runs, and leaves a page that works. */

import type { ConsoleMessage } from '@playwright/test';
import { expect, Person, test } from './editor';

declare const app: { dispatcher: { actionsMap: Map<string, unknown>; dispatch(action: string): void } };

/** They leave the document, or print: a browser without a screen sometimes crashes over a printed PDF. */
const leftOut = /^(close|(\.vyx:)?print)/i;

/** What the check of the interface finds goes where errors go, also that there is nothing. */
const isTrouble = (line: ConsoleMessage) =>
	line.type() === 'error' && !line.text().startsWith('A11yValidator');

for (const document of ['review.txt', 'numbers.csv', 'deck.slides', 'sketch.drawing']) {
	test(`every action runs in ${document}`, async ({ page, server }) => {
		const trouble: string[] = [];
		page.on('console', (line) => isTrouble(line) && trouble.push(line.text()));
		page.on('pageerror', (error) => trouble.push(String(error)));
		const ada = new Person(page, server);
		await ada.open(document);
		const actions = await page.evaluate(() => [...app.dispatcher.actionsMap.keys()]);
		for (const action of actions.filter((action) => !leftOut.test(action))) {
			await page.evaluate(async (action) => {
				app.dispatcher.dispatch(action);
				await new Promise(requestAnimationFrame);
			}, action);
			// What the next action meets is a document, not a question.
			await ada.press('Escape');
		}
		expect(actions.length).toBeGreaterThan(40);
		await ada.settled();
		expect(trouble).toEqual([]);
	});
}

/** A show that one person gives to everybody in the document. */

import type { Browser, WebSocketRoute } from '@playwright/test';
import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { expect, Person, type Server, test } from './editor';

declare const app: AppState;

/** The text of the fourth slide comes at a click. */
const DECK = '# One\n---\n# Two\n---\n# Three\n--- animation=appear\n# Four\nA point\n---\n# Five';

/** Somebody in a browser of their own, whose line can be cut. */
class Viewer extends Person {
	private line?: WebSocketRoute;
	private isDown = false;

	static async open(browser: Browser, server: Server, name: string): Promise<Viewer> {
		const context = await browser.newContext();
		const viewer = new Viewer(await context.newPage(), server);
		await viewer.page.routeWebSocket(/ws/, (client) => {
			viewer.line = client;
			if (viewer.isDown) void client.close({ code: 4000 });
			else client.connectToServer();
		});
		await viewer.open('deck.slides', name);
		return viewer;
	}

	async without(line: () => Promise<unknown>): Promise<void> {
		this.isDown = true;
		await this.line!.close({ code: 4000 });
		await line();
		this.isDown = false;
	}

	/** The index of the slide on the screen, if there is a show. */
	readonly shown = () =>
		this.page.evaluate(() => {
			const presenter = app.map.slideShowPresenter;
			if (!presenter?._checkAlreadyPresenting()) return 'none';
			return presenter._endText ? 'end' : presenter._slideShowNavigator.currentSlideIndex;
		});

	/** How many have come on the slide. */
	readonly effects = () =>
		this.page.evaluate(() => app.map.slideShowPresenter!._slideShowHandler.getCurrentEffect());

	button(name: string) {
		return this.page.locator('#presenter-container').getByRole('button', { name });
	}
}

test('everybody sees the show of one, may look back and catch up, and nobody stays in it at its end', async ({
	browser,
	server,
}) => {
	await server.write(DECK, 'deck.slides');
	const [ada, bob] = await Promise.all(['Ada', 'Bob'].map((name) => Viewer.open(browser, server, name)));
	await bob.clickPage(1500, 1000, { clickCount: 2 });
	await bob.settled();
	await bob.press('End');
	await bob.type(' mo');

	await ada.page.getByRole('tab', { name: 'Slide Show' }).click();
	await ada.page.getByRole('checkbox', { name: 'Always Present to All' }).click();
	// For Bob it is the same moment until he has pressed, however long this takes.
	await bob.page.evaluate(() => {
		const now = performance.now();
		performance.now = () => now;
	});
	await ada.press('F5');
	await expect.poll(bob.shown).not.toBe('none');
	// Still meant for the text.
	await bob.press('n', 'Escape');
	await bob.page.evaluate(() => Reflect.deleteProperty(performance, 'now'));
	await expect.poll(bob.shown).toBe(0);
	await expect.poll(ada.shown).toBe(0);
	await ada.press('Space');
	await expect.poll(bob.shown).toBe(1);
	await ada.press('Space');
	await expect.poll(bob.shown).toBe(2);

	// By the keyboard alone, which brings the buttons.
	await bob.press('Tab', 'Tab');
	await expect(bob.button('Previous')).toBeFocused();
	await expect(bob.button('Waiting for presenter to advance')).toBeVisible();
	await bob.press('Enter');
	await expect.poll(bob.shown).toBe(1);
	await ada.press('Space');
	await expect.poll(ada.shown).toBe(3);
	expect(await bob.shown()).toBe(1);
	expect(await accessibilityFindings(bob.page, '#presenter-container')).toEqual([]);
	await bob.press('Tab', 'Tab', 'Tab', 'Enter');
	await expect(bob.button('Stop Following')).toBeFocused();
	await expect.poll(bob.shown).toBe(3);

	await ada.press('Space');
	await expect.poll(bob.effects).toBe(1);
	const cleo = await Viewer.open(browser, server, 'Cleo');
	await expect.poll(cleo.shown).toBe(3);
	expect(await cleo.effects()).toBe(1);

	await bob.without(async () => {
		await ada.press('Backspace', 'Backspace');
		await expect.poll(cleo.shown).toBe(2);
	});
	await expect.poll(bob.shown).toBe(2);
	await ada.without(() => ada.press('Space'));
	await expect.poll(ada.shown).toBe(3);
	await expect.poll(bob.shown).toBe(3);
	await expect.poll(cleo.shown).toBe(3);

	// Who leaves it can come back.
	await cleo.press('Escape');
	await expect.poll(cleo.shown).toBe('none');
	await cleo.page.getByRole('button', { name: 'Follow Presentation' }).last().click();
	await expect.poll(cleo.shown).toBe(3);

	await bob.without(async () => {
		await ada.press('Escape');
		await expect.poll(cleo.shown).toBe('none');
	});
	await expect.poll(bob.shown).toBe('none');
	await bob.type('re');
	await expect.poll(() => server.read('deck.slides')).toContain('# One more\n');
	for (const { page } of [ada, bob, cleo]) await page.context().close();
});

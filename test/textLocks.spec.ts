/** Two people want to write in the same shape: one does, and the other gets the text in the end. */

import type { Page } from '@playwright/test';
import type { app as clientState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

declare const app: typeof clientState;

const DECK = 'deck.slides';
const SLIDE = `# Title
--- objects
{"id":2,"kind":"text"}
{"id":3,"kind":"shape","transform":[6000,0,0,2000,3000,4000],"fill":{"color":"#DDE8CB"},"text":{"paragraphs":["Plan"]}}`;

/** Its clock only goes ahead by what is added to `ahead`: nobody here sits at a desk for half a minute, or is late for an answer. */
function setClock(): void {
	const begin = Date.now();
	Object.assign(window, { ahead: 0 });
	Date.now = () => begin + (window as unknown as { ahead: number }).ahead;
}
const wait = (page: Page, milliseconds: number) =>
	page.evaluate((more) => {
		(window as unknown as { ahead: number }).ahead += more;
	}, milliseconds);

test('a text is refused, asked for, taken over and given back, by mouse and by keys', async ({
	page,
	browser,
	server,
}) => {
	await server.write(SLIDE, DECK);
	const join = async (page: Page, user: string) => {
		await page.addInitScript(setClock);
		const person = new Person(page, server);
		await person.open(DECK, user);
		await page.waitForFunction(() => app.definitions.objects);
		return person;
	};
	const ada = await join(page, 'Ada');
	const ben = await join(await (await browser.newContext({ colorScheme: 'dark' })).newPage(), 'Ben');
	const openShape = (person: Person) => person.clickPage(7000, 5000, { clickCount: 2 });
	const text = async () => /"paragraphs":\["(.*?)"/.exec(await server.read(DECK))![1];
	const labelOf = ({ page }: Person, name: string) => page.getByRole('group', { name, exact: true });
	const goTo = async ({ page }: Person, name: string) => {
		const button = page.getByRole('button', { name, exact: true });
		await expect(button).toBeVisible();
		for (let i = 0; i < 9 && !(await button.evaluate((it) => it === document.activeElement)); i++) {
			await page.keyboard.press('F6');
		}
		await expect(button).toBeFocused();
	};

	await openShape(ada);
	await ada.press('End');
	await ada.type(' A');
	const adasLabel = labelOf(ben, 'Ada');
	await expect(adasLabel).toContainText('is editing');
	await openShape(ben);
	await ben.type('Lost');
	// Right behind the letters it is meant for them; a second later it would delete the shape.
	await ben.press('Backspace');
	await expect(ben.page.getByText("You can't edit right now, Ada is actively editing.")).toBeVisible();
	await ben.settled();
	await expect.poll(text).toBe('Plan A');

	await wait(ben.page, 6000);
	await expect(adasLabel).toContainText('is active');
	await goTo(ben, 'Take over');
	await ben.press('Enter');
	await expect(page.getByRole('alert')).toContainText('Ben wants to edit');
	expect([await accessibilityFindings(page), await accessibilityFindings(ben.page)]).toEqual([[], []]);
	await goTo(ada, 'Reject');
	// The keyboard leaves it as it came.
	await ada.press('F6');
	await expect(page.getByRole('button', { name: 'Reject' })).not.toBeFocused();
	await goTo(ada, 'Reject');
	await ada.press('Enter');
	await expect(ben.page.getByText('Ada rejected your request.')).toBeVisible();

	// Without a line nobody hears an answer: the wish is dropped.
	const takeOver = adasLabel.getByRole('button', { name: 'Take over' });
	await takeOver.click();
	await expect(adasLabel).toContainText('Take over in 10 s');
	await ben.page.evaluate(() => app.socket._connection?.close(4001));
	await expect(takeOver).toBeVisible();
	await ben.page.waitForFunction(() => app.socket.connected());
	await wait(page, 10_000);
	await expect(page.getByRole('alert')).toBeHidden();

	await takeOver.click();
	await expect(page.getByRole('alert')).toBeVisible();
	await wait(ben.page, 10_000);
	await expect(page.getByText('Ben has taken over editing. Your changes were saved.')).toBeVisible();
	await ben.type(' B');
	await expect.poll(text).toBe('Plan A B');

	// He has left the desk, and comes back at once.
	await page.waitForTimeout(1000);
	await wait(page, 31_000);
	await expect(labelOf(ada, 'Ben')).toContainText('is inactive');
	await openShape(ada);
	await expect(adasLabel).toBeVisible();
	await goTo(ada, 'Cancel');
	await ada.press('Enter');
	await expect(adasLabel).toBeHidden();
	await ben.type(' again');
	await expect.poll(text).toBe('Plan A B again');
});

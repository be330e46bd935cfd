/** The tabs of the sheets, and the place at which each sheet comes back. */

import type { Page } from '@playwright/test';
import { writeLongSheet } from '../server/sheet/files/longSheet';
import type { app as clientState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

/**
 * Known to the type checker only; the value exists in the browser, within `page.evaluate`.
 */
declare const app: typeof clientState;

const CARGO = 'cargo.csv';
/**
 * A line that begins with `# ` starts a sheet of that name, and the lines up to the next one are
 * its rows: three sheets with one filled cell each.
 */
const SHEETS = '# Cargo\nTar\n# Ships\nAurora\n# Ports\nHull';

const tabs = (page: Page) => page.getByRole('tablist', { name: 'Sheets' }).getByRole('tab');
/**
 * The ribbon has tabs too, so a tab must match both locators. `exact` also minds the case, which
 * keeps "ports 2" and "Ports" apart.
 */
const tab = (page: Page, name: string) => tabs(page).and(page.getByRole('tab', { name, exact: true }));
/**
 * Reads what is there at this moment without waiting, so callers poll it wherever a change is
 * still on its way.
 */
const names = (page: Page) => tabs(page).allTextContents();

test('a name is written while somebody adds a sheet before it, and a tab is dragged', async ({
	page,
	server,
	browser,
}) => {
	await server.write(SHEETS, CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	// A context of his own gives Ben separate cookies and storage, so he doesn't share Ada's.
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open(CARGO, 'Ben');

	await tab(page, 'Ships').dblclick();
	// The name has markup in it and must come out as plain text. It stays unfinished until after
	// Ben's insertion.
	await ada.type('Big <b>');
	await tab(ben.page, 'Cargo').click({ button: 'right' });
	await ben.page.getByRole('option', { name: 'Insert Sheet Before' }).click();
	// The tabs have changed around the open name. What Ada has written so far must survive that,
	// and her next letters must go on from it.
	await expect.poll(() => names(page)).toEqual(['Sheet1', 'Cargo', 'Big <b>', 'Ports']);
	await ada.type('ships');
	await ada.press('Enter');
	await expect.poll(() => names(ben.page)).toEqual(['Sheet1', 'Cargo', 'Big <b>ships', 'Ports']);
	// The keyboard is back in the cells of the sheet that the name belongs to.
	await ada.type('Kittiwake');
	await ada.press('Enter');
	// The word stands where Aurora was: the first cell of the renamed sheet, not of the one that
	// Ben put in.
	await expect.poll(() => server.read(CARGO)).toContain('# Big <b>ships\nKittiwake\n');

	// Both places are measured before the drag, since the tabs may shift once it has begun.
	// Letting go at the right edge of the last tab puts the sheet at the end.
	const [from, to] = [await tab(page, 'Sheet1').boundingBox(), await tab(page, 'Ports').boundingBox()];
	await page.mouse.move(from!.x + 10, from!.y + 10);
	await page.mouse.down();
	await page.mouse.move(to!.x + to!.width, to!.y + 10, { steps: 6 });
	await page.mouse.up();
	const order = ['Cargo', 'Big <b>ships', 'Ports', 'Sheet1'];
	await expect.poll(() => names(ben.page)).toEqual(order);
	expect(await names(page)).toEqual(order);
	// Ben still has the sheet selected that he added, although Ada has moved it from the first
	// place to the last.
	await expect(tab(ben.page, 'Sheet1')).toHaveAttribute('aria-selected', 'true');
});

test('a sheet comes back at the place that was last looked at, also at another zoom', async ({
	page,
	server,
}) => {
	await server.write(writeLongSheet(), CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const firstRow = () => page.evaluate(() => app.map._docLayer.sheetGeometry!.getViewRowRange().start);
	await ada.press('Control+End');
	await expect.poll(firstRow).toBeGreaterThan(99_900);
	// Away from the cell cursor
	await ada.wheel(-40, { x: 300, y: 300 });
	// The cell cursor stays near row 100,000, so a sheet that came back to its cursor instead of
	// its last view would be noticed.
	await expect.poll(firstRow).toBeLessThan(99_900);
	// The last notches of the wheel are still on their way.
	const moved = async () => {
		const before = await firstRow();
		await page.waitForTimeout(300);
		return (await firstRow()) - before;
	};
	// Two readings 300 ms apart must agree before the row is noted; otherwise the sheet would be
	// compared with a place that it was only passing.
	await expect.poll(moved).toBe(0);
	const row = await firstRow();
	await tab(page, 'Ships').click();
	// Ships has not been scrolled and starts at its top. Waiting for that also makes sure that the
	// zoom changes while Cargo is out of sight.
	await expect.poll(firstRow).toBe(0);
	await page.getByRole('button', { name: 'Zoom In' }).click();
	await expect(page.getByRole('button', { name: '120%' })).toBeVisible();
	await tab(page, 'Cargo').click();
	// A row of which less than a pixel was in sight may count at one zoom and not at the other.
	const isBack = async () => [row, row + 1].includes(await firstRow());
	// Read once and not polled: the place has to be right when the click is done, and still right
	// after everything has settled, so neither a late jump there nor a late jump away gets
	// through.
	expect(await isBack()).toBe(true);
	await ada.settled();
	expect(await isBack()).toBe(true);
});

test('all of it can be done with the keyboard alone', async ({ page, server }) => {
	await server.write(SHEETS, CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const focused = page.locator(':focus');
	await tab(page, 'Cargo').waitFor();
	// F6 leads from one part of the window to the next. The loop ends early at a sheet tab; if
	// nine presses don't reach one, the check below fails.
	for (let i = 0; i < 9 && !(await focused.getAttribute('class'))?.includes('spreadsheet-tab'); i++) {
		await ada.press('F6');
	}
	await expect(focused).toHaveText('Cargo');
	await ada.press('Control+Shift+ArrowRight');
	await expect.poll(() => names(page)).toEqual(['Ships', 'Cargo', 'Ports']);
	await expect(focused).toHaveText('Cargo');
	await ada.press('F2');
	// This differs from the existing "Ports" only in its case and still counts as taken. The field
	// stays open with its text, so " 2" is added to it and makes "ports 2".
	await ada.type('ports');
	await ada.press('Enter');
	await expect(page.getByText('This name is taken')).toBeVisible();
	await ada.type(' 2');
	await ada.press('Enter');
	await expect.poll(() => names(page)).toEqual(['Ships', 'ports 2', 'Ports']);

	await ada.press('Shift+F10');
	await expect(focused).toHaveText('Insert Sheet Before');
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Escape');
	// Closing the menu must give the keyboard back to the tab, or the Delete that follows would go
	// elsewhere.
	await expect(focused).toHaveText('ports 2');
	await ada.press('Delete');
	await expect(page.getByText('Are you sure you want to delete sheet, ports 2?')).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Enter');
	await expect.poll(() => names(page)).toEqual(['Ships', 'Ports']);
	// The deleted tab had the focus, which passes to a neighbour instead of getting lost.
	await expect(focused).toHaveText('Ports');
	// To the tab of Ships, choose it, and from the tabs back into the cells, where the next word
	// replaces Aurora.
	await ada.press('ArrowLeft', 'Enter', 'Escape');
	await ada.settled();
	await ada.type('Hesper');
	await ada.press('Enter');
	await expect.poll(() => server.read(CARGO)).toBe('# Ships\nHesper\n# Ports\nHull');

	// Who still writes in a cell can name a sheet all the same.
	await ada.type('Ann');
	await tab(page, 'Ships').dblclick();
	await ada.type('Main');
	await ada.press('Enter');
	// "Ann" was never confirmed with Enter, yet it is kept in the row below Hesper, and "Main"
	// went into the name and not into the cell.
	await expect.poll(() => server.read(CARGO)).toBe('# Main\nHesper\nAnn\n# Ports\nHull');
});

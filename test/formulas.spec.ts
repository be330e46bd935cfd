/** People write formulas, in the cell and in the bar above the sheet. */

import type { Page } from '@playwright/test';
import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

const CARGO = 'cargo.csv';
/**
 * The first line names the sheet, and the rows follow it: the heads are row 1 and Tar is row 2, so
 * the numbers stand in B2 to B4.
 */
const SHEET = ['# Cargo', 'Goods,Barrels,', 'Tar,10,', 'Tea,20,', 'Salt,5,'];

const field = (page: Page) => page.getByRole('textbox', { name: 'Formula bar' });

/** Presses between two letters of the field. */
async function pressBefore(page: Page, letter: number): Promise<void> {
	// Each letter has an element of its own, counted from 0. One pixel inside its left edge puts
	// the cursor in front of it.
	const { x, y } = (await field(page).locator('span').nth(letter).boundingBox())!;
	await page.mouse.click(x + 1, y + 5);
}

test('a formula is written in the cell, and changed in the bar with mouse and keys', async ({
	page,
	server,
	browser,
}) => {
	// Without the name of the sheet and the heads, so that the first entry is row 2.
	const cells = async () => (await server.readCells(CARGO)).slice(2);
	await server.write(SHEET.join('\n'), CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const ben = new Person(await browser.newPage(), server);
	await ben.open(CARGO, 'Ben');

	// From A1 to C2, the empty cell next to the numbers of Tar.
	await ada.press('ArrowDown', 'ArrowRight', 'ArrowRight');
	await ada.type('=SUM(B2:B3,B4)');
	await expect(field(page)).toHaveText('=SUM(B2:B3,B4)');
	const colourOf = (letter: number) =>
		field(page)
			.locator('span')
			.nth(letter)
			.evaluate((element) => getComputedStyle(element).color);
	// Counted from 0, these are the "S" of the name and the "B" of each of the two references. All
	// three must differ in colour.
	const [sum, first, second] = await Promise.all([1, 5, 11].map(colourOf));
	expect(new Set([sum, first, second]).size).toBe(3);

	// Somebody else writes meanwhile, in the cells that the formula names.
	await ben.press('ArrowDown', 'ArrowDown', 'ArrowRight');
	await Promise.all([
		ben.type('2000'),
		(async () => {
			// In front of the "3" of B3. Backspace takes the "B", the selection the "3", and "B4"
			// replaces them. Three steps on, behind the second B4, its "4" becomes a "2", so
			// =SUM(B2:B3,B4) turns into =SUM(B2:B4,B2).
			await pressBefore(page, 9);
			await ada.press('Backspace', 'Shift+ArrowRight');
			await ada.type('B4');
			await ada.press('ArrowRight', 'ArrowRight', 'ArrowRight', 'Backspace');
			await ada.type('2');
		})(),
	]);
	await ben.press('Enter');
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Enter');
	await expect.poll(cells).toEqual(['Tar,10,"=SUM(B2:B4,B2)"', 'Tea,2000,', 'Salt,5,']);

	// Escape takes back what was done in the bar.
	await ada.press('ArrowUp');
	await field(page).dblclick();
	await ada.type('lost');
	await expect(field(page)).toContainText('lost');
	await ada.press('Escape');
	await expect(field(page)).toHaveText('=SUM(B2:B4,B2)');
	await ada.press('ArrowDown');
	// The next cell is empty, so the bar shows that the cursor has really left the formula and
	// isn't still writing it.
	await expect(field(page)).toHaveText('');
	expect((await cells())[0]).toBe('Tar,10,"=SUM(B2:B4,B2)"');
	await ben.page.close();
});

test('cells are summed over two sheets, picked with the mouse or with the keyboard alone', async ({
	page,
	server,
}) => {
	// The five rows of the first sheet only, without its name and without the second sheet.
	const firstSheet = async () => (await server.readCells(CARGO)).slice(1, 6);
	await server.write([...SHEET, ',,', '# Ships', 'Name,Load', 'Aurora,100', 'Petrel,200'].join('\n'), CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const { x, y } = (await ada.canvas.boundingBox())!;
	// The middle of a cell, both counted from 0: the headings take 49 across and 20 down, and a
	// cell is 85 by 17. C2 is `cell(2, 1)`, at 49 + 170 + 40 = 259 and 20 + 17 + 8 = 45.
	const cell = (column: number, row: number) => [x + 49 + 85 * column + 40, y + 20 + 17 * row + 8] as const;

	// The same is done twice: C2 is written in the cell itself, C3 after a click into the bar.
	for (const [place, startWriting] of [
		[cell(2, 1), () => Promise.resolve()],
		[cell(2, 2), () => field(page).click()],
	] as const) {
		await page.mouse.click(...place);
		await startWriting();
		await ada.type('=SUM(');
		// Dragging over B2 to B4 mustn't move the cursor: it puts the range into the formula.
		await page.mouse.move(...cell(1, 1));
		await page.mouse.down();
		await page.mouse.move(...cell(1, 3), { steps: 3 });
		await page.mouse.up();
		await ada.type(',');
		await page.getByRole('tab', { name: 'Ships' }).click();
		// This is B3 on the other sheet, so the formula names the sheet, too.
		await page.mouse.click(...cell(1, 2));
		await expect(field(page)).toHaveText('=SUM(B2:B4,Ships.B3');
		// The closing bracket is added, and the view goes back to the sheet that the formula
		// belongs to.
		await ada.press('Enter');
		await expect(page.getByRole('tab', { name: 'Cargo' })).toHaveAttribute('aria-selected', 'true');
	}
	await ada.type('=MAX(');
	// The formula is in C4, so one step up points at C3, and with Shift the range grows to C2:C3.
	await ada.press('ArrowUp', 'Shift+ArrowUp');
	await ada.type(';');
	// The keys go on to the next sheet, and from its first cell down and right to B2.
	await ada.press('Control+Alt+PageDown', 'ArrowDown', 'ArrowRight');
	await expect(field(page)).toHaveText('=MAX(C2:C3;Ships.B2');
	await ada.press('Enter');
	await expect
		.poll(firstSheet)
		.toEqual([
			'Goods,Barrels,',
			'Tar,10,"=SUM(B2:B4,Ships.B3)"',
			'Tea,20,"=SUM(B2:B4,Ships.B3)"',
			'Salt,5,=MAX(C2:C3;Ships.B2)',
			',,',
		]);
	// Enter went on to C5. One step up has to be C4 again, and not a cell near the one that was
	// picked on the other sheet.
	await ada.press('ArrowUp');
	await expect(page.getByRole('textbox', { name: 'Name Box' })).toHaveValue('C4');
});

test('functions are completed while they are typed, and a failed one is explained', async ({
	page,
	server,
}) => {
	await server.write(SHEET.join('\n'), CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const address = page.getByRole('textbox', { name: 'Name Box' });
	const option = (name: string) => page.getByRole('option', { name });
	await page.getByRole('button', { name: 'Function Wizard' }).waitFor();

	await address.fill('c2');
	await address.press('Enter');
	await expect(address).toHaveValue('C2');
	// The tag is there to be shown as text, both in the bar and beside the list. The list goes by
	// the letters behind the "&".
	await ada.type('="<b>"&cou');
	await expect(option('COUNT How many')).toHaveAttribute('aria-selected', 'true');
	expect(await accessibilityFindings(page)).toEqual([]);
	// One further than COUNT is COUNTA. Tab writes it with its opening bracket, and the hint about
	// its values appears.
	await ada.press('ArrowDown', 'Tab');
	await expect(page.getByText('COUNTA(value 1; value 2; …)')).toBeVisible();
	await ada.type('B2:B4');
	await ada.press('Enter', 'ArrowUp');
	await expect(field(page)).toHaveText('="<b>"&COUNTA(B2:B4)');

	await ada.press('ArrowDown');
	await ada.type('=a');
	await expect(option('ABS')).toBeVisible();
	// Escape closes the list alone. The formula stays open, and the letters that follow make it
	// =a2+B2/0.
	await ada.press('Escape');
	await expect(option('ABS')).toBeHidden();
	await ada.type('2+B2/0');
	await ada.press('Enter', 'ArrowUp');
	// The sign beside the cell is a single "!", and `exact` keeps other texts with one from
	// matching.
	await page.getByText('!', { exact: true }).click();
	await expect(page.getByText('#DIV/0! – A number is divided by zero.')).toBeVisible();
	await ada.press('ArrowUp');
	await expect(page.getByText('#DIV/0!')).toBeHidden();
});

test('on a slow line each letter comes where it was meant', async ({ page, server }) => {
	const cells = async () => (await server.readCells(CARGO)).slice(2);
	await server.write(SHEET.join('\n'), CARGO);
	// Read when each message comes in, so a new value holds for all later ones. It is only changed
	// once the page is settled or just after, as a shorter wait could let new messages overtake
	// old ones.
	let delay = 0;
	await page.routeWebSocket(/ws/, (client) => {
		const line = client.connectToServer();
		client.onMessage((message) => void setTimeout(() => line.send(message), delay));
		line.onMessage((message) => void setTimeout(() => client.send(message), delay));
	});
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	await ada.press('ArrowDown');
	await expect(field(page)).toHaveText('Tar');

	delay = 300;
	// The server hears of the press in the field and of the key one after the other.
	await pressBefore(page, 2);
	await ada.press('ArrowLeft');
	await ada.type('e');
	await ada.press('Enter');
	// The text of the next cell isn't there yet.
	await ada.type('Cof');
	await field(page).click();
	await ada.type('fee');
	// Escape drops all of "Coffee", both the part from the cell and the part from the bar, so
	// "Tea" stays.
	await ada.press('Escape', 'ArrowDown');
	await ada.type('Sugar');
	// The click is behind the text, so the "!" goes to its end.
	await field(page).click();
	await ada.type('!');
	await ada.press('Enter');
	await ada.settled();
	await expect.poll(cells).toEqual(['Tear,10,', 'Tea,20,', 'Sugar!,5,']);

	// The list of functions that "F" brings is out of date when Enter comes.
	delay = 50;
	await ada.press('Control+Home', 'ArrowDown', 'ArrowRight', 'ArrowRight');
	// The keys come as fast as the line carries them. Enter has to end the formula, and not take a
	// function that starts with "F" from a list that is late.
	await page.keyboard.type('=B2*F2', { delay: 50 });
	await ada.press('Enter');
	await page.keyboard.type('=B3*F3', { delay: 80 });
	await ada.press('Enter');
	await expect.poll(cells).toEqual(['Tear,10,=B2*F2', 'Tea,20,=B3*F3', 'Sugar!,5,']);

	// The second cell takes the place of the first one in the formula, and the cursor stays with it.
	const { x, y } = (await ada.canvas.boundingBox())!;
	const press = (column: number, row: number) =>
		page.mouse.click(x + 49 + 85 * column + 40, y + 20 + 17 * row + 8);
	await ada.settled();
	delay = 300;
	await ada.type('=B2+');
	await press(1, 2);
	// Without a sign between them the second press replaces B3 with B4, for =B2+B4 and not
	// =B2+B3B4.
	await press(1, 3);
	await ada.press('Enter', 'ArrowDown');
	await ada.type('Sum');
	await ada.press('Enter');
	// Enter goes on to C5 and the arrow to C6, so row 5 is empty and "Sum" stands in row 6.
	await expect.poll(cells).toEqual(['Tear,10,=B2*F2', 'Tea,20,=B3*F3', 'Sugar!,5,=B2+B4', '', ',,Sum']);
});

test('what was typed into the bar before the line dropped goes where it was meant', async ({
	page,
	server,
}) => {
	await server.write(SHEET.join('\n'), CARGO);
	let isLost = false;
	let drop = () => {};
	await page.routeWebSocket(/ws/, (client) => {
		const line = client.connectToServer();
		// While the line is lost, what the page sends vanishes without a word, and the page can't
		// know of it.
		client.onMessage((message) => isLost || line.send(message));
		drop = () => {
			// Set back first, so that the next connection gets everything through.
			isLost = false;
			// Not on purpose.
			for (const end of [line, client]) end.close({ code: 4000 });
		};
	});
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	await ada.press('ArrowDown', 'Shift+F6', 'Shift+F6');
	await expect(page.locator('.ui-custom-textarea')).toHaveClass(/focused/);
	await ada.type('s');
	await expect(field(page)).toHaveText('Tars');

	isLost = true;
	// In "Tars" this is behind the "T". Neither the press nor the two letters reach the server
	// before the line is closed.
	await pressBefore(page, 1);
	await ada.type('ea');
	drop();
	// Both have to be made up for after the connection is back, and in order: "T", "ea", "ars".
	// Without the press the letters would be at the end, as "Tarsea".
	await expect(field(page)).toHaveText('Teaars');
});

test('the texts of a column are split with the mouse and with the keyboard', async ({ page, server }) => {
	// Counted from 0, the digits begin at 5 and the last word at 8, which is where the two marks
	// belong.
	await server.write(['# Cargo', 'Goods', 'Tar  007old', 'Tea  010new'].join('\n'), CARGO);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	await ada.press('ArrowDown', 'Shift+ArrowDown');
	await page.getByRole('tab', { name: 'Data', exact: true }).click();
	await page.getByRole('button', { name: 'Text to Columns' }).click();
	const window = page.getByRole('dialog', { name: 'Text to Columns' });
	await window.getByLabel('Fixed width').check();
	const ruler = window.getByRole('slider');
	const headings = window.getByRole('columnheader');

	// Two marks, one of them by each hand.
	await ruler.click({ position: { x: 40 + 5 * 8, y: 12 } });
	// One heading more than there are columns: the first one belongs to the rows. So the digits
	// are under `nth(2)`, and the last words will be under `nth(3)`.
	await expect(headings).toHaveCount(3);
	await ruler.focus();
	// Three steps from the mark at 5 lead to 8. Moving alone sets nothing; Space does.
	await ada.press('ArrowRight', 'ArrowRight', 'ArrowRight');
	await expect(ruler).toHaveAttribute('aria-valuetext', 'Position 8, no split');
	await ada.press('Space');
	await expect(headings).toHaveCount(4);
	await expect(ruler).toBeFocused();
	await expect(ruler).toHaveAttribute('aria-valuetext', 'Position 8, split set');

	// What the columns are.
	const type = (name: string) =>
		page.getByRole('dialog', { name: 'Column type' }).getByRole('option', { name });
	await window.getByRole('gridcell', { name: '007' }).click({ button: 'right' });
	// As text the digits keep their zeros: 007 would be 7 as a number.
	await type('Text').click();
	await expect(headings.nth(2)).toHaveText('Text');
	await headings.nth(2).focus();
	await ada.press('ArrowRight', 'Space');
	await expect(headings.nth(3)).toHaveAttribute('aria-selected', 'true');
	await expect(headings.nth(3)).toBeFocused();
	// The keyboard's way to the same menu that the right button opens.
	await ada.press('Shift+F10');
	await expect(type('Hide')).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	// "Hide" is the last one in the list, so End leads to it.
	await ada.press('End', 'Enter');
	await expect(headings.nth(3)).toHaveText('Hide');
	expect(await accessibilityFindings(page)).toEqual([]);

	await expect(headings.nth(3)).toBeFocused();
	await window.getByRole('button', { name: 'OK' }).press('Enter');
	await expect(window).toBeHidden();
	// Two columns are written: the hidden one is left out, and so are the blanks behind the names.
	await expect.poll(() => server.read(CARGO)).toContain('Goods\nTar,007\nTea,010');
	// One step puts the whole column back together.
	await ada.press('Control+z');
	await expect.poll(() => server.read(CARGO)).toContain('Tar  007old');
});

/** People go from cell to cell in a spreadsheet, also where the server is slow to answer. */

import type { Page } from '@playwright/test';
import type { app as clientState } from '../src/core/app';
import { dispatch, expect, Person, type Server, test } from './editor';

/** As the page publishes it. */
declare const app: typeof clientState;

const CARGO = 'cargo.csv';
/**
 * Rows are counted from 0 in these tests: Tar is row 1, and the lone commas are empty rows 3 and
 * 4.
 */
const CELLS = ['Goods,Barrels', 'Tar,10', 'Tea,20', ',', ','];

/** The first line names the sheet. */
const write = (server: Server, cells: string[]) => server.write(['# Cargo', ...cells].join('\n'), CARGO);
/**
 * Drops the line with the sheet's name, so that an index here is the row counted from 0.
 */
const read = async (server: Server) => (await server.readCells(CARGO)).slice(1);

/** Makes a line whose delay can be set; it holds up each message in both directions. */
async function lineOf(page: Page): Promise<{ delay: number }> {
	// The delay is looked up anew for each message, so a test can load the page quickly and slow
	// the line afterwards. Raising it keeps the messages in order; lowering it could let a later
	// one overtake an earlier one.
	const line = { delay: 0 };
	// Has to run before the page opens the document, since a socket that already exists is not
	// caught.
	await page.routeWebSocket(/ws/, (client) => {
		const server = client.connectToServer();
		client.onMessage((message) => void setTimeout(() => server.send(message), line.delay));
		server.onMessage((message) => void setTimeout(() => client.send(message), line.delay));
	});
	return line;
}

/** From now on notes each place of the cell cursor, as column and row. */
async function followCursor(page: Page): Promise<() => Promise<string[]>> {
	// The handle keeps hold of the living array in the page, and jsonValue copies what it contains
	// at the time of the call. A plain evaluate would give one copy with the first place only.
	const places = await page.evaluateHandle(() => {
		const places: string[] = [];
		const look = () => {
			const place = app.tavlo.cellCursor.address.toArray().join();
			// A place is noted when it differs from the last one, so resting adds nothing, while a
			// jump back and forth adds two entries if each lasts a frame.
			if (places.at(-1) !== place) places.push(place);
			requestAnimationFrame(look);
		};
		look();
		return places;
	});
	return () => places.jsonValue();
}

/**
 * The promise hands its resolve function to requestAnimationFrame, so it is fulfilled when the
 * next frame begins.
 */
const nextFrame = (page: Page) => page.evaluate(() => new Promise(requestAnimationFrame));

/** The middle of a cell on the page, wherever the sheet is scrolled. */
const middleOf = (page: Page, column: number, row: number) =>
	page.evaluate(
		([column, row]) => {
			const { v1X, v1Y, pWidth, pHeight } = app.map._docLayer.sheetGeometry!.getCellSimpleRectangle(
				column,
				row,
			);
			// The geometry is in pixels of the canvas and the mouse in those of the page, hence
			// the division; the row counts from 0 here.
			const { left, top } = app.sectionContainer.getCanvasBoundingClientRect();
			return [left + (v1X + pWidth / 2) / app.dpiScale, top + (v1Y + pHeight / 2) / app.dpiScale] as const;
		},
		[column, row],
	);

test('on a slow line the cell cursor goes with the keys, and never back', async ({ page, server }) => {
	await write(server, CELLS);
	const line = await lineOf(page);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	await ada.press('ArrowDown');
	await ada.settled();

	// Set after loading and before the recording, whose first entry is therefore 0,1.
	line.delay = 300;
	const places = await followCursor(page);
	for (const [text, key] of [
		['Salt', 'Tab'],
		['40', 'Enter'],
		['Tea', 'Tab'],
		['50', 'ArrowDown'],
		['60', 'Shift+Tab'],
		['', 'ArrowDown'],
	]) {
		await ada.type(text);
		await ada.press(key);
		// A frame for each, or one would be missed.
		await nextFrame(page);
	}
	// Enter after a Tab returns to the column where the row was begun: Salt, Tab, 40, Enter leads
	// from 0,1 over 1,1 to 0,2. An arrow goes straight down instead, from 1,2 to 1,3.
	const way = ['0,1', '1,1', '0,2', '1,2', '1,3', '0,3', '0,4'];
	expect(await places()).toEqual(way);
	await ada.settled();
	// The same list once more, now that the answers are in: a late answer that pulled the cursor
	// back would have added a place.
	expect(await places()).toEqual(way);
	const written = ['Goods,Barrels', 'Salt,40', 'Tea,50', ',60'];
	await expect.poll(async () => (await read(server)).slice(0, 4)).toEqual(written);

	// A held key goes far beyond what is written, and what is typed then lands there.
	for (let row = 4; row < 300; row++) await page.keyboard.down('ArrowDown');
	// The loop sends 296 presses without a release, which the page takes for a held key. They lead
	// from row 4 to row 300.
	await page.keyboard.up('ArrowDown');
	await ada.type('Far');
	await ada.press('Enter');
	await ada.settled();
	const rows = (await places()).map((place) => Number(place.split(',')[1]));
	// Rows may be skipped between frames, but the list equals its sorted copy only if the cursor
	// never went up.
	expect(rows).toEqual(rows.toSorted((a, b) => a - b));
	expect(rows.at(-1)).toBe(301);
	expect(await page.evaluate(() => app.isOwnCursorInView())).toBe(true);
	await expect.poll(async () => (await read(server))[300]).toBe('Far');

	// The sum begins in the cell before the page knows, and is given up again.
	await dispatch(page, '.vyx:AutoSum');
	await ada.press('Shift+ArrowRight');
	// 900 milliseconds are more than the 600 of a way there and back, so the answer to the sum has
	// come before Escape gives it up.
	await page.waitForTimeout(3 * line.delay);
	await ada.press('Escape');
	await ada.settled();
	await expect.poll(async () => (await read(server))[301]).toBeUndefined();
});

test('who comes back to a sheet writes into the cell that they press, though others have put in a row', async ({
	page,
	server,
	browser,
}) => {
	await write(server, CELLS);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada', '&idletimeout=1');
	// Bob's row has to come while Ada's page is idle, so that she returns to a sheet that has
	// changed.
	await expect(page.getByText('Idle document - please click')).toBeVisible();
	const bob = new Person(await (await browser.newContext()).newPage(), server);
	await bob.open(CARGO, 'Bob');
	await dispatch(bob.page, '.vyx:InsertRows');
	await expect.poll(() => read(server)).toEqual(['', ...CELLS]);

	// Row 2 held Tea before Bob's row came and holds Tar now. The word has to replace Tar, which
	// gives Salt,10 and leaves Tea alone.
	const cell = await middleOf(page, 0, 2);
	await page.mouse.move(...cell);
	await page.mouse.click(...cell);
	await ada.type('Salt');
	await ada.press('Enter');
	await expect.poll(() => read(server)).toEqual(['', 'Goods,Barrels', 'Salt,10', ...CELLS.slice(2)]);
});

test('two people write side by side while one of them makes a column wider', async ({
	page,
	server,
	browser,
}) => {
	await write(server, CELLS);
	const line = await lineOf(page);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const ben = new Person(await browser.newPage(), server);
	await ben.open(CARGO, 'Ben');
	await page.mouse.click(...(await middleOf(page, 1, 3)));
	await ada.settled();
	// Only Ada's line is slow; Ben's page has no route.
	line.delay = 200;

	// Measured before the column grows, as the drag below starts from the old border.
	const border = await middleOf(ben.page, 0, 0);
	const width = 85;
	await ben.page.mouse.click(...(await middleOf(ben.page, 0, 3)));
	await ben.type('Sa');
	await ada.type('3');
	await ben.type('lt');
	await ben.press('Enter');
	// Half a width from the middle of the first cell is its right border, and the press is 2
	// pixels inside it. Going up 17 pixels leads from the first row to the column names.
	await ben.page.mouse.move(border[0] + width / 2 - 2, border[1] - 17);
	await ben.page.mouse.down();
	// The way is 44.5 pixels, from 40.5 to 85 right of the middle, so the column grows from 85 to
	// about 129, well over the 105 asked for below.
	await ben.page.mouse.move(border[0] + width, border[1] - 17, { steps: 3 });
	await ada.type('0');
	await ben.page.mouse.up();
	await ada.press('Enter');
	await ada.type('40');
	await ada.press('Enter');
	// Both wrote in row 3 by turns, and Ada's second digit came during Ben's drag. Neither text
	// may lose a letter or move to another cell.
	await expect.poll(async () => (await read(server)).slice(3)).toEqual(['Salt,30', ',40']);

	// Each sees both cursors on their cells.
	await ada.settled();
	for (const person of [ada, ben]) {
		const left = () =>
			person.page.evaluate(() => app.map._docLayer.sheetGeometry!.getCellSimpleRectangle(1, 0).pX1);
		await expect.poll(left).toBeGreaterThan(width + 20);
	}
	const seen = () =>
		ben.page.evaluate(() => {
			// The view that isn't Ben's own is Ada's, and its id is part of the name of the
			// section that draws her cursor. The position of that section is turned back into a
			// cell, so a cursor drawn at the old column width would be noticed.
			const viewId = [...app.map._viewInfo.keys()].find((id) => id !== app.map._docLayer._viewId);
			const { position } = app.sectionContainer.getSectionWithName(`other cell cursor ${viewId}`)!;
			const { x, y } = app.map._docLayer.sheetGeometry!.getCellFromPos(
				{ x: position[0], y: position[1] },
				'corepixels',
			);
			return [x, y];
		});
	await expect.poll(seen).toEqual([1, 5]);
	await expect.poll(() => page.evaluate(() => app.tavlo.cellCursor.address.toArray())).toEqual([1, 5]);
});

test('the handle of the selected cells fills upwards, and across a scroll', async ({ page, server }) => {
	const column = () => read(server);
	await write(server, ['Count', '', '', '3', '4']);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const dragHandle = async (row: number, ...way: (readonly [number, number])[]) => {
		// The handle is at the lower right corner of the cell. That is halfway between its middle
		// and the middle of the cell diagonally below, as long as both have the same size.
		const [cell, next] = [await middleOf(page, 0, row), await middleOf(page, 1, row + 1)];
		await page.mouse.move((cell[0] + next[0]) / 2, (cell[1] + next[1]) / 2);
		await page.mouse.down();
		// The button stays down at the end, so the caller can look at the sheet in mid-drag and
		// has to release it.
		for (const place of way) await page.mouse.move(...place, { steps: 3 });
	};
	await page.mouse.click(...(await middleOf(page, 0, 3)));
	await ada.press('Shift+ArrowDown');
	await ada.settled();
	// The cells 3 and 4 set a step of one, so going up from them row 2 gets 2 and row 1 gets 1.
	await dragHandle(4, await middleOf(page, 0, 1));
	await page.mouse.up();
	await expect.poll(column).toEqual(['Count', '1', '2', '3', '4']);

	const { x, y, height } = (await ada.canvas.boundingBox())!;
	// Stops 20 pixels above the lower edge and holds there, and the sheet has to scroll by itself.
	// The release waits for that, as otherwise the fill would end within the first view.
	await dragHandle(4, [x + 90, y + height - 20]);
	await expect
		.poll(() => page.evaluate(() => app.activeDocument.activeLayout.viewedRectangle.pY1))
		.toBeGreaterThan(200);
	await page.mouse.up();
	await expect.poll(async () => (await column()).length).toBeGreaterThan(40);
	// Without the heading, each row has to hold its own number, so a gap or a restart of the count
	// at the scroll would show.
	expect((await column()).slice(1)).toEqual((await column()).slice(1).map((_, row) => String(row + 1)));
});

/** From now on notes, in each frame, in which cells of the first columns there are letters. */
async function followLetters(page: Page): Promise<() => Promise<string[]>> {
	const frames = await page.evaluateHandle(() => {
		const frames: string[] = [];
		const canvas = document.querySelector<HTMLCanvasElement>('#document-canvas')!;
		const hasLetters = (column: number, row: number) => {
			const { v1X, v1Y, pWidth, pHeight } = app.map._docLayer.sheetGeometry!.getCellSimpleRectangle(
				column,
				row,
			);
			// Within the cell cursor.
			const inside = [v1X + 3, v1Y + 3, pWidth - 8, pHeight - 7] as const;
			const { data } = canvas.getContext('2d')!.getImageData(...inside);
			// Every fourth value from index 1 is the green of a pixel. One dark pixel is enough:
			// black letters give 0 and white ground 255.
			return data.some((value, at) => at % 4 === 1 && value < 100);
		};
		const look = () => {
			// The numbers 0 to 9 become two columns and five rows: 5 is column 1 of row 2.
			const cells = Array.from({ length: 10 }, (_, at) => [at % 2, at >> 1]);
			const written = cells.filter(([column, row]) => hasLetters(column, row)).join(' ');
			// Only changes are noted, so a cell that goes blank for a single frame adds entries
			// and fails the comparison at the end.
			if (frames.at(-1) !== written) frames.push(written);
			requestAnimationFrame(look);
		};
		look();
		return frames;
	});
	return () => frames.jsonValue();
}

test('on a slow line a table shows as it is typed, and what has shown stays, also when the line drops', async ({
	page,
	server,
	browser,
}) => {
	await write(server, CELLS);
	const line = await lineOf(page);
	const ada = new Person(page, server);
	await ada.open(CARGO, 'Ada');
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open(CARGO, 'Ben');
	// Ben writes in the third column, outside the watched cells, so his text crosses Ada's without
	// changing her record.
	await ben.press('ArrowRight', 'ArrowRight');
	await ada.press('ArrowDown', 'ArrowDown', 'ArrowDown');
	await Promise.all([ada.settled(), ben.settled()]);

	line.delay = 150;
	const frames = await followLetters(page);
	const before = '0,0 1,0 0,1 1,1 0,2 1,2';
	await ada.type('Salt');
	await nextFrame(page);
	await nextFrame(page);
	// An answer needs 300 milliseconds, so the letters have to be drawn by the page itself
	// beforehand.
	expect(await frames()).toEqual([before, `${before} 0,3`]);
	await Promise.all([ben.type('Ben'), ada.press('Tab')]);
	await ada.type('12.55');
	await ada.press('Backspace', 'Enter');
	await ada.type('Rum');
	// The line is cut while Rum is still open in its cell; the text and the keys after it have to
	// outlast the new connection.
	await page.evaluate(() => app.socket._connection?.close(4001));
	await ada.press('ArrowRight');
	await ada.type('=B2+1');
	await ada.press('Enter');
	const written = ['Goods,Barrels,Ben', 'Tar,10', 'Tea,20', 'Salt,12.5', 'Rum,=B2+1'];
	await expect.poll(() => read(server)).toEqual(written);
	await ada.settled();
	// Each entry keeps the cells of the one before and adds one. Neither an answer nor the
	// reconnection may blank a cell, even briefly.
	expect(await frames()).toEqual([
		before,
		`${before} 0,3`,
		`${before} 0,3 1,3`,
		`${before} 0,3 1,3 0,4`,
		`${before} 0,3 1,3 0,4 1,4`,
	]);
});

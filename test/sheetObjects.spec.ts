/** People put charts and pictures on a sheet. */

import { createCanvas } from '@napi-rs/canvas';
import type { SheetDocument } from '../server/sheet/SheetDocument';
import type { app as clientState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

declare const app: typeof clientState;

const BOOK = 'book.csv';
/**
 * An empty picture will do, as the test looks at its place and not at what it shows.
 */
const picture = {
	name: 'a.png',
	mimeType: 'image/png',
	buffer: createCanvas(200, 120).toBuffer('image/png'),
};

test('a chart and a picture are put beside cells, moved as the line drops, and found again after a restart', async ({
	page,
	server,
}) => {
	// The second amount depends on the first, so writing 12 has to change both values of the chart
	// to 12 and 24.
	await server.write('# Book\nMonth,Spent\nJanuary,10\nFebruary,=B2*2', BOOK);
	let isSlow = false;
	await page.routeWebSocket(/ws/, (client) => {
		const line = client.connectToServer();
		// Only messages to the page can be held up. Those from the page have no handler and pass
		// straight on.
		line.onMessage((message) => {
			if (isSlow) setTimeout(() => client.send(message), 200);
			else client.send(message);
		});
	});
	const ada = new Person(page, server);
	await ada.open(BOOK, 'Ada');
	// Looked up at each call, because after a restart the server holds a new document and a kept
	// one would be stale.
	const sheet = () => (server.documentAt(BOOK) as SheetDocument).sheets[0];
	const objects = () => sheet().objects.objects.map(({ fields }) => fields);
	// The last two numbers of the transform are the shift across and down. While there is no such
	// object the result is undefined, which lets a poll wait for it.
	const [first, second] = [0, 1].map((at) => () => objects()[at]?.transform?.slice(4));

	// Whoever writes on does so in the cells.
	await ada.clickPage(1500, 400);
	await page.getByRole('tab', { name: 'Insert' }).click();
	await page.getByRole('button', { name: 'Chart', exact: false }).first().click();
	await ada.type('12');
	await ada.press('Enter');
	await expect
		.poll(() => objects()[0]?.chart)
		.toMatchObject({ labels: ['January', 'February'], series: [{ name: 'Spent', values: [12, 24] }] });

	// From the place that the answer has shown, while the line drops.
	await page.waitForFunction(() => app.definitions.objects?.selection.snapRectangles([]).length);
	await ada.clickPage(5000, 2000);
	await expect(page.getByRole('tab', { name: 'Chart' })).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	// Cut just before the drag, so the move has to be kept and sent once the line is back.
	await page.evaluate(() => app.socket._connection?.close(4001));
	await ada.dragPage([5000, 2000], [6000, 4000]);
	// The chart is selected, yet typing goes to the cell below the 12, where 13 replaces the
	// formula.
	await ada.type('13');
	await ada.press('Enter');
	await expect.poll(first).toEqual([3555, 1995]);
	await expect.poll(() => objects()[0].chart?.series[0].values).toEqual([12, 13]);

	await page.setInputFiles('#insertgraphic', picture);
	await expect.poll(second).toEqual([2550, 765]);
	await ada.press('Delete');
	await expect.poll(() => objects().length).toBe(1);
	await ada.press('Control+z');
	await expect.poll(second).toEqual([2550, 765]);

	// Who has selected one goes on with it.
	await ada.clickPage(6000, 4000);
	const selected = () => page.evaluate(() => app.definitions.objects?.selection.selectedObjectIDs);
	await expect.poll(selected).toHaveLength(1);
	const chart = await selected();
	await server.stop();
	// Pressed while no server is running. The first look after the start still finds the stored
	// places, and the chart moves right only when the key arrives.
	await ada.press('ArrowRight');
	await server.start();
	expect([first(), second()]).toEqual([
		[3555, 1995],
		[2550, 765],
	]);
	await expect.poll(() => first()?.[0]).toBeGreaterThan(3555);
	expect(await selected()).toEqual(chart);
	await ada.press('Escape');
	await expect(page.getByRole('tab', { name: 'Chart' })).toBeHidden();

	// A press on a cell, and on the chart before there is an answer; then on the chart while a word is being written.
	isSlow = true;
	// The answer to this press comes after the press on the chart, and must not take the selection
	// from it.
	await ada.clickPage(1500, 400);
	await ada.clickPage(6000, 4000);
	await expect.poll(selected).toEqual(chart);
	await ada.press('Escape');
	await ada.clickPage(1500, 900);
	await ada.type('March');
	// This press has to finish the word as well as select the chart. Delete then removes the chart
	// and leaves March in its cell.
	await ada.clickPage(6000, 4000);
	await expect.poll(selected).toEqual(chart);
	await ada.press('Delete');
	await expect.poll(() => objects().length).toBe(1);
	expect(sheet().textAt({ column: 1, row: 3 })).toBe('March');
});

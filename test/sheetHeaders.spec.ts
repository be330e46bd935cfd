/** People select and resize the columns and rows of a sheet at their names. */

import { expect, Person, test } from './editor';

const CARGO = 'cargo.csv';
const TEXT = '# Cargo\nGoods,Barrels\nTar,10\nTea,20';
/** In the first row of cells, and in an empty one. */
const [FIRST, EMPTY] = [28, 208];

test('a column gets wider for everybody, with sharp lines from its name down, and an undo brings all back', async ({
	browser,
	server,
}) => {
	await server.write(TEXT, CARGO);
	const join = async (name: string, deviceScaleFactor: number) => {
		const context = await browser.newContext({ deviceScaleFactor });
		const person = new Person(await context.newPage(), server);
		await person.open(CARGO, name);
		return person;
	};
	const ada = await join('Ada', 1);
	const bob = await join('Bob', 1.25);
	/** The pixels of the first columns that are darker than those beside them. */
	const linesAt = async (person: Person, y: number) => {
		const row = await person.pixelRow(y);
		const isLine = (x: number) => row[x] + 10 < Math.min(row[x - 1], row[x + 1]);
		return [...Array(600).keys()].slice(1).filter(isLine);
	};
	const { x, y } = (await ada.canvas.boundingBox())!;
	const { mouse } = ada.page;

	// Bob has gone from a cell to the ribbon.
	const bold = bob.page.getByRole('button', { name: 'Bold', exact: true });
	await bob.press('ArrowRight');
	await bob.type('half');
	await bob.settled();
	await bold.focus();

	expect((await linesAt(ada, 2)).slice(0, 3)).toEqual([48, 133, 218]);
	await mouse.move(x + 132, y + 10);
	await mouse.down();
	await mouse.move(x + 192, y + FIRST, { steps: 3 });
	await mouse.up();
	for (const [person, lines] of [
		[ada, [48, 193, 278]],
		[bob, [60, 241, 347]],
	] as const) {
		await expect.poll(async () => (await linesAt(person, 2)).slice(0, 3)).toEqual(lines);
		expect(await linesAt(person, EMPTY)).toEqual(await linesAt(person, 2));
	}

	await expect(bold).toBeFocused();
	await bob.press('Escape', 'Escape');

	// The second row, and what is in it.
	await mouse.click(x + 20, y + FIRST + 17);
	await ada.press('Delete');
	await expect.poll(() => server.read(CARGO)).toBe(TEXT.replace('Tar,10', ','));
	await ada.press('Control+z', 'Control+z');
	await expect.poll(() => server.read(CARGO)).toBe(TEXT);
	await expect.poll(async () => (await linesAt(bob, 2)).slice(0, 2)).toEqual([60, 166]);
});

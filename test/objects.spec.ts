/** What people do with the drawing objects of a slide, on a line that takes its time. */

import type { Page } from '@playwright/test';
import type { GraphicSelection } from '../src/selection/GraphicSelection';
import type { RenderGeometrySection } from '../src/selection/objects/RenderGeometrySection';
import { expect, Person, type Server, test } from './editor';

const DECK = 'shapes.slides';
/** By their ids on the first slide. */
const SHAPE = 5;
const OTHER_SHAPE = 12;
const THIRD_SHAPE = 9;
/** Milliseconds, each way. */
const DELAY = 150;

/** As the page publishes them. */
declare const vexa: {
	GraphicSelection: GraphicSelection;
	RenderGeometrySection: typeof RenderGeometrySection & typeof import('../src/selection/objects/page');
};

class Drawer extends Person {
	readonly messages: string[] = [];
	/** Numbers of inputs: the last that has left, and the last whose answer has arrived. */
	private latest = 0;
	private included = 0;

	static async join(page: Page, server: Server, user: string, delay = DELAY): Promise<Drawer> {
		const drawer = new Drawer(page, server);
		await page.routeWebSocket(/ws/, (client) => {
			const line = client.connectToServer();
			client.onMessage((message) => {
				if (/^(selectobjects|deleteobjects|setobjecttransform|mouse|textinput)/.test(String(message)))
					drawer.messages.push(String(message));
				drawer.latest = Number(/ sequence=(\d+)/.exec(String(message))?.[1] ?? drawer.latest);
				setTimeout(() => line.send(message), delay);
			});
			line.onMessage((message) => {
				const number = /inputSequence"?[:=](\d+)/.exec(String(message).slice(0, 300))?.[1];
				setTimeout(() => {
					client.send(message);
					drawer.included = Number(number ?? drawer.included);
				}, delay);
			});
		});
		await drawer.open(DECK, user);
		await page.waitForFunction(() => vexa.GraphicSelection && vexa.RenderGeometrySection.currentPart());
		return drawer;
	}

	override async settled(): Promise<void> {
		await this.page.evaluate(() => {});
		await expect.poll(() => this.included, { intervals: [10] }).toBeGreaterThanOrEqual(this.latest);
		await this.page.evaluate(() => new Promise((handled) => setTimeout(handled, 50)));
	}

	/** Where the middle of an object is on the screen. */
	async middleOf(id: number): Promise<[x: number, y: number]> {
		const { x, y } = (await this.canvas.boundingBox())!;
		const [left, top] = await this.page.evaluate((id) => {
			const { app } = window as unknown as { app: typeof import('../src/core/app').app };
			const { x = 0, y = 0, width = 0, height = 0 } = vexa.RenderGeometrySection.objectOf(id)!;
			const [{ origin }] = app.activeDocument.activeLayout.getPanes();
			const place = [x + width / 2, y + height / 2].map((at, axis) => origin[axis] + at * app.twipsToPixels);
			return place.map((at) => at / app.dpiScale);
		}, id);
		return [x + left, y + top];
	}

	async click(id: number): Promise<void> {
		await this.page.mouse.click(...(await this.middleOf(id)));
	}

	async carry(id: number, across: number, down: number): Promise<void> {
		const [x, y] = await this.middleOf(id);
		const { mouse } = this.page;
		await mouse.move(x, y);
		await mouse.down();
		await mouse.move(x + across, y + down, { steps: 5 });
		await mouse.up();
	}

	readonly placeOf = (id: number) =>
		this.page.evaluate((id) => {
			const object = vexa.RenderGeometrySection.objectOf(id);
			return object ? [object.x, object.y].join() : 'gone';
		}, id);

	/** From now on notes each place at which a frame shows the object. */
	async follow(id: number): Promise<() => Promise<string[]>> {
		const places = await this.page.evaluateHandle((id) => {
			const places: string[] = [];
			const look = () => {
				const object = vexa.RenderGeometrySection.objectOf(id);
				const place = object ? [object.x, object.y].join() : 'gone';
				if (places.at(-1) !== place) places.push(place);
				requestAnimationFrame(look);
			};
			look();
			return places;
		}, id);
		return () => places.jsonValue();
	}

	readonly selected = () => this.page.evaluate(() => vexa.GraphicSelection.selectedObjectIDs);

	/** All texts that show in an object. */
	readonly textOf = (id: number) =>
		this.page.evaluate((id) => {
			const { objects } = vexa.RenderGeometrySection.currentPart()!;
			const entries = [...objects.values()].filter((entry) => entry.id === id || entry.parent === id);
			return [...new Set(JSON.stringify(entries).match(/(?<="text":")[^"]*/g))].join();
		}, id);
}

test('objects go where mouse and keys put them, and never back, while somebody else moves others', async ({
	page,
	browser,
	server,
}) => {
	const ada = await Drawer.join(page, server, 'Ada');
	const ben = await Drawer.join(await (await browser.newContext()).newPage(), server, 'Ben', 0);

	await ada.click(SHAPE);
	expect(await ada.selected()).toEqual([SHAPE]);
	expect(ada.messages).toEqual([`selectobjects ids=${SHAPE}`]);

	const places = await ada.follow(SHAPE);
	const othersWork = ben.carry(OTHER_SHAPE, 40, 20);
	for (let i = 0; i < 5; i++) {
		await ada.press('ArrowRight');
		await page.waitForTimeout(40);
	}
	await page.keyboard.down('Shift');
	for (let i = 0; i < 3; i++) await page.keyboard.down('ArrowDown');
	await page.keyboard.up('ArrowDown');
	await page.keyboard.up('Shift');
	await othersWork;
	await ada.settled();
	// A key that was held is one message, and one step to undo.
	expect(ada.messages.filter((line) => line.startsWith('setobjecttransform'))).toHaveLength(6);
	const steps = (await places()).map((place) => place.split(',').map(Number));
	expect(steps.at(-1)).toEqual([5620 + 5 * 57, 2200 + 3 * 567]);
	expect(steps).toEqual(steps.toSorted((a, b) => a[0] - b[0] || a[1] - b[1]));
	await expect.poll(() => ben.placeOf(SHAPE)).toBe(await ada.placeOf(SHAPE));
	await expect.poll(() => ada.placeOf(OTHER_SHAPE)).toBe(await ben.placeOf(OTHER_SHAPE));

	// What is pressed right after an undo is done from where that leads.
	await ada.press('Control+z', 'Control+z', 'ArrowLeft', 'ArrowLeft');
	await expect.poll(() => ada.placeOf(SHAPE)).toBe([5620 + 2 * 57, 2200].join());
	await ada.settled();
	await expect.poll(() => ben.placeOf(SHAPE)).toBe([5620 + 2 * 57, 2200].join());

	// A drag that is called off leaves everything as it was.
	const [x, y] = await ada.middleOf(SHAPE);
	await page.mouse.move(x, y);
	await page.mouse.down();
	await page.mouse.move(x + 50, y + 50, { steps: 3 });
	await ada.press('Escape');
	await page.mouse.up();
	expect(await ada.placeOf(SHAPE)).toBe([5620 + 2 * 57, 2200].join());

	// The line drops between two steps.
	await ada.press('ArrowRight');
	await page.evaluate(() => {
		const { app } = window as unknown as { app: typeof import('../src/core/app').app };
		app.socket._connection?.close(4001);
	});
	await ada.press('ArrowRight');
	expect(await ada.placeOf(SHAPE)).toBe([5620 + 4 * 57, 2200].join());
	await expect.poll(() => ben.placeOf(SHAPE)).toBe([5620 + 4 * 57, 2200].join());
});

test('a letter typed over a selected shape is taken back alone, and a deleted shape comes back', async ({
	page,
	server,
}) => {
	const ada = await Drawer.join(page, server, 'Ada');
	await ada.click(SHAPE);
	await ada.type('ab');
	expect(await ada.textOf(SHAPE)).toBe('Linearab');
	await ada.press('Backspace');
	expect(await ada.textOf(SHAPE)).toBe('Lineara');
	await ada.settled();
	expect([await ada.textOf(SHAPE), await ada.selected()]).toEqual(['Lineara', [SHAPE]]);

	// An undo leads back into the text, and the keys behind it are meant for that.
	for (const [key, text] of [
		['x', 'Linearaxb'],
		['Backspace', 'Lineaab'],
	]) {
		await ada.press('Escape');
		await ada.settled();
		await ada.press('Control+z', 'ArrowLeft', key);
		await ada.settled();
		expect(await ada.textOf(SHAPE)).toBe(text);
	}

	// The key comes before the server has opened the text for the double click.
	await page.mouse.dblclick(...(await ada.middleOf(OTHER_SHAPE)));
	await ada.press('Delete');
	await ada.settled();
	expect(await ada.placeOf(OTHER_SHAPE)).not.toBe('gone');

	await ada.press('Escape');
	await ada.settled();
	await ada.press('Delete');
	expect([await ada.placeOf(OTHER_SHAPE), await ada.selected()]).toEqual(['gone', []]);
	await ada.settled();
	await ada.press('Control+z');
	await expect.poll(() => ada.placeOf(OTHER_SHAPE)).not.toBe('gone');
});

test('what is pressed right behind other presses is meant as it would be after a while', async ({
	page,
	server,
}) => {
	const ada = await Drawer.join(page, server, 'Ada');
	const doubleClick = async (id: number) => page.mouse.dblclick(...(await ada.middleOf(id)));
	const NOTHING = [15500, 8000] as const;

	// The first click of the two goes to the server, as it may still open a text for the one before.
	await ada.clickPage(...NOTHING);
	await doubleClick(SHAPE);
	await ada.type('x');
	await ada.settled();
	expect((await ada.textOf(SHAPE)).replace('x', '')).toBe('Linear');

	// From the text that is written in to other objects.
	await ada.type('y');
	const before = await ada.placeOf(OTHER_SHAPE);
	await ada.carry(OTHER_SHAPE, 60, 40);
	await ada.settled();
	expect(await ada.placeOf(OTHER_SHAPE)).not.toBe(before);
	await doubleClick(SHAPE);
	await ada.settled();
	await ada.click(OTHER_SHAPE);
	await ada.click(THIRD_SHAPE);
	await ada.settled();
	expect(await ada.selected()).toEqual([THIRD_SHAPE]);
	await ada.press('Delete');
	await expect.poll(() => ada.placeOf(THIRD_SHAPE)).toBe('gone');
	await ada.settled();

	// Twice, before the server has opened the text for the double click.
	await doubleClick(SHAPE);
	const places = [await ada.placeOf(OTHER_SHAPE)];
	for (let i = 0; i < 2; i++) {
		await ada.carry(OTHER_SHAPE, -25, -15);
		places.push(await ada.placeOf(OTHER_SHAPE));
	}
	expect(new Set(places).size).toBe(3);
	await ada.settled();
	expect(await ada.placeOf(OTHER_SHAPE)).toBe(places[2]);

	// The answer to a command for what was selected before comes while another object is carried.
	await ada.click(SHAPE);
	await ada.settled();
	await page.evaluate(() => {
		const { app } = window as unknown as { app: typeof import('../src/core/app').app };
		app.map.sendVyxCommand('.vyx:Cut');
	});
	const [x, y] = await ada.middleOf(OTHER_SHAPE);
	await page.mouse.move(x, y);
	await page.mouse.down();
	await page.mouse.move(x + 20, y + 10, { steps: 2 });
	await expect.poll(() => ada.placeOf(SHAPE)).toBe('gone');
	await page.waitForTimeout(DELAY);
	await page.mouse.move(x + 40, y + 20, { steps: 2 });
	await page.mouse.up();
	await ada.settled();
	expect(await ada.placeOf(OTHER_SHAPE)).not.toBe(places[2]);

	// Three clicks select what is written in the object.
	await page.mouse.click(...(await ada.middleOf(OTHER_SHAPE)), { clickCount: 3 });
	await ada.press('Delete');
	await ada.settled();
	expect(await ada.placeOf(OTHER_SHAPE)).not.toBe('gone');
	await ada.press('Escape');
	await ada.settled();

	// The answer to a letter comes while a new text box is about to be drawn.
	await ada.click(OTHER_SHAPE);
	await ada.type('v');
	await page.evaluate(() => {
		const { app } = window as unknown as { app: typeof import('../src/core/app').app };
		app.dispatcher.dispatch('inserttextbox');
	});
	await page.waitForTimeout(3 * DELAY);
	await ada.dragPage([12000, 7200], [14000, 8000]);
	await ada.type('z');
	await ada.settled();
	const [box] = await ada.selected();
	expect(await ada.textOf(box)).toBe('z');

	// And while the undo is on its way that takes the box away.
	await ada.press('Control+z', 'Control+z');
	await ada.click(OTHER_SHAPE);
	await ada.settled();
	await page.waitForTimeout(2 * DELAY);
	expect(await ada.selected()).toEqual([OTHER_SHAPE]);

	// All of them go, and not only the one that was selected before.
	const shapes = () =>
		page.evaluate(() => {
			const { objects } = vexa.RenderGeometrySection.currentPart()!;
			return [...objects.values()].filter(({ objectKind }) => objectKind === 1).length;
		});
	expect(await shapes()).toBeGreaterThan(1);
	await ada.press('Control+a', 'Delete');
	await expect.poll(shapes).toBe(0);
});

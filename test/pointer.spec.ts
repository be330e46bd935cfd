/** People use the mouse and their fingers. */

import type { Page } from '@playwright/test';
import type { AppState } from '../src/core/app';
import { expect, lines, Person, test } from './editor';

/** As the page publishes it. */
declare const app: AppState;

/**
 * Read inside the page, where `app` lives, and rounded, so that two readings of a view at rest can
 * be compared with `toBe`.
 */
const viewTop = (page: Page) =>
	page.evaluate(() => Math.round(app.activeDocument.activeLayout.scrollProperties.viewY));

test('the mouse puts the caret, selects, and scrolls past the edge until it lets go', async ({
	page,
	open,
}) => {
	const ada = await open(lines(200));
	const { mouse } = page;
	const { x, y, height } = await ada.caret();
	const word = [x + 50, y + height / 2] as const;

	await mouse.dblclick(...word);
	await expect.poll(() => ada.copied()).toBe('1');
	await mouse.click(...word, { clickCount: 3 });
	await expect.poll(() => ada.copied()).toBe('Line 1, as plain as the others.');

	// Below the page, the mouse stands still, and more and more is selected.
	await mouse.move(x + 1, y + height / 2);
	await mouse.down();
	await mouse.move(x + 300, 400, { steps: 3 });
	await mouse.move(x + 300, 900);
	// The mouse sends nothing more after its last move, so only scrolling that goes on by itself
	// can bring the view this far.
	await expect.poll(() => viewTop(page)).toBeGreaterThan(500);
	await mouse.up();
	const selected = await ada.copied();
	// Read after the release, like the selection: the move without a button below must change
	// neither of them.
	const top = await viewTop(page);
	expect(selected.split('\n').length).toBeGreaterThan(25);
	await mouse.move(x + 300, 500);
	expect(await viewTop(page)).toBe(top);
	expect(await ada.copied()).toBe(selected);

	await ada.press('Control+Home');
	await expect.poll(() => viewTop(page)).toBeLessThan(200);
	await mouse.click(x + 100, 400, { button: 'middle' });
	// A direct hit is at most half a line from the click, so one and a half allows for the
	// neighbouring line as well. With a caret 20 pixels high, up to 30 pixels pass.
	expect(Math.abs((await ada.caret()).y + height / 2 - 400)).toBeLessThan(1.5 * height);
	await ada.press('Shift+End');
	expect((await ada.copied()).length).toBeLessThan(30);
});

test('a drag that ends where the page cannot see it leaves nothing stuck', async ({ page, server, open }) => {
	const ada = await open(lines(200));
	const { x, y, height } = await ada.caret();
	// Playwright's own mouse holds a button until `up`, which sends a release. Through the
	// protocol each event states its own `buttons`, so the button can be gone without the page
	// ever hearing of it.
	const hand = await page.context().newCDPSession(page);
	const mouse = (type: 'mousePressed' | 'mouseMoved', x: number, y: number, buttons: 0 | 1) =>
		hand.send('Input.dispatchMouseEvent', {
			type,
			x,
			y,
			buttons,
			button: buttons ? 'left' : 'none',
			clickCount: 1,
		});
	// Sends no release at all: the last thing the page is told is that the button is down, far
	// outside the window.
	const dragOutOfTheWindow = async (fromX: number, fromY: number) => {
		await mouse('mousePressed', fromX, fromY, 1);
		await mouse('mouseMoved', fromX, fromY + 50, 1);
		await mouse('mouseMoved', 2000, 3000, 1);
	};
	// The first move without a button is the only sign that the drag is over. After it the view
	// must hold still, both while the mouse moves on and for 300 ms more, in which scrolling that
	// still ran would show.
	const staysInPlace = async () => {
		await mouse('mouseMoved', 400, 300, 0);
		await ada.settled();
		const top = await viewTop(page);
		await mouse('mouseMoved', 400, 500, 0);
		await page.waitForTimeout(300);
		expect(await viewTop(page)).toBe(top);
	};

	await dragOutOfTheWindow(x + 1, y + height / 2);
	// Makes sure that the drag really scrolls. Otherwise the check after it would also pass for a
	// drag that never began.
	await expect.poll(() => viewTop(page)).toBeGreaterThan(200);
	await staysInPlace();
	const { x: left, y: top, width } = (await ada.canvas.boundingBox())!;
	// This time the drag starts at the right edge of the canvas, just below its top, not in the
	// text.
	await dragOutOfTheWindow(left + width - 5, top + 5);
	await staysInPlace();

	// Into another program, and back with the keyboard alone.
	await ada.press('Control+Home');
	await dragOutOfTheWindow(x + 1, y + height / 2);
	// No mouse event follows here, so losing the focus is all that can end this drag.
	await page.evaluate(() => window.dispatchEvent(new Event('blur')));
	await ada.press('Control+End');
	await ada.type('The end');
	await expect(page.locator('.tarnel-cursor')).toBeInViewport();
	await expect.poll(server.text).toMatch(/^Line 1,.*The end$/s);
});

test('sheets and slides take the mouse as texts do', async ({ page, server }) => {
	const ada = new Person(page, server);
	await ada.open('numbers.csv');
	const address = () => page.evaluate(() => app.tavlo.cellCursor.address.toArray());
	await page.mouse.click(300, 300);
	await expect.poll(address).not.toEqual([0, 0]);
	await expect(ada.canvas).toHaveCSS('cursor', 'cell');

	await page.goto(`${server.pageOf('deck.slides')}&permission=readonly`);
	await expect(page.locator('#map.initialized')).toBeAttached();
	// The top of the second slide, in the stack.
	// Only the caret moves the view, once it is there.
	const chosen = page.evaluate(async () => {
		// Parts count from zero, so 1 is the second slide. The loop starts before the click and
		// reads `viewY` in the same step that sees the change; a question from outside could come
		// after the caret has moved the view.
		while (app.map.getCurrentPartNumber() !== 1) await new Promise((next) => setTimeout(next));
		return app.activeDocument.activeLayout.scrollProperties.viewY;
	});
	await page.mouse.click(400, 690);
	expect(await chosen).toBe(0);
});

test.describe('with fingers', () => {
	test.use({ hasTouch: true, isMobile: true, viewport: { width: 500, height: 800 } });

	test('a document is moved, flicked and held, and two fingers zoom it', async ({ page, open }) => {
		const ada = await open(lines(200));
		await ada.settled();
		const zoom = () => page.evaluate(() => app.map.getZoom());
		const before = await zoom();
		const session = await page.context().newCDPSession(page);
		// In seconds. A busy machine would make a flick slow.
		let timestamp = Date.now() / 1000;
		// A finger's place in the list is its id, so both must come in the same order each time.
		// `touchEnd` names no points, which lifts them all.
		const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: [x: number, y: number][]) =>
			session.send('Input.dispatchTouchEvent', {
				type,
				timestamp,
				touchPoints: points.map(([x, y], id) => ({ x, y, id })),
			});
		// Eight moves of 25 pixels take the finger from 600 to 400. They share one timestamp and
		// only the end is later, so `duration` alone sets the speed: 0.25 s makes 800 pixels a
		// second, 0.1 s makes 2000.
		const moveUp = async (duration: number) => {
			timestamp = Date.now() / 1000;
			await touch('touchStart', [250, 600]);
			for (let y = 575; y >= 400; y -= 25) await touch('touchMove', [250, y]);
			timestamp += duration;
			await touch('touchEnd');
		};
		await moveUp(0.25);
		// A precision of -1 allows a difference of less than 5. The view went as far as the finger
		// and did not glide on.
		expect(await viewTop(page)).toBeCloseTo(200, -1);
		await moveUp(0.1);
		// The finger alone would bring the view from 200 to about 400; the rest has to come from
		// gliding after it was lifted.
		await expect.poll(() => viewTop(page)).toBeGreaterThan(450);
		await touch('touchStart', [250, 600]);
		// Laying a finger down stops the glide, so the view has to be the same 200 ms later.
		const held = await viewTop(page);
		await page.waitForTimeout(200);
		expect(await viewTop(page)).toBe(held);
		await touch('touchEnd');

		await touch('touchStart', [200, 400], [300, 500]);
		// The last step has `way` at 70, which spreads the fingers from 100 to 240 pixels apart in
		// each direction, 2.4 times as far.
		for (let way = 10; way < 80; way += 10) {
			await touch('touchMove', [200 - way, 400 - way], [300 + way, 500 + way]);
		}
		await touch('touchEnd');
		await expect.poll(zoom).toBeGreaterThan(before + 3);
		await expect
			.poll(() => page.evaluate(() => app.sectionContainer.getAnimatingSectionName()))
			.toBe(undefined);
	});
});

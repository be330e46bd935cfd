/** Where all slides lie below each other, people show the place that a comment is about. */

import type { CommentReport } from '../src/protocol/comments';
import { accessibilityFindings } from './accessibility';
import { expect, Person, test } from './editor';

test('a reader comments on an area and on a spot, and the document hears nothing of the gesture', async ({
	page,
	server,
}) => {
	const sent: string[] = [];
	const told: CommentReport[] = [];
	// Listens before the document is opened, since the event comes when the connection is made and
	// would otherwise be missed.
	page.on('websocket', (socket) => {
		socket.on('framesent', ({ payload }) => sent.push(String(payload)));
		socket.on('framereceived', ({ payload }) => {
			// The first entry of a match is the whole line, so it is skipped. The “s” flag lets
			// the dot match line breaks, and a line of another kind gives an empty list and no
			// json.
			const [, json] = /^comment: (.*)/s.exec(String(payload)) ?? [];
			if (json) told.push(JSON.parse(json).comment);
		});
	});
	const ada = new Person(page, server);
	await ada.open('deck.slides?permission=comment');
	const { x, y } = (await ada.canvas.boundingBox())!;
	const { mouse } = page;
	const box = page.getByRole('textbox', { name: 'Edit comment' });

	await ada.press('Control+Alt+c');
	// On this view the shortcut opens no box yet: it first waits for a place to be shown.
	await expect(ada.canvas).toHaveCSS('cursor', 'crosshair');
	await mouse.move(x + 500, y + 250);
	await mouse.down();
	// Drawn from the lower right to the upper left, from 500, 250 to 400, 200. The area must still
	// come out as 100 wide and 50 high, not negative.
	await mouse.move(x + 400, y + 200, { steps: 3 });
	expect(await page.locator('.comment-placement-overlay').boundingBox()).toMatchObject({
		width: 100,
		height: 50,
	});
	await mouse.up();
	await expect(box).toBeFocused();
	await ada.type('This area');
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Control+Enter');
	await expect.poll(() => told).toHaveLength(1);
	expect(told[0]).toMatchObject({ text: 'This area', hasArea: true });

	// Beside the pages there is nothing to comment on.
	await ada.press('Control+Alt+c');
	await mouse.click(x + 20, y + 300);
	// The click beside the page neither opened a box nor ended the choosing, so this one works
	// without pressing the keys again.
	await mouse.click(x + 600, y + 400);
	await expect(box).toBeFocused();
	await ada.type('This spot');
	await ada.press('Control+Enter');
	await expect.poll(() => told).toHaveLength(2);
	// A click without a drag leaves the property out altogether; it isn't sent as false.
	expect(told[1].hasArea).toBeUndefined();
	expect(sent.filter((line) => /^mouse type=button/.test(line))).toEqual([]);

	// Whoever comments further down stays there.
	const place = page.getByText(/^Slide [3-5] of 5$/);
	// Each try turns the wheel once more, and the short timeout keeps the tries close together
	// until the third slide or a later one is in view.
	await expect(async () => {
		await ada.wheel(1, { x: x + 600, y: y + 300 });
		await expect(place).toBeVisible({ timeout: 200 });
	}).toPass();
	await ada.press('Control+Alt+c');
	await mouse.click(x + 600, y + 450);
	await expect(box).toBeFocused();
	await ada.type('Further down');
	await ada.press('Control+Enter');
	await expect.poll(() => told).toHaveLength(3);
	// The comment belongs to the slide under the pointer, not to the one where the first comment
	// was made.
	expect(told[2].part).not.toBe(told[0].part);
	await ada.settled();
	await expect(place).toBeVisible();

	const marker = (await page.locator('.annotation-marker').last().boundingBox())!;
	await mouse.move(marker.x + 10, marker.y + 10);
	await mouse.down();
	await mouse.move(marker.x - 90, marker.y + 10, { steps: 3 });
	await mouse.up();
	// Moving a marker is reported as a change to the same comment, under the id it already had.
	await expect.poll(() => told).toHaveLength(4);
	expect(told[3]).toMatchObject({ action: 'Modify', id: told[2].id });

	await ada.press('Control+Alt+c', 'Escape');
	await expect(ada.canvas).not.toHaveCSS('cursor', 'crosshair');
	await mouse.click(x + 600, y + 300);
	// After Escape a click is an ordinary one again and reaches the document. It also shows that
	// the pattern used for the check above finds such messages.
	await expect.poll(() => sent.some((line) => /^mouse type=buttonup/.test(line))).toBe(true);
	await expect(box).toHaveCount(0);
});

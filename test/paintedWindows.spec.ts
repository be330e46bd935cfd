/*
 * Opens windows whose contents the server draws, and checks who gets the keys: the window while it
 * is open, the document before and after. Controls in such a picture are no elements of the page,
 * so they are clicked by position. What was typed is judged by the text on the server, which is
 * polled because keys and answers take time.
 */
import { dispatch, expect, test } from './editor';

test('a text is written in a window that the server paints, while somebody else types', async ({
	server,
	open,
	joinToWrite,
}) => {
	const anna = await open('one');
	const ben = await joinToWrite('Ben');
	await anna.press('End');
	await dispatch(anna.page, '.vyx:InsertTextDialog');
	const dialog = anna.page.getByRole('dialog', { name: 'Insert Text' });
	await expect(dialog).toBeVisible();
	// The extra "o" is there for the Backspace below. If that key or Control+b reached the
	// document, "one" would lose a letter or turn bold.
	await Promise.all([anna.type(' twoo'), ben.type('zero ')]);
	// Neither is for the document.
	await anna.press('Backspace', 'Control+b');
	// She looks something up there, and the window waits.
	await anna.wheel(1, { x: 100, y: 600 });
	await anna.page.mouse.click(900, 600);
	await expect(dialog).toBeVisible();

	const picture = dialog.locator('.qfkdialog_canvas');
	await picture.click({ position: { x: 150, y: 75 } });
	await dialog.locator('.qfkdialogchild-canvas').click({ position: { x: 30, y: 70 } });
	await picture.click({ position: { x: 300, y: 128 } });
	await expect(dialog).toBeHidden();
	// The words go in behind "one", although Ben's "zero " has moved that place meanwhile.
	await expect.poll(server.text).toBe('zero one<i> two</i>');
	await anna.type('!');
	await expect.poll(server.text).toBe('zero one<i> two!</i>');

	await dispatch(anna.page, '.vyx:InsertTextDialog');
	await expect(dialog).toBeVisible();
	await anna.type('?');
	// The page hears only later that the window has closed.
	await anna.press('Enter');
	await anna.type('more');
	// Only the order counts here, as the end of the italics may stand between the two.
	await expect.poll(server.text).toMatch(/\?.*more/);
});

test('a question of the server is answered before the document opens', async ({ server, page }) => {
	await server.write('text');
	// Encoded, the question mark doesn't act as a separator in the page's own address.
	await page.goto(server.pageOf('notes.txt').concat(encodeURIComponent('?question=name')));
	const question = page.getByRole('dialog', { name: 'Your Name' });
	await expect(question).toBeVisible();
	await page.keyboard.type('Anna');
	await page.keyboard.press('Enter');
	await expect(page.locator('#map.initialized')).toBeAttached();
	await expect(question).toBeHidden();
	await page.keyboard.type('My ');
	await expect.poll(server.text).toBe('My text');
});

test('with the server, its windows are gone, and the document has the keyboard again', async ({
	server,
	open,
}) => {
	const { page } = await open('text');
	const sent: string[] = [];
	// Hears only of sockets opened from now on, so the list holds what is sent after the restart
	// and nothing of the first connection.
	page.on('websocket', (socket) => socket.on('framesent', ({ payload }) => sent.push(String(payload))));
	await dispatch(page, '.vyx:InsertTextDialog');
	const dialog = page.getByRole('dialog', { name: 'Insert Text' });
	await expect(dialog).toBeVisible();
	await server.stop();
	await server.start();
	await expect(dialog).toBeHidden();
	await expect(page.locator('#blocked-ui')).toBeHidden();
	await page.keyboard.type('My ');
	await expect.poll(server.text).toBe('My text');
	// A server that has just started knows no such window, so no command for one may be sent to
	// it.
	expect(sent.filter((line) => line.startsWith('windowcommand'))).toEqual([]);
});

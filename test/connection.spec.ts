/** The connection to the server is lost and comes back. */

import type { Page } from '@playwright/test';
import type { app as clientState } from '../src/core/app';
import { dispatch, expect, lines, Person, type Server, test } from './editor';

/**
 * The client's global object, which exists in the page only. The type is imported under another
 * name because this one is taken here.
 */
declare const app: typeof clientState;

const lost = (page: Page) => page.getByText('The server has been disconnected. Reconnecting...');
/**
 * The page's own warning that input may not have arrived. Tests below expect it to stay hidden,
 * since nothing was lost.
 */
const inputMayBeMissing = (page: Page) => page.getByText('The connection was lost while you were typing.');

/**
 * The comma has a use as well: in a CSV file it forces quotes around the cell, which the checks of
 * cells look for.
 */
const TYPED = 'Never lose a keystroke, wherever it goes';
const SLIDE_WITH_TABLE = 7;

test('the page waits for its server, and goes on in the same place', async ({ page, server, open }) => {
	const ada = await open(lines(100));
	await ada.dragScrollBar(0.5);
	await page.mouse.click(400, 300);
	await ada.type('before');
	// Noted after typing, so that the place can be compared once the connection is back.
	const caret = await ada.caret();
	const switches = () =>
		page.evaluate(() =>
			['.vyx:SpellOnline', '.vyx:ControlCodes'].map((name) => app.map.stateChangeHandler.statusOf(name).isOn),
		);
	await dispatch(page, '.vyx:SpellOnline');
	await dispatch(page, '.vyx:ControlCodes');
	// One switch ends up off and the other on, so a page that came back with both alike would be
	// noticed.
	await expect.poll(switches).toEqual([false, true]);

	await server.stop();
	await expect(lost(page)).toBeVisible();
	// The page has already said that it is disconnected, so none of the following may have an
	// effect: not the letters, not the deletion of everything, and not the click that would move
	// the caret.
	await ada.type('meanwhile');
	await ada.press('Control+a', 'Delete', 'Tab');
	await page.mouse.click(500, 500);

	await server.start();
	await expect(lost(page)).toBeHidden();
	expect(await ada.caret()).toEqual(caret);
	await expect.poll(switches).toEqual([false, true]);
	await ada.type(' after');
	await expect.poll(server.text).toContain('before after');
	// Had selecting all and deleting been kept and sent later, the 100 lines would be gone.
	expect((await server.text()).split('\n')).toHaveLength(100);
	// Everything had been answered.
	await expect(inputMayBeMissing(page)).toBeHidden();
});

test('letters typed while the server is started anew are all there, in a text and in a cell', async ({
	page,
	server,
	open,
}) => {
	// The first line is empty, and the caret starts there, so the typed words become the whole
	// line.
	const ada = await open('\nbelow');
	const typeThroughRestart = () => typeWhileRestarted(ada, server);
	await typeThroughRestart();
	await expect.poll(server.text).toBe(`${TYPED}\nbelow`);

	// The first cell is empty and “b” stands beside it, to show that the letters stay in their own
	// cell.
	await server.write(',b', 'cells.csv');
	await ada.open('cells.csv');
	await typeThroughRestart();
	// Enter finishes the cell; the file is looked at only after that.
	await ada.press('Enter');
	await expect.poll(() => server.read('cells.csv')).toContain(`"${TYPED}",b`);
	await expect(inputMayBeMissing(page)).toBeHidden();
});

/** The server is away for a moment, with letters before, meanwhile and behind. */
async function typeWhileRestarted({ page }: Person, server: Server): Promise<void> {
	// The five pieces in this function add up to TYPED. This one is typed while the server still
	// answers.
	await page.keyboard.type('Never lose ');
	// Stopping and typing run side by side. At 20 milliseconds a letter these 13 take about a
	// quarter of a second, so the break can fall between two of them.
	await Promise.all([server.stop(), page.keyboard.type('a keystroke, ', { delay: 20 })]);
	// Typed while no server is there at all.
	await page.keyboard.type('wherever ');
	await Promise.all([server.start(), page.keyboard.type('it ', { delay: 20 })]);
	// The last piece must go over a working connection, to show that it lands behind what was held
	// back.
	await isBack(page);
	await page.keyboard.type('goes');
}

test('who works on slides goes on there when the server is started anew', async ({ page, server }) => {
	const ada = new Person(page, server);
	await ada.open('shapes.slides', 'Ada');
	// The objects are read without a check further down, so they have to be there first.
	await page.waitForFunction(() => app.definitions.objects);
	// Gives back a function, so that each round of a poll reads the file anew.
	const isStored = (text: string) => async () => (await server.read('shapes.slides')).includes(text);
	const selected = () => page.evaluate(() => app.definitions.objects!.selection.selectedObjectIDs);

	await page.evaluate((slide) => app.map.setPart(slide), SLIDE_WITH_TABLE);
	// Nothing waits for the slide to change after setPart, so the click is repeated until exactly
	// one object is selected.
	await expect(async () => {
		await ada.clickPage(1300, 2400);
		await expect.poll(selected, { timeout: 2000 }).toHaveLength(1);
	}).toPass();
	const table = await selected();
	// Only selected.
	await Promise.all([server.stop(), ada.press('ArrowRight')]);
	await server.start();
	await isBack(page);
	// The step to the left makes up for the step to the right that was pressed while the server
	// stopped. The selection must still be the same object.
	await ada.press('ArrowLeft');
	await ada.settled();
	expect(await selected()).toEqual(table);

	// In a cell, and in the notes.
	await ada.clickPage(4400, 2400, { clickCount: 2 });
	// All of the cell is selected, so what is typed across the restart replaces its text.
	await ada.press('Control+a');
	await typeWhileRestarted(ada, server);
	// The letters must also come back in bold, not just in the right order.
	await expect.poll(isStored(`"<b>${TYPED}</b>"`)).toBe(true);
	await dispatch(page, 'notespanelbottom');
	const notes = page.getByRole('textbox', { name: 'Notes' });
	await notes.click();
	// The notes are a text box of the page itself, unlike the cell, and have to get through the
	// same restart.
	await typeWhileRestarted(ada, server);
	await expect(notes).toHaveText(TYPED);
	await expect.poll(isStored(`--- notes\n${TYPED}\n`)).toBe(true);

	// What all slides have
	await dispatch(page, '.vyx:SlideMasterPage');
	// Waits until the view has changed; an earlier click would hit the slide and not what all
	// slides share.
	await expect.poll(() => page.evaluate(() => app.activeDocument.activeModes)).toEqual([1]);
	await expect(async () => {
		await ada.clickPage(120, 4000);
		await expect.poll(selected, { timeout: 2000 }).toHaveLength(1);
	}).toPass();
	await Promise.all([server.stop(), ada.press('Delete')]);
	await server.start();
	await isBack(page);
	// This part of the file shows that the deletion pressed during the stop was carried out
	// afterwards.
	await expect.poll(isStored('\n--- master')).toBe(true);
	await expect(inputMayBeMissing(page)).toBeHidden();
});

/**
 * The connection breaks, once, with the first message of this kind on its way. In the page itself: what stands in for a
 * routed connection lets texts overtake what is pasted, which no browser does.
 */
const breakAt = (page: Page, kind: string) =>
	page.addInitScript((kind) => {
		// Runs in each new document before its own scripts. The original is kept in order to pass
		// on other messages and to be put back later.
		const { send } = WebSocket.prototype;
		// A plain function and not an arrow, because “this” has to be the socket that sends.
		WebSocket.prototype.send = function (message) {
			if (!String(message).includes(kind)) {
				send.call(this, message);
				return;
			}
			// Put back before closing, so that it happens only once. The message itself is never
			// sent: the page has to repeat it.
			WebSocket.prototype.send = send;
			// A page may close a socket only with code 1000 or one from 3000 to 4999.
			this.close(4000);
		};
	}, kind);

test('a drop in the middle of a word loses nothing', async ({ page, server, open, join }) => {
	// Has to come before the document is opened. Upper and lower case differ, so the P of “Please”
	// gets through and the break comes at the last letter of “help”.
	await breakAt(page, ' text=p ');
	const ada = await open('\nbelow');
	const bob = await join('Bob');
	await ada.type('Please help');
	await expect(lost(page)).toBeHidden();
	await expect.poll(server.text).toBe('Please help\nbelow');
	await expect(inputMayBeMissing(page)).toBeHidden();

	// It is still the same view, with its undo steps.
	await ada.press('Enter', 'Control+z', 'Control+z');
	// The first undo takes back the new line and the second the word “help”, which leaves “Please
	// ” with its space.
	await expect.poll(server.text).toBe('Please \nbelow');
	const { y, height } = await ada.caret();
	// Compares only what lies below Ada's caret line, so that neither her caret nor the line
	// itself plays a part.
	const below = [y + height, 600] as const;
	await expect.poll(async () => (await ada.picture(...below)) === (await bob.picture(...below))).toBe(true);
});

test('what is cut out, pasted and undone as the connection breaks is done once', async ({
	page,
	server,
	open,
}) => {
	await breakAt(page, 'vyx .vyx:Cut');
	const ada = await open('first\nsecond');
	const copyElsewhere = (text: string) => page.evaluate((text) => navigator.clipboard.writeText(text), text);
	// A mark in the clipboard: as soon as something else is read from it, the cut text has arrived
	// there.
	await copyElsewhere('before');
	await ada.press('Control+a', 'Control+x');
	await ada.type('new ');
	await expect.poll(server.text).toBe('new ');
	// The browser takes its time with what was cut, and would put it in the place of what is copied meanwhile.
	await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).not.toBe('before');
	await copyElsewhere('pasted');
	// Pasting and the break happen together. The text must come in once, neither lost nor sent
	// twice.
	await Promise.all([ada.press('Control+v'), drop(page)]);
	await expect.poll(server.text).toBe('new pasted');
	// Here the break comes first, so the undo meets a broken line. It must remove “pasted” only;
	// done twice, it would take “new ” as well.
	await Promise.all([drop(page), ada.press('Control+z')]);
	await ada.type('again');
	await expect.poll(server.text).toBe('new again');
	await expect(inputMayBeMissing(page)).toBeHidden();
});

/** The line is gone for a moment. */
const drop = (page: Page) => page.evaluate(() => app.socket._connection?.close(4001));

/**
 * An open connection alone isn't enough: the outbox must no longer be held, and reconnecting must
 * be over, before keys count as typed on a working line.
 */
const isBack = (page: Page) =>
	page.waitForFunction(
		() => app.socket.connected() && !app.socket.outbox.isHeld && !app.socket._reconnecting,
	);

test('who begins a line as the connection breaks has the caret there once it is back', async ({
	page,
	server,
	open,
}) => {
	const ada = await open('above\nbelow');
	const height = async () => (await ada.caret()).y;
	// The height of the first line, against which the caret is measured at the end.
	const first = await height();
	await drop(page);
	await ada.type('gap');
	await ada.press('Enter');
	await ada.type('new');
	// Nothing waits for the connection between these keys, so letters, line break and letters have
	// to arrive in just this order.
	await expect.poll(server.text).toBe('gap\nnewabove\nbelow');
	// The text alone would not show where the caret is; it has to stand lower than the first line.
	await expect.poll(height).toBeGreaterThan(first);
});

/** Types on through two drops. */
async function typeThroughDrops({ page }: Person, text: string): Promise<void> {
	// Cut in the middle: the 40 letters of TYPED give “Never lose a keystro” and “ke, wherever it
	// goes”. For an odd length both slices round down alike, so no letter is lost or doubled.
	for (const half of [text.slice(0, text.length / 2), text.slice(text.length / 2)]) {
		// Without this wait the second drop could fall into the first, and there would be only
		// one.
		await isBack(page);
		// One letter goes out over the working line, and the others are typed while it is down or
		// coming back.
		await page.keyboard.type(half[0]);
		await drop(page);
		await page.keyboard.type(half.slice(1), { delay: 30 });
	}
}

test('letters typed while the line drops are all there: in a text, a search, a dialog and a comment', async ({
	page,
	server,
	open,
	join,
}) => {
	const ada = await open('tea');
	const bob = await join('Bob');
	await ada.press('Control+f');
	const search = page.getByRole('searchbox').or(page.locator('#search-input')).first();
	await expect(search).toBeFocused();
	await typeThroughDrops(ada, TYPED);
	await expect(search).toHaveValue(TYPED);
	await ada.press('Escape');

	// A window opens and closes also when the answer gets lost.
	await Promise.all([ada.press('Control+h'), drop(page)]);
	const dialog = page.getByRole('dialog', { name: 'Find and Replace' });
	await dialog.getByRole('combobox', { name: 'Find' }).fill('tea');
	await dialog.getByRole('combobox', { name: 'Replace' }).focus();
	await typeThroughDrops(ada, TYPED);
	await dialog.getByRole('button', { name: 'Replace All' }).click();
	// The text was just “tea”, so after the replacement it consists of nothing but the typed
	// words.
	await expect.poll(server.text).toBe(TYPED);
	await Promise.all([ada.press('Escape'), drop(page)]);
	await expect(dialog).toBeHidden();

	// A new line at the end keeps this round apart from the one before, and the file must then
	// hold the words twice.
	await ada.press('Control+End', 'Enter');
	await typeThroughDrops(ada, TYPED);
	await expect.poll(server.text).toBe(`${TYPED}\n${TYPED}`);

	await ada.press('Control+Alt+c');
	await expect(page.getByRole('textbox', { name: 'Edit comment' })).toBeFocused();
	await typeThroughDrops(ada, TYPED);
	await Promise.all([ada.press('Control+Enter'), drop(page)]);
	for (const person of [ada, bob]) {
		// The comment is saved just as the line drops. A count of 1 for both people shows that
		// sending it again made no second one.
		await expect(person.page.locator('.vexa-annotation')).toHaveCount(1);
		await expect(person.page.locator('.vexa-annotation')).toContainText(TYPED);
	}
	await expect(inputMayBeMissing(page)).toBeHidden();
});

// No cell is clicked: the first letter itself begins the input, and the first drop follows right
// behind it.
test('and in a cell', async ({ page, server }) => {
	await server.write('a,b', 'cells.csv');
	const ada = new Person(page, server);
	await ada.open('cells.csv');
	await typeThroughDrops(ada, TYPED);
	await ada.press('Enter');
	await expect.poll(() => server.read('cells.csv')).toContain(`"${TYPED}",b`);
});

test('who leaves while the line is gone is asked first, if something has not arrived', async ({
	page,
	server,
	open,
}) => {
	const ada = await open('');
	await ada.type('a');
	// The “a” has arrived by now, so “b” will be the only thing still on its way.
	await ada.settled();
	await server.stop();
	await page.waitForFunction(() => !app.socket.connected());
	await page.keyboard.type('b');
	// Waited for before the page is closed, and not awaited yet, because the question could
	// otherwise come unnoticed.
	const question = page.waitForEvent('dialog');
	await page.close({ runBeforeUnload: true });
	expect((await question).type()).toBe('beforeunload');
	// Refusing keeps the page open, with the “b” that it still has to deliver.
	await (await question).dismiss();
	await server.start();
	await isBack(page);
	await page.close({ runBeforeUnload: true });
	// Closing in this way doesn't wait until the page is gone, hence the poll.
	await expect.poll(() => page.isClosed()).toBe(true);
});

test('a page that the Back button brings back connects again', async ({ page, server, open, join }) => {
	const ada = await open('first\nsecond');
	const bob = await join('Bob');
	await ada.type('the ');
	const { y, height } = await ada.caret();
	// Imitates the browser's back-forward cache: “persisted” says that the page is kept and not
	// thrown away.
	const turn = (type: string) =>
		page.evaluate((type) => window.dispatchEvent(new PageTransitionEvent(type, { persisted: true })), type);
	await turn('pagehide');
	await bob.press('ArrowDown', 'End');
	await bob.type(' has changed');
	// Bob's caret goes back to the first line, out of the part of the picture that is compared.
	await bob.press('Control+Home');
	await bob.settled();

	await turn('pageshow');
	await expect(lost(page)).toBeHidden();
	const below = [y + height, 600] as const;
	await expect.poll(async () => (await ada.picture(...below)) === (await bob.picture(...below))).toBe(true);
	await ada.type('very ');
	// Ada's caret is still behind “the ”, and what Bob wrote while she was away is kept.
	await expect.poll(server.text).toBe('the very first\nsecond has changed');
});

test('who was away for so long that the server has forgotten them goes on at the same letters', async ({
	page,
	server,
	open,
	joinToWrite,
}) => {
	let isAway = false;
	let cut = () => {};
	await page.routeWebSocket(/ws/, (client) => {
		// As long as this is set, each new attempt to connect is turned away at once, so the page
		// stays outside.
		if (isAway) {
			void client.close({ code: 4000 });
			return;
		}
		const connection = client.connectToServer();
		cut = () => {
			isAway = true;
			// Page and server each have an end of their own here, and both have to learn of the
			// break.
			for (const end of [client, connection]) void end.close({ code: 4000 });
		};
	});
	const ada = await open('first\nsecond');
	await ada.press('Control+End');
	await ada.settled();
	cut();
	const document = server.documentAt('notes.txt');
	// Ada is still the only one in the document, so the first view is hers.
	const [view] = document.views.values();
	await expect.poll(() => view.isParked).toBe(true);
	// Makes the server forget her at once, without waiting for it to do so by itself. She must be
	// parked first, which shows that it has noticed the break.
	document.leave(view);
	const bob = await joinToWrite('Bob');
	// A new line above moves her place from the second line to the third.
	await bob.type('zero\n');
	isAway = false;
	await isBack(page);
	await ada.type('!');
	// The exclamation mark follows “second”: her place was found again by its letters and not by
	// the number of its line.
	await expect.poll(server.text).toBe('zero\nfirst\nsecond!');
});

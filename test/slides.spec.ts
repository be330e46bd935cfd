/** What people do with a presentation: they go through it, and write on the same slide. */

import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';

const DECK = 'long-deck.slides';

/** Without the list of slides. */
const show = ({ page }: Person, ...slides: (number | 'next')[]) =>
	page.evaluate((slides) => {
		const { app } = window as unknown as { app: AppState };
		// The steps follow one another without waiting for pictures, so a slide may be left again
		// before it has been drawn.
		for (const slide of slides) app.map.setPart(slide);
	}, slides);

test('two people meet on a slide', async ({ page, browser, server }) => {
	const ada = new Person(page, server);
	await ada.open(DECK, 'Ada');
	await ada.press('PageDown');
	await ada.settled();
	// PageDown leads from index 0 to 1, and three steps more to 4. Ben will go to the same slide
	// by its number.
	await show(ada, 'next', 'next', 'next');
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open(DECK, 'Ben');
	const seesTheSame = async () => (await ben.picture(0, 700)) === (await ada.picture(0, 700));
	// The pictures have to differ while the slides do. Otherwise the comparison below would hold
	// for any two slides.
	expect(await seesTheSame()).toBe(false);
	// Ben jumps to 39 and at once back to 4, so what arrives late for the far slide must not stay
	// on his screen.
	await show(ben, 39, 4);
	await expect.poll(seesTheSame).toBe(true);

	const { x, y, width, height } = (await ada.canvas.boundingBox())!;
	await page.mouse.click(x + width / 2, y + height / 2);
	await ada.type('Hello!');
	await expect(ben.page.getByText('Ada', { exact: true })).toBeVisible();
	await ada.settled();
	// Away from the text: it is outlined while the pointer is on it.
	await page.mouse.move(0, 0);
	await expect.poll(async () => (await ben.ink(100, 700)) === (await ada.ink(100, 700))).toBe(true);
	await show(ada, 'next');
	await show(ben, 'next');
	await expect.poll(seesTheSame).toBe(true);
});

test('slides are added, and several are deleted after a question', async ({ page, server }) => {
	const ada = new Person(page, server);
	await ada.open(DECK, 'Ada');
	// One function gives both numbers, how many slides there are and how many are selected, so
	// that either can be polled.
	const count = (selected: boolean) =>
		page.evaluate((selected) => {
			const { slidra } = (window as unknown as { app: AppState }).app;
			return selected ? slidra.getSelectedSlidesCount() : slidra.partList?.length;
		}, selected);
	// All later counts are relative to this one: an insertion and a copy make it 2 more, and
	// deleting three leaves 1 less.
	const before = (await count(false))!;
	await dispatch(page, 'insertpage');
	await expect.poll(() => count(false)).toBe(before + 1);
	await dispatch(page, 'duplicatepage');
	await expect.poll(() => count(false)).toBe(before + 2);
	await page.evaluate(() => {
		const { map } = (window as unknown as { app: AppState }).app;
		map.selectParts([4, 5, 6]);
	});
	// The selection has to be complete first, or the question would speak of another number of
	// slides.
	await expect.poll(() => count(true)).toBe(3);
	await dispatch(page, 'deletepage');
	await expect(page.getByRole('dialog', { name: 'Delete slides' })).toContainText('Delete 3 slides?');
	// The focus is on Delete, which is why Enter alone confirms.
	await expect(page.getByRole('button', { name: 'Delete', exact: true })).toBeFocused();
	await ada.press('Enter');
	await expect.poll(() => count(false)).toBe(before - 1);
});

test('notes are written below their slide, and come back with the document and after a drop', async ({
	page,
	browser,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open('deck.slides', 'Ben');
	// The modes are those of one person's view. In this test 2 stands for the notes and 0 for the
	// usual view.
	const modes = ({ page }: Person) =>
		page.evaluate(() => (window as unknown as { app: AppState }).app.activeDocument.activeModes);
	await dispatch(page, 'notesmode');
	await expect.poll(() => modes(ada)).toEqual([2]);
	// Ben's picture is kept from before the note is written. It has to be the same afterwards,
	// because he sees the slide without its notes.
	const slide = await ben.picture(0, 700);
	await page.mouse.click(640, 540);
	await ada.type('Smile! ');
	await ada.settled();
	await expect.poll(() => server.read('deck.slides')).toMatch(/--- notes\n.*Smile! /);
	expect(await ben.picture(0, 700)).toBe(slide);

	// Opening the document anew must bring Ada back into the notes without another command.
	await ada.open('deck.slides', 'Ada');
	await expect.poll(() => modes(ada)).toEqual([2]);
	// The message has to appear before its disappearance means anything: without the first wait,
	// the test could go on before the page noticed the drop.
	await server.stop();
	await expect(page.getByText('Reconnecting')).toBeVisible();
	await server.start();
	await expect(page.getByText('Reconnecting')).toBeHidden();
	await expect.poll(() => modes(ada)).toEqual([2]);
	// The mode belongs to one person, so Ben is still in the usual view after the same drop.
	expect(await modes(ben)).toEqual([0]);
});

test('how slides come in is chosen in the ribbon, or beside the slide, where the engine has its panels too', async ({
	page,
	server,
}) => {
	await server.write('# One\n---\n# Two', 'deck.slides');
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	const ribbon = page.locator('#notebookbar');
	const effect = (name: string) => ribbon.getByRole('radio', { name });
	await page.getByRole('tab', { name: 'Transition' }).click();
	// This goes to the current slide alone. It is the state that the two undos further down have
	// to restore.
	await effect('Wipe').click();
	await ribbon.getByRole('button', { name: 'Show in Sidebar' }).click();
	const deck = page.getByRole('region', { name: 'Transitions' });
	// The ribbon and the panel beside the slide show the same choice, and a choice made in one has
	// to appear in the other, in both directions.
	await expect(deck.getByRole('radio', { name: 'Wipe' })).toBeChecked();
	expect(await accessibilityFindings(page)).toEqual([]);
	await deck.getByRole('radio', { name: 'Push' }).click();
	await expect(effect('Push')).toBeChecked();
	await deck.getByRole('button', { name: 'Apply to All Slides' }).click();
	const written = () => server.read('deck.slides');
	// The whole file is compared, so a transition that is missing on one slide, or a field too
	// many, is noticed.
	const all = (name: string) =>
		`--- transition=${name} duration=1\n# One\n--- transition=${name} duration=1\n# Two`;
	await expect.poll(written).toBe(all('push'));
	// The first undo takes back the application to all slides, the second one Push on the first
	// slide. Wipe remains there, without a duration, and the second slide has no transition.
	await ada.press('Control+z', 'Control+z');
	await expect.poll(written).toBe('--- transition=wipe\n# One\n---\n# Two');
	await expect(deck.getByRole('radio', { name: 'Wipe' })).toBeChecked();

	const properties = page.getByRole('region', { name: 'Properties' });
	// The panels take turns in one place: Animations replaces Properties, and closing it leaves
	// none of them open.
	await page.getByRole('button', { name: 'Sidebar', exact: true }).click();
	await expect(properties).toBeVisible();
	await dispatch(page, 'animationdeck');
	await expect(page.getByRole('region', { name: 'Animations' })).toBeVisible();
	await page.getByRole('region', { name: 'Animations' }).getByRole('button', { name: 'Close' }).click();
	await expect(page.getByRole('region', { name: 'Animations' })).toBeHidden();
	await expect(properties).toBeHidden();

	// The next letters are for the slide.
	await ribbon.getByRole('spinbutton', { name: 'Duration' }).fill('3');
	// Enter ends the input of the duration and gives the keyboard back to the slide.
	await ada.press('Enter');
	await ada.type('a');
	// The button is clicked between two letters. The b must follow the a, so a click in the ribbon
	// may take neither the focus for good nor the place of the cursor.
	await ribbon.getByRole('button', { name: 'Apply to All Slides' }).click();
	await ada.type('b');
	await expect
		.poll(written)
		.toBe('--- transition=wipe duration=3\n# Oneab\n--- transition=wipe duration=3\n# Two');
});

test('slides are chosen and written on from their list, which everybody sees alike', async ({
	page,
	browser,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open('deck.slides', 'Ada');
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open('deck.slides', 'Ben');
	const slides = ({ page }: Person) => page.getByRole('listbox', { name: 'Slides' }).getByRole('option');
	const before = await slides(ada).count();
	// The picture is taken from Ben's list, so a new one there proves that Ada's text has reached
	// him.
	const picture = () => slides(ben).nth(1).getAttribute('src');
	// A finished picture has to be there before it is remembered. Otherwise its first drawing
	// would count as the change.
	await expect.poll(picture).toMatch('image/png');
	const old = await picture();

	await slides(ada).nth(1).click();
	// Enter on a slide of the list adds one behind it, at index 2, which gets the focus.
	await ada.press('Enter');
	await expect(slides(ben)).toHaveCount(before + 1);
	await expect(slides(ada).nth(2)).toBeFocused();
	// The focus is still on the list, but letters are meant for the chosen slide and go into its
	// text.
	await ada.type('New');
	await expect.poll(() => server.read('deck.slides')).toContain('New');
	await slides(ada).nth(1).click();
	await ada.type('Old ');
	await expect.poll(picture).not.toBe(old);
	await slides(ada)
		.nth(0)
		.click({ modifiers: ['Shift'] });
	// The click with Shift extends the choice from index 1 to 0, so two slides go. One was added
	// before, which leaves one less than at the start. Enter answers the question.
	await ada.press('Delete');
	await ada.press('Enter');
	await expect(slides(ben)).toHaveCount(before - 1);
	// After the deletion the focus is on the slide that is first now, so the keyboard can go on
	// from there.
	await expect(slides(ada).nth(0)).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
});

test('slides go to another presentation by the clipboard, and are named and moved into sections by menus', async ({
	browser,
	server,
}) => {
	await server.write('# Ours', 'other.slides');
	// Reading and writing the clipboard is allowed for the whole context, and both presentations
	// are opened in it.
	const context = await browser.newContext({ permissions: ['clipboard-read', 'clipboard-write'] });
	const ada = new Person(await context.newPage(), server);
	await ada.open('deck.slides', 'Ada');
	const slides = ({ page }: Person) => page.getByRole('listbox', { name: 'Slides' }).getByRole('option');
	await slides(ada).nth(1).click();
	await slides(ada)
		.nth(2)
		.click({ modifiers: ['Shift'] });
	await ada.press('Control+c');
	const other = new Person(await context.newPage(), server);
	await other.open('other.slides', 'Ada');
	await slides(other).nth(0).click({ button: 'right' });
	// The text can occur more than once in the page, so the last match is taken.
	await other.page.getByText('Paste', { exact: true }).last().click();
	// The presentation had one slide, and two were copied.
	await expect(slides(other)).toHaveCount(3);
	await expect.poll(() => server.read('other.slides')).toContain('Where we stand');

	// The menu is opened by keys and applies to the slide with the focus, which after pasting is
	// the last one, as the name at index 2 shows.
	await other.press('Shift+F10');
	await other.page.getByText('Rename Slide').click();
	await expect(other.page.getByRole('textbox', { name: 'Name:' })).toBeFocused();
	await other.type('The last');
	await other.press('Enter');
	// The accessible name holds the position, counted from 1, and then the name.
	await expect(slides(other).nth(2)).toHaveAccessibleName('preview of page 3, The last');
	// The section begins at the slide that was clicked and reaches to the end, so it holds the
	// slides at index 1 and 2. Folding it hides them.
	await slides(other).nth(1).click({ button: 'right' });
	await other.page.getByText('Add Section').click();
	const section = other.page.getByText('Section 1');
	await section.dblclick();
	await expect(other.page.getByRole('textbox', { name: 'Enter new section name' })).toBeFocused();
	await other.type('From Ada');
	await other.press('Enter');
	await other.page.getByRole('button', { name: 'Toggle section From Ada' }).click();
	await expect(slides(other).nth(2)).toBeHidden();
	expect(await accessibilityFindings(other.page)).toEqual([]);
	// Fields of a header are separated by spaces, so the space in the name is written as %20.
	await expect.poll(() => server.read('other.slides')).toContain('section=From%20Ada');
});

/** The panes beside the document: people open, use and leave them, while others write. */

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, test } from './editor';

// The deck that is open outlasts a reload, and so does having closed it. That is shown with the
// Styles deck, which is opened by its command and not by the Sidebar button.
test('the sidebar formats the text, and is there again after a reload', async ({ server, open }) => {
	const ada = await open('one\ntwo');
	const { page } = ada;
	const sidebar = page.getByRole('region', { name: 'Properties' });
	await page.getByRole('button', { name: 'Sidebar' }).click();
	await expect(sidebar).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);
	// Selects "one", the whole first line. The selection has to outlast the clicks on Bold and
	// Statistics, so that "new" replaces the word and takes on its bold.
	await ada.press('Shift+End');
	await sidebar.getByRole('button', { name: 'Bold' }).click();
	await expect.poll(server.text).toBe('<b>one</b>\ntwo');
	await sidebar.getByRole('button', { name: 'Statistics' }).click();
	// The keyboard is still the document's.
	await ada.type('new');
	await expect.poll(server.text).toBe('<b>new</b>\ntwo');
	await sidebar.getByLabel('Style').selectOption('Heading 1');
	await expect.poll(server.text).toBe('## <b>new</b>\ntwo');

	await dispatch(page, '.vyx:SidebarDeck.StyleListDeck');
	const styles = page.getByRole('region', { name: 'Styles' });
	await expect(styles).toBeVisible();
	await page.reload();
	await expect(styles).toBeVisible();
	await styles.getByRole('button', { name: 'Close' }).click();
	await expect(styles).toBeHidden();
	await page.reload();
	// A check for hidden also passes on a page that is still loading. The Sidebar button shows
	// that the controls are up, so the next line means something.
	await expect(page.getByRole('button', { name: 'Sidebar' })).toBeVisible();
	await expect(styles).toBeHidden();
});

test('passing through the sidebar changes nothing, and a size is the one that was typed', async ({
	server,
	open,
}) => {
	const stored = 'one <font style="font-size: 28pt">two</font>';
	const ada = await open(stored);
	const { page } = ada;
	await page.getByRole('button', { name: 'Sidebar' }).click();
	const size = page.getByRole('region', { name: 'Properties' }).getByRole('combobox', { name: 'Font Size' });
	await expect(size).toBeVisible();
	// The selection now holds two sizes, that of the plain "one" and 28pt. A field that wrote back
	// whatever it shows would level them, and the stored text would differ.
	await ada.press('Control+a');
	await ada.settled();
	await size.focus();
	// Two steps back and five forward: the focus crosses the size field a second time and ends
	// three fields behind it.
	await ada.press('Shift+Tab', 'Shift+Tab', 'Tab', 'Tab', 'Tab', 'Tab', 'Tab');
	expect(await server.text()).toBe(stored);

	await size.click();
	for (const points of ['8', '24', '5']) {
		await ada.type(points);
		// It counts for who goes on to the next field, too.
		await ada.press(points === '5' ? 'Tab' : 'Enter');
		// Puts the focus into the field and selects its content, so that the next digits replace
		// it. Otherwise "24" would be added to the "8".
		await size.selectText();
		await expect.poll(server.text).toBe(`<font style="font-size: ${points}pt">one two</font>`);
		await expect(size).toHaveValue(points);
	}
	// Each is one step.
	await ada.canvas.click();
	// The sizes came in the order 8, 24, 5. Two undos take back 5 and 24, which leaves 8.
	await ada.press('Control+z', 'Control+z');
	await expect.poll(server.text).toBe('<font style="font-size: 8pt">one two</font>');
});

test('headings lead through the text, by mouse and by keys, while somebody else writes', async ({
	server,
	open,
	joinToWrite,
}) => {
	const ada = await open('# First\na\n## Inner\nb\n# Last\nc');
	const ben = await joinToWrite('Ben');
	const { page } = ada;
	await page.getByRole('button', { name: 'Navigator' }).click();
	const headings = page.getByRole('tree', { name: 'Headings' });
	const heading = (name: string) => headings.getByRole('treeitem', { name });
	// The click moves the cursor to the heading and gives the keyboard to the text, so End and "!"
	// make "Last!" without a click in the document.
	await heading('Last').click();
	await ada.press('End');
	await ada.type('!');
	await expect(heading('Last!')).toBeVisible();
	await ben.press('End');
	await ben.type(' of all');
	await expect(heading('First of all')).toBeVisible();
	expect(await accessibilityFindings(page)).toEqual([]);

	await heading('Last!').focus();
	// One up from "Last!" is "Inner". Enter goes there in the text, and the "?" lands at the end
	// of that line.
	await ada.press('ArrowUp', 'Enter', 'End');
	await ada.type('?');
	await expect.poll(server.text).toBe('# First of all\na\n## Inner?\nb\n# Last!\nc');
	await page.reload();
	// Nobody clicks Navigator again: the pane has to come back by itself with the new heading in
	// it.
	await expect(heading('Inner?')).toBeVisible();
});

test('a word is found with the keyboard alone, and people write on there', async ({
	server,
	open,
	joinToWrite,
}) => {
	const ada = await open('tea and tea\nno tea');
	const ben = await joinToWrite('Ben');
	const { page } = ada;
	await ada.press('Control+f');
	// The field is there at once: nothing of this goes into the text.
	await ada.type('tea');
	const pane = page.getByRole('region', { name: 'Navigator' });
	await expect(pane).toContainText('1 of 3');
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Enter');
	await expect(pane).toContainText('2 of 3');
	// Ben's "tea" stands before the other three, so the hit Ada is at, the second of 3, becomes
	// the third of 4.
	await ben.type('More tea, ');
	await expect(pane).toContainText('3 of 4');
	await ada.press('Shift+Enter');
	await expect(pane).toContainText('2 of 4');
	await ada.press('Escape');
	await expect(pane).toBeHidden();
	// The hit stays selected when the pane closes. The arrow goes to its end, so "!" follows the
	// word and doesn't replace it.
	await ada.press('ArrowRight');
	await ada.type('!');
	await expect.poll(server.text).toBe('More tea, tea! and tea\nno tea');
});

test('notes are written below a slide, and who else is there sees them', async ({
	page,
	server,
	browser,
}) => {
	await server.write('# One\n--- notes\nHello\n---\n# Two', 'talk.slides');
	const ada = new Person(page, server);
	await ada.open('talk.slides');
	// Ben's page is made here and not by the page fixture, so the test closes it itself at the
	// end.
	const ben = new Person(await browser.newPage(), server);
	await ben.open('talk.slides', 'Ben');
	const notesOf = ({ page }: Person) => page.getByRole('textbox', { name: 'Notes' });
	for (const { page } of [ada, ben]) {
		// It comes with the ribbon.
		await expect(page.getByRole('button', { name: 'Sidebar' })).toBeVisible();
		await dispatch(page, 'notespanelbottom');
	}
	await notesOf(ada).click();
	await ada.press('Control+End');
	await ada.type(' all');
	await expect(notesOf(ben)).toHaveText('Hello all');
	await ada.press('Control+a');
	await page.getByRole('button', { name: 'Bold' }).first().click();
	await expect.poll(() => server.read('talk.slides')).toContain('<b>Hello all</b>');
	expect(await accessibilityFindings(page)).toEqual([]);

	// Escape leaves the notes first, so that PageDown turns to the second slide. That one has no
	// notes yet and shows the prompt.
	await ada.press('Escape', 'PageDown');
	await expect(notesOf(ada)).toHaveText('Write notes for the speaker');
	await notesOf(ada).click();
	await ada.type('Bye');
	// The end of the pattern is the end of the file: "Bye" belongs to the second slide and has
	// replaced the prompt.
	await expect.poll(() => server.read('talk.slides')).toMatch(/Two\n--- notes\nBye$/);
	await page.reload();
	await expect(notesOf(ada)).toHaveText('Hello all');
	await notesOf(ada).click();
	// The cursor is put at the end before the server stops. The "!" typed after the restart shows
	// that the place was kept.
	await ada.press('Control+End');
	await ada.settled();
	await server.stop();
	// The page must have noticed the loss before the server starts again. Otherwise the check that
	// the message is hidden could pass too early.
	await expect(page.getByText('Reconnecting')).toBeVisible();
	await server.start();
	await expect(page.getByText('Reconnecting')).toBeHidden();
	// The new server takes keys for the slide's, until the page says that somebody is at the notes.
	await expect(notesOf(ada)).toBeFocused();
	await ada.type('!');
	await expect(notesOf(ada)).toHaveText('Hello all!');
	await dispatch(page, 'notespanelhidden');
	await expect(notesOf(ada)).toBeHidden();
	await ben.page.close();
});

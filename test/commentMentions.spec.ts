/** Comments mention people whom the host page knows. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';
import { HostPage } from './hostPage';

test('an at sign and some letters offer people, and the writer never leaves the comment', async ({
	page,
	server,
	join,
}) => {
	await server.write('A good word');
	const { editor } = await HostPage.open(page, server.pageOf('notes.txt'));
	const bob = await join('Bob');
	// Keys go to whatever has the focus, so if the list of people took it, letters would be
	// lacking in the comment.
	const { keyboard } = page;
	const box = editor.getByRole('textbox', { name: 'Edit comment' });
	const people = editor.getByRole('listbox', { name: 'People' }).getByRole('option');

	await editor.locator('#document-canvas').click();
	await keyboard.press('Control+Alt+c');
	await expect(box).toBeFocused();
	await keyboard.type('Ask me@a or @a');
	// The at sign in “me@a” follows a letter and stays plain text, while the second one opens the
	// list. “Bella” shows that the letter need not begin a name, and “<b>” that names are shown as
	// they are.
	await expect(people).toHaveText(['Ada', 'Amelia <b>', 'Anna Maria', 'Bella']);
	expect(await accessibilityFindings(page)).toEqual([]);
	await keyboard.press('Escape');
	await expect(people.first()).toBeHidden();
	await expect(box).toBeFocused();
	await keyboard.type('m');
	await expect(people).toHaveText(['Amelia <b>']);
	await keyboard.press('Enter');
	await keyboard.type('and @an');
	await expect(people).toHaveText(['Anna Maria']);
	await people.click();
	await keyboard.type('today');
	await keyboard.press('Control+Enter');

	const comment = bob.page.locator('.vexa-annotation-content');
	// “and” and “today” were typed without a space before them, so choosing a person, by key or by
	// click, adds one behind the name.
	await expect(comment).toHaveText('Ask me@a or @Amelia <b> and @Anna Maria today');
	await expect(comment.getByRole('link', { name: '@Anna Maria' })).toHaveAttribute(
		'href',
		'https://people.example/Anna',
	);
	await expect(comment.getByRole('link', { name: '@Anna Maria' })).toHaveAttribute('target', '_blank');
});

/** What people see of the comments: all or none, without the resolved ones, and those of the slide in view. */

import { dispatch, expect, Person, test } from './editor';

/**
 * Cards can be hidden and still be on the page. Only visible ones are counted, so a count of 0
 * means that none can be seen.
 */
const cards = ({ page }: Person) => page.locator('.vexa-annotation-content:visible');

async function comment(person: Person, text: string): Promise<void> {
	const box = person.page.getByRole('textbox', { name: 'Edit comment' });
	await person.press('Control+Alt+c');
	await expect(box).toBeFocused();
	await person.type(text);
	await person.press('Control+Enter');
	// Where there is no room for the card, only a face stays.
	await expect(box).toBeHidden();
}

test('resolved comments step aside, the keyboard goes on at the next one, and all can be hidden', async ({
	open,
}) => {
	const ada = await open('First line\nSecond line\n');
	const { page } = ada;
	await comment(ada, 'One');
	// The second comment sits a line lower, which gives the two a fixed order: “One” before “Two”.
	await ada.press('ArrowDown');
	await comment(ada, 'Two');
	// The command is a switch: here it turns resolved comments off, and the same command at the
	// end turns them on again.
	await dispatch(page, '.vyx:ShowResolvedAnnotations');

	await ada.press('Control+Home');
	await ada.settled();
	// F6 goes to the first card, and Shift+Tab and Enter then open its menu, all without the
	// mouse.
	await ada.press('F6', 'Shift+Tab', 'Enter');
	await page.getByRole('option', { name: 'Resolve', exact: true }).press('Enter');
	await expect(cards(ada)).toHaveText(['Two']);
	// The card that had the focus is gone from view. Without passing it on, the keyboard would
	// have no place among the comments.
	await expect(cards(ada)).toBeFocused();

	await dispatch(page, 'showannotations');
	await expect(cards(ada)).toHaveCount(0);
	await ada.type('Ada ');
	// Whoever asks for the resolved ones has all of them.
	await dispatch(page, '.vyx:ShowResolvedAnnotations');
	await expect(cards(ada)).toHaveText(['One', 'Two']);
});

test('the navigator leads from one comment to the other', async ({ open }) => {
	const ada = await open('First line\nSecond line\n');
	const { page } = ada;
	await comment(ada, 'One');
	await ada.press('ArrowDown');
	await comment(ada, 'Two & three');
	const card = (text: string) => page.locator('.vexa-annotation', { hasText: text });
	await card('Two').getByRole('button', { name: 'Open menu' }).click();
	await page.getByRole('option', { name: 'Show in navigator' }).click();
	const rows = page.getByRole('treeitem');
	// A row is made of author and text. The ampersand must appear as itself and not in its escaped
	// form.
	await expect(rows.filter({ hasText: 'UserA: Two & three' })).toHaveAttribute('aria-selected', 'true');
	await rows.filter({ hasText: 'UserA: One' }).click();
	// Choosing a row moves the focus into the card of that comment, so its writer can go on from
	// there with the keyboard.
	await expect(card('One').getByRole('button', { name: 'Edit comment' })).toBeFocused();
});

test('buttons and keys lead to the slides that have comments', async ({ page, server }) => {
	const ada = new Person(page, server);
	await ada.open('deck.slides');
	await comment(ada, 'On the first');
	await ada.press('PageDown', 'PageDown');
	await expect(page.getByRole('button', { name: 'Slide 3 of 5' })).toBeVisible();
	// The comment of slide 1 still exists, but slide 3 is in view.
	await expect(cards(ada)).toHaveCount(0);
	await comment(ada, 'On the third');
	// Slide 2 has no comments, so one click leads from slide 3 to slide 1.
	await page.getByRole('button', { name: 'Previous slide with comments' }).click();
	await expect(page.getByRole('button', { name: 'Slide 1 of 5' })).toBeVisible();
	await ada.press('F6');
	await expect(cards(ada)).toHaveText(['On the first']);
	await expect(cards(ada)).toBeFocused();
	// There is no further comment on slide 1, so the arrow has to turn to slide 3 to reach the
	// next.
	await ada.press('ArrowDown');
	await expect(cards(ada)).toHaveText(['On the third']);
	await expect(cards(ada)).toBeFocused();
});

test('a comment that was removed while changes were recorded hides with the changes', async ({
	page,
	open,
}) => {
	const lists: string[] = [];
	// Does nothing until the page connects; from then on it speaks to the page in the server's
	// place.
	let tell = (_line: string) => {};
	await page.routeWebSocket(/ws/, (client) => {
		const server = client.connectToServer();
		tell = (line) => client.send(line);
		// Once messages of the page are handled here they are no longer passed on by themselves,
		// so each one is sent to the server by hand. The other direction has no handler and still
		// flows by itself.
		client.onMessage((line) => {
			if (String(line).startsWith('commandvalues command=.vyx:ViewAnnotations')) lists.push(String(line));
			server.send(line);
		});
	});
	const ada = await open('First line\nSecond line\n');
	await comment(ada, 'One');
	await ada.press('ArrowDown');
	await comment(ada, 'Two');
	// Two menus mean that both comments are in place before the next message refers to one by its
	// id.
	await expect(page.getByRole('button', { name: 'Open menu' })).toHaveCount(2);
	// Only the page hears this. The server still has the comment, so any list it sends later will
	// contain “One” as before.
	tell('comment: {"comment":{"id":"1","action":"RedlinedDeletion"}}');
	await expect(page.getByRole('article').first()).toContainText('Removed');

	await dispatch(page, '.vyx:ShowTrackedChanges');
	// With changes hidden, the comment marked as removed goes too, and the other stays.
	await expect(cards(ada)).toHaveText(['Two']);
	// It may be there again, or gone for good.
	const known = lists.length;
	await dispatch(page, '.vyx:RejectAllTrackedChanges');
	// The number was taken before the command, so a higher one proves that the page asked for the
	// list again and didn't rely on what it knew.
	await expect.poll(() => lists.length).toBeGreaterThan(known);
	await dispatch(page, '.vyx:ShowTrackedChanges');
	// The fresh list from the server has “One” without the mark, so it is back as an ordinary
	// comment.
	await expect(cards(ada)).toHaveText(['One', 'Two']);
	await expect(page.getByText('Removed')).toHaveCount(0);
});

test('the host has one picture for all comments, and keeps people from settling changes', async ({
	page,
	server,
}) => {
	// A data URL carries the picture in itself, so no request is needed to show it.
	const picture = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==';
	await page.routeWebSocket(/ws/, (client) => {
		client.connectToServer().onMessage((line) => {
			// Captures what follows the opening brace. The two properties are put in front and the
			// rest, with its closing brace, behind: {a} becomes {own,a}. That needs at least one
			// property in the original; other lines pass unchanged.
			const properties = /^wopiprops: \{(.*)/s.exec(String(line))?.[1];
			const own = `"CommentAvatarUrl":"${picture}","HideChangeTrackingControls":true`;
			client.send(properties ? `wopiprops: {${own},${properties}` : line);
		});
	});
	await new Person(page, server).open('review.txt');
	const card = page.getByRole('article').first();
	await expect(card.locator('.user-avatar img')).toHaveAttribute('src', picture);
	// With the controls for changes turned off, a single button is left in the card.
	await expect(card.getByRole('button')).toHaveCount(1);
});

import { accessibilityFindings } from './accessibility';
import { dispatch, expect, test } from './editor';

test('a window stays open beside the text, and counts its words while two people write', async ({
	server,
	open,
	join,
}) => {
	const anna = await open('one two three');
	const ben = await join('Ben');
	await dispatch(anna.page, '.vyx:WordCountDialog');
	const dialog = anna.page.getByRole('dialog', { name: 'Word Count' });
	await expect(dialog).toContainText('3 / 13');
	await ben.type('zero ');
	await expect(dialog).toContainText('4 / 18');
	await expect(dialog.getByRole('button', { name: 'Close' }).last()).toBeFocused();

	await anna.press('Enter');
	await expect(dialog).toBeHidden();
	await anna.type('minus ');
	await expect.poll(server.text).toBe('minus zero one two three');
});

test('every widget can be seen in one window, and nobody is shut out', async ({ open }) => {
	const { page } = await open('text');
	await dispatch(page, '.vyx:WidgetTestDialog');
	const topics = page.locator('#topics > [role="tablist"] > [role="tab"]');
	await expect(topics.first()).toBeVisible();
	for (const topic of await topics.all()) {
		await topic.click();
		expect(await accessibilityFindings(page), (await topic.textContent())!).toEqual([]);
	}
});

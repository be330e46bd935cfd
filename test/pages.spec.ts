/** The pages that people choose for a text. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

test('one turns the pages and narrows their margins by keys, and the other sees it until it is undone', async ({
	server,
	open,
	join,
}) => {
	const ada = await open('one two');
	const ben = await join('Ben');
	const focused = ada.page.locator(':focus');
	// Heights don't tell: what Ben reads stays where it is on his screen.
	const column = async () => (await ben.caret()).x;

	// The keys lead to the orientations, and the focus starts on the one in force.
	await ada.press('Alt', 'p', 'o', 'i');
	await expect(focused).toHaveText('Portrait');
	expect(await accessibilityFindings(ada.page)).toEqual([]);
	await ada.press('ArrowDown', 'Enter');
	await expect.poll(server.text).toContain('landscape=1');
	// Measured only after the pages are turned, so that the difference below comes from the
	// margins alone.
	const before = await column();
	await ada.page.getByRole('button', { name: 'Margin' }).click();
	expect(await accessibilityFindings(ada.page)).toEqual([]);
	// Two steps down is "Narrow", as the reopened list confirms. The text then begins nearer to
	// the edge, which moves Ben's caret to the left.
	await ada.press('ArrowDown', 'ArrowDown', 'Enter');
	await expect.poll(column).toBeLessThan(before - 20);

	await ada.page.getByRole('button', { name: 'Margin' }).click();
	await expect(focused).toContainText('Narrow');
	await expect(focused).toHaveClass(/checked/);
	await ada.press('Escape');
	// The undo is a key for the document, so the focus has to be back there first.
	await expect(focused).toHaveAttribute('aria-label', 'Document text');
	// Each undo takes back one choice: first the margins, with the pages still turned, then the
	// orientation, which leaves the bare text.
	await ada.press('Control+z');
	await expect.poll(column).toBe(before);
	await expect.poll(server.text).toContain('landscape=1');
	await ada.press('Control+z');
	await expect.poll(server.text).toBe('one two');
});

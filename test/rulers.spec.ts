/** The rulers around the pages of a text. */

import { accessibilityFindings } from './accessibility';
import { expect, test } from './editor';

// Ada works the rulers while Ben's caret, in the same line, shows through its x position how far
// the text has moved on his page. Each change is checked in the stored text before the next
// begins, since later steps start from the text that the earlier ones leave.
test('one moves indents, margins and tab stops by keys and by the mouse, and the other sees it', async ({
	server,
	open,
	join,
}) => {
	const ada = await open('one\ttwo');
	const ben = await join('Ben');
	const marker = (name: string) => ada.page.getByRole('slider', { name, exact: true });
	const column = async () => (await ben.caret()).x;
	const before = await column();
	await ada.press('Control+Shift+R');
	await expect(marker('Left indent')).toBeVisible();
	expect(await accessibilityFindings(ada.page)).toEqual([]);

	await marker('Left indent').focus();
	await ada.press('ArrowRight', 'ArrowRight');
	await expect(marker('Left indent')).toHaveAttribute('aria-valuetext', '0.13"');
	await expect.poll(column).toBeGreaterThan(before + 5);
	// Somebody else's edit doesn't take the keyboard away.
	await ben.type('x');
	await expect.poll(server.text).toBe('<p left=318>xone\ttwo');
	await expect(marker('Left indent')).toBeFocused();
	// Escape leaves the ruler first. The two undos then take back the two arrow presses, while
	// Ben's "x" stays.
	await ada.press('Escape', 'Control+z');
	await ada.press('Control+z');
	await expect.poll(server.text).toBe('xone\ttwo');
	// Tab stops count from the indent: the ruler has to show it first.
	await expect(marker('Left indent')).toHaveAttribute('aria-valuenow', '0');

	const scale = (await ada.page.getByRole('group', { name: 'Horizontal ruler' }).boundingBox())!;
	const [x, y] = [scale.x + scale.width / 2, scale.y + scale.height / 2];
	await ada.page.mouse.click(x, y);
	await expect.poll(server.text).toMatch(/^<p tabs=\d+>xone/);
	// Pulled 200 pixels down, off the ruler, the tab stop is removed.
	await ada.page.mouse.move(x, y);
	await ada.page.mouse.down();
	await ada.page.mouse.move(x, y + 200);
	await ada.page.mouse.up();
	await expect.poll(server.text).toBe('xone\ttwo');

	const margin = (await marker('Top margin').boundingBox())!;
	await ada.page.mouse.move(margin.x + 4, margin.y + 4);
	await ada.page.mouse.down();
	// From 4 pixels below the marker's top edge to 30 above it, the margin is drawn 34 pixels up.
	await ada.page.mouse.move(margin.x + 4, margin.y - 30);
	await ada.page.mouse.up();
	await expect.poll(server.text).toMatch(/^<page .*upper=1\d\d\d /);
	// After the drag, typing goes to the caret in the text again, without a click there.
	await ada.type('y');
	await expect.poll(server.text).toContain('yxone\ttwo');

	// The rulers stay switched on across a reload, until the same keys hide them.
	await ada.page.reload();
	await expect(marker('Left indent')).toBeVisible();
	await ada.press('Control+Shift+R');
	await expect(marker('Left indent')).toBeHidden();
});

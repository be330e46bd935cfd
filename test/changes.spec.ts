/** Recorded changes: the ways to look at them, and what becomes of them. */

import type { Page } from '@playwright/test';
import type { app as clientState } from '../src/core/app';
import { dispatch, expect, test } from './editor';

declare const app: typeof clientState;

/**
 * These names serve both as actions to dispatch and as items whose state is asked for.
 */
const views = ['inline', 'sidebyside', 'hidden'].map((view) => `viewchanges-${view}`);

/** What the engine says of them. */
const SHOWN = '.vyx:ShowTrackedChanges';

/** The choices that buttons and menus show as made. */
const chosen = (page: Page) =>
	page.evaluate(
		(names) => names.filter((name) => app.map.stateChangeHandler.getItemValue(name) === 'true'),
		['multipageview', 'comparechanges', SHOWN, ...views],
	);

test('recorded changes are looked at from all sides, then accepted and rejected', async ({
	page,
	open,
	server,
}) => {
	const recorded = 'one <del>two</del><ins>2</ins> three';
	const ada = await open(recorded);
	// Each row lists everything that is chosen after the action, so a choice left over from the
	// row before fails the test. The names stand in the order that `chosen` asks for them, as the
	// comparison minds the order. Hiding the changes, for example, leaves a single name.
	const steps: [action: string, chosen: string[]][] = [
		['multipageview', ['multipageview', SHOWN, 'viewchanges-inline']],
		['viewchanges-sidebyside', ['comparechanges', SHOWN, 'viewchanges-sidebyside']],
		['viewchanges-hidden', ['viewchanges-hidden']],
		['viewchanges-inline', [SHOWN, 'viewchanges-inline']],
	];
	for (const [action, names] of steps) {
		await dispatch(page, action);
		await expect.poll(() => chosen(page)).toEqual(names);
	}

	// The first one goes to the first change.
	await dispatch(page, 'acceptTrackedChangeToNext');
	// Accepting the deletion removes "two" and moves on to the insertion, which is why the
	// rejection below meets the "2". Both blanks around it remain.
	await dispatch(page, 'acceptTrackedChangeToNext');
	await expect.poll(server.text).toBe('one <ins>2</ins> three');
	await dispatch(page, 'rejectTrackedChangeToNext');
	await expect.poll(server.text).toBe('one  three');
	// Each decision is undone by itself, and the recorded changes come back as such, not just
	// their text.
	await ada.press('Control+z', 'Control+z');
	await expect.poll(server.text).toBe(recorded);
});

test('each recorded change has its card, which the caret finds', async ({ page, open, server }) => {
	const ada = await open('one <del>two</del><ins>2</ins> three');
	const card = (text: string) => page.locator('.vexa-annotation', { hasText: text });
	await expect(card('Inserted “2”')).toBeVisible();
	// The second key stops in front of "two", the third goes one letter into it, so the caret is
	// inside the deletion.
	await ada.press('Home', 'Control+ArrowRight', 'ArrowRight');
	await expect(card('Deleted “two”')).toHaveClass(/annotation-active/);
	await ada.press('End');
	await expect(card('Deleted “two”')).not.toHaveClass(/annotation-active/);
	const reject = card('Inserted “2”').getByRole('button', { name: 'Reject change' });
	// Who may only read gets no button to decide with. The right to edit is given back before the
	// button is pressed.
	await page.evaluate(() => app.map.setPermission('readonly'));
	await expect(reject).toBeHidden();
	await page.evaluate(() => app.map.setPermission('edit'));
	await reject.click();
	// Rejecting an insertion takes its text away, while the deletion beside it stays undecided.
	await expect.poll(server.text).toBe('one <del>two</del> three');
	// The caret was left at the end of the line, and the keyboard belongs to the text again after
	// the press in the card.
	await ada.type('!');
	await expect.poll(server.text).toBe('one <del>two</del> three!');

	// With no room beside the page it would cover what is written.
	const faces = page.locator('.annotation-column.collapsed');
	await page.setViewportSize({ width: 700, height: 600 });
	await expect(faces).toBeAttached();
	await ada.press('Home', 'Control+ArrowRight', 'ArrowRight');
	// A count of zero is true at once, even before the page has reacted to the caret. Waiting
	// first gives a card the time to open if it were going to.
	await ada.settled();
	await expect(page.locator('.annotation-active')).toHaveCount(0);
});

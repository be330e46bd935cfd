/*
 * Checks the page setup by itself: choices go in, and a page in twips or a stored line comes out.
 */
import { expect, test } from 'vitest';
import { Paper } from '../../src/protocol/papers';
import { PageSetup, readPageSetup } from './pageSetup';

test('chosen pages are stored with the text, and an undone choice no longer counts', () => {
	const setup = new PageSetup();
	const [turning, margins] = [{}, { undone: false }];
	setup.choose(turning, { landscape: 1, paper: Paper.PAPER_A4 });
	setup.choose(margins, { left: 1270, right: 1270 });
	const { setup: stored, text } = readPageSetup(`${setup.write()}one\n`);
	expect(text).toBe('one\n');
	expect(stored.page).toEqual(setup.page);
	// A4 on its side is 297 mm or 16838 twips wide. Margins of 12.7 mm are 720, so the text ends
	// at 16838 - 720 = 16118.
	expect(stored.page).toMatchObject({ width: 16838, height: 11906, text: { left: 720, right: 16118 } });
	margins.undone = true;
	expect(setup.page.text.left).toBe(1440);
	expect(readPageSetup('<page of a book>\n').text).toBe('<page of a book>\n');
});

test('an envelope keeps room for text however wide its margins are', () => {
	const setup = new PageSetup();
	// The paper is 5221 twips wide and the margins want 2880 each, so both shrink to about 1890.
	setup.choose({}, { paper: Paper.PAPER_ENV_PERSONAL, left: 5080, right: 5080 });
	const { left, right } = setup.page.text;
	expect(right - left).toBeGreaterThanOrEqual(1440);
});

/** Slides are put in order in their list, by mouse, by keys and by touch, while somebody else is at it. */

import type { Locator, Page } from '@playwright/test';
import { dispatch, expect, Person, test } from './editor';

const DECK = 'deck.slides';
/**
 * The slides are named a to f, and sections begin at index 0 and 3. The first header reads "---
 * section=Start name=a", and the whole deck gives "|abc|def" in the notation of the tests.
 */
const SLIDES = Array.from({ length: 6 }, (_, i) => {
	const section = { 0: ' section=Start', 3: ' section=End' }[i] ?? '';
	return `---${section} name=${'abcdef'[i]}\n# Slide ${i}`;
}).join('\n');

/** The names of the slides, with a line where a section begins. */
const order = ({ page }: Person) =>
	page.locator('#slide-sorter').evaluate((list) => {
		// The query returns headers and pictures in the order of the document, which is what makes
		// the result an order. Entries without height, such as those of a folded section, are then
		// left out.
		const visible = [...list.querySelectorAll<HTMLElement>('.slide-section-header, .preview-img')];
		// The name is the first letter after the comma in the alternative text of a picture. A
		// header has no such text and becomes a line.
		return visible
			.filter(({ offsetHeight }) => offsetHeight)
			.map((element) => /, (\w)/.exec((element as HTMLImageElement).alt ?? '')?.[1] ?? '|')
			.join('');
	});

const slide = (page: Page, name: string) => page.getByRole('option', { name: `, ${name}` });

/** To the upper or the lower end of another one. The layout changes under the pointer, which then moves once more. */
async function drag(page: Page, from: Locator, to: Locator, end: 'above' | 'below'): Promise<void> {
	await from.hover();
	await page.mouse.down();
	const list = page.locator('#slide-sorter');
	const place = async () => {
		// The place is measured anew on each call, since the list shifts during a drag. Two pixels
		// inside the edge are still on the target but clearly in its upper or lower end.
		const { x, y, height } = (await to.boundingBox())!;
		return [x + 40, end === 'above' ? y + 2 : y + height - 2] as const;
	};
	// The pointer moves twice, by one pixel the second time, so that the list gets another event
	// after its layout has changed. It has arrived when the target kept its height on the page and
	// the list is in its dragging state.
	const isThere = async () => {
		const [x, y] = await place();
		await page.mouse.move(x, y);
		await page.mouse.move(x + 1, y);
		const [, now] = await place();
		return now === y && (await list.getAttribute('class'))?.includes('dragging-slide');
	};
	// The first success may come before the list has reacted to the pointer, so the target must be
	// found at rest a second time before the button is released.
	await expect.poll(isThere, { intervals: [200] }).toBe(true);
	await expect.poll(isThere, { intervals: [200] }).toBe(true);
	await page.mouse.up();
}

test('slides and whole sections go where they are dragged, also while others add slides', async ({
	page,
	browser,
	server,
}) => {
	await server.write(SLIDES, DECK);
	const ada = new Person(page, server);
	await ada.open(DECK, 'Ada');
	// A context of his own keeps Ben's storage and session apart from Ada's.
	const ben = new Person(await (await browser.newContext()).newPage(), server);
	await ben.open(DECK, 'Ben');
	const everybodySees = async (expected: string) => {
		for (const person of [ada, ben]) await expect.poll(() => order(person)).toBe(expected);
	};
	const header = (name: string) => page.locator('.slide-section-header', { hasText: name });

	// Above the header of End still belongs to Start, so e becomes the last slide of that section.
	await drag(page, slide(page, 'e'), header('End'), 'above');
	await everybodySees('|abce|df');
	await slide(page, 'a').click();
	await slide(page, 'c').click({ modifiers: ['Shift'] });
	// With a to c selected, dragging b takes all three along in their order. They land below the
	// header of End, and e stays alone in Start.
	await drag(page, slide(page, 'b'), slide(page, 'd'), 'above');
	await everybodySees('|e|abcdf');
	// A header carries its whole section: End goes above Start with all of its five slides.
	await drag(page, header('End'), header('Start'), 'above');
	await everybodySees('|abcdf|e');
	// Two steps back undo the move of the section and that of the three slides, but not the first
	// drag of e.
	await ada.press('Control+z', 'Control+z');
	await everybodySees('|abce|df');

	// A slide more takes what is dragged back to its place.
	await slide(page, 'b').hover();
	// The button stays down while Ben adds a slide. The drag has to end by itself, and the release
	// that follows must not move anything, so the order is the old one once Ben's slide is gone
	// again.
	await page.mouse.down();
	await slide(page, 'e').hover();
	await expect(page.locator('.dragging-slide')).toBeVisible();
	await slide(ben.page, 'f').click();
	await ben.press('Enter');
	await expect(page.getByRole('option')).toHaveCount(7);
	await expect(page.locator('.dragging-slide')).toHaveCount(0);
	await page.mouse.up();
	await ben.press('Control+z');
	await everybodySees('|abce|df');
});

test('slides go from place to place by keys as fast as these are pressed, and past the headers of sections', async ({
	page,
	server,
}) => {
	await server.write(SLIDES, DECK);
	const ada = new Person(page, server);
	await ada.open(DECK, 'Ada');
	await slide(page, 'b').click();
	// From "|abc|def" the steps give "|acb|def", "|ac|bdef", "|ac|dbef" and "|ac|debf". Passing a
	// header takes a press of its own, which changes the section and not the order of the slides.
	await ada.press(...Array(4).fill('Control+ArrowDown'));
	// The order is read once and not polled: the list has to show all four moves right after the
	// keys.
	expect(await order(ada)).toBe('|ac|debf');
	await ada.settled();
	await expect(slide(page, 'b')).toBeFocused();
	// Nothing but the text of e may stand between the two headers, so b follows it directly in the
	// file, too.
	await expect.poll(() => server.read(DECK)).toMatch(/name=e\n[^-]*--- name=b\n/);
	// The way back is the same: before d and e it takes two presses, and the third crosses the
	// header into Start.
	await ada.press('Control+ArrowUp', 'Control+ArrowUp', 'Control+ArrowUp');
	await expect.poll(() => order(ada)).toBe('|acb|def');
	// A single undo takes back the last press alone, so b is behind the header again and not where
	// the three presses began.
	await ada.press('Control+z');
	await expect.poll(() => order(ada)).toBe('|ac|bdef');
});

test('slides of another presentation come in where they are dropped, and those of another page never', async ({
	page,
	server,
}) => {
	await server.write(SLIDES, DECK);
	await server.write('--- name=x\n# New\n--- name=y\n# Newer', 'other.slides');
	const ada = new Person(page, server);
	await ada.open(DECK, 'Ada');
	await dispatch(page, 'importslides');
	const pane = page.getByRole('region', { name: 'Import slides' });
	await pane.getByRole('button', { name: 'other.slides' }).first().click();
	const picture = pane.getByRole('option', { name: 'Slide 2, y' });
	// The picture comes from the pane and not from the list, but the list takes it by the same
	// drag. It lands below the header, as the first slide of End.
	await drag(page, picture, slide(page, 'd'), 'above');
	await expect.poll(() => order(ada)).toBe('|abc|ydef');
	// As a drag from elsewhere looks.
	const isTaken = await page.locator('#slide-sorter').evaluate((list) => {
		// The event carries import data, but no drag was begun in the pane of this page. That data
		// alone must not be enough for the list to take it.
		const dataTransfer = new DataTransfer();
		dataTransfer.setData('application/x-vexa-slide-import', '{"slides":[0]}');
		list.dispatchEvent(new DragEvent('dragover', { dataTransfer, bubbles: true, cancelable: true }));
		// Listeners run before dispatchEvent returns, so the class can be read right away.
		return list.classList.contains('dragging-slide');
	});
	expect(isTaken).toBe(false);
});

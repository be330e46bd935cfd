/** A form on a slide is filled in where it stands, by somebody who draws the slide from its objects. */

import type { ControlFields } from '../server/objects/fields';
import { tellViews } from '../server/reports';
import type { SlidesDocument } from '../server/slides/SlidesDocument';
import type { AppState } from '../src/core/app';
import { accessibilityFindings } from './accessibility';
import { dispatch, expect, Person, type Server, test } from './editor';

const FORM = 'form.slides';

/** The control on the first slide that has the name. */
function controlIn(server: Server, name: string) {
	// The server runs within reach of the test, so its own document can be read and changed
	// without a page.
	const deck = server.documentAt(FORM) as SlidesDocument;
	const page = deck.slides[0].objects;
	// A label may carry the same words as the field that it belongs to, so labels are left out.
	const object = page.objects.find(
		({ fields: { control } }) => control?.kind !== 'label' && [control?.label, control?.name].includes(name),
	)!;
	return {
		// Read anew each time, because `change` puts a new object in the place of the old values.
		get values(): ControlFields {
			return object.fields.control!;
		},
		/** As if somebody else had done it. */
		change(values: ControlFields, dx = 0): void {
			// Only the shift across grows by `dx`. Values that aren't given stay as they were.
			const [a, b, c, d, x, y] = object.fields.transform!;
			const transform = [a, b, c, d, x + dx, y];
			page.change({}, object, { transform, control: { ...object.fields.control, ...values } });
			tellViews(deck, [...deck.views.values()][0], false);
		},
	};
}

test('a form is filled in with the keyboard alone, while others change it and the line drops', async ({
	page,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open(FORM, 'Ada');
	const name = page.getByRole('textbox', { name: 'Name', exact: true });
	// The form asks for it.
	await expect(name).toBeFocused();
	// The control is looked up again on each try, so this also works after the server has begun
	// anew with other objects.
	const stateOf = (control: string) => expect.poll(() => controlIn(server, control).values);

	// Somebody moves the field and writes in it, while it is half filled in.
	await ada.type('Ada Lo');
	// Kept from before the move, to see on the screen when the change has arrived.
	const { x } = (await name.boundingBox())!;
	// Two kinds of change come at once: the text "Nobody" has to give way to what Ada is typing,
	// while the colour and the new place are taken over.
	controlIn(server, 'Name').change({ text: 'Nobody', background: '#ffffe0' }, 300);
	await expect.poll(async () => (await name.boundingBox())!.x).toBeGreaterThan(x + 10);
	await ada.type('ve');
	const zoom = () => page.evaluate(() => (window as unknown as { app: AppState }).app.map.getZoom());
	const before = await zoom();
	await name.hover();
	await page.keyboard.down('Control');
	await page.mouse.wheel(0, -120);
	await page.keyboard.up('Control');
	await ada.type('la');
	await expect.poll(zoom).not.toBe(before);
	// The last letters and the Tab that hands the text over come right after the connection is
	// closed. In all, "Ada Lo", "ve", "la" and "ce" have to come together as one name.
	await page.evaluate(() => (window as unknown as { app: AppState }).app.socket._connection?.close(4001));
	await ada.type('ce');
	await ada.press('Tab');
	await stateOf('Name').toMatchObject({ text: 'Ada Lovelace', background: '#ffffe0' });
	await expect(name).toHaveValue('Ada Lovelace');

	// What the engine doesn't take comes back as it was. Each press of a key counts, however fast they come.
	await ada.type('11x');
	await ada.press('ArrowUp', 'ArrowUp', 'Tab');
	await stateOf('Places').toMatchObject({ text: '12' });
	await ada.press('Control+a');
	await ada.type('12,5');
	await ada.press('Enter', 'Tab', 'Alt+ArrowDown');
	// The engine gives the amount its own form: "12,5" becomes $12.50.
	await stateOf('Donation').toMatchObject({ text: '$12.50' });
	await expect(page.locator('calendar-month')).toBeFocused();
	expect(await accessibilityFindings(page)).toEqual([]);
	// One day on in the calendar, and Enter takes it. The date is kept in two forms, one for the
	// engine and one as it is shown, and the focus goes back to the field.
	await ada.press('ArrowRight', 'Enter');
	await stateOf('Day').toMatchObject({ date: '2026-05-17', text: '05/17/2026' });
	await expect(page.getByRole('textbox', { name: 'Day' })).toBeFocused();
	await ada.press('Tab');
	// Four digits without a colon are enough for 10:45.
	await ada.type('1045');
	await ada.press('Tab', 'ArrowUp', 'Tab', 'Home');
	await stateOf('Arrival').toMatchObject({ time: '10:45:00' });
	await stateOf('Length of stay').toMatchObject({ text: '02:31' });
	await ada.type('12x34');
	await ada.press('Tab', 'Alt+ArrowDown', 'ArrowDown', 'ArrowDown');
	// The pattern of the field has a dash where the "x" was typed.
	await stateOf('Ticket').toMatchObject({ text: '12-34' });
	// The list is still open here, so it is looked over as well.
	expect(await accessibilityFindings(page)).toEqual([]);
	await ada.press('Enter', 'Tab');
	await stateOf('Coming from').toMatchObject({ text: 'Railway station' });
	await ada.type('555');
	await ada.press('Tab', 'Tab', 'ArrowDown', 'Tab');
	await stateOf('Meal').toMatchObject({ selected: [1] });
	await ada.press('Control+a');
	// The tag has to stay plain text, and Enter makes a new line in this field.
	await ada.type('<b>We\nbring');
	// What is saved has it, too.
	await ada.press('Control+s');
	await stateOf('Remarks').toMatchObject({ text: '<b>We\nbring' });
	await ada.press('Tab', 'Tab', 'Space', 'Tab', 'Space', 'Tab');
	await stateOf('Lift').toMatchObject({ state: 1 });
	await stateOf('Stairs').toMatchObject({ state: 0 });
	await stateOf('I have read the rules').toMatchObject({ state: 1 });
	// End leads to the last of the interests. Two steps and a page bring the lamp to 62, and two
	// steps up bring the floor from 3 to 5.
	await ada.press('End', 'Tab', 'ArrowRight', 'ArrowRight', 'PageDown', 'Tab', 'ArrowUp', 'ArrowUp', 'Tab');
	await stateOf('Interests').toMatchObject({ selected: [4] });
	await stateOf('Lamp').toMatchObject({ value: 62 });
	await stateOf('Floor').toMatchObject({ value: 5 });
	// Enter opens the choices of the picture, and the one that is taken removes the file.
	await ada.press('Enter', 'ArrowDown', 'ArrowDown', 'Enter');
	await expect.poll(() => controlIn(server, 'Your picture').values.file).toBeUndefined();

	// Round to the first one, out of the form, and back to where one was.
	await ada.press('Tab', 'Tab', 'Tab');
	await expect(name).toBeFocused();
	await ada.press('Tab', 'Escape');
	// Escape lets go of the whole form, not just of the one field.
	await expect(page.locator('.vector-form-controls :focus')).toHaveCount(0);
	await ada.press('F6');
	// The way back leads to the field that was left, not to the first one.
	await expect(page.getByRole('textbox', { name: 'Places' })).toBeFocused();
	await dispatch(page, 'toggledarktheme');
	expect(await accessibilityFindings(page)).toEqual([]);

	// A server that has begun anew calls the slide by another name.
	await ada.press('Control+a');
	// One digit before the server goes and one after it is back: the field has to keep the "1" and
	// the cursor behind it, to get "10".
	await ada.type('1');
	await server.stop();
	await expect(page.getByText('Reconnecting')).toBeVisible();
	await server.start();
	await expect(page.getByText('Reconnecting')).toBeHidden();
	await ada.type('0');
	await ada.settled();
	await ada.press('Enter');
	await stateOf('Places').toMatchObject({ text: '10' });

	// A slide that is left takes nothing with it.
	await ada.press('Control+a');
	await ada.type('7');
	// No key has ended the typing, so leaving the slide has to hand over the "7".
	await dispatch(page, 'nextpart');
	await stateOf('Places').toMatchObject({ text: '7' });
	await expect(name).toBeHidden();
});

test('with the mouse: quick clicks all count, and in design mode the controls are pictures', async ({
	page,
	server,
}) => {
	const ada = new Person(page, server);
	await ada.open(FORM, 'Ada');
	const stateOf = (control: string) => expect.poll(() => controlIn(server, control).values);
	const floor = (await page.getByRole('spinbutton', { name: 'Floor' }).boundingBox())!;
	// A quarter of the way down is the upper one of the two arrows. Three clicks bring the floor
	// from 3 to 6.
	for (let i = 0; i < 3; i++) await page.mouse.click(floor.x + floor.width / 2, floor.y + floor.height / 4);
	await stateOf('Floor').toMatchObject({ value: 6 });
	await page.getByText('I have read the rules').click();
	await stateOf('I have read the rules').toMatchObject({ state: 1 });
	const thumb = (await page
		.getByRole('scrollbar', { name: 'Lamp' })
		.locator('.vector-form-thumb')
		.boundingBox())!;
	await page.mouse.move(thumb.x + 4, thumb.y + 4);
	await page.mouse.down();
	// Far beyond the end of the bar, where the value stops at 100.
	await page.mouse.move(thumb.x + 400, thumb.y + 4, { steps: 3 });
	await page.mouse.up();
	await stateOf('Lamp').toMatchObject({ value: 100 });
	await page.getByText('Birds').click({ modifiers: ['Control'] });
	await page.getByText('Weather').click({ modifiers: ['Control'] });
	// With Control held the second click adds to the first one instead of taking its place.
	await stateOf('Interests').toMatchObject({ selected: [2, 3] });

	const { y, height } = (await ada.canvas.boundingBox())!;
	const ink = () => ada.ink(0, Math.min(height, 700 - y));
	// The controls are elements above the canvas, so this is the slide without them.
	const alone = await ink();
	await dispatch(page, 'switchcontroldesignmode');
	await expect(page.locator('.vector-form-control')).toHaveCount(0);
	// Now the canvas has to show the controls itself, which takes at least a fifth more ink.
	await expect.poll(ink).toBeGreaterThan(alone * 1.2);
	await dispatch(page, 'switchcontroldesignmode');
	await expect(page.getByRole('textbox', { name: 'Name', exact: true })).toBeFocused();
	// Exactly as before: nothing of the pictures may be left under the fields.
	await expect.poll(ink).toBe(alone);
});

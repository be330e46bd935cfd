/*
 * Runs the form controls of a page in a browser and checks both what stands in them and what is
 * sent to the server. beforeEach gives each test a new map, a new layer and an empty store of
 * models. A test fills the store with show, which hands the whole page to the layer, then works
 * the controls with clicks and keys and reads what went out with actions. answer plays the server:
 * it announces a change and then shows the new model. Reading actions empties the log, so every
 * expectation covers what was sent since the last reading.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../test/testMap';
import { vectorChanges } from '../../app/vector/VectorChangeListeners';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { app } from '../../core/app';
import type { FormControl } from '../../protocol/vectors/formControls';
import { makeElement } from './elements';
import { FormControlLayer } from './VectorFormControlLayer';
import { VectorFormControlRenderer } from './VectorFormControlRenderer';

let layer: FormControlLayer;
/**
 * The same array that the test map writes to, not a copy; actions empties it in place, so it must
 * not be replaced.
 */
let sent: string[];
/**
 * In order of insertion, which show also gives out as the order on the page.
 */
let models: Map<number, FormControl>;

beforeEach(() => {
	const opened = createTestMap();
	sent = opened.sent as string[];
	document.getElementById('document-container')!.innerHTML =
		'<div id="canvas-container"></div><canvas id="document-canvas"></canvas>';
	app.sectionContainer = { requestReDraw() {} } as unknown as typeof app.sectionContainer;
	vi.spyOn(opened.map, 'isEditMode').mockReturnValue(true);
	vi.spyOn(opened.map, 'focus').mockImplementation(() => {});
	// In design mode controls would be objects to edit; these tests need them live, so the state
	// is set before the layer is made.
	opened.map.stateChangeHandler.setItemValue('.vyx:SwitchControlDesignMode', 'false');
	layer = new FormControlLayer();
	models = new Map();
});

/**
 * The default matrix makes a control 3000 wide and 450 high at 1500, 3000. At the scale of 1/15
 * that is 200 by 30 pixels, 100 and 200 from the page's corner.
 */
const control = (model: Partial<FormControl>): FormControl => ({
	type: 'formControl',
	matrix: [3000, 0, 0, 450, 1500, 3000],
	...model,
});

/** As the page has them next; a control that isn't named stays as it is. */
function show(changed: Record<number, Partial<FormControl>> = {}, [x, y, scale] = [100, 50, 1 / 15]): void {
	// A named control is replaced, not merged: a property left out here is gone from the model,
	// even if an earlier call gave it.
	for (const [id, model] of Object.entries(changed)) models.set(Number(id), control(model));
	const objects = [...models].map(([id, model]) => [
		id,
		{ id, objectKind: 32, primitives: [{ type: 'group', children: [model] }] },
	]);
	const data = { partId: 'a', order: [...models.keys()], objects: new Map(objects as never) };
	layer.update(data as unknown as VectorPartData, x, y, scale);
}

/** The server's answer to what was done with the control. */
function answer(id: number, model: Partial<FormControl>): void {
	// The change has to be announced before the page data comes, so that the layer can count the
	// update as an answer and not as somebody else's change.
	vectorChanges.fire([id]);
	show({ [id]: model });
}

/**
 * Takes the lines out of the log and shortens them to the action and its value, which stays
 * URL-encoded: a comma reads %2C. An action without a value keeps the space after it, as in 'press
 * '.
 */
const actions = () => sent.splice(0).map((line) => /action=(.*)/.exec(line)?.[1].replace(' value=', ' '));
/**
 * Looked up anew at each call, because an update may put another element in the place of the old
 * one.
 */
const elementOf = (id: number) => layer._elements.get(id)!.element;
const inputOf = (id: number) => elementOf(id).querySelector('input')!;
/**
 * The click has to bubble, since many of the listeners sit on the wrapper and not on the widget
 * that is hit.
 */
const click = (target: Element, more: MouseEventInit = {}) =>
	target.dispatchEvent(new MouseEvent('click', { bubbles: true, ...more }));

test('a control lies where the page has it, at any resolution', () => {
	show({ 5: { kind: 'pushButton', label: 'Go' } });
	const { style } = elementOf(5);
	expect([style.left, style.top, style.transform]).toEqual(['200px', '250px', 'scale(1)']);
	vi.spyOn(app, 'dpiScale', 'get').mockReturnValue(2);
	show({}, [100, 50, 2 / 15]);
	// The device pixels are halved: (100 + 200) / 2 is 150 and (50 + 400) / 2 is 225. The style
	// was taken before the second show, so this also proves that the element was moved and not
	// made again.
	expect([style.left, style.top, style.transform]).toEqual(['150px', '225px', 'scale(1)']);
	// Puts the real dpiScale back; the spies of beforeEach go as well, but are set again for the
	// next test.
	vi.restoreAllMocks();
});

test('Tab goes by the numbers of the controls, and round', async () => {
	const field = { kind: 'textBox' } as const;
	show({
		1: { ...field, tabIndex: 3 },
		2: { ...field, tabIndex: 1, disabled: true },
		3: field,
		4: { ...field, tabIndex: 2, tabStop: false },
		5: { kind: 'label', label: 'None' },
		6: { ...field, tabIndex: 2 },
	});
	// Lower numbers come first, 4 and 6 share a number and keep their order on the page, and
	// controls without a number come last. Controls that can't take the focus are still in this
	// list.
	expect(layer._inTabOrder()).toEqual([2, 4, 6, 1, 3, 5]);
	// A control that is no tab stop can have the focus and be the start of the walk.
	inputOf(4).focus();
	const order: number[] = [];
	for (const keys of ['{Tab}', '{Tab}', '{Tab}', '{Tab}', '{Shift>}{Tab}{/Shift}']) {
		await userEvent.keyboard(keys);
		order.push([...models.keys()].find((id) => elementOf(id).contains(document.activeElement))!);
	}
	// From 4 it goes to 6, 1 and 3, then past the label 5, the disabled 2 and the skipped 4 back
	// to 6. Backwards from 6 the same three are passed over, which leads to 3.
	expect(order).toEqual([6, 1, 3, 6, 3]);
});

test('what is half typed outlives what others do, and the answer shows once nothing is underway', async () => {
	show({ 1: { kind: 'textBox', text: 'old' } });
	const field = inputOf(1);
	await userEvent.click(field);
	await userEvent.keyboard('{End}er');
	show({ 1: { kind: 'textBox', text: 'theirs', background: '#ffff00' } });
	// Being still connected matters as much as the text: a new element would lose the caret, even
	// though the background has changed.
	expect(field.isConnected && field.value).toBe('older');
	await userEvent.keyboard('{Enter} and{Enter}');
	expect(actions()).toEqual(['text older', 'text older%20and']);
	// The answer to the first one is older than what stands there.
	answer(1, { kind: 'textBox', text: 'OLDER' });
	expect(inputOf(1).value).toBe('older and');
	answer(1, { kind: 'textBox', text: 'OLDER AND' });
	expect([inputOf(1).value, document.activeElement === inputOf(1)]).toEqual(['OLDER AND', true]);
	// The caret is at the end, after all nine characters of the new text.
	expect(inputOf(1).selectionStart).toBe(9);

	// A text that the engine refuses stays until the field is left.
	await userEvent.keyboard('!{Enter}');
	answer(1, { kind: 'textBox', text: 'OLDER AND' });
	expect(inputOf(1).value).toBe('OLDER AND!');
	inputOf(1).blur();
	show();
	expect(inputOf(1).value).toBe('OLDER AND');
	// Leaving the field doesn't send the refused text a second time.
	expect(actions()).toEqual(['text OLDER%20AND!']);

	await userEvent.click(inputOf(1));
	await userEvent.keyboard('x{Escape}');
	// Escape puts the stored text back, and nothing is sent.
	expect([inputOf(1).value, actions()]).toEqual(['OLDER AND', []]);
	// A page that is left takes nothing with it.
	await userEvent.click(inputOf(1));
	await userEvent.keyboard('{Control>}a{/Control}last');
	// Without arguments there is no page: the open draft is sent first, then the elements go.
	layer.update();
	expect([actions(), layer._elements.size]).toEqual([['text last'], 0]);
});

// A field without seconds shows 09:15 for 09:15:37 and keeps the hidden 37 when it is changed. An
// emptied field sends an empty text, not a time.
test.each<[string, Partial<FormControl>, value: string, sent: string[]]>([
	['with seconds', { time: '14:30:00', seconds: true }, '14:45:00', ['time 14%3A45%3A00']],
	['without', { time: '09:15:37' }, '09:20', ['time 09%3A20%3A37']],
	['emptied', { time: '09:15:37' }, '', ['text ']],
	['unchanged', { time: '09:15:37' }, '09:15', []],
])('a time of day %s', (_, model, value, expected) => {
	show({ 1: { kind: 'timeField', ...model } });
	inputOf(1).focus();
	inputOf(1).value = value;
	inputOf(1).dispatchEvent(new Event('change', { bubbles: true }));
	// The browser reports a change for each part of a time that is set, so nothing may go out
	// until the field is left.
	expect(actions()).toEqual([]);
	inputOf(1).blur();
	expect(actions()).toEqual(expected);
});

test('quick steps go on from each other, within the bounds', () => {
	const steps = { value: 3, step: 2, min: 0, max: 6 };
	show({ 1: { kind: 'spinButton', vertical: true, ...steps }, 2: { kind: 'spinButton', ...steps } });
	for (const id of [1, 2]) {
		const [first, second] = elementOf(id).firstElementChild!.children;
		for (const arrow of [first, first, first, second]) click(arrow);
	}
	// Upright, the first arrow raises: 3, 5, 6, and the third click stays at 6 and sends nothing;
	// the second arrow then gives 4. Lying, the first arrow lowers: 1, 0, nothing, and the second
	// gives 2.
	expect(actions()).toEqual(['value 5', 'value 6', 'value 4', 'value 1', 'value 0', 'value 2']);

	show({ 3: { kind: 'scrollBar', max: 7 }, 4: { kind: 'scrollBar', value: 50, disabled: true } });
	// Halves are rounded up, so 3.5 becomes 4. The click on the disabled bar below adds nothing.
	layer._moveTo(3, models.get(3)!, 3.5, 0);
	click(elementOf(4).firstElementChild!.children[2]);
	expect(actions()).toEqual(['value 4']);
});

test('entries are chosen by clicks and keys, each going on from the last', async () => {
	const items = [...'abcde'];
	show({
		1: { kind: 'listBox', items, selected: [1, 3], multiSelection: true },
		2: { kind: 'listBox', items, selected: [2] },
	});
	const entries = (id: number) => elementOf(id).querySelectorAll('[role="option"]');
	for (const index of [3, 4, 1, 4]) click(entries(1)[index], { ctrlKey: true });
	click(entries(1)[2]);
	// Starting from 1 and 3, the clicks with Ctrl take out 3, add 4, take out 1 and take out 4,
	// which leaves an empty selection. The plain click then chooses 2 alone.
	expect(actions()).toEqual(['select 1', 'select 1%2C4', 'select 4', 'select ', 'select 2']);
	elementOf(2).querySelector<HTMLElement>('.vector-form-list')!.focus();
	await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{End}{Home}');
	// The third ArrowDown and End lead to entry 4, which is already chosen, so they send nothing.
	expect(actions()).toEqual(['select 3', 'select 4', 'select 0']);
});

test('who may not change it changes nothing, but a button can be pressed', () => {
	vi.spyOn(app.map, 'isEditMode').mockReturnValue(false);
	const image = { kind: 'imageButton', disabled: true } as const;
	show({ 1: { kind: 'checkBox', label: 'Yes' }, 2: { kind: 'pushButton', label: 'Go' }, 3: image });
	for (const id of [1, 2, 3]) click(elementOf(id).querySelector('label') ?? elementOf(id));
	expect([inputOf(1).checked, actions()]).toEqual([false, ['press ']]);
	vi.mocked(app.map.isEditMode).mockReturnValue(true);
	// The models are the same as before; the change of mode alone has to make the controls work.
	show();
	click(elementOf(1).querySelector('label')!);
	expect([inputOf(1).checked, actions()]).toEqual([true, ['state 1']]);
});

test('a picture comes later, with the look that the page gives the control', async () => {
	const onReady = vi.fn();
	const renderer = new VectorFormControlRenderer(onReady);
	const model = control({
		kind: 'textBox',
		text: '<b>\u0001&',
		background: '#ff0000',
		matrix: [1500, 0, 0, 450, 0, 0],
	});
	const context = document.createElement('canvas').getContext('2d')!;
	context.scale(1 / 15, 1 / 15);
	const pixel = () => [...context.getImageData(80, 15, 1, 1).data];
	renderer.render(context, model);
	// The first call draws nothing and starts the making of the picture; onReady tells when
	// another call can draw it.
	expect([renderer.hasPicture(model), pixel()]).toEqual([false, [0, 0, 0, 0]]);
	await expect.poll(() => onReady.mock.calls.length).toBe(1);
	renderer.render(context, model);
	expect(pixel()).toEqual([255, 0, 0, 255]);
	// A matrix that is too short must neither throw nor leave a helper element in the document.
	renderer.render(context, control({ matrix: [1] }));
	expect(document.querySelector('.vector-form-picture')).toBeNull();
});

test('a malformed control costs only itself, and one line in the log', () => {
	const log = vi.spyOn(app.console, 'error').mockImplementation(() => {});
	const markup = '<img src=x onerror=alert(1)>';
	show({
		1: { kind: 'listBox', items: 5 as never },
		2: { kind: 'label', label: markup },
		3: { matrix: [1] },
	});
	show();
	expect([...layer._elements.keys()]).toEqual([2]);
	expect(elementOf(2).textContent).toBe(markup);
	// Two controls are malformed and the page is shown twice, yet there is one line in all.
	expect(log).toHaveBeenCalledOnce();
});

test('the thumb of a scroll bar', () => {
	const thumb = (model: Partial<FormControl>) => {
		const { left, width } = makeElement(control({ kind: 'scrollBar', ...model })).querySelector<HTMLElement>(
			'.vector-form-thumb',
		)!.style;
		return [left, width].map(Number.parseFloat);
	};
	expect(thumb({})).toEqual([0, expect.closeTo(9.09, 2)]);
	// The thumb takes half the track however much is visible; at 100 it starts at 50% and so ends
	// with the track.
	expect(thumb({ visible: 500, value: 100 })).toEqual([50, 50]);
});

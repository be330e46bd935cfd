/*
 * Sends mouse and key events to an engine-painted picture and compares the reports that reach the
 * builder's callback. A fresh dialog is built before each test, and the callback writes its calls
 * as strings into a shared list. Reading that list through `takeEvents` empties it, so an
 * expectation covers just what came since the last reading. Some reports and redraws come late,
 * and the tests poll for those before they go on.
 */
import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { app } from '../../../core/app';
import { fill, view } from '../../../geometry/scenes/scenePage.fixture';
import type { DrawingAreaJSON } from '../../../protocol/dialogs/drawingAreas';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';
import { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import { addWidgets } from '../../jsdialog/builder/widgetTable';
import { drawingAreaWidgets } from './drawingArea';

addWidgets(drawingAreaWidgets);

const image = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg"/>')}`;
const preview: DrawingAreaJSON = {
	type: 'drawingarea',
	id: 'preview',
	image,
	imagewidth: 200,
	imageheight: 100,
};

let builder: JSDialogBuilder;
let window: HTMLElement;
let events: string[];

beforeEach(() => {
	const { map } = createTestMap();
	app.layoutingService = new LayoutingService();
	events = [];
	builder = new JSDialogBuilder({
		map,
		cssClass: 'jsdialog',
		callback: (_type, event, { id }, data) => events.push(`${id} ${event} ${data}`),
	});
	window = document.createElement('div');
	// Clears the page of earlier elements. The picture has to be in the document to get a
	// rectangle, which `mouse` measures from.
	document.body.replaceChildren(window);
	builder.build(window, [preview]);
});

const takeEvents = () => events.splice(0);
const area = () => window.querySelector<HTMLElement>('#preview')!;

/** At a place in the picture, in its pixels. */
function mouse(type: string, x: number, y: number, target = area()): void {
	const picture = target.querySelector('img')!;
	// Measured anew for each event, as an update may have put another area in place.
	const { left, top } = picture.getBoundingClientRect();
	const place = { clientX: left + x, clientY: top + y };
	picture.dispatchEvent(new MouseEvent(type, { ...place, bubbles: true, cancelable: true }));
}

test('a click is no press, and what follows a press is no click', async () => {
	mouse('mousedown', 50, 25);
	mouse('mousemove', 50, 25);
	mouse('mouseup', 50, 25);
	mouse('click', 50, 25);
	// Places are parts of the picture's size: 50 of 200 and 25 of 100 both give 0.25. The move to
	// the same place isn't reported.
	expect(takeEvents()).toEqual(['preview mouseup 0.25;0.25', 'preview click 0.25;0.25']);

	mouse('mousedown', 50, 25);
	// With the button held still, the press is reported after a while. The poll that finds it also
	// takes it off the list.
	await expect.poll(takeEvents).toEqual(['preview mousedown 0.25;0.25']);
	mouse('mouseup', 50, 25);
	mouse('click', 50, 25);
	expect(takeEvents()).toEqual(['preview mouseup 0.25;0.25']);
});

test('a drag goes on while the engine paints, and the click after one that ended outside counts', async () => {
	mouse('mousedown', 50, 25);
	// Leaving the place of the press makes it a drag, so the press is reported at once, ahead of
	// the move.
	mouse('mousemove', 100, 50);
	const before = area();
	builder.updateWidget(window, preview);
	// The drag must outlive this: the area is now another element, while the container around it
	// stays.
	await expect.poll(area).not.toBe(before);
	// Places outside aren't clamped: 300 / 200 is 1.5 and -50 / 100 is -0.5.
	mouse('mousemove', 300, -50);
	mouse('mouseup', 300, -50);
	mouse('mousemove', 100, 50);
	expect(takeEvents()).toEqual([
		'preview mousedown 0.25;0.25',
		'preview mousemove 0.5;0.5',
		'preview mousemove 1.5;-0.5',
		'preview mouseup 1.5;-0.5',
	]);
	// The drag above ended without a click, so this press must not be taken for its remainder.
	mouse('mousedown', 0, 0);
	mouse('mouseup', 0, 0);
	mouse('click', 0, 0);
	expect(takeEvents()).toContain('preview click 0;0');
	expect(window.querySelectorAll('.ui-drawing-area-container')).toHaveLength(1);
});

test('keys go to the engine, and Tab leads on as well', async () => {
	const next = document.createElement('button');
	window.append(next);
	area().focus();
	await userEvent.keyboard('{Shift>}{ArrowLeft}{/Shift}{Enter}b{Control>}a{/Control}{F2}{Tab}');
	const { SHIFT, CTRL } = VYXModifier;
	// F2 and the bare modifiers are missing because `drawnKeyOf` gives nothing for them. Tab is
	// reported too, but its default isn't prevented, so the focus still moves.
	const keys = [VYXKey.LEFT | SHIFT, VYXKey.RETURN, 'b'.charCodeAt(0), VYXKey.A | CTRL, VYXKey.TAB];
	expect(takeEvents()).toEqual(keys.map((key) => `preview keypress ${key}`));
	expect(document.activeElement).toBe(next);
});

test('a frame says which borders it has', () => {
	// For "Top", `dontcare` decides before `show` is looked at, hence "mixed".
	const borders = [
		{ type: 'left', name: 'Left', show: true },
		{ type: 'top', name: 'Top', dontcare: true, selected: true },
	];
	builder.build(window, [{ ...preview, id: 'frame', borders }]);
	const frame = window.querySelector('#frame')!;
	const boxes = [...frame.querySelectorAll('[role="checkbox"]')];
	expect(boxes.map(({ textContent, ariaChecked }) => [textContent, ariaChecked])).toEqual([
		['Left', 'true'],
		['Top', 'mixed'],
	]);
	expect(frame.getAttribute('aria-activedescendant')).toBe(boxes[1].id);
});

test('a 3D scene is drawn here, and its object turns with the mouse before the engine hears of it', async () => {
	Object.assign(globalThis, { vexa: {} });
	const scene3D = { ...view, placement: [200, 0, 0, 100, 0, 0] };
	const scenePrimitive = { type: 'scene', scene3D, primitives3D: [{ type: 'sphere', fill }] };
	const lightControl = { lights: [], geometrySelected: true, startDistance: 16 };
	// `moveTo` looks for the sliders in the closest element of this class.
	window.classList.add('jsdialog-window');
	builder.build(window, [{ ...preview, scenePrimitive, lightControl } as DrawingAreaJSON]);
	const sliders = ['horiscale', 'vertscale'].map((id) =>
		Object.assign(document.createElement('input'), { id }),
	);
	window.append(...sliders);
	// `beforeEach` has built an area with the same id; the last one is meant.
	const area = () => [...window.querySelectorAll<HTMLElement>('#preview')].at(-1)!;
	const addressOf = () => area().querySelector('img')!.src;
	// Until the drawing code is loaded, the engine's SVG shows.
	await expect.poll(addressOf).toContain('image/png');
	const address = addressOf();

	mouse('mousedown', 50, 25, area());
	// Two pixels don't start a drag, so `end` gives nothing and a click is left: 52 / 200 is 0.26.
	mouse('mousemove', 52, 25, area());
	mouse('mouseup', 52, 25, area());
	mouse('click', 52, 25, area());
	expect(takeEvents()).toEqual(['preview click 0.26;0.25']);

	mouse('mousedown', 50, 25, area());
	mouse('mousemove', 80, 35, area());
	expect([takeEvents(), addressOf() === address]).toEqual([[], false]);
	expect(sliders.map(({ value }) => value)).toEqual(['3000', '10000']);
	mouse('mouseup', 80, 35, area());
	mouse('click', 80, 35, area());
	// `LightDrag.end` reports the middle of a pixel: (50 + 0.5) / 200 is 0.2525, and (35 + 0.5) /
	// 100 is 0.355.
	const [press, release] = ['0.2525;0.255', '0.4025;0.355'];
	expect(takeEvents()).toEqual([
		`preview mousedown ${press}`,
		`preview mousemove ${release}`,
		`preview mouseup ${release}`,
	]);
});

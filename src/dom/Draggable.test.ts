/*
 * Drives a `Draggable` on a real element with made-up mouse and touch events, and checks which
 * events it fires and where the element ends up. Each test starts with a new element, whose
 * listeners write into the shared `heard`. Steps wait for an animation frame, so tests await
 * `frame` before they read `place`. A drag's release also takes its listeners off `document`.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { app } from '../core/app';
import { setPageGlobals } from '../initialization/pageGlobals';
import { DomUtil } from './DomUtil';
import { Draggable } from './Draggable';

let element: HTMLElement;
let draggable: Draggable;
let heard: string[];

beforeEach(() => {
	setPageGlobals();
	element = DomUtil.create('div', '', document.body);
	draggable = new Draggable(element);
	draggable.enable();
	heard = [];
	for (const type of ['down', 'dragstart', 'drag', 'up'] as const) {
		// `heard` is read when the event fires, so a test may put a new array there.
		draggable.on(type, () => heard.push(type));
	}
	draggable.on('dragend', ({ distance }) => heard.push(`dragend after ${distance}`));
});

afterEach(() => element.remove());

const mouse = (type: string, clientX = 0, clientY = 0, more: MouseEventInit = {}) =>
	element.dispatchEvent(new MouseEvent(type, { clientX, clientY, bubbles: true, cancelable: true, ...more }));
function finger(type: string, clientX: number): void {
	const touches = [new Touch({ identifier: 1, target: element, clientX, clientY: 0 })];
	element.dispatchEvent(new TouchEvent(type, { touches, bubbles: true, cancelable: true }));
}
const frame = () => new Promise(requestAnimationFrame);
const place = () => ({ ...DomUtil.getPosition(element) });

test('an element follows the pointer once a frame until it is released', async () => {
	mouse('mousedown', 10, 10);
	// Begins the drag and sets the start to (-1, 0), so the next offset, (3, 4), leads to (2, 4).
	mouse('mousemove', 11, 10);
	mouse('mousemove', 13, 14);
	expect(document.body.classList.contains('tarnel-dragging')).toBe(true);
	await frame();
	expect(place()).toEqual({ x: 2, y: 4 });
	mouse('mousemove', 90, 90);
	// The release cancels the frame requested here, so no second `drag` is heard. From (-1, 0) to
	// (2, 4) the distance is 5.
	mouse('mousemove', 13, 14);
	mouse('mouseup', 13, 14);
	await frame();
	mouse('mousemove', 50, 50);
	await frame();
	expect(heard).toEqual(['down', 'dragstart', 'drag', 'dragend after 5']);
	expect(document.querySelector('.tarnel-dragging, .tarnel-drag-target')).toBeNull();
});

test('a press without a move is no drag, and some presses are none at all', () => {
	mouse('mousedown');
	mouse('mousemove');
	mouse('mouseup');
	expect(heard).toEqual(['down', 'up']);
	mouse('mousedown', 0, 0, { shiftKey: true });
	mouse('mousedown', 0, 0, { button: 2 });
	// Looked up at each press, so it can be replaced after `enable`.
	draggable._manualDrag = () => true;
	mouse('mousedown');
	draggable._manualDrag = () => false;
	draggable.disable();
	mouse('mousedown');
	expect(heard).toEqual(['down', 'up']);
});

test('a finger has to move by three pixels', async () => {
	finger('touchstart', 10);
	finger('touchmove', 12);
	await frame();
	expect(heard).toEqual(['down']);
	// Three pixels are enough: the start becomes -3, and the offset 10 then gives 7.
	finger('touchmove', 13);
	finger('touchmove', 20);
	await frame();
	expect(place()).toEqual({ x: 7, y: 0 });
	finger('touchend', 20);
	expect(heard).toEqual(['down', 'dragstart', 'drag', 'dragend after 10']);
});

test('an axis stands still when it is frozen, or when the whole document is in view', async () => {
	draggable.freezeX(true);
	mouse('mousedown');
	// Distance is measured before the frozen axis is zeroed, so this begins the drag.
	mouse('mousemove', 5, 0);
	mouse('mousemove', 9, 6);
	await frame();
	expect(place()).toEqual({ x: 0, y: 6 });
	mouse('mouseup');
	draggable.freezeX(false);

	const frameSize = { cX: 500, cY: 500 };
	Object.assign(app, { activeDocument: { activeLayout: { frameSize } } });
	draggable._map = {
		_docLayer: { isTavloRTL: () => true },
		getContainer: () => document.body,
		getDocSize: () => ({ x: 900, y: 300 }),
	};
	heard = [];
	mouse('mousedown');
	// A height of 300 fits into 500, so y is zeroed before the distance is measured.
	mouse('mousemove', 0, 9);
	expect(heard).toEqual(['down']);
	mouse('mousemove', 1, 9);
	// Mirrored, the offsets are -1 and -5: the start becomes 1, and 1 - 5 = -4.
	mouse('mousemove', 5, 20);
	await frame();
	expect(place()).toEqual({ x: -4, y: 6 });
	mouse('mouseup');
});

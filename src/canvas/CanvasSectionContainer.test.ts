/*
 * Runs a real section container in a browser and checks what can be observed from outside: the
 * places sections get, the pixels on the canvas, and the hooks that are called. Each test gets a
 * new container of 400 by 300, and `add` puts sections on it whose hooks are spies or write to a
 * log. Paints and animations take real frames, so the tests wait for them. Mouse input mostly goes
 * through `realMouse`; events are dispatched by hand for fingers, a lost release and a window that
 * loses focus.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { realMouse } from '../../test/realMouse';
import { createTestCanvas } from '../../test/testCanvas';
import { app } from '../core/app';
import type { CanvasSectionContainer } from './CanvasSectionContainer';
import { CanvasSectionObject } from './CanvasSectionObject';

let container: CanvasSectionContainer;

beforeEach(() => {
	container = createTestCanvas(400, 300);
});

/**
 * The members are set before the section is added, so the first layout already sees its size,
 * anchor and order. Hooks given here become the section's own properties and hide the empty ones
 * of the class.
 */
function add(name: string, members: Partial<CanvasSectionObject> = {}): CanvasSectionObject {
	const section = Object.assign(new CanvasSectionObject(name), members);
	expect(container.addSection(section)).toBe(true);
	return section;
}

const everySide = ['top', 'left', 'bottom', 'right'] as const;
/**
 * Resolves inside an animation frame. A paint has to be asked for before this is awaited, or it
 * falls into a later frame.
 */
const nextFrame = () => new Promise(requestAnimationFrame);

describe('layout', () => {
	test('a section grows into what its neighbours of the same layer leave', () => {
		add('spacer', { size: [400, 20], processingOrder: 1 });
		add('list', {
			size: [100, 0],
			anchor: [['spacer', 'bottom', 'top'], 'right'],
			expand: ['bottom'],
			processingOrder: 2,
		});
		// Covers the whole canvas, but in layer 7. If layers weren't kept apart, nothing would be
		// left for the tiles to grow into.
		add('elsewhere', { size: [400, 300], zIndex: 7 });
		// No section is called "nobody", so the anchor falls through to the next pair, the
		// spacer's bottom: 20 pixels and the gap put the top at 21. The list takes 300 to 400, so
		// the width ends at 299; the height is 300 - 21 = 279.
		const tiles = add('tiles', {
			anchor: [['nobody', 'bottom', 'spacer', 'bottom', 'top'], 'left'],
			expand: everySide,
			processingOrder: 3,
		});
		const above = add('above', { boundToSection: 'tiles', processingOrder: 4 });
		// A gap of one pixel lies between two sections.
		expect([tiles.myTopLeft, tiles.size]).toEqual([
			[0, 21],
			[299, 279],
		]);
		expect([above.myTopLeft, above.size]).toEqual([
			[0, 21],
			[299, 279],
		]);

		// With the list gone the tiles reach the right edge without a gap, since a gap is kept
		// only between sections. After the resize the height is 100 - 21 = 79.
		container.removeSection('list');
		expect(tiles.size).toEqual([400, 279]);
		container.onResize(200, 100);
		expect(tiles.size).toEqual([200, 79]);
	});

	test('a name is free for one section only', () => {
		const first = add('one');
		expect(container.addSection(new CanvasSectionObject('one'))).toBe(false);
		expect(container.getSectionWithName('one')).toBe(first);
	});

	// A broken pixel counts as a whole one: 801 * 1.25 = 1001.25 needs 1002 pixels. The element
	// may be shown a trace wider than its pixels, but never narrower.
	test.each([
		[1, 801, 801],
		[1.25, 801, 1002],
		[2, 800.5, 1601],
	])('at a device pixel ratio of %f the canvas covers whole pixels', (ratio, cssWidth, pixels) => {
		app.dpiScale = ratio;
		container.onResize(cssWidth, 100);
		const shown = container.canvas.getBoundingClientRect().width * ratio;
		expect(container.canvas.width).toBe(pixels);
		expect(shown).toBeGreaterThanOrEqual(pixels);
		expect(shown).toBeLessThan(pixels + 0.05);
	});
});

describe('painting', () => {
	/** Fills itself with a colour, and counts. */
	function painter(name: string, color: string, members: Partial<CanvasSectionObject> = {}) {
		// A `function`, not an arrow, because the container calls the hook on the section and
		// `this` has to be that section. `members` is spread last, so a test can replace the size
		// or the painting itself.
		const onDraw = vi.fn(function (this: CanvasSectionObject) {
			this.context.fillStyle = color;
			this.context.fillRect(0, 0, this.size[0], this.size[1]);
		});
		return add(name, { size: [50, 50], onDraw, ...members });
	}
	// Reads canvas pixels whatever transform is set, and drops the alpha value.
	const pixel = (x: number, y: number) => [...container.context.getImageData(x, y, 1, 1).data].slice(0, 3);

	test('follows layer and drawing order, and survives a section that fails', async () => {
		vi.spyOn(app.console, 'error').mockImplementation(() => {});
		painter('top', 'rgb(0, 0, 255)', { drawingOrder: 2 });
		painter('bottom', 'rgb(255, 0, 0)', { drawingOrder: 1, size: [100, 100] });
		// Its drawing order is 0, so it is painted before the other two. Were its clip or its
		// shift by 200 to outlast the error, the red and the blue square would be missing from the
		// pixels read below.
		painter('broken', 'black', {
			anchor: ['bottom', 'right'],
			// Halfway in a pane, with the canvas open to it alone.
			onDraw(this: CanvasSectionObject) {
				this.context.save();
				this.context.rect(0, 0, 5, 5);
				this.context.clip();
				this.context.translate(200, 200);
				throw new Error('broken');
			},
		});
		painter('hidden', 'black', { drawingOrder: 3, showSection: false });
		container.setClearColor('rgb(1, 2, 3)');
		await nextFrame();
		expect([pixel(10, 10), pixel(60, 60), pixel(200, 200)]).toEqual([
			[0, 0, 255],
			[255, 0, 0],
			[1, 2, 3],
		]);
	});

	test('comes once a frame, and once after a pause', async () => {
		const { onDraw } = painter('one', 'red');
		await nextFrame();
		vi.mocked(onDraw).mockClear();

		for (let asked = 0; asked < 5; asked++) container.requestReDraw();
		await nextFrame();
		// A second frame shows that none of the five requests was left over for later.
		await nextFrame();
		expect(onDraw).toHaveBeenCalledTimes(1);

		// Two pauses need two ends. The request made meanwhile paints nothing, the first resume
		// leaves one pause open, and the second one paints. The third finds no pause to end and
		// must not add a paint.
		container.pauseDrawing();
		container.pauseDrawing();
		container.requestReDraw();
		await nextFrame();
		container.resumeDrawing();
		expect(onDraw).toHaveBeenCalledTimes(1);
		container.resumeDrawing();
		container.resumeDrawing();
		await nextFrame();
		expect(onDraw).toHaveBeenCalledTimes(2);
	});

	test('waits for what has to be done first, whoever would paint', async () => {
		const { onDraw } = painter('one', 'red');
		// Takes itself off when called, so it has to be set anew for each way to paint.
		const prepare = vi.fn(() => container.deferDrawing());
		for (const paint of [
			() => container.requestReDraw(),
			() => container.onResize(300, 200),
			() => container.startAnimating('one', { duration: 0 }),
		]) {
			await nextFrame();
			vi.mocked(onDraw).mockClear();
			container.deferDrawing(prepare);
			paint();
			expect(onDraw).not.toHaveBeenCalled();
		}
		expect(prepare).toHaveBeenCalledTimes(3);
	});

	test('keeps the old picture on a resized canvas while it is paused', async () => {
		painter('one', 'rgb(255, 0, 0)');
		await nextFrame();
		container.pauseDrawing();
		// Setting a canvas's width or height empties it, and during a pause no section may paint
		// it again. The picture has to be carried over.
		container.onResize(300, 200);
		expect(pixel(10, 10)).toEqual([255, 0, 0]);
	});
});

describe('animation', () => {
	test('runs for one section at a time, until it is over', async () => {
		const onAnimate = vi.fn();
		const ended = new Promise<void>((resolve) => {
			add('one', { onAnimate, onAnimationEnded: () => resolve() });
		});
		const other = add('other');
		const one = container.getSectionWithName('one') as CanvasSectionObject;
		expect(one.startAnimating({ duration: 50 })).toBe(true);
		// Without `defer` the first frame runs inside `startAnimating`, as number 1 with no time
		// elapsed.
		expect(onAnimate).toHaveBeenCalledWith(1, 0);
		expect(other.startAnimating()).toBe(false);
		expect(container.getAnimatingSectionName()).toBe('one');
		await ended;
		// The duration is a lower bound: the animation ends with the first frame at or past 50 ms.
		expect(onAnimate.mock.lastCall?.[1]).toBeGreaterThanOrEqual(50);
		expect(one.isAnimating).toBe(false);
		expect(other.startAnimating({ defer: true })).toBe(true);
		container.stopAnimating();
		expect(other.isAnimating).toBe(false);
	});

	test('that fails ends, and others can run', () => {
		vi.spyOn(app.console, 'error').mockImplementation(() => {});
		const broken = add('broken', {
			onAnimate: () => {
				throw new Error('broken');
			},
		});
		// The first frame throws within this call. The error must not reach the caller, nor may
		// the animation stay registered, as it would then block the next one.
		broken.startAnimating();
		expect(add('other').startAnimating({ defer: true })).toBe(true);
		container.stopAnimating();
	});
});

describe('the pointer', () => {
	/** What each section heard, as "name hook x,y". */
	let heard: string[];

	function listener(name: string, members: Partial<CanvasSectionObject> = {}): CanvasSectionObject {
		// Points are logged in core pixels, local to the section. A leave without a point logs the
		// hook alone.
		const note = (hook: string) => (point: { pX: number; pY: number } | null) => {
			heard.push(`${name} ${hook}${point ? ` ${point.pX},${point.pY}` : ''}`);
		};
		return add(name, {
			size: [400, 300],
			onMouseDown: note('down'),
			onMouseUp: note('up'),
			onClick: note('click'),
			onMouseEnter: note('enter'),
			onMouseLeave: note('leave'),
			onMouseMove: (point, distance) => note(distance ? `drag ${distance}` : 'move')(point),
			onDragCancel: () => heard.push(`${name} cancel`),
			...members,
		});
	}

	const mouse = (type: Parameters<typeof realMouse>[0]['type'], x: number, y: number, buttons = 1) =>
		realMouse({ type, x, y, buttons });

	beforeEach(async () => {
		app.twipsToPixels = 1 / 15;
		app.pixelsToTwips = 15;
		// Parks the mouse in the far corner, so that tests begin from a known place. The log is
		// emptied only afterwards, so nothing of this move is in it.
		await mouse('mouseMoved', 399, 299, 0);
		heard = [];
	});

	test('reaches the topmost section that takes it', async () => {
		listener('below');
		listener('above', { size: [100, 100], processingOrder: 1 });
		// Comes last in layout order and covers everything, so it would be asked first; as it
		// isn't interactable, the press goes on to those below.
		listener('transparent', { processingOrder: 2, interactable: false });
		await mouse('mousePressed', 50, 60);
		await mouse('mouseReleased', 50, 60, 0);
		await mouse('mousePressed', 150, 60);
		await mouse('mouseReleased', 150, 60, 0);
		expect(heard.filter((line) => !/move|enter|leave/.test(line))).toEqual([
			'above down 50,60',
			'above up 50,60',
			'above click 50,60',
			'below down 150,60',
			'below up 150,60',
			'below click 150,60',
		]);
	});

	test('belongs to the pressed section until it is released, even outside the canvas', async () => {
		listener('below');
		listener('above', { size: [100, 100], processingOrder: 1 });
		await mouse('mousePressed', 50, 50);
		// A trembling hand still clicks.
		await mouse('mouseMoved', 51, 51);
		heard = [];
		// Already outside the section of 100 by 100, which hears it all the same. The distance
		// counts from the press at 50,50, not from the last move: 250 - 50 = 200.
		await mouse('mouseMoved', 250, 50);
		expect(container.isDraggingSomething()).toBe(true);
		// 50 pixels below the canvas's lower edge.
		await mouse('mouseMoved', 50, 350);
		await mouse('mouseReleased', 50, 350, 0);
		expect(heard.slice(0, 3)).toEqual([
			'above drag 200,0 250,50',
			'above drag 0,300 50,350',
			'above up 50,350',
		]);
		expect(heard.join()).not.toContain('click');
		expect(container.isDraggingSomething()).toBe(false);
	});

	test('a window section hears it first, and can keep a press with all that follows', async () => {
		const bar = listener('bar', { windowSection: true, zIndex: 13 });
		const note = bar.onMouseDown;
		bar.onMouseDown = (point, event) => {
			note(point, event);
			// Keeps presses right of 300 only, so the same bar shows both cases: at 350 the
			// section below hears nothing, at 50 it hears the press after the bar.
			if (point.pX > 300) bar.stopPropagating();
		};
		listener('below');
		await mouse('mousePressed', 350, 50);
		await mouse('mouseMoved', 350, 80);
		await mouse('mouseReleased', 350, 80, 0);
		// A press without a move, which would end in a click; the one before was a drag.
		await mouse('mousePressed', 350, 50);
		await mouse('mouseReleased', 350, 50, 0);
		expect(heard.filter((line) => /below (down|drag|up|click)/.test(line))).toEqual([]);
		await mouse('mousePressed', 50, 50);
		await mouse('mouseReleased', 50, 50, 0);
		expect(heard.filter((line) => line.includes(' down 50'))).toEqual(['bar down 50,50', 'below down 50,50']);
	});

	test('a drag that was called off, or lost its release, leaves nothing behind', async () => {
		listener('below');
		await mouse('mousePressed', 50, 50);
		await mouse('mouseMoved', 90, 50);
		container.cancelDragging();
		await mouse('mouseMoved', 100, 50);
		await mouse('mouseReleased', 100, 50, 0);
		expect(heard.filter((line) => /drag|cancel|click/.test(line))).toEqual([
			'below drag 40,0 90,50',
			'below cancel',
		]);

		heard = [];
		container.canvas.dispatchEvent(
			new MouseEvent('mousedown', { button: 0, buttons: 1, clientX: 10, clientY: 10 }),
		);
		container.canvas.dispatchEvent(new MouseEvent('mousemove', { buttons: 1, clientX: 90, clientY: 10 }));
		// No button is held any more, though no release was heard. The move first stands in for
		// the release, then counts as a plain move, and no click follows.
		container.canvas.dispatchEvent(new MouseEvent('mousemove', { buttons: 0, clientX: 95, clientY: 10 }));
		expect(heard).toEqual([
			'below down 10,10',
			'below drag 80,0 90,10',
			'below up 95,10',
			'below move 95,10',
		]);

		await mouse('mousePressed', 50, 50);
		await mouse('mouseMoved', 90, 50);
		heard = [];
		// The press ends where the mouse was last seen, at 90,50. The real release at 200,50 comes
		// too late to make a click.
		window.dispatchEvent(new Event('blur'));
		await mouse('mouseReleased', 200, 50, 0);
		expect(heard.filter((line) => /up 90|click/.test(line))).toEqual(['below up 90,50']);
	});

	test('a second finger turns a drag into a gesture', () => {
		const starts = vi.fn();
		listener('below', { onMultiTouchStart: starts });
		const { canvas } = container;
		const touch = (identifier: number, clientX: number) =>
			new Touch({ identifier, target: canvas, clientX, clientY: 50 });
		// As in a browser, `targetTouches` holds the fingers still down, and `changedTouches` the
		// ones the event is about. A lifted finger is in the second list only.
		const send = (type: string, targetTouches: Touch[], changedTouches: Touch[]) =>
			canvas.dispatchEvent(new TouchEvent(type, { targetTouches, changedTouches, touches: targetTouches }));
		const [one, moved, two, three] = [touch(1, 50), touch(1, 90), touch(2, 150), touch(3, 300)];
		send('touchstart', [one], [one]);
		send('touchmove', [moved], [moved]);
		send('touchstart', [moved, two], [two]);
		send('touchstart', [moved, two, three], [three]);
		// Two fingers remain, but not the same two, so a gesture starts for the third time. After
		// the next one is lifted, the single finger left neither drags nor releases anything: its
		// press was called off.
		send('touchend', [moved, three], [two]);
		send('touchend', [moved], [three]);
		send('touchmove', [one], [one]);
		send('touchend', [], [one]);
		expect(heard).toEqual(['below down 50,50', 'below drag 40,0 90,50', 'below cancel']);
		// Other fingers are another distance apart.
		expect(starts).toHaveBeenCalledTimes(3);
	});
});

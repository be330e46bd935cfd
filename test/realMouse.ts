/** Input that the browser itself makes, so that capture, clicks and wheel shapes are real. */

import { cdp } from 'vitest/browser';

interface MouseInput {
	type: 'mousePressed' | 'mouseMoved' | 'mouseReleased' | 'mouseWheel';
	/** On the test page, in CSS pixels. */
	x: number;
	y: number;
	/** 1 while the left button is down. */
	buttons?: number;
	deltaX?: number;
	deltaY?: number;
	/** 1 Alt, 2 Ctrl, 4 Meta, 8 Shift. */
	modifiers?: number;
}

export async function realMouse({ x, y, buttons = 0, ...input }: MouseInput): Promise<void> {
	// The test page is a frame, which the test runner may show smaller than it is.
	const frame = window.frameElement?.getBoundingClientRect() ?? { x: 0, y: 0, width: innerWidth };
	const scale = frame.width / innerWidth;
	const event = {
		...input,
		x: frame.x + x * scale,
		y: frame.y + y * scale,
		button: input.type === 'mouseWheel' || (input.type === 'mouseMoved' && !buttons) ? 'none' : 'left',
		buttons,
		clickCount: 1,
	};
	await cdp().send('Input.dispatchMouseEvent', event as never);
}

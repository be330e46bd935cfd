/*
 * Sends made-up pointer events to an edge and checks which of them reach setSize.
 */
import { expect, test, vi } from 'vitest';
import { addMovingEdge } from './movingEdge';

test('an edge moves with the primary button alone: the menu of the other one swallows its release', () => {
	const edge = document.createElement('div');
	edge.setPointerCapture = () => {};
	const setSize = vi.fn();
	addMovingEdge(edge, {
		...{ label: 'Height', moves: 'down', isBefore: true, size: () => 100, setSize, store() {} },
	});
	const send = (type: string, clientY: number, button = 0) =>
		edge.dispatchEvent(new PointerEvent(type, { clientY, button }));
	send('pointerdown', 10, 2);
	send('pointermove', 30);
	expect(setSize).not.toHaveBeenCalled();
	send('pointerdown', 10);
	send('pointermove', 30);
	send('pointerup', 30);
	send('pointermove', 50);
	// The size stays 100, so the primary drag from 10 to 30 asks for 120; the move to 50 comes
	// after the release and asks for nothing.
	expect(setSize.mock.calls).toEqual([[120]]);
});

/*
 * Runs four changes through ObjectPathSink under one held key and checks which messages reach the
 * socket, with the page replaced by a single line of four points.
 */
import { expect, test, vi } from 'vitest';
import { createTestCanvas } from '../../../../test/testCanvas';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { changeOutbox } from '../../keys/ChangeOutbox';
import { ObjectPathSink } from './objectPath';

const LINE = 3;

test('a held key that takes its point away and moves the next one tells of both', () => {
	createTestCanvas();
	const points = [0, 1000, 2000, 3000].map((x) => ({ x, y: 0 }));
	const line = { id: LINE, transform: [3000, 0, 0, 1, 0, 0], path: [{ points }] };
	const page = { order: [LINE], objects: new Map([[LINE, line]]) };
	const sent: string[] = [];
	Object.assign(app, {
		map: { _docLayer: {} },
		activeDocument: { activeModes: [0] },
		socket: { sendMessage: (line: string) => sent.push(line) },
	});
	vi.spyOn(RenderManager, 'requestPart').mockReturnValue(page as never);
	vi.spyOn(RenderManager, 'changeBelowTyping').mockImplementation((change) => change());

	const second = { polygon: 0, point: 1 };
	const move = (y: number) =>
		({ ...second, does: 'move', part: 'point', at: { x: 1000, y }, continuity: 0 }) as const;
	// Only the first step has `repeat` false, as with a key that stays down.
	for (const [repeat, change] of [
		move(60),
		move(30),
		{ ...second, does: 'remove' } as const,
		move(-30),
	].entries())
		changeOutbox.byAKey({ code: 'ArrowUp', repeat: repeat > 0 } as KeyboardEvent, () => {
			new ObjectPathSink(LINE).changePoints([change]);
			return true;
		});
	changeOutbox.keyIsUp('ArrowUp');
	// The first three steps see four points and share the ids [3, 4], so the removal stands in for
	// both moves before it. The last sees three points, and its ids [3, 3] keep it a message of
	// its own.
	expect(sent).toEqual([
		expect.stringContaining(' changes=-0,1 '),
		expect.stringContaining(' changes=0,1,0,1000,-30,0 '),
	]);
});

/*
 * Checks the arithmetic and wording of the measurements, when a slow event replaces the one on
 * show, and the order in which the automated user works. The tests run against a test map with a
 * stubbed section container, set up anew before each of them. Time is never waited for: one test
 * sets the clock by hand, another moves fake timers on.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createTestMap, type TestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import { AutomatedUser } from './automatedUser/AutomatedUser';
import { EventDelayWatch } from './measurements/EventDelayWatch';
import { TileData } from './measurements/TileData';
import { Timings } from './measurements/Timings';
import { VectorData } from './measurements/VectorData';
import { vectorDataText } from './measurements/vectorDataText';

let opened: TestMap;

beforeEach(() => {
	opened = createTestMap();
	// `setOverlayMessage` asks for a redraw after each change, and this is all it needs of the
	// container.
	app.sectionContainer = { requestReDraw() {} } as unknown as typeof app.sectionContainer;
	// Without a map the messages would be dropped, and there would be nothing to read back.
	opened.map._debug.overlayMessages = new Map();
});

test('measurements say how they are', () => {
	const timings = new Timings();
	// The average is 71 / 3 = 23.67, rounded to 24.
	const texts = [40, 10, 21].map((time) => timings.add(time));
	expect(texts.at(-1)).toBe('best: 10 ms, worst: 40 ms, avg: 24 ms, last: 21 ms');

	const tiles = new TileData();
	const [keyframe, delta] = [{ isKeyframe: true }, { isKeyframe: false }];
	// Two loads, six deltas and two updates: the waste is 2 of 8, the share of new tiles 2 of 10.
	for (const content of [keyframe, keyframe, ...Array(6).fill(delta), undefined, undefined])
		tiles.add(content);
	expect(tiles.describe().split('\n').slice(-2)).toEqual(['Tile update waste: 25%', 'New Tile ratio: 20%']);

	const vectors = new VectorData();
	vectors.add('graphics', 2048, 4096, true);
	expect(vectorDataText(vectors)).toBe(
		'Vector graphics: 1 frames, 2.0 KB, smallest 2.0 KB, largest 2.0 KB, JSON 4.0 KB (2.0:1)\n' +
			'  pushed deltas: 1 frames, 2.0 KB, smallest 2.0 KB, largest 2.0 KB',
	);
});

test('a slow event stays to be seen, unless there is a slower one, and a very slow one is told', () => {
	const showInfoModal = vi.fn();
	Object.assign(opened.map.uiManager, { showInfoModal });
	const clock = vi.spyOn(performance, 'now');
	const watch = new EventDelayWatch(opened.map._debug);
	// Pairs of clock and delay. At 1000 the 60 ms are still fresh and slower, so they stay; at
	// 3100 they are older than 3000 ms and give way. A delay of exactly 250 opens no dialog, while
	// 250.2 does, and is shown rounded up.
	const shown = [
		[0, 60],
		[1000, 55],
		[3100, 55],
		[3200, 250],
		[3300, 250.2],
	].map(([now, delay]) => {
		clock.mockReturnValue(now);
		watch.reportEventDelay(delay);
		return opened.map._debug
			.overlayMessages!.get('top-eventDelayTime')!
			.replace('Event handling delay: ', '');
	});
	clock.mockRestore();
	expect(shown).toEqual(['60ms', '60ms', '55ms', '250ms', '251ms']);
	expect(showInfoModal).toHaveBeenCalledOnce();
});

test('the automated user takes its tasks in turn, and ends one that is taken from it', () => {
	vi.useFakeTimers();
	const done: string[] = [];
	const user = new AutomatedUser();
	for (const name of ['A', 'B']) {
		user.addTask(name, [
			['first', () => done.push(`${name}1`), 10],
			['second', () => done.push(`${name}2`), 10],
		]);
	}
	user.start();
	// A is now between the two steps of its second turn. Taken from the queue, it still does A2,
	// and then B alone goes round.
	vi.advanceTimersByTime(45);
	user.removeTask('A');
	vi.advanceTimersByTime(50);
	user.stop();
	vi.advanceTimersByTime(1000);
	vi.useRealTimers();
	expect(done.join(' ')).toBe('A1 A2 B1 B2 A1 A2 B1 B2 B1 B2');
});

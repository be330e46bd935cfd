/*
 * Checks how drawing steps turn into parts of a path and outcomes. Most cases are rows of a table:
 * each lists steps, small functions that act on a PathDrawing as the mouse or a key would, and
 * draw runs them in order on a fresh one. Compared are the last outcome that a step told and the
 * finished parts, written as short texts. Those texts leave out control points, so curves have a
 * test of their own at the end.
 */
import { expect, test } from 'vitest';
import { type Outcome, PathDrawing, type PathKind } from './PathDrawing';

type Step = (drawing: PathDrawing) => Outcome | undefined;

const REACH = 6;

const point =
	(x: number, y: number, last = false, shift = false): Step =>
	(drawing) => {
		// setThePoint takes the place that moveTo left, perhaps already drawn onto the start or to
		// 45 degrees, so the order matters.
		drawing.moveTo({ x, y }, shift);
		return drawing.setThePoint(last);
	};
const curve =
	(x: number, y: number, toX = x, toY = y): Step =>
	(drawing) => {
		// press ignores its argument and picks up the place that moveTo left.
		drawing.moveTo({ x, y }, false);
		drawing.press({ x, y });
		drawing.pull({ x: toX, y: toY }, false);
		return drawing.release(false);
	};
const stroke =
	(...places: [number, number][]): Step =>
	(drawing) => {
		const [[x, y], ...others] = places;
		drawing.strokeFrom({ x, y });
		for (const [x, y] of others) drawing.strokeTo({ x, y });
		// Where parts close, strokeTo may have ended the stroke itself: then nothing is left to
		// end, and the step tells no outcome.
		return drawing.stroking() ? drawing.strokeEnd() : undefined;
	};
const besideTheStart =
	(step: Step): Step =>
	(drawing) => {
		// Has to come before the step, whose moveTo decides whether 3,4, at a distance of 5, is
		// drawn onto the start.
		drawing.holdOffTheStart(true);
		return step(drawing);
	};
const finish: Step = (drawing) => drawing.finish();
const back: Step = (drawing) => drawing.back();
const drop: Step = (drawing) => drawing.dropThePart();
const stop: Step = (drawing) => drawing.stopHere();

function draw(kind: PathKind, steps: readonly Step[]): { outcome?: Outcome; path: string[] } {
	const drawing = new PathDrawing(kind, REACH);
	drawing.strokesTaken(2, 3, 12);
	let outcome: Outcome | undefined;
	for (const step of steps) outcome = step(drawing) ?? outcome;
	const path = drawing
		.path()
		.map(({ closed, points }) => points.map(({ x, y }) => `${x},${y}`).join(' ') + (closed ? ' closed' : ''));
	return { outcome, path };
}

const polygon = { multi: true, closes: true };
const line = { multi: true };
const corner = [point(0, 0), point(100, 0), point(100, 80)];
const done = '0,0 100,0 100,80 closed';

// A part under way isn't in the path: after the click on 200,0 the outcome is 'goesOn', and only
// the closed part shows.
test.each<[name: string, kind: PathKind, steps: Step[], outcome: Outcome, path: string[]]>([
	['Enter makes it of all points', polygon, [...corner, finish], 'finished', [done]],
	['a click on its start ends a part', polygon, [...corner, point(3, 4), point(200, 0)], 'goesOn', [done]],
	[
		'and beside it, no longer',
		polygon,
		[...corner, besideTheStart(point(3, 4)), finish],
		'finished',
		['0,0 100,0 100,80 3,4 closed'],
	],
	[
		'the right button sets a last point',
		line,
		[point(0, 0), point(50, 50, true), finish],
		'finished',
		['0,0 50,50'],
	],
	[
		'a path of one part is finished with it',
		{},
		[point(0, 0), point(50, 50, true)],
		'finished',
		['0,0 50,50'],
	],
	[
		'Escape leaves what is done',
		polygon,
		[...corner, point(0, 0), point(300, 0), point(400, 0), stop],
		'finished',
		[done],
	],
	['Escape in the first part leaves nothing', polygon, [...corner, stop], 'nothingLeft', []],
	['points go back one by one', polygon, [...corner, back, finish], 'finished', ['0,0 100,0 closed']],
	['down to none', polygon, [point(0, 0), point(9, 9), back, back], 'nothingLeft', []],
	[
		'also into a part that is done',
		polygon,
		[...corner, point(0, 0), back, finish],
		'finished',
		['0,0 100,0 closed'],
	],
	[
		'the part under way goes first',
		polygon,
		[...corner, point(0, 0), point(300, 0), drop, finish],
		'finished',
		[done],
	],
	['then the one before', polygon, [...corner, point(0, 0), drop], 'nothingLeft', []],
	['nothing makes nothing', polygon, [finish], 'nothingLeft', []],
	['a single point is nothing', polygon, [point(0, 0), finish], 'nothingLeft', []],
	[
		'Shift keeps to 45 degrees',
		line,
		[point(0, 0), point(100, 8, false, true), finish],
		'finished',
		['0,0 100,0'],
	],
	[
		'or lets go of them',
		{ ...line, inSteps: true },
		[point(0, 0), point(100, 8), point(200, 9, false, true), finish],
		'finished',
		['0,0 100,0 200,9'],
	],
	[
		'a stroke is a part',
		{ ...line, freehand: true },
		[stroke([0, 0], [50, 0], [100, 0])],
		'partEnded',
		['0,0 100,0'],
	],
	[
		'one that comes back ends by itself',
		{ ...polygon, freehand: true },
		[stroke([0, 0], [50, 0], [50, 50], [2, 2], [90, 90]), finish],
		'finished',
		['0,0 50,0 50,50 closed'],
	],
])('%s', (_name, kind, steps, outcome, path) => {
	expect(draw(kind, steps)).toEqual({ outcome, path });
});

test('curve points are pulled to both sides, and the start once more as the part is closed', () => {
	const drawing = new PathDrawing({ closes: true, curves: true }, REACH);
	curve(0, 0, 30, 0)(drawing);
	// Pulled by 1, which isn't more than half the reach, 3: the point stays without control
	// points.
	curve(100, 100, 101, 100)(drawing);
	// 2,2 is about 2.8 from the start, so the press takes hold of the start itself. The pull to
	// 10,20 is mirrored to -10,-20 behind it and leaves 30,0 ahead; letting go there closes the
	// only part.
	expect(curve(2, 2, 10, 20)(drawing)).toBe('finished');
	// toEqual passes over keys that are undefined, like the control points of the second point.
	expect(drawing.path()).toEqual([
		{
			closed: true,
			points: [
				{ x: 0, y: 0, behindX: -10, behindY: -20, aheadX: 30, aheadY: 0 },
				{ x: 100, y: 100 },
			],
		},
	]);
});

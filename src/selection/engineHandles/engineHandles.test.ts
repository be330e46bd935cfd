/** What people do by the handles of the server's reports, and what the server hears of it. */

import { beforeEach, expect, test, vi } from 'vitest';
import { createTestCanvas } from '../../../test/testCanvas';
import { app } from '../../core/app';
import { scaledByHandle } from '../../geometry/handles/scaling';
import { Matrix2D } from '../../geometry/Matrix2D';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import type { EngineHandle, SelectionInfo } from '../../protocol/objects/selection';
import { GraphicSelection } from '../GraphicSelection';
import { placeOfKind } from '../handles/framing';
import { RotateDrag, ScaleDrag } from './drags';
import { type HandleRecord, ROTATION, readHandles } from './handleSet';
import { ShapeDragPreview } from './ShapeDragPreview';
import { ShapeHandlesSection } from './ShapeHandlesSection';

/**
 * A kind's place in this list is the id that `reportOf` gives it, so a `HandleNum` that was sent
 * leads back to its kind.
 */
const KINDS = ['1', '2', '3', '4', '5', '6', '7', '8'];
const free = { shiftKey: false, ctrlKey: false, altKey: false, metaKey: false };

let selection: GraphicSelection;
/** What was sent, as its arguments with their values. */
let sent: [command: string, values: Record<string, unknown>][];

beforeEach(() => {
	createTestCanvas();
	sent = [];
	const sendVyxCommand = (command: string, args: Record<string, { value: unknown }>) => {
		const values = Object.entries(args).map(([name, { value }]) => [name, value]);
		sent.push([command, Object.fromEntries(values)]);
	};
	// With `isTavloRTL` false, angles are not mirrored; with `isTavlo` false, `showTheReport`
	// hands no `toTiles` to `readHandles`, and points stay as reported.
	const _docLayer = {
		isTavlo: () => false,
		isSlidra: () => true,
		isPennar: () => false,
		isTavloRTL: () => false,
	};
	app.map = { sendVyxCommand, _docLayer } as unknown as typeof app.map;
	selection = new GraphicSelection();
});

/**
 * Takes the unit square to 3000..5000 by 4000..5000, so the middle is (4000, 4500) and the sides
 * are 2 to 1. The expected places, angles and ratio below rest on these numbers.
 */
const upright = new Matrix2D(2000, 0, 0, 1000, 3000, 4000);
const turned = upright.rotateAround(4000, 4500, Math.PI / 6);

/** As the server would report these objects. */
function reportOf(...squares: Matrix2D[]): SelectionInfo {
	const rectangle = KINDS.map((kind): [string, EngineHandle[]] => {
		const { x, y } = placeOfKind(kind)!;
		const handles = squares.map((square, object): EngineHandle => {
			// Ids repeat from object to object, so only `index` tells several apart: kind '3' of
			// the second object has id 2 and index 10. A single object has no index, and
			// `handleParameters` falls back to its id.
			const numbers = squares.length > 1 ? { objectIndex: object, index: object * 8 + Number(kind) - 1 } : {};
			return { id: Number(kind) - 1, kind, point: square.apply(x, y), ...numbers };
		});
		return [kind, handles];
	});
	return {
		uniqueIds: squares.map((_, id) => id),
		handles: { kinds: { rectangle: Object.fromEntries(rectangle) } },
	};
}

test('one bad handle costs its object its own handles, and the others keep theirs', () => {
	const warn = vi.spyOn(app.console, 'warn').mockReturnValue();
	const info = reportOf(upright, turned, upright);
	const { rectangle } = info.handles!.kinds!;
	(rectangle['6'][1] as { point: unknown }).point = { x: 'left' };
	const { handles, squares, selectedObjectCount } = readHandles(info);
	expect([squares.length, selectedObjectCount, warn.mock.calls.length]).toEqual([2, 3, 1]);
	// The objects that are left are numbered without a gap, because drags use `objectNumber` to
	// look into `squares`: the third one reported is now 1. One more handle follows the sixteen.
	expect(handles.map(({ info }) => info.objectNumber)).toEqual([...Array(8).fill(0), ...Array(8).fill(1), 0]);
	expect(readHandles({ uniqueIds: [], handles: 'none' as never }).handles).toEqual([]);
});

test('with Shift each of the eight handles leads where the server gets to by the one that it hears of', () => {
	for (const square of [upright, turned]) {
		const set = readHandles(reportOf(square));
		for (const { info, point } of set.handles.filter(({ info }) => KINDS.includes(info.kind))) {
			for (const shiftKey of [false, true]) {
				const drag = new ScaleDrag(info, set, undefined);
				// `finish` makes the last move itself, so no `move` is needed before it.
				drag.finish({ x: point.x + 700, y: point.y + 300 }, { ...free, shiftKey });
				const [[, { HandleNum, NewPosX, NewPosY }]] = sent.splice(0);
				// Replays what was sent as a plain scaling, without keeping the ratio. With Shift,
				// handle '2' is sent as `HandleNum` 2, which is the corner '3', and that must
				// still give what the drag showed. Places are sent as whole twips, hence the
				// tolerance.
				const place = placeOfKind(KINDS[Number(HandleNum)])!;
				const change = scaledByHandle(set.squares[0], place, { x: Number(NewPosX), y: Number(NewPosY) })!;
				const [made, shown] = [change, drag.transformation()!].map((each) => set.squares[0].then(each));
				expect(made.equals(shown, 3), `handle ${info.kind}`).toBe(true);
				const ratio = made.lengthOfXAxis() / made.lengthOfYAxis();
				if (shiftKey) expect(ratio).toBeCloseTo(2, 1);
			}
		}
	}
});

test('one object is turned by its angle, and one of several by its handle', () => {
	// Angles run against the clock. From upright, pulling the handle to the right of the middle is
	// a quarter turn with the clock: 0 - 9000 wraps to 27000. In the last case the object stands
	// at -3000 and turns by another 15000, and -18000 wraps to 18000.
	const cases: [turnedBy: number, to: [x: number, y: number], angle: number][] = [
		[0, [5000, 4500], 27000],
		[0, [3000, 4500], 9000],
		[Math.PI / 6, [4000, 5500], 18000],
	];
	for (const [turnedBy, [x, y], angle] of cases) {
		// `standing` takes the reported angle only when it is within a degree of what the square
		// shows, so the two have to agree here.
		selection.selectionAngle = (-turnedBy * 18000) / Math.PI;
		const set = readHandles(reportOf(upright.rotateAround(4000, 4500, turnedBy)));
		// `reportOf` has just the eight kinds; `readHandles` adds this one. It has no id, which is
		// why `RotateDrag` sends an angle.
		const handle = set.handles.find(({ info }) => info.kind === ROTATION)!;
		new RotateDrag(handle, set, undefined).finish({ x, y }, free);
		expect(sent.splice(0)).toEqual([['.vyx:TransformDialog', { TransformAngle: angle }]]);
	}
	const set = readHandles(reportOf(upright, turned));
	// With an id, the handle itself is sent, and `index` goes before `id`. It stands 1000 above
	// the middle and keeps that distance: the pointer at x 9000 takes it only to (5000, 4500).
	const handle: HandleRecord = {
		info: { kind: ROTATION, id: 8, index: 16, objectNumber: 0 },
		point: { x: 4000, y: 3500 },
	};
	new RotateDrag(handle, set, undefined).finish({ x: 9000, y: 4500 }, free);
	expect(sent).toEqual([['.vyx:MoveShapeHandle', { HandleNum: 16, NewPosX: 5000, NewPosY: 4500 }]]);
});

test('the server is asked for one preview at a time, and only the newest place waits', () => {
	vi.useFakeTimers({ toFake: ['performance'] });
	try {
		const preview = new ShapeDragPreview();
		const ask = (x: number) => preview.requestShapeDragPreview({ kind: '22', id: 8 }, { x, y: 0 });
		const asked = () => sent.splice(0).map(([, { NewPosX }]) => NewPosX);
		for (const x of [1, 2, 3]) ask(x);
		expect(asked()).toEqual([1]);
		// The answer lets the waiting 3 go out; 2 was replaced and is never sent. Of the second
		// outline only the point '9,x' is dropped.
		preview.onShapeDragPreview({ polygons: ['5,5', '0,0 9,x 9,9 0,9', 7], fills: ['ff0000', '00ff00'] });
		expect(asked()).toEqual([3]);
		// What isn't a line goes with its colour.
		expect(preview.outlines).toEqual([
			{
				fill: '00ff00',
				points: [
					{ x: 0, y: 0 },
					{ x: 9, y: 9 },
					{ x: 0, y: 9 },
				],
			},
		]);
		// An answer that never comes stops nobody.
		vi.advanceTimersByTime(251);
		ask(4);
		expect(asked()).toEqual([4]);
	} finally {
		vi.useRealTimers();
	}
});

test('what a drag has led to shows, though the next one began before the server told of it', () => {
	Object.assign(app.map, { on() {}, fire() {} });
	const section = new ShapeHandlesSection();
	section.setShowSection(false);
	app.sectionContainer.addSection(section);
	const reported = (x: number) => {
		// `showTheReport` takes the frame from `selection`, not from the info, so the rectangle
		// has to be set before `refreshInfo`.
		selection.rectangle = new SimpleRectangle(x, 0, 1000, 1000);
		section.refreshInfo({ uniqueIds: [3] });
	};
	const drag = (across: number, meanwhile = () => {}) => {
		// Without a transformation, `finish` keeps no change and starts no wait for an answer.
		const change = across ? Matrix2D.IDENTITY.translate(across, 0) : undefined;
		section.beginInteraction({ move() {}, finish() {}, transformation: () => change });
		meanwhile();
		section.finish(() => {});
	};
	reported(2000);
	drag(500);
	expect(section.frame.minX).toBe(2500);
	// The server has held it back.
	drag(0, () => reported(2300));
	expect(section.frame.minX).toBe(2300);
	app.sectionContainer.removeSection(section.name);
});

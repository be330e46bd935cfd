/*
 * Checks what the overlay paints by reading pixels back from the canvas, and what its paths hear
 * from the mouse by collecting their events. Before each test a fresh document, overlay and 800 by
 * 600 view are set up, so no paths carry over. A test then adds paths or groups, may move the
 * view, and compares short strings in which one character stands for one pixel.
 */
import { beforeEach, expect, test } from 'vitest';
import { openTestDocument } from '../../../test/testDocument';
import { SplitPanesContext } from '../../app/view/panes/SplitPanesContext';
import { ViewLayoutTavlo } from '../../app/view/ViewLayoutTavlo';
import { app } from '../../core/app';
import { Bounds } from '../../geometry/Bounds';
import { CPointSet } from '../../geometry/CPointSet';
import { Point } from '../../geometry/Point';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { CCellSelection } from '../../layer/overlay/CCellSelection';
import { CDarkOverlay } from '../../layer/overlay/CDarkOverlay';
import { CPolyline } from '../../layer/overlay/CPolyline';
import { CRectangle } from '../../layer/overlay/CRectangle';
import type { TavloTileLayer } from '../../layer/tile/sheets/TavloTileLayer';
import type { RawRectangle } from '../../protocol/rectangles';
import { CanvasOverlay } from './CanvasOverlay';
import '../../dom/theme.css';

let overlay: CanvasOverlay;

/**
 * Keys are red, green and blue as the canvas returns them. Black at an opacity of 0.25 over white
 * leaves 255 × 0.75 = 191.25, stored as 191.
 */
const colors: Record<string, string> = {
	'255,255,255': '.',
	'0,0,0': '#',
	'0,0,255': 'b',
	'191,191,191': 'd',
};

/** The pixels of a row or a column: white, black, blue, darkened, or what else they are mixed of. */
function pixels(x: number, y: number, width: number, height = 1): string {
	// Adding or changing a path only requests a redraw, so the canvas has to be painted here
	// before it is read.
	app.sectionContainer.redrawNow();
	const { data } = app.sectionContainer.context.getImageData(x, y, width, height);
	// Each pixel takes four bytes, of which the alpha is left out: pixel 2 is read from bytes 8 to
	// 10. Pixels run row by row, so a 2 by 2 block gives its upper row first.
	return Array.from(
		{ length: width * height },
		(_, at) => colors[data.slice(4 * at, 4 * at + 3).join()] ?? '?',
	).join('');
}

/** White paper from the canvas's corner on. */
function showView(x: number, y: number): void {
	const layout = new ViewLayoutTavlo();
	app.activeDocument.activeLayout = layout;
	// Waiting layouting tasks are finished first, so that none of them runs after the view has
	// been set.
	while (app.layoutingService.runTheTopTask());
	layout.viewedRectangle = SimpleRectangle.fromCorePixels([x, y, 800, 600]);
}

beforeEach(() => {
	const { sections, map } = openTestDocument();
	// Without a tile manager `zoomFrameScale` falls back to 1, and coordinates are drawn
	// unrounded.
	Object.assign(map, { getTileSectionMgr: () => undefined });
	Object.assign(map._docLayer, { getSplitPanesContext: () => undefined });
	overlay = new CanvasOverlay(map, sections.context);
	sections.addSection(overlay);
	sections.onResize(800, 600);
	showView(0, 0);
});

test('a path lies in every pane of a split sheet that shows some of it, and nowhere else', () => {
	const { _docLayer: layer } = app.map;
	const split = new SplitPanesContext(layer as TavloTileLayer);
	const itself = (position: number) => position;
	Object.assign(layer, {
		_map: app.map,
		getSnapDocPosX: itself,
		getSnapDocPosY: itself,
		getSplitPanesContext: () => split,
	});
	split.setSplitPos(100, 50);
	showView(1000, 2000);
	const style = { fillColor: 'black', fillOpacity: 1, stroke: false };
	// Columns 98 and 99 lie left of the split. Right of it the canvas shows the document from 1100
	// on, so 1100 to 1102 land at 100 to 102.
	overlay.initPath(new CRectangle(new Bounds([98, 48], [1103, 2053]), style));
	// Two pixels of the first columns, then the first three of those that scroll; the same with the rows.
	expect(pixels(95, 49, 10)).toBe('...#####..');
	expect(pixels(99, 45, 1, 10)).toBe('...#####..');
	expect(pixels(102, 52, 2, 2)).toBe('#...');
});

test('a border runs along the inner edge of the cells, around each corner', () => {
	const border = new CCellSelection({ weight: 2, color: '#0000ff', fillColor: 'black', fillOpacity: 0.25 });
	overlay.initPathGroup(border);
	const cells = [
		[10, 10, 20, 40],
		[30, 30, 20, 20],
	].map((cell) => cell.map((length) => length * 15) as RawRectangle);
	// In pixels the cells span 10 to 30 by 10 to 50, and 30 to 50 by 30 to 50. Row 20 crosses only
	// the first and column 40 only the second.
	for (const path of border.paths) path.setRectangles(cells, '0', 0);
	expect(pixels(7, 20, 8)).toBe('..bb.ddd');
	expect(pixels(25, 20, 8)).toBe('dd.bb...');
	expect(pixels(40, 27, 1, 8)).toBe('..bb.ddd');
	expect(pixels(40, 45, 1, 8)).toBe('dd.bb...');
	for (const path of border.paths) path.setRectangles(cells, '1', 0);
	expect(pixels(7, 20, 8)).toBe('........');
});

test('lines are sharp at the end of the longest sheet, where the canvas can no longer count pixels', () => {
	// Single-precision floats count whole numbers only up to 16,777,216. The overlay subtracts the
	// view's origin before drawing, so the line arrives at 10.5 and fills row 10 exactly.
	const far = 40_000_000;
	showView(0, far);
	const points = [new Point(5, 0), new Point(5, far + 10.5), new Point(2000, far + 10.5), new Point(2000, 0)];
	overlay.initPath(new CPolyline(CPointSet.fromPointArray(points), { weight: 1, color: 'black' }));
	expect(pixels(300, 8, 1, 5)).toBe('..#..');
	expect(pixels(799, 8, 1, 5)).toBe('..#..');
});

test('all but the object that is open in its place is dark', () => {
	const corners = (...place: [Point, Point]) => CPointSet.fromBounds(new Bounds(...place));
	const darkness = new CDarkOverlay(corners(new Point(100, 50), new Point(300, 200)));
	overlay.initPathGroup(darkness);
	// The view moves, yet the light area stays at 100 to 300 by 50 to 200 of the canvas.
	showView(30, 70);
	expect(pixels(98, 100, 4)).toBe('dd..');
	expect(pixels(298, 199, 4)).toBe('..dd');
	expect(pixels(200, 48, 1, 4)).toBe('dd..');
	expect(pixels(200, 198, 1, 4)).toBe('..dd');
	// This place lies wholly above the canvas, so everything is dark; an empty point set darkens
	// nothing.
	darkness.setPointSet(corners(new Point(-50, -300), new Point(20, -100)));
	expect(pixels(0, 0, 4)).toBe('dddd');
	darkness.setPointSet(new CPointSet());
	expect(pixels(0, 0, 4)).toBe('....');
});

test("this view's paths lie over the others', and its marks over its cells", () => {
	const place = new Bounds([0, 0], [50, 50]);
	const add = (fillColor: string, options: { viewId?: number; groupType?: number }) => {
		const path = new CRectangle(place, { fillColor, fillOpacity: 1, stroke: false, ...options });
		overlay.initPath(path);
		return path;
	};
	const mark = add('black', {});
	const cells = add('#0000ff', { groupType: 0 });
	// Added last but painted first: paths of view id -1 sort above those of other views, whatever
	// the order of adding.
	add('white', { viewId: 3 });
	expect(pixels(5, 5, 1)).toBe('#');
	overlay.removePath(mark);
	expect(pixels(5, 5, 1)).toBe('b');
	cells.setStyle({ fillColor: 'black' });
	expect(pixels(5, 5, 1)).toBe('#');
	overlay.removePath(cells);
	expect(pixels(5, 5, 1)).toBe('.');
});

test('paths hear when the mouse comes and goes', () => {
	const heard: string[] = [];
	for (const [name, x] of Object.entries({ first: 0, second: 100 })) {
		const path = new CRectangle(new Bounds([x, 0], [x + 50, 50]));
		path.on('mouseenter mouseleave', ({ type, position }) => heard.push(`${name} ${type} ${position.x}`));
		overlay.initPath(path);
	}
	// Empty bounds are invalid, and such a path must stay silent.
	overlay.initPath(new CRectangle(new Bounds()));
	// The move from 120 to 130 stays inside the second path and fires nothing. At 20 the first
	// path is checked before the second, so its enter precedes the other's leave.
	for (const x of [120, 130, 20]) app.events.fire('pointeronthepage', { x: x * 15, y: 150 });
	expect(heard).toEqual(['second mouseenter 120', 'first mouseenter 20', 'second mouseleave 20']);
});

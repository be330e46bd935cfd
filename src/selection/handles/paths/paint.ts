/** What is drawn around the points of a path. The context's unit is a twip of the page. */

import { app } from '../../../core/app';
import { ahead, behind, type PathPoint, type PathPolygon } from '../../../geometry/paths/PathGeometry';
import type { XY } from '../../../geometry/XY';
import { pathOf } from '../../../vector/hits/VectorOutline';
import { HandleLook } from '../HandleLook';

/** CSS pixels. */
const NUMBER_SIZE = 11;

/** Each from a point to one of its weights. */
export function paintWeightLines(
	context: CanvasRenderingContext2D,
	lines: readonly (readonly [from: XY, to: XY])[],
): void {
	context.beginPath();
	for (const [from, to] of lines) {
		context.moveTo(from.x, from.y);
		context.lineTo(to.x, to.y);
	}
	context.setLineDash([]);
	context.lineWidth = app.dpiScale * app.pixelsToTwips;
	context.strokeStyle = HandleLook.outlineColour;
	context.stroke();
}

/** Of an animation: nothing else shows it. */
export function paintMotionPath(
	context: CanvasRenderingContext2D,
	path: readonly PathPolygon[],
	colour: string,
): void {
	const pixel = app.dpiScale * app.pixelsToTwips;
	context.setLineDash([6 * pixel, 3 * pixel]);
	context.lineWidth = 1.5 * pixel;
	context.strokeStyle = colour;
	context.stroke(pathOf(path));
}

/** A path of several parts shows where each begins. */
export function paintPartNumbers(
	context: CanvasRenderingContext2D,
	starts: readonly XY[],
	colour: string,
): void {
	if (starts.length < 2) return;
	const size = NUMBER_SIZE * app.dpiScale * app.pixelsToTwips;
	context.font = `${size}px sans-serif`;
	context.fillStyle = colour;
	starts.forEach(({ x, y }, part) => {
		context.fillText(String(part + 1), x + size * 0.6, y - size * 0.6);
	});
}

/** As it is while its weights are pulled out of it. */
export function paintPointWithWeights(context: CanvasRenderingContext2D, point: PathPoint): void {
	const [half, radius] = (['pathPoint', 'weight'] as const).map(
		(kind) => (HandleLook.widthOf(kind) / 2) * app.pixelsToTwips,
	);
	const weights = [behind(point), ahead(point)].filter((weight) => weight !== undefined);
	paintWeightLines(
		context,
		weights.map((weight) => [point, weight]),
	);
	const handles = new Path2D();
	for (const { x, y } of weights) {
		handles.moveTo(x + radius, y);
		handles.arc(x, y, radius, 0, 2 * Math.PI);
	}
	handles.rect(point.x - half, point.y - half, 2 * half, 2 * half);
	context.fillStyle = HandleLook.colorOf('pathPoint');
	context.fill(handles);
	context.stroke(handles);
}

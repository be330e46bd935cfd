import { app } from '../../core/app';
import { ahead, behind, type PathPoint } from '../../geometry/paths/PathGeometry';
import { HandleLook } from './HandleLook';

/** A point of a path, and the control points of its curves on their lines. The context's unit is a twip. */
export function paintPointWithWeights(context: CanvasRenderingContext2D, point: PathPoint): void {
	const [half, radius] = (['pathPoint', 'weight'] as const).map(
		(kind) => (HandleLook.widthOf(kind) / 2) * app.pixelsToTwips,
	);
	const weights = [behind(point), ahead(point)].filter((weight) => weight !== undefined);
	const lines = new Path2D();
	const handles = new Path2D();
	for (const { x, y } of weights) {
		lines.moveTo(point.x, point.y);
		lines.lineTo(x, y);
		handles.moveTo(x + radius, y);
		handles.arc(x, y, radius, 0, 2 * Math.PI);
	}
	handles.rect(point.x - half, point.y - half, 2 * half, 2 * half);
	context.setLineDash([]);
	context.lineWidth = app.dpiScale * app.pixelsToTwips;
	context.strokeStyle = HandleLook.outlineColour;
	context.fillStyle = HandleLook.colorOf('pathPoint');
	context.stroke(lines);
	context.fill(handles);
	context.stroke(handles);
}

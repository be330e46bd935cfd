/**
 * What only the server can work out of a drag: where a handle would take its objects. It is asked as the handle moves, one
 * question at a time, and only the newest place waits for the answer.
 */

import { app } from '../../core/app';
import type { XY } from '../../geometry/XY';
import { sendHandle } from './commands';
import type { HandleInfo } from './handleSet';

/** Milliseconds after which an answer isn't waited for any longer. */
const LONGEST_WAIT = 250;

interface Question {
	handleInfo: HandleInfo;
	point: XY;
}

interface Outline {
	points: readonly XY[];
	/** Six hexadecimal digits, or nothing. */
	fill: string;
}

export class ShapeDragPreview {
	outlines: readonly Outline[] = [];
	private askedAt?: number;
	private queued?: Question;

	requestShapeDragPreview(handleInfo: HandleInfo, point: XY): void {
		if (this.askedAt !== undefined && performance.now() - this.askedAt < LONGEST_WAIT) {
			this.queued = { handleInfo, point };
			return;
		}
		this.askedAt = performance.now();
		this.queued = undefined;
		sendHandle(handleInfo, point, true);
	}

	onShapeDragPreview({ polygons, fills }: { polygons?: unknown; fills?: unknown }): void {
		this.askedAt = undefined;
		const colours: unknown[] = Array.isArray(fills) ? fills : [];
		this.outlines = (Array.isArray(polygons) ? polygons : []).flatMap((polygon, at): Outline[] => {
			const points = pointsIn(String(polygon));
			const fill = /^[\da-f]{6}$/i.exec(String(colours[at] ?? ''))?.[0] ?? '';
			return points.length > 1 ? [{ points, fill }] : [];
		});
		if (this.queued) this.requestShapeDragPreview(this.queued.handleInfo, this.queued.point);
	}

	/** The drag has ended: whatever is still answered is of no more use. */
	endAsking(): void {
		this.askedAt = undefined;
		this.queued = undefined;
	}

	clearShapeDragPreview(): void {
		this.endAsking();
		this.outlines = [];
	}

	/** The context's unit is a twip of the page. */
	draw(context: CanvasRenderingContext2D, colour: string): void {
		context.lineWidth = app.roundedDpiScale * app.pixelsToTwips;
		context.strokeStyle = colour;
		context.setLineDash([]);
		for (const { points, fill } of this.outlines) {
			context.beginPath();
			for (const { x, y } of points) context.lineTo(x, y);
			if (fill) {
				context.fillStyle = `#${fill}80`;
				context.fill();
			}
			context.stroke();
		}
	}
}

function pointsIn(text: string): XY[] {
	return text.split(' ').flatMap((point) => {
		const parts = point.split(',').map((part) => Number.parseInt(part, 10));
		const [x, y] = parts;
		return parts.length === 2 && parts.every(Number.isFinite) ? [{ x, y }] : [];
	});
}

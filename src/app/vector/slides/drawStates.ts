/** How a show draws an object while it is animated: moved, let through, cut out, or in other colours. */

import { Matrix2D } from '../../../geometry/Matrix2D';
import type { ReadonlyQuad } from '../../../geometry/SimpleRectangle';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import type { MatrixValues } from '../../../protocol/vectors/primitives';
import type { ColorOverride, TextOverride } from '../../../vector/VectorPrimitiveRenderer';

export interface DrawState {
	hidden?: boolean;
	/** Over the object, in twips of the page. */
	transform?: Matrix2D;
	/** 0 to 1. */
	alpha?: number;
	clip?: ObjectClip;
	colorOverride?: ColorOverride;
	textOverride?: TextOverride;
	/** Of single paragraphs, by their numbers: they are drawn apart from the object, whose own state is in theirs. */
	paragraphs?: ReadonlyMap<number, DrawState>;
}

export type DrawStates = ReadonlyMap<number, DrawState>;

/** Lengths are those of the mask. */
export interface ObjectClip {
	/** From the mask onto the page. */
	transform: MatrixValues;
	/** The object's box: x, y, width, height. */
	frame: ReadonlyQuad;
	pieces: readonly ClipPiece[];
	/** What lies outside of the pieces shows. */
	inverted?: boolean;
}

export interface ClipPiece {
	/** x, y, width, height */
	rectangle?: ReadonlyQuad;
	/** x and y of each corner */
	polygon?: readonly number[];
	/** The centre, and both radii */
	ellipse?: ReadonlyQuad;
	/** The centre, the radius, and between which angles, clockwise in radians */
	slice?: readonly [x: number, y: number, radius: number, start: number, end: number];
}

/** A canvas of the page, or one apart from it. */
type Clippable = CanvasTransform & CanvasPath & CanvasDrawPath;

/** What is in a group shares its state. */
export function stateOf(
	{ objects }: { objects: ReadonlyMap<number, VectorEntry> },
	objectId: number,
	states: DrawStates,
): DrawState | undefined {
	const seen = new Set<number>();
	for (let id: number | undefined = objectId; id && !seen.has(id); id = objects.get(id)?.parent) {
		const state = states.get(id);
		if (state) return state;
		seen.add(id);
	}
	return undefined;
}

/** From here on, the context draws only where the clip is open. */
export function clipTo(context: Clippable, { transform, frame, pieces, inverted }: ObjectClip): void {
	const before = context.getTransform();
	Matrix2D.fromArray(transform)?.applyTo(context);
	context.beginPath();
	if (inverted) context.rect(...frame);
	for (const piece of pieces) addPiece(context, piece);
	context.clip(inverted ? 'evenodd' : 'nonzero');
	context.setTransform(before);
}

function addPiece(context: CanvasPath, { rectangle, polygon, ellipse, slice }: ClipPiece): void {
	if (rectangle) context.rect(...rectangle);
	if (polygon) {
		for (let i = 0; i + 1 < polygon.length; i += 2) {
			if (i === 0) context.moveTo(polygon[0], polygon[1]);
			else context.lineTo(polygon[i], polygon[i + 1]);
		}
		context.closePath();
	}
	if (ellipse) {
		const [x, y, radiusX, radiusY] = ellipse;
		context.moveTo(x + radiusX, y);
		context.ellipse(x, y, radiusX, radiusY, 0, 0, 2 * Math.PI);
		context.closePath();
	}
	if (slice) {
		const [x, y, radius, start, end] = slice;
		context.moveTo(x, y);
		context.arc(x, y, radius, start, end);
		context.closePath();
	}
}

/*
 * Lays cropping marks over the places of the framing handles and adds one in the middle, all
 * worked out from the transform of the picture that `pictureToCrop` gives. The marks borrow the
 * framing kinds with `crop` in front, which is taken off again to draw them or to start an
 * interaction. Dragging and arrow keys end in the same two interactions, one for the edges and one
 * for the middle.
 */
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { Matrix2D } from '../../../geometry/Matrix2D';
import { SimplePoint } from '../../../geometry/SimplePoint';
import type { XY } from '../../../geometry/XY';
import type { SelectionInteraction } from '../../drags/SelectionInteraction';
import { isZero } from '../../keys/EditSteps';
import { currentPart } from '../../objects/page';
import { framingOf, placeOfKind } from '../framing';
import { HandleGroup } from '../HandleGroup';
import { HandleLook } from '../HandleLook';
import type { SelectionHandle } from '../SelectionHandle';
import { CropInteraction, CropPanInteraction } from './CropInteraction';
import { pictureToCrop, showTheWholeGraphic } from './cropTo';
import { type Corner, fourArrows, markAt } from './figures';
import { aroundThePicture } from './surround';

const MIDDLE = 'cropMove';
/**
 * `crop1` becomes `1`, which the framing code knows. `cropMove` becomes `Move`, which is no
 * framing kind.
 */
const framingKindOf = ({ kind }: SelectionHandle) => kind.slice('crop'.length);

/**
 * They take the place of the framing handles while cropping is switched on. Angles and bars on the edges of the picture cut it
 * off or bring it back, and the handle in the middle moves what shows over the graphic.
 */
export class CropHandles extends HandleGroup {
	override readonly name = 'crop';

	override isShown(): boolean {
		return pictureToCrop() !== undefined && !this.selection.showsPoints();
	}

	override handles(): SelectionHandle[] {
		return this.handlesOn(Matrix2D.fromArray(pictureToCrop()?.transform));
	}

	/**
	 * Starts from the picture's own transform and puts the change behind it, so the handles that
	 * are shown aren't needed.
	 */
	override place(_shown: readonly SelectionHandle[], change: Matrix2D): SelectionHandle[] {
		return this.handlesOn(Matrix2D.fromArray(pictureToCrop()?.transform)?.then(change));
	}

	private handlesOn(square: Matrix2D | undefined): SelectionHandle[] {
		if (!square) return [];
		const awayBy = HandleLook.widthOf('crop') / 2;
		const marks = framingOf(this.objectIds, square).map(
			({ kind, point, cursor, turnedBy, awayFromItsPlace: out }): SelectionHandle => ({
				name: `crop${kind}`,
				kind: `crop${kind}`,
				point,
				cursor,
				turnedBy,
				awayFromItsPlace: out && { x: -out.x, y: -out.y },
				awayBy,
			}),
		);
		// The middle of the unit square, which stays the middle of the picture when that is turned
		// or slanted.
		const { x, y } = square.apply(0.5, 0.5);
		const point = new SimplePoint(x, y);
		return [...marks, { name: MIDDLE, kind: MIDDLE, point, cursor: 'move', turnedBy: square.rotation() }];
	}

	override shape(context: CanvasRenderingContext2D, handle: SelectionHandle, grown: number): string {
		const square = Matrix2D.fromArray(pictureToCrop()?.transform);
		const place = placeOfKind(framingKindOf(handle));
		const width = HandleLook.widthOf('crop');
		// A kind without a framing place gets the four arrows. Without a picture no path is laid,
		// but the colour is still returned.
		if (square)
			layAlong(context, square, place ? markAt(place, width, grown) : fourArrows(width / 2 + grown));
		return HandleLook.colorOf('crop');
	}

	/** Up to the corners of a mark, however it is turned. */
	override reachOf(): number {
		// Half the diagonal of the mark's box, as a corner can point anywhere once the picture is
		// turned, and one CSS pixel more. A width of 20 at a scale of 2 gives about 14.1 + 2 =
		// 16.1.
		return HandleLook.widthOf('crop') * Math.SQRT1_2 + app.dpiScale;
	}

	override paint(context: CanvasRenderingContext2D): void {
		const data = currentPart();
		const picture = pictureToCrop();
		if (!data || !picture) return;
		const around = aroundThePicture(picture, HandleLook.outlineColour, this.selection.runningChange());
		RenderManager.renderPrimitives(context, data, around);
	}

	override interactionFor(handle: SelectionHandle): SelectionInteraction {
		return handle.kind === MIDDLE ? new CropPanInteraction(handle.point) : this.cropBy(handle);
	}

	private cropBy(handle: SelectionHandle): CropInteraction {
		// The copy has the framing kind back, while its name keeps the `crop`.
		return new CropInteraction(this.objectIds, { ...handle, kind: framingKindOf(handle) });
	}

	/**
	 * Each key press is a whole drag of its own: a new interaction that is finished at once. The
	 * place is returned so that it can be scrolled into view.
	 */
	override moveByKey(handle: SelectionHandle, towards: XY, event: KeyboardEvent): XY {
		const to = HandleGroup.steppedBy(handle, towards, event);
		if (handle.kind === MIDDLE) new CropPanInteraction(handle.point).finish(to);
		else this.cropBy(handle).exactlyAsTold().finish(to, event);
		return to;
	}

	/** Enter and Space do nothing, and don't reach the picture. */
	override pressByKey(_handle: SelectionHandle, event: KeyboardEvent): boolean {
		// With 0, what `showTheWholeGraphic` returns decides whether the key is used up.
		return isZero(event) ? showTheWholeGraphic() : event.key === 'Enter' || event.key === ' ';
	}
}

/** Along the edges of the picture, however it is turned. */
function layAlong(
	context: CanvasRenderingContext2D,
	{ a, b, c, d }: Matrix2D,
	figure: readonly Corner[],
): void {
	// Dividing by the lengths leaves only the directions of the two sides, so the figure keeps its
	// size however large the picture is. With a = 0, b = 4000, c = -3000 and d = 0, a quarter
	// turn, the corner 10, 2 goes to -2, 10. A side without length divides by 1 instead of 0,
	// which would give NaN.
	const [across, down] = [Math.hypot(a, b) || 1, Math.hypot(c, d) || 1];
	for (const [at, [x, y]] of figure.entries()) {
		const place = [(x * a) / across + (y * c) / down, (x * b) / across + (y * d) / down] as const;
		// Index 0 starts the path; the corners after it draw lines from there.
		if (at) context.lineTo(...place);
		else context.moveTo(...place);
	}
	context.closePath();
}

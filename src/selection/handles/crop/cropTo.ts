/** Cropping a picture: it shows at once, and the server hears what is left to see. */

import {
	changeTo,
	cropOf,
	graphicExtentOf,
	isWhole,
	windowBetween,
} from '../../../geometry/handles/cropping';
import { Matrix2D } from '../../../geometry/Matrix2D';
import { Range2D } from '../../../geometry/Range2D';
import { cropObject } from '../../../protocol/objects/handles';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import type { Graphic, Primitive } from '../../../protocol/vectors/primitives';
import { changeOutbox } from '../../keys/ChangeOutbox';
import { changeObjects, layOverTheObject } from '../../objects/pendingChanges';
import { selection } from '../../selection';
import { canBeResized } from '../permissions';

/** The selected picture, while cropping is switched on. */
export function pictureToCrop(): VectorEntry | undefined {
	const picture = selection.cropping ? selection.theOneSelected() : undefined;
	return picture?.graphicWidth && canBeResized([picture.id]) ? picture : undefined;
}

/** Only what lies under the unit square, put through the mapping, shows from here on. */
export function cropTo(picture: VectorEntry, window: Matrix2D): void {
	const { id } = picture;
	const [first, last] = [window.apply(0, 0), window.apply(1, 1)].map(({ x, y }) => ({
		x: Math.round(x),
		y: Math.round(y),
	}));
	const square = Matrix2D.fromArray(picture.transform);
	const extent = graphicExtentOf(picture);
	// As the server will read it.
	const told = square && extent && windowBetween(square, extent, first, last);
	const change = told && !isWhole(told) && changeTo(square, told);
	if (!change) return;
	const message = cropObject.write({ id, x1: first.x, y1: first.y, x2: last.x, y2: last.y });
	changeObjects([id], change, changeOutbox.send(message, [id]), layACrop);
}

/** Takes the crop away. False where there is none. */
export function showTheWholeGraphic(): boolean {
	const picture = pictureToCrop();
	const square = Matrix2D.fromArray(picture?.transform);
	const extent = picture && graphicExtentOf(picture);
	if (!square || !extent || isWhole(extent)) return false;
	cropTo(picture, Matrix2D.fromRange(extent).then(square));
	return true;
}

/** The picture as it looks once its frame has gone through a change, and the graphic has stayed. */
export function layACrop(picture: VectorEntry, change: Matrix2D): VectorEntry {
	const laid = layOverTheObject(picture, change);
	const square = Matrix2D.fromArray(picture.transform);
	const inverse = square?.invert();
	const extent = graphicExtentOf(picture);
	if (!square || !inverse || !extent) return laid;
	const window = new Range2D(0, 0, 1, 1).transform(square.then(change).then(inverse));
	const crop = cropOf(picture, extent, window);
	// The graphic is mirrored with its frame, so it lies in that as it does before.
	const unmirrored = graphicExtentOf({ ...picture, ...crop, graphicMirror: 0 });
	if (!unmirrored) return laid;
	const { minX: x, minY: y, width, height } = unmirrored;
	const primitives = graphicsOf(picture, laid.primitives, { imageRect: { x, y, width, height } });
	return { ...laid, ...crop, primitives };
}

/** The primitives, with another look of the picture wherever they show it. */
function graphicsOf(
	picture: VectorEntry,
	primitives: readonly Primitive[] | undefined,
	look: Partial<Graphic>,
): readonly Primitive[] | undefined {
	return primitives?.map((primitive): Primitive => {
		const { type, checksum, children } = primitive as Graphic;
		if (type === 'graphic' && checksum === picture.graphicChecksum)
			return { ...primitive, ...look } as Graphic;
		return children ? { ...primitive, children: graphicsOf(picture, children, look) } : primitive;
	});
}

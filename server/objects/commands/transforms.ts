/** Objects turned over, and put where a dialog or a drag says. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { Range2D } from '../../../src/geometry/Range2D';
import { editObjects, movedBy } from '../editing';
import { placeOf, squareOf } from '../places';
import type { ObjectCommand, ObjectCommands, Selected } from './ObjectCommand';

/**
 * Mirrors about the middle of the box around all selected objects, so that the box stays in place.
 * With minX 1000 and maxX 3000 the matrix gives -x + 4000: 1000 and 3000 change places.
 */
const flip = (across: number, down: number): ObjectCommand => ({
	run(selected) {
		const box = selected.page.boxOf(selected.objects);
		if (!box) return false;
		const [x, y] = [box.minX + box.maxX, box.minY + box.maxY];
		return transform(selected, new Matrix2D(across, 0, 0, down, across < 0 ? x : 0, down < 0 ? y : 0));
	},
});

const [horizontally, vertically] = [flip(-1, 1), flip(1, -1)];

export const transformCommands: ObjectCommands = {
	FlipHorizontal: horizontally,
	MirrorVert: horizontally,
	FlipVertical: vertically,
	MirrorHorz: vertically,
	EqualizeWidth: { run: (selected) => equalize(selected, 'width'), least: 2 },
	EqualizeHeight: { run: (selected) => equalize(selected, 'height'), least: 2 },
};

/** The others get the size of the one that was selected last. */
function equalize({ view, page, objects }: Selected, side: 'width' | 'height'): void {
	// Measures the last object; scaling that one to its own size changes nothing.
	const size = page.boxOf(objects.slice(-1))?.[side];
	const changes = objects.flatMap((object) => {
		const box = page.boxOf([object]);
		// An object with no extent on this side is passed over, as no factor could give it one.
		return box && size && box[side] ? movedBy(page, [object], ontoBox(box, { [side]: size })) : [];
	});
	if (changes.length) page.changeAll(editObjects(view), new Map(changes));
}

/** What isn't given stays. */
interface Placing {
	/** Of the upright box around all of them. */
	x?: number;
	y?: number;
	/** One object that is turned has sides of its own. */
	width?: number;
	height?: number;
	/** In hundredths of a degree, against the clock. Several objects are turned from where they stand. */
	angle?: number;
}

/**
 * Sizes apply along an object's own sides, while x and y place the upright box around the result.
 * Sizes of 0 or less are refused before anything changes.
 */
export function putInPlace(selected: Selected, { x, y, width, height, angle }: Placing): boolean {
	const { page, objects } = selected;
	const box = page.boxOf(objects);
	if (!box || (width ?? 1) <= 0 || (height ?? 1) <= 0) return false;
	// One object brings its own turn, so `angle` is the turn it ends up with. Several have none in
	// common: `turned` is 0 and `angle` is added to how they stand.
	const own = objects.length === 1 ? placeOf(squareOf(objects[0])) : undefined;
	const { minX, minY, width: wide, height: high, centerX, centerY } = own?.upright ?? box;
	const turned = own?.turn?.rotation() ?? 0;
	const sized = new Matrix2D((width ?? wide) / (wide || 1), 0, 0, (height ?? high) / (high || 1), 0, 0);
	// 9000 gives -π/2, a quarter turn against the clock.
	const wanted = angle === undefined ? turned : (-angle * Math.PI) / 18000;
	// The order matters: the turn is taken out first, then the sides are scaled from the upper
	// left corner, then the wanted turn is put in. Scaling a turned object directly would skew it.
	const change = Matrix2D.IDENTITY.rotateAround(centerX, centerY, -turned)
		.translate(-minX, -minY)
		.then(sized)
		.translate(minX, minY)
		.rotateAround(centerX, centerY, wanted);
	// Turning alone keeps the centre; the correction below would pull the box back to its old
	// corner.
	if ([x, y, width, height].every((given) => given === undefined)) return transform(selected, change);
	// Sizing and turning can shift the corner of the box. If minX was 1000 and is now 900,
	// everything moves 100 to the right, unless x asks for another place.
	const after = own ? new Range2D(0, 0, 1, 1).transform(own.matrix.then(change)) : box.transform(change);
	return transform(selected, change.translate((x ?? box.minX) - after.minX, (y ?? box.minY) - after.minY));
}

/**
 * Scales while the upper left corner stays. With minX 1000 and a width of 500 made 1000, `across`
 * is 2 and the shift -1000: 1000 stays 1000, and 1500 becomes 2000.
 */
function ontoBox(box: Range2D, { width, height }: Pick<Placing, 'width' | 'height'>): Matrix2D {
	const [across, down] = [
		(width ?? box.width) / (box.width || 1),
		(height ?? box.height) / (box.height || 1),
	];
	return new Matrix2D(across, 0, 0, down, box.minX * (1 - across), box.minY * (1 - down));
}

/**
 * False when movedBy finds nothing to change, which the commands pass on as not done.
 */
function transform({ view, page, objects }: Selected, matrix: Matrix2D): boolean {
	const changes = movedBy(page, objects, matrix);
	if (changes.length) page.changeAll(editObjects(view), new Map(changes));
	return changes.length > 0;
}

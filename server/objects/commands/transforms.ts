/** Objects turned over, and put where a dialog or a drag says. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import type { Range2D } from '../../../src/geometry/Range2D';
import { editObjects, movedBy } from '../editing';
import type { ObjectCommand, ObjectCommands, Selected } from './ObjectCommand';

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
	const size = page.boxOf(objects.slice(-1))?.[side];
	const changes = objects.flatMap((object) => {
		const box = page.boxOf([object]);
		return box && size && box[side] ? movedBy(page, [object], ontoBox(box, { [side]: size })) : [];
	});
	if (changes.length) page.changeAll(editObjects(view), new Map(changes));
}

/** What isn't given stays. */
interface Box {
	x?: number;
	y?: number;
	width?: number;
	height?: number;
}

/** It is for the box around all of them. */
export function putInBox(selected: Selected, given: Box): boolean {
	const box = selected.page.boxOf(selected.objects);
	const isPossible = (given.width ?? 1) > 0 && (given.height ?? 1) > 0;
	return box !== undefined && isPossible && transform(selected, ontoBox(box, given));
}

function ontoBox(box: Range2D, { x = box.minX, y = box.minY, width, height }: Box): Matrix2D {
	const [across, down] = [
		(width ?? box.width) / (box.width || 1),
		(height ?? box.height) / (box.height || 1),
	];
	return new Matrix2D(across, 0, 0, down, x - box.minX * across, y - box.minY * down);
}

function transform({ view, page, objects }: Selected, matrix: Matrix2D): boolean {
	const changes = movedBy(page, objects, matrix);
	if (changes.length) page.changeAll(editObjects(view), new Map(changes));
	return changes.length > 0;
}

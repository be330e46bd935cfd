/** Objects turned over, and put where a dialog or a drag says. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { EmptyDialog } from '../../dialogs/EmptyDialog';
import { argumentIn } from '../../messages/arguments';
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
	TransformDialog: {
		/** What it says of place and size is for the box around all of them. */
		run(selected, args) {
			const box = selected.page.boxOf(selected.objects);
			const value = (name: string) => {
				const given = Number(argumentIn(args, `Transform${name}`) ?? Number.NaN);
				return Number.isFinite(given) ? given : undefined;
			};
			const [x, y, width, height] = [value('PosX'), value('PosY'), value('Width'), value('Height')];
			if ([x, y, width, height].every((given) => given === undefined)) {
				new EmptyDialog(selected.view, '.vyx:TransformDialog').open();
				return true;
			}
			if (!box || !((width ?? 1) > 0 && (height ?? 1) > 0)) return false;
			const [across, down] = [
				(width ?? box.width) / (box.width || 1),
				(height ?? box.height) / (box.height || 1),
			];
			const [left, top] = [(x ?? box.minX) - box.minX * across, (y ?? box.minY) - box.minY * down];
			return transform(selected, new Matrix2D(across, 0, 0, down, left, top));
		},
	},
};

function transform({ view, page, objects }: Selected, matrix: Matrix2D): boolean {
	const changes = movedBy(page, objects, matrix);
	if (changes.length) page.changeAll(editObjects(view), new Map(changes));
	return changes.length > 0;
}

/** Handles that people drag in clients that draw from tiles. The server works out where they lead, and shows it ahead. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { shapeDragPreview } from '../../../src/protocol/objects/selection';
import { argumentIn } from '../../messages/arguments';
import { editObjects, withoutCurves } from '../editing';
import type { ObjectFields } from '../fields';
import { changesByHandle, placeHandles } from '../handles';
import { graphicOf } from '../kinds/pictures';
import type { PageObject } from '../PageObject';
import { outlineOf } from '../places';
import type { ObjectCommands, Selected } from './ObjectCommand';

/**
 * Reads `only` without a check, so it needs at least one object; selectedIn and allSelectedIn give
 * nothing for an empty selection.
 */
const canBeCropped = ({ objects: [only, ...others] }: Selected) =>
	!others.length && graphicOf(only.fields).graphicWidth !== undefined;

export const handleCommands: ObjectCommands = {
	Crop: {
		run(selected) {
			if (!canBeCropped(selected)) return false;
			selected.view.objectSelection.switchCropping();
			return true;
		},
		state: (selected) =>
			canBeCropped(selected) ? String(selected.view.objectSelection.isCropping) : 'disabled',
	},

	MoveShapeHandle: {
		run({ view, page, objects }, args) {
			const [number, x, y] = ['HandleNum', 'NewPosX', 'NewPosY'].map((name) =>
				Number(argumentIn(args, name)),
			);
			// The handles are placed anew and `number` is an index into that list, so it fits only
			// while selection and zoom are those the client drew. A missing number becomes NaN,
			// which finds no handle.
			const handle = placeHandles(page, objects, view.twipsPerPixel)[number];
			if (!handle || !Number.isFinite(x) || !Number.isFinite(y)) return false;
			// In a right-to-left view the client counts x the other way; sendPreview turns it back
			// with the same sign.
			const changes = changesByHandle(view, page, handle, { x: view.isRightToLeft ? -x : x, y });
			// A preview goes to this client alone and leaves the page as it is.
			if (argumentIn(args, 'Preview')) sendPreview(view, changes);
			else if (changes.length) page.changeAll(editObjects(view), new Map(changes));
			// Whoever takes a handle where it can't go hears of the object as it is.
			else view.objectSelection.reportAgain();
			return true;
		},
	},
};

function sendPreview(
	{ client, isRightToLeft }: Selected['view'],
	changes: readonly (readonly [PageObject, Partial<ObjectFields>])[],
): void {
	const outlines = changes.flatMap(([object, change]) => {
		const fields = { ...object.fields, ...change };
		const matrix = Matrix2D.fromArray(fields.transform);
		// "#FF0000" is sent as "ff0000", and no colour as an empty string.
		const fill = fields.fill?.color?.slice(1).toLowerCase() ?? '';
		const { tieAtStart, tieAtEnd } = fields.routing ?? {};
		const ends = [tieAtStart, tieAtEnd].map((tie) => ({ x: tie?.x ?? 0, y: tie?.y ?? 0 }));
		// Without a matrix, an object with routing is shown as a straight line between its two
		// ends, where a missing coordinate counts as 0. Without either it adds no polygon.
		const outline = matrix ? outlineOf(fields, matrix) : fields.routing ? [{ points: ends }] : [];
		return outline.map((polygon) => {
			const { points, closed } = withoutCurves(polygon);
			// The first point is repeated at the end, so that the line of a closed outline comes
			// back to its start.
			const all = closed ? [...points, points[0]] : points;
			const across = isRightToLeft ? -1 : 1;
			return { fill, line: all.map(({ x, y }) => `${Math.round(across * x)},${Math.round(y)}`).join(' ') };
		});
	});
	client.send(
		shapeDragPreview.write({
			polygons: outlines.map(({ line }) => line),
			fills: outlines.map(({ fill }) => fill),
		}),
	);
}
